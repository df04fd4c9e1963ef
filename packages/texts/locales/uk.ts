/*
 * Supplies the Ukrainian wording of the application's interface as one nested constant of plain
 * strings, with no logic or state. Both imports are type-only, so they vanish at compile time and
 * nothing from the English table is loaded through them; English contributes only the type that
 * the keys are checked against. The top-level groups follow the areas of the interface, from
 * choosing a show through the console, projector settings, projection window and QLab to updates
 * and system messages. Some entries are templates with named tokens in braces, and these hold no
 * value until something substitutes one.
 */
import type { Translation } from "../text-table";
import type { Texts } from "./en";

/**
 * Brace tokens such as {show} are names, not prose, so they stay untranslated: width 1920 and
 * height 1080 turn "Свій {width}x{height}" into "Свій 1920x1080". Several messages quote a button
 * by its text, so rewording refreshCloud also means editing cloudRefreshFailed, and savePreset is
 * quoted in saveSettingsFailed; displaySettings.help avoids this with a {forceApply} token.
 * Ukrainian nouns change form with the number, so many counts follow a colon, as in "Вибрано:
 * {n}", which reads correctly for 1, 2 or 5. The form in screenCountPlural suits 2 to 4, enough
 * for the three labelled screens.
 */
export const uk: Translation<Texts> = {
  showList: {
    page: {
      title: "Orrivane Cue Vezevod",
      shows: "Вистави",
      live: "Live",
      noPackage: "На цьому Mac ще немає вистав",
      noPackageHint:
        "Увійдіть в Orrivane Cue, синхронізуйте остаточну версію вистави, а потім починайте репетицію або переходьте в Live.",
      version: "Версія",
    },
    account: {
      cloudStatus: "Orrivane Cue",
      accountLabel: "(обліковий запис)",
      signedOut: "Вхід не виконано",
      signingIn: "Очікування браузера",
      connected: "Підключено",
      offline: "Не в мережі — синхронізована вистава й далі доступна",
      expired: "Сеанс завершився",
      signIn: "Увійти в Orrivane Cue",
      signOut: "Вийти",
      cancelSignIn: "Скасувати",
      tryAgain: "Повторити",
      memoryOnly: "В’язка ключів недоступна. Цей сеанс хмари завершиться, коли застосунок закриється.",
      cloudIntegrationUnavailable: "У цій локальній збірці вхід у хмару та синхронізацію навмисно вимкнено.",
    },
    signInFailures: {
      auth_timed_out: "Вхід через браузер тривав надто довго. Почніть вхід заново.",
      auth_listener_failed:
        "Цей Mac не зміг отримати дані входу з браузера. Спробуйте ще раз або перезапустіть застосунок.",
      auth_grant_rejected: "Одноразовий вхід відхилено, або його термін минув. Почніть вхід заново.",
      auth_service_unavailable: "Служба входу тимчасово недоступна. Спробуйте ще раз пізніше.",
      auth_response_invalid:
        "Застосунок не зміг використати відповідь служби входу. Повідомте службі підтримки код нижче.",
      auth_storage_failed:
        "Цей Mac не зміг надійно зберегти дані входу. Перевірте доступ до в’язки ключів і спробуйте ще раз.",
      other: "Увійти не вдалося. Спробуйте ще раз; якщо не допоможе, повідомте службі підтримки код нижче.",
    },
    windowsStorage: {
      memoryOnly: "Захищене сховище недоступне. Цей сеанс хмари завершиться, коли застосунок закриється.",
      saveFailed:
        "Цей PC не зміг надійно зберегти дані входу. Спробуйте ще раз або перезапустіть застосунок; якщо не допоможе, повідомте службі підтримки код нижче.",
      readFailed:
        "Цей PC не зміг прочитати збережені дані входу. Спробуйте ще раз або перезапустіть застосунок. Збережена вистава не змінилася.",
    },
    picker: {
      title: "Виберіть виставу",
      hint: "Відкрийте субтитри та підготуйте проєкцію до початку вистави.",
      needsSync: "Синхронізуйте субтитри перед першим використанням",
      undeployed: "Проєкти, які ще не опубліковано",
      refreshPrompt:
        "Не знайшли виставу? Можливо, спершу треба створити проєкт і підготувати його субтитри в Orrivane Cue.",
      languageLabel: "Мова",
      moreActions: "Інші дії",
    },
    entry: {
      continueShow: "Продовжити виставу",
      liveSwitchHint: "«{show}» іде в режимі Live. Завершіть цю виставу, перш ніж відкривати іншу.",
      outputSwitchHint:
        "У вистави «{show}» відкрите вікно проєкції. Закрийте її вікна проєкції, перш ніж відкривати іншу виставу.",
      openLiveConsole: "Відкрити пульт Live",
      prepareQlab: "Підготувати титри для QLab",
      goToPrepareQlab: "Перейти до підготовки титрів для QLab",
      backToShows: "Назад до вистав",
    },
    cloudShows: {
      refreshCloud: "Оновити проєкти",
      refreshingCloud: "Оновлення проєктів…",
      noCloudShows: "Немає доступних проєктів.",
      downloadCloud: "Синхронізувати з цим Mac",
      downloadingCloud: "Синхронізація та перевірка…",
      expiresAt: "Дійсно до",
      cloudSyncFailed:
        "Не вдалося оновити дані з хмари. Синхронізована вистава й далі доступна на цьому Mac.",
      cloudRefreshFailed:
        "Не вдалося завантажити проєкти. Перевірте з’єднання та ще раз натисніть «Оновити проєкти».",
      deploymentRequired: "Субтитри не опубліковано",
      deploymentRequiredHint: "Опублікуйте субтитри в Orrivane Cue, перш ніж синхронізувати цей проєкт.",
      openDeployment: "Відкрити публікацію в Orrivane Cue",
      readyOnMac: "Готова на цьому Mac",
      editInLanternquill: "Редагувати в Orrivane Cue",
      updateAvailableRevision: "Нова остаточна версія",
      activateUpdate: "Переглянути оновлення",
      updateDialogTitle: "Увімкнути новішу остаточну версію?",
      updateDialogBody:
        "Остаточну версію вистави буде синхронізовано, перевірено й увімкнено. Якщо це не вдасться, теперішня версія залишиться доступною.",
      cancelUpdate: "Залишити теперішню",
      confirmUpdate: "Синхронізувати й увімкнути",
    },
    localCopy: {
      localCacheRecovery:
        "Не вдалося відкрити локальну копію вистави. Спробуйте ще раз або синхронізуйте її знову, коли з’явиться мережа. Копію не видалено.",
      localCacheInvalid:
        "Локальна копія вистави не пройшла перевірку, використовувати її не можна. Підключіться до мережі та синхронізуйте виставу знову. Копію не видалено.",
      localCacheUpdateRequired:
        "Щоб відкрити цю виставу, оновіть Orrivane Cue Vezevod. Збережені дані залишаться на місці.",
    },
    cloudFailures: {
      access:
        "Цей обліковий запис не має доступу до проєктів в Orrivane Cue Vezevod. Попросіть власника проєкту перевірити ваш доступ.",
      service:
        "Служба проєктів недоступна. Спробуйте ще раз пізніше; якщо не допоможе, повідомте службі підтримки код нижче.",
      contract:
        "Застосунок не може прочитати дані проєктів із сервера. Повідомте службі підтримки код нижче, щоб перевірити сумісність застосунку та сервера.",
      network: "Застосунок не зміг зв’язатися зі службою проєктів. Перевірте з’єднання та спробуйте ще раз.",
      verification:
        "Завантажену виставу відхилено. Не використовуйте її; синхронізуйте знову або повідомте службі підтримки код нижче.",
    },
    offlineAdmission: {
      preparationFailed:
        "Не вдалося підготувати доступ до цієї вистави без мережі. Перевірте підключення до інтернету, за потреби підключіться знову та повторіть синхронізацію; якщо не допоможе, повідомте службі підтримки код нижче.",
      passwordNotSetUp:
        "Цю публікацію не можна використовувати без мережі: для неї не задано пароль DOZ. Задайте пароль DOZ в Orrivane Cue та опублікуйте субтитри знову.",
      syncNeeded: "Синхронізуйте, щоб розблокувати паролем без мережі",
    },
    failures: {
      initialSnapshot:
        "Застосунок не зміг завантажити свій поточний стан. Спробуйте ще раз; якщо не допоможе, перезапустіть застосунок і повідомте службі підтримки код нижче.",
      signInRestore:
        "Цей Mac не зміг прочитати дані входу з в’язки ключів. Спробуйте ще раз; якщо не допоможе, перевірте доступ до в’язки ключів або перезапустіть застосунок. Збережена вистава не змінилася.",
      signInRollback:
        "Після скасування входу не вдалося відновити попередній обліковий запис. Увійдіть знову, перш ніж синхронізувати; перевірена вистава на цьому комп’ютері не змінилася.",
      cacheWrite:
        "Цей Mac не зміг підготувати завантажену виставу. Подивіться, яку виставу позначено як готову, і повторіть синхронізацію.",
      externalOpen:
        "Не вдалося відкрити браузер. Відкрийте Orrivane Cue у браузері самі та спробуйте ще раз.",
      packageAdmission:
        "Термін локальної копії вистави минув. Оновіть проєкти та синхронізуйте виставу знову, перш ніж входити в DOZ.",
    },
    password: {
      dozUnlockTitle: "Введіть пароль DOZ",
      dozUnlockBody:
        "Розблокувавши DOZ, ви переберете керування виставою та, можливо, заміните теперішнього оператора у хмарі.",
      dozPasswordLabel: "Пароль DOZ",
      dozUnlockButton: "Розблокувати DOZ",
      dozUnlockCancel: "Скасувати",
      dozPasswordRequired: "Щоб продовжити, введіть пароль DOZ.",
      dozPasswordRejected: "Пароль DOZ не прийнято. Спробуйте ще раз.",
      dozUnlockUnavailable: "Не вдалося розблокувати DOZ. Перевірте з’єднання та спробуйте ще раз.",
      dozActivationTimeout:
        "Керування виставою дозволено, але воно не ввімкнулося вчасно. Спробуйте ще раз трохи згодом. Попереднього оператора у хмарі, можливо, вже замінено.",
    },
  },
  console: {
    header: {
      operatorLabel: "Оператор",
      statusConnecting: "Підключення...",
      endShow: "Завершити виставу",
      goLive: "Go Live",
      viewersLabel: "Глядачі:",
      intermission: {
        buttonLabel: "Антракт",
        title: "Антракт",
        extend: "+5 хв",
        end: "Завершити антракт",
      },
    },
    surfaces: {
      console: "Пульт",
      returnToConsole: "Повернутися до пульта",
    },
    cuePanel: {
      activeCue: "Поточний титр",
      notStarted: "Ще не почато",
      skippedMarker: "X",
      emptyCueText: "...",
    },
    paging: {
      earlierLines: "Попередні репліки",
      laterLines: "Наступні репліки",
      cancel: "Скасувати",
      leaveShowBlocked: "Спершу повністю завершіть виставу.",
      contentUpdateWaiting: "Застосуйте в антракті або до Go Live.",
      pendingDownloadReady:
        "Нову версію завантажено. Вона відкриється лише на вашу команду, коли вистава не в режимі Live і вікна проєкції закрито.",
      openPendingDownload: "Відкрити нову версію",
      pendingDownloadBlocked:
        "Завершіть виставу та закрийте вікна проєкції, перш ніж відкривати нову версію.",
    },
    cueSearch: {
      noCueMatch: "Субтитрів не знайдено. Введіть номер репліки або інший текст.",
    },
    previewPanel: {
      previewLabel: "Попередній перегляд",
      mobilePreviewAria: "Попередній перегляд телефона",
      projectionPreviewAria: "Попередній перегляд проєктора",
      mobileMode: "Телефон",
      projectionMode: "Проєктор",
      setupRequired: "Потрібне налаштування",
      screensLabel: "Екрани",
      rotateLabel: "Повернути",
      preLivePrompt: "Натисніть «Go Live», щоб почати",
      audienceHiddenPrompt: "Глядачі не бачать субтитрів. Натисніть «Go Live», щоб почати",
    },
    controlBar: {
      lineLabel: "Репліка",
      jumpPlaceholder: "#",
      jumpAction: "Перейти до титру",
      skipStageDirections: "Пропускати ремарки",
      hideCharacterNames: "Сховати імена персонажів",
      showPreviousLine: "Показати попередню репліку",
      lowGlareMode: "Приглушити",
      previousTitle: "Назад",
      nextTitle: "Далі",
      blackout: "Затемнення",
      blackoutActiveNotice: "Затемнення увімкнено: глядачі не бачать субтитрів",
      cloudBehindNotice: "Хмара відстає від проєкції.",
      resync: "Синхронізувати",
      mobileControlsProjectorPreviewNotice:
        "Попередній перегляд проєктора залежить від налаштувань проєктора. Ці перемикачі діють лише на субтитри в телефонах.",
    },
    state: {
      calibrationHint:
        "Перш ніж натиснути «Go Live», усуньте те, що блокує виставу або відкрите вікно проєкції. Попередження для репетиції можна пропустити.",
      cuesLabel: "титр.",
      endShowRecoveryWarning:
        "На цьому комп’ютері виставу завершено, але немає підтвердження, що її закрито повністю. Підключіться знову та перевірте виставу, перш ніж починати наступну.",
      endShowLocalRecoveryWarning:
        "Виставу ще не завершено: цей Mac не зміг зберегти завершення, тому Viewer працює далі. Натисніть «Завершити виставу» ще раз, перш ніж закривати застосунок або починати іншу виставу. · DODAZEZEV_END_LOCAL_RECOVERY_WRITE_FAILED",
      localPackageReady: "Вистава готова на цьому Mac",
      outputCueVisible: "Відкрито — видно титр",
      outputStandbyVisible: "Відкрито — видно очікування",
      outputTestCardVisible: "Відкрито — видно тестову таблицю",
      stageDirection: "Ремарка",
      untitledShow: "Підготовлена вистава",
      actionFailed: "Не вдалося виконати цю дію з проєкцією.",
    },
    safety: {
      recoveryBlack:
        "Після збою вікно проєкції знову відкрилося на тому самому дисплеї, з чорним екраном. Перевірте його та натисніть «Увімкнути знову».",
      displayRemoved:
        "Дисплей, призначений екрану, від’єднано. Іншого замість нього не призначено; під’єднайте його знову та перевірте.",
      displayInUse: "Цей дисплей уже зайнятий іншим екраном проєкції. Виберіть інший дисплей.",
      outputFailed:
        "Одне з вікон проєкції безпечно зупинено. Відкрийте його та перевірте, перш ніж натискати «Увімкнути знову».",
      quitLiveTitle: "Вікно проєкції ще відкрите",
      quitLiveBody:
        "Якщо закрити застосунок, уся проєкція з цього комп’ютера зупиниться. Натискайте «Затемнити й закрити», лише коли в залі це безпечно.",
      cancelQuit: "Залишити проєкцію",
      blackoutAndQuit: "Затемнити й закрити",
    },
    shortcuts: {
      nextCue: "GO / Далі",
      shortcutConflict: "Цю клавішу вже призначено іншій дії.",
      shortcutDone: "Готово",
      shortcutLiveLocked: "Щоб змінити гарячі клавіші, завершіть виставу.",
      shortcutPressKey: "Натисніть клавішу…",
      shortcutRestoreDefaults: "Повернути типові",
      shortcutSaveFailed: "Гаряча клавіша працює в цьому сеансі, але зберегти її не вдалося.",
      shortcutSettings: "Гарячі клавіші",
      shortcutSettingsHint:
        "Виберіть дію та натисніть одну клавішу: літеру, цифру, стрілку або клавішу навігації, без додаткових клавіш.",
      shortcutUnsupported:
        "Натисніть одну літеру, цифру, стрілку або клавішу навігації, без додаткових клавіш.",
    },
    footer: {
      qlabActiveOptionsHint:
        "Зараз керує QLab. Зупиніть керування з QLab або розірвіть зв’язок із QLab, перш ніж змінювати параметри субтитрів DOZ.",
      qlabOpenControl: "Відкрити керування з QLab",
      qlabEnabledHint:
        "Для цієї публікації увімкнено керування з QLab. Установіть локальний зв’язок, щоб керувати DOZ із QLab.",
      qlabEnabled: "QLab увімкнено",
      beta: "бета",
      pageUpKey: "Page Up",
      pageDownKey: "Page Down",
      spaceKey: "Пробіл",
    },
    startPerformance: {
      title: "Почати виставу",
      connectBody:
        "Перед початком підключіть службу для глядачів або почніть лише на цьому Mac. Без цієї служби субтитри в телефонах не змінюватимуться.",
      localBody:
        "Служба для глядачів недоступна. Почати лише на цьому Mac? Субтитри в телефонах не змінюватимуться.",
      connectAndStart: "Підключити й почати",
      startLocal: "Почати лише на цьому Mac",
      notReady: "Служба для глядачів не готова. Спробуйте ще раз або почніть лише на цьому Mac.",
    },
    phones: {
      closeAudiencePanel: "Закрити панель глядачів",
      audienceUrlLabel: "Адреса для глядачів",
      copyAudienceUrl: "Скопіювати адресу",
      audienceUrlCopied: "Скопійовано",
      showAudienceQr: "Показати QR-код",
      hideAudienceQr: "Сховати QR-код",
      audienceQrLabel: "QR-код для глядачів",
      openAudienceLinks: "Переглянути посилання для глядачів в Orrivane Cue",
      phoneDelivery: "Адреса та QR-код для глядачів",
      phoneDisconnected: "Не підключено",
      phoneConnecting: "Підключення…",
      phoneConnected: "Підключено",
      phoneOffline: "Не в мережі — локальна проєкція триває",
      phoneReplaced: "Керування перебрав інший оператор",
      connectPhones: "Підключити службу для глядачів",
      reconnectPhones: "Знову підключити службу для глядачів",
      disconnectPhones: "Відключити службу для глядачів",
      resyncPhones: "Надіслати поточний стан",
      resyncNeeded: "Підтвердьте поточний стан на цьому комп’ютері, перш ніж синхронізувати хмару.",
      resyncPublishing: "Надсилання поточного стану…",
      resyncCloudAhead:
        "Телефони пішли вперед. Перейдіть на пульті до того самого титру, перш ніж синхронізувати.",
      cloudAck: "Титр у хмарі",
      viewerLiveAcknowledged: "Viewer підтвердив Live",
      viewerLivePending: "Очікування, доки Viewer підтвердить Live",
      cloudDelivery: "Адреса та QR-код для глядачів",
    },
    audienceLink: {
      checking: "Перевірка адреси для глядачів…",
      unverified:
        "Не вдалося перевірити теперішню адресу для глядачів. Підключіться до інтернету та спробуйте ще раз. Керування на цьому комп’ютері працює далі.",
      unavailable:
        "Ця вистава не має чинної адреси для глядачів. Оновіть проєкти, щоб перевірити, чи є нова публікація.",
      retry: "Повторити",
    },
    subtitleUpdates: {
      historyUnavailable:
        "Безпечно оновити субтитри не вдалося: немає історії керування цією виставою. Теперішні субтитри та керування працюють далі. Після показу завершіть виставу й опублікуйте її знову, а тоді оновіть субтитри.",
      regionLabel: "Оновлення субтитрів",
      title: "Оновити субтитри",
      closeLabel: "Закрити оновлення субтитрів",
      updating: "Оновлення субтитрів…",
      applied: "Субтитри оновлено.",
      waiting: "Очікування відновлення керування…",
      recovering: "Відновлення керування…",
      retrying: "Спроба повторюється автоматично. Керування призупинено.",
      paused: "Керування призупинено.",
      newer: "Є новіші субтитри. Перегляньте це оновлення.",
      retained: "Оновити не вдалося. Показуються попередні субтитри.",
      checkFailed: "Не вдалося перевірити оновлення.",
      confirm: "Оновити DOZ і Viewer зараз? Керування ненадовго призупиниться.",
      none: "Оновлень немає.",
      close: "Закрити",
      cancel: "Скасувати",
      review: "Переглянути останнє оновлення",
      retry: "Повторити",
      apply: "Застосувати оновлення",
    },
    runtime: {
      previewUnavailableTitle: "Попередній перегляд DOZ недоступний",
    },
  },
  projectorSettings: {
    shared: {
      languageLocked: "Ці мови задано в синхронізованій виставі.",
      title: "Налаштування проєктора",
      summary: "Налаштуйте шаблон проєктора до репетиції.",
      screenLabels: {
        a: "Екран A",
        b: "Екран B",
        c: "Екран C",
      },
      sections: {
        calibrationTests: "Перевірка калібрування",
        position: "Розташування",
        basicSetup: "Основні налаштування",
        advancedSettings: "Додаткові налаштування",
        diagnostics: "Діагностика",
      },
      labels: {
        custom: "Свій",
        screenShape: "Формат екрана",
        width: "Ширина",
        height: "Висота",
        fontFamily: "Шрифт",
        textSize: "Розмір шрифту",
        weight: "Насиченість",
        shadow: "Тінь",
        maxLines: "Макс. рядків",
        lineHeight: "Висота рядка",
        safeArea: "Безпечна зона",
        maxWidth: "Макс. ширина",
        outline: "Контур",
        textColor: "Колір тексту",
        backgroundColor: "Колір тла",
        blackoutColor: "Колір затемнення",
        speakerNames: "Імена персонажів",
        stageDirections: "Ремарки",
        vertical: "Вертикаль",
        horizontal: "Горизонталь",
        fineTune: "Підлаштування",
        safeMode: "Безпечний режим",
        previewCue: "Попередній перегляд титру {position}",
        emptyCueMode: "Якщо титр порожній",
      },
      actions: {
        savePreset: "Зберегти шаблон",
        downloadPreset: "Завантажити шаблон",
        uploadPreset: "Відкрити шаблон",
        showTestCard: "Показати тестову таблицю",
        testCurrentCue: "Перевірити поточний титр",
        testBlackout: "Перевірити затемнення",
        auto: "Авто",
        longestSentence: "Найдовша фраза",
        previousCue: "Попередній титр",
        nextCue: "Наступний титр",
        restoreShowPreset: "Відновити шаблон вистави",
      },
      position: {
        top: "Угорі",
        middle: "Посередині",
        bottom: "Унизу",
        left: "Ліворуч",
        center: "У центрі",
        right: "Праворуч",
      },
      options: {
        off: "Немає",
        soft: "М’яка",
        strong: "Сильна",
        thin: "Тонкий",
        medium: "Середній",
        show: "Показати",
        hide: "Сховати",
        blank: "Порожній екран",
        standby: "Очікування",
        blackout: "Затемнення",
      },
      recovery: {
        backWithoutSaving: "Назад без збереження",
        backWithoutProjectorReady: "Назад без проєктора",
        savingBackToConsole: "Збереження...",
        backWithoutSavingTooltip: "Повернутися до пульта, не зберігаючи налаштувань проєктора.",
        backWithoutProjectorReadyTooltip: "Повернутися до пульта, не вмикаючи субтитрів на проєкторі.",
        returnWithoutSavingAvailable: "Налаштування не збережено.",
        projectorNotReadyStayInSettings:
          "Субтитри на проєкторі не готові. Залишіться тут і збережіть ще раз.",
      },
    },
    editor: {
      screenProfiles: {
        sixteenNineProjector: {
          label: "Проєктор 16:9",
          summary: "Субтитри посередині, у два рядки.",
        },
        fourThreeProjector: {
          label: "Проєктор 4:3",
          summary: "Ширші поля з боків для старіших проєкторів.",
        },
        ultrawide: {
          label: "Надширокий",
          summary: "Коротші рядки для дуже широких екранів.",
        },
        ledStrip: {
          label: "Електронне табло",
          summary: "Для вузьких табло, з двома рядками субтитрів.",
        },
        custom: {
          label: "Свій",
          summary: "Калібрування вручну в додаткових налаштуваннях.",
        },
        customWithSize: "Свій {width}x{height}",
      },
      fontFamilies: {
        systemSans: "Системний без засічок",
        systemSerif: "Системний із засічками",
        systemMono: "Системний моноширинний",
        cjkFallback: "Запасний CJK",
      },
      fontWeights: {
        regular: "Звичайний",
        medium: "Середній",
        semibold: "Напівжирний",
        bold: "Жирний",
      },
      presetStatus: {
        savedInThisBrowser: {
          detail: "Готово на цьому пристрої.",
        },
        unsavedChanges: {
          detail: "Перш ніж вийти, натисніть «Зберегти шаблон» або «Зберегти й до пульта».",
        },
        notSaved: {
          detail: "Збережіть, коли все виглядає як слід.",
        },
      },
      sections: {
        livePreview: "Попередній перегляд Live",
        screen: "Екран",
        text: "Текст",
      },
      labels: {
        customColorAriaLabel: "{label}: свій колір",
        projectionSubtitles: "Субтитри на проєкторі:",
        presetName: "Назва шаблону",
        presetStatus: "Стан шаблону",
        safeModePrefix: "Безпечний режим:",
        focusedPreview: "Вибраний перегляд",
        clickToFocus: "Натисніть, щоб вибрати",
        blackoutPreviewAria: "{label}: попередній перегляд затемнення",
        safeAreaSummary: "{profile} / безпечна зона {percent}%",
        subtitleAreaSummary: "Ділянка субтитрів: {vertical} / {align} / X {x} / Y {y}",
        cuePosition: "Титр {position}",
        fineTuneReadout: "X {x} / Y {y}",
        screens: "Екрани",
        screenCountSingular: "{count} екран",
        screenCountPlural: "{count} екрани",
        screenSettings: "Налаштування екранів",
        editScreen: "Редагувати екран",
        screenLanguageSummary: "{label}: {language}",
        summarySeparator: " / ",
        textSizePx: "Розмір шрифту px",
      },
      actions: {
        disableProjection: "Вимкнути проєкцію",
        backToConsole: "Зберегти й до пульта",
        showSafeAreaGuide: "Показати безпечну зону",
        testCard: "Тестова таблиця",
        moveSubtitlesUp: "Зсунути субтитри вгору",
        moveSubtitlesLeft: "Зсунути субтитри ліворуч",
        moveSubtitlesRight: "Зсунути субтитри праворуч",
        moveSubtitlesDown: "Зсунути субтитри вниз",
        resetOffset: "Скинути зсув",
        unifiedSettings: "Спільні",
        perScreenSettings: "Для кожного екрана",
        copySettingsFrom: "Скопіювати налаштування іншого екрана",
        applyCopyToScreen: "Застосувати до: {label}",
        selectSourceForScreen: "Виберіть джерело для: {label}",
        restoreBasicDefaults: "Скинути основні налаштування",
        restoreAdvancedDefaults: "Скинути додаткові налаштування",
      },
      tooltips: {
        disableProjection: "Вимкнути проєкцію та повернутися до пульта.",
        backToConsole: "Зберегти налаштування проєктора та повернутися до пульта.",
        savePreset: "Зберегти ці налаштування проєктора на цьому пристрої.",
        downloadPreset: "Завантажити файл шаблону проєктора як резервну копію або для іншого комп’ютера.",
        uploadPreset: "Відкрити файл шаблону проєктора. Перегляньте налаштування, перш ніж зберігати.",
        safeMode:
          "Дбає, щоб текст на проєкторі легко читався. Вимкніть для довгих текстів, які навмисно займають багато рядків.",
        restoreBasicDefaults:
          "Повернути типові формат екрана, текст і розташування для того, що ви зараз редагуєте.",
        restoreAdvancedDefaults:
          "Повернути типові кольори, безпечну зону, висоту рядка, контур і налаштування вмісту для того, що ви зараз редагуєте.",
      },
      warnings: {
        safeModeLongCue: "деякі титри задовгі. Розділіть титр або вимкніть безпечний режим.",
        safeModeSmallText: "текст, дрібніший за {size}px, може бути важко прочитати.",
        nearSafeAreaEdge: "Близько до краю безпечної зони",
      },
      help: {
        eachScreenOpensWindow: "Кожен екран відкриває власне вікно проєкції.",
        unifiedAppliesToAllScreens:
          "Спільні налаштування змінюють формат і стиль на всіх увімкнених екранах.",
        onlyOneScreenEdited: "Водночас редагується лише один екран.",
        safeModeFixesTwoLines: "У безпечному режимі завжди 2 рядки.",
        longTextAllowsLines: "Для довгих текстів можна задати 1-50 рядків.",
      },
      statusMessages: {
        unsavedPreviewChanges: "Незбережені зміни в попередньому перегляді",
      },
    },
    outputs: {
      safety: "Проєкція починається з чорного екрана й не залежить від хмари.",
      output: "Проєкція",
      display: "Дисплей",
      primary: "Основний",
      openOutput: "Відкрити вікно проєкції",
      closeOutput: "Закрити вікно проєкції",
      outputOpen: "Відкрито — чорний екран",
      outputClosed: "Закрито",
      notReady: "Не готово",
      ready: "Готово",
      reactivate: "Увімкнути знову",
    },
    outputAvailability: {
      enableScreen: "Увімкніть цей екран в основних налаштуваннях.",
      closeBeforeChangingDisplay: "Закрийте це вікно проєкції, перш ніж змінювати його дисплей.",
      chooseDisplay: "Під’єднайте дисплей або виберіть доступний.",
      alreadyOpen: "Це вікно проєкції вже відкрите.",
    },
    readiness: {
      showReadiness: "Готовність до вистави",
      readinessBlocked: "Заблоковано",
      readinessWarning: "Потрібна перевірка на репетиції",
      readinessReady: "Готово",
      packageValidated: "Остаточну версію вистави перевірено",
      encryptedCacheReady: "Зашифрована локальна копія відкривається",
      languagesMaterialized: "Субтитри є всіма вибраними мовами",
      outputsMapped: "Кожному налаштованому екрану призначено дисплей",
      outputsHealthy: "Екрани справні; відновлювати нічого",
      viewportFitPassed: "Зображення кожного екрана вміщується на його дисплеї",
      outputOverflow: "Заблоковано — субтитри виходять за безпечну зону",
      recoveryLedgerWritable: "Локальний журнал відновлення доступний для запису",
      sleepProtectionReady: "Дисплеї не заснуть",
      testCardPassed: "Тестову таблицю підтверджено на кожному екрані",
      testCuePassed: "Тестовий титр підтверджено на кожному екрані",
      blackoutRoundTripPassed: "Затемнення й повернення підтверджено на кожному екрані",
    },
    scale: {
      sourceCanvas: "Базовий кадр",
      previewScale: "Масштаб перегляду",
      outputScale: "Масштаб проєкції",
      outputClosed: "Вікно закрито",
      scalingHint:
        "Розмір шрифту задано для цього кадру. Коли розмір вікна змінюється, масштабується все зображення, а налаштування шрифту залишається.",
      autoSaved: "Усі налаштування автоматично збережено на цьому пристрої",
      savingSettings: "Збереження налаштувань…",
      saveSettingsFailed: "Не вдалося зберегти налаштування. Ще раз натисніть «Зберегти шаблон».",
    },
  },
  projectionWindow: {
    picture: {
      testCardLabel: "ТЕСТОВА ТАБЛИЦЯ",
      testCardText: "Тестова таблиця проєкції",
      standbyShortText: "Очікування",
      standbyText: "Проєкція очікує початку",
    },
    toolbar: {
      transparent: "Прозоре тло",
      transparentHint:
        "Показує лише субтитри поверх інших зображень на цьому дисплеї. Вікно ненадовго закриється й відкриється знову.",
      transparentLive: "Недоступно під час Live",
      white: "Білий",
      yellow: "Жовтий",
      cyan: "Блакитний",
      black: "Чорний",
      custom: "Свій…",
      windowTitle: "Проєкція Orrivane Cue Vezevod",
      controlsLabel: "Керування вікном проєкції",
      moveWindow: "Перемістити вікно проєкції",
      moveHint: "Виберіть і натисніть стрілку, щоб трохи зсунути це вікно на дисплеї.",
      decreaseTextSize: "Зменшити шрифт",
      increaseTextSize: "Збільшити шрифт",
      resetPosition: "Скинути",
      resetPositionHint: "Скинути розташування; розмір шрифту залишиться",
      toggleFullscreen: "Увімкнути або вимкнути показ на весь екран",
      closeWindow: "Закрити вікно проєкції",
    },
  },
  qlab: {
    page: {
      subtitle:
        "Перетягніть субтитри в QLab. Під час вистави кожне GO в QLab перемикає субтитри в телефонах глядачів через Orrivane Cue Vezevod.",
      workspace: "Workspace QLab",
      refresh: "Оновити",
      checking: "Перевірка QLab…",
      workspaceHint: "Щоб узяти інший workspace, відкрийте його в QLab і натисніть «Оновити».",
      notEditable: "Спершу зупиніть QLab і перемкніть цей workspace у режим Edit.",
      enableHint:
        "Щоб GO в QLab перемикало субтитри в телефонах, увімкніть для цієї вистави керування з QLab на сторінці Deployment Tessery.",
      liveLocked: "Поки вистава йде в режимі Live, субтитри в QLab змінювати не можна.",
      license:
        "QLab потребує ліцензії, щоб виконувати Script cue, який за GO перемикає субтитри в телефонах. Без неї субтитри потраплять у QLab, але в телефонах не змінюватимуться.",
      inQlab: "У QLab: {n}",
      outdated: "Треба оновити: {n}",
      duplicate: "Розміщено більше одного разу: {n}",
      missing: "Не розміщено: {n}",
      updateAll: "Оновити всі субтитри в QLab",
      upToDate: "Субтитри в QLab актуальні",
      cannotCheck: "Не вдалося перевірити, які субтитри є в QLab. Натисніть «Оновити», щоб повторити.",
      format: "Як розміщуються в QLab:",
      change: "Змінити",
      language: "Мова",
      routing: "Якщо мов кілька",
      sameStage: "Одна під одною на одному Stage",
      separateStages: "Окремі Stage",
      qlabStageLabel: "Stage",
      stageName: "Назва Stage у QLab",
      stageNameFor: "Stage ({language})",
      stageOther: "+ Інша назва Stage…",
      stageNameHelp: "Має точно збігатися з назвою Stage у QLab.",
      stageUnsavedHint: "Збережіть workspace у QLab, щоб вибрати один із його Stage, або введіть назву.",
      stageMissing:
        "Цього Stage ще немає у збереженому workspace. Створіть його в QLab і збережіть, перш ніж перетягувати.",
      unpatched: "Не призначати Stage, задати його пізніше в QLab",
      stageHelpUnpatched: "Text cue розміщуються без Stage; виберіть його в QLab.",
      layer: "Шар",
      layerHelp:
        "Якщо на цьому Stage є відео або зображення, поставте шар субтитрів вище, інакше їх не буде видно.",
      shown: "Показано",
      hidden: "Сховано",
      search: "Пошук субтитрів",
      selected: "Вибрано: {n}",
      sendSelected: "Надіслати в QLab…",
      selectAll: "Вибрати всі",
      previousPage: "Попередні 200",
      nextPage: "Наступні 200",
      statusCurrent: "У QLab",
      statusOutdated: "Треба оновити",
      statusMissing: "Не розміщено",
      statusDuplicate: "Розміщено двічі",
      accessibilityCaption: "Субтитр для людей із порушеннями слуху",
      reasonTranslationMissing: "Немає перекладу",
      reasonEmptyText: "Немає тексту субтитру",
      selectFirst: "Натисніть на субтитри, щоб вибрати їх (можна кілька), і перетягніть їх разом у QLab",
      updateSelected: "Оновити ці субтитри в QLab: {n}",
      dragUnsupported: "Перетягнути не можна. Натомість надішліть вибрані субтитри в QLab.",
      dragHint: "Натисніть на вибраний субтитр і перетягніть його в QLab",
      dragNew: "нових: {n}",
      dragAlsoUpdate: "уже в QLab, оновляться після перетягування: {n}",
      preparing: "Підготовка до перетягування…",
      stageSaveToDrag:
        "У QLab є незбережені зміни. Збережіть workspace у QLab (⌘S) і натисніть «Оновити», щоб перетягувати з цим Stage.",
      dropNotVerified:
        "Не вдалося підтвердити, що субтитри потрапили в QLab. Перевірте QLab, перш ніж повторювати.",
      transferWorking: "Підготовка субтитрів і зв’язків із GO…",
      transferFinishing: "Завершення імпорту в QLab…",
      transferCancelling: "Зупинка після поточного кроку…",
      verifying: "Перевірка отриманих субтитрів у QLab: {n}…",
      transferHint:
        "Тримайте обидва застосунки відкритими, доки це не завершиться, навіть якщо субтитри вже з’явилися в QLab.",
      placedResult: "Нових субтитрів розміщено: {a}, оновлено на місці: {u}.",
      updatedResult: "Субтитрів оновлено на місці: {u}.",
      sendNeedsAnchor:
        "Виберіть у QLab cue, після якого мають стояти нові субтитри (або візьміть порожній cue list), і надішліть ще раз.",
      forceApply: "Застосувати всі налаштування застосунку…",
      forceWarning:
        "Замінити текст, мови, вигляд, Stage, шар і відтворення всіх імпортованих субтитрів вистави «{show}» у «{workspace}» налаштуваннями застосунку? Назви cue, нотатки оператора та решту cue буде збережено.",
      noQlab: "Відкрийте файл вистави в QLab і натисніть «Оновити».",
      automationDenied:
        "Дозвольте Orrivane Cue Vezevod керувати QLab: Системні параметри → Приватність і безпека → Автоматизація. Потім натисніть «Оновити».",
      cancelled: "Скасовано. Перевірте в QLab, які субтитри вже надіслано.",
      syncRequired: "Синхронізуйте цю виставу ще раз, щоб зберегти її титри для QLab на цьому Mac.",
      cueConflict:
        "Деякі cue із субтитрами в QLab повторюються, або в них змінено структуру чи час. Перевірте їх у QLab або виберіть для оновлення інші субтитри.",
      failed: "Не вдалося виконати дію. Натисніть «Оновити» та спробуйте ще раз.",
      languages: "Мови",
      language2: "Друга мова",
      language3: "Третя мова",
      none: "—",
      working: "Виконується…",
      followOn: "Застосунок іде за GO в QLab",
      followWaiting: "Застосунок ітиме за QLab, коли QLab і Orrivane Cue Vezevod будуть готові.",
      manualOn: "Вручну: GO в QLab не перемикає субтитрів у телефонах.",
      followIntro: "Після Go Live застосунок Orrivane Cue Vezevod сам іде за GO в QLab, щойно все це готово:",
      checkCues: "Субтитри в QLab актуальні",
      checkLive: "Вистава йде в режимі Live",
      checkBlackoutOff: "Затемнення вимкнено",
      checkReceiver:
        "Orrivane Cue Vezevod може отримувати сигнали QLab (зв’язок із QLab може займати інший застосунок)",
      checkPhonesSynced: "Телефони синхронізовано",
      switchManual: "Керувати вручну",
      resumeFollow: "Знову йти за QLab",
      lastGo: "Останнє GO: {cue}",
      consoleLocked: "Виставу веде QLab. Щоб вести її звідси, натисніть «Керувати вручну».",
      title: "QLab",
    },
    displaySettings: {
      title: "Вигляд субтитрів у QLab",
      apply: "Застосувати",
      preview: "Перегляд розташування",
      resetPosition: "Скинути розташування",
      alignment: "Вирівнювання тексту",
      help: "Розташування задається у відсотках від лівого верхнього кута. Для субтитрів, які вже є в QLab, натисніть «{forceApply}».",
      clipping: "Текст біля краю може обрізатися. Змініть його розташування або розмір.",
    },
    linkFolder: {
      required:
        "Виберіть спільну папку для локального підключення QLab та оновіть. Субтитри й облікові дані хмари там не зберігаються.",
    },
  },
  updates: {
    panel: {
      softwareUpdates: "Оновлення",
      checkUpdates: "Перевірити оновлення",
      checkingUpdates: "Перевірка підписаного списку оновлень…",
      updateCurrent: "Поточна версія",
      updateAvailable: "Доступне підписане оновлення",
      updateUnavailable: "У цій збірці оновлення вимкнено.",
      updateUpToDate: "У вас остання версія застосунку.",
      downloadUpdate: "Завантажити перевірене оновлення",
      downloadRollback: "Завантажити попередню підписану версію",
      downloadingUpdate: "Завантаження та перевірка…",
      updateReady: "Перевірене оновлення готове до встановлення вручну",
      revealUpdate: "Показати перевірене оновлення",
      updateBlockedLive: "Поки відкрито вікно проєкції, оновлення заблоковано.",
      updateFailed: "Не вдалося перевірити підписане оновлення. Установлений застосунок не змінився.",
    },
    prompts: {
      updateRestartRequired:
        "Не вдалося підтвердити, що оновлення завершено. Закрийте та знову відкрийте застосунок, перш ніж починати виставу. Налаштування та локальні вистави збережено.",
      updatePromptTitle: "Доступне оновлення застосунку",
      updatePromptBody:
        "Версія {version} готова. Оновити та перезапустити зараз? Налаштування та локальні вистави буде збережено.",
      updateAndRestart: "Оновити та перезапустити",
      updateLater: "Пізніше",
      installingUpdate: "Оновлення застосунку… Він перезапуститься, коли буде готовий.",
      updateFailed:
        "Не вдалося оновити застосунок. Налаштування та локальні вистави збережено. Можна спробувати ще раз.",
      rollbackPromptTitle: "Повернутися до попередньої версії застосунку?",
      rollbackPromptBody:
        "Установити підписану версію {version} і перезапустити? Теперішні налаштування та локальні вистави буде збережено. Спершу застосунок перевірить, чи зможе ця версія їх прочитати.",
      rollbackAndRestart: "Повернути попередню версію та перезапустити",
      installingRollback:
        "Повернення до попередньої версії застосунку… Він перезапуститься, коли буде готовий.",
    },
  },
  system: {
    messages: {
      authCallbackInvalid: "Не вдалося завершити авторизацію. Поверніться в застосунок і спробуйте ще раз.",
      authCallbackCancelled:
        "Авторизацію скасовано. Можна закрити це вікно та повернутися в Orrivane Cue Vezevod.",
      authCallbackReceived:
        "Авторизацію отримано. Можна закрити це вікно та повернутися в Orrivane Cue Vezevod.",
      startupFailed:
        "Не вдалося запустити застосунок. Зверніться до служби підтримки та повідомте код {code}.",
      presetFileType: "Шаблон проєкції Orrivane Cue",
      moveToApplicationsTitle: "Перемістити Orrivane Cue Vezevod у папку «Програми»?",
      moveToApplicationsDetail:
        "Запускайте застосунок із папки «Програми», щоб він міг установлювати оновлення. Синхронізовані вистави та налаштування залишаться на цьому Mac.",
      moveToApplicationsConfirm: "Перемістити у «Програми»",
      moveToApplicationsLater: "Не зараз",
      moveToApplicationsExists:
        "Копія Orrivane Cue Vezevod уже є в папці «Програми». Закрийте цю копію та відкрийте ту. Щоб замінити її, спершу видаліть старішу копію у Finder.",
      moveToApplicationsManual:
        "Не вдалося автоматично перемістити Orrivane Cue Vezevod. Закрийте застосунок, перетягніть його у Finder в папку «Програми» та відкрийте звідти.",
    },
    menu: {
      mainWindowLabel: "Відкрити головне вікно",
    },
    migration: {
      menu: "Імпортувати дані з App Store…",
      offer: "Використати налаштування та локальні вистави з версії App Store?",
      detail:
        "Копія з App Store не зміниться. Наявні дані застосунку із сайту буде збережено в резервній копії. Спершу закрийте застосунок з App Store.",
      grant: "Дозволити доступ до даних з App Store",
      failed: "Не вдалося скопіювати дані. Оригінали збережено. Спробуйте ще раз із меню «Файл».",
      blocked: "Перш ніж імпортувати дані, завершіть виставу та закрийте проєкцію.",
      restart: "Перезапустити, щоб імпортувати дані з App Store до відкриття пульта?",
      restartButton: "Перезапустити",
    },
  },
};
