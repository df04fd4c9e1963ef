/*
 * Supplies the Polish interface text as one constant of nested string groups, arranged by screen
 * and then by topic. It holds data only: both imports are type-only and vanish at compile time, so
 * loading this module pulls in neither the English table nor the table helper. A text is reached
 * by its path of keys, so the same last key can carry different wording in two groups, as
 * updateFailed does under updates.panel and updates.prompts. Many hints quote button labels
 * defined elsewhere in the object, which ties separate groups together through their wording
 * alone.
 */
import type { Translation } from "../text-table";
import type { Texts } from "./en";

/**
 * The annotation checks keys, not wording. Renaming a label means searching for its quoted copies:
 * qlab.page.consoleLocked repeats both console.footer.qlabEnabled and qlab.page.switchManual.
 * Brace tokens are ordinary characters in these double-quoted strings, so keep their spelling
 * exactly when rewording; placedResult uses {a} for new subtitles and {u} for updated ones. Polish
 * nouns change form with the number, so counts mostly follow a colon: "Wybrane: {n}" reads
 * correctly for 1, 3 or 5. screenCountPlural instead uses "ekrany", which fits 2 to 4, enough for
 * the three screens named in screenLabels; 5 would need "ekranów".
 */
export const pl: Translation<Texts> = {
  common: {
    title: "Orrivane Cue Vezevod",
    live: "Live",
    version: "Wersja",
    cancel: "Anuluj",
    tryAgain: "Spróbuj ponownie",
    retry: "Ponów",
    later: "Później",
    language: "Język",
    cuesLabel: "cue",
    stageDirection: "Didaskalia",
    skipStageDirections: "Pomijaj didaskalia",
    hideCharacterNames: "Ukrywaj imiona postaci",
    untitledShow: "Przygotowany spektakl",
    noPackage: "Na tym komputerze Mac nie ma jeszcze spektakli",
    noPackageHint:
      "Zaloguj się do Orrivane Cue, zsynchronizuj finalną wersję spektaklu, a potem zrób próbę albo przejdź do Live.",
    actionFailed: "Nie udało się wykonać tego działania w oknie projekcji.",
  },
  navigation: {
    entry: {
      continueShow: "Kontynuuj spektakl",
      liveSwitchHint: "„{show}” jest Live. Zakończ ten spektakl, zanim otworzysz inny.",
      outputSwitchHint:
        "„{show}” ma otwarte okno projekcji. Zamknij jego okna projekcji, zanim otworzysz inny spektakl.",
      openLiveConsole: "Otwórz konsolę Live",
      prepareQlab: "Przygotuj cue dla QLab",
      goToPrepareQlab: "Przejdź do „Przygotuj cue dla QLab”",
      backToShows: "Wróć do spektakli",
    },
    surfaces: {
      console: "Konsola",
      returnToConsole: "Wróć do konsoli",
    },
  },
  showList: {
    page: {
      shows: "Spektakle",
      localPackageReady: "Spektakl gotowy na tym komputerze Mac",
    },
    account: {
      cloudStatus: "Orrivane Cue",
      accountLabel: "(konto)",
      signedOut: "Wylogowano",
      signingIn: "Oczekiwanie na przeglądarkę",
      connected: "Połączono",
      offline: "Offline — zsynchronizowany spektakl jest nadal dostępny",
      expired: "Sesja wygasła",
      signIn: "Zaloguj się do Orrivane Cue",
      signOut: "Wyloguj się",
      memoryOnly: "Pęk kluczy jest niedostępny. Ta sesja w chmurze skończy się po zamknięciu aplikacji.",
      cloudIntegrationUnavailable:
        "W tej lokalnej kompilacji logowanie do chmury i synchronizacja są celowo wyłączone.",
    },
    signInFailures: {
      auth_timed_out: "Logowanie w przeglądarce trwało zbyt długo. Zacznij logowanie od nowa.",
      auth_listener_failed:
        "Ten Mac nie odebrał danych logowania z przeglądarki. Spróbuj jeszcze raz albo uruchom aplikację ponownie.",
      auth_grant_rejected: "Jednorazowe logowanie zostało odrzucone albo wygasło. Zacznij logowanie od nowa.",
      auth_service_unavailable: "Usługa logowania jest chwilowo niedostępna. Spróbuj ponownie później.",
      auth_response_invalid:
        "Aplikacja nie może użyć odpowiedzi usługi logowania. Przekaż pomocy technicznej poniższy kod.",
      auth_storage_failed:
        "Ten Mac nie mógł bezpiecznie zapisać danych logowania. Sprawdź dostęp do pęku kluczy i spróbuj ponownie.",
      other:
        "Nie udało się zalogować. Spróbuj ponownie; jeśli to nie pomoże, przekaż pomocy technicznej poniższy kod.",
    },
    windowsStorage: {
      memoryOnly:
        "Bezpieczny magazyn jest niedostępny. Ta sesja w chmurze skończy się po zamknięciu aplikacji.",
      saveFailed:
        "Ten PC nie mógł bezpiecznie zapisać danych logowania. Spróbuj jeszcze raz albo uruchom aplikację ponownie; jeśli to nie pomoże, przekaż pomocy technicznej poniższy kod.",
      readFailed:
        "Ten PC nie mógł odczytać bezpiecznie zapisanych danych logowania. Spróbuj jeszcze raz albo uruchom aplikację ponownie. Zapisany spektakl pozostał bez zmian.",
    },
    picker: {
      title: "Wybierz spektakl",
      hint: "Otwórz napisy i przygotuj projekcję przed spektaklem.",
      needsSync: "Zsynchronizuj napisy przed pierwszym użyciem",
      undeployed: "Projekty jeszcze nieopublikowane",
      refreshPrompt:
        "Nie widzisz spektaklu? Być może trzeba najpierw utworzyć projekt i przygotować jego napisy w Orrivane Cue.",
      moreActions: "Więcej działań",
    },
    cloudShows: {
      refreshCloud: "Odśwież projekty",
      refreshingCloud: "Odświeżanie projektów…",
      noCloudShows: "Brak dostępnych projektów.",
      downloadCloud: "Synchronizuj z tym komputerem Mac",
      downloadingCloud: "Synchronizowanie i sprawdzanie…",
      expiresAt: "Ważne do",
      cloudSyncFailed:
        "Nie można odświeżyć danych z chmury. Zsynchronizowany spektakl jest nadal dostępny na tym komputerze Mac.",
      cloudRefreshFailed:
        "Nie udało się wczytać projektów. Sprawdź połączenie i jeszcze raz wybierz „Odśwież projekty”.",
      deploymentRequired: "Napisy nieopublikowane",
      deploymentRequiredHint: "Opublikuj napisy w Orrivane Cue, zanim zsynchronizujesz ten projekt.",
      openDeployment: "Otwórz publikację w Orrivane Cue",
      readyOnMac: "Gotowy na tym komputerze Mac",
      editInLanternquill: "Edytuj w Orrivane Cue",
      updateAvailableRevision: "Nowa finalna wersja",
      activateUpdate: "Zobacz aktualizację",
      updateDialogTitle: "Włączyć nowszą finalną wersję?",
      updateDialogBody:
        "Finalna wersja spektaklu zostanie zsynchronizowana, sprawdzona i włączona. Jeśli się to nie uda, obecna wersja pozostanie dostępna.",
      cancelUpdate: "Zachowaj obecną",
      confirmUpdate: "Synchronizuj i włącz",
      pendingDownloadReady:
        "Pobrano nową wersję. Otworzy się dopiero na Twoje polecenie, gdy spektakl nie jest Live, a okna projekcji są zamknięte.",
      openPendingDownload: "Otwórz nową wersję",
      pendingDownloadBlocked: "Zakończ spektakl i zamknij okna projekcji, zanim otworzysz nową wersję.",
    },
    localCopy: {
      localCacheRecovery:
        "Nie udało się otworzyć spektaklu z kopii lokalnej. Spróbuj ponownie albo zsynchronizuj go jeszcze raz, gdy będzie internet. Kopia nie została usunięta.",
      localCacheInvalid:
        "Kopia lokalna spektaklu nie przeszła sprawdzenia i nie można jej użyć. Połącz się i zsynchronizuj spektakl jeszcze raz. Kopia nie została usunięta.",
      localCacheWrongDate:
        "Zapisane spektakle pozostają zamknięte, bo data na tym komputerze się cofnęła. Jeśli dzisiejsza data jest poprawna, połącz się z internetem i zaloguj: znów się otworzą.",
      localCacheUpdateRequired:
        "Aby otworzyć ten spektakl, zaktualizuj Orrivane Cue Vezevod. Zapisane dane zostaną zachowane.",
    },
    expiredCopy: {
      signin:
        "Kopia na tym komputerze Mac wygasła. Zaloguj się, aby sprawdzić, czy jest nowsza wersja spektaklu.",
      refresh:
        "Kopia na tym komputerze Mac wygasła. Odśwież projekty, aby sprawdzić, czy można ją zsynchronizować jeszcze raz.",
      deployment:
        "Kopia na tym komputerze Mac wygasła. Otwórz stronę publikacji tego projektu w Orrivane Cue, aby odnowić jego dostępność, potem wróć tutaj, odśwież projekty i zsynchronizuj.",
      dashboard:
        "Kopia na tym komputerze Mac wygasła, a na obecnej liście tego konta nie ma żadnej dostępnej. Sprawdź projekt i jego publikację w Orrivane Cue, potem wróć tutaj, odśwież projekty i zsynchronizuj.",
    },
    cloudFailures: {
      access:
        "To konto nie ma dostępu do projektów w Orrivane Cue Vezevod. Poproś właściciela projektu o sprawdzenie uprawnień.",
      service:
        "Usługa projektów jest niedostępna. Spróbuj ponownie później; jeśli to nie pomoże, przekaż pomocy technicznej poniższy kod.",
      contract:
        "Aplikacja nie może odczytać danych projektów z serwera. Przekaż pomocy technicznej poniższy kod, aby sprawdzić zgodność aplikacji z serwerem.",
      network: "Aplikacja nie połączyła się z usługą projektów. Sprawdź połączenie i spróbuj ponownie.",
      verification:
        "Pobrany spektakl został odrzucony. Nie używaj go; zsynchronizuj jeszcze raz albo przekaż pomocy technicznej poniższy kod.",
      wrongDate: "Sprawdź datę i godzinę na tym komputerze, a potem spróbuj ponownie.",
    },
    offlineAdmission: {
      preparationFailed:
        "Nie udało się przygotować dostępu offline do tego spektaklu. Sprawdź połączenie z internetem, w razie potrzeby połącz się ponownie i zsynchronizuj jeszcze raz; jeśli to nie pomoże, przekaż pomocy technicznej poniższy kod.",
      passwordNotSetUp:
        "Tej publikacji nie można używać offline, bo nie ma ustawionego hasła DOZ. Ustaw hasło DOZ w Orrivane Cue i opublikuj napisy jeszcze raz.",
      syncNeeded: "Synchronizuj, aby odblokować hasłem offline",
    },
    failures: {
      initialSnapshot:
        "Aplikacja nie wczytała swojego bieżącego stanu. Spróbuj ponownie; jeśli to nie pomoże, uruchom aplikację ponownie i przekaż pomocy technicznej poniższy kod.",
      signInRestore:
        "Ten Mac nie mógł odczytać danych logowania z pęku kluczy. Spróbuj ponownie; jeśli to nie pomoże, sprawdź dostęp do pęku kluczy albo uruchom aplikację ponownie. Zapisany spektakl pozostał bez zmian.",
      signInRollback:
        "Po anulowaniu logowania nie udało się przywrócić poprzednio zapisanego konta. Zaloguj się jeszcze raz przed synchronizacją; sprawdzony spektakl na tym komputerze pozostał bez zmian.",
      cacheWrite:
        "Ten Mac nie mógł przygotować pobranego spektaklu. Zobacz, który spektakl jest oznaczony jako gotowy, i zsynchronizuj jeszcze raz.",
      externalOpen:
        "Nie udało się otworzyć przeglądarki. Otwórz Orrivane Cue w przeglądarce i spróbuj ponownie.",
      packageAdmission:
        "Kopia lokalna spektaklu wygasła. Odśwież projekty i zsynchronizuj spektakl jeszcze raz, zanim wejdziesz do DOZ.",
    },
    password: {
      dozUnlockTitle: "Podaj hasło DOZ",
      dozUnlockBody:
        "Odblokowując DOZ, przejmujesz sterowanie tym spektaklem i być może zastępujesz obecnego operatora w chmurze.",
      dozPasswordLabel: "Hasło DOZ",
      dozUnlockButton: "Odblokuj DOZ",
      dozPasswordRequired: "Podaj hasło DOZ, aby przejść dalej.",
      dozPasswordRejected: "Hasło DOZ nie zostało przyjęte. Spróbuj ponownie.",
      dozUnlockUnavailable: "Nie udało się odblokować DOZ. Sprawdź połączenie i spróbuj ponownie.",
      dozActivationTimeout:
        "Sterowanie spektaklem zostało przyznane, ale nie włączyło się na czas. Spróbuj ponownie za chwilę. Poprzedni operator w chmurze mógł już zostać zastąpiony.",
    },
  },
  console: {
    header: {
      operatorLabel: "Operator",
      statusConnecting: "Łączenie...",
      endShow: "Zakończ spektakl",
      goLive: "Go Live",
      viewersLabel: "Widzowie:",
      intermission: {
        buttonLabel: "Przerwa",
        title: "Przerwa",
        extend: "+5 min",
        end: "Zakończ przerwę",
      },
    },
    cuePanel: {
      activeCue: "Bieżące cue",
      notStarted: "Jeszcze nie rozpoczęto",
      skippedMarker: "X",
      emptyCueText: "...",
    },
    paging: {
      earlierLines: "Wcześniejsze kwestie",
      laterLines: "Późniejsze kwestie",
      leaveShowBlocked: "Najpierw w pełni zakończ spektakl.",
      contentUpdateWaiting: "Zastosuj w przerwie albo przed Go Live.",
    },
    cueSearch: {
      noCueMatch: "Nie ma takich napisów. Spróbuj innego tekstu albo numeru kwestii.",
    },
    previewPanel: {
      previewLabel: "Podgląd",
      mobilePreviewAria: "Podgląd telefonu",
      projectionPreviewAria: "Podgląd projektora",
      mobileMode: "Telefon",
      projectionMode: "Projektor",
      setupRequired: "Wymaga konfiguracji",
      screensLabel: "Ekrany",
      rotateLabel: "Obróć",
      preLivePrompt: "Kliknij „Go Live”, aby zacząć",
      audienceHiddenPrompt: "Widzowie nie widzą napisów. Kliknij „Go Live”, aby zacząć",
    },
    controlBar: {
      lineLabel: "Kwestia",
      jumpPlaceholder: "#",
      jumpAction: "Przejdź do cue",
      showPreviousLine: "Pokazuj poprzednią kwestię",
      lowGlareMode: "Przyciemnij konsolę",
      previousTitle: "Wstecz",
      nextTitle: "Dalej",
      blackout: "Blackout",
      blackoutActiveNotice: "Blackout włączony: widzowie nie widzą napisów",
      cloudBehindNotice: "Chmura nie nadąża za projekcją.",
      resync: "Synchronizuj",
      mobileControlsProjectorPreviewNotice:
        "Podgląd projektora korzysta z ustawień projektora. Te opcje dotyczą tylko napisów na telefonach.",
    },
    state: {
      cannotSaveHint: "Ten komputer nie może zapisać spektaklu. Dysk może być pełny lub tylko do odczytu.",
      calibrationHint:
        "Przed Go Live usuń to, co blokuje spektakl albo otwarte okno projekcji. Ostrzeżenia z próby możesz pominąć.",
      endShowRecoveryWarning:
        "Spektakl na tym komputerze jest zakończony, ale nie ma potwierdzenia, że zamknął się w pełni. Połącz się ponownie i sprawdź spektakl, zanim zaczniesz następny.",
      endShowLocalRecoveryWarning:
        "Spektakl nie jest jeszcze zakończony: ten Mac nie mógł zapisać zakończenia, więc Viewer nadal działa. Wybierz „Zakończ spektakl” jeszcze raz, zanim zamkniesz aplikację albo zaczniesz inny spektakl. · DODAZEZEV_END_LOCAL_RECOVERY_WRITE_FAILED",
    },
    shortcuts: {
      nextCue: "GO / Dalej",
      shortcutConflict: "Ten klawisz jest już przypisany do innego działania.",
      shortcutDone: "Gotowe",
      shortcutLiveLocked: "Zakończ spektakl, zanim zmienisz skróty.",
      shortcutPressKey: "Naciśnij klawisz…",
      shortcutRestoreDefaults: "Przywróć domyślne",
      shortcutSaveFailed: "Skrót działa w tej sesji, ale nie udało się go zapisać.",
      shortcutSettings: "Skróty klawiszowe",
      shortcutSettingsHint:
        "Wybierz działanie, a potem naciśnij jeden klawisz: literę, cyfrę, strzałkę albo klawisz nawigacji, bez klawiszy dodatkowych.",
      shortcutUnsupported:
        "Użyj jednej litery, cyfry, strzałki albo klawisza nawigacji, bez klawiszy dodatkowych.",
    },
    footer: {
      qlabActiveOptionsHint:
        "Teraz steruje QLab. Wyłącz sterowanie z QLab albo rozłącz się z nim, zanim zmienisz opcje napisów DOZ.",
      qlabOpenControl: "Otwórz sterowanie z QLab",
      qlabEnabledHint:
        "Dla tej publikacji sterowanie z QLab jest włączone. Nawiąż lokalne połączenie, aby sterować DOZ z QLab.",
      qlabEnabled: "QLab włączony",
      beta: "beta",
      pageUpKey: "Page Up",
      pageDownKey: "Page Down",
      spaceKey: "Spacja",
    },
    startPerformance: {
      title: "Rozpocznij spektakl",
      connectBody:
        "Zanim zaczniesz, połącz telefony widzów albo zacznij tylko na tym komputerze Mac. Wtedy napisy na telefonach nie będą się zmieniać.",
      localBody:
        "Nie ma połączenia z telefonami widzów. Zacząć tylko na tym komputerze Mac? Napisy na telefonach nie będą się zmieniać.",
      connectAndStart: "Połącz i zacznij",
      startLocal: "Zacznij tylko na tym komputerze Mac",
      notReady:
        "Telefony widzów nie są jeszcze połączone. Spróbuj ponownie albo zacznij tylko na tym komputerze Mac.",
    },
    phones: {
      closeAudiencePanel: "Zamknij panel widzów",
      audienceUrlLabel: "Adres dla widzów",
      copyAudienceUrl: "Kopiuj adres",
      audienceUrlCopied: "Skopiowano",
      showAudienceQr: "Pokaż kod QR",
      hideAudienceQr: "Ukryj kod QR",
      audienceQrLabel: "Kod QR dla widzów",
      audienceQrTooLong: "Ten adres jest za długi na kod QR.",
      openAudienceLinks: "Zobacz linki dla widzów w Orrivane Cue",
      phoneDelivery: "Adres i kod QR dla widzów",
      phoneDisconnected: "Brak połączenia",
      phoneConnecting: "Łączenie…",
      phoneConnected: "Połączono",
      phoneOffline: "Offline — lokalna projekcja działa dalej",
      phoneReplaced: "Sterowanie przejął inny operator",
      phoneAhead: "Telefony wyprzedzają projekcję",
      phoneOutdated: "Potrzebne nowsze napisy",
      connectPhones: "Połącz telefony widzów",
      reconnectPhones: "Połącz ponownie telefony widzów",
      disconnectPhones: "Rozłącz telefony widzów",
      resyncPhones: "Wyślij bieżący stan",
      resyncNeeded: "Potwierdź bieżący stan na tym komputerze, zanim zsynchronizujesz chmurę.",
      resyncPublishing: "Wysyłanie bieżącego stanu…",
      resyncCloudAhead:
        "Telefony są dalej niż projekcja. Przejdź w konsoli do tego samego cue, zanim zsynchronizujesz.",
      cloudAck: "Cue w chmurze",
      viewerLiveAcknowledged: "Viewer potwierdził Live",
      viewerLivePending: "Oczekiwanie, aż Viewer potwierdzi Live",
      cloudDelivery: "Adres i kod QR dla widzów",
    },
    audienceLink: {
      checking: "Sprawdzanie adresu dla widzów…",
      unverified:
        "Nie można sprawdzić bieżącego adresu dla widzów. Połącz się z internetem i spróbuj ponownie. Sterowanie na tym komputerze działa dalej.",
      unavailable:
        "Ten spektakl nie ma aktywnego adresu dla widzów. Odśwież projekty, aby sprawdzić, czy jest nowa publikacja.",
    },
    subtitleUpdates: {
      historyUnavailable:
        "Nie można bezpiecznie zaktualizować napisów, bo brakuje historii sterowania tym spektaklem. Obecne napisy i sterowanie działają dalej. Po przedstawieniu zakończ spektakl i opublikuj go jeszcze raz, zanim zaktualizujesz napisy.",
      regionLabel: "Aktualizacje napisów",
      title: "Aktualizuj napisy",
      closeLabel: "Zamknij aktualizację napisów",
      updating: "Aktualizowanie napisów…",
      applied: "Napisy zaktualizowane.",
      waiting: "Oczekiwanie na przywrócenie sterowania…",
      recovering: "Przywracanie sterowania…",
      retrying: "Automatyczne ponawianie. Sterowanie jest wstrzymane.",
      paused: "Sterowanie jest wstrzymane.",
      newer: "Są nowsze napisy. Zobacz tę aktualizację.",
      retained: "Aktualizacja się nie udała. Nadal działają poprzednie napisy.",
      checkFailed: "Nie można sprawdzić aktualizacji.",
      confirm: "Zaktualizować teraz DOZ i Viewer? Sterowanie na chwilę się zatrzyma.",
      none: "Brak aktualizacji.",
      close: "Zamknij",
      review: "Zobacz najnowszą aktualizację",
      apply: "Zastosuj aktualizację",
    },
    runtime: {
      previewUnavailableTitle: "Podgląd DOZ niedostępny",
    },
    quitting: {
      quitLiveTitle: "Okno projekcji jest nadal otwarte",
      quitLiveBody:
        "Zamknięcie aplikacji zatrzyma całą projekcję z tego komputera. Wybierz „Blackout i zamknij aplikację” dopiero wtedy, gdy na sali jest bezpiecznie.",
      cancelQuit: "Nie wyłączaj projekcji",
      blackoutAndQuit: "Blackout i zamknij aplikację",
    },
  },
  projectorSettings: {
    shared: {
      languageLocked: "Te języki pochodzą ze zsynchronizowanego spektaklu.",
      title: "Ustawienia projektora",
      summary: "Przygotuj szablon projektora przed próbą.",
      screenLabels: {
        a: "Ekran A",
        b: "Ekran B",
        c: "Ekran C",
      },
      sections: {
        calibrationTests: "Testy kalibracji",
        position: "Położenie",
        basicSetup: "Ustawienia podstawowe",
        advancedSettings: "Ustawienia zaawansowane",
        diagnostics: "Diagnostyka",
      },
      labels: {
        custom: "Własny",
        screenShape: "Format ekranu",
        width: "Szerokość",
        height: "Wysokość",
        fontFamily: "Czcionka",
        textSize: "Rozmiar czcionki",
        weight: "Grubość",
        shadow: "Cień",
        maxLines: "Maks. wierszy",
        lineHeight: "Wysokość wiersza",
        safeArea: "Bezpieczny obszar",
        maxWidth: "Maks. szerokość",
        outline: "Kontur",
        textColor: "Kolor tekstu",
        backgroundColor: "Kolor tła",
        blackoutColor: "Kolor blackoutu",
        speakerNames: "Imiona postaci",
        stageDirections: "Didaskalia",
        vertical: "W pionie",
        horizontal: "W poziomie",
        fineTune: "Dostrajanie",
        safeMode: "Tryb bezpieczny",
        previewCue: "Podgląd cue {position}",
        emptyCueMode: "Przy pustym cue",
      },
      actions: {
        savePreset: "Zapisz szablon",
        downloadPreset: "Pobierz szablon",
        uploadPreset: "Wczytaj szablon",
        showTestCard: "Pokaż obraz kontrolny",
        testCurrentCue: "Testuj bieżące cue",
        testBlackout: "Testuj blackout",
        auto: "Auto",
        longestSentence: "Najdłuższe zdanie",
        previousCue: "Poprzednie cue",
        nextCue: "Następne cue",
        restoreShowPreset: "Przywróć szablon spektaklu",
        testCard: "Obraz kontrolny",
        moveSubtitlesUp: "Przesuń napisy w górę",
        moveSubtitlesLeft: "Przesuń napisy w lewo",
        moveSubtitlesRight: "Przesuń napisy w prawo",
        moveSubtitlesDown: "Przesuń napisy w dół",
      },
      position: {
        top: "Góra",
        middle: "Środek",
        bottom: "Dół",
        left: "Lewo",
        center: "Środek",
        right: "Prawo",
      },
      options: {
        off: "Brak",
        soft: "Miękki",
        strong: "Mocny",
        thin: "Cienki",
        medium: "Średni",
        show: "Pokaż",
        hide: "Ukryj",
        blank: "Pusty ekran",
        standby: "Gotowość",
        blackout: "Blackout",
      },
      recovery: {
        backWithoutSaving: "Wróć bez zapisywania",
        backWithoutProjectorReady: "Wróć bez projektora",
        savingBackToConsole: "Zapisywanie...",
        backWithoutSavingTooltip: "Wróć do konsoli bez zapisywania ustawień projektora.",
        backWithoutProjectorReadyTooltip: "Wróć do konsoli bez włączania napisów na projektorze.",
        returnWithoutSavingAvailable: "Ustawienia nie zostały zapisane.",
        projectorNotReadyStayInSettings:
          "Napisy na projektorze nie są gotowe. Zostań tutaj i zapisz jeszcze raz.",
      },
    },
    editor: {
      screenProfiles: {
        sixteenNineProjector: {
          label: "Projektor 16:9",
          summary: "Napisy pośrodku, w dwóch wierszach.",
        },
        fourThreeProjector: {
          label: "Projektor 4:3",
          summary: "Szersze marginesy po bokach dla starszych projektorów.",
        },
        ultrawide: {
          label: "Ultraszeroki",
          summary: "Krótsze wiersze na bardzo szerokie ekrany.",
        },
        ledStrip: {
          label: "Panel LED",
          summary: "Na wąskie panele, z dwoma wierszami napisów.",
        },
        custom: {
          label: "Własny",
          summary: "Kalibracja ręczna w ustawieniach zaawansowanych.",
        },
        customWithSize: "Własny {width}x{height}",
      },
      fontFamilies: {
        systemSans: "Systemowa bezszeryfowa",
        systemSerif: "Systemowa szeryfowa",
        systemMono: "Systemowa o stałej szerokości",
        cjkFallback: "Zastępcza CJK",
      },
      fontWeights: {
        regular: "Normalna",
        medium: "Średnia",
        semibold: "Półgruba",
        bold: "Gruba",
      },
      presetStatus: {
        savedInThisBrowser: {
          detail: "Gotowe na tym urządzeniu.",
        },
        unsavedChanges: {
          detail: "Zanim wyjdziesz, wybierz „Zapisz szablon” albo „Zapisz i wróć do konsoli”.",
        },
        notSaved: {
          detail: "Zapisz, gdy wszystko wygląda dobrze.",
        },
      },
      sections: {
        livePreview: "Podgląd Live",
        screen: "Ekran",
        text: "Tekst",
      },
      labels: {
        customColorAriaLabel: "{label}: własny kolor",
        projectionSubtitles: "Napisy na projektorze:",
        presetName: "Nazwa szablonu",
        presetStatus: "Stan szablonu",
        safeModePrefix: "Tryb bezpieczny:",
        focusedPreview: "Wybrany podgląd",
        clickToFocus: "Kliknij, aby wybrać",
        blackoutPreviewAria: "{label}: podgląd blackoutu",
        safeAreaSummary: "{profile} / bezpieczny obszar {percent}%",
        subtitleAreaSummary: "Obszar napisów: {vertical} / {align} / X {x} / Y {y}",
        cuePosition: "Cue {position}",
        fineTuneReadout: "X {x} / Y {y}",
        screens: "Ekrany",
        screenCountSingular: "{count} ekran",
        screenCountPlural: "{count} ekrany",
        screenSettings: "Ustawienia ekranów",
        editScreen: "Edytuj ekran",
        screenLanguageSummary: "{label}: {language}",
        summarySeparator: " / ",
        textSizePx: "Rozmiar czcionki px",
      },
      actions: {
        disableProjection: "Wyłącz projekcję",
        backToConsole: "Zapisz i wróć do konsoli",
        showSafeAreaGuide: "Pokaż bezpieczny obszar",
        resetOffset: "Wyzeruj przesunięcie",
        unifiedSettings: "Wspólne",
        perScreenSettings: "Osobne dla ekranów",
        copySettingsFrom: "Skopiuj ustawienia z innego ekranu",
        applyCopyToScreen: "Zastosuj do: {label}",
        selectSourceForScreen: "Wybierz źródło dla: {label}",
        restoreBasicDefaults: "Zresetuj ustawienia podstawowe",
        restoreAdvancedDefaults: "Zresetuj ustawienia zaawansowane",
      },
      tooltips: {
        disableProjection: "Wyłącz projekcję i wróć do konsoli.",
        backToConsole: "Zapisz ustawienia projektora i wróć do konsoli.",
        savePreset: "Zapisz te ustawienia projektora na tym urządzeniu.",
        downloadPreset: "Pobierz plik szablonu projektora jako kopię zapasową albo na inny komputer.",
        uploadPreset: "Wczytaj plik szablonu projektora. Przejrzyj ustawienia przed zapisaniem.",
        safeMode:
          "Dba o czytelność tekstu na projektorze. Wyłącz przy długich tekstach, które celowo zajmują wiele wierszy.",
        restoreBasicDefaults:
          "Przywróć domyślny format ekranu, tekst i położenie dla tego, co teraz edytujesz.",
        restoreAdvancedDefaults:
          "Przywróć domyślne kolory, bezpieczny obszar, wysokość wiersza, kontur i ustawienia treści dla tego, co teraz edytujesz.",
      },
      warnings: {
        safeModeLongCue: "niektóre cue są za długie. Podziel cue albo wyłącz tryb bezpieczny.",
        longCueCount: "Za długie: {count}.",
        safeModeSmallText: "tekst mniejszy niż {size}px może być nieczytelny.",
        nearSafeAreaEdge: "Blisko krawędzi bezpiecznego obszaru",
      },
      help: {
        eachScreenOpensWindow: "Każdy ekran otwiera własne okno projekcji.",
        unifiedAppliesToAllScreens:
          "Wspólne ustawienia zmieniają format i styl na wszystkich włączonych ekranach.",
        onlyOneScreenEdited: "Naraz edytujesz tylko jeden ekran.",
        safeModeFixesTwoLines: "W trybie bezpiecznym są zawsze 2 wiersze.",
        longTextAllowsLines: "Przy długich tekstach można ustawić 1-50 wierszy.",
      },
      statusMessages: {
        unsavedPreviewChanges: "Niezapisane zmiany w podglądzie",
      },
    },
    readiness: {
      showReadiness: "Gotowość do spektaklu",
      readinessBlocked: "Zablokowane",
      readinessWarning: "Do sprawdzenia na próbie",
      readinessReady: "Gotowe",
      packageValidated: "Finalna wersja spektaklu sprawdzona",
      encryptedCacheReady: "Zaszyfrowana kopia lokalna się otwiera",
      languagesMaterialized: "Napisy są we wszystkich wybranych językach",
      outputsMapped: "Każdy ustawiony ekran ma swój monitor",
      outputsHealthy: "Ekrany działają; nic nie czeka na przywrócenie",
      viewportFitPassed: "Obraz każdego ekranu mieści się na jego monitorze",
      recoveryLedgerWritable: "Lokalny dziennik odzyskiwania można zapisywać",
      sleepProtectionReady: "Monitory nie zostaną uśpione",
      testCardPassed: "Obraz kontrolny potwierdzony na każdym ekranie",
      testCuePassed: "Testowe cue potwierdzone na każdym ekranie",
      blackoutRoundTripPassed: "Blackout i powrót potwierdzone na każdym ekranie",
    },
    scale: {
      sourceCanvas: "Obraz odniesienia",
      previewScale: "Skala podglądu",
      outputScale: "Skala projekcji",
      outputClosed: "Okno zamknięte",
      scalingHint:
        "Rozmiar czcionki odnosi się do tego obrazu. Zmiana wielkości okna skaluje cały obraz, a ustawienie czcionki zostaje bez zmian.",
      autoSaved: "Wszystkie ustawienia zapisano automatycznie na tym urządzeniu",
      savingSettings: "Zapisywanie ustawień…",
      saveSettingsFailed: "Nie udało się zapisać ustawień. Wybierz jeszcze raz „Zapisz szablon”.",
    },
  },
  outputs: {
    windows: {
      safety: "Projekcja zaczyna od czarnego ekranu i nie zależy od chmury.",
      output: "Projekcja",
      display: "Monitor",
      primary: "Główny",
      openOutput: "Otwórz okno projekcji",
      closeOutput: "Zamknij okno projekcji",
      outputOpen: "Otwarte — czarny ekran",
      outputClosed: "Zamknięte",
      notReady: "Niegotowe",
      ready: "Gotowe",
      reactivate: "Włącz ponownie",
      outputCueVisible: "Otwarte — widać cue",
      outputStandbyVisible: "Otwarte — widać ekran gotowości",
      outputTestCardVisible: "Otwarte — widać obraz kontrolny",
    },
    problems: {
      recoveryBlack:
        "Po awarii okno projekcji otworzyło się znowu na tym samym monitorze, z czarnym ekranem. Sprawdź je i wybierz „Włącz ponownie”.",
      displayRemoved:
        "Odłączono monitor przypisany do ekranu. Nie zastąpił go żaden inny; podłącz go ponownie i sprawdź.",
      displayInUse: "Tego monitora używa już inny ekran projekcji. Wybierz inny monitor.",
      outputFailed:
        "Jedno z okien projekcji zatrzymało się bezpiecznie. Otwórz je i sprawdź, zanim wybierzesz „Włącz ponownie”.",
      outputOverflow: "Zablokowane — napisy wychodzą poza bezpieczny obszar",
    },
    availability: {
      enableScreen: "Włącz ten ekran w ustawieniach podstawowych.",
      closeBeforeChangingDisplay: "Zamknij to okno projekcji, zanim zmienisz jego monitor.",
      chooseDisplay: "Podłącz monitor albo wybierz dostępny.",
      alreadyOpen: "To okno projekcji jest już otwarte.",
    },
  },
  projectionWindow: {
    picture: {
      testCardLabel: "OBRAZ KONTROLNY",
      testCardText: "Obraz kontrolny projekcji",
      standbyShortText: "Gotowość",
      standbyText: "Projekcja w gotowości",
    },
    toolbar: {
      transparent: "Przezroczyste",
      transparentHint:
        "Pokazuje same napisy na tle innych obrazów na tym monitorze. Okno na chwilę się zamknie i otworzy.",
      transparentLive: "Niedostępne podczas Live",
      transparentUnsupported: "Ten pulpit nie pokazuje przezroczystych okien.",
      white: "Biały",
      yellow: "Żółty",
      cyan: "Cyjan",
      black: "Czarny",
      custom: "Własny…",
      windowTitle: "Projekcja Orrivane Cue Vezevod",
      controlsLabel: "Sterowanie oknem projekcji",
      moveWindow: "Przesuń okno projekcji",
      moveHint: "Zaznacz i naciśnij klawisz strzałki, aby przesunąć to okno o mały krok na tym monitorze.",
      decreaseTextSize: "Zmniejsz czcionkę",
      increaseTextSize: "Powiększ czcionkę",
      resetPosition: "Wyzeruj",
      resetPositionHint: "Wyzeruj położenie; zachowaj rozmiar czcionki",
      toggleFullscreen: "Włącz lub wyłącz pełny ekran",
      closeWindow: "Zamknij okno projekcji",
    },
  },
  qlab: {
    page: {
      subtitle:
        "Przeciągnij napisy do QLab. Podczas spektaklu każde GO w QLab przełącza napisy na telefonach widzów przez Orrivane Cue Vezevod.",
      workspace: "Workspace QLab",
      refresh: "Odśwież",
      checking: "Sprawdzanie QLab…",
      workspaceHint: "Aby użyć innego workspace, otwórz go w QLab i wybierz „Odśwież”.",
      notEditable: "Najpierw zatrzymaj QLab i przełącz ten workspace w tryb Edit.",
      stageUnknown:
        "W QLab nie ma Stage o tej nazwie. Wybierz inny albo utwórz go w QLab i wyślij jeszcze raz.",
      cuesSelected:
        "Podczas wysyłania napisów zaznaczono w QLab inne cue. Są z powrotem na swoich miejscach. Wyślij jeszcze raz i nie używaj QLab do końca wysyłania.",
      numberTaken:
        "Inne cue w QLab mają już numery tych napisów. Zmień lub usuń te numery w QLab i wyślij jeszcze raz.",
      languagesOverlap: "Każdy język potrzebuje własnego Stage albo własnego położenia na wspólnym Stage.",
      enableHint:
        "Aby GO w QLab przełączało napisy na telefonach, włącz dla tego spektaklu sterowanie z QLab na stronie Deployment Tessery.",
      liveLocked: "Dopóki spektakl jest Live, napisów w QLab nie można zmieniać.",
      license:
        "QLab potrzebuje licencji, aby uruchomić Script cue, które przy GO przełącza napisy na telefonach. Bez niej napisy trafią do QLab, ale na telefonach nie będą się zmieniać.",
      inQlab: "W QLab: {n}",
      outdated: "Do aktualizacji: {n}",
      duplicate: "Umieszczone wielokrotnie: {n}",
      missing: "Nieumieszczone: {n}",
      updateAll: "Aktualizuj wszystkie napisy w QLab",
      upToDate: "Napisy w QLab są aktualne",
      cannotCheck:
        "Nie udało się sprawdzić, które napisy są w QLab. Wybierz „Odśwież”, aby spróbować ponownie.",
      format: "W QLab umieszczane jako:",
      change: "Zmień",
      routing: "Przy kilku językach",
      sameStage: "Jeden pod drugim na jednym Stage",
      separateStages: "Osobne Stage",
      qlabStageLabel: "Stage",
      stageName: "Nazwa Stage w QLab",
      stageNameFor: "Stage ({language})",
      stageOther: "+ Inna nazwa Stage…",
      stageNameHelp: "Musi być dokładnie taka jak nazwa Stage w QLab.",
      stageUnsavedHint: "Zapisz workspace w QLab, aby wybrać jeden z jego Stage, albo wpisz nazwę.",
      stageMissing:
        "Tego Stage nie ma jeszcze w zapisanym workspace. Utwórz go w QLab i zapisz, zanim zaczniesz przeciągać.",
      unpatched: "Nie przypisuj Stage, ustaw go później w QLab",
      stageHelpUnpatched: "Text cue trafią do QLab bez Stage; wybierz go w QLab.",
      layer: "Warstwa",
      layerHelp:
        "Jeśli ten Stage pokazuje też wideo albo obrazy, daj napisom wyższą warstwę, bo inaczej zostaną zasłonięte.",
      shown: "Widoczne",
      hidden: "Ukryte",
      search: "Szukaj napisów",
      selected: "Wybrane: {n}",
      sendSelected: "Wyślij do QLab…",
      selectAll: "Wybierz wszystkie",
      previousPage: "Poprzednie 200",
      nextPage: "Następne 200",
      statusCurrent: "W QLab",
      statusOutdated: "Do aktualizacji",
      statusMissing: "Nieumieszczony",
      statusDuplicate: "Umieszczony dwa razy",
      accessibilityCaption: "Napis dla niesłyszących",
      reasonTranslationMissing: "Brak tłumaczenia",
      reasonEmptyText: "Brak tekstu napisu",
      selectFirst: "Kliknij napisy, aby je wybrać (można kilka), i przeciągnij je razem do QLab",
      updateSelected: "Aktualizuj te napisy w QLab: {n}",
      dragUnsupported: "Przeciąganie jest niedostępne. Zamiast tego wyślij wybrane napisy do QLab.",
      dragHint: "Przytrzymaj wybrany napis i przeciągnij go do QLab",
      dragNew: "nowe: {n}",
      dragAlsoUpdate: "już w QLab, do aktualizacji po upuszczeniu: {n}",
      preparing: "Przygotowywanie przeciągania…",
      stageSaveToDrag:
        "QLab ma niezapisane zmiany. Zapisz workspace w QLab (⌘S) i wybierz „Odśwież”, aby przeciągać z tym Stage.",
      dropNotVerified:
        "Nie udało się potwierdzić, że napisy trafiły do QLab. Sprawdź w QLab, zanim spróbujesz ponownie.",
      transferWorking: "Przygotowywanie napisów i połączeń z GO…",
      transferFinishing: "Kończenie importu do QLab…",
      transferCancelling: "Zatrzymanie po bieżącym kroku…",
      verifying: "Sprawdzanie odebranych napisów w QLab: {n}…",
      transferHint:
        "Nie zamykaj żadnej z obu aplikacji, dopóki to się nie skończy, nawet jeśli napisy są już widoczne w QLab.",
      placedResult: "Umieszczone nowe napisy: {a}, zaktualizowane na miejscu: {u}.",
      updatedResult: "Napisy zaktualizowane na miejscu: {u}.",
      sendNeedsAnchor:
        "Wybierz w QLab cue, po którym mają się znaleźć nowe napisy (albo użyj pustej cue list), i wyślij jeszcze raz.",
      forceApply: "Zastosuj wszystkie ustawienia aplikacji…",
      forceWarning:
        "Zastąpić ustawieniami aplikacji tekst, języki, wygląd, Stage i warstwę oraz odtwarzanie wszystkich zaimportowanych napisów „{show}” w „{workspace}”? Nazwy cue, notatki operatora i pozostałe cue zostaną zachowane.",
      noQlab: "Otwórz plik spektaklu w QLab i wybierz „Odśwież”.",
      automationDenied:
        "Pozwól aplikacji Orrivane Cue Vezevod sterować QLab: Ustawienia systemowe → Prywatność i ochrona → Automatyzacja. Potem wybierz „Odśwież”.",
      cancelled: "Anulowano. Sprawdź w QLab, które napisy zostały już wysłane.",
      syncRequired:
        "Zsynchronizuj ten spektakl jeszcze raz, aby zapisać jego cue dla QLab na tym komputerze Mac.",
      cueConflict:
        "Niektóre cue z napisami w QLab są zdublowane albo mają zmienioną budowę lub czasy. Sprawdź je w QLab albo wybierz do aktualizacji inne napisy.",
      failed: "Nie udało się wykonać tej operacji. Wybierz „Odśwież” i spróbuj ponownie.",
      languages: "Języki",
      language2: "Drugi język",
      language3: "Trzeci język",
      none: "—",
      working: "W toku…",
      followOn: "Aplikacja podąża za GO w QLab",
      followWaiting: "Aplikacja zacznie podążać za QLab, gdy QLab i Orrivane Cue Vezevod będą gotowe.",
      manualOn: "Sterowanie ręczne: GO w QLab nie przełącza napisów na telefonach.",
      followIntro: "Po Go Live Orrivane Cue Vezevod sam podąża za GO w QLab, gdy spełnione są te warunki:",
      checkCues: "Napisy w QLab są aktualne",
      checkLive: "Spektakl jest Live",
      checkBlackoutOff: "Blackout jest wyłączony",
      checkReceiver:
        "Orrivane Cue Vezevod może odbierać sygnały z QLab (połączenie z QLab może zajmować inna aplikacja)",
      checkPhonesSynced: "Telefony są zsynchronizowane",
      switchManual: "Steruj ręcznie",
      resumeFollow: "Podążaj znów za QLab",
      lastGo: "Ostatnie GO: {cue}",
      consoleLocked:
        "Spektakl prowadzi QLab. Aby prowadzić go stąd, otwórz na dole „QLab włączony” i wybierz „Steruj ręcznie”.",
      title: "QLab",
    },
    displaySettings: {
      title: "Wygląd napisów w QLab",
      apply: "Zastosuj",
      preview: "Podgląd układu",
      resetPosition: "Wyzeruj położenie",
      alignment: "Wyrównanie tekstu",
      help: "Położenie podaje się w procentach od lewego górnego rogu. Dla napisów, które już są w QLab, użyj „{forceApply}”.",
      clipping: "Tekst blisko krawędzi może zostać ucięty. Zmień jego położenie albo rozmiar.",
    },
    linkFolder: {
      required:
        "Wybierz folder publiczny lub współdzielony dla lokalnego połączenia QLab i odśwież. Napisy ani dane logowania do chmury nie są tam zapisywane.",
    },
  },
  updates: {
    panel: {
      softwareUpdates: "Aktualizacje",
      checkUpdates: "Sprawdź aktualizacje",
      checkingUpdates: "Sprawdzanie podpisanej listy aktualizacji…",
      updateCurrent: "Obecna wersja",
      updateAvailable: "Dostępna podpisana aktualizacja",
      updateUnavailable: "W tej kompilacji aktualizacje są wyłączone.",
      updateUpToDate: "Aplikacja jest aktualna.",
      downloadUpdate: "Pobierz sprawdzoną aktualizację",
      downloadRollback: "Pobierz poprzednią podpisaną wersję",
      downloadingUpdate: "Pobieranie i sprawdzanie…",
      updateReady: "Sprawdzona aktualizacja gotowa do ręcznej instalacji",
      revealUpdate: "Pokaż sprawdzoną aktualizację",
      updateBlockedLive: "Aktualizacje są zablokowane, dopóki okno projekcji jest otwarte.",
      updateFailed: "Nie udało się sprawdzić podpisanej aktualizacji. Obecna aplikacja pozostała bez zmian.",
    },
    prompts: {
      updateRestartRequired:
        "Nie udało się potwierdzić, że aktualizacja się zakończyła. Zamknij i otwórz aplikację ponownie, zanim zaczniesz spektakl. Ustawienia i spektakle offline zostaną zachowane.",
      updatePromptTitle: "Dostępna aktualizacja aplikacji",
      updatePromptBody:
        "Wersja {version} jest gotowa. Zaktualizować i uruchomić ponownie teraz? Ustawienia i spektakle offline zostaną zachowane.",
      updateAndRestart: "Aktualizuj i uruchom ponownie",
      installingUpdate: "Aktualizowanie aplikacji… Uruchomi się ponownie, gdy będzie gotowa.",
      updateFailed:
        "Nie udało się zaktualizować aplikacji. Ustawienia i spektakle offline zostały zachowane. Możesz spróbować ponownie.",
      rollbackPromptTitle: "Wrócić do poprzedniej wersji aplikacji?",
      rollbackPromptBody:
        "Zainstalować podpisaną wersję {version} i uruchomić ponownie? Obecne ustawienia i spektakle offline zostaną zachowane. Aplikacja najpierw sprawdzi, czy ta wersja potrafi je odczytać.",
      rollbackAndRestart: "Wróć do poprzedniej wersji i uruchom ponownie",
      installingRollback:
        "Przywracanie poprzedniej wersji aplikacji… Uruchomi się ponownie, gdy będzie gotowa.",
    },
  },
  system: {
    messages: {
      authCallbackInvalid: "Nie udało się dokończyć autoryzacji. Wróć do aplikacji i spróbuj ponownie.",
      authCallbackCancelled:
        "Autoryzacja została anulowana. Możesz zamknąć to okno i wrócić do Orrivane Cue Vezevod.",
      authCallbackReceived:
        "Autoryzacja została odebrana. Możesz zamknąć to okno i wrócić do Orrivane Cue Vezevod.",
      startupFailed:
        "Nie udało się uruchomić aplikacji. Skontaktuj się z pomocą techniczną i podaj kod {code}.",
      startupDiskFull: "Dysk jest pełny. Zwolnij miejsce, a potem otwórz aplikację ponownie.",
      startupNotWritable:
        "Aplikacja nie może niczego zapisać w swoim folderze. Dysk jest tylko do odczytu albo nie masz uprawnień.",
      stillStarting: "Aplikacja wciąż się uruchamia. Może to potrwać kilka minut.",
      notResponding:
        "Aplikacja jest już otwarta, ale nie odpowiada. Uruchomić ją ponownie? Podczas przedstawienia widzowie widzą czarny ekran, dopóki go nie wznowisz.",
      notRespondingRestart: "Uruchom ponownie",
      notRespondingWait: "Czekaj",
      presetFileType: "Szablon projekcji Orrivane Cue",
      moveToApplicationsTitle: "Przenieść Orrivane Cue Vezevod do folderu Aplikacje?",
      moveToApplicationsDetail:
        "Uruchamiaj aplikację z folderu Aplikacje, aby mogła instalować aktualizacje. Zsynchronizowane spektakle i ustawienia zostaną na tym Macu.",
      moveToApplicationsConfirm: "Przenieś do folderu Aplikacje",
      moveToApplicationsLater: "Nie teraz",
      moveToApplicationsExists:
        "Kopia Orrivane Cue Vezevod jest już w folderze Aplikacje. Zamknij tę kopię i otwórz tamtą. Aby ją zastąpić, najpierw usuń starszą kopię w programie Finder.",
      moveToApplicationsManual:
        "Nie udało się automatycznie przenieść Orrivane Cue Vezevod. Zamknij aplikację, przeciągnij ją w programie Finder do folderu Aplikacje i otwórz ją stamtąd.",
    },
    menu: {
      mainWindowLabel: "Otwórz okno główne",
      standard: {
        file: "Plik",
        edit: "Edycja",
        view: "Widok",
        window: "Okno",
        help: "Pomoc",
        closeWindow: "Zamknij okno",
        quit: "Zakończ",
        undo: "Cofnij",
        redo: "Ponów",
        cut: "Wytnij",
        copy: "Kopiuj",
        paste: "Wklej",
        selectAll: "Zaznacz wszystko",
        toggleFullScreen: "Przełącz pełny ekran",
        minimize: "Minimalizuj",
        zoom: "Powiększ/pomniejsz",
        bringAllToFront: "Umieść wszystko na wierzchu",
      },
    },
    migration: {
      menu: "Importuj dane z App Store…",
      offer: "Użyć ustawień i spektakli offline z wersji App Store?",
      detail:
        "Kopia z App Store pozostanie bez zmian. Istniejące dane aplikacji pobranej ze strony zostaną zachowane w kopii zapasowej. Najpierw zamknij aplikację z App Store.",
      grant: "Zezwól na dostęp do danych z App Store",
      failed: "Nie udało się skopiować danych. Oryginały zostały zachowane. Spróbuj ponownie z menu „Plik”.",
      blocked: "Zanim zaimportujesz dane, zakończ spektakl i zamknij projekcję.",
      restart: "Uruchomić ponownie, aby zaimportować dane z App Store, zanim otworzy się konsola?",
      restartButton: "Uruchom ponownie",
    },
  },
};
