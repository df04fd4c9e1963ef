import type { Translation } from "../text-table";
import type { Texts } from "./en";

// The spaces before : ; ? ! and inside « » are no-break spaces, so that no line begins with such a sign.

export const fr: Translation<Texts> = {
  common: {
    title: "Orrivane Cue Vezevod",
    live: "Live",
    version: "Version",
    cancel: "Annuler",
    tryAgain: "Réessayer",
    retry: "Réessayer",
    later: "Plus tard",
    language: "Langue",
    cuesLabel: "cues",
    stageDirection: "Didascalie",
    skipStageDirections: "Sauter les didascalies",
    hideCharacterNames: "Masquer les noms",
    untitledShow: "Spectacle préparé",
    noPackage: "Aucun spectacle synchronisé sur ce Mac",
    noPackageHint:
      "Connectez-vous à Orrivane Cue, synchronisez la version définitive d’un spectacle, puis répétez ou passez en Live.",
    actionFailed: "L’action sur la sortie de projection n’a pas abouti.",
  },
  navigation: {
    entry: {
      continueShow: "Reprendre le spectacle",
      liveSwitchHint: "« {show} » est en Live. Terminez ce spectacle avant d’en ouvrir un autre.",
      outputSwitchHint:
        "« {show} » a une fenêtre de projection ouverte. Fermez ses sorties de projection avant d’ouvrir un autre spectacle.",
      openLiveConsole: "Ouvrir la console Live",
      prepareQlab: "Préparer les cues pour QLab",
      goToPrepareQlab: "Aller à « Préparer les cues pour QLab »",
      backToShows: "Retour aux spectacles",
    },
    surfaces: {
      console: "Console",
      returnToConsole: "Retour à la console",
    },
  },
  showList: {
    page: {
      shows: "Spectacles",
      localPackageReady: "Spectacle prêt sur ce Mac",
    },
    account: {
      cloudStatus: "Orrivane Cue",
      accountLabel: "(compte)",
      signedOut: "Déconnecté",
      signingIn: "En attente du navigateur",
      connected: "Connecté",
      offline: "Hors ligne — le spectacle synchronisé reste disponible",
      expired: "Session expirée",
      signIn: "Se connecter à Orrivane Cue",
      signOut: "Se déconnecter",
      memoryOnly:
        "Le trousseau n’est pas disponible. Cette session cloud prendra fin à la fermeture de l’app.",
      cloudIntegrationUnavailable:
        "La connexion au cloud et la synchronisation sont volontairement désactivées dans cette version locale.",
    },
    signInFailures: {
      auth_timed_out: "La connexion dans le navigateur a pris trop de temps. Recommencez la connexion.",
      auth_listener_failed:
        "Ce Mac n’a pas pu recevoir la connexion du navigateur. Réessayez ou redémarrez l’app.",
      auth_grant_rejected: "La connexion à usage unique a été refusée ou a expiré. Recommencez la connexion.",
      auth_service_unavailable:
        "Le service de connexion est momentanément indisponible. Réessayez plus tard.",
      auth_response_invalid:
        "L’app n’a pas pu utiliser la réponse du service de connexion. Signalez le code ci-dessous à l’assistance.",
      auth_storage_failed:
        "Ce Mac n’a pas pu enregistrer la connexion de façon sécurisée. Vérifiez l’accès au trousseau et réessayez.",
      other:
        "La connexion n’a pas abouti. Réessayez ; si le problème persiste, signalez le code ci-dessous à l’assistance.",
    },
    windowsStorage: {
      memoryOnly:
        "Le stockage sécurisé n’est pas disponible. Cette session cloud prendra fin à la fermeture de l’app.",
      saveFailed:
        "Ce PC n’a pas pu enregistrer la connexion de façon sécurisée. Réessayez ou redémarrez l’app ; si le problème persiste, signalez le code ci-dessous à l’assistance.",
      readFailed:
        "Ce PC n’a pas pu lire la connexion enregistrée de façon sécurisée. Réessayez ou redémarrez l’app. Votre spectacle enregistré est inchangé.",
    },
    picker: {
      title: "Choisir un spectacle",
      hint: "Ouvrez les sous-titres et préparez la projection avant la représentation.",
      needsSync: "Synchronisez les sous-titres avant la première utilisation",
      undeployed: "Projets pas encore publiés",
      refreshPrompt:
        "Il manque un spectacle ? Il faut peut-être d’abord créer un projet et préparer ses sous-titres sur Orrivane Cue.",
      moreActions: "Autres actions",
    },
    cloudShows: {
      refreshCloud: "Actualiser les projets",
      refreshingCloud: "Actualisation des projets…",
      noCloudShows: "Aucun projet n’est disponible.",
      downloadCloud: "Synchroniser sur ce Mac",
      downloadingCloud: "Synchronisation et vérification…",
      expiresAt: "Expire le",
      cloudSyncFailed: "Le cloud est injoignable. Votre spectacle synchronisé reste disponible sur ce Mac.",
      cloudRefreshFailed:
        "Les projets n’ont pas pu être chargés. Vérifiez votre connexion, puis cliquez de nouveau sur « Actualiser les projets ».",
      deploymentRequired: "Sous-titres non publiés",
      deploymentRequiredHint: "Publiez les sous-titres dans Orrivane Cue avant de synchroniser ce projet.",
      openDeployment: "Ouvrir la publication dans Orrivane Cue",
      readyOnMac: "Prêt sur ce Mac",
      editInLanternquill: "Modifier dans Orrivane Cue",
      updateAvailableRevision: "Nouvelle version définitive",
      activateUpdate: "Voir la mise à jour",
      updateDialogTitle: "Activer la nouvelle version définitive ?",
      updateDialogBody:
        "La version définitive sera synchronisée, vérifiée et activée. En cas d’échec, votre spectacle synchronisé actuel reste disponible.",
      cancelUpdate: "Garder l’actuelle",
      confirmUpdate: "Synchroniser et activer",
      pendingDownloadReady:
        "Nouvelle version téléchargée. Elle ne s’ouvre que si vous le décidez, quand le spectacle n’est pas en Live et que les sorties de projection sont fermées.",
      openPendingDownload: "Ouvrir la nouvelle version",
      pendingDownloadBlocked:
        "Terminez le spectacle et fermez les sorties de projection avant d’ouvrir la nouvelle version.",
    },
    localCopy: {
      localCacheRecovery:
        "Le spectacle local n’a pas pu être ouvert. Réessayez, ou synchronisez-le de nouveau une fois en ligne. Votre copie enregistrée n’a pas été supprimée.",
      localCacheInvalid:
        "Le spectacle enregistré n’a pas passé la vérification et ne peut pas être utilisé. Reconnectez-vous et synchronisez-le de nouveau. La copie enregistrée n’a pas été supprimée.",
      localCacheWrongDate:
        "Les spectacles enregistrés restent fermés, car la date de cet ordinateur a reculé. Si la date du jour est exacte, connectez-vous à Internet puis à votre compte : ils s’ouvriront de nouveau.",
      localCacheUpdateRequired:
        "Mettez à jour Orrivane Cue Vezevod pour ouvrir ce spectacle. Vos données enregistrées sont conservées.",
    },
    expiredCopy: {
      signin:
        "La copie sur ce Mac a expiré. Connectez-vous pour voir s’il existe une version plus récente du spectacle.",
      refresh:
        "La copie sur ce Mac a expiré. Actualisez les projets pour voir s’il est possible de la synchroniser de nouveau.",
      deployment:
        "La copie sur ce Mac a expiré. Ouvrez la page de publication de ce projet dans Orrivane Cue pour renouveler sa disponibilité, puis revenez ici, actualisez les projets et synchronisez.",
      dashboard:
        "La copie sur ce Mac a expiré et la liste actuelle de ce compte n’en propose aucune. Vérifiez le projet et sa publication dans Orrivane Cue, puis revenez ici, actualisez les projets et synchronisez.",
    },
    cloudFailures: {
      access:
        "Ce compte n’a pas accès aux projets dans Orrivane Cue Vezevod. Demandez au propriétaire du projet de vérifier vos droits d’accès.",
      service:
        "Le service des projets est indisponible. Réessayez plus tard ; si le problème persiste, envoyez le code ci-dessous à l’assistance.",
      contract:
        "L’app ne peut pas lire les données de projet du serveur. Envoyez le code ci-dessous à l’assistance, qui vérifiera que l’app et le serveur sont compatibles.",
      network: "L’app n’a pas pu joindre le service des projets. Vérifiez la connexion et réessayez.",
      verification:
        "Le spectacle téléchargé a été rejeté. Ne l’utilisez pas ; synchronisez-le de nouveau ou signalez le code ci-dessous à l’assistance.",
      wrongDate: "Vérifiez la date et l’heure de cet ordinateur, puis réessayez.",
    },
    offlineAdmission: {
      preparationFailed:
        "L’accès hors ligne à ce spectacle n’a pas pu être préparé. Vérifiez votre connexion Internet, reconnectez-vous si nécessaire, puis synchronisez de nouveau ; si le problème persiste, signalez le code ci-dessous à l’assistance.",
      passwordNotSetUp:
        "Cette publication ne peut pas être utilisée hors ligne, car son mot de passe DOZ n’est pas défini. Définissez-le dans Orrivane Cue, puis publiez de nouveau.",
      syncNeeded: "Synchronisez pour pouvoir déverrouiller hors ligne",
    },
    failures: {
      initialSnapshot:
        "L’app n’a pas pu charger son état actuel. Réessayez ; si le problème persiste, redémarrez l’app et signalez le code ci-dessous à l’assistance.",
      signInRestore:
        "Ce Mac n’a pas pu lire la connexion enregistrée dans le trousseau. Réessayez ; si le problème persiste, vérifiez l’accès au trousseau ou redémarrez l’app. Votre spectacle enregistré est inchangé.",
      signInRollback:
        "Après l’annulation de la connexion, le compte enregistré précédemment n’a pas pu être rétabli. Reconnectez-vous avant de synchroniser ; le spectacle local vérifié est inchangé.",
      cacheWrite:
        "Ce Mac n’a pas pu préparer le spectacle téléchargé. Regardez quel spectacle est marqué comme prêt, puis relancez la synchronisation.",
      externalOpen:
        "Le navigateur n’a pas pu être ouvert. Ouvrez Orrivane Cue dans votre navigateur et réessayez.",
      packageAdmission:
        "La copie locale du spectacle a expiré. Actualisez les projets, puis synchronisez de nouveau le spectacle avant d’entrer dans DOZ.",
    },
    password: {
      dozUnlockTitle: "Saisir le mot de passe DOZ",
      dozUnlockBody:
        "En déverrouillant DOZ, vous prenez le contrôle de ce spectacle et remplacez peut-être son opérateur actuel dans le cloud.",
      dozPasswordLabel: "Mot de passe DOZ",
      dozUnlockButton: "Déverrouiller DOZ",
      dozPasswordRequired: "Saisissez le mot de passe DOZ pour continuer.",
      dozPasswordRejected: "Le mot de passe DOZ n’a pas été accepté. Réessayez.",
      dozUnlockUnavailable: "DOZ n’a pas pu être déverrouillé. Vérifiez la connexion et réessayez.",
      dozActivationTimeout:
        "Le contrôle du spectacle a été autorisé, mais l’activation a pris trop de temps. Réessayez dans un instant. L’opérateur précédent dans le cloud a peut-être déjà été remplacé.",
    },
  },
  console: {
    header: {
      operatorLabel: "Opérateur",
      statusConnecting: "Connexion...",
      endShow: "Terminer le spectacle",
      goLive: "Go Live",
      viewersLabel: "Spectateurs :",
      intermission: {
        buttonLabel: "Entracte",
        title: "Entracte",
        extend: "+5 min",
        end: "Terminer l’entracte",
      },
    },
    cuePanel: {
      activeCue: "Cue en cours",
      notStarted: "Pas encore commencé",
      skippedMarker: "X",
      emptyCueText: "...",
    },
    paging: {
      earlierLines: "Répliques précédentes",
      laterLines: "Répliques suivantes",
      leaveShowBlocked: "La fin du spectacle est encore en cours : menez-la d’abord à son terme.",
      contentUpdateWaiting: "À appliquer pendant l’entracte ou avant Go Live.",
    },
    cueSearch: {
      noCueMatch: "Aucun sous-titre trouvé. Essayez un numéro de réplique ou un autre texte.",
    },
    previewPanel: {
      previewLabel: "Aperçu",
      mobilePreviewAria: "Aperçu du téléphone",
      projectionPreviewAria: "Aperçu de la projection",
      mobileMode: "Téléphone",
      projectionMode: "Projection",
      setupRequired: "À configurer",
      screensLabel: "Écrans",
      rotateLabel: "Pivoter",
      preLivePrompt: "Cliquez sur « Go Live » pour commencer",
      audienceHiddenPrompt: "Le public ne voit pas les sous-titres - « Go Live » pour commencer",
    },
    controlBar: {
      lineLabel: "Réplique",
      jumpPlaceholder: "#",
      jumpAction: "Aller à la cue",
      showPreviousLine: "Afficher la réplique précédente",
      lowGlareMode: "Luminosité console",
      previousTitle: "Précédente",
      nextTitle: "Suivante",
      blackout: "Noir",
      blackoutActiveNotice: "Noir en cours : le public ne voit pas les sous-titres",
      cloudBehindNotice: "Le cloud est en retard sur la projection.",
      resync: "Resynchroniser",
      mobileControlsProjectorPreviewNotice:
        "L’aperçu de la projection suit les réglages de projection. Ces options n’agissent que sur les sous-titres des téléphones.",
    },
    state: {
      cannotSaveHint:
        "Cet ordinateur ne peut pas enregistrer la représentation. Le disque est peut-être plein ou en lecture seule.",
      calibrationHint:
        "Avant de passer en Live, réglez ce qui bloque dans le spectacle ou dans une sortie de projection ouverte. Les avertissements de répétition sont facultatifs.",
      endShowRecoveryWarning:
        "Le spectacle est terminé en local, mais sa clôture n’a pas pu être confirmée. Reconnectez-vous et vérifiez le spectacle avant de recommencer.",
      endShowLocalRecoveryWarning:
        "Le spectacle n’est pas terminé : ce Mac n’a pas pu enregistrer sa fin, et le Viewer n’a donc pas été arrêté. Terminez de nouveau le spectacle avant de fermer l’app ou d’en commencer un autre. · DODAZEZEV_END_LOCAL_RECOVERY_WRITE_FAILED",
    },
    shortcuts: {
      nextCue: "GO / Suivante",
      shortcutConflict: "Cette touche est déjà attribuée à une autre action.",
      shortcutDone: "Terminé",
      shortcutLiveLocked: "Terminez le spectacle avant de modifier les raccourcis.",
      shortcutPressKey: "Appuyez sur une touche…",
      shortcutRestoreDefaults: "Restaurer les valeurs par défaut",
      shortcutSaveFailed: "Le raccourci fonctionne pour cette session, mais n’a pas pu être enregistré.",
      shortcutSettings: "Raccourcis clavier",
      shortcutSettingsHint:
        "Sélectionnez une action, puis appuyez sur une seule touche : lettre, chiffre, flèche ou touche de navigation, sans touche de modification.",
      shortcutUnsupported:
        "Utilisez une seule touche : lettre, chiffre, flèche ou touche de navigation, sans touche de modification.",
    },
    footer: {
      qlabActiveOptionsHint:
        "QLab a le contrôle. Arrêtez le contrôle par QLab ou coupez la liaison avant de modifier les options de sous-titres de DOZ.",
      qlabOpenControl: "Ouvrir le contrôle par QLab",
      qlabEnabledHint:
        "Le contrôle par QLab est activé pour cette publication. Établissez la liaison locale pour piloter DOZ depuis QLab.",
      qlabEnabled: "QLab activé",
      beta: "bêta",
      pageUpKey: "Page préc.",
      pageDownKey: "Page suiv.",
      spaceKey: "Espace",
    },
    startPerformance: {
      title: "Commencer la représentation",
      connectBody:
        "Connectez les téléphones du public avant de commencer, ou commencez sur ce Mac seulement. Dans ce cas, les téléphones ne suivront pas.",
      localBody:
        "Les téléphones du public ne sont pas joignables. Commencer sur ce Mac seulement ? Les téléphones ne suivront pas.",
      connectAndStart: "Connecter et commencer",
      startLocal: "Commencer sur ce Mac seulement",
      notReady:
        "Les téléphones du public ne sont pas encore connectés. Réessayez, ou commencez sur ce Mac seulement.",
    },
    phones: {
      closeAudiencePanel: "Fermer le panneau spectateurs",
      audienceUrlLabel: "Adresse spectateurs",
      copyAudienceUrl: "Copier l’adresse",
      audienceUrlCopied: "Copiée",
      showAudienceQr: "Afficher le QR code",
      hideAudienceQr: "Masquer le QR code",
      audienceQrLabel: "QR code spectateurs",
      audienceQrTooLong: "Cette adresse est trop longue pour un QR code.",
      openAudienceLinks: "Voir les liens spectateurs dans Orrivane Cue",
      phoneDelivery: "Adresse et QR code",
      phoneDisconnected: "Non connecté",
      phoneConnecting: "Connexion…",
      phoneConnected: "Connecté",
      phoneOffline: "Hors ligne — la projection locale continue",
      phoneReplaced: "Un autre opérateur a pris le contrôle",
      phoneAhead: "Les téléphones sont en avance",
      phoneOutdated: "Sous-titres plus récents requis",
      connectPhones: "Connecter les téléphones du public",
      reconnectPhones: "Reconnecter les téléphones du public",
      disconnectPhones: "Déconnecter les téléphones du public",
      resyncPhones: "Envoyer l’état actuel",
      resyncNeeded: "Confirmez l’état local actuel avant de resynchroniser le cloud.",
      resyncPublishing: "Envoi de l’état actuel…",
      resyncCloudAhead:
        "Les téléphones sont en avance dans le cloud. Avancez la cue locale avant de resynchroniser.",
      cloudAck: "Cue dans le cloud",
      viewerLiveAcknowledged: "Live confirmé par le Viewer",
      viewerLivePending: "En attente : le Viewer doit confirmer le Live",
      cloudDelivery: "Adresse et QR code",
    },
    audienceLink: {
      checking: "Vérification de l’adresse spectateurs…",
      unverified:
        "L’adresse spectateurs actuelle n’a pas pu être vérifiée. Connectez-vous à Internet et réessayez. Les commandes locales restent disponibles.",
      unavailable:
        "Ce spectacle n’a pas d’adresse spectateurs active. Actualisez les projets pour voir s’il existe une nouvelle publication.",
    },
    subtitleUpdates: {
      historyUnavailable:
        "Les sous-titres n’ont pas pu être mis à jour sans risque, car il manque l’historique de contrôle de ce spectacle. Les sous-titres actuels et les commandes restent disponibles. Après la représentation, terminez le spectacle et publiez-le de nouveau avant de mettre à jour les sous-titres.",
      regionLabel: "Mises à jour des sous-titres",
      title: "Mettre à jour les sous-titres",
      closeLabel: "Fermer la mise à jour des sous-titres",
      updating: "Mise à jour des sous-titres…",
      applied: "Sous-titres mis à jour.",
      waiting: "En attente du rétablissement des commandes…",
      recovering: "Rétablissement des commandes…",
      retrying: "Nouvel essai automatique. Les commandes sont suspendues.",
      paused: "Les commandes sont suspendues.",
      newer: "Des sous-titres plus récents sont disponibles. Examinez cette mise à jour.",
      retained: "La mise à jour a échoué. Les sous-titres précédents restent actifs.",
      checkFailed: "Impossible de rechercher des mises à jour.",
      confirm: "Mettre à jour DOZ et le Viewer maintenant ? Les commandes seront brièvement suspendues.",
      none: "Aucune mise à jour disponible.",
      close: "Fermer",
      review: "Voir la dernière mise à jour",
      apply: "Appliquer la mise à jour",
    },
    runtime: {
      previewUnavailableTitle: "Aperçu DOZ indisponible",
    },
    quitting: {
      quitLiveTitle: "Une sortie de projection est encore ouverte",
      quitLiveBody:
        "Si vous quittez l’app, toutes les projections locales s’arrêtent. Assurez-vous d’abord que la salle est en sécurité, puis faites le noir et quittez l’app.",
      cancelQuit: "Laisser la projection ouverte",
      blackoutAndQuit: "Faire le noir et quitter l’app",
    },
  },
  projectorSettings: {
    shared: {
      languageLocked: "Ces langues de sortie viennent du spectacle synchronisé.",
      title: "Réglages de projection",
      summary: "Configurez un préréglage de projection avant la répétition.",
      screenLabels: {
        a: "Écran A",
        b: "Écran B",
        c: "Écran C",
      },
      sections: {
        calibrationTests: "Tests de calibrage",
        position: "Position",
        basicSetup: "Réglages de base",
        advancedSettings: "Réglages avancés",
        diagnostics: "Diagnostic",
      },
      labels: {
        custom: "Personnalisée",
        screenShape: "Format de l’écran",
        width: "Largeur",
        height: "Hauteur",
        fontFamily: "Police",
        textSize: "Taille du texte",
        weight: "Graisse",
        shadow: "Ombre",
        maxLines: "Lignes max.",
        lineHeight: "Hauteur de ligne",
        safeArea: "Zone de sécurité",
        maxWidth: "Largeur max.",
        outline: "Contour",
        textColor: "Couleur du texte",
        backgroundColor: "Couleur du fond",
        blackoutColor: "Couleur du noir",
        speakerNames: "Noms des personnages",
        stageDirections: "Didascalies",
        vertical: "Vertical",
        horizontal: "Horizontal",
        fineTune: "Réglage fin",
        safeMode: "Mode sûr",
        previewCue: "Aperçu de la cue {position}",
        emptyCueMode: "Si la cue est vide",
      },
      actions: {
        savePreset: "Enregistrer le préréglage",
        downloadPreset: "Télécharger le préréglage",
        uploadPreset: "Charger un préréglage",
        showTestCard: "Afficher la mire",
        testCurrentCue: "Tester la cue en cours",
        testBlackout: "Tester le noir",
        auto: "Auto",
        longestSentence: "Phrase la plus longue",
        previousCue: "Cue précédente",
        nextCue: "Cue suivante",
        restoreShowPreset: "Restaurer le préréglage du spectacle",
        testCard: "Mire",
        moveSubtitlesUp: "Monter les sous-titres",
        moveSubtitlesLeft: "Déplacer les sous-titres à gauche",
        moveSubtitlesRight: "Déplacer les sous-titres à droite",
        moveSubtitlesDown: "Descendre les sous-titres",
      },
      position: {
        top: "Haut",
        middle: "Milieu",
        bottom: "Bas",
        left: "Gauche",
        center: "Centre",
        right: "Droite",
      },
      options: {
        off: "Non",
        soft: "Douce",
        strong: "Intense",
        thin: "Fin",
        medium: "Moyen",
        show: "Afficher",
        hide: "Masquer",
        blank: "Vide",
        standby: "En attente",
        blackout: "Noir",
      },
      recovery: {
        backWithoutSaving: "Retour sans enregistrer",
        backWithoutProjectorReady: "Retour sans projection",
        savingBackToConsole: "Enregistrement...",
        backWithoutSavingTooltip: "Retourner à la console sans enregistrer les réglages de projection.",
        backWithoutProjectorReadyTooltip: "Retourner à la console sans activer les sous-titres projetés.",
        returnWithoutSavingAvailable: "Les réglages n’ont pas été enregistrés.",
        projectorNotReadyStayInSettings:
          "Les sous-titres projetés ne sont pas prêts. Restez ici et enregistrez de nouveau.",
      },
    },
    editor: {
      screenProfiles: {
        sixteenNineProjector: {
          label: "Vidéoprojecteur 16:9",
          summary: "Position au milieu, largeur pour des sous-titres de deux lignes.",
        },
        fourThreeProjector: {
          label: "Vidéoprojecteur 4:3",
          summary: "Plus de marge sur les côtés, pour les anciens vidéoprojecteurs.",
        },
        ultrawide: {
          label: "Ultra-large",
          summary: "Lignes plus courtes pour les écrans très larges.",
        },
        ledStrip: {
          label: "Bandeau LED",
          summary: "Préréglage pour bandeau étroit, avec deux lignes de sous-titres.",
        },
        custom: {
          label: "Personnalisé",
          summary: "Calibrage manuel dans les réglages avancés.",
        },
        customWithSize: "Personnalisé {width}x{height}",
      },
      fontFamilies: {
        systemSans: "Système sans empattement",
        systemSerif: "Système avec empattement",
        systemMono: "Système à chasse fixe",
        cjkFallback: "Police CJK de secours",
      },
      fontWeights: {
        regular: "Normal",
        medium: "Moyen",
        semibold: "Demi-gras",
        bold: "Gras",
      },
      presetStatus: {
        savedInThisBrowser: {
          detail: "Prêt sur cet appareil.",
        },
        unsavedChanges: {
          detail:
            "Cliquez sur « Enregistrer le préréglage » ou sur « Enregistrer et revenir à la console » avant de partir.",
        },
        notSaved: {
          detail: "Enregistrez quand le résultat vous convient.",
        },
      },
      sections: {
        livePreview: "Aperçu Live",
        screen: "Écran",
        text: "Texte",
      },
      labels: {
        customColorAriaLabel: "{label} : couleur personnalisée",
        projectionSubtitles: "Sous-titres projetés :",
        presetName: "Nom du préréglage",
        presetStatus: "État du préréglage",
        safeModePrefix: "Mode sûr :",
        focusedPreview: "Aperçu sélectionné",
        clickToFocus: "Cliquer pour sélectionner",
        blackoutPreviewAria: "{label} : aperçu du noir",
        safeAreaSummary: "{profile} / zone de sécurité {percent} %",
        subtitleAreaSummary: "Zone des sous-titres : {vertical} / {align} / X {x} / Y {y}",
        cuePosition: "Cue {position}",
        fineTuneReadout: "X {x} / Y {y}",
        screens: "Écrans",
        screenCountSingular: "{count} écran",
        screenCountPlural: "{count} écrans",
        screenSettings: "Réglages des écrans",
        editScreen: "Écran à modifier",
        screenLanguageSummary: "{label} : {language}",
        summarySeparator: " / ",
        textSizePx: "Taille du texte en px",
      },
      actions: {
        disableProjection: "Désactiver la projection",
        backToConsole: "Enregistrer et revenir à la console",
        showSafeAreaGuide: "Afficher la zone de sécurité",
        resetOffset: "Annuler le décalage",
        unifiedSettings: "Réglages communs",
        perScreenSettings: "Réglages par écran",
        copySettingsFrom: "Copier les réglages d’un autre écran",
        applyCopyToScreen: "Copier vers {label}",
        selectSourceForScreen: "Choisir la source pour {label}",
        restoreBasicDefaults: "Restaurer les réglages de base",
        restoreAdvancedDefaults: "Restaurer les réglages avancés",
      },
      tooltips: {
        disableProjection: "Désactiver la projection et retourner à la console.",
        backToConsole: "Enregistrer les réglages de projection et retourner à la console.",
        savePreset: "Enregistrer ces réglages de projection sur cet appareil.",
        downloadPreset:
          "Télécharger un fichier de préréglage de projection, comme sauvegarde ou pour un autre ordinateur.",
        uploadPreset:
          "Charger un fichier de préréglage de projection. Vérifiez les réglages avant d’enregistrer.",
        safeMode:
          "Garde le texte projeté lisible. À désactiver pour les pages de texte long qui ont volontairement beaucoup de lignes.",
        restoreBasicDefaults:
          "Restaurer les valeurs par défaut du format, du texte et de la position pour ce que vous modifiez.",
        restoreAdvancedDefaults:
          "Restaurer les valeurs par défaut des couleurs, de la zone de sécurité, de la hauteur de ligne, du contour et du contenu pour ce que vous modifiez.",
      },
      warnings: {
        safeModeLongCue: "certaines cues sont trop longues. Divisez la cue ou désactivez le mode sûr.",
        longCueCount: "Trop longues : {count}.",
        safeModeSmallText: "un texte de moins de {size}px peut être difficile à lire.",
        nearSafeAreaEdge: "Près du bord de la zone de sécurité",
      },
      help: {
        eachScreenOpensWindow: "Chaque écran ouvre sa propre fenêtre de projection.",
        unifiedAppliesToAllScreens:
          "Les réglages communs appliquent le format et le style à tous les écrans activés.",
        onlyOneScreenEdited: "Un seul écran est modifié à la fois.",
        safeModeFixesTwoLines: "Le mode sûr impose 2 lignes.",
        longTextAllowsLines: "Le mode texte long permet de 1 à 50 lignes.",
      },
      statusMessages: {
        unsavedPreviewChanges: "Modifications de l’aperçu non enregistrées",
      },
    },
    readiness: {
      showReadiness: "Préparation du spectacle",
      readinessBlocked: "Bloqué",
      readinessWarning: "Vérifications à faire en répétition",
      readinessReady: "Prêt",
      packageValidated: "Version définitive vérifiée",
      encryptedCacheReady: "Copie locale chiffrée rouverte",
      languagesMaterialized: "Langues de sortie choisies complètes",
      outputsMapped: "Moniteur attribué à chaque sortie configurée",
      outputsHealthy: "Sorties en bon état ; aucune reprise en attente",
      viewportFitPassed: "Chaque image tient sur son moniteur",
      recoveryLedgerWritable: "Journal de reprise local accessible en écriture",
      sleepProtectionReady: "Les moniteurs restent allumés",
      testCardPassed: "Mire confirmée sur chaque sortie",
      testCuePassed: "Cue de test confirmée sur chaque sortie",
      blackoutRoundTripPassed: "Noir et retour confirmés sur chaque sortie",
    },
    scale: {
      sourceCanvas: "Format de référence",
      previewScale: "Échelle de l’aperçu",
      outputScale: "Échelle de la projection",
      outputClosed: "Sortie fermée",
      scalingHint:
        "La taille du texte se rapporte à ce format. Redimensionner la fenêtre agrandit ou réduit toute l’image sans changer le réglage de la police.",
      autoSaved: "Tous les réglages sont enregistrés automatiquement sur cet appareil",
      savingSettings: "Enregistrement des réglages…",
      saveSettingsFailed:
        "Les réglages n’ont pas pu être enregistrés. Cliquez de nouveau sur « Enregistrer le préréglage ».",
    },
  },
  outputs: {
    windows: {
      safety: "La sortie de projection démarre au noir et ne dépend pas du cloud.",
      output: "Sortie de projection",
      display: "Moniteur",
      primary: "principal",
      openOutput: "Ouvrir la fenêtre de projection",
      closeOutput: "Fermer la projection",
      outputOpen: "Ouverte — au noir",
      outputClosed: "Fermée",
      notReady: "Pas prête",
      ready: "Prête",
      reactivate: "Réactiver",
      outputCueVisible: "Ouverte — cue visible",
      outputStandbyVisible: "Ouverte — image d’attente visible",
      outputTestCardVisible: "Ouverte — mire visible",
    },
    problems: {
      recoveryBlack:
        "La sortie de projection concernée a redémarré au noir sur le même moniteur. Vérifiez-la, puis cliquez sur « Réactiver ».",
      displayRemoved:
        "Un moniteur attribué a été débranché. Il n’a pas été remplacé ; rebranchez-le et vérifiez-le vous-même.",
      displayInUse:
        "Ce moniteur est déjà utilisé par une autre sortie de projection. Choisissez un autre moniteur.",
      outputFailed:
        "Une sortie de projection s’est arrêtée par sécurité. Rouvrez-la et vérifiez-la avant de cliquer sur « Réactiver ».",
      outputOverflow: "Bloquée — les sous-titres dépassent la zone de sécurité",
    },
    availability: {
      enableScreen: "Activez cet écran dans les réglages de base.",
      closeBeforeChangingDisplay: "Fermez cette sortie de projection avant de changer son moniteur.",
      chooseDisplay: "Branchez ou choisissez un moniteur disponible.",
      alreadyOpen: "Cette sortie de projection est déjà ouverte.",
    },
  },
  projectionWindow: {
    picture: {
      testCardLabel: "MIRE",
      testCardText: "Mire de projection",
      standbyShortText: "En attente",
      standbyText: "Projection en attente",
    },
    toolbar: {
      transparent: "Transparent",
      transparentHint:
        "N’afficher que les sous-titres, par-dessus les autres images de cet écran. La fenêtre se rouvre brièvement.",
      transparentLive: "Indisponible pendant le Live",
      transparentUnsupported: "Ce bureau n’affiche pas de fenêtres transparentes.",
      white: "Blanc",
      yellow: "Jaune",
      cyan: "Cyan",
      black: "Noir",
      custom: "Personnalisée…",
      windowTitle: "Sortie de projection Orrivane Cue Vezevod",
      controlsLabel: "Commandes de la fenêtre de projection",
      moveWindow: "Déplacer la fenêtre de projection",
      moveHint:
        "Sélectionnez ce bouton et appuyez sur une flèche pour décaler un peu la fenêtre sur ce moniteur.",
      decreaseTextSize: "Réduire la taille du texte",
      increaseTextSize: "Augmenter la taille du texte",
      resetPosition: "Réinitialiser",
      resetPositionHint: "Réinitialiser la position ; garder la taille du texte",
      toggleFullscreen: "Activer/désactiver le plein écran",
      closeWindow: "Fermer la fenêtre de projection",
    },
  },
  qlab: {
    page: {
      subtitle:
        "Faites glisser les sous-titres dans QLab. Pendant le spectacle, chaque GO de QLab fait avancer les téléphones du public grâce à Orrivane Cue Vezevod.",
      workspace: "Workspace QLab",
      refresh: "Actualiser",
      checking: "Vérification de QLab…",
      workspaceHint:
        "Pour utiliser un autre workspace, ouvrez-le dans QLab, puis cliquez sur « Actualiser ».",
      notEditable: "Arrêtez d’abord QLab et passez ce workspace en mode Edit.",
      stageUnknown:
        "QLab n’a aucun Stage de ce nom. Choisissez-en un autre, ou créez-le dans QLab, puis envoyez de nouveau.",
      cuesSelected:
        "Des cues ont été sélectionnées dans QLab pendant l’envoi des sous-titres. Elles ont retrouvé leur place. Envoyez de nouveau et ne touchez pas à QLab avant la fin.",
      numberTaken:
        "D’autres cues dans QLab portent déjà les numéros de ces sous-titres. Changez ou effacez ces numéros dans QLab, puis envoyez de nouveau.",
      languagesOverlap:
        "Chaque langue a besoin de son propre Stage, ou de sa propre position sur un Stage partagé.",
      enableHint:
        "Pour que le GO de QLab fasse avancer les téléphones, activez le contrôle par QLab pour ce spectacle sur le web, dans Deployment Tessery.",
      liveLocked:
        "Les modifications des sous-titres dans QLab sont suspendues tant que le spectacle est en Live.",
      license:
        "QLab a besoin d’une licence pour exécuter la Script cue qui fait avancer les téléphones au GO. Sans licence, les sous-titres se placent quand même, mais les téléphones ne suivent pas.",
      inQlab: "{n} dans QLab",
      outdated: "{n} à mettre à jour",
      duplicate: "{n} en plusieurs exemplaires",
      missing: "{n} à placer",
      updateAll: "Mettre à jour tous les sous-titres dans QLab",
      upToDate: "Les sous-titres dans QLab sont à jour",
      cannotCheck:
        "Impossible de vérifier quels sous-titres sont dans QLab. Cliquez sur « Actualiser » pour réessayer.",
      format: "Placés dans QLab avec :",
      change: "Modifier",
      routing: "Avec plusieurs langues",
      sameStage: "L’une sous l’autre sur un même Stage",
      separateStages: "Sur des Stages séparés",
      qlabStageLabel: "Stage",
      stageName: "Nom du Stage dans QLab",
      stageNameFor: "Stage pour {language}",
      stageOther: "+ Autre nom de Stage…",
      stageNameHelp: "Doit être exactement le nom du Stage dans QLab.",
      stageUnsavedHint:
        "Enregistrez le workspace dans QLab pour choisir parmi ses Stages, ou saisissez le nom.",
      stageMissing:
        "Ce Stage n’est pas encore dans le workspace enregistré. Créez-le dans QLab et enregistrez avant de faire glisser.",
      unpatched: "Ne pas attribuer de Stage et le choisir plus tard dans QLab",
      stageHelpUnpatched: "Les Text cues sont placées sans Stage ; choisissez-le dans QLab.",
      layer: "Calque",
      layerHelp:
        "Si le Stage affiche aussi de la vidéo ou des images, placez les sous-titres sur un calque supérieur, sinon ils seront cachés.",
      shown: "Affichés",
      hidden: "Masqués",
      search: "Rechercher dans les sous-titres",
      selected: "Sélection : {n}",
      sendSelected: "Envoyer à QLab…",
      selectAll: "Tout sélectionner",
      previousPage: "200 précédents",
      nextPage: "200 suivants",
      statusCurrent: "Dans QLab",
      statusOutdated: "À mettre à jour",
      statusMissing: "À placer",
      statusDuplicate: "Placé deux fois",
      accessibilityCaption: "Sous-titre pour malentendants",
      reasonTranslationMissing: "Traduction manquante",
      reasonEmptyText: "Aucun texte de sous-titre",
      selectFirst:
        "Cliquez pour sélectionner des sous-titres (un ou plusieurs), puis faites-les glisser ensemble dans QLab",
      updateSelected: "Mettre à jour la sélection ({n}) dans QLab",
      dragUnsupported:
        "Le glisser-déposer n’est pas disponible. Envoyez plutôt les sous-titres sélectionnés à QLab.",
      dragHint: "Maintenez le clic sur un sous-titre sélectionné et faites-le glisser dans QLab",
      dragNew: "Nouveaux : {n}",
      dragAlsoUpdate: "Déjà dans QLab, mis à jour après le dépôt : {n}",
      preparing: "Préparation du glisser-déposer…",
      stageSaveToDrag:
        "QLab a des modifications non enregistrées. Enregistrez le workspace dans QLab (⌘S), puis cliquez sur « Actualiser » pour faire glisser avec ce Stage.",
      dropNotVerified: "Le dépôt n’a pas pu être vérifié. Regardez dans QLab avant de réessayer.",
      transferWorking: "Préparation des sous-titres et des liaisons GO…",
      transferFinishing: "Fin de l’importation dans QLab…",
      transferCancelling: "Arrêt après l’étape en cours…",
      verifying: "Vérification dans QLab des sous-titres reçus ({n})…",
      transferHint:
        "Laissez les deux apps ouvertes jusqu’à la fin, même si les sous-titres apparaissent déjà dans QLab.",
      placedResult: "Nouveaux sous-titres placés : {a}. Mis à jour sur place : {u}.",
      updatedResult: "Sous-titres mis à jour sur place : {u}.",
      sendNeedsAnchor:
        "Dans QLab, sélectionnez la cue après laquelle placer les nouveaux sous-titres (ou prenez une cue list vide), puis envoyez de nouveau.",
      forceApply: "Appliquer tous les réglages de l’app…",
      forceWarning:
        "Remplacer le texte, les langues, l’affichage, le Stage, le calque et la lecture de tous les sous-titres importés de « {show} » dans « {workspace} » par les réglages de l’app ? Les noms des cues, les notes de l’opérateur et les autres cues sont conservés.",
      noQlab: "Ouvrez le fichier de votre spectacle dans QLab, puis cliquez sur « Actualiser ».",
      automationDenied:
        "Autorisez Orrivane Cue Vezevod à contrôler QLab dans Réglages Système → Confidentialité et sécurité → Automatisation, puis cliquez sur « Actualiser ».",
      cancelled: "Annulé. Regardez dans QLab si des sous-titres ont déjà été envoyés.",
      syncRequired: "Synchronisez de nouveau ce spectacle pour enregistrer ses cues QLab sur ce Mac.",
      cueConflict:
        "Certaines cues de sous-titres sont en double dans QLab, ou leur structure ou leur minutage a changé. Vérifiez-les dans QLab, ou choisissez d’autres sous-titres à mettre à jour.",
      failed: "L’opération n’a pas abouti. Cliquez sur « Actualiser » et réessayez.",
      languages: "Langues",
      language2: "Deuxième langue",
      language3: "Troisième langue",
      none: "—",
      working: "En cours…",
      followOn: "L’app suit le GO de QLab",
      followWaiting: "L’app suivra dès que QLab et Orrivane Cue Vezevod seront prêts.",
      manualOn: "Manuel : le GO de QLab ne fait pas avancer les téléphones.",
      followIntro:
        "Après Go Live, Orrivane Cue Vezevod suit automatiquement le GO de QLab dès que tout ceci est prêt :",
      checkCues: "Les sous-titres dans QLab sont à jour",
      checkLive: "Le spectacle est en Live",
      checkBlackoutOff: "Aucun noir en cours",
      checkReceiver:
        "Orrivane Cue Vezevod peut écouter QLab (une autre app utilise peut-être la liaison QLab)",
      checkPhonesSynced: "Les téléphones sont synchronisés",
      switchManual: "Passer en manuel",
      resumeFollow: "Suivre de nouveau QLab",
      lastGo: "Dernier GO : {cue}",
      consoleLocked:
        "QLab conduit le spectacle. Pour envoyer les cues d’ici, ouvrez « QLab activé » en bas et cliquez sur « Passer en manuel ».",
      title: "QLab",
    },
    displaySettings: {
      title: "Réglages d’affichage QLab",
      apply: "Appliquer",
      preview: "Aperçu de la mise en page",
      resetPosition: "Réinitialiser la position",
      alignment: "Alignement du texte",
      help: "Les positions sont des pourcentages à partir du coin supérieur gauche. Pour les sous-titres existants, utilisez « {forceApply} ».",
      clipping: "Un texte près du bord peut être coupé. Changez sa position ou sa taille.",
    },
    linkFolder: {
      required:
        "Choisissez Public ou un autre dossier partagé pour la connexion QLab locale, puis actualisez. Aucun sous-titre ni identifiant cloud n’y est stocké.",
    },
  },
  updates: {
    panel: {
      softwareUpdates: "Mises à jour",
      checkUpdates: "Rechercher des mises à jour",
      checkingUpdates: "Recherche de mises à jour signées…",
      updateCurrent: "Version actuelle",
      updateAvailable: "Mise à jour signée disponible",
      updateUnavailable: "Les mises à jour ne sont pas activées dans cette version.",
      updateUpToDate: "L’app est à jour.",
      downloadUpdate: "Télécharger la mise à jour vérifiée",
      downloadRollback: "Télécharger la version signée précédente",
      downloadingUpdate: "Téléchargement et vérification…",
      updateReady: "Mise à jour vérifiée, prête à être installée manuellement",
      revealUpdate: "Afficher la mise à jour vérifiée",
      updateBlockedLive: "Les mises à jour sont bloquées tant qu’une sortie de projection est ouverte.",
      updateFailed: "La mise à jour signée n’a pas pu être vérifiée. L’app actuelle est inchangée.",
    },
    prompts: {
      updateRestartRequired:
        "La fin de la mise à jour n’a pas pu être confirmée. Quittez puis rouvrez l’app avant de commencer un spectacle. Vos réglages et vos spectacles hors ligne sont conservés.",
      updatePromptTitle: "Mise à jour de l’app disponible",
      updatePromptBody:
        "La version {version} est prête. Mettre à jour et redémarrer maintenant ? Vos réglages et vos spectacles hors ligne seront conservés.",
      updateAndRestart: "Mettre à jour et redémarrer",
      installingUpdate: "Mise à jour de l’app… Elle redémarrera dès qu’elle sera prête.",
      updateFailed:
        "La mise à jour de l’app n’a pas abouti. Vos réglages et vos spectacles hors ligne sont conservés. Vous pouvez réessayer.",
      rollbackPromptTitle: "Revenir à une version précédente de l’app ?",
      rollbackPromptBody:
        "Installer la version signée {version} et redémarrer ? Vos réglages actuels et vos spectacles hors ligne seront conservés. L’app vérifiera d’abord que cette version peut les lire.",
      rollbackAndRestart: "Revenir à la version précédente et redémarrer",
      installingRollback: "Retour à la version précédente de l’app… Elle redémarrera dès qu’elle sera prête.",
    },
  },
  system: {
    messages: {
      authCallbackInvalid: "L’autorisation n’a pas abouti. Retournez dans l’app et réessayez.",
      authCallbackCancelled:
        "L’autorisation a été annulée. Vous pouvez fermer cette fenêtre et retourner dans Orrivane Cue Vezevod.",
      authCallbackReceived:
        "L’autorisation a été reçue. Vous pouvez fermer cette fenêtre et retourner dans Orrivane Cue Vezevod.",
      startupFailed: "L’app n’a pas pu démarrer. Contactez l’assistance en indiquant le code {code}.",
      startupDiskFull: "Le disque est plein. Libérez de l’espace, puis rouvrez l’app.",
      startupNotWritable:
        "L’app ne peut rien enregistrer dans son dossier. Le disque est en lecture seule, ou vous n’avez pas l’autorisation.",
      stillStarting: "L’app est en cours de démarrage. Cela peut prendre quelques minutes.",
      notResponding:
        "L’app est déjà ouverte, mais ne répond pas. La redémarrer ? Pendant une représentation, le public voit un écran noir jusqu’à ce que vous repreniez.",
      notRespondingRestart: "Redémarrer",
      notRespondingWait: "Attendre",
      presetFileType: "Préréglage de projection Orrivane Cue",
      moveToApplicationsTitle: "Déplacer Orrivane Cue Vezevod dans Applications ?",
      moveToApplicationsDetail:
        "Lancez l’app depuis le dossier Applications pour qu’elle puisse installer les mises à jour. Vos spectacles synchronisés et vos réglages restent sur ce Mac.",
      moveToApplicationsConfirm: "Déplacer dans Applications",
      moveToApplicationsLater: "Pas maintenant",
      moveToApplicationsExists:
        "Une copie d’Orrivane Cue Vezevod se trouve déjà dans Applications. Quittez cette copie et ouvrez celle du dossier Applications. Pour la remplacer, supprimez d’abord l’ancienne copie dans le Finder.",
      moveToApplicationsManual:
        "Orrivane Cue Vezevod n’a pas pu être déplacé automatiquement. Quittez l’app, faites-la glisser dans le dossier Applications avec le Finder, puis ouvrez-la de là.",
    },
    menu: {
      mainWindowLabel: "Ouvrir la fenêtre principale",
      standard: {
        file: "Fichier",
        edit: "Édition",
        view: "Présentation",
        window: "Fenêtre",
        help: "Aide",
        closeWindow: "Fermer la fenêtre",
        quit: "Quitter",
        undo: "Annuler",
        redo: "Rétablir",
        cut: "Couper",
        copy: "Copier",
        paste: "Coller",
        selectAll: "Tout sélectionner",
        toggleFullScreen: "Activer/désactiver le plein écran",
        minimize: "Réduire",
        zoom: "Agrandir/réduire",
        bringAllToFront: "Tout ramener au premier plan",
      },
    },
    migration: {
      menu: "Importer les données de l’App Store…",
      offer: "Utiliser vos réglages et vos spectacles hors ligne de l’App Store ?",
      detail:
        "La copie de l’App Store reste inchangée. Les données existantes de l’app du site web sont sauvegardées. Fermez d’abord l’app de l’App Store.",
      grant: "Autoriser l’accès à vos données de l’App Store",
      failed:
        "Les données n’ont pas pu être copiées. Vos originaux sont conservés. Réessayez depuis le menu Fichier.",
      blocked: "Terminez le spectacle et fermez la projection avant d’importer des données.",
      restart: "Redémarrer pour importer les données de l’App Store avant l’ouverture de la console ?",
      restartButton: "Redémarrer",
    },
  },
};
