/*
 * Holds the Turkish interface wording as one nested constant of plain strings, with no logic of
 * its own. Both imports are type-only, so they vanish at compile time and the English table serves
 * here just for its shape. Branches follow the areas of the app, from show list and console to
 * projection, QLab, updates and system menus, and a string is identified by its full key path. The
 * same key can therefore recur with different text: updateFailed under updates.panel says a signed
 * update could not be verified, while under updates.prompts it says the update failed and may be
 * retried.
 */
import type { Translation } from "../text-table";
import type { Texts } from "./en";

/**
 * Braced names such as {show} are placeholders, so they stay untranslated. Several messages quote
 * a button label by hand: “Yenile” repeats qlab.page.refresh and “Projeleri yenile” repeats
 * showList.cloudShows.refreshCloud, so renaming a label means editing those messages too. Turkish
 * endings change with the word before them, so {version} and {code} are followed by a fixed noun
 * that carries the ending, as in “{version} sürümü”. Nouns stay singular after a number, which is
 * why screenCountSingular and screenCountPlural match: a count of 3 reads “3 ekran”. The percent
 * sign comes first, so %{percent} with 5 reads “%5”.
 */
export const tr: Translation<Texts> = {
  common: {
    title: "Orrivane Cue Vezevod",
    live: "Live",
    version: "Sürüm",
    cancel: "İptal",
    tryAgain: "Tekrar dene",
    retry: "Tekrar dene",
    later: "Daha sonra",
    language: "Dil",
    cuesLabel: "cue",
    stageDirection: "Sahne yönergesi",
    skipStageDirections: "Sahne yönergelerini atla",
    hideCharacterNames: "Karakter adlarını gizle",
    untitledShow: "Hazırlanan gösteri",
    noPackage: "Bu Mac üzerinde henüz gösteri yok",
    noPackageHint:
      "Orrivane Cue’ya giriş yapın, bir gösterinin nihai sürümünü eşitleyin, ardından prova yapın veya Live durumuna geçin.",
    actionFailed: "Projeksiyon işlemi tamamlanamadı.",
  },
  navigation: {
    entry: {
      continueShow: "Gösteriye devam et",
      liveSwitchHint: "“{show}” şu anda Live. Başka bir gösteri açmadan önce bu gösteriyi bitirin.",
      outputSwitchHint:
        "“{show}” için bir projeksiyon penceresi açık. Başka bir gösteri açmadan önce projeksiyon pencerelerini kapatın.",
      openLiveConsole: "Live konsolunu aç",
      prepareQlab: "QLab için cue hazırla",
      goToPrepareQlab: "QLab için cue hazırlamaya git",
      backToShows: "Gösterilere dön",
    },
    surfaces: {
      console: "Konsol",
      returnToConsole: "Konsola dön",
    },
  },
  showList: {
    page: {
      shows: "Gösteriler",
      localPackageReady: "Gösteri bu Mac üzerinde hazır",
    },
    account: {
      cloudStatus: "Orrivane Cue",
      accountLabel: "hesabı",
      signedOut: "Çıkış yapıldı",
      signingIn: "Tarayıcı bekleniyor",
      connected: "Bağlı",
      offline: "Çevrimdışı — eşitlenen gösteri kullanılabilir",
      expired: "Oturumun süresi doldu",
      signIn: "Orrivane Cue’ya giriş yap",
      signOut: "Çıkış yap",
      memoryOnly: "Anahtar Zinciri kullanılamıyor. Bu bulut oturumu, uygulama kapanınca sona erer.",
      cloudIntegrationUnavailable: "Bu yerel derlemede bulut girişi ve eşitleme bilerek kapatılmıştır.",
    },
    signInFailures: {
      auth_timed_out: "Tarayıcıdan giriş çok uzun sürdü. Girişi yeniden başlatın.",
      auth_listener_failed:
        "Bu Mac, tarayıcıdan gelen giriş bilgilerini alamadı. Tekrar deneyin veya uygulamayı yeniden başlatın.",
      auth_grant_rejected: "Tek kullanımlık giriş reddedildi veya süresi doldu. Girişi yeniden başlatın.",
      auth_service_unavailable: "Giriş hizmeti geçici olarak kullanılamıyor. Daha sonra tekrar deneyin.",
      auth_response_invalid: "Uygulama, giriş yanıtını kullanamadı. Aşağıdaki kodu desteğe bildirin.",
      auth_storage_failed:
        "Bu Mac, giriş bilgilerini güvenle kaydedemedi. Anahtar Zinciri erişimini kontrol edip tekrar deneyin.",
      other: "Giriş tamamlanamadı. Tekrar deneyin; sorun sürerse aşağıdaki kodu desteğe bildirin.",
    },
    windowsStorage: {
      memoryOnly: "Güvenli depolama kullanılamıyor. Bu bulut oturumu, uygulama kapanınca sona erer.",
      saveFailed:
        "Bu PC, giriş bilgilerini güvenle kaydedemedi. Tekrar deneyin veya uygulamayı yeniden başlatın; sorun sürerse aşağıdaki kodu desteğe bildirin.",
      readFailed:
        "Bu PC, güvenle kaydedilmiş giriş bilgilerini okuyamadı. Tekrar deneyin veya uygulamayı yeniden başlatın. Kayıtlı gösteriniz değişmedi.",
    },
    picker: {
      title: "Gösteri seçin",
      hint: "Gösteriden önce altyazıları açın ve projeksiyonu hazırlayın.",
      needsSync: "İlk kullanımdan önce altyazıları eşitleyin",
      undeployed: "Henüz yayımlanmamış projeler",
      refreshPrompt:
        "Gösteriyi bulamıyor musunuz? Önce bir proje oluşturup altyazılarını Orrivane Cue üzerinde hazırlamanız gerekebilir.",
      moreActions: "Diğer işlemler",
    },
    cloudShows: {
      refreshCloud: "Projeleri yenile",
      refreshingCloud: "Projeler yenileniyor…",
      noCloudShows: "Kullanılabilir proje yok.",
      downloadCloud: "Bu Mac ile eşitle",
      downloadingCloud: "Eşitleniyor ve doğrulanıyor…",
      expiresAt: "Son geçerlilik",
      cloudSyncFailed: "Bulut yenilenemedi. Eşitlenen gösteriniz bu Mac üzerinde hâlâ kullanılabilir.",
      cloudRefreshFailed:
        "Projeler yüklenemedi. Bağlantınızı kontrol edip yeniden “Projeleri yenile” düğmesine basın.",
      deploymentRequired: "Altyazılar yayımlanmadı",
      deploymentRequiredHint: "Bu projeyi eşitlemeden önce altyazıları Orrivane Cue üzerinde yayımlayın.",
      openDeployment: "Orrivane Cue’da yayımlama sayfasını aç",
      readyOnMac: "Bu Mac üzerinde hazır",
      editInLanternquill: "Orrivane Cue’da düzenle",
      updateAvailableRevision: "Yeni nihai sürüm",
      activateUpdate: "Güncellemeyi incele",
      updateDialogTitle: "Daha yeni nihai sürüm etkinleştirilsin mi?",
      updateDialogBody:
        "Gösterinin nihai sürümü eşitlenecek, doğrulanacak ve etkinleştirilecek. Bu başarısız olursa mevcut sürüm kullanılabilir kalır.",
      cancelUpdate: "Mevcut sürümü koru",
      confirmUpdate: "Eşitle ve etkinleştir",
      pendingDownloadReady:
        "Yeni sürüm indirildi. Yalnızca siz isteyince, gösteri Live değilken ve projeksiyon pencereleri kapalıyken açılır.",
      openPendingDownload: "Yeni sürümü aç",
      pendingDownloadBlocked:
        "Yeni sürümü açmadan önce gösteriyi bitirin ve projeksiyon pencerelerini kapatın.",
    },
    localCopy: {
      localCacheRecovery:
        "Gösterinin yerel kopyası açılamadı. Tekrar deneyin veya internet olduğunda yeniden eşitleyin. Kopya silinmedi.",
      localCacheInvalid:
        "Gösterinin yerel kopyası doğrulanamadı ve kullanılamaz. İnternete bağlanıp gösteriyi yeniden eşitleyin. Kopya silinmedi.",
      localCacheWrongDate:
        "Bu bilgisayarın tarihi geriye gittiği için kayıtlı gösteriler açılmıyor. Bugünün tarihi doğruysa internete bağlanıp oturum açın: yeniden açılırlar.",
      localCacheUpdateRequired:
        "Bu gösteriyi açmak için Orrivane Cue Vezevod uygulamasını güncelleyin. Kayıtlı verileriniz korunur.",
    },
    expiredCopy: {
      signin:
        "Bu Mac üzerindeki kopyanın süresi doldu. Gösterinin yeni bir sürümü olup olmadığını görmek için giriş yapın.",
      refresh:
        "Bu Mac üzerindeki kopyanın süresi doldu. Yeniden eşitlenip eşitlenemeyeceğini görmek için projeleri yenileyin.",
      deployment:
        "Bu Mac üzerindeki kopyanın süresi doldu. Orrivane Cue üzerinde bu projenin yayımlama sayfasını açıp kullanım süresini uzatın, sonra buraya dönüp projeleri yenileyin ve eşitleyin.",
      dashboard:
        "Bu Mac üzerindeki kopyanın süresi doldu ve bu hesabın geçerli listesinde kullanılabilir kopya yok. Orrivane Cue üzerinde projeyi ve yayımını kontrol edin, sonra buraya dönüp projeleri yenileyin ve eşitleyin.",
    },
    cloudFailures: {
      access:
        "Bu hesabın Orrivane Cue Vezevod içindeki projelere erişimi yok. Proje sahibinden erişiminizi kontrol etmesini isteyin.",
      service:
        "Proje hizmeti kullanılamıyor. Daha sonra tekrar deneyin; sorun sürerse aşağıdaki kodu desteğe bildirin.",
      contract:
        "Uygulama, sunucudaki proje verilerini okuyamıyor. Uygulamanın sunucuyla uyumunun kontrol edilmesi için aşağıdaki kodu desteğe bildirin.",
      network: "Uygulama, proje hizmetine ulaşamadı. Bağlantıyı kontrol edip tekrar deneyin.",
      verification:
        "İndirilen gösteri reddedildi. Bu kopyayı kullanmayın; yeniden eşitleyin veya aşağıdaki kodu desteğe bildirin.",
      wrongDate: "Bu bilgisayarın tarihini ve saatini kontrol edip tekrar deneyin.",
    },
    offlineAdmission: {
      preparationFailed:
        "Bu gösteri için çevrimdışı erişim hazırlanamadı. İnternet bağlantınızı kontrol edin, gerekirse yeniden bağlanın ve tekrar eşitleyin; sorun sürerse aşağıdaki kodu desteğe bildirin.",
      passwordNotSetUp:
        "Yayımlanan bu sürüm çevrimdışı kullanılamaz, çünkü DOZ parolası belirlenmemiş. Orrivane Cue’da DOZ parolasını belirleyip altyazıları yeniden yayımlayın.",
      syncNeeded: "Kilidi çevrimdışı parolayla açmak için eşitleyin",
    },
    failures: {
      initialSnapshot:
        "Uygulama, geçerli durumunu yükleyemedi. Tekrar deneyin; sorun sürerse uygulamayı yeniden başlatın ve aşağıdaki kodu desteğe bildirin.",
      signInRestore:
        "Bu Mac, kayıtlı giriş bilgilerini Anahtar Zinciri’nden okuyamadı. Tekrar deneyin; sorun sürerse Anahtar Zinciri erişimini kontrol edin veya uygulamayı yeniden başlatın. Kayıtlı gösteriniz değişmedi.",
      signInRollback:
        "Giriş iptal edildikten sonra önceki hesap geri yüklenemedi. Eşitlemeden önce yeniden giriş yapın; bu bilgisayardaki doğrulanmış gösteri değişmedi.",
      cacheWrite:
        "Bu Mac, indirilen gösteriyi hazırlayamadı. Hangi gösterinin hazır olarak işaretlendiğine bakın, sonra yeniden eşitleyin.",
      externalOpen: "Tarayıcı açılamadı. Orrivane Cue’yu tarayıcınızda kendiniz açıp tekrar deneyin.",
      packageAdmission:
        "Gösterinin yerel kopyasının süresi doldu. DOZ’a girmeden önce projeleri yenileyin ve gösteriyi yeniden eşitleyin.",
    },
    password: {
      dozUnlockTitle: "DOZ parolasını girin",
      dozUnlockBody:
        "DOZ’un kilidini açınca bu gösterinin kontrolünü devralırsınız ve buluttaki mevcut operatörün yerine geçebilirsiniz.",
      dozPasswordLabel: "DOZ parolası",
      dozUnlockButton: "DOZ’un kilidini aç",
      dozPasswordRequired: "Devam etmek için DOZ parolasını girin.",
      dozPasswordRejected: "DOZ parolası kabul edilmedi. Tekrar deneyin.",
      dozUnlockUnavailable: "DOZ’un kilidi açılamadı. Bağlantıyı kontrol edip tekrar deneyin.",
      dozActivationTimeout:
        "Gösteri kontrolüne izin verildi, ancak kontrol zamanında etkinleşmedi. Birazdan tekrar deneyin. Buluttaki önceki operatörün yerine geçilmiş olabilir.",
    },
  },
  console: {
    header: {
      operatorLabel: "Operatör",
      statusConnecting: "Bağlanıyor...",
      endShow: "Gösteriyi bitir",
      goLive: "Go Live",
      viewersLabel: "İzleyiciler:",
      intermission: {
        buttonLabel: "Perde arası",
        title: "Perde arası",
        extend: "+5 dk",
        end: "Perde arasını bitir",
      },
    },
    cuePanel: {
      activeCue: "Geçerli cue",
      notStarted: "Henüz başlamadı",
      skippedMarker: "X",
      emptyCueText: "...",
    },
    paging: {
      earlierLines: "Önceki replikler",
      laterLines: "Sonraki replikler",
      leaveShowBlocked: "Önce gösteriyi tamamen bitirin.",
      contentUpdateWaiting: "Perde arasında veya Go Live öncesinde uygulayın.",
    },
    cueSearch: {
      noCueMatch: "Eşleşen altyazı yok. Bir replik numarası veya başka bir metin deneyin.",
    },
    previewPanel: {
      previewLabel: "Önizleme",
      mobilePreviewAria: "Telefon önizlemesi",
      projectionPreviewAria: "Projeksiyon önizlemesi",
      mobileMode: "Telefon",
      projectionMode: "Projeksiyon",
      setupRequired: "Ayar gerekli",
      screensLabel: "Ekranlar",
      rotateLabel: "Döndür",
      preLivePrompt: "“Go Live” ile başlatın",
      audienceHiddenPrompt: "Seyirci altyazıları görmüyor. “Go Live” ile başlatın",
    },
    controlBar: {
      lineLabel: "Replik",
      jumpPlaceholder: "#",
      jumpAction: "Cue’ya git",
      showPreviousLine: "Önceki repliği göster",
      lowGlareMode: "Konsol parlaklığı",
      previousTitle: "Geri",
      nextTitle: "İleri",
      blackout: "Karartma",
      blackoutActiveNotice: "Karartma açık: seyirci altyazıları görmüyor",
      cloudBehindNotice: "Bulut, projeksiyonun gerisinde.",
      resync: "Yeniden eşitle",
      mobileControlsProjectorPreviewNotice:
        "Projeksiyon önizlemesi, projeksiyon ayarlarını kullanır. Bu seçenekler yalnızca telefonlardaki altyazıları etkiler.",
    },
    state: {
      cannotSaveHint: "Bu bilgisayar gösteriyi kaydedemiyor. Disk dolu veya salt okunur olabilir.",
      calibrationHint:
        "Go Live öncesinde gösteriyi veya açık bir projeksiyon penceresini engelleyen sorunu giderin. Prova uyarılarını atlayabilirsiniz.",
      endShowRecoveryWarning:
        "Gösteri bu bilgisayarda bitti, ancak tamamen kapandığı doğrulanamadı. Yeniden başlamadan önce bağlanıp gösteriyi kontrol edin.",
      endShowLocalRecoveryWarning:
        "Gösteri henüz bitmedi: Bu Mac, bitişi kaydedemedi, bu yüzden Viewer hâlâ açık. Uygulamayı kapatmadan veya başka bir gösteri başlatmadan önce yeniden “Gösteriyi bitir” düğmesine basın. · DODAZEZEV_END_LOCAL_RECOVERY_WRITE_FAILED",
    },
    shortcuts: {
      nextCue: "GO / İleri",
      shortcutConflict: "Bu tuş zaten başka bir işleme atanmış.",
      shortcutDone: "Bitti",
      shortcutLiveLocked: "Kısayolları değiştirmek için önce gösteriyi bitirin.",
      shortcutPressKey: "Bir tuşa basın…",
      shortcutRestoreDefaults: "Varsayılanlara dön",
      shortcutSaveFailed: "Kısayol bu oturumda çalışıyor, ancak kaydedilemedi.",
      shortcutSettings: "Kısayollar",
      shortcutSettingsHint:
        "Bir işlem seçin, sonra tek bir harf, rakam, ok veya gezinme tuşuna basın; yanında başka tuş basılı olmasın.",
      shortcutUnsupported:
        "Tek bir harf, rakam, ok veya gezinme tuşu kullanın; yanında başka tuş basılı olmasın.",
    },
    footer: {
      qlabActiveOptionsHint:
        "Kontrol şu anda QLab’de. DOZ altyazı seçeneklerini değiştirmeden önce QLab kontrolünü durdurun veya QLab bağlantısını kesin.",
      qlabOpenControl: "QLab kontrolünü aç",
      qlabEnabledHint:
        "Yayımlanan bu sürümde QLab kontrolü açık. DOZ’u QLab’den yönetmek için yerel bağlantıyı kurun.",
      qlabEnabled: "QLab açık",
      beta: "beta",
      pageUpKey: "Page Up",
      pageDownKey: "Page Down",
      spaceKey: "Boşluk",
    },
    startPerformance: {
      title: "Gösteriyi başlat",
      connectBody:
        "Başlamadan önce seyirci telefonlarını bağlayın veya yalnızca bu Mac üzerinde başlatın. O durumda telefonlardaki altyazılar ilerlemez.",
      localBody:
        "Seyirci telefonlarına ulaşılamıyor. Yalnızca bu Mac üzerinde başlatılsın mı? Telefonlardaki altyazılar ilerlemez.",
      connectAndStart: "Telefonları bağla ve başlat",
      startLocal: "Yalnızca bu Mac üzerinde başlat",
      notReady: "Seyirci telefonları hazır değil. Tekrar deneyin veya yalnızca bu Mac üzerinde başlatın.",
    },
    phones: {
      closeAudiencePanel: "Seyirci panelini kapat",
      audienceUrlLabel: "Seyirci adresi",
      copyAudienceUrl: "Adresi kopyala",
      audienceUrlCopied: "Kopyalandı",
      showAudienceQr: "QR kodunu göster",
      hideAudienceQr: "QR kodunu gizle",
      audienceQrLabel: "Seyirci QR kodu",
      audienceQrTooLong: "Bu adres bir QR kodu için çok uzun.",
      openAudienceLinks: "Seyirci bağlantılarını Orrivane Cue’da gör",
      phoneDelivery: "Seyirci adresi ve QR kodu",
      phoneDisconnected: "Bağlı değil",
      phoneConnecting: "Bağlanıyor…",
      phoneConnected: "Bağlı",
      phoneOffline: "Çevrimdışı — yerel projeksiyon sürüyor",
      phoneReplaced: "Kontrolü başka bir operatör devraldı",
      phoneAhead: "Telefonlar daha ileride",
      phoneOutdated: "Daha yeni altyazı gerekli",
      connectPhones: "Seyirci telefonlarını bağla",
      reconnectPhones: "Seyirci telefonlarını yeniden bağla",
      disconnectPhones: "Seyirci telefonlarının bağlantısını kes",
      resyncPhones: "Geçerli durumu gönder",
      resyncNeeded: "Bulutla yeniden eşitlemeden önce bu bilgisayardaki geçerli durumu onaylayın.",
      resyncPublishing: "Geçerli durum gönderiliyor…",
      resyncCloudAhead: "Telefonlar daha ileride. Yeniden eşitlemeden önce konsolda aynı cue’ya ilerleyin.",
      cloudAck: "Buluttaki cue",
      viewerLiveAcknowledged: "Viewer, Live durumunu onayladı",
      viewerLivePending: "Viewer’ın Live durumunu onaylaması bekleniyor",
      cloudDelivery: "Seyirci adresi ve QR kodu",
    },
    audienceLink: {
      checking: "Seyirci adresi kontrol ediliyor…",
      unverified:
        "Geçerli seyirci adresi doğrulanamadı. İnternete bağlanıp tekrar deneyin. Bu bilgisayardaki kontrol çalışmaya devam eder.",
      unavailable:
        "Bu gösterinin etkin bir seyirci adresi yok. Yeni yayımlanan bir sürüm olup olmadığını görmek için projeleri yenileyin.",
    },
    subtitleUpdates: {
      historyUnavailable:
        "Altyazılar güvenle güncellenemedi, çünkü bu gösterinin kontrol geçmişi eksik. Mevcut altyazılar ve kontrol çalışmaya devam eder. Temsilden sonra gösteriyi bitirip yeniden yayımlayın, sonra altyazıları güncelleyin.",
      regionLabel: "Altyazı güncellemeleri",
      title: "Altyazıları güncelle",
      closeLabel: "Altyazı güncellemesini kapat",
      updating: "Altyazılar güncelleniyor…",
      applied: "Altyazılar güncellendi.",
      waiting: "Kontrolün geri gelmesi bekleniyor…",
      recovering: "Kontrol geri getiriliyor…",
      retrying: "Otomatik olarak yeniden deneniyor. Kontrol duraklatıldı.",
      paused: "Kontrol duraklatıldı.",
      newer: "Daha yeni altyazılar var. Bu güncellemeyi inceleyin.",
      retained: "Güncelleme başarısız oldu. Önceki altyazılar hâlâ etkin.",
      checkFailed: "Güncellemeler kontrol edilemedi.",
      confirm: "DOZ ve Viewer şimdi güncellensin mi? Kontrol kısa süre duraklar.",
      none: "Güncelleme yok.",
      close: "Kapat",
      review: "Son güncellemeyi incele",
      apply: "Güncellemeyi uygula",
    },
    runtime: {
      previewUnavailableTitle: "DOZ önizlemesi kullanılamıyor",
    },
    quitting: {
      quitLiveTitle: "Projeksiyon penceresi hâlâ açık",
      quitLiveBody:
        "Uygulamadan çıkarsanız bu bilgisayardaki tüm projeksiyon durur. “Karart ve uygulamadan çık” düğmesine ancak salonda güvenli olduğundan emin olunca basın.",
      cancelQuit: "Projeksiyonu açık tut",
      blackoutAndQuit: "Karart ve uygulamadan çık",
    },
  },
  projectorSettings: {
    shared: {
      languageLocked: "Bu diller, eşitlenen gösteriden gelir.",
      title: "Projeksiyon ayarları",
      summary: "Provadan önce bir projeksiyon ön ayarı hazırlayın.",
      screenLabels: {
        a: "Ekran A",
        b: "Ekran B",
        c: "Ekran C",
      },
      sections: {
        calibrationTests: "Kalibrasyon testleri",
        position: "Konum",
        basicSetup: "Temel ayarlar",
        advancedSettings: "Gelişmiş ayarlar",
        diagnostics: "Tanılama",
      },
      labels: {
        custom: "Özel",
        screenShape: "Ekran biçimi",
        width: "Genişlik",
        height: "Yükseklik",
        fontFamily: "Yazı tipi",
        textSize: "Yazı boyutu",
        weight: "Kalınlık",
        shadow: "Gölge",
        maxLines: "Maks. satır",
        lineHeight: "Satır yüksekliği",
        safeArea: "Güvenli alan",
        maxWidth: "Maks. genişlik",
        outline: "Kontur",
        textColor: "Metin rengi",
        backgroundColor: "Arka plan rengi",
        blackoutColor: "Karartma rengi",
        speakerNames: "Karakter adları",
        stageDirections: "Sahne yönergeleri",
        vertical: "Dikey",
        horizontal: "Yatay",
        fineTune: "İnce ayar",
        safeMode: "Güvenli mod",
        previewCue: "Cue {position} önizlemesi",
        emptyCueMode: "Cue boşsa",
      },
      actions: {
        savePreset: "Ön ayarı kaydet",
        downloadPreset: "Ön ayarı indir",
        uploadPreset: "Ön ayar yükle",
        showTestCard: "Test desenini göster",
        testCurrentCue: "Geçerli cue’yu dene",
        testBlackout: "Karartmayı dene",
        auto: "Otomatik",
        longestSentence: "En uzun cümle",
        previousCue: "Önceki cue",
        nextCue: "Sonraki cue",
        restoreShowPreset: "Gösterinin ön ayarını geri yükle",
        testCard: "Test deseni",
        moveSubtitlesUp: "Altyazıları yukarı kaydır",
        moveSubtitlesLeft: "Altyazıları sola kaydır",
        moveSubtitlesRight: "Altyazıları sağa kaydır",
        moveSubtitlesDown: "Altyazıları aşağı kaydır",
      },
      position: {
        top: "Üst",
        middle: "Orta",
        bottom: "Alt",
        left: "Sol",
        center: "Orta",
        right: "Sağ",
      },
      options: {
        off: "Yok",
        soft: "Yumuşak",
        strong: "Güçlü",
        thin: "İnce",
        medium: "Orta",
        show: "Göster",
        hide: "Gizle",
        blank: "Boş ekran",
        standby: "Beklemede",
        blackout: "Karartma",
      },
      recovery: {
        backWithoutSaving: "Kaydetmeden dön",
        backWithoutProjectorReady: "Projeksiyonsuz dön",
        savingBackToConsole: "Kaydediliyor...",
        backWithoutSavingTooltip: "Projeksiyon ayarlarını kaydetmeden konsola dön.",
        backWithoutProjectorReadyTooltip: "Projeksiyon altyazılarını açmadan konsola dön.",
        returnWithoutSavingAvailable: "Ayarlar kaydedilmedi.",
        projectorNotReadyStayInSettings:
          "Projeksiyon altyazıları hazır değil. Burada kalıp yeniden kaydedin.",
      },
    },
    editor: {
      screenProfiles: {
        sixteenNineProjector: {
          label: "16:9 projeksiyon",
          summary: "Altyazılar ortada, iki satır.",
        },
        fourThreeProjector: {
          label: "4:3 projeksiyon",
          summary: "Eski projeksiyon cihazları için yanlarda daha geniş boşluk.",
        },
        ultrawide: {
          label: "Ultra geniş",
          summary: "Çok geniş ekranlar için daha kısa satırlar.",
        },
        ledStrip: {
          label: "LED pano",
          summary: "Dar panolar için, iki altyazı satırıyla.",
        },
        custom: {
          label: "Özel",
          summary: "Gelişmiş ayarlarda elle kalibrasyon.",
        },
        customWithSize: "Özel {width}x{height}",
      },
      fontFamilies: {
        systemSans: "Sistem (tırnaksız)",
        systemSerif: "Sistem (tırnaklı)",
        systemMono: "Sistem (eş aralıklı)",
        cjkFallback: "CJK yedek yazı tipi",
      },
      fontWeights: {
        regular: "Normal",
        medium: "Orta",
        semibold: "Yarı kalın",
        bold: "Kalın",
      },
      presetStatus: {
        savedInThisBrowser: {
          detail: "Bu cihazda hazır.",
        },
        unsavedChanges: {
          detail: "Ayrılmadan önce “Ön ayarı kaydet” veya “Kaydet ve konsola dön” düğmesine basın.",
        },
        notSaved: {
          detail: "Her şey doğru göründüğünde kaydedin.",
        },
      },
      sections: {
        livePreview: "Live önizleme",
        screen: "Ekran",
        text: "Metin",
      },
      labels: {
        customColorAriaLabel: "{label}: özel renk",
        projectionSubtitles: "Projeksiyon altyazıları:",
        presetName: "Ön ayar adı",
        presetStatus: "Ön ayar durumu",
        safeModePrefix: "Güvenli mod:",
        focusedPreview: "Seçili önizleme",
        clickToFocus: "Seçmek için tıklayın",
        blackoutPreviewAria: "{label}: karartma önizlemesi",
        safeAreaSummary: "{profile} / güvenli alan %{percent}",
        subtitleAreaSummary: "Altyazı alanı: {vertical} / {align} / X {x} / Y {y}",
        cuePosition: "Cue {position}",
        fineTuneReadout: "X {x} / Y {y}",
        screens: "Ekranlar",
        screenCountSingular: "{count} ekran",
        screenCountPlural: "{count} ekran",
        screenSettings: "Ekran ayarları",
        editScreen: "Ekranı düzenle",
        screenLanguageSummary: "{label}: {language}",
        summarySeparator: " / ",
        textSizePx: "Yazı boyutu px",
      },
      actions: {
        disableProjection: "Projeksiyonu kapat",
        backToConsole: "Kaydet ve konsola dön",
        showSafeAreaGuide: "Güvenli alanı göster",
        resetOffset: "Kaydırmayı sıfırla",
        unifiedSettings: "Ortak",
        perScreenSettings: "Ekran başına",
        copySettingsFrom: "Başka bir ekranın ayarlarını kopyala",
        applyCopyToScreen: "{label} için uygula",
        selectSourceForScreen: "{label} için kaynak seçin",
        restoreBasicDefaults: "Temel ayarları sıfırla",
        restoreAdvancedDefaults: "Gelişmiş ayarları sıfırla",
      },
      tooltips: {
        disableProjection: "Projeksiyonu kapat ve konsola dön.",
        backToConsole: "Projeksiyon ayarlarını kaydet ve konsola dön.",
        savePreset: "Bu projeksiyon ayarlarını bu cihaza kaydet.",
        downloadPreset: "Yedek olarak veya başka bir bilgisayar için projeksiyon ön ayar dosyası indir.",
        uploadPreset: "Projeksiyon ön ayar dosyası yükle. Kaydetmeden önce ayarları gözden geçirin.",
        safeMode:
          "Projeksiyondaki metni okunaklı tutar. Bilerek çok satır kullanan uzun metinler için kapatın.",
        restoreBasicDefaults:
          "Şu anda düzenlediğiniz ekranlar için varsayılan ekran biçimine, metne ve konuma dön.",
        restoreAdvancedDefaults:
          "Şu anda düzenlediğiniz ekranlar için varsayılan renklere, güvenli alana, satır yüksekliğine, kontura ve içerik ayarlarına dön.",
      },
      warnings: {
        safeModeLongCue: "bazı cue’lar çok uzun. Cue’yu bölün veya güvenli modu kapatın.",
        longCueCount: "Çok uzun: {count}.",
        safeModeSmallText: "{size}px altındaki metin zor okunabilir.",
        nearSafeAreaEdge: "Güvenli alanın kenarına yakın",
      },
      help: {
        eachScreenOpensWindow: "Her ekran kendi projeksiyon penceresini açar.",
        unifiedAppliesToAllScreens: "Ortak ayarlar, biçimi ve stili tüm açık ekranlarda değiştirir.",
        onlyOneScreenEdited: "Aynı anda yalnızca bir ekran düzenlenir.",
        safeModeFixesTwoLines: "Güvenli modda her zaman 2 satır olur.",
        longTextAllowsLines: "Uzun metinler için 1-50 satır ayarlanabilir.",
      },
      statusMessages: {
        unsavedPreviewChanges: "Önizlemede kaydedilmemiş değişiklikler",
      },
    },
    readiness: {
      showReadiness: "Gösteriye hazırlık",
      readinessBlocked: "Engellendi",
      readinessWarning: "Provada kontrol gerekli",
      readinessReady: "Hazır",
      packageValidated: "Gösterinin nihai sürümü doğrulandı",
      encryptedCacheReady: "Şifreli yerel kopya açılıyor",
      languagesMaterialized: "Seçilen tüm dillerde altyazı var",
      outputsMapped: "Ayarlanan her ekrana monitör atandı",
      outputsHealthy: "Ekranlar sorunsuz; bekleyen kurtarma yok",
      viewportFitPassed: "Her ekranın görüntüsü monitörüne sığıyor",
      recoveryLedgerWritable: "Yerel kurtarma günlüğü yazılabiliyor",
      sleepProtectionReady: "Monitörler uykuya geçmeyecek",
      testCardPassed: "Test deseni her ekranda onaylandı",
      testCuePassed: "Deneme cue’su her ekranda onaylandı",
      blackoutRoundTripPassed: "Karartma ve geri dönüş her ekranda onaylandı",
    },
    scale: {
      sourceCanvas: "Referans görüntü",
      previewScale: "Önizleme ölçeği",
      outputScale: "Projeksiyon ölçeği",
      outputClosed: "Pencere kapalı",
      scalingHint:
        "Yazı boyutu bu görüntüye göredir. Pencerenin boyutu değişince tüm görüntü ölçeklenir, yazı ayarı değişmez.",
      autoSaved: "Tüm ayarlar bu cihaza otomatik kaydedildi",
      savingSettings: "Ayarlar kaydediliyor…",
      saveSettingsFailed: "Ayarlar kaydedilemedi. Yeniden “Ön ayarı kaydet” düğmesine basın.",
    },
  },
  outputs: {
    windows: {
      safety: "Projeksiyon siyah ekranla başlar ve buluttan bağımsızdır.",
      output: "Projeksiyon",
      display: "Monitör",
      primary: "Birincil",
      openOutput: "Projeksiyon penceresini aç",
      closeOutput: "Projeksiyon penceresini kapat",
      outputOpen: "Açık — siyah ekran",
      outputClosed: "Kapalı",
      notReady: "Hazır değil",
      ready: "Hazır",
      reactivate: "Yeniden etkinleştir",
      outputCueVisible: "Açık — cue görünüyor",
      outputStandbyVisible: "Açık — bekleme ekranı görünüyor",
      outputTestCardVisible: "Açık — test deseni görünüyor",
    },
    problems: {
      recoveryBlack:
        "Sorun çıkan projeksiyon penceresi aynı monitörde siyah ekranla yeniden açıldı. Kontrol edin, sonra “Yeniden etkinleştir” düğmesine basın.",
      displayRemoved:
        "Bir ekrana atanmış monitörün bağlantısı kesildi. Yerine başka monitör atanmadı; yeniden bağlayıp kontrol edin.",
      displayInUse: "Bu monitörü başka bir projeksiyon ekranı kullanıyor. Başka bir monitör seçin.",
      outputFailed:
        "Bir projeksiyon penceresi güvenle durduruldu. “Yeniden etkinleştir” düğmesine basmadan önce pencereyi açıp kontrol edin.",
      outputOverflow: "Engellendi — altyazılar güvenli alanın dışına taşıyor",
    },
    availability: {
      enableScreen: "Bu ekranı temel ayarlarda açın.",
      closeBeforeChangingDisplay: "Monitörünü değiştirmeden önce bu projeksiyon penceresini kapatın.",
      chooseDisplay: "Bir monitör bağlayın veya kullanılabilir bir monitör seçin.",
      alreadyOpen: "Bu projeksiyon penceresi zaten açık.",
    },
  },
  projectionWindow: {
    picture: {
      testCardLabel: "TEST DESENİ",
      testCardText: "Projeksiyon test deseni",
      standbyShortText: "Beklemede",
      standbyText: "Projeksiyon beklemede",
    },
    toolbar: {
      transparent: "Saydam",
      transparentHint:
        "Bu monitördeki diğer görüntülerin üzerinde yalnızca altyazıları gösterir. Pencere kısa süre kapanıp yeniden açılır.",
      transparentLive: "Live sırasında kullanılamaz",
      transparentUnsupported: "Bu masaüstü saydam pencereleri göstermiyor.",
      white: "Beyaz",
      yellow: "Sarı",
      cyan: "Camgöbeği",
      black: "Siyah",
      custom: "Özel…",
      windowTitle: "Orrivane Cue Vezevod Projeksiyonu",
      controlsLabel: "Projeksiyon penceresi kontrolleri",
      moveWindow: "Projeksiyon penceresini taşı",
      moveHint: "Pencereyi bu monitörde biraz kaydırmak için burayı seçip bir ok tuşuna basın.",
      decreaseTextSize: "Yazıyı küçült",
      increaseTextSize: "Yazıyı büyüt",
      resetPosition: "Sıfırla",
      resetPositionHint: "Konumu sıfırla; yazı boyutu kalır",
      toggleFullscreen: "Tam ekranı aç veya kapat",
      closeWindow: "Projeksiyon penceresini kapat",
    },
  },
  qlab: {
    page: {
      subtitle:
        "Altyazıları QLab’e sürükleyin. Gösteri sırasında QLab’deki her GO, Orrivane Cue Vezevod aracılığıyla seyircinin telefonlarındaki altyazıları ilerletir.",
      workspace: "QLab workspace",
      refresh: "Yenile",
      checking: "QLab kontrol ediliyor…",
      workspaceHint: "Başka bir workspace kullanmak için onu QLab’de açın, sonra “Yenile” düğmesine basın.",
      notEditable: "Önce QLab’i durdurun ve bu workspace için Edit moduna geçin.",
      stageUnknown:
        "QLab’de bu adda bir Stage yok. Başka birini seçin veya QLab’de oluşturun, sonra yeniden gönderin.",
      cuesSelected:
        "Altyazılar gönderilirken QLab’de başka cue’lar seçildi. Hepsi yeniden yerinde. Yeniden gönderin ve bitene kadar QLab’e dokunmayın.",
      numberTaken:
        "QLab’deki başka cue’lar bu altyazıların numaralarını zaten kullanıyor. Bu numaraları QLab’de değiştirin veya silin, sonra yeniden gönderin.",
      languagesOverlap: "Her dilin kendi Stage’i veya ortak bir Stage’de kendi konumu olmalıdır.",
      enableHint:
        "QLab’deki GO’nun telefonlardaki altyazıları ilerletmesi için web’deki Deployment Tessery sayfasında bu gösterinin QLab kontrolünü açın.",
      liveLocked: "Gösteri Live iken QLab altyazıları değiştirilemez.",
      license:
        "QLab’in, GO ile telefonlardaki altyazıları ilerleten Script cue’yu çalıştırmak için lisansa ihtiyacı var. Lisans olmadan altyazılar QLab’e yerleştirilir, ancak telefonlarda ilerlemez.",
      inQlab: "QLab’de: {n}",
      outdated: "Güncellenecek: {n}",
      duplicate: "Birden çok kez yerleştirilen: {n}",
      missing: "Yerleştirilmeyen: {n}",
      updateAll: "QLab’deki tüm altyazıları güncelle",
      upToDate: "QLab’deki altyazılar güncel",
      cannotCheck:
        "Hangi altyazıların QLab’de olduğu kontrol edilemedi. Tekrar denemek için “Yenile” düğmesine basın.",
      format: "QLab’e yerleştirme biçimi:",
      change: "Değiştir",
      routing: "Birden çok dil varsa",
      sameStage: "Tek Stage üzerinde alt alta",
      separateStages: "Ayrı Stage’ler",
      qlabStageLabel: "Stage",
      stageName: "QLab’deki Stage adı",
      stageNameFor: "Stage ({language})",
      stageOther: "+ Başka Stage adı…",
      stageNameHelp: "QLab’deki Stage adıyla tam olarak aynı olmalı.",
      stageUnsavedHint: "Stage’lerinden birini seçmek için workspace’i QLab’de kaydedin veya adı yazın.",
      stageMissing:
        "Bu Stage, kayıtlı workspace’te henüz yok. Sürüklemeden önce onu QLab’de oluşturup kaydedin.",
      unpatched: "Stage’i boş bırak, sonra QLab’de seç",
      stageHelpUnpatched: "Text cue’lar Stage olmadan yerleştirilir; Stage’i QLab’de seçin.",
      layer: "Katman",
      layerHelp:
        "Bu Stage video veya görüntü de gösteriyorsa altyazı katmanını onlarınkinden yükseğe koyun, yoksa altyazılar örtülür.",
      shown: "Görünür",
      hidden: "Gizli",
      search: "Altyazı ara",
      selected: "{n} seçili",
      sendSelected: "QLab’e gönder…",
      selectAll: "Tümünü seç",
      previousPage: "Önceki 200",
      nextPage: "Sonraki 200",
      statusCurrent: "QLab’de",
      statusOutdated: "Güncellenecek",
      statusMissing: "Yerleştirilmedi",
      statusDuplicate: "İki kez yerleştirildi",
      accessibilityCaption: "İşitme engelliler için altyazı",
      reasonTranslationMissing: "Çeviri yok",
      reasonEmptyText: "Altyazı metni yok",
      selectFirst: "Altyazıları tıklayıp seçin (birden çok olabilir), sonra birlikte QLab’e sürükleyin",
      updateSelected: "QLab’deki bu {n} altyazıyı güncelle",
      dragUnsupported: "Sürükleme kullanılamıyor. Bunun yerine seçili altyazıları QLab’e gönderin.",
      dragHint: "Seçili bir altyazıya basıp QLab’e sürükleyin",
      dragNew: "{n} yeni",
      dragAlsoUpdate: "QLab’de olan {n} altyazı bırakınca güncellenecek",
      preparing: "Sürükleme hazırlanıyor…",
      stageSaveToDrag:
        "QLab’de kaydedilmemiş değişiklikler var. Bu Stage ile sürüklemek için workspace’i QLab’de kaydedin (⌘S), sonra “Yenile” düğmesine basın.",
      dropNotVerified:
        "Altyazıların QLab’e ulaştığı doğrulanamadı. Tekrar denemeden önce QLab’i kontrol edin.",
      transferWorking: "Altyazılar ve GO bağlantıları hazırlanıyor…",
      transferFinishing: "QLab’e içe aktarma tamamlanıyor…",
      transferCancelling: "Bu adımdan sonra duracak…",
      verifying: "QLab’e ulaşan {n} altyazı kontrol ediliyor…",
      transferHint: "Altyazılar QLab’de görünse bile bu bitene kadar iki uygulamayı da açık tutun.",
      placedResult: "{a} yeni altyazı yerleştirildi, {u} altyazı yerinde güncellendi.",
      updatedResult: "{u} altyazı yerinde güncellendi.",
      sendNeedsAnchor:
        "QLab’de, yeni altyazıların arkasına geleceği cue’yu seçin (veya boş bir cue list kullanın), sonra yeniden gönderin.",
      forceApply: "Tüm uygulama ayarlarını uygula…",
      forceWarning:
        "“{workspace}” içindeki “{show}” gösterisinin içe aktarılan tüm altyazılarında metin, diller, görünüm, Stage, katman ve oynatma ayarları uygulamadaki ayarlarla değiştirilsin mi? Cue adları, operatör notları ve diğer cue’lar korunur.",
      noQlab: "Gösteri dosyanızı QLab’de açın, sonra “Yenile” düğmesine basın.",
      automationDenied:
        "Sistem Ayarları → Gizlilik ve Güvenlik → Otomasyon bölümünde Orrivane Cue Vezevod uygulamasının QLab’i denetlemesine izin verin, sonra “Yenile” düğmesine basın.",
      cancelled: "İptal edildi. Hangi altyazıların gönderildiğini QLab’de kontrol edin.",
      syncRequired: "QLab cue’larını bu Mac üzerinde saklamak için bu gösteriyi yeniden eşitleyin.",
      cueConflict:
        "QLab’deki bazı altyazı cue’ları yineleniyor veya yapısı ya da zamanlaması değişmiş. Bunları QLab’de kontrol edin veya güncellemek için başka altyazılar seçin.",
      failed: "İşlem tamamlanamadı. “Yenile” düğmesine basıp tekrar deneyin.",
      languages: "Diller",
      language2: "İkinci dil",
      language3: "Üçüncü dil",
      none: "—",
      working: "Çalışıyor…",
      followOn: "Uygulama, QLab’deki GO’yu takip ediyor",
      followWaiting: "QLab ve Orrivane Cue Vezevod hazır olunca uygulama QLab’i takip edecek.",
      manualOn: "Elle yönetim: QLab’deki GO, telefonlardaki altyazıları ilerletmez.",
      followIntro:
        "Go Live sonrasında, şunlar hazır olunca Orrivane Cue Vezevod kendiliğinden QLab’deki GO’yu takip eder:",
      checkCues: "QLab’deki altyazılar güncel",
      checkLive: "Gösteri Live",
      checkBlackoutOff: "Karartma kapalı",
      checkReceiver:
        "Orrivane Cue Vezevod, QLab’i dinleyebiliyor (QLab bağlantısını başka bir uygulama kullanıyor olabilir)",
      checkPhonesSynced: "Telefonlar eşitlendi",
      switchManual: "Elle yönet",
      resumeFollow: "Yeniden QLab’i takip et",
      lastGo: "Son GO: {cue}",
      consoleLocked:
        "Gösteriyi QLab yürütüyor. Buradan yürütmek için alttaki “QLab açık” düğmesini açın, sonra “Elle yönet” düğmesine basın.",
      title: "QLab",
    },
    displaySettings: {
      title: "QLab’de altyazı görünümü",
      apply: "Uygula",
      preview: "Yerleşim önizlemesi",
      resetPosition: "Konumu sıfırla",
      alignment: "Metin hizalama",
      help: "Konumlar, sol üst köşeden yüzde olarak verilir. QLab’de zaten olan altyazılar için “{forceApply}” düğmesini kullanın.",
      clipping: "Kenara yakın metin kesilebilir. Konumunu veya boyutunu değiştirin.",
    },
    linkFolder: {
      required:
        "Yerel QLab bağlantısı için ortak bir klasör seçin ve yenileyin. Altyazılar ve bulut oturum bilgileri burada saklanmaz.",
    },
  },
  updates: {
    panel: {
      softwareUpdates: "Yazılım güncellemeleri",
      checkUpdates: "Güncellemeleri kontrol et",
      checkingUpdates: "İmzalı güncelleme listesi kontrol ediliyor…",
      updateCurrent: "Geçerli sürüm",
      updateAvailable: "İmzalı güncelleme var",
      updateUnavailable: "Bu derlemede güncellemeler kapalı.",
      updateUpToDate: "Uygulama güncel.",
      downloadUpdate: "Doğrulanmış güncellemeyi indir",
      downloadRollback: "Önceki imzalı sürümü indir",
      downloadingUpdate: "İndiriliyor ve doğrulanıyor…",
      updateReady: "Doğrulanmış güncelleme elle kurulmaya hazır",
      revealUpdate: "Doğrulanmış güncellemeyi göster",
      updateBlockedLive: "Projeksiyon penceresi açıkken güncelleme yapılamaz.",
      updateFailed: "İmzalı güncelleme doğrulanamadı. Yüklü uygulama değişmedi.",
    },
    prompts: {
      updateRestartRequired:
        "Güncellemenin tamamlandığı doğrulanamadı. Bir gösteri başlatmadan önce uygulamadan çıkıp yeniden açın. Ayarlarınız ve çevrimdışı gösterileriniz korunur.",
      updatePromptTitle: "Uygulama güncellemesi var",
      updatePromptBody:
        "{version} sürümü hazır. Şimdi güncellenip yeniden başlatılsın mı? Ayarlarınız ve çevrimdışı gösterileriniz korunur.",
      updateAndRestart: "Güncelle ve yeniden başlat",
      installingUpdate: "Uygulama güncelleniyor… Hazır olunca yeniden başlayacak.",
      updateFailed:
        "Uygulama güncellenemedi. Ayarlarınız ve çevrimdışı gösterileriniz korundu. Tekrar deneyebilirsiniz.",
      rollbackPromptTitle: "Önceki uygulama sürümüne dönülsün mü?",
      rollbackPromptBody:
        "İmzalı {version} sürümü kurulup uygulama yeniden başlatılsın mı? Mevcut ayarlarınız ve çevrimdışı gösterileriniz korunur. Uygulama, önce bu sürümün onları okuyabildiğini kontrol eder.",
      rollbackAndRestart: "Önceki sürüme dön ve yeniden başlat",
      installingRollback: "Önceki uygulama sürümüne dönülüyor… Hazır olunca yeniden başlayacak.",
    },
  },
  system: {
    messages: {
      authCallbackInvalid: "Yetkilendirme tamamlanamadı. Uygulamaya dönüp tekrar deneyin.",
      authCallbackCancelled:
        "Yetkilendirme iptal edildi. Bu pencereyi kapatıp Orrivane Cue Vezevod uygulamasına dönebilirsiniz.",
      authCallbackReceived:
        "Yetkilendirme alındı. Bu pencereyi kapatıp Orrivane Cue Vezevod uygulamasına dönebilirsiniz.",
      startupFailed: "Uygulama başlatılamadı. Desteğe başvurup {code} kodunu bildirin.",
      startupDiskFull: "Disk dolu. Yer açın, ardından uygulamayı yeniden açın.",
      startupNotWritable:
        "Uygulama kendi klasörüne hiçbir şey kaydedemiyor. Disk salt okunur veya izniniz yok.",
      stillStarting: "Uygulama hâlâ başlatılıyor. Bu birkaç dakika sürebilir.",
      notResponding:
        "Uygulama zaten açık, ancak yanıt vermiyor. Yeniden başlatılsın mı? Gösteri sırasında, siz devam edene kadar seyirci siyah ekran görür.",
      notRespondingRestart: "Yeniden başlat",
      notRespondingWait: "Bekle",
      presetFileType: "Orrivane Cue projeksiyon ön ayarı",
      moveToApplicationsTitle: "Orrivane Cue Vezevod, Uygulamalar klasörüne taşınsın mı?",
      moveToApplicationsDetail:
        "Güncellemeleri kurabilmesi için uygulamayı Uygulamalar klasöründen çalıştırın. Eşitlenen gösterileriniz ve ayarlarınız bu Mac üzerinde kalır.",
      moveToApplicationsConfirm: "Uygulamalar klasörüne taşı",
      moveToApplicationsLater: "Şimdi değil",
      moveToApplicationsExists:
        "Uygulamalar klasöründe zaten bir Orrivane Cue Vezevod kopyası var. Bu kopyadan çıkıp oradakini açın. Onu değiştirmek için önce eski kopyayı Finder’da silin.",
      moveToApplicationsManual:
        "Orrivane Cue Vezevod otomatik olarak taşınamadı. Uygulamadan çıkın, onu Finder’da Uygulamalar klasörüne sürükleyin ve oradan açın.",
    },
    menu: {
      mainWindowLabel: "Ana pencereyi aç",
      standard: {
        file: "Dosya",
        edit: "Düzen",
        view: "Görüntü",
        window: "Pencere",
        help: "Yardım",
        closeWindow: "Pencereyi Kapat",
        quit: "Çık",
        undo: "Geri Al",
        redo: "Yinele",
        cut: "Kes",
        copy: "Kopyala",
        paste: "Yapıştır",
        selectAll: "Tümünü Seç",
        toggleFullScreen: "Tam Ekranı Aç/Kapat",
        minimize: "Simge Durumuna Küçült",
        zoom: "Büyüt/Küçült",
        bringAllToFront: "Tümünü Öne Getir",
      },
    },
    migration: {
      menu: "App Store verilerini içe aktar…",
      offer: "App Store’daki ayarlarınız ve çevrimdışı gösterileriniz kullanılsın mı?",
      detail:
        "App Store kopyası değişmez. Web sitesinden indirilen uygulamanın mevcut verileri yedekte saklanır. Önce App Store uygulamasını kapatın.",
      grant: "App Store verilerinize erişime izin verin",
      failed: "Veriler kopyalanamadı. Özgün veriler korundu. “Dosya” menüsünden tekrar deneyin.",
      blocked: "Verileri içe aktarmadan önce gösteriyi bitirin ve projeksiyonu kapatın.",
      restart: "Konsol açılmadan önce App Store verilerini içe aktarmak için yeniden başlatılsın mı?",
      restartButton: "Yeniden başlat",
    },
  },
};
