/*
 * Supplies the Russian wording for the show list, operator console, projector settings, projection
 * window, QLab page, update prompts and system dialogs. It is one constant object of nested string
 * groups, with no functions and no state of its own. Both imports are type-only, so they vanish
 * when compiled and this module loads no other locale at run time. The shape comes from the Texts
 * type of the "./en" module, passed through Translation, so keys are fixed by that type and only
 * the wording is decided here. Some strings carry named slots in braces, such as {show} or
 * {version}, which stay literal text until a caller fills them.
 */
import type { Translation } from "../text-table";
import type { Texts } from "./en";

/**
 * Keep slot names like {n} untranslated and spelled exactly, since a renamed slot is still a valid
 * string to the compiler. Counts mostly follow a colon to avoid Russian case agreement: with n =
 * 5, "Выбрано: {n}" reads "Выбрано: 5", whatever the number. screenCountPlural is inflected
 * instead: "{count} экрана" suits 2 to 4, and screenLabels names three screens. Several messages
 * quote a button's text, for example «Обновить проекты» or «Включить снова», so rewording that
 * label means editing those messages too; displaySettings.help uses the slot {forceApply} instead.
 */
export const ru: Translation<Texts> = {
  showList: {
    page: {
      title: "Orrivane Cue Vezevod",
      shows: "Спектакли",
      live: "Live",
      noPackage: "На этом Mac ещё нет спектаклей",
      noPackageHint:
        "Войдите в Orrivane Cue, синхронизируйте финальную версию спектакля, а затем начинайте репетицию или переходите в Live.",
      version: "Версия",
    },
    account: {
      cloudStatus: "Orrivane Cue",
      accountLabel: "(учётная запись)",
      signedOut: "Вход не выполнен",
      signingIn: "Ожидание браузера",
      connected: "Подключено",
      offline: "Не в сети — синхронизированный спектакль по-прежнему доступен",
      expired: "Сеанс истёк",
      signIn: "Войти в Orrivane Cue",
      signOut: "Выйти",
      cancelSignIn: "Отменить",
      tryAgain: "Повторить",
      memoryOnly: "Связка ключей недоступна. Этот сеанс облака закончится, когда приложение закроется.",
      cloudIntegrationUnavailable:
        "В этой локальной сборке вход в облако и синхронизация намеренно отключены.",
    },
    signInFailures: {
      auth_timed_out: "Вход через браузер занял слишком много времени. Начните вход заново.",
      auth_listener_failed:
        "Этот Mac не смог получить данные входа из браузера. Повторите попытку или перезапустите приложение.",
      auth_grant_rejected: "Одноразовый вход отклонён или устарел. Начните вход заново.",
      auth_service_unavailable: "Служба входа временно недоступна. Повторите попытку позже.",
      auth_response_invalid:
        "Приложение не смогло использовать ответ службы входа. Сообщите в поддержку код ниже.",
      auth_storage_failed:
        "Этот Mac не смог надёжно сохранить данные входа. Проверьте доступ к связке ключей и повторите попытку.",
      other: "Войти не удалось. Повторите попытку; если не поможет, сообщите в поддержку код ниже.",
    },
    windowsStorage: {
      memoryOnly:
        "Защищённое хранилище недоступно. Этот сеанс облака закончится, когда приложение закроется.",
      saveFailed:
        "Этот PC не смог надёжно сохранить данные входа. Повторите попытку или перезапустите приложение; если не поможет, сообщите в поддержку код ниже.",
      readFailed:
        "Этот PC не смог прочитать сохранённые данные входа. Повторите попытку или перезапустите приложение. Сохранённый спектакль не изменился.",
    },
    picker: {
      title: "Выберите спектакль",
      hint: "Откройте субтитры и подготовьте проекцию до начала спектакля.",
      needsSync: "Синхронизируйте субтитры перед первым использованием",
      undeployed: "Проекты, которые ещё не опубликованы",
      refreshPrompt:
        "Не нашли спектакль? Возможно, сначала нужно создать проект и подготовить его субтитры в Orrivane Cue.",
      languageLabel: "Язык",
      moreActions: "Другие действия",
    },
    entry: {
      continueShow: "Продолжить спектакль",
      liveSwitchHint: "«{show}» идёт в режиме Live. Завершите этот спектакль, прежде чем открыть другой.",
      outputSwitchHint:
        "У спектакля «{show}» открыто окно проекции. Закройте его окна проекции, прежде чем открыть другой спектакль.",
      openLiveConsole: "Открыть пульт Live",
      prepareQlab: "Подготовить титры для QLab",
      goToPrepareQlab: "Перейти к подготовке титров для QLab",
      backToShows: "Назад к спектаклям",
    },
    cloudShows: {
      refreshCloud: "Обновить проекты",
      refreshingCloud: "Обновление проектов…",
      noCloudShows: "Нет доступных проектов.",
      downloadCloud: "Синхронизировать с этим Mac",
      downloadingCloud: "Синхронизация и проверка…",
      expiresAt: "Действует до",
      cloudSyncFailed:
        "Не удалось обновить данные из облака. Синхронизированный спектакль по-прежнему доступен на этом Mac.",
      cloudRefreshFailed:
        "Не удалось загрузить проекты. Проверьте соединение и ещё раз нажмите «Обновить проекты».",
      deploymentRequired: "Субтитры не опубликованы",
      deploymentRequiredHint: "Опубликуйте субтитры в Orrivane Cue, прежде чем синхронизировать этот проект.",
      openDeployment: "Открыть публикацию в Orrivane Cue",
      readyOnMac: "Готов на этом Mac",
      editInLanternquill: "Редактировать в Orrivane Cue",
      updateAvailableRevision: "Новая финальная версия",
      activateUpdate: "Посмотреть обновление",
      updateDialogTitle: "Включить более новую финальную версию?",
      updateDialogBody:
        "Финальная версия спектакля будет синхронизирована, проверена и включена. Если это не удастся, нынешняя версия останется доступной.",
      cancelUpdate: "Оставить нынешнюю",
      confirmUpdate: "Синхронизировать и включить",
    },
    localCopy: {
      localCacheRecovery:
        "Не удалось открыть локальную копию спектакля. Повторите попытку или синхронизируйте его снова, когда появится сеть. Копия не удалена.",
      localCacheInvalid:
        "Локальная копия спектакля не прошла проверку, использовать её нельзя. Подключитесь к сети и синхронизируйте спектакль снова. Копия не удалена.",
      localCacheUpdateRequired:
        "Чтобы открыть этот спектакль, обновите Orrivane Cue Vezevod. Сохранённые данные останутся на месте.",
    },
    cloudFailures: {
      access:
        "У этой учётной записи нет доступа к проектам в Orrivane Cue Vezevod. Попросите владельца проекта проверить ваш доступ.",
      service:
        "Служба проектов недоступна. Повторите попытку позже; если не поможет, сообщите в поддержку код ниже.",
      contract:
        "Приложение не может прочитать данные проектов с сервера. Сообщите в поддержку код ниже, чтобы проверить совместимость приложения и сервера.",
      network:
        "Приложению не удалось связаться со службой проектов. Проверьте соединение и повторите попытку.",
      verification:
        "Скачанный спектакль отклонён. Не используйте его; синхронизируйте снова или сообщите в поддержку код ниже.",
    },
    offlineAdmission: {
      preparationFailed:
        "Не удалось подготовить доступ к этому спектаклю без сети. Проверьте подключение к интернету, при необходимости подключитесь снова и повторите синхронизацию; если не поможет, сообщите в поддержку код ниже.",
      passwordNotSetUp:
        "Эту публикацию нельзя использовать без сети: для неё не задан пароль DOZ. Задайте пароль DOZ в Orrivane Cue и опубликуйте субтитры снова.",
      syncNeeded: "Синхронизируйте, чтобы разблокировать паролем без сети",
    },
    failures: {
      initialSnapshot:
        "Приложению не удалось загрузить своё текущее состояние. Повторите попытку; если не поможет, перезапустите приложение и сообщите в поддержку код ниже.",
      signInRestore:
        "Этот Mac не смог прочитать данные входа из связки ключей. Повторите попытку; если не поможет, проверьте доступ к связке ключей или перезапустите приложение. Сохранённый спектакль не изменился.",
      signInRollback:
        "После отмены входа не удалось восстановить прежнюю учётную запись. Войдите снова, прежде чем синхронизировать; проверенный спектакль на этом компьютере не изменился.",
      cacheWrite:
        "Этот Mac не смог подготовить скачанный спектакль. Посмотрите, какой спектакль отмечен как готовый, и повторите синхронизацию.",
      externalOpen: "Не удалось открыть браузер. Откройте Orrivane Cue в браузере сами и повторите попытку.",
      packageAdmission:
        "Срок локальной копии спектакля истёк. Обновите проекты и синхронизируйте спектакль снова, прежде чем входить в DOZ.",
    },
    password: {
      dozUnlockTitle: "Введите пароль DOZ",
      dozUnlockBody:
        "Разблокировав DOZ, вы возьмёте управление спектаклем на себя и, возможно, замените нынешнего оператора в облаке.",
      dozPasswordLabel: "Пароль DOZ",
      dozUnlockButton: "Разблокировать DOZ",
      dozUnlockCancel: "Отменить",
      dozPasswordRequired: "Чтобы продолжить, введите пароль DOZ.",
      dozPasswordRejected: "Пароль DOZ не принят. Повторите попытку.",
      dozUnlockUnavailable: "Не удалось разблокировать DOZ. Проверьте соединение и повторите попытку.",
      dozActivationTimeout:
        "Управление спектаклем разрешено, но не включилось вовремя. Повторите попытку чуть позже. Прежний оператор в облаке, возможно, уже заменён.",
    },
  },
  console: {
    header: {
      operatorLabel: "Оператор",
      statusConnecting: "Подключение...",
      endShow: "Завершить спектакль",
      goLive: "Go Live",
      viewersLabel: "Зрители:",
      intermission: {
        buttonLabel: "Антракт",
        title: "Антракт",
        extend: "+5 мин",
        end: "Завершить антракт",
      },
    },
    surfaces: {
      console: "Пульт",
      returnToConsole: "Вернуться к пульту",
    },
    cuePanel: {
      activeCue: "Текущий титр",
      notStarted: "Ещё не начато",
      skippedMarker: "X",
      emptyCueText: "...",
    },
    paging: {
      earlierLines: "Предыдущие реплики",
      laterLines: "Следующие реплики",
      cancel: "Отменить",
      leaveShowBlocked: "Сначала полностью завершите спектакль.",
      contentUpdateWaiting: "Примените в антракте или до Go Live.",
      pendingDownloadReady:
        "Новая версия скачана. Она откроется только по вашей команде, когда спектакль не в режиме Live и окна проекции закрыты.",
      openPendingDownload: "Открыть новую версию",
      pendingDownloadBlocked:
        "Завершите спектакль и закройте окна проекции, прежде чем открыть новую версию.",
    },
    cueSearch: {
      noCueMatch: "Субтитры не найдены. Введите номер реплики или другой текст.",
    },
    previewPanel: {
      previewLabel: "Предпросмотр",
      mobilePreviewAria: "Предпросмотр телефона",
      projectionPreviewAria: "Предпросмотр проектора",
      mobileMode: "Телефон",
      projectionMode: "Проектор",
      setupRequired: "Нужна настройка",
      screensLabel: "Экраны",
      rotateLabel: "Повернуть",
      preLivePrompt: "Нажмите «Go Live», чтобы начать",
      audienceHiddenPrompt: "Зрители не видят субтитров. Нажмите «Go Live», чтобы начать",
    },
    controlBar: {
      lineLabel: "Реплика",
      jumpPlaceholder: "#",
      jumpAction: "Перейти к титру",
      skipStageDirections: "Пропускать ремарки",
      hideCharacterNames: "Скрыть имена персонажей",
      showPreviousLine: "Показать предыдущую реплику",
      lowGlareMode: "Приглушить",
      previousTitle: "Назад",
      nextTitle: "Далее",
      blackout: "Затемнение",
      blackoutActiveNotice: "Затемнение включено: зрители не видят субтитров",
      cloudBehindNotice: "Облако отстаёт от проекции.",
      resync: "Синхронизировать",
      mobileControlsProjectorPreviewNotice:
        "Предпросмотр проектора следует настройкам проектора. Эти переключатели действуют только на субтитры в телефонах.",
    },
    state: {
      calibrationHint:
        "Прежде чем нажать «Go Live», устраните то, что блокирует спектакль или открытое окно проекции. Предупреждения для репетиции можно пропустить.",
      cuesLabel: "титр.",
      endShowRecoveryWarning:
        "На этом компьютере спектакль завершён, но нет подтверждения, что он закрыт полностью. Подключитесь снова и проверьте спектакль, прежде чем начинать следующий.",
      endShowLocalRecoveryWarning:
        "Спектакль ещё не завершён: этот Mac не смог сохранить завершение, поэтому Viewer продолжает работать. Нажмите «Завершить спектакль» ещё раз, прежде чем закрыть приложение или начать другой спектакль. · DODAZEZEV_END_LOCAL_RECOVERY_WRITE_FAILED",
      localPackageReady: "Спектакль готов на этом Mac",
      outputCueVisible: "Открыто — виден титр",
      outputStandbyVisible: "Открыто — видно ожидание",
      outputTestCardVisible: "Открыто — видна настроечная таблица",
      stageDirection: "Ремарка",
      untitledShow: "Подготовленный спектакль",
      actionFailed: "Не удалось выполнить это действие с проекцией.",
    },
    safety: {
      recoveryBlack:
        "После сбоя окно проекции снова открылось на том же дисплее, с чёрным экраном. Проверьте его и нажмите «Включить снова».",
      displayRemoved:
        "Дисплей, назначенный экрану, отключён. Другой вместо него не назначен; подключите его снова и проверьте.",
      displayInUse: "Этот дисплей уже занят другим экраном проекции. Выберите другой дисплей.",
      outputFailed:
        "Одно из окон проекции безопасно остановлено. Откройте его и проверьте, прежде чем нажать «Включить снова».",
      quitLiveTitle: "Окно проекции ещё открыто",
      quitLiveBody:
        "Если закрыть приложение, вся проекция с этого компьютера остановится. Нажимайте «Затемнить и закрыть», только когда в зале это безопасно.",
      cancelQuit: "Оставить проекцию",
      blackoutAndQuit: "Затемнить и закрыть",
    },
    shortcuts: {
      nextCue: "GO / Далее",
      shortcutConflict: "Эта клавиша уже назначена другому действию.",
      shortcutDone: "Готово",
      shortcutLiveLocked: "Чтобы изменить горячие клавиши, завершите спектакль.",
      shortcutPressKey: "Нажмите клавишу…",
      shortcutRestoreDefaults: "Вернуть по умолчанию",
      shortcutSaveFailed: "Горячая клавиша работает в этом сеансе, но сохранить её не удалось.",
      shortcutSettings: "Горячие клавиши",
      shortcutSettingsHint:
        "Выберите действие и нажмите одну клавишу: букву, цифру, стрелку или клавишу навигации, без дополнительных клавиш.",
      shortcutUnsupported:
        "Нажмите одну букву, цифру, стрелку или клавишу навигации, без дополнительных клавиш.",
    },
    footer: {
      qlabActiveOptionsHint:
        "Сейчас управляет QLab. Остановите управление из QLab или отключите связь с QLab, прежде чем менять параметры субтитров DOZ.",
      qlabOpenControl: "Открыть управление из QLab",
      qlabEnabledHint:
        "Для этой публикации включено управление из QLab. Установите локальную связь, чтобы управлять DOZ из QLab.",
      qlabEnabled: "QLab включён",
      beta: "бета",
      pageUpKey: "Page Up",
      pageDownKey: "Page Down",
      spaceKey: "Пробел",
    },
    startPerformance: {
      title: "Начать спектакль",
      connectBody:
        "Перед началом подключите службу для зрителей или начните только на этом Mac. Без этой службы субтитры в телефонах сменяться не будут.",
      localBody:
        "Служба для зрителей недоступна. Начать только на этом Mac? Субтитры в телефонах сменяться не будут.",
      connectAndStart: "Подключить и начать",
      startLocal: "Начать только на этом Mac",
      notReady: "Служба для зрителей не готова. Повторите попытку или начните только на этом Mac.",
    },
    phones: {
      closeAudiencePanel: "Закрыть панель зрителей",
      audienceUrlLabel: "Адрес для зрителей",
      copyAudienceUrl: "Скопировать адрес",
      audienceUrlCopied: "Скопировано",
      showAudienceQr: "Показать QR-код",
      hideAudienceQr: "Скрыть QR-код",
      audienceQrLabel: "QR-код для зрителей",
      openAudienceLinks: "Посмотреть ссылки для зрителей в Orrivane Cue",
      phoneDelivery: "Адрес и QR-код для зрителей",
      phoneDisconnected: "Не подключено",
      phoneConnecting: "Подключение…",
      phoneConnected: "Подключено",
      phoneOffline: "Не в сети — локальная проекция продолжается",
      phoneReplaced: "Управление взял на себя другой оператор",
      connectPhones: "Подключить службу для зрителей",
      reconnectPhones: "Снова подключить службу для зрителей",
      disconnectPhones: "Отключить службу для зрителей",
      resyncPhones: "Отправить текущее состояние",
      resyncNeeded: "Подтвердите текущее состояние на этом компьютере, прежде чем синхронизировать облако.",
      resyncPublishing: "Отправка текущего состояния…",
      resyncCloudAhead:
        "Телефоны ушли вперёд. Перейдите на пульте к тому же титру, прежде чем синхронизировать.",
      cloudAck: "Титр в облаке",
      viewerLiveAcknowledged: "Viewer подтвердил Live",
      viewerLivePending: "Ожидание, пока Viewer подтвердит Live",
      cloudDelivery: "Адрес и QR-код для зрителей",
    },
    audienceLink: {
      checking: "Проверка адреса для зрителей…",
      unverified:
        "Не удалось проверить нынешний адрес для зрителей. Подключитесь к интернету и повторите попытку. Управление на этом компьютере продолжает работать.",
      unavailable:
        "У этого спектакля нет действующего адреса для зрителей. Обновите проекты, чтобы проверить, есть ли новая публикация.",
      retry: "Повторить",
    },
    subtitleUpdates: {
      historyUnavailable:
        "Безопасно обновить субтитры не удалось: нет истории управления этим спектаклем. Нынешние субтитры и управление продолжают работать. После показа завершите спектакль и опубликуйте его снова, а затем обновите субтитры.",
      regionLabel: "Обновления субтитров",
      title: "Обновить субтитры",
      closeLabel: "Закрыть обновление субтитров",
      updating: "Обновление субтитров…",
      applied: "Субтитры обновлены.",
      waiting: "Ожидание восстановления управления…",
      recovering: "Восстановление управления…",
      retrying: "Попытка повторяется автоматически. Управление приостановлено.",
      paused: "Управление приостановлено.",
      newer: "Есть более новые субтитры. Посмотрите это обновление.",
      retained: "Обновить не удалось. Показываются прежние субтитры.",
      checkFailed: "Не удалось проверить обновления.",
      confirm: "Обновить DOZ и Viewer сейчас? Управление ненадолго приостановится.",
      none: "Обновлений нет.",
      close: "Закрыть",
      cancel: "Отменить",
      review: "Посмотреть последнее обновление",
      retry: "Повторить",
      apply: "Применить обновление",
    },
    runtime: {
      previewUnavailableTitle: "Предпросмотр DOZ недоступен",
    },
  },
  projectorSettings: {
    shared: {
      languageLocked: "Эти языки заданы в синхронизированном спектакле.",
      title: "Настройки проектора",
      summary: "Настройте пресет проектора до репетиции.",
      screenLabels: {
        a: "Экран A",
        b: "Экран B",
        c: "Экран C",
      },
      sections: {
        calibrationTests: "Проверка калибровки",
        position: "Положение",
        basicSetup: "Основные настройки",
        advancedSettings: "Дополнительные настройки",
        diagnostics: "Диагностика",
      },
      labels: {
        custom: "Свой",
        screenShape: "Формат экрана",
        width: "Ширина",
        height: "Высота",
        fontFamily: "Шрифт",
        textSize: "Размер шрифта",
        weight: "Насыщенность",
        shadow: "Тень",
        maxLines: "Макс. строк",
        lineHeight: "Высота строки",
        safeArea: "Безопасная зона",
        maxWidth: "Макс. ширина",
        outline: "Контур",
        textColor: "Цвет текста",
        backgroundColor: "Цвет фона",
        blackoutColor: "Цвет затемнения",
        speakerNames: "Имена персонажей",
        stageDirections: "Ремарки",
        vertical: "По вертикали",
        horizontal: "По горизонтали",
        fineTune: "Подстройка",
        safeMode: "Безопасный режим",
        previewCue: "Предпросмотр титра {position}",
        emptyCueMode: "При пустом титре",
      },
      actions: {
        savePreset: "Сохранить пресет",
        downloadPreset: "Скачать пресет",
        uploadPreset: "Загрузить пресет",
        showTestCard: "Показать настроечную таблицу",
        testCurrentCue: "Проверить текущий титр",
        testBlackout: "Проверить затемнение",
        auto: "Авто",
        longestSentence: "Самая длинная фраза",
        previousCue: "Предыдущий титр",
        nextCue: "Следующий титр",
        restoreShowPreset: "Восстановить пресет спектакля",
      },
      position: {
        top: "Вверху",
        middle: "Посередине",
        bottom: "Внизу",
        left: "Слева",
        center: "По центру",
        right: "Справа",
      },
      options: {
        off: "Нет",
        soft: "Мягкая",
        strong: "Сильная",
        thin: "Тонкий",
        medium: "Средний",
        show: "Показать",
        hide: "Скрыть",
        blank: "Пустой экран",
        standby: "Ожидание",
        blackout: "Затемнение",
      },
      recovery: {
        backWithoutSaving: "Назад без сохранения",
        backWithoutProjectorReady: "Назад без проектора",
        savingBackToConsole: "Сохранение...",
        backWithoutSavingTooltip: "Вернуться к пульту, не сохраняя настройки проектора.",
        backWithoutProjectorReadyTooltip: "Вернуться к пульту, не включая субтитры на проекторе.",
        returnWithoutSavingAvailable: "Настройки не сохранены.",
        projectorNotReadyStayInSettings:
          "Субтитры на проекторе не готовы. Останьтесь здесь и сохраните ещё раз.",
      },
    },
    editor: {
      screenProfiles: {
        sixteenNineProjector: {
          label: "Проектор 16:9",
          summary: "Субтитры посередине, в две строки.",
        },
        fourThreeProjector: {
          label: "Проектор 4:3",
          summary: "Больше отступы по бокам для старых проекторов.",
        },
        ultrawide: {
          label: "Сверхширокий",
          summary: "Более короткие строки для очень широких экранов.",
        },
        ledStrip: {
          label: "Электронное табло",
          summary: "Для узких табло, с двумя строками субтитров.",
        },
        custom: {
          label: "Свой",
          summary: "Калибровка вручную в дополнительных настройках.",
        },
        customWithSize: "Свой {width}x{height}",
      },
      fontFamilies: {
        systemSans: "Системный без засечек",
        systemSerif: "Системный с засечками",
        systemMono: "Системный моноширинный",
        cjkFallback: "Запасной CJK",
      },
      fontWeights: {
        regular: "Обычный",
        medium: "Средний",
        semibold: "Полужирный",
        bold: "Жирный",
      },
      presetStatus: {
        savedInThisBrowser: {
          detail: "Готово на этом устройстве.",
        },
        unsavedChanges: {
          detail: "Прежде чем уйти, нажмите «Сохранить пресет» или «Сохранить и к пульту».",
        },
        notSaved: {
          detail: "Сохраните, когда всё выглядит как надо.",
        },
      },
      sections: {
        livePreview: "Предпросмотр Live",
        screen: "Экран",
        text: "Текст",
      },
      labels: {
        customColorAriaLabel: "{label}: свой цвет",
        projectionSubtitles: "Субтитры на проекторе:",
        presetName: "Название пресета",
        presetStatus: "Состояние пресета",
        safeModePrefix: "Безопасный режим:",
        focusedPreview: "Выбранный предпросмотр",
        clickToFocus: "Нажмите, чтобы выбрать",
        blackoutPreviewAria: "{label}: предпросмотр затемнения",
        safeAreaSummary: "{profile} / безопасная зона {percent}%",
        subtitleAreaSummary: "Область субтитров: {vertical} / {align} / X {x} / Y {y}",
        cuePosition: "Титр {position}",
        fineTuneReadout: "X {x} / Y {y}",
        screens: "Экраны",
        screenCountSingular: "{count} экран",
        screenCountPlural: "{count} экрана",
        screenSettings: "Настройки экранов",
        editScreen: "Редактировать экран",
        screenLanguageSummary: "{label}: {language}",
        summarySeparator: " / ",
        textSizePx: "Размер шрифта px",
      },
      actions: {
        disableProjection: "Выключить проекцию",
        backToConsole: "Сохранить и к пульту",
        showSafeAreaGuide: "Показать безопасную зону",
        testCard: "Настроечная таблица",
        moveSubtitlesUp: "Сдвинуть субтитры вверх",
        moveSubtitlesLeft: "Сдвинуть субтитры влево",
        moveSubtitlesRight: "Сдвинуть субтитры вправо",
        moveSubtitlesDown: "Сдвинуть субтитры вниз",
        resetOffset: "Сбросить сдвиг",
        unifiedSettings: "Общие",
        perScreenSettings: "Для каждого экрана",
        copySettingsFrom: "Скопировать настройки другого экрана",
        applyCopyToScreen: "Применить к: {label}",
        selectSourceForScreen: "Выберите источник для: {label}",
        restoreBasicDefaults: "Сбросить основные настройки",
        restoreAdvancedDefaults: "Сбросить дополнительные настройки",
      },
      tooltips: {
        disableProjection: "Выключить проекцию и вернуться к пульту.",
        backToConsole: "Сохранить настройки проектора и вернуться к пульту.",
        savePreset: "Сохранить эти настройки проектора на этом устройстве.",
        downloadPreset: "Скачать файл пресета проектора как резервную копию или для другого компьютера.",
        uploadPreset: "Загрузить файл пресета проектора. Проверьте настройки, прежде чем сохранять.",
        safeMode:
          "Следит, чтобы текст на проекторе легко читался. Выключите для длинных текстов, которые намеренно занимают много строк.",
        restoreBasicDefaults:
          "Вернуть формат экрана, текст и положение по умолчанию для того, что вы сейчас редактируете.",
        restoreAdvancedDefaults:
          "Вернуть цвета, безопасную зону, высоту строки, контур и настройки содержимого по умолчанию для того, что вы сейчас редактируете.",
      },
      warnings: {
        safeModeLongCue: "некоторые титры слишком длинные. Разделите титр или выключите безопасный режим.",
        safeModeSmallText: "текст мельче {size}px может быть трудно прочитать.",
        nearSafeAreaEdge: "Близко к краю безопасной зоны",
      },
      help: {
        eachScreenOpensWindow: "Каждый экран открывает своё окно проекции.",
        unifiedAppliesToAllScreens: "Общие настройки меняют формат и стиль на всех включённых экранах.",
        onlyOneScreenEdited: "Одновременно редактируется только один экран.",
        safeModeFixesTwoLines: "В безопасном режиме всегда 2 строки.",
        longTextAllowsLines: "Для длинных текстов можно задать 1-50 строк.",
      },
      statusMessages: {
        unsavedPreviewChanges: "Несохранённые изменения в предпросмотре",
      },
    },
    outputs: {
      safety: "Проекция начинается с чёрного экрана и не зависит от облака.",
      output: "Проекция",
      display: "Дисплей",
      primary: "Основной",
      openOutput: "Открыть окно проекции",
      closeOutput: "Закрыть окно проекции",
      outputOpen: "Открыто — чёрный экран",
      outputClosed: "Закрыто",
      notReady: "Не готово",
      ready: "Готово",
      reactivate: "Включить снова",
    },
    outputAvailability: {
      enableScreen: "Включите этот экран в основных настройках.",
      closeBeforeChangingDisplay: "Закройте это окно проекции, прежде чем сменить его дисплей.",
      chooseDisplay: "Подключите дисплей или выберите доступный.",
      alreadyOpen: "Это окно проекции уже открыто.",
    },
    readiness: {
      showReadiness: "Готовность к спектаклю",
      readinessBlocked: "Заблокировано",
      readinessWarning: "Нужна проверка на репетиции",
      readinessReady: "Готово",
      packageValidated: "Финальная версия спектакля проверена",
      encryptedCacheReady: "Зашифрованная локальная копия открывается",
      languagesMaterialized: "Субтитры есть на всех выбранных языках",
      outputsMapped: "Каждому настроенному экрану назначен дисплей",
      outputsHealthy: "Экраны исправны; восстанавливать нечего",
      viewportFitPassed: "Изображение каждого экрана помещается на его дисплее",
      outputOverflow: "Заблокировано — субтитры выходят за безопасную зону",
      recoveryLedgerWritable: "Локальный журнал восстановления доступен для записи",
      sleepProtectionReady: "Дисплеи не уйдут в сон",
      testCardPassed: "Настроечная таблица подтверждена на каждом экране",
      testCuePassed: "Тестовый титр подтверждён на каждом экране",
      blackoutRoundTripPassed: "Затемнение и возврат подтверждены на каждом экране",
    },
    scale: {
      sourceCanvas: "Базовый кадр",
      previewScale: "Масштаб предпросмотра",
      outputScale: "Масштаб проекции",
      outputClosed: "Окно закрыто",
      scalingHint:
        "Размер шрифта задан для этого кадра. При изменении окна масштабируется всё изображение, а настройка шрифта не меняется.",
      autoSaved: "Все настройки автоматически сохранены на этом устройстве",
      savingSettings: "Сохранение настроек…",
      saveSettingsFailed: "Не удалось сохранить настройки. Ещё раз нажмите «Сохранить пресет».",
    },
  },
  projectionWindow: {
    picture: {
      testCardLabel: "НАСТРОЕЧНАЯ ТАБЛИЦА",
      testCardText: "Настроечная таблица проекции",
      standbyShortText: "Ожидание",
      standbyText: "Проекция ожидает начала",
    },
    toolbar: {
      transparent: "Прозрачный фон",
      transparentHint:
        "Показывает только субтитры поверх других изображений на этом дисплее. Окно ненадолго закроется и откроется снова.",
      transparentLive: "Недоступно во время Live",
      white: "Белый",
      yellow: "Жёлтый",
      cyan: "Голубой",
      black: "Чёрный",
      custom: "Свой…",
      windowTitle: "Проекция Orrivane Cue Vezevod",
      controlsLabel: "Управление окном проекции",
      moveWindow: "Переместить окно проекции",
      moveHint: "Выберите и нажмите стрелку, чтобы немного сдвинуть это окно на дисплее.",
      decreaseTextSize: "Уменьшить шрифт",
      increaseTextSize: "Увеличить шрифт",
      resetPosition: "Сбросить",
      resetPositionHint: "Сбросить положение; размер шрифта останется",
      toggleFullscreen: "Включить или выключить полный экран",
      closeWindow: "Закрыть окно проекции",
    },
  },
  qlab: {
    page: {
      subtitle:
        "Перетащите субтитры в QLab. Во время спектакля каждое GO в QLab переключает субтитры в телефонах зрителей через Orrivane Cue Vezevod.",
      workspace: "Workspace QLab",
      refresh: "Обновить",
      checking: "Проверка QLab…",
      workspaceHint: "Чтобы взять другой workspace, откройте его в QLab и нажмите «Обновить».",
      notEditable: "Сначала остановите QLab и переключите этот workspace в режим Edit.",
      enableHint:
        "Чтобы GO в QLab переключало субтитры в телефонах, включите для этого спектакля управление из QLab на странице Deployment Tessery.",
      liveLocked: "Пока спектакль идёт в режиме Live, субтитры в QLab менять нельзя.",
      license:
        "QLab нужна лицензия, чтобы выполнять Script cue, который по GO переключает субтитры в телефонах. Без неё субтитры попадут в QLab, но в телефонах сменяться не будут.",
      inQlab: "В QLab: {n}",
      outdated: "Нужно обновить: {n}",
      duplicate: "Размещено больше одного раза: {n}",
      missing: "Не размещено: {n}",
      updateAll: "Обновить все субтитры в QLab",
      upToDate: "Субтитры в QLab актуальны",
      cannotCheck: "Не удалось проверить, какие субтитры есть в QLab. Нажмите «Обновить», чтобы повторить.",
      format: "Как размещаются в QLab:",
      change: "Изменить",
      language: "Язык",
      routing: "При нескольких языках",
      sameStage: "Друг под другом на одном Stage",
      separateStages: "Отдельные Stage",
      qlabStageLabel: "Stage",
      stageName: "Название Stage в QLab",
      stageNameFor: "Stage ({language})",
      stageOther: "+ Другое название Stage…",
      stageNameHelp: "Должно точно совпадать с названием Stage в QLab.",
      stageUnsavedHint: "Сохраните workspace в QLab, чтобы выбрать один из его Stage, или введите название.",
      stageMissing:
        "Этого Stage ещё нет в сохранённом workspace. Создайте его в QLab и сохраните, прежде чем перетаскивать.",
      unpatched: "Не назначать Stage, задать его позже в QLab",
      stageHelpUnpatched: "Text cue размещаются без Stage; выберите его в QLab.",
      layer: "Слой",
      layerHelp:
        "Если на этом Stage есть видео или изображения, поставьте слой субтитров выше, иначе их не будет видно.",
      shown: "Показаны",
      hidden: "Скрыты",
      search: "Поиск субтитров",
      selected: "Выбрано: {n}",
      sendSelected: "Отправить в QLab…",
      selectAll: "Выбрать все",
      previousPage: "Предыдущие 200",
      nextPage: "Следующие 200",
      statusCurrent: "В QLab",
      statusOutdated: "Нужно обновить",
      statusMissing: "Не размещён",
      statusDuplicate: "Размещён дважды",
      accessibilityCaption: "Субтитр для глухих и слабослышащих",
      reasonTranslationMissing: "Нет перевода",
      reasonEmptyText: "Нет текста субтитра",
      selectFirst: "Нажмите на субтитры, чтобы выбрать их (можно несколько), и перетащите их вместе в QLab",
      updateSelected: "Обновить эти субтитры в QLab: {n}",
      dragUnsupported: "Перетащить нельзя. Вместо этого отправьте выбранные субтитры в QLab.",
      dragHint: "Нажмите на выбранный субтитр и перетащите его в QLab",
      dragNew: "новых: {n}",
      dragAlsoUpdate: "уже в QLab, обновятся после перетаскивания: {n}",
      preparing: "Подготовка к перетаскиванию…",
      stageSaveToDrag:
        "В QLab есть несохранённые изменения. Сохраните workspace в QLab (⌘S) и нажмите «Обновить», чтобы перетаскивать с этим Stage.",
      dropNotVerified:
        "Не удалось подтвердить, что субтитры попали в QLab. Проверьте QLab, прежде чем повторять.",
      transferWorking: "Подготовка субтитров и связей с GO…",
      transferFinishing: "Завершение импорта в QLab…",
      transferCancelling: "Остановка после текущего шага…",
      verifying: "Проверка полученных субтитров в QLab: {n}…",
      transferHint:
        "Держите оба приложения открытыми, пока это не закончится, даже если субтитры уже появились в QLab.",
      placedResult: "Новых субтитров размещено: {a}, обновлено на месте: {u}.",
      updatedResult: "Субтитров обновлено на месте: {u}.",
      sendNeedsAnchor:
        "Выберите в QLab cue, после которого должны стоять новые субтитры (или возьмите пустой cue list), и отправьте ещё раз.",
      forceApply: "Применить все настройки приложения…",
      forceWarning:
        "Заменить текст, языки, вид, Stage, слой и воспроизведение всех импортированных субтитров спектакля «{show}» в «{workspace}» настройками приложения? Названия cue, заметки оператора и остальные cue сохранятся.",
      noQlab: "Откройте файл спектакля в QLab и нажмите «Обновить».",
      automationDenied:
        "Разрешите Orrivane Cue Vezevod управлять QLab: Системные настройки → Конфиденциальность и безопасность → Автоматизация. Затем нажмите «Обновить».",
      cancelled: "Отменено. Проверьте в QLab, какие субтитры уже отправлены.",
      syncRequired: "Синхронизируйте этот спектакль ещё раз, чтобы сохранить его титры для QLab на этом Mac.",
      cueConflict:
        "Некоторые cue с субтитрами в QLab повторяются, или у них изменены структура или время. Проверьте их в QLab или выберите для обновления другие субтитры.",
      failed: "Не удалось выполнить действие. Нажмите «Обновить» и повторите попытку.",
      languages: "Языки",
      language2: "Второй язык",
      language3: "Третий язык",
      none: "—",
      working: "Выполняется…",
      followOn: "Приложение следует за GO в QLab",
      followWaiting: "Приложение будет следовать за QLab, когда QLab и Orrivane Cue Vezevod будут готовы.",
      manualOn: "Вручную: GO в QLab не переключает субтитры в телефонах.",
      followIntro:
        "После Go Live приложение Orrivane Cue Vezevod само следует за GO в QLab, как только всё это готово:",
      checkCues: "Субтитры в QLab актуальны",
      checkLive: "Спектакль идёт в режиме Live",
      checkBlackoutOff: "Затемнение выключено",
      checkReceiver:
        "Orrivane Cue Vezevod может получать сигналы QLab (связь с QLab может занимать другое приложение)",
      checkPhonesSynced: "Телефоны синхронизированы",
      switchManual: "Управлять вручную",
      resumeFollow: "Снова следовать за QLab",
      lastGo: "Последнее GO: {cue}",
      consoleLocked: "Спектакль ведёт QLab. Чтобы вести его отсюда, нажмите «Управлять вручную».",
      title: "QLab",
    },
    displaySettings: {
      title: "Вид субтитров в QLab",
      apply: "Применить",
      preview: "Предпросмотр расположения",
      resetPosition: "Сбросить положение",
      alignment: "Выравнивание текста",
      help: "Положение задаётся в процентах от левого верхнего угла. Для субтитров, которые уже есть в QLab, нажмите «{forceApply}».",
      clipping: "Текст у края может обрезаться. Измените его положение или размер.",
    },
    linkFolder: {
      required:
        "Выберите общую папку для локального подключения QLab и обновите. Субтитры и данные входа в облако там не сохраняются.",
    },
  },
  updates: {
    panel: {
      softwareUpdates: "Обновления",
      checkUpdates: "Проверить обновления",
      checkingUpdates: "Проверка подписанного списка обновлений…",
      updateCurrent: "Текущая версия",
      updateAvailable: "Доступно подписанное обновление",
      updateUnavailable: "В этой сборке обновления отключены.",
      updateUpToDate: "У вас последняя версия приложения.",
      downloadUpdate: "Скачать проверенное обновление",
      downloadRollback: "Скачать предыдущую подписанную версию",
      downloadingUpdate: "Скачивание и проверка…",
      updateReady: "Проверенное обновление готово к установке вручную",
      revealUpdate: "Показать проверенное обновление",
      updateBlockedLive: "Пока открыто окно проекции, обновления заблокированы.",
      updateFailed: "Не удалось проверить подписанное обновление. Установленное приложение не изменилось.",
    },
    prompts: {
      updateRestartRequired:
        "Не удалось подтвердить, что обновление завершено. Закройте и снова откройте приложение, прежде чем начинать спектакль. Настройки и локальные спектакли сохранены.",
      updatePromptTitle: "Доступно обновление приложения",
      updatePromptBody:
        "Версия {version} готова. Обновить и перезапустить сейчас? Настройки и локальные спектакли сохранятся.",
      updateAndRestart: "Обновить и перезапустить",
      updateLater: "Позже",
      installingUpdate: "Обновление приложения… Оно перезапустится, когда будет готово.",
      updateFailed:
        "Не удалось обновить приложение. Настройки и локальные спектакли сохранены. Можно повторить попытку.",
      rollbackPromptTitle: "Вернуться к предыдущей версии приложения?",
      rollbackPromptBody:
        "Установить подписанную версию {version} и перезапустить? Нынешние настройки и локальные спектакли сохранятся. Сначала приложение проверит, сможет ли эта версия их прочитать.",
      rollbackAndRestart: "Вернуть предыдущую версию и перезапустить",
      installingRollback: "Возврат к предыдущей версии приложения… Оно перезапустится, когда будет готово.",
    },
  },
  system: {
    messages: {
      authCallbackInvalid: "Не удалось завершить авторизацию. Вернитесь в приложение и повторите попытку.",
      authCallbackCancelled:
        "Авторизация отменена. Можно закрыть это окно и вернуться в Orrivane Cue Vezevod.",
      authCallbackReceived:
        "Авторизация получена. Можно закрыть это окно и вернуться в Orrivane Cue Vezevod.",
      startupFailed: "Не удалось запустить приложение. Обратитесь в поддержку и сообщите код {code}.",
      presetFileType: "Пресет проекции Orrivane Cue",
      moveToApplicationsTitle: "Переместить Orrivane Cue Vezevod в папку «Программы»?",
      moveToApplicationsDetail:
        "Запускайте приложение из папки «Программы», чтобы оно могло устанавливать обновления. Синхронизированные спектакли и настройки останутся на этом Mac.",
      moveToApplicationsConfirm: "Переместить в «Программы»",
      moveToApplicationsLater: "Не сейчас",
      moveToApplicationsExists:
        "Копия Orrivane Cue Vezevod уже есть в папке «Программы». Закройте эту копию и откройте ту. Чтобы заменить её, сначала удалите старую копию в Finder.",
      moveToApplicationsManual:
        "Не удалось автоматически переместить Orrivane Cue Vezevod. Закройте приложение, перетащите его в Finder в папку «Программы» и откройте оттуда.",
    },
    menu: {
      mainWindowLabel: "Открыть главное окно",
    },
    migration: {
      menu: "Импортировать данные из App Store…",
      offer: "Использовать настройки и локальные спектакли из версии App Store?",
      detail:
        "Копия из App Store не изменится. Имеющиеся данные приложения с сайта сохранятся в резервной копии. Сначала закройте приложение из App Store.",
      grant: "Разрешить доступ к данным из App Store",
      failed: "Не удалось скопировать данные. Оригиналы сохранены. Повторите попытку из меню «Файл».",
      blocked: "Прежде чем импортировать данные, завершите спектакль и закройте проекцию.",
      restart: "Перезапустить, чтобы импортировать данные из App Store до открытия пульта?",
      restartButton: "Перезапустить",
    },
  },
};
