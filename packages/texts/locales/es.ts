/*
 * Supplies the Spanish wording for the app's interface as one constant of nested plain strings,
 * grouped by screen and then by panel or situation. It holds no logic and no mutable state: a
 * reader walks a key path such as console.header.goLive and gets the text found there. Both
 * imports are type-only, so they vanish at compile time and loading this module does not load the
 * English one. The English module's Texts type is passed to Translation, and that annotation is
 * what ties the key structure here to the shared one. Substituting values for the brace markers
 * inside some strings happens outside this module.
 */
import type { Translation } from "../text-table";
import type { Texts } from "./en";

/**
 * Keep markers like {show} or {n} spelled exactly as they are, since they are matched as text:
 * with n = 3, "Selección: {n}" should read "Selección: 3". That wording suits one or many, while
 * screenCountSingular and screenCountPlural are separate because the noun changes. Some messages
 * quote button labels literally, so edit them together: renaming qlab.page.switchManual leaves
 * "Pasar a manual" stale in consoleLocked, and cloudShows.refreshCloud is quoted in
 * cloudRefreshFailed. Leaf names repeat across groups with different text, as updateFailed does
 * under updates.panel and updates.prompts, so search by full path.
 */
export const es: Translation<Texts> = {
  common: {
    title: "Orrivane Cue Vezevod",
    live: "Live",
    version: "Versión",
    cancel: "Cancelar",
    tryAgain: "Reintentar",
    retry: "Reintentar",
    later: "Más tarde",
    language: "Idioma",
    cuesLabel: "cues",
    stageDirection: "Acotación",
    skipStageDirections: "Omitir acotaciones",
    hideCharacterNames: "Ocultar nombres",
    untitledShow: "Espectáculo preparado",
    noPackage: "Ningún espectáculo sincronizado en este Mac",
    noPackageHint:
      "Inicie sesión en Orrivane Cue, sincronice la versión definitiva de un espectáculo y luego ensaye o pase a Live.",
    actionFailed: "No se pudo completar la acción en la salida de proyección.",
  },
  navigation: {
    entry: {
      continueShow: "Continuar el espectáculo",
      liveSwitchHint: "«{show}» está en Live. Finalice este espectáculo antes de abrir otro.",
      outputSwitchHint:
        "«{show}» tiene una ventana de proyección abierta. Cierre sus salidas de proyección antes de abrir otro espectáculo.",
      openLiveConsole: "Abrir la consola Live",
      prepareQlab: "Preparar cues para QLab",
      goToPrepareQlab: "Ir a «Preparar cues para QLab»",
      backToShows: "Volver a los espectáculos",
    },
    surfaces: {
      console: "Consola",
      returnToConsole: "Volver a la consola",
    },
  },
  showList: {
    page: {
      shows: "Espectáculos",
      localPackageReady: "Espectáculo listo en este Mac",
    },
    account: {
      cloudStatus: "Orrivane Cue",
      accountLabel: "(cuenta)",
      signedOut: "Sesión no iniciada",
      signingIn: "Esperando al navegador",
      connected: "Conectado",
      offline: "Sin conexión — el espectáculo sincronizado sigue disponible",
      expired: "Sesión caducada",
      signIn: "Iniciar sesión en Orrivane Cue",
      signOut: "Cerrar sesión",
      memoryOnly: "El llavero no está disponible. Esta sesión en la nube terminará al cerrar la app.",
      cloudIntegrationUnavailable:
        "El inicio de sesión en la nube y la sincronización están desactivados a propósito en esta versión local.",
    },
    signInFailures: {
      auth_timed_out: "El inicio de sesión en el navegador tardó demasiado. Inicie sesión de nuevo.",
      auth_listener_failed:
        "Este Mac no pudo recibir el inicio de sesión del navegador. Inténtelo de nuevo o reinicie la app.",
      auth_grant_rejected:
        "El inicio de sesión de un solo uso fue rechazado o caducó. Inicie sesión de nuevo.",
      auth_service_unavailable:
        "El servicio de inicio de sesión no está disponible por el momento. Inténtelo más tarde.",
      auth_response_invalid:
        "La app no pudo usar la respuesta del inicio de sesión. Comunique a soporte el código de abajo.",
      auth_storage_failed:
        "Este Mac no pudo guardar el inicio de sesión de forma segura. Compruebe el acceso al llavero e inténtelo de nuevo.",
      other:
        "No se pudo completar el inicio de sesión. Inténtelo de nuevo; si el problema continúa, comunique a soporte el código de abajo.",
    },
    windowsStorage: {
      memoryOnly:
        "El almacenamiento seguro no está disponible. Esta sesión en la nube terminará al cerrar la app.",
      saveFailed:
        "Este PC no pudo guardar el inicio de sesión de forma segura. Inténtelo de nuevo o reinicie la app; si el problema continúa, comunique a soporte el código de abajo.",
      readFailed:
        "Este PC no pudo leer el inicio de sesión guardado de forma segura. Inténtelo de nuevo o reinicie la app. Su espectáculo guardado no ha cambiado.",
    },
    picker: {
      title: "Elegir un espectáculo",
      hint: "Abra los subtítulos y prepare la proyección antes de la función.",
      needsSync: "Sincronice los subtítulos antes del primer uso",
      undeployed: "Proyectos aún sin publicar",
      refreshPrompt:
        "¿No encuentra un espectáculo? Quizá deba crear antes un proyecto y preparar sus subtítulos en Orrivane Cue.",
      moreActions: "Más acciones",
    },
    cloudShows: {
      refreshCloud: "Actualizar proyectos",
      refreshingCloud: "Actualizando proyectos…",
      noCloudShows: "No hay proyectos disponibles.",
      downloadCloud: "Sincronizar en este Mac",
      downloadingCloud: "Sincronizando y verificando…",
      expiresAt: "Caduca el",
      cloudSyncFailed:
        "No se puede acceder a la nube. Su espectáculo sincronizado sigue disponible en este Mac.",
      cloudRefreshFailed:
        "No se pudieron cargar los proyectos. Compruebe la conexión y haga clic otra vez en «Actualizar proyectos».",
      deploymentRequired: "Subtítulos sin publicar",
      deploymentRequiredHint: "Publique los subtítulos en Orrivane Cue antes de sincronizar este proyecto.",
      openDeployment: "Abrir la publicación en Orrivane Cue",
      readyOnMac: "Listo en este Mac",
      editInLanternquill: "Editar en Orrivane Cue",
      updateAvailableRevision: "Nueva versión definitiva",
      activateUpdate: "Revisar la actualización",
      updateDialogTitle: "¿Activar la nueva versión definitiva?",
      updateDialogBody:
        "La versión definitiva se sincronizará, verificará y activará. Si algo falla, su espectáculo sincronizado actual seguirá disponible.",
      cancelUpdate: "Conservar la actual",
      confirmUpdate: "Sincronizar y activar",
      pendingDownloadReady:
        "Nueva versión descargada. Solo se abrirá cuando usted lo decida, con el espectáculo fuera de Live y las salidas de proyección cerradas.",
      openPendingDownload: "Abrir la nueva versión",
      pendingDownloadBlocked:
        "Finalice el espectáculo y cierre las salidas de proyección antes de abrir la nueva versión.",
    },
    localCopy: {
      localCacheRecovery:
        "No se pudo abrir el espectáculo local. Inténtelo de nuevo o sincronícelo otra vez cuando tenga conexión. Su copia guardada no se ha eliminado.",
      localCacheInvalid:
        "El espectáculo guardado no pasó la verificación y no se puede usar. Vuelva a conectarse y sincronícelo de nuevo. La copia guardada no se ha eliminado.",
      localCacheWrongDate:
        "Los espectáculos guardados no se abren porque la fecha de este equipo ha retrocedido. Si la fecha de hoy es correcta, conéctese e inicie sesión: volverán a abrirse.",
      localCacheUpdateRequired:
        "Actualice Orrivane Cue Vezevod para abrir este espectáculo. Sus datos guardados se conservan.",
    },
    expiredCopy: {
      signin:
        "La copia de este Mac ha caducado. Inicie sesión para ver si hay una versión más reciente del espectáculo.",
      refresh:
        "La copia de este Mac ha caducado. Actualice los proyectos para ver si se puede sincronizar de nuevo.",
      deployment:
        "La copia de este Mac ha caducado. Abra la página de publicación de este proyecto en Orrivane Cue para renovar su disponibilidad; después vuelva aquí, actualice los proyectos y sincronice.",
      dashboard:
        "La copia de este Mac ha caducado y en la lista actual de esta cuenta no hay ninguna disponible. Compruebe en Orrivane Cue el proyecto y su publicación; después vuelva aquí, actualice los proyectos y sincronice.",
    },
    cloudFailures: {
      access:
        "Esta cuenta no tiene acceso a los proyectos en Orrivane Cue Vezevod. Pida al propietario del proyecto que compruebe sus permisos.",
      service:
        "El servicio de proyectos no está disponible. Inténtelo más tarde; si el problema continúa, envíe el código de abajo a soporte.",
      contract:
        "La app no puede leer los datos de proyectos del servidor. Envíe el código de abajo a soporte para que comprueben si la app y el servidor son compatibles.",
      network:
        "La app no pudo conectarse con el servicio de proyectos. Compruebe la conexión e inténtelo de nuevo.",
      verification:
        "El espectáculo descargado fue rechazado. No lo use; sincronícelo de nuevo o comunique a soporte el código de abajo.",
      wrongDate: "Compruebe la fecha y la hora de este equipo e inténtelo de nuevo.",
    },
    offlineAdmission: {
      preparationFailed:
        "No se pudo preparar el acceso sin conexión a este espectáculo. Compruebe la conexión a Internet, vuelva a conectarse si es necesario y sincronice de nuevo; si el problema continúa, comunique a soporte el código de abajo.",
      passwordNotSetUp:
        "Esta publicación no se puede usar sin conexión porque no tiene contraseña de DOZ. Defina la contraseña de DOZ en Orrivane Cue y publique de nuevo.",
      syncNeeded: "Sincronice para poder desbloquear sin conexión",
    },
    failures: {
      initialSnapshot:
        "La app no pudo cargar su estado actual. Inténtelo de nuevo; si el problema continúa, reinicie la app y comunique a soporte el código de abajo.",
      signInRestore:
        "Este Mac no pudo leer del llavero el inicio de sesión guardado. Inténtelo de nuevo; si el problema continúa, compruebe el acceso al llavero o reinicie la app. Su espectáculo guardado no ha cambiado.",
      signInRollback:
        "Al cancelar el inicio de sesión no se pudo restaurar la cuenta guardada anterior. Inicie sesión de nuevo antes de sincronizar; el espectáculo local verificado no ha cambiado.",
      cacheWrite:
        "Este Mac no pudo preparar el espectáculo descargado. Compruebe qué espectáculo aparece como listo y sincronice de nuevo.",
      externalOpen: "No se pudo abrir el navegador. Abra Orrivane Cue en su navegador e inténtelo de nuevo.",
      packageAdmission:
        "La copia local del espectáculo ha caducado. Actualice los proyectos y sincronice de nuevo el espectáculo antes de entrar en DOZ.",
    },
    password: {
      dozUnlockTitle: "Introducir la contraseña de DOZ",
      dozUnlockBody:
        "Al desbloquear DOZ, usted toma el control de este espectáculo y puede reemplazar a su operador actual en la nube.",
      dozPasswordLabel: "Contraseña de DOZ",
      dozUnlockButton: "Desbloquear DOZ",
      dozPasswordRequired: "Introduzca la contraseña de DOZ para continuar.",
      dozPasswordRejected: "La contraseña de DOZ no fue aceptada. Inténtelo de nuevo.",
      dozUnlockUnavailable: "No se pudo desbloquear DOZ. Compruebe la conexión e inténtelo de nuevo.",
      dozActivationTimeout:
        "Se autorizó el control del espectáculo, pero la activación tardó demasiado. Inténtelo de nuevo en un momento. Es posible que el operador anterior en la nube ya haya sido reemplazado.",
    },
  },
  console: {
    header: {
      operatorLabel: "Operador",
      statusConnecting: "Conectando...",
      endShow: "Finalizar espectáculo",
      goLive: "Go Live",
      viewersLabel: "Espectadores:",
      intermission: {
        buttonLabel: "Intermedio",
        title: "Intermedio",
        extend: "+5 min",
        end: "Finalizar intermedio",
      },
    },
    cuePanel: {
      activeCue: "Cue actual",
      notStarted: "Sin empezar",
      skippedMarker: "X",
      emptyCueText: "...",
    },
    paging: {
      earlierLines: "Líneas anteriores",
      laterLines: "Líneas siguientes",
      leaveShowBlocked: "El espectáculo aún no ha finalizado del todo: complete primero el cierre pendiente.",
      contentUpdateWaiting: "Aplíquelo en el intermedio o antes de Go Live.",
    },
    cueSearch: {
      noCueMatch: "No se encontró ningún subtítulo. Pruebe con un número de línea o con otro texto.",
    },
    previewPanel: {
      previewLabel: "Vista previa",
      mobilePreviewAria: "Vista previa del teléfono",
      projectionPreviewAria: "Vista previa de la proyección",
      mobileMode: "Teléfono",
      projectionMode: "Proyección",
      setupRequired: "Falta configurar",
      screensLabel: "Pantallas",
      rotateLabel: "Girar",
      preLivePrompt: "Haga clic en «Go Live» para empezar",
      audienceHiddenPrompt: "El público no ve los subtítulos - Haga clic en «Go Live» para empezar",
    },
    controlBar: {
      lineLabel: "Línea",
      jumpPlaceholder: "#",
      jumpAction: "Ir al cue",
      showPreviousLine: "Mostrar línea anterior",
      lowGlareMode: "Brillo de consola",
      previousTitle: "Anterior",
      nextTitle: "Siguiente",
      blackout: "Oscuro",
      blackoutActiveNotice: "Oscuro activo: el público no ve los subtítulos",
      cloudBehindNotice: "La nube va por detrás de la proyección.",
      resync: "Resincronizar",
      mobileControlsProjectorPreviewNotice:
        "La vista previa de la proyección sigue los ajustes de proyección. Estas opciones solo afectan a los subtítulos de los teléfonos.",
    },
    state: {
      cannotSaveHint:
        "Este equipo no puede guardar la función. Es posible que el disco esté lleno o sea de solo lectura.",
      calibrationHint:
        "Antes de pasar a Live, resuelva lo que bloquea el espectáculo o una salida de proyección abierta. Los avisos de ensayo son opcionales.",
      endShowRecoveryWarning:
        "El espectáculo local ha finalizado, pero no se pudo confirmar el cierre. Vuelva a conectarse y compruebe el espectáculo antes de empezar de nuevo.",
      endShowLocalRecoveryWarning:
        "El espectáculo no ha finalizado: este Mac no pudo guardar el final, así que el Viewer sigue en marcha. Finalice de nuevo el espectáculo antes de cerrar la app o de empezar otro. · DODAZEZEV_END_LOCAL_RECOVERY_WRITE_FAILED",
    },
    shortcuts: {
      nextCue: "GO / Siguiente",
      shortcutConflict: "Esa tecla ya está asignada a otra acción.",
      shortcutDone: "Listo",
      shortcutLiveLocked: "Finalice el espectáculo antes de cambiar los atajos.",
      shortcutPressKey: "Pulse una tecla…",
      shortcutRestoreDefaults: "Restaurar valores predeterminados",
      shortcutSaveFailed: "El atajo funciona en esta sesión, pero no se pudo guardar.",
      shortcutSettings: "Atajos de teclado",
      shortcutSettingsHint:
        "Seleccione una acción y pulse una sola tecla: letra, número, flecha o tecla de navegación, sin teclas modificadoras.",
      shortcutUnsupported:
        "Use una sola tecla: letra, número, flecha o tecla de navegación, sin teclas modificadoras.",
    },
    footer: {
      qlabActiveOptionsHint:
        "QLab tiene el control. Detenga el control desde QLab o desconecte el enlace local antes de cambiar las opciones de subtítulos de DOZ.",
      qlabOpenControl: "Abrir el control desde QLab",
      qlabEnabledHint:
        "El control desde QLab está activado para esta publicación. Conecte el enlace local para manejar DOZ desde QLab.",
      qlabEnabled: "QLab activado",
      beta: "beta",
      pageUpKey: "Re Pág",
      pageDownKey: "Av Pág",
      spaceKey: "Espacio",
    },
    startPerformance: {
      title: "Empezar la función",
      connectBody:
        "Conecte los teléfonos del público antes de empezar, o empiece solo en este Mac. En ese caso, los teléfonos no seguirán los subtítulos.",
      localBody:
        "No hay conexión con los teléfonos del público. ¿Empezar solo en este Mac? Los teléfonos no seguirán los subtítulos.",
      connectAndStart: "Conectar y empezar",
      startLocal: "Empezar solo en este Mac",
      notReady:
        "Los teléfonos del público aún no están conectados. Inténtelo de nuevo o empiece solo en este Mac.",
    },
    phones: {
      closeAudiencePanel: "Cerrar el panel del público",
      audienceUrlLabel: "Dirección para el público",
      copyAudienceUrl: "Copiar dirección",
      audienceUrlCopied: "Copiada",
      showAudienceQr: "Mostrar código QR",
      hideAudienceQr: "Ocultar código QR",
      audienceQrLabel: "Código QR para el público",
      audienceQrTooLong: "Esta dirección es demasiado larga para un código QR.",
      openAudienceLinks: "Ver los enlaces para el público en Orrivane Cue",
      phoneDelivery: "Dirección y código QR",
      phoneDisconnected: "Sin conectar",
      phoneConnecting: "Conectando…",
      phoneConnected: "Conectado",
      phoneOffline: "Sin conexión — la proyección local continúa",
      phoneReplaced: "Otro operador tomó el control",
      phoneAhead: "Los teléfonos van por delante",
      phoneOutdated: "Se necesitan subtítulos más recientes",
      connectPhones: "Conectar los teléfonos del público",
      reconnectPhones: "Reconectar los teléfonos del público",
      disconnectPhones: "Desconectar los teléfonos del público",
      resyncPhones: "Enviar el estado actual",
      resyncNeeded: "Confirme el estado local actual antes de resincronizar la nube.",
      resyncPublishing: "Enviando el estado actual…",
      resyncCloudAhead:
        "Los teléfonos van por delante en la nube. Avance el cue local antes de resincronizar.",
      cloudAck: "Cue en la nube",
      viewerLiveAcknowledged: "El Viewer confirmó Live",
      viewerLivePending: "Esperando a que el Viewer confirme Live",
      cloudDelivery: "Dirección y código QR",
    },
    audienceLink: {
      checking: "Comprobando la dirección para el público…",
      unverified:
        "No se pudo verificar la dirección actual para el público. Conéctese a Internet e inténtelo de nuevo. Los controles locales siguen disponibles.",
      unavailable:
        "Este espectáculo no tiene una dirección activa para el público. Actualice los proyectos para ver si hay una nueva publicación.",
    },
    subtitleUpdates: {
      historyUnavailable:
        "No se pudieron actualizar los subtítulos de forma segura porque falta el historial de control de este espectáculo. Los subtítulos actuales y los controles siguen disponibles. Después de la función, finalice el espectáculo y publíquelo de nuevo antes de actualizar los subtítulos.",
      regionLabel: "Actualizaciones de subtítulos",
      title: "Actualizar subtítulos",
      closeLabel: "Cerrar la actualización de subtítulos",
      updating: "Actualizando subtítulos…",
      applied: "Subtítulos actualizados.",
      waiting: "Esperando para restablecer los controles…",
      recovering: "Restableciendo los controles…",
      retrying: "Reintentando automáticamente. Los controles están en pausa.",
      paused: "Los controles están en pausa.",
      newer: "Hay subtítulos más recientes. Revise esta actualización.",
      retained: "La actualización falló. Los subtítulos anteriores siguen activos.",
      checkFailed: "No se pudo comprobar si hay actualizaciones.",
      confirm: "¿Actualizar DOZ y el Viewer ahora? Los controles se pausarán un momento.",
      none: "No hay actualizaciones disponibles.",
      close: "Cerrar",
      review: "Revisar la última actualización",
      apply: "Aplicar la actualización",
    },
    runtime: {
      previewUnavailableTitle: "Vista previa de DOZ no disponible",
    },
    quitting: {
      quitLiveTitle: "Todavía hay una salida de proyección abierta",
      quitLiveBody:
        "Al cerrar la app se detienen todas las proyecciones locales. Confirme antes que la sala está segura; después, haga oscuro y cierre la app.",
      cancelQuit: "Mantener abierta la proyección",
      blackoutAndQuit: "Hacer oscuro y cerrar la app",
    },
  },
  projectorSettings: {
    shared: {
      languageLocked: "Estos idiomas de salida vienen del espectáculo sincronizado.",
      title: "Ajustes de proyección",
      summary: "Configure un preajuste de proyección antes del ensayo.",
      screenLabels: {
        a: "Pantalla A",
        b: "Pantalla B",
        c: "Pantalla C",
      },
      sections: {
        calibrationTests: "Pruebas de calibración",
        position: "Posición",
        basicSetup: "Ajustes básicos",
        advancedSettings: "Ajustes avanzados",
        diagnostics: "Diagnóstico",
      },
      labels: {
        custom: "Personalizado",
        screenShape: "Formato de pantalla",
        width: "Anchura",
        height: "Altura",
        fontFamily: "Fuente",
        textSize: "Tamaño del texto",
        weight: "Grosor",
        shadow: "Sombra",
        maxLines: "Líneas máx.",
        lineHeight: "Altura de línea",
        safeArea: "Área segura",
        maxWidth: "Anchura máx.",
        outline: "Contorno",
        textColor: "Color del texto",
        backgroundColor: "Color de fondo",
        blackoutColor: "Color del oscuro",
        speakerNames: "Nombres de personajes",
        stageDirections: "Acotaciones",
        vertical: "Vertical",
        horizontal: "Horizontal",
        fineTune: "Ajuste fino",
        safeMode: "Modo seguro",
        previewCue: "Vista previa del cue {position}",
        emptyCueMode: "Si el cue está vacío",
      },
      actions: {
        savePreset: "Guardar preajuste",
        downloadPreset: "Descargar preajuste",
        uploadPreset: "Cargar preajuste",
        showTestCard: "Mostrar carta de ajuste",
        testCurrentCue: "Probar cue actual",
        testBlackout: "Probar oscuro",
        auto: "Auto",
        longestSentence: "Frase más larga",
        previousCue: "Cue anterior",
        nextCue: "Cue siguiente",
        restoreShowPreset: "Restaurar preajuste del espectáculo",
        testCard: "Carta de ajuste",
        moveSubtitlesUp: "Subir los subtítulos",
        moveSubtitlesLeft: "Mover los subtítulos a la izquierda",
        moveSubtitlesRight: "Mover los subtítulos a la derecha",
        moveSubtitlesDown: "Bajar los subtítulos",
      },
      position: {
        top: "Arriba",
        middle: "Centro",
        bottom: "Abajo",
        left: "Izquierda",
        center: "Centro",
        right: "Derecha",
      },
      options: {
        off: "No",
        soft: "Suave",
        strong: "Fuerte",
        thin: "Fino",
        medium: "Medio",
        show: "Mostrar",
        hide: "Ocultar",
        blank: "Vacío",
        standby: "En espera",
        blackout: "Oscuro",
      },
      recovery: {
        backWithoutSaving: "Volver sin guardar",
        backWithoutProjectorReady: "Volver sin proyección",
        savingBackToConsole: "Guardando...",
        backWithoutSavingTooltip: "Volver a la consola sin guardar los ajustes de proyección.",
        backWithoutProjectorReadyTooltip: "Volver a la consola sin activar los subtítulos proyectados.",
        returnWithoutSavingAvailable: "Los ajustes no se guardaron.",
        projectorNotReadyStayInSettings:
          "Los subtítulos proyectados no están listos. Quédese aquí y guarde de nuevo.",
      },
    },
    editor: {
      screenProfiles: {
        sixteenNineProjector: {
          label: "Proyector 16:9",
          summary: "Posición central, ancho para subtítulos de dos líneas.",
        },
        fourThreeProjector: {
          label: "Proyector 4:3",
          summary: "Más margen a los lados para proyectores antiguos.",
        },
        ultrawide: {
          label: "Ultraancho",
          summary: "Líneas más cortas para pantallas muy anchas.",
        },
        ledStrip: {
          label: "Panel LED",
          summary: "Preajuste para paneles estrechos, con dos líneas de subtítulos.",
        },
        custom: {
          label: "Personalizado",
          summary: "Calibración manual en los ajustes avanzados.",
        },
        customWithSize: "Personalizado {width}x{height}",
      },
      fontFamilies: {
        systemSans: "Del sistema, sin serifas",
        systemSerif: "Del sistema, con serifas",
        systemMono: "Del sistema, monoespaciada",
        cjkFallback: "Alternativa CJK",
      },
      fontWeights: {
        regular: "Normal",
        medium: "Medio",
        semibold: "Seminegrita",
        bold: "Negrita",
      },
      presetStatus: {
        savedInThisBrowser: {
          detail: "Listo en este dispositivo.",
        },
        unsavedChanges: {
          detail: "Haga clic en «Guardar preajuste» o en «Guardar y volver a la consola» antes de salir.",
        },
        notSaved: {
          detail: "Guarde cuando el resultado sea el adecuado.",
        },
      },
      sections: {
        livePreview: "Vista previa Live",
        screen: "Pantalla",
        text: "Texto",
      },
      labels: {
        customColorAriaLabel: "{label}: color personalizado",
        projectionSubtitles: "Subtítulos proyectados:",
        presetName: "Nombre del preajuste",
        presetStatus: "Estado del preajuste",
        safeModePrefix: "Modo seguro:",
        focusedPreview: "Vista previa seleccionada",
        clickToFocus: "Clic para seleccionar",
        blackoutPreviewAria: "{label}: vista previa del oscuro",
        safeAreaSummary: "{profile} / área segura {percent}%",
        subtitleAreaSummary: "Área de subtítulos: {vertical} / {align} / X {x} / Y {y}",
        cuePosition: "Cue {position}",
        fineTuneReadout: "X {x} / Y {y}",
        screens: "Pantallas",
        screenCountSingular: "{count} pantalla",
        screenCountPlural: "{count} pantallas",
        screenSettings: "Ajustes de pantallas",
        editScreen: "Pantalla que se edita",
        screenLanguageSummary: "{label}: {language}",
        summarySeparator: " / ",
        textSizePx: "Tamaño del texto en px",
      },
      actions: {
        disableProjection: "Desactivar la proyección",
        backToConsole: "Guardar y volver a la consola",
        showSafeAreaGuide: "Mostrar el área segura",
        resetOffset: "Quitar desplazamiento",
        unifiedSettings: "Ajustes comunes",
        perScreenSettings: "Ajustes por pantalla",
        copySettingsFrom: "Copiar los ajustes de otra pantalla",
        applyCopyToScreen: "Copiar a {label}",
        selectSourceForScreen: "Elegir origen para {label}",
        restoreBasicDefaults: "Restaurar ajustes básicos",
        restoreAdvancedDefaults: "Restaurar ajustes avanzados",
      },
      tooltips: {
        disableProjection: "Desactivar la proyección y volver a la consola.",
        backToConsole: "Guardar los ajustes de proyección y volver a la consola.",
        savePreset: "Guardar estos ajustes de proyección en este dispositivo.",
        downloadPreset:
          "Descargar un archivo de preajuste de proyección como copia de seguridad o para otro equipo.",
        uploadPreset: "Cargar un archivo de preajuste de proyección. Revise los ajustes antes de guardar.",
        safeMode:
          "Mantiene legible el texto proyectado. Desactívelo en páginas de texto largo que usan muchas líneas a propósito.",
        restoreBasicDefaults:
          "Restaurar el formato de pantalla, el texto y la posición predeterminados de lo que está editando.",
        restoreAdvancedDefaults:
          "Restaurar los colores, el área segura, la altura de línea, el contorno y las reglas de contenido predeterminados de lo que está editando.",
      },
      warnings: {
        safeModeLongCue: "algunos cues son demasiado largos. Divida el cue o desactive el modo seguro.",
        longCueCount: "Demasiado largos: {count}.",
        safeModeSmallText: "el texto de menos de {size}px puede ser difícil de leer.",
        nearSafeAreaEdge: "Cerca del borde del área segura",
      },
      help: {
        eachScreenOpensWindow: "Cada pantalla abre su propia ventana de proyección.",
        unifiedAppliesToAllScreens:
          "Los ajustes comunes aplican el formato y el estilo a todas las pantallas activadas.",
        onlyOneScreenEdited: "Solo se edita una pantalla a la vez.",
        safeModeFixesTwoLines: "El modo seguro fija 2 líneas.",
        longTextAllowsLines: "El modo de texto largo permite de 1 a 50 líneas.",
      },
      statusMessages: {
        unsavedPreviewChanges: "Cambios de la vista previa sin guardar",
      },
    },
    readiness: {
      showReadiness: "Preparación del espectáculo",
      readinessBlocked: "Bloqueado",
      readinessWarning: "Faltan comprobaciones de ensayo",
      readinessReady: "Listo",
      packageValidated: "Versión definitiva verificada",
      encryptedCacheReady: "Copia local cifrada abierta de nuevo",
      languagesMaterialized: "Idiomas de salida elegidos completos",
      outputsMapped: "Cada salida configurada tiene monitor",
      outputsHealthy: "Salidas en buen estado; ninguna recuperación pendiente",
      viewportFitPassed: "Cada imagen cabe en su monitor",
      recoveryLedgerWritable: "Se puede escribir en el registro local de recuperación",
      sleepProtectionReady: "Los monitores permanecen encendidos",
      testCardPassed: "Carta de ajuste confirmada en cada salida",
      testCuePassed: "Cue de prueba confirmado en cada salida",
      blackoutRoundTripPassed: "Oscuro y regreso confirmados en cada salida",
    },
    scale: {
      sourceCanvas: "Formato de referencia",
      previewScale: "Escala de la vista previa",
      outputScale: "Escala de la proyección",
      outputClosed: "Salida cerrada",
      scalingHint:
        "El tamaño del texto se refiere a este formato. Al cambiar el tamaño de la ventana cambia la escala de toda la imagen, no el ajuste de la fuente.",
      autoSaved: "Todos los ajustes se guardaron automáticamente en este dispositivo",
      savingSettings: "Guardando los ajustes…",
      saveSettingsFailed: "No se pudieron guardar los ajustes. Haga clic otra vez en «Guardar preajuste».",
    },
  },
  outputs: {
    windows: {
      safety: "La salida de proyección empieza en negro y no depende de la nube.",
      output: "Salida de proyección",
      display: "Monitor",
      primary: "principal",
      openOutput: "Abrir ventana de proyección",
      closeOutput: "Cerrar proyección",
      outputOpen: "Abierta — en negro",
      outputClosed: "Cerrada",
      notReady: "No está lista",
      ready: "Lista",
      reactivate: "Reactivar",
      outputCueVisible: "Abierta — cue visible",
      outputStandbyVisible: "Abierta — imagen de espera visible",
      outputTestCardVisible: "Abierta — carta de ajuste visible",
    },
    problems: {
      recoveryBlack:
        "La salida de proyección afectada se reinició en negro en el mismo monitor. Compruébela y haga clic en «Reactivar».",
      displayRemoved:
        "Se desconectó un monitor asignado. No se ha reemplazado por otro; vuelva a conectarlo y compruébelo usted.",
      displayInUse: "Otra salida de proyección ya usa ese monitor. Elija un monitor distinto.",
      outputFailed:
        "Una salida de proyección se detuvo por seguridad. Ábrala de nuevo y compruébela antes de hacer clic en «Reactivar».",
      outputOverflow: "Bloqueada — los subtítulos se salen del área segura",
    },
    availability: {
      enableScreen: "Active esta pantalla en los ajustes básicos.",
      closeBeforeChangingDisplay: "Cierre esta salida de proyección antes de cambiar su monitor.",
      chooseDisplay: "Conecte o elija un monitor disponible.",
      alreadyOpen: "Esta salida de proyección ya está abierta.",
    },
  },
  projectionWindow: {
    picture: {
      testCardLabel: "CARTA DE AJUSTE",
      testCardText: "Carta de ajuste de la proyección",
      standbyShortText: "En espera",
      standbyText: "Proyección en espera",
    },
    toolbar: {
      transparent: "Transparente",
      transparentHint:
        "Mostrar solo los subtítulos sobre otras imágenes en esta pantalla. La ventana se vuelve a abrir un momento.",
      transparentLive: "No disponible durante Live",
      transparentUnsupported: "Este escritorio no muestra ventanas transparentes.",
      white: "Blanco",
      yellow: "Amarillo",
      cyan: "Cian",
      black: "Negro",
      custom: "Personalizado…",
      windowTitle: "Salida de proyección de Orrivane Cue Vezevod",
      controlsLabel: "Controles de la ventana de proyección",
      moveWindow: "Mover la ventana de proyección",
      moveHint: "Seleccione este botón y pulse una flecha para desplazar un poco la ventana en este monitor.",
      decreaseTextSize: "Reducir el tamaño del texto",
      increaseTextSize: "Aumentar el tamaño del texto",
      resetPosition: "Restablecer",
      resetPositionHint: "Restablecer la posición; mantener el tamaño del texto",
      toggleFullscreen: "Activar/desactivar pantalla completa",
      closeWindow: "Cerrar la ventana de proyección",
    },
  },
  qlab: {
    page: {
      subtitle:
        "Arrastre los subtítulos a QLab. Durante el espectáculo, cada GO de QLab hace avanzar los teléfonos del público a través de Orrivane Cue Vezevod.",
      workspace: "Workspace de QLab",
      refresh: "Actualizar",
      checking: "Comprobando QLab…",
      workspaceHint: "Para usar otro workspace, ábralo en QLab y haga clic en «Actualizar».",
      notEditable: "Detenga primero QLab y ponga este workspace en modo Edit.",
      stageUnknown:
        "QLab no tiene ningún Stage con este nombre. Elija otro, o créelo en QLab, y envíe de nuevo.",
      cuesSelected:
        "Se seleccionaron cues en QLab mientras se enviaban los subtítulos. Vuelven a estar en su sitio. Envíe de nuevo y no toque QLab hasta que termine.",
      numberTaken:
        "Otras cues de QLab ya tienen los números de estos subtítulos. Cambie o borre esos números en QLab y envíe de nuevo.",
      languagesOverlap: "Cada idioma necesita su propio Stage, o su propia posición en un Stage compartido.",
      enableHint:
        "Para que el GO de QLab haga avanzar los teléfonos, active el control desde QLab para este espectáculo en la web, en Deployment Tessery.",
      liveLocked:
        "Los cambios en los subtítulos de QLab están en pausa mientras el espectáculo está en Live.",
      license:
        "QLab necesita una licencia para ejecutar el Script cue que hace avanzar los teléfonos con el GO. Sin licencia los subtítulos se colocan igualmente, pero los teléfonos no los siguen.",
      inQlab: "{n} en QLab",
      outdated: "{n} por actualizar",
      duplicate: "{n} colocados más de una vez",
      missing: "{n} sin colocar",
      updateAll: "Actualizar todos los subtítulos en QLab",
      upToDate: "Los subtítulos en QLab están al día",
      cannotCheck:
        "No se pudo comprobar qué subtítulos están en QLab. Haga clic en «Actualizar» para intentarlo de nuevo.",
      format: "Colocados en QLab con:",
      change: "Cambiar",
      routing: "Con varios idiomas",
      sameStage: "Uno debajo de otro en un mismo Stage",
      separateStages: "En Stages separados",
      qlabStageLabel: "Stage",
      stageName: "Nombre del Stage en QLab",
      stageNameFor: "Stage para {language}",
      stageOther: "+ Otro nombre de Stage…",
      stageNameHelp: "Debe coincidir exactamente con el nombre del Stage en QLab.",
      stageUnsavedHint: "Guarde el workspace en QLab para elegir entre sus Stages, o escriba el nombre.",
      stageMissing:
        "Este Stage aún no está en el workspace guardado. Créelo en QLab y guarde antes de arrastrar.",
      unpatched: "No asignar Stage y elegirlo más tarde en QLab",
      stageHelpUnpatched: "Los Text cues se colocan sin Stage; elíjalo en QLab.",
      layer: "Capa",
      layerHelp:
        "Si el Stage también muestra vídeo o imágenes, ponga los subtítulos en una capa superior; si no, quedarán tapados.",
      shown: "Visibles",
      hidden: "Ocultos",
      search: "Buscar subtítulos",
      selected: "Selección: {n}",
      sendSelected: "Enviar a QLab…",
      selectAll: "Seleccionar todo",
      previousPage: "200 anteriores",
      nextPage: "200 siguientes",
      statusCurrent: "En QLab",
      statusOutdated: "Por actualizar",
      statusMissing: "Sin colocar",
      statusDuplicate: "Colocado dos veces",
      accessibilityCaption: "Subtítulo para sordos",
      reasonTranslationMissing: "Falta la traducción",
      reasonEmptyText: "Sin texto de subtítulo",
      selectFirst: "Haga clic para seleccionar subtítulos (uno o varios) y luego arrástrelos juntos a QLab",
      updateSelected: "Actualizar la selección ({n}) en QLab",
      dragUnsupported: "No es posible arrastrar. Envíe los subtítulos seleccionados a QLab.",
      dragHint: "Mantenga pulsado un subtítulo seleccionado y arrástrelo a QLab",
      dragNew: "Nuevos: {n}",
      dragAlsoUpdate: "Ya en QLab, se actualizarán al soltar: {n}",
      preparing: "Preparando el arrastre…",
      stageSaveToDrag:
        "QLab tiene cambios sin guardar. Guarde el workspace en QLab (⌘S) y haga clic en «Actualizar» para arrastrar con este Stage.",
      dropNotVerified:
        "No se pudo verificar si los subtítulos llegaron. Compruebe QLab antes de intentarlo de nuevo.",
      transferWorking: "Preparando los subtítulos y los enlaces con el GO…",
      transferFinishing: "Terminando la importación en QLab…",
      transferCancelling: "Deteniendo tras el paso actual…",
      verifying: "Comprobando en QLab los subtítulos recibidos ({n})…",
      transferHint:
        "Mantenga abiertas las dos apps hasta que esto termine, aunque los subtítulos ya aparezcan en QLab.",
      placedResult: "Subtítulos nuevos colocados: {a}. Actualizados en su sitio: {u}.",
      updatedResult: "Subtítulos actualizados en su sitio: {u}.",
      sendNeedsAnchor:
        "En QLab, seleccione el cue tras el que deben ir los subtítulos nuevos (o use una cue list vacía) y envíe de nuevo.",
      forceApply: "Aplicar todos los ajustes de la app…",
      forceWarning:
        "¿Reemplazar el texto, los idiomas, la presentación, el Stage, la capa y la reproducción de todos los subtítulos importados de «{show}» en «{workspace}» por los ajustes de la app? Los nombres de los cues, las notas del operador y los demás cues se conservan.",
      noQlab: "Abra el archivo de su espectáculo en QLab y haga clic en «Actualizar».",
      automationDenied:
        "Permita que Orrivane Cue Vezevod controle QLab en Ajustes del Sistema → Privacidad y seguridad → Automatización y haga clic en «Actualizar».",
      cancelled: "Cancelado. Compruebe en QLab si ya se enviaron subtítulos.",
      syncRequired: "Sincronice de nuevo este espectáculo para guardar sus cues de QLab en este Mac.",
      cueConflict:
        "Algunos cues de subtítulos están duplicados en QLab, o ha cambiado su estructura o su tiempo. Compruébelos en QLab o seleccione otros subtítulos para actualizar.",
      failed: "No se pudo completar la operación. Haga clic en «Actualizar» e inténtelo de nuevo.",
      languages: "Idiomas",
      language2: "Segundo idioma",
      language3: "Tercer idioma",
      none: "—",
      working: "En curso…",
      followOn: "La app sigue el GO de QLab",
      followWaiting: "La app lo seguirá cuando QLab y Orrivane Cue Vezevod estén listos.",
      manualOn: "Manual: el GO de QLab no hace avanzar los teléfonos.",
      followIntro:
        "Después de Go Live, Orrivane Cue Vezevod sigue automáticamente el GO de QLab cuando todo esto está listo:",
      checkCues: "Los subtítulos en QLab están al día",
      checkLive: "El espectáculo está en Live",
      checkBlackoutOff: "El oscuro no está activo",
      checkReceiver:
        "Orrivane Cue Vezevod puede escuchar a QLab (quizá otra app esté usando el enlace con QLab)",
      checkPhonesSynced: "Los teléfonos están sincronizados",
      switchManual: "Pasar a manual",
      resumeFollow: "Volver a seguir a QLab",
      lastGo: "Último GO: {cue}",
      consoleLocked:
        "QLab lleva el espectáculo. Para dar los cues desde aquí, abra «QLab activado» abajo y pulse «Pasar a manual».",
      title: "QLab",
    },
    displaySettings: {
      title: "Ajustes de presentación en QLab",
      apply: "Aplicar",
      preview: "Vista previa de la composición",
      resetPosition: "Restablecer posición",
      alignment: "Alineación del texto",
      help: "Las posiciones son porcentajes desde la esquina superior izquierda. Para los subtítulos ya existentes, use «{forceApply}».",
      clipping: "El texto cercano al borde puede quedar cortado. Ajuste su posición o su tamaño.",
    },
    linkFolder: {
      required:
        "Elija Público u otra carpeta compartida para la conexión local con QLab y actualice. No se guardan subtítulos ni credenciales de la nube.",
    },
  },
  updates: {
    panel: {
      softwareUpdates: "Actualizaciones",
      checkUpdates: "Buscar actualizaciones",
      checkingUpdates: "Buscando actualizaciones firmadas…",
      updateCurrent: "Versión actual",
      updateAvailable: "Actualización firmada disponible",
      updateUnavailable: "Las actualizaciones no están activadas en esta versión.",
      updateUpToDate: "La app está al día.",
      downloadUpdate: "Descargar la actualización verificada",
      downloadRollback: "Descargar la versión firmada anterior",
      downloadingUpdate: "Descargando y verificando…",
      updateReady: "Actualización verificada, lista para instalarla manualmente",
      revealUpdate: "Mostrar la actualización verificada",
      updateBlockedLive:
        "Las actualizaciones están bloqueadas mientras haya una salida de proyección abierta.",
      updateFailed: "No se pudo verificar la actualización firmada. La app actual no ha cambiado.",
    },
    prompts: {
      updateRestartRequired:
        "No se pudo confirmar que la actualización terminara. Salga de la app y ábrala de nuevo antes de empezar un espectáculo. Sus ajustes y espectáculos sin conexión se conservan.",
      updatePromptTitle: "Actualización de la app disponible",
      updatePromptBody:
        "La versión {version} está lista. ¿Actualizar y reiniciar ahora? Sus ajustes y espectáculos sin conexión se conservarán.",
      updateAndRestart: "Actualizar y reiniciar",
      installingUpdate: "Actualizando la app… Se reiniciará cuando esté lista.",
      updateFailed:
        "No se pudo completar la actualización de la app. Sus ajustes y espectáculos sin conexión se conservan. Puede intentarlo de nuevo.",
      rollbackPromptTitle: "¿Volver a una versión anterior de la app?",
      rollbackPromptBody:
        "¿Instalar la versión firmada {version} y reiniciar? Sus ajustes actuales y espectáculos sin conexión se conservarán. Antes de continuar, la app comprobará que esta versión puede leerlos.",
      rollbackAndRestart: "Volver a la versión anterior y reiniciar",
      installingRollback: "Volviendo a la versión anterior de la app… Se reiniciará cuando esté lista.",
    },
  },
  system: {
    messages: {
      authCallbackInvalid: "No se pudo completar la autorización. Vuelva a la app e inténtelo de nuevo.",
      authCallbackCancelled:
        "Se canceló la autorización. Puede cerrar esta ventana y volver a Orrivane Cue Vezevod.",
      authCallbackReceived:
        "Autorización recibida. Puede cerrar esta ventana y volver a Orrivane Cue Vezevod.",
      startupFailed: "La app no pudo iniciarse. Póngase en contacto con soporte e indique el código {code}.",
      startupDiskFull: "El disco está lleno. Libere espacio y vuelva a abrir la app.",
      startupNotWritable:
        "La app no puede guardar nada en su carpeta. El disco es de solo lectura o usted no tiene permiso.",
      stillStarting: "La app aún se está iniciando. Puede tardar unos minutos.",
      notResponding:
        "La app ya está abierta, pero no responde. ¿Reiniciarla? Durante una función, el público verá la pantalla en negro hasta que continúe.",
      notRespondingRestart: "Reiniciar",
      notRespondingWait: "Esperar",
      presetFileType: "Preajuste de proyección de Orrivane Cue",
      moveToApplicationsTitle: "¿Mover Orrivane Cue Vezevod a Aplicaciones?",
      moveToApplicationsDetail:
        "Abra la app desde la carpeta Aplicaciones para que pueda instalar actualizaciones. Sus espectáculos sincronizados y sus ajustes permanecen en este Mac.",
      moveToApplicationsConfirm: "Mover a Aplicaciones",
      moveToApplicationsLater: "Ahora no",
      moveToApplicationsExists:
        "Ya hay una copia de Orrivane Cue Vezevod en Aplicaciones. Salga de esta copia y abra la de Aplicaciones. Para reemplazarla, elimine antes la copia antigua en el Finder.",
      moveToApplicationsManual:
        "Orrivane Cue Vezevod no se pudo mover automáticamente. Salga de la app, arrástrela a la carpeta Aplicaciones en el Finder y ábrala desde allí.",
    },
    menu: {
      mainWindowLabel: "Abrir la ventana principal",
      standard: {
        file: "Archivo",
        edit: "Edición",
        view: "Visualización",
        window: "Ventana",
        help: "Ayuda",
        closeWindow: "Cerrar ventana",
        quit: "Salir",
        undo: "Deshacer",
        redo: "Rehacer",
        cut: "Cortar",
        copy: "Copiar",
        paste: "Pegar",
        selectAll: "Seleccionar todo",
        toggleFullScreen: "Pantalla completa sí/no",
        minimize: "Minimizar",
        zoom: "Ampliar",
        bringAllToFront: "Traer todo al frente",
      },
    },
    migration: {
      menu: "Importar datos de la App Store…",
      offer: "¿Usar sus ajustes y espectáculos sin conexión de la App Store?",
      detail:
        "La copia de la App Store no cambia. Los datos que ya tenga la app del sitio web se guardan en una copia de seguridad. Cierre antes la app de la App Store.",
      grant: "Permitir el acceso a sus datos de la App Store",
      failed:
        "No se pudieron copiar los datos. Sus originales se conservan. Inténtelo de nuevo desde el menú Archivo.",
      blocked: "Finalice el espectáculo y cierre la proyección antes de importar datos.",
      restart: "¿Reiniciar para importar los datos de la App Store antes de que se abra la consola?",
      restartButton: "Reiniciar",
    },
  },
};
