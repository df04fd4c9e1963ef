/*
 * Supplies the Italian wording for the app's interface as one nested constant of plain strings,
 * grouped by screen and then by panel or situation. Both imports are type-only, so they vanish at
 * compile time and the module runs no logic and loads nothing from those two modules. The constant
 * is annotated with a type built from Texts, which ties its shape to ./en at compile time. Wording
 * is chosen by key path, so keys are the contract with calling code, while the values are free to
 * change as long as their brace markers survive.
 */
import type { Translation } from "../text-table";
import type { Texts } from "./en";

/**
 * Markers such as {show}, {n} or {version} sit in ordinary string literals, so nothing here fills
 * them: "Cue {position}" stays literal until a caller substitutes a value. Keep each marker's
 * spelling when rewording; its place in the sentence may move. Several messages quote button
 * labels defined under other keys, and nothing links the two: cloudRefreshFailed repeats
 * refreshCloud's “Aggiorna i progetti”, and consoleLocked repeats qlabEnabled and switchManual.
 * Rename a label and its quotations together, or users are sent to a button that no longer exists.
 * Curly quotes need no escaping, whereas a straight double quote would end the string.
 */
export const it: Translation<Texts> = {
  common: {
    title: "Orrivane Cue Vezevod",
    live: "Live",
    version: "Versione",
    cancel: "Annulla",
    tryAgain: "Riprova",
    retry: "Riprova",
    later: "Più tardi",
    language: "Lingua",
    cuesLabel: "cue",
    stageDirection: "Didascalia",
    skipStageDirections: "Salta didascalie",
    hideCharacterNames: "Nascondi nomi",
    untitledShow: "Spettacolo preparato",
    noPackage: "Nessuno spettacolo sincronizzato su questo Mac",
    noPackageHint:
      "Accedi a Orrivane Cue, sincronizza la versione definitiva di uno spettacolo, poi fai le prove o vai in Live.",
    actionFailed: "Non è stato possibile completare l’azione sull’uscita di proiezione.",
  },
  navigation: {
    entry: {
      continueShow: "Riprendi spettacolo",
      liveSwitchHint: "“{show}” è in Live. Termina questo spettacolo prima di aprirne un altro.",
      outputSwitchHint:
        "“{show}” ha una finestra di proiezione aperta. Chiudi le sue uscite di proiezione prima di aprire un altro spettacolo.",
      openLiveConsole: "Apri la console Live",
      prepareQlab: "Prepara le cue per QLab",
      goToPrepareQlab: "Vai a “Prepara le cue per QLab”",
      backToShows: "Torna agli spettacoli",
    },
    surfaces: {
      console: "Console",
      returnToConsole: "Torna alla console",
    },
  },
  showList: {
    page: {
      shows: "Spettacoli",
      localPackageReady: "Spettacolo pronto su questo Mac",
    },
    account: {
      cloudStatus: "Orrivane Cue",
      accountLabel: "(account)",
      signedOut: "Accesso non effettuato",
      signingIn: "In attesa del browser",
      connected: "Connesso",
      offline: "Offline — lo spettacolo sincronizzato resta disponibile",
      expired: "Sessione scaduta",
      signIn: "Accedi a Orrivane Cue",
      signOut: "Esci dall’account",
      memoryOnly: "Il portachiavi non è disponibile. Questa sessione cloud termina alla chiusura dell’app.",
      cloudIntegrationUnavailable:
        "L’accesso al cloud e la sincronizzazione sono disattivati di proposito in questa versione locale.",
    },
    signInFailures: {
      auth_timed_out: "L’accesso dal browser ha richiesto troppo tempo. Ripeti l’accesso.",
      auth_listener_failed:
        "Questo Mac non è riuscito a ricevere l’accesso dal browser. Riprova o riavvia l’app.",
      auth_grant_rejected: "L’accesso monouso è stato rifiutato o è scaduto. Ripeti l’accesso.",
      auth_service_unavailable: "Il servizio di accesso non è al momento disponibile. Riprova più tardi.",
      auth_response_invalid:
        "L’app non è riuscita a usare la risposta del servizio di accesso. Segnala all’assistenza il codice qui sotto.",
      auth_storage_failed:
        "Questo Mac non è riuscito a salvare l’accesso in modo sicuro. Controlla l’accesso al portachiavi e riprova.",
      other:
        "Non è stato possibile completare l’accesso. Riprova; se il problema continua, segnala all’assistenza il codice qui sotto.",
    },
    windowsStorage: {
      memoryOnly:
        "L’archivio sicuro non è disponibile. Questa sessione cloud termina alla chiusura dell’app.",
      saveFailed:
        "Questo PC non è riuscito a salvare l’accesso in modo sicuro. Riprova o riavvia l’app; se il problema continua, segnala all’assistenza il codice qui sotto.",
      readFailed:
        "Questo PC non è riuscito a leggere l’accesso salvato in modo sicuro. Riprova o riavvia l’app. Lo spettacolo salvato non è cambiato.",
    },
    picker: {
      title: "Scegli uno spettacolo",
      hint: "Apri i sottotitoli e prepara la proiezione prima dello spettacolo.",
      needsSync: "Sincronizza i sottotitoli prima del primo utilizzo",
      undeployed: "Progetti non ancora pubblicati",
      refreshPrompt:
        "Non trovi uno spettacolo? Forse devi prima creare un progetto e prepararne i sottotitoli su Orrivane Cue.",
      moreActions: "Altre azioni",
    },
    cloudShows: {
      refreshCloud: "Aggiorna i progetti",
      refreshingCloud: "Aggiornamento dei progetti…",
      noCloudShows: "Nessun progetto disponibile.",
      downloadCloud: "Sincronizza su questo Mac",
      downloadingCloud: "Sincronizzazione e verifica…",
      expiresAt: "Scade il",
      cloudSyncFailed:
        "Il cloud non è raggiungibile. Lo spettacolo sincronizzato è ancora disponibile su questo Mac.",
      cloudRefreshFailed:
        "Non è stato possibile caricare i progetti. Controlla la connessione e fai di nuovo clic su “Aggiorna i progetti”.",
      deploymentRequired: "Sottotitoli non pubblicati",
      deploymentRequiredHint:
        "Pubblica i sottotitoli in Orrivane Cue prima di sincronizzare questo progetto.",
      openDeployment: "Apri la pubblicazione in Orrivane Cue",
      readyOnMac: "Pronto su questo Mac",
      editInLanternquill: "Modifica in Orrivane Cue",
      updateAvailableRevision: "Nuova versione definitiva",
      activateUpdate: "Vedi l’aggiornamento",
      updateDialogTitle: "Attivare la nuova versione definitiva?",
      updateDialogBody:
        "La versione definitiva verrà sincronizzata, verificata e attivata. Se qualcosa non riesce, lo spettacolo sincronizzato attuale resta disponibile.",
      cancelUpdate: "Mantieni l’attuale",
      confirmUpdate: "Sincronizza e attiva",
      pendingDownloadReady:
        "Nuova versione scaricata. Si apre solo quando lo decidi tu, con lo spettacolo non in Live e le uscite di proiezione chiuse.",
      openPendingDownload: "Apri la nuova versione",
      pendingDownloadBlocked:
        "Termina lo spettacolo e chiudi le uscite di proiezione prima di aprire la nuova versione.",
    },
    localCopy: {
      localCacheRecovery:
        "Non è stato possibile aprire lo spettacolo locale. Riprova, o sincronizzalo di nuovo quando sei online. La copia salvata non è stata eliminata.",
      localCacheInvalid:
        "Lo spettacolo salvato non ha superato la verifica e non può essere usato. Riconnettiti e sincronizzalo di nuovo. La copia salvata non è stata eliminata.",
      localCacheWrongDate:
        "Gli spettacoli salvati restano chiusi perché la data di questo computer è tornata indietro. Se la data di oggi è giusta, vai online e accedi: si apriranno di nuovo.",
      localCacheUpdateRequired:
        "Aggiorna Orrivane Cue Vezevod per aprire questo spettacolo. I dati salvati vengono conservati.",
    },
    expiredCopy: {
      signin:
        "La copia su questo Mac è scaduta. Accedi per vedere se c’è una versione più recente dello spettacolo.",
      refresh:
        "La copia su questo Mac è scaduta. Aggiorna i progetti per vedere se si può sincronizzare di nuovo.",
      deployment:
        "La copia su questo Mac è scaduta. Apri la pagina di pubblicazione di questo progetto in Orrivane Cue per rinnovarne la disponibilità, poi torna qui, aggiorna i progetti e sincronizza.",
      dashboard:
        "La copia su questo Mac è scaduta e nell’elenco attuale di questo account non ce n’è una disponibile. Controlla il progetto e la sua pubblicazione in Orrivane Cue, poi torna qui, aggiorna i progetti e sincronizza.",
    },
    cloudFailures: {
      access:
        "Questo account non ha accesso ai progetti in Orrivane Cue Vezevod. Chiedi al proprietario del progetto di controllare i tuoi permessi.",
      service:
        "Il servizio dei progetti non è disponibile. Riprova più tardi; se il problema continua, invia il codice qui sotto all’assistenza.",
      contract:
        "L’app non riesce a leggere i dati dei progetti del server. Invia il codice qui sotto all’assistenza, che verificherà se app e server sono compatibili.",
      network:
        "L’app non è riuscita a raggiungere il servizio dei progetti. Controlla la connessione e riprova.",
      verification:
        "Lo spettacolo scaricato è stato rifiutato. Non usarlo; sincronizzalo di nuovo o segnala all’assistenza il codice qui sotto.",
      wrongDate: "Controlla la data e l’ora di questo computer, poi riprova.",
    },
    offlineAdmission: {
      preparationFailed:
        "Non è stato possibile preparare l’accesso offline a questo spettacolo. Controlla la connessione a Internet, riconnettiti se serve e sincronizza di nuovo; se il problema continua, segnala all’assistenza il codice qui sotto.",
      passwordNotSetUp:
        "Questa pubblicazione non può essere usata offline perché non ha una password DOZ. Imposta la password DOZ in Orrivane Cue e pubblica di nuovo.",
      syncNeeded: "Sincronizza per poter sbloccare offline",
    },
    failures: {
      initialSnapshot:
        "L’app non è riuscita a caricare il suo stato attuale. Riprova; se il problema continua, riavvia l’app e segnala all’assistenza il codice qui sotto.",
      signInRestore:
        "Questo Mac non è riuscito a leggere dal portachiavi l’accesso salvato. Riprova; se il problema continua, controlla l’accesso al portachiavi o riavvia l’app. Lo spettacolo salvato non è cambiato.",
      signInRollback:
        "Dopo l’annullamento dell’accesso non è stato possibile ripristinare l’account salvato in precedenza. Accedi di nuovo prima di sincronizzare; lo spettacolo locale verificato non è cambiato.",
      cacheWrite:
        "Questo Mac non è riuscito a preparare lo spettacolo scaricato. Controlla quale spettacolo risulta pronto, poi sincronizza di nuovo.",
      externalOpen: "Non è stato possibile aprire il browser. Apri Orrivane Cue nel tuo browser e riprova.",
      packageAdmission:
        "La copia locale dello spettacolo è scaduta. Aggiorna i progetti e sincronizza di nuovo lo spettacolo prima di entrare in DOZ.",
    },
    password: {
      dozUnlockTitle: "Inserisci la password DOZ",
      dozUnlockBody:
        "Sbloccando DOZ prendi il controllo di questo spettacolo e potresti sostituire il suo attuale operatore nel cloud.",
      dozPasswordLabel: "Password DOZ",
      dozUnlockButton: "Sblocca DOZ",
      dozPasswordRequired: "Inserisci la password DOZ per continuare.",
      dozPasswordRejected: "La password DOZ non è stata accettata. Riprova.",
      dozUnlockUnavailable: "Non è stato possibile sbloccare DOZ. Controlla la connessione e riprova.",
      dozActivationTimeout:
        "Il controllo dello spettacolo è stato autorizzato, ma l’attivazione ha richiesto troppo tempo. Riprova tra poco. Il precedente operatore nel cloud potrebbe essere già stato sostituito.",
    },
  },
  console: {
    header: {
      operatorLabel: "Operatore",
      statusConnecting: "Connessione...",
      endShow: "Termina spettacolo",
      goLive: "Go Live",
      viewersLabel: "Spettatori:",
      intermission: {
        buttonLabel: "Intervallo",
        title: "Intervallo",
        extend: "+5 min",
        end: "Termina intervallo",
      },
    },
    cuePanel: {
      activeCue: "Cue attuale",
      notStarted: "Non ancora iniziato",
      skippedMarker: "X",
      emptyCueText: "...",
    },
    paging: {
      earlierLines: "Battute precedenti",
      laterLines: "Battute successive",
      leaveShowBlocked: "La chiusura dello spettacolo è ancora in corso: prima portala a termine.",
      contentUpdateWaiting: "Applica durante l’intervallo o prima di Go Live.",
    },
    cueSearch: {
      noCueMatch: "Nessun sottotitolo trovato. Prova con un numero di battuta o con un altro testo.",
    },
    previewPanel: {
      previewLabel: "Anteprima",
      mobilePreviewAria: "Anteprima del telefono",
      projectionPreviewAria: "Anteprima della proiezione",
      mobileMode: "Telefono",
      projectionMode: "Proiezione",
      setupRequired: "Da configurare",
      screensLabel: "Schermi",
      rotateLabel: "Ruota",
      preLivePrompt: "Fai clic su “Go Live” per iniziare",
      audienceHiddenPrompt: "Il pubblico non vede i sottotitoli - Fai clic su “Go Live” per iniziare",
    },
    controlBar: {
      lineLabel: "Battuta",
      jumpPlaceholder: "#",
      jumpAction: "Vai alla cue",
      showPreviousLine: "Mostra battuta precedente",
      lowGlareMode: "Luminosità console",
      previousTitle: "Precedente",
      nextTitle: "Successiva",
      blackout: "Buio",
      blackoutActiveNotice: "Buio attivo: il pubblico non vede i sottotitoli",
      cloudBehindNotice: "Il cloud è in ritardo sulla proiezione.",
      resync: "Risincronizza",
      mobileControlsProjectorPreviewNotice:
        "L’anteprima della proiezione segue le impostazioni di proiezione. Queste opzioni valgono solo per i sottotitoli sui telefoni.",
    },
    state: {
      cannotSaveHint:
        "Questo computer non può salvare lo spettacolo. Il disco potrebbe essere pieno o di sola lettura.",
      calibrationHint:
        "Prima di andare in Live, risolvi ciò che blocca lo spettacolo o un’uscita di proiezione aperta. Gli avvisi per le prove sono facoltativi.",
      endShowRecoveryWarning:
        "Lo spettacolo locale è terminato, ma non è stato possibile confermarne la chiusura. Riconnettiti e controlla lo spettacolo prima di ricominciare.",
      endShowLocalRecoveryWarning:
        "Lo spettacolo non è terminato: questo Mac non è riuscito a salvarne la fine, quindi il Viewer è ancora attivo. Termina di nuovo lo spettacolo prima di chiudere l’app o di iniziarne un altro. · DODAZEZEV_END_LOCAL_RECOVERY_WRITE_FAILED",
    },
    shortcuts: {
      nextCue: "GO / Successiva",
      shortcutConflict: "Quel tasto è già assegnato a un’altra azione.",
      shortcutDone: "Fine",
      shortcutLiveLocked: "Termina lo spettacolo prima di cambiare le scorciatoie.",
      shortcutPressKey: "Premi un tasto…",
      shortcutRestoreDefaults: "Ripristina valori predefiniti",
      shortcutSaveFailed: "La scorciatoia funziona in questa sessione, ma non è stato possibile salvarla.",
      shortcutSettings: "Scorciatoie da tastiera",
      shortcutSettingsHint:
        "Seleziona un’azione, poi premi un solo tasto: lettera, numero, freccia o tasto di navigazione, senza tasti modificatori.",
      shortcutUnsupported:
        "Usa un solo tasto: lettera, numero, freccia o tasto di navigazione, senza tasti modificatori.",
    },
    footer: {
      qlabActiveOptionsHint:
        "QLab ha il controllo. Ferma il controllo da QLab o interrompi il collegamento locale prima di cambiare le opzioni dei sottotitoli di DOZ.",
      qlabOpenControl: "Apri il controllo da QLab",
      qlabEnabledHint:
        "Il controllo da QLab è attivo per questa pubblicazione. Attiva il collegamento locale per comandare DOZ da QLab.",
      qlabEnabled: "QLab attivo",
      beta: "beta",
      pageUpKey: "Pag su",
      pageDownKey: "Pag giù",
      spaceKey: "Spazio",
    },
    startPerformance: {
      title: "Inizia lo spettacolo",
      connectBody:
        "Connetti i telefoni del pubblico prima di iniziare, oppure inizia solo su questo Mac. In quel caso i telefoni non seguiranno.",
      localBody:
        "I telefoni del pubblico non sono raggiungibili. Iniziare solo su questo Mac? I telefoni non seguiranno.",
      connectAndStart: "Connetti e inizia",
      startLocal: "Inizia solo su questo Mac",
      notReady:
        "I telefoni del pubblico non sono ancora connessi. Riprova, oppure inizia solo su questo Mac.",
    },
    phones: {
      closeAudiencePanel: "Chiudi il pannello del pubblico",
      audienceUrlLabel: "Indirizzo per il pubblico",
      copyAudienceUrl: "Copia indirizzo",
      audienceUrlCopied: "Copiato",
      showAudienceQr: "Mostra codice QR",
      hideAudienceQr: "Nascondi codice QR",
      audienceQrLabel: "Codice QR per il pubblico",
      audienceQrTooLong: "Questo indirizzo è troppo lungo per un codice QR.",
      openAudienceLinks: "Vedi i link per il pubblico in Orrivane Cue",
      phoneDelivery: "Indirizzo e codice QR",
      phoneDisconnected: "Non connesso",
      phoneConnecting: "Connessione…",
      phoneConnected: "Connesso",
      phoneOffline: "Offline — la proiezione locale continua",
      phoneReplaced: "Un altro operatore ha preso il controllo",
      phoneAhead: "I telefoni sono più avanti",
      phoneOutdated: "Servono sottotitoli più recenti",
      connectPhones: "Connetti i telefoni del pubblico",
      reconnectPhones: "Riconnetti i telefoni del pubblico",
      disconnectPhones: "Disconnetti i telefoni del pubblico",
      resyncPhones: "Invia lo stato attuale",
      resyncNeeded: "Conferma lo stato locale attuale prima di risincronizzare il cloud.",
      resyncPublishing: "Invio dello stato attuale…",
      resyncCloudAhead:
        "I telefoni nel cloud sono più avanti. Fai avanzare la cue locale prima di risincronizzare.",
      cloudAck: "Cue nel cloud",
      viewerLiveAcknowledged: "Live confermato dal Viewer",
      viewerLivePending: "In attesa che il Viewer confermi il Live",
      cloudDelivery: "Indirizzo e codice QR",
    },
    audienceLink: {
      checking: "Controllo dell’indirizzo per il pubblico…",
      unverified:
        "Non è stato possibile verificare l’indirizzo attuale per il pubblico. Connettiti a Internet e riprova. I comandi locali restano disponibili.",
      unavailable:
        "Questo spettacolo non ha un indirizzo attivo per il pubblico. Aggiorna i progetti per vedere se c’è una nuova pubblicazione.",
    },
    subtitleUpdates: {
      historyUnavailable:
        "Non è stato possibile aggiornare i sottotitoli in modo sicuro perché manca la cronologia dei comandi di questo spettacolo. I sottotitoli attuali e i comandi restano disponibili. Dopo la replica, termina lo spettacolo e pubblicalo di nuovo prima di aggiornare i sottotitoli.",
      regionLabel: "Aggiornamenti dei sottotitoli",
      title: "Aggiorna i sottotitoli",
      closeLabel: "Chiudi l’aggiornamento dei sottotitoli",
      updating: "Aggiornamento dei sottotitoli…",
      applied: "Sottotitoli aggiornati.",
      waiting: "In attesa di ripristinare i comandi…",
      recovering: "Ripristino dei comandi…",
      retrying: "Nuovo tentativo automatico. I comandi sono in pausa.",
      paused: "I comandi sono in pausa.",
      newer: "Sono disponibili sottotitoli più recenti. Esamina questo aggiornamento.",
      retained: "Aggiornamento non riuscito. I sottotitoli precedenti sono ancora attivi.",
      checkFailed: "Non è stato possibile cercare aggiornamenti.",
      confirm: "Aggiornare DOZ e il Viewer adesso? I comandi andranno brevemente in pausa.",
      none: "Nessun aggiornamento disponibile.",
      close: "Chiudi",
      review: "Vedi l’ultimo aggiornamento",
      apply: "Applica l’aggiornamento",
    },
    runtime: {
      previewUnavailableTitle: "Anteprima DOZ non disponibile",
    },
    quitting: {
      quitLiveTitle: "Un’uscita di proiezione è ancora aperta",
      quitLiveBody:
        "Chiudendo l’app si fermano tutte le proiezioni locali. Prima verifica che la sala sia sicura, poi fai buio e chiudi l’app.",
      cancelQuit: "Lascia aperta la proiezione",
      blackoutAndQuit: "Fai buio e chiudi l’app",
    },
  },
  projectorSettings: {
    shared: {
      languageLocked: "Queste lingue di uscita provengono dallo spettacolo sincronizzato.",
      title: "Impostazioni di proiezione",
      summary: "Configura un preset di proiezione prima delle prove.",
      screenLabels: {
        a: "Schermo A",
        b: "Schermo B",
        c: "Schermo C",
      },
      sections: {
        calibrationTests: "Test di calibrazione",
        position: "Posizione",
        basicSetup: "Impostazioni di base",
        advancedSettings: "Impostazioni avanzate",
        diagnostics: "Diagnostica",
      },
      labels: {
        custom: "Personalizzato",
        screenShape: "Formato dello schermo",
        width: "Larghezza",
        height: "Altezza",
        fontFamily: "Font",
        textSize: "Dimensione testo",
        weight: "Spessore",
        shadow: "Ombra",
        maxLines: "Righe max",
        lineHeight: "Altezza riga",
        safeArea: "Area sicura",
        maxWidth: "Larghezza max",
        outline: "Contorno",
        textColor: "Colore testo",
        backgroundColor: "Colore sfondo",
        blackoutColor: "Colore del buio",
        speakerNames: "Nomi dei personaggi",
        stageDirections: "Didascalie",
        vertical: "Verticale",
        horizontal: "Orizzontale",
        fineTune: "Regolazione fine",
        safeMode: "Modalità sicura",
        previewCue: "Anteprima cue {position}",
        emptyCueMode: "Se la cue è vuota",
      },
      actions: {
        savePreset: "Salva preset",
        downloadPreset: "Scarica preset",
        uploadPreset: "Carica preset",
        showTestCard: "Mostra monoscopio",
        testCurrentCue: "Prova cue attuale",
        testBlackout: "Prova buio",
        auto: "Auto",
        longestSentence: "Frase più lunga",
        previousCue: "Cue precedente",
        nextCue: "Cue successiva",
        restoreShowPreset: "Ripristina preset dello spettacolo",
        testCard: "Monoscopio",
        moveSubtitlesUp: "Sposta i sottotitoli in alto",
        moveSubtitlesLeft: "Sposta i sottotitoli a sinistra",
        moveSubtitlesRight: "Sposta i sottotitoli a destra",
        moveSubtitlesDown: "Sposta i sottotitoli in basso",
      },
      position: {
        top: "In alto",
        middle: "Al centro",
        bottom: "In basso",
        left: "A sinistra",
        center: "Al centro",
        right: "A destra",
      },
      options: {
        off: "No",
        soft: "Leggera",
        strong: "Forte",
        thin: "Sottile",
        medium: "Medio",
        show: "Mostra",
        hide: "Nascondi",
        blank: "Vuoto",
        standby: "Standby",
        blackout: "Buio",
      },
      recovery: {
        backWithoutSaving: "Torna senza salvare",
        backWithoutProjectorReady: "Torna senza proiezione",
        savingBackToConsole: "Salvataggio...",
        backWithoutSavingTooltip: "Torna alla console senza salvare le impostazioni di proiezione.",
        backWithoutProjectorReadyTooltip: "Torna alla console senza attivare i sottotitoli proiettati.",
        returnWithoutSavingAvailable: "Le impostazioni non sono state salvate.",
        projectorNotReadyStayInSettings:
          "I sottotitoli proiettati non sono pronti. Resta qui e salva di nuovo.",
      },
    },
    editor: {
      screenProfiles: {
        sixteenNineProjector: {
          label: "Videoproiettore 16:9",
          summary: "Posizione centrale, larghezza per sottotitoli di due righe.",
        },
        fourThreeProjector: {
          label: "Videoproiettore 4:3",
          summary: "Più margine ai lati per i videoproiettori meno recenti.",
        },
        ultrawide: {
          label: "Ultralargo",
          summary: "Righe più corte per schermi molto larghi.",
        },
        ledStrip: {
          label: "Pannello LED",
          summary: "Preset per pannelli stretti, con due righe di sottotitoli.",
        },
        custom: {
          label: "Personalizzato",
          summary: "Calibrazione manuale nelle impostazioni avanzate.",
        },
        customWithSize: "Personalizzato {width}x{height}",
      },
      fontFamilies: {
        systemSans: "Di sistema, senza grazie",
        systemSerif: "Di sistema, con grazie",
        systemMono: "Di sistema, a spaziatura fissa",
        cjkFallback: "Sostitutivo CJK",
      },
      fontWeights: {
        regular: "Normale",
        medium: "Medio",
        semibold: "Semigrassetto",
        bold: "Grassetto",
      },
      presetStatus: {
        savedInThisBrowser: {
          detail: "Pronto su questo dispositivo.",
        },
        unsavedChanges: {
          detail: "Fai clic su “Salva preset” o su “Salva e torna alla console” prima di uscire.",
        },
        notSaved: {
          detail: "Salva quando il risultato ti convince.",
        },
      },
      sections: {
        livePreview: "Anteprima Live",
        screen: "Schermo",
        text: "Testo",
      },
      labels: {
        customColorAriaLabel: "{label}: colore personalizzato",
        projectionSubtitles: "Sottotitoli proiettati:",
        presetName: "Nome del preset",
        presetStatus: "Stato del preset",
        safeModePrefix: "Modalità sicura:",
        focusedPreview: "Anteprima selezionata",
        clickToFocus: "Clic per selezionare",
        blackoutPreviewAria: "{label}: anteprima del buio",
        safeAreaSummary: "{profile} / area sicura {percent}%",
        subtitleAreaSummary: "Area dei sottotitoli: {vertical} / {align} / X {x} / Y {y}",
        cuePosition: "Cue {position}",
        fineTuneReadout: "X {x} / Y {y}",
        screens: "Schermi",
        screenCountSingular: "{count} schermo",
        screenCountPlural: "{count} schermi",
        screenSettings: "Impostazioni degli schermi",
        editScreen: "Schermo da modificare",
        screenLanguageSummary: "{label}: {language}",
        summarySeparator: " / ",
        textSizePx: "Dimensione testo in px",
      },
      actions: {
        disableProjection: "Disattiva la proiezione",
        backToConsole: "Salva e torna alla console",
        showSafeAreaGuide: "Mostra l’area sicura",
        resetOffset: "Azzera lo spostamento",
        unifiedSettings: "Impostazioni comuni",
        perScreenSettings: "Impostazioni per schermo",
        copySettingsFrom: "Copia le impostazioni da un altro schermo",
        applyCopyToScreen: "Copia su {label}",
        selectSourceForScreen: "Scegli l’origine per {label}",
        restoreBasicDefaults: "Ripristina impostazioni di base",
        restoreAdvancedDefaults: "Ripristina impostazioni avanzate",
      },
      tooltips: {
        disableProjection: "Disattiva la proiezione e torna alla console.",
        backToConsole: "Salva le impostazioni di proiezione e torna alla console.",
        savePreset: "Salva queste impostazioni di proiezione su questo dispositivo.",
        downloadPreset:
          "Scarica un file di preset di proiezione come copia di sicurezza o per un altro computer.",
        uploadPreset: "Carica un file di preset di proiezione. Controlla le impostazioni prima di salvare.",
        safeMode:
          "Mantiene leggibile il testo proiettato. Disattivala per le pagine di testo lungo che usano di proposito molte righe.",
        restoreBasicDefaults:
          "Ripristina formato dello schermo, testo e posizione predefiniti per ciò che stai modificando.",
        restoreAdvancedDefaults:
          "Ripristina colori, area sicura, altezza riga, contorno e regole dei contenuti predefiniti per ciò che stai modificando.",
      },
      warnings: {
        safeModeLongCue: "alcune cue sono troppo lunghe. Dividi la cue o disattiva la modalità sicura.",
        longCueCount: "Troppo lunghe: {count}.",
        safeModeSmallText: "un testo sotto i {size}px può essere difficile da leggere.",
        nearSafeAreaEdge: "Vicino al bordo dell’area sicura",
      },
      help: {
        eachScreenOpensWindow: "Ogni schermo apre la propria finestra di proiezione.",
        unifiedAppliesToAllScreens:
          "Le impostazioni comuni applicano formato e stile a tutti gli schermi attivi.",
        onlyOneScreenEdited: "Si modifica un solo schermo alla volta.",
        safeModeFixesTwoLines: "La modalità sicura fissa 2 righe.",
        longTextAllowsLines: "La modalità testo lungo permette da 1 a 50 righe.",
      },
      statusMessages: {
        unsavedPreviewChanges: "Modifiche dell’anteprima non salvate",
      },
    },
    readiness: {
      showReadiness: "Preparazione dello spettacolo",
      readinessBlocked: "Bloccato",
      readinessWarning: "Controlli da fare in prova",
      readinessReady: "Pronto",
      packageValidated: "Versione definitiva verificata",
      encryptedCacheReady: "Copia locale cifrata riaperta",
      languagesMaterialized: "Lingue di uscita scelte complete",
      outputsMapped: "Monitor assegnato a ogni uscita configurata",
      outputsHealthy: "Uscite in ordine; nessun ripristino in sospeso",
      viewportFitPassed: "Ogni immagine entra nel suo monitor",
      recoveryLedgerWritable: "Registro di ripristino locale scrivibile",
      sleepProtectionReady: "I monitor restano accesi",
      testCardPassed: "Monoscopio confermato su ogni uscita",
      testCuePassed: "Cue di prova confermata su ogni uscita",
      blackoutRoundTripPassed: "Buio e ritorno confermati su ogni uscita",
    },
    scale: {
      sourceCanvas: "Formato di riferimento",
      previewScale: "Scala dell’anteprima",
      outputScale: "Scala della proiezione",
      outputClosed: "Uscita chiusa",
      scalingHint:
        "La dimensione del testo si riferisce a questo formato. Ridimensionando la finestra si scala tutta l’immagine, senza cambiare l’impostazione del font.",
      autoSaved: "Tutte le impostazioni salvate automaticamente su questo dispositivo",
      savingSettings: "Salvataggio delle impostazioni…",
      saveSettingsFailed:
        "Non è stato possibile salvare le impostazioni. Fai di nuovo clic su “Salva preset”.",
    },
  },
  outputs: {
    windows: {
      safety: "L’uscita di proiezione parte in nero e non dipende dal cloud.",
      output: "Uscita di proiezione",
      display: "Monitor",
      primary: "principale",
      openOutput: "Apri finestra di proiezione",
      closeOutput: "Chiudi proiezione",
      outputOpen: "Aperta — in nero",
      outputClosed: "Chiusa",
      notReady: "Non pronta",
      ready: "Pronta",
      reactivate: "Riattiva",
      outputCueVisible: "Aperta — cue visibile",
      outputStandbyVisible: "Aperta — standby visibile",
      outputTestCardVisible: "Aperta — monoscopio visibile",
    },
    problems: {
      recoveryBlack:
        "L’uscita di proiezione interessata è ripartita in nero sullo stesso monitor. Controllala, poi fai clic su “Riattiva”.",
      displayRemoved:
        "Un monitor assegnato è stato scollegato. Non è stato sostituito; ricollegalo e controllalo di persona.",
      displayInUse: "Quel monitor è già usato da un’altra uscita di proiezione. Scegline uno diverso.",
      outputFailed:
        "Un’uscita di proiezione si è fermata per sicurezza. Riaprila e controllala prima di fare clic su “Riattiva”.",
      outputOverflow: "Bloccata — i sottotitoli escono dall’area sicura",
    },
    availability: {
      enableScreen: "Attiva questo schermo nelle impostazioni di base.",
      closeBeforeChangingDisplay: "Chiudi questa uscita di proiezione prima di cambiarne il monitor.",
      chooseDisplay: "Collega o scegli un monitor disponibile.",
      alreadyOpen: "Questa uscita di proiezione è già aperta.",
    },
  },
  projectionWindow: {
    picture: {
      testCardLabel: "MONOSCOPIO",
      testCardText: "Monoscopio di proiezione",
      standbyShortText: "Standby",
      standbyText: "Proiezione in standby",
    },
    toolbar: {
      transparent: "Trasparente",
      transparentHint:
        "Mostra solo i sottotitoli sopra le altre immagini su questo schermo. La finestra si riapre brevemente.",
      transparentLive: "Non disponibile durante il Live",
      transparentUnsupported: "Questo desktop non mostra finestre trasparenti.",
      white: "Bianco",
      yellow: "Giallo",
      cyan: "Ciano",
      black: "Nero",
      custom: "Personalizzato…",
      windowTitle: "Uscita di proiezione di Orrivane Cue Vezevod",
      controlsLabel: "Comandi della finestra di proiezione",
      moveWindow: "Sposta la finestra di proiezione",
      moveHint:
        "Seleziona questo pulsante e premi una freccia per spostare di poco la finestra su questo monitor.",
      decreaseTextSize: "Riduci la dimensione del testo",
      increaseTextSize: "Aumenta la dimensione del testo",
      resetPosition: "Reimposta",
      resetPositionHint: "Reimposta la posizione; mantieni la dimensione del testo",
      toggleFullscreen: "Attiva/disattiva schermo intero",
      closeWindow: "Chiudi la finestra di proiezione",
    },
  },
  qlab: {
    page: {
      subtitle:
        "Trascina i sottotitoli in QLab. Durante lo spettacolo, ogni GO di QLab fa avanzare i telefoni del pubblico tramite Orrivane Cue Vezevod.",
      workspace: "Workspace di QLab",
      refresh: "Aggiorna",
      checking: "Controllo di QLab…",
      workspaceHint: "Per usare un altro workspace, aprilo in QLab e fai clic su “Aggiorna”.",
      notEditable: "Prima ferma QLab e metti questo workspace in modalità Edit.",
      stageUnknown:
        "QLab non ha nessuno Stage con questo nome. Scegline un altro, o crealo in QLab, poi invia di nuovo.",
      cuesSelected:
        "In QLab sono state selezionate delle cue durante l’invio dei sottotitoli. Sono tornate al loro posto. Invia di nuovo e non toccare QLab fino alla fine.",
      numberTaken:
        "Altre cue in QLab hanno già i numeri di questi sottotitoli. Cambia o cancella quei numeri in QLab, poi invia di nuovo.",
      languagesOverlap:
        "Ogni lingua ha bisogno di un proprio Stage, o di una propria posizione su uno Stage condiviso.",
      enableHint:
        "Perché il GO di QLab faccia avanzare i telefoni, attiva il controllo da QLab per questo spettacolo sul web, in Deployment Tessery.",
      liveLocked: "Le modifiche ai sottotitoli in QLab sono in pausa finché lo spettacolo è in Live.",
      license:
        "QLab ha bisogno di una licenza per eseguire la Script cue che fa avanzare i telefoni al GO. Senza licenza i sottotitoli si collocano lo stesso, ma i telefoni non seguono.",
      inQlab: "{n} in QLab",
      outdated: "{n} da aggiornare",
      duplicate: "{n} collocati più volte",
      missing: "{n} da collocare",
      updateAll: "Aggiorna tutti i sottotitoli in QLab",
      upToDate: "I sottotitoli in QLab sono aggiornati",
      cannotCheck:
        "Non è stato possibile controllare quali sottotitoli sono in QLab. Fai clic su “Aggiorna” per riprovare.",
      format: "Collocati in QLab con:",
      change: "Cambia",
      routing: "Con più lingue",
      sameStage: "Una sotto l’altra su un solo Stage",
      separateStages: "Su Stage separati",
      qlabStageLabel: "Stage",
      stageName: "Nome dello Stage in QLab",
      stageNameFor: "Stage per {language}",
      stageOther: "+ Altro nome di Stage…",
      stageNameHelp: "Deve corrispondere esattamente al nome dello Stage in QLab.",
      stageUnsavedHint: "Salva il workspace in QLab per scegliere tra i suoi Stage, o scrivi il nome.",
      stageMissing:
        "Questo Stage non è ancora nel workspace salvato. Crealo in QLab e salva prima di trascinare.",
      unpatched: "Non assegnare uno Stage e sceglilo più tardi in QLab",
      stageHelpUnpatched: "Le Text cue vengono collocate senza Stage; sceglilo in QLab.",
      layer: "Livello",
      layerHelp:
        "Se lo Stage mostra anche video o immagini, metti i sottotitoli su un livello superiore, altrimenti verranno coperti.",
      shown: "Visibili",
      hidden: "Nascosti",
      search: "Cerca nei sottotitoli",
      selected: "Selezione: {n}",
      sendSelected: "Invia a QLab…",
      selectAll: "Seleziona tutto",
      previousPage: "200 precedenti",
      nextPage: "200 successivi",
      statusCurrent: "In QLab",
      statusOutdated: "Da aggiornare",
      statusMissing: "Da collocare",
      statusDuplicate: "Collocato due volte",
      accessibilityCaption: "Sottotitolo per non udenti",
      reasonTranslationMissing: "Traduzione mancante",
      reasonEmptyText: "Nessun testo del sottotitolo",
      selectFirst: "Fai clic per selezionare i sottotitoli (uno o più), poi trascinali insieme in QLab",
      updateSelected: "Aggiorna la selezione ({n}) in QLab",
      dragUnsupported: "Il trascinamento non è disponibile. Invia a QLab i sottotitoli selezionati.",
      dragHint: "Tieni premuto un sottotitolo selezionato e trascinalo in QLab",
      dragNew: "Nuovi: {n}",
      dragAlsoUpdate: "Già in QLab, aggiornati dopo il rilascio: {n}",
      preparing: "Preparazione del trascinamento…",
      stageSaveToDrag:
        "QLab ha modifiche non salvate. Salva il workspace in QLab (⌘S), poi fai clic su “Aggiorna” per trascinare con questo Stage.",
      dropNotVerified: "Non è stato possibile verificare il rilascio. Controlla in QLab prima di riprovare.",
      transferWorking: "Preparazione dei sottotitoli e dei collegamenti con il GO…",
      transferFinishing: "Completamento dell’importazione in QLab…",
      transferCancelling: "Arresto dopo il passaggio in corso…",
      verifying: "Controllo in QLab dei sottotitoli ricevuti ({n})…",
      transferHint:
        "Tieni aperte entrambe le app fino alla fine, anche se i sottotitoli compaiono già in QLab.",
      placedResult: "Nuovi sottotitoli collocati: {a}. Aggiornati sul posto: {u}.",
      updatedResult: "Sottotitoli aggiornati sul posto: {u}.",
      sendNeedsAnchor:
        "In QLab, seleziona la cue dopo la quale mettere i nuovi sottotitoli (o usa una cue list vuota), poi invia di nuovo.",
      forceApply: "Applica tutte le impostazioni dell’app…",
      forceWarning:
        "Sostituire testo, lingue, aspetto, Stage, livello e riproduzione di tutti i sottotitoli importati di “{show}” in “{workspace}” con le impostazioni dell’app? I nomi delle cue, le note dell’operatore e le altre cue vengono conservati.",
      noQlab: "Apri il file dello spettacolo in QLab, poi fai clic su “Aggiorna”.",
      automationDenied:
        "Consenti a Orrivane Cue Vezevod di controllare QLab in Impostazioni di Sistema → Privacy e sicurezza → Automazione, poi fai clic su “Aggiorna”.",
      cancelled: "Annullato. Controlla in QLab se alcuni sottotitoli sono già stati inviati.",
      syncRequired: "Sincronizza di nuovo questo spettacolo per salvare le sue cue di QLab su questo Mac.",
      cueConflict:
        "Alcune cue dei sottotitoli in QLab sono doppie, o ne sono cambiati la struttura o i tempi. Controllale in QLab, o seleziona altri sottotitoli da aggiornare.",
      failed: "Non è stato possibile completare l’operazione. Fai clic su “Aggiorna” e riprova.",
      languages: "Lingue",
      language2: "Seconda lingua",
      language3: "Terza lingua",
      none: "—",
      working: "In corso…",
      followOn: "L’app segue il GO di QLab",
      followWaiting: "L’app seguirà quando QLab e Orrivane Cue Vezevod saranno pronti.",
      manualOn: "Manuale: il GO di QLab non fa avanzare i telefoni.",
      followIntro:
        "Dopo Go Live, Orrivane Cue Vezevod segue automaticamente il GO di QLab quando tutto questo è pronto:",
      checkCues: "I sottotitoli in QLab sono aggiornati",
      checkLive: "Lo spettacolo è in Live",
      checkBlackoutOff: "Il buio non è attivo",
      checkReceiver:
        "Orrivane Cue Vezevod può ascoltare QLab (forse un’altra app sta usando il collegamento a QLab)",
      checkPhonesSynced: "I telefoni sono sincronizzati",
      switchManual: "Passa a manuale",
      resumeFollow: "Segui di nuovo QLab",
      lastGo: "Ultimo GO: {cue}",
      consoleLocked:
        "QLab conduce lo spettacolo. Per dare le cue da qui, apri “QLab attivo” in basso e premi “Passa a manuale”.",
      title: "QLab",
    },
    displaySettings: {
      title: "Aspetto dei sottotitoli in QLab",
      apply: "Applica",
      preview: "Anteprima del layout",
      resetPosition: "Reimposta posizione",
      alignment: "Allineamento testo",
      help: "Le posizioni sono percentuali a partire dall’angolo in alto a sinistra. Per i sottotitoli già presenti, usa “{forceApply}”.",
      clipping: "Il testo vicino al bordo può essere tagliato. Correggi la posizione o la dimensione.",
    },
    linkFolder: {
      required:
        "Scegli Pubblica o un’altra cartella condivisa per il collegamento locale a QLab, poi aggiorna. Non vengono salvati sottotitoli o credenziali cloud.",
    },
  },
  updates: {
    panel: {
      softwareUpdates: "Aggiornamenti",
      checkUpdates: "Cerca aggiornamenti",
      checkingUpdates: "Ricerca di aggiornamenti firmati…",
      updateCurrent: "Versione attuale",
      updateAvailable: "Aggiornamento firmato disponibile",
      updateUnavailable: "Gli aggiornamenti non sono attivi in questa versione.",
      updateUpToDate: "L’app è aggiornata.",
      downloadUpdate: "Scarica l’aggiornamento verificato",
      downloadRollback: "Scarica la versione firmata precedente",
      downloadingUpdate: "Download e verifica…",
      updateReady: "Aggiornamento verificato, pronto per l’installazione manuale",
      revealUpdate: "Mostra l’aggiornamento verificato",
      updateBlockedLive: "Gli aggiornamenti sono bloccati finché un’uscita di proiezione è aperta.",
      updateFailed: "Non è stato possibile verificare l’aggiornamento firmato. L’app attuale non è cambiata.",
    },
    prompts: {
      updateRestartRequired:
        "Non è stato possibile confermare la fine dell’aggiornamento. Chiudi e riapri l’app prima di iniziare uno spettacolo. Le impostazioni e gli spettacoli offline vengono conservati.",
      updatePromptTitle: "Aggiornamento dell’app disponibile",
      updatePromptBody:
        "La versione {version} è pronta. Aggiornare e riavviare adesso? Le impostazioni e gli spettacoli offline verranno conservati.",
      updateAndRestart: "Aggiorna e riavvia",
      installingUpdate: "Aggiornamento dell’app… Si riavvierà quando sarà pronta.",
      updateFailed:
        "Non è stato possibile completare l’aggiornamento dell’app. Le impostazioni e gli spettacoli offline sono conservati. Puoi riprovare.",
      rollbackPromptTitle: "Tornare a una versione precedente dell’app?",
      rollbackPromptBody:
        "Installare la versione firmata {version} e riavviare? Le impostazioni attuali e gli spettacoli offline verranno conservati. Prima di procedere, l’app controllerà che questa versione possa leggerli.",
      rollbackAndRestart: "Torna alla versione precedente e riavvia",
      installingRollback: "Ritorno alla versione precedente dell’app… Si riavvierà quando sarà pronta.",
    },
  },
  system: {
    messages: {
      authCallbackInvalid: "Non è stato possibile completare l’autorizzazione. Torna all’app e riprova.",
      authCallbackCancelled:
        "L’autorizzazione è stata annullata. Puoi chiudere questa finestra e tornare a Orrivane Cue Vezevod.",
      authCallbackReceived:
        "Autorizzazione ricevuta. Puoi chiudere questa finestra e tornare a Orrivane Cue Vezevod.",
      startupFailed: "L’app non si è avviata. Contatta l’assistenza indicando il codice {code}.",
      startupDiskFull: "Il disco è pieno. Libera spazio, poi riapri l’app.",
      startupNotWritable:
        "L’app non può salvare nulla nella sua cartella. Il disco è di sola lettura oppure non hai l’autorizzazione.",
      stillStarting: "L’app si sta ancora avviando. Possono volerci alcuni minuti.",
      notResponding:
        "L’app è già aperta, ma non risponde. Riavviarla? Durante uno spettacolo il pubblico vede lo schermo nero finché non riprendi.",
      notRespondingRestart: "Riavvia",
      notRespondingWait: "Attendi",
      presetFileType: "Preset di proiezione Orrivane Cue",
      moveToApplicationsTitle: "Spostare Orrivane Cue Vezevod in Applicazioni?",
      moveToApplicationsDetail:
        "Apri l’app dalla cartella Applicazioni perché possa installare gli aggiornamenti. Gli spettacoli sincronizzati e le impostazioni restano su questo Mac.",
      moveToApplicationsConfirm: "Sposta in Applicazioni",
      moveToApplicationsLater: "Non ora",
      moveToApplicationsExists:
        "In Applicazioni c’è già una copia di Orrivane Cue Vezevod. Chiudi questa copia e apri quella in Applicazioni. Per sostituirla, elimina prima la copia precedente nel Finder.",
      moveToApplicationsManual:
        "Non è stato possibile spostare automaticamente Orrivane Cue Vezevod. Chiudi l’app, trascinala nella cartella Applicazioni nel Finder, poi aprila da lì.",
    },
    menu: {
      mainWindowLabel: "Apri la finestra principale",
      standard: {
        file: "File",
        edit: "Modifica",
        view: "Vista",
        window: "Finestra",
        help: "Aiuto",
        closeWindow: "Chiudi finestra",
        quit: "Esci",
        undo: "Annulla",
        redo: "Ripristina",
        cut: "Taglia",
        copy: "Copia",
        paste: "Incolla",
        selectAll: "Seleziona tutto",
        toggleFullScreen: "Attiva/disattiva schermo intero",
        minimize: "Riduci a icona",
        zoom: "Ridimensiona",
        bringAllToFront: "Porta tutto in primo piano",
      },
    },
    migration: {
      menu: "Importa i dati dell’App Store…",
      offer: "Usare le impostazioni e gli spettacoli offline dell’App Store?",
      detail:
        "La copia dell’App Store resta invariata. I dati già presenti dell’app scaricata dal sito vengono conservati in un backup. Chiudi prima l’app dell’App Store.",
      grant: "Consenti l’accesso ai dati dell’App Store",
      failed: "Non è stato possibile copiare i dati. Gli originali sono conservati. Riprova dal menu File.",
      blocked: "Termina lo spettacolo e chiudi la proiezione prima di importare i dati.",
      restart: "Riavviare per importare i dati dell’App Store prima che si apra la console?",
      restartButton: "Riavvia",
    },
  },
};
