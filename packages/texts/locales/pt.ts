import type { Translation } from "../text-table";
import type { Texts } from "./en";

// European Portuguese. Also used for Brazil.

export const pt: Translation<Texts> = {
  common: {
    title: "Orrivane Cue Vezevod",
    live: "Live",
    version: "Versão",
    cancel: "Cancelar",
    tryAgain: "Tentar novamente",
    retry: "Tentar novamente",
    later: "Mais tarde",
    language: "Idioma",
    cuesLabel: "cues",
    stageDirection: "Didascália",
    skipStageDirections: "Saltar didascálias",
    hideCharacterNames: "Ocultar nomes",
    untitledShow: "Espetáculo preparado",
    noPackage: "Nenhum espetáculo sincronizado neste Mac",
    noPackageHint:
      "Inicie sessão no Orrivane Cue, sincronize a versão definitiva de um espetáculo e depois ensaie ou passe a Live.",
    actionFailed: "Não foi possível concluir a ação na saída de projeção.",
  },
  navigation: {
    entry: {
      continueShow: "Continuar o espetáculo",
      liveSwitchHint: "«{show}» está em Live. Termine este espetáculo antes de abrir outro.",
      outputSwitchHint:
        "«{show}» tem uma janela de projeção aberta. Feche as saídas de projeção antes de abrir outro espetáculo.",
      openLiveConsole: "Abrir a consola Live",
      prepareQlab: "Preparar cues para o QLab",
      goToPrepareQlab: "Ir para «Preparar cues para o QLab»",
      backToShows: "Voltar aos espetáculos",
    },
    surfaces: {
      console: "Consola",
      returnToConsole: "Voltar à consola",
    },
  },
  showList: {
    page: {
      shows: "Espetáculos",
      localPackageReady: "Espetáculo pronto neste Mac",
    },
    account: {
      cloudStatus: "Orrivane Cue",
      accountLabel: "(conta)",
      signedOut: "Sessão não iniciada",
      signingIn: "À espera do navegador",
      connected: "Ligado",
      offline: "Offline — o espetáculo sincronizado continua disponível",
      expired: "Sessão expirada",
      signIn: "Iniciar sessão no Orrivane Cue",
      signOut: "Terminar sessão",
      memoryOnly:
        "O porta-chaves não está disponível. Esta sessão na nuvem termina quando a app for fechada.",
      cloudIntegrationUnavailable:
        "O início de sessão na nuvem e a sincronização estão desativados de propósito nesta versão local.",
    },
    signInFailures: {
      auth_timed_out: "O início de sessão no navegador demorou demasiado. Inicie sessão de novo.",
      auth_listener_failed:
        "Este Mac não conseguiu receber o início de sessão do navegador. Tente novamente ou reinicie a app.",
      auth_grant_rejected:
        "O início de sessão de utilização única foi recusado ou expirou. Inicie sessão de novo.",
      auth_service_unavailable:
        "O serviço de início de sessão está temporariamente indisponível. Tente mais tarde.",
      auth_response_invalid:
        "A app não conseguiu utilizar a resposta ao início de sessão. Comunique ao suporte o código abaixo.",
      auth_storage_failed:
        "Este Mac não conseguiu guardar o início de sessão em segurança. Verifique o acesso ao porta-chaves e tente novamente.",
      other:
        "Não foi possível concluir o início de sessão. Tente novamente; se o problema persistir, comunique ao suporte o código abaixo.",
    },
    windowsStorage: {
      memoryOnly:
        "O armazenamento seguro não está disponível. Esta sessão na nuvem termina quando a app for fechada.",
      saveFailed:
        "Este PC não conseguiu guardar o início de sessão em segurança. Tente novamente ou reinicie a app; se o problema persistir, comunique ao suporte o código abaixo.",
      readFailed:
        "Este PC não conseguiu ler o início de sessão guardado em segurança. Tente novamente ou reinicie a app. O espetáculo guardado não foi alterado.",
    },
    picker: {
      title: "Escolher um espetáculo",
      hint: "Abra as legendas e prepare a projeção antes do espetáculo.",
      needsSync: "Sincronize as legendas antes da primeira utilização",
      undeployed: "Projetos ainda por publicar",
      refreshPrompt:
        "Não encontra um espetáculo? Talvez seja preciso criar primeiro um projeto e preparar as legendas no Orrivane Cue.",
      moreActions: "Mais ações",
    },
    cloudShows: {
      refreshCloud: "Atualizar projetos",
      refreshingCloud: "A atualizar os projetos…",
      noCloudShows: "Não há projetos disponíveis.",
      downloadCloud: "Sincronizar neste Mac",
      downloadingCloud: "A sincronizar e a verificar…",
      expiresAt: "Expira em",
      cloudSyncFailed:
        "Não é possível aceder à nuvem. O espetáculo sincronizado continua disponível neste Mac.",
      cloudRefreshFailed:
        "Não foi possível carregar os projetos. Verifique a ligação e clique de novo em «Atualizar projetos».",
      deploymentRequired: "Legendas por publicar",
      deploymentRequiredHint: "Publique as legendas no Orrivane Cue antes de sincronizar este projeto.",
      openDeployment: "Abrir a publicação no Orrivane Cue",
      readyOnMac: "Pronto neste Mac",
      editInLanternquill: "Editar no Orrivane Cue",
      updateAvailableRevision: "Nova versão definitiva",
      activateUpdate: "Ver a atualização",
      updateDialogTitle: "Ativar a nova versão definitiva?",
      updateDialogBody:
        "A versão definitiva vai ser sincronizada, verificada e ativada. Se algo falhar, o espetáculo sincronizado atual continua disponível.",
      cancelUpdate: "Manter a atual",
      confirmUpdate: "Sincronizar e ativar",
      pendingDownloadReady:
        "Nova versão transferida. Só se abre quando quiser, com o espetáculo fora de Live e as saídas de projeção fechadas.",
      openPendingDownload: "Abrir a nova versão",
      pendingDownloadBlocked:
        "Termine o espetáculo e feche as saídas de projeção antes de abrir a nova versão.",
    },
    localCopy: {
      localCacheRecovery:
        "Não foi possível abrir o espetáculo local. Tente novamente ou volte a sincronizá-lo quando tiver ligação. A cópia guardada não foi apagada.",
      localCacheInvalid:
        "O espetáculo guardado não passou na verificação e não pode ser utilizado. Volte a ligar-se e sincronize-o de novo. A cópia guardada não foi apagada.",
      localCacheWrongDate:
        "Os espetáculos guardados não abrem porque a data deste computador recuou. Se a data de hoje estiver certa, ligue-se à Internet e inicie sessão: voltarão a abrir.",
      localCacheUpdateRequired:
        "Atualize o Orrivane Cue Vezevod para abrir este espetáculo. Os dados guardados mantêm-se.",
    },
    expiredCopy: {
      signin:
        "A cópia neste Mac expirou. Inicie sessão para ver se há uma versão mais recente do espetáculo.",
      refresh:
        "A cópia neste Mac expirou. Atualize os projetos para ver se é possível sincronizá-la de novo.",
      deployment:
        "A cópia neste Mac expirou. Abra a página de publicação deste projeto no Orrivane Cue para renovar a sua disponibilidade; depois volte aqui, atualize os projetos e sincronize.",
      dashboard:
        "A cópia neste Mac expirou e na lista atual desta conta não há nenhuma disponível. Verifique o projeto e a sua publicação no Orrivane Cue; depois volte aqui, atualize os projetos e sincronize.",
    },
    cloudFailures: {
      access:
        "Esta conta não tem acesso aos projetos no Orrivane Cue Vezevod. Peça ao proprietário do projeto que verifique as suas permissões.",
      service:
        "O serviço de projetos não está disponível. Tente mais tarde; se o problema persistir, envie o código abaixo ao suporte.",
      contract:
        "A app não consegue ler os dados de projetos do servidor. Envie o código abaixo ao suporte, para que verifique se a app e o servidor são compatíveis.",
      network: "A app não conseguiu contactar o serviço de projetos. Verifique a ligação e tente novamente.",
      verification:
        "O espetáculo transferido foi rejeitado. Não o utilize; sincronize-o de novo ou comunique ao suporte o código abaixo.",
      wrongDate: "Verifique a data e a hora deste computador e tente novamente.",
    },
    offlineAdmission: {
      preparationFailed:
        "Não foi possível preparar o acesso offline a este espetáculo. Verifique a ligação à Internet, volte a ligar-se se for preciso e sincronize de novo; se o problema persistir, comunique ao suporte o código abaixo.",
      passwordNotSetUp:
        "Esta publicação não pode ser utilizada offline porque não tem palavra-passe do DOZ. Defina a palavra-passe do DOZ no Orrivane Cue e publique de novo.",
      syncNeeded: "Sincronize para poder desbloquear offline",
    },
    failures: {
      initialSnapshot:
        "A app não conseguiu carregar o seu estado atual. Tente novamente; se o problema persistir, reinicie a app e comunique ao suporte o código abaixo.",
      signInRestore:
        "Este Mac não conseguiu ler no porta-chaves o início de sessão guardado. Tente novamente; se o problema persistir, verifique o acesso ao porta-chaves ou reinicie a app. O espetáculo guardado não foi alterado.",
      signInRollback:
        "Depois de cancelado o início de sessão, não foi possível repor a conta guardada anterior. Inicie sessão de novo antes de sincronizar; o espetáculo local verificado não foi alterado.",
      cacheWrite:
        "Este Mac não conseguiu preparar o espetáculo transferido. Veja que espetáculo aparece como pronto e sincronize de novo.",
      externalOpen: "Não foi possível abrir o navegador. Abra o Orrivane Cue no navegador e tente novamente.",
      packageAdmission:
        "A cópia local do espetáculo expirou. Atualize os projetos e sincronize de novo o espetáculo antes de entrar no DOZ.",
    },
    password: {
      dozUnlockTitle: "Introduzir a palavra-passe do DOZ",
      dozUnlockBody:
        "Ao desbloquear o DOZ, assume o controlo deste espetáculo e pode substituir o operador atual na nuvem.",
      dozPasswordLabel: "Palavra-passe do DOZ",
      dozUnlockButton: "Desbloquear o DOZ",
      dozPasswordRequired: "Introduza a palavra-passe do DOZ para continuar.",
      dozPasswordRejected: "A palavra-passe do DOZ não foi aceite. Tente novamente.",
      dozUnlockUnavailable: "Não foi possível desbloquear o DOZ. Verifique a ligação e tente novamente.",
      dozActivationTimeout:
        "O controlo do espetáculo foi autorizado, mas a ativação demorou demasiado. Tente novamente dentro de momentos. O operador anterior na nuvem pode já ter sido substituído.",
    },
  },
  console: {
    header: {
      operatorLabel: "Operador",
      statusConnecting: "A ligar...",
      endShow: "Terminar espetáculo",
      goLive: "Go Live",
      viewersLabel: "Espectadores:",
      intermission: {
        buttonLabel: "Intervalo",
        title: "Intervalo",
        extend: "+5 min",
        end: "Terminar intervalo",
      },
    },
    cuePanel: {
      activeCue: "Cue atual",
      notStarted: "Ainda não começou",
      skippedMarker: "X",
      emptyCueText: "...",
    },
    paging: {
      earlierLines: "Falas anteriores",
      laterLines: "Falas seguintes",
      leaveShowBlocked: "O fecho do espetáculo ainda está a decorrer: conclua-o primeiro.",
      contentUpdateWaiting: "Aplique no intervalo ou antes de Go Live.",
    },
    cueSearch: {
      noCueMatch: "Nenhuma legenda encontrada. Experimente um número de fala ou outro texto.",
    },
    previewPanel: {
      previewLabel: "Antevisão",
      mobilePreviewAria: "Antevisão do telemóvel",
      projectionPreviewAria: "Antevisão da projeção",
      mobileMode: "Telemóvel",
      projectionMode: "Projeção",
      setupRequired: "Por configurar",
      screensLabel: "Ecrãs",
      rotateLabel: "Rodar",
      preLivePrompt: "Clique em «Go Live» para começar",
      audienceHiddenPrompt: "O público não vê as legendas - Clique em «Go Live» para começar",
    },
    controlBar: {
      lineLabel: "Fala",
      jumpPlaceholder: "#",
      jumpAction: "Ir para a cue",
      showPreviousLine: "Mostrar fala anterior",
      lowGlareMode: "Brilho da consola",
      previousTitle: "Anterior",
      nextTitle: "Seguinte",
      blackout: "Blackout",
      blackoutActiveNotice: "Blackout ativo: o público não vê as legendas",
      cloudBehindNotice: "A nuvem está atrasada em relação à projeção.",
      resync: "Ressincronizar",
      mobileControlsProjectorPreviewNotice:
        "A antevisão da projeção segue as definições de projeção. Estas opções só afetam as legendas nos telemóveis.",
    },
    state: {
      cannotSaveHint:
        "Este computador não consegue guardar o espetáculo. O disco pode estar cheio ou ser só de leitura.",
      calibrationHint:
        "Antes de passar a Live, resolva o que bloqueia o espetáculo ou uma saída de projeção aberta. Os avisos de ensaio são opcionais.",
      endShowRecoveryWarning:
        "O espetáculo local terminou, mas não foi possível confirmar o fecho. Volte a ligar-se e verifique o espetáculo antes de recomeçar.",
      endShowLocalRecoveryWarning:
        "O espetáculo não terminou: este Mac não conseguiu guardar o fim, por isso o Viewer continua ativo. Termine de novo o espetáculo antes de fechar a app ou de começar outro. · DODAZEZEV_END_LOCAL_RECOVERY_WRITE_FAILED",
    },
    shortcuts: {
      nextCue: "GO / Seguinte",
      shortcutConflict: "Essa tecla já está atribuída a outra ação.",
      shortcutDone: "Concluído",
      shortcutLiveLocked: "Termine o espetáculo antes de alterar os atalhos.",
      shortcutPressKey: "Prima uma tecla…",
      shortcutRestoreDefaults: "Repor predefinições",
      shortcutSaveFailed: "O atalho funciona nesta sessão, mas não foi possível guardá-lo.",
      shortcutSettings: "Atalhos de teclado",
      shortcutSettingsHint:
        "Selecione uma ação e prima uma só tecla: letra, número, seta ou tecla de navegação, sem teclas modificadoras.",
      shortcutUnsupported:
        "Utilize uma só tecla: letra, número, seta ou tecla de navegação, sem teclas modificadoras.",
    },
    footer: {
      qlabActiveOptionsHint:
        "O QLab tem o controlo. Pare o controlo pelo QLab ou termine a ligação local antes de alterar as opções de legendas do DOZ.",
      qlabOpenControl: "Abrir o controlo pelo QLab",
      qlabEnabledHint:
        "O controlo pelo QLab está ativado para esta publicação. Estabeleça a ligação local para comandar o DOZ a partir do QLab.",
      qlabEnabled: "QLab ativado",
      beta: "beta",
      pageUpKey: "Page Up",
      pageDownKey: "Page Down",
      spaceKey: "Espaço",
    },
    startPerformance: {
      title: "Começar o espetáculo",
      connectBody:
        "Conecte os telemóveis do público antes de começar, ou comece só neste Mac. Nesse caso, os telemóveis não acompanham.",
      localBody:
        "Não há ligação aos telemóveis do público. Começar só neste Mac? Os telemóveis não vão acompanhar.",
      connectAndStart: "Conectar e começar",
      startLocal: "Começar só neste Mac",
      notReady:
        "Os telemóveis do público ainda não estão conectados. Tente novamente ou comece só neste Mac.",
    },
    phones: {
      closeAudiencePanel: "Fechar o painel do público",
      audienceUrlLabel: "Endereço para o público",
      copyAudienceUrl: "Copiar endereço",
      audienceUrlCopied: "Copiado",
      showAudienceQr: "Mostrar código QR",
      hideAudienceQr: "Ocultar código QR",
      audienceQrLabel: "Código QR para o público",
      audienceQrTooLong: "Este endereço é demasiado longo para um código QR.",
      openAudienceLinks: "Ver as ligações para o público no Orrivane Cue",
      phoneDelivery: "Endereço e código QR",
      phoneDisconnected: "Não ligado",
      phoneConnecting: "A ligar…",
      phoneConnected: "Ligado",
      phoneOffline: "Offline — a projeção local continua",
      phoneReplaced: "Outro operador assumiu o controlo",
      phoneAhead: "Os telemóveis estão mais à frente",
      phoneOutdated: "São precisas legendas mais recentes",
      connectPhones: "Conectar os telemóveis do público",
      reconnectPhones: "Reconectar os telemóveis do público",
      disconnectPhones: "Desconectar os telemóveis do público",
      resyncPhones: "Enviar o estado atual",
      resyncNeeded: "Confirme o estado local atual antes de ressincronizar a nuvem.",
      resyncPublishing: "A enviar o estado atual…",
      resyncCloudAhead:
        "Os telemóveis estão mais à frente na nuvem. Avance a cue local antes de ressincronizar.",
      cloudAck: "Cue na nuvem",
      viewerLiveAcknowledged: "O Viewer confirmou Live",
      viewerLivePending: "À espera de que o Viewer confirme Live",
      cloudDelivery: "Endereço e código QR",
    },
    audienceLink: {
      checking: "A verificar o endereço para o público…",
      unverified:
        "Não foi possível verificar o endereço atual para o público. Ligue-se à Internet e tente novamente. Os comandos locais continuam disponíveis.",
      unavailable:
        "Este espetáculo não tem um endereço ativo para o público. Atualize os projetos para ver se há uma nova publicação.",
    },
    subtitleUpdates: {
      historyUnavailable:
        "Não foi possível atualizar as legendas em segurança porque falta o histórico de controlo deste espetáculo. As legendas atuais e os comandos continuam disponíveis. No fim da representação, termine o espetáculo e publique-o de novo antes de atualizar as legendas.",
      regionLabel: "Atualizações das legendas",
      title: "Atualizar legendas",
      closeLabel: "Fechar a atualização das legendas",
      updating: "A atualizar as legendas…",
      applied: "Legendas atualizadas.",
      waiting: "À espera de repor os comandos…",
      recovering: "A repor os comandos…",
      retrying: "Nova tentativa automática. Os comandos estão em pausa.",
      paused: "Os comandos estão em pausa.",
      newer: "Há legendas mais recentes. Reveja esta atualização.",
      retained: "A atualização falhou. As legendas anteriores continuam ativas.",
      checkFailed: "Não foi possível procurar atualizações.",
      confirm: "Atualizar o DOZ e o Viewer agora? Os comandos ficam em pausa por instantes.",
      none: "Não há atualizações disponíveis.",
      close: "Fechar",
      review: "Ver a última atualização",
      apply: "Aplicar a atualização",
    },
    runtime: {
      previewUnavailableTitle: "Antevisão do DOZ indisponível",
    },
    quitting: {
      quitLiveTitle: "Ainda há uma saída de projeção aberta",
      quitLiveBody:
        "Ao fechar a app, todas as projeções locais param. Confirme primeiro que a sala está segura; depois, faça blackout e feche a app.",
      cancelQuit: "Manter a projeção aberta",
      blackoutAndQuit: "Fazer blackout e fechar a app",
    },
  },
  projectorSettings: {
    shared: {
      languageLocked: "Estes idiomas de saída vêm do espetáculo sincronizado.",
      title: "Definições de projeção",
      summary: "Configure um preset de projeção antes do ensaio.",
      screenLabels: {
        a: "Ecrã A",
        b: "Ecrã B",
        c: "Ecrã C",
      },
      sections: {
        calibrationTests: "Testes de calibração",
        position: "Posição",
        basicSetup: "Definições básicas",
        advancedSettings: "Definições avançadas",
        diagnostics: "Diagnóstico",
      },
      labels: {
        custom: "Personalizada",
        screenShape: "Formato do ecrã",
        width: "Largura",
        height: "Altura",
        fontFamily: "Tipo de letra",
        textSize: "Tamanho do texto",
        weight: "Espessura",
        shadow: "Sombra",
        maxLines: "Máx. de linhas",
        lineHeight: "Altura da linha",
        safeArea: "Área segura",
        maxWidth: "Largura máx.",
        outline: "Contorno",
        textColor: "Cor do texto",
        backgroundColor: "Cor do fundo",
        blackoutColor: "Cor do blackout",
        speakerNames: "Nomes das personagens",
        stageDirections: "Didascálias",
        vertical: "Vertical",
        horizontal: "Horizontal",
        fineTune: "Ajuste fino",
        safeMode: "Modo seguro",
        previewCue: "Antevisão da cue {position}",
        emptyCueMode: "Se a cue estiver vazia",
      },
      actions: {
        savePreset: "Guardar preset",
        downloadPreset: "Transferir preset",
        uploadPreset: "Carregar preset",
        showTestCard: "Mostrar mira técnica",
        testCurrentCue: "Testar cue atual",
        testBlackout: "Testar blackout",
        auto: "Auto",
        longestSentence: "Frase mais longa",
        previousCue: "Cue anterior",
        nextCue: "Cue seguinte",
        restoreShowPreset: "Repor preset do espetáculo",
        testCard: "Mira técnica",
        moveSubtitlesUp: "Subir as legendas",
        moveSubtitlesLeft: "Mover as legendas para a esquerda",
        moveSubtitlesRight: "Mover as legendas para a direita",
        moveSubtitlesDown: "Descer as legendas",
      },
      position: {
        top: "Em cima",
        middle: "Ao meio",
        bottom: "Em baixo",
        left: "À esquerda",
        center: "Ao centro",
        right: "À direita",
      },
      options: {
        off: "Não",
        soft: "Suave",
        strong: "Forte",
        thin: "Fino",
        medium: "Médio",
        show: "Mostrar",
        hide: "Ocultar",
        blank: "Vazio",
        standby: "Em espera",
        blackout: "Blackout",
      },
      recovery: {
        backWithoutSaving: "Voltar sem guardar",
        backWithoutProjectorReady: "Voltar sem projeção",
        savingBackToConsole: "A guardar...",
        backWithoutSavingTooltip: "Voltar à consola sem guardar as definições de projeção.",
        backWithoutProjectorReadyTooltip: "Voltar à consola sem ativar as legendas projetadas.",
        returnWithoutSavingAvailable: "As definições não foram guardadas.",
        projectorNotReadyStayInSettings:
          "As legendas projetadas não estão prontas. Fique aqui e guarde de novo.",
      },
    },
    editor: {
      screenProfiles: {
        sixteenNineProjector: {
          label: "Videoprojetor 16:9",
          summary: "Posição ao meio, largura para legendas de duas linhas.",
        },
        fourThreeProjector: {
          label: "Videoprojetor 4:3",
          summary: "Mais margem nos lados para videoprojetores antigos.",
        },
        ultrawide: {
          label: "Ultralargo",
          summary: "Linhas mais curtas para ecrãs muito largos.",
        },
        ledStrip: {
          label: "Painel LED",
          summary: "Preset para painéis estreitos, com duas linhas de legendas.",
        },
        custom: {
          label: "Personalizado",
          summary: "Calibração manual nas definições avançadas.",
        },
        customWithSize: "Personalizado {width}x{height}",
      },
      fontFamilies: {
        systemSans: "Do sistema, sem serifas",
        systemSerif: "Do sistema, com serifas",
        systemMono: "Do sistema, monoespaçado",
        cjkFallback: "Alternativa CJK",
      },
      fontWeights: {
        regular: "Normal",
        medium: "Médio",
        semibold: "Seminegrito",
        bold: "Negrito",
      },
      presetStatus: {
        savedInThisBrowser: {
          detail: "Pronto neste dispositivo.",
        },
        unsavedChanges: {
          detail: "Clique em «Guardar preset» ou em «Guardar e voltar à consola» antes de sair.",
        },
        notSaved: {
          detail: "Guarde quando o resultado estiver bem.",
        },
      },
      sections: {
        livePreview: "Antevisão Live",
        screen: "Ecrã",
        text: "Texto",
      },
      labels: {
        customColorAriaLabel: "{label}: cor personalizada",
        projectionSubtitles: "Legendas projetadas:",
        presetName: "Nome do preset",
        presetStatus: "Estado do preset",
        safeModePrefix: "Modo seguro:",
        focusedPreview: "Antevisão selecionada",
        clickToFocus: "Clicar para selecionar",
        blackoutPreviewAria: "{label}: antevisão do blackout",
        safeAreaSummary: "{profile} / área segura {percent}%",
        subtitleAreaSummary: "Área das legendas: {vertical} / {align} / X {x} / Y {y}",
        cuePosition: "Cue {position}",
        fineTuneReadout: "X {x} / Y {y}",
        screens: "Ecrãs",
        screenCountSingular: "{count} ecrã",
        screenCountPlural: "{count} ecrãs",
        screenSettings: "Definições dos ecrãs",
        editScreen: "Ecrã a editar",
        screenLanguageSummary: "{label}: {language}",
        summarySeparator: " / ",
        textSizePx: "Tamanho do texto em px",
      },
      actions: {
        disableProjection: "Desativar a projeção",
        backToConsole: "Guardar e voltar à consola",
        showSafeAreaGuide: "Mostrar a área segura",
        resetOffset: "Anular o desvio",
        unifiedSettings: "Definições comuns",
        perScreenSettings: "Definições por ecrã",
        copySettingsFrom: "Copiar as definições de outro ecrã",
        applyCopyToScreen: "Copiar para {label}",
        selectSourceForScreen: "Escolher a origem para {label}",
        restoreBasicDefaults: "Repor definições básicas",
        restoreAdvancedDefaults: "Repor definições avançadas",
      },
      tooltips: {
        disableProjection: "Desativar a projeção e voltar à consola.",
        backToConsole: "Guardar as definições de projeção e voltar à consola.",
        savePreset: "Guardar estas definições de projeção neste dispositivo.",
        downloadPreset:
          "Transferir um ficheiro de preset de projeção como cópia de segurança ou para outro computador.",
        uploadPreset: "Carregar um ficheiro de preset de projeção. Reveja as definições antes de guardar.",
        safeMode:
          "Mantém legível o texto projetado. Desative-o nas páginas de texto longo que usam muitas linhas de propósito.",
        restoreBasicDefaults:
          "Repor o formato do ecrã, o texto e a posição predefinidos no que está a editar.",
        restoreAdvancedDefaults:
          "Repor as cores, a área segura, a altura da linha, o contorno e as regras de conteúdo predefinidos no que está a editar.",
      },
      warnings: {
        safeModeLongCue: "algumas cues são demasiado longas. Divida a cue ou desative o modo seguro.",
        longCueCount: "Demasiado longas: {count}.",
        safeModeSmallText: "texto com menos de {size}px pode ser difícil de ler.",
        nearSafeAreaEdge: "Perto do limite da área segura",
      },
      help: {
        eachScreenOpensWindow: "Cada ecrã abre a sua própria janela de projeção.",
        unifiedAppliesToAllScreens:
          "As definições comuns aplicam o formato e o estilo a todos os ecrãs ativados.",
        onlyOneScreenEdited: "Só se edita um ecrã de cada vez.",
        safeModeFixesTwoLines: "O modo seguro fixa 2 linhas.",
        longTextAllowsLines: "O modo de texto longo permite de 1 a 50 linhas.",
      },
      statusMessages: {
        unsavedPreviewChanges: "Alterações da antevisão por guardar",
      },
    },
    readiness: {
      showReadiness: "Preparação do espetáculo",
      readinessBlocked: "Bloqueado",
      readinessWarning: "Faltam verificações de ensaio",
      readinessReady: "Pronto",
      packageValidated: "Versão definitiva verificada",
      encryptedCacheReady: "Cópia local cifrada reaberta",
      languagesMaterialized: "Idiomas de saída escolhidos completos",
      outputsMapped: "Monitor atribuído a cada saída configurada",
      outputsHealthy: "Saídas em bom estado; nenhuma recuperação pendente",
      viewportFitPassed: "Cada imagem cabe no seu monitor",
      recoveryLedgerWritable: "É possível escrever no registo local de recuperação",
      sleepProtectionReady: "Os monitores ficam sempre ligados",
      testCardPassed: "Mira técnica confirmada em cada saída",
      testCuePassed: "Cue de teste confirmada em cada saída",
      blackoutRoundTripPassed: "Blackout e regresso confirmados em cada saída",
    },
    scale: {
      sourceCanvas: "Formato de referência",
      previewScale: "Escala da antevisão",
      outputScale: "Escala da projeção",
      outputClosed: "Saída fechada",
      scalingHint:
        "O tamanho do texto refere-se a este formato. Redimensionar a janela altera a escala de toda a imagem, sem mudar a definição do tipo de letra.",
      autoSaved: "Todas as definições guardadas automaticamente neste dispositivo",
      savingSettings: "A guardar as definições…",
      saveSettingsFailed: "Não foi possível guardar as definições. Clique de novo em «Guardar preset».",
    },
  },
  outputs: {
    windows: {
      safety: "A saída de projeção começa a negro e não depende da nuvem.",
      output: "Saída de projeção",
      display: "Monitor",
      primary: "principal",
      openOutput: "Abrir janela de projeção",
      closeOutput: "Fechar projeção",
      outputOpen: "Aberta — a negro",
      outputClosed: "Fechada",
      notReady: "Não está pronta",
      ready: "Pronta",
      reactivate: "Reativar",
      outputCueVisible: "Aberta — cue visível",
      outputStandbyVisible: "Aberta — imagem de espera visível",
      outputTestCardVisible: "Aberta — mira técnica visível",
    },
    problems: {
      recoveryBlack:
        "A saída de projeção afetada reiniciou a negro no mesmo monitor. Verifique-a e clique em «Reativar».",
      displayRemoved:
        "Um monitor atribuído ficou sem ligação ao computador. Não foi substituído; volte a ligar o cabo e verifique a imagem.",
      displayInUse: "Esse monitor já está a ser utilizado por outra saída de projeção. Escolha outro.",
      outputFailed:
        "Uma saída de projeção parou por segurança. Abra-a de novo e verifique-a antes de clicar em «Reativar».",
      outputOverflow: "Bloqueada — as legendas saem da área segura",
    },
    availability: {
      enableScreen: "Ative este ecrã nas definições básicas.",
      closeBeforeChangingDisplay: "Feche esta saída de projeção antes de mudar o monitor.",
      chooseDisplay: "Ligue ou escolha um monitor disponível.",
      alreadyOpen: "Esta saída de projeção já está aberta.",
    },
  },
  projectionWindow: {
    picture: {
      testCardLabel: "MIRA TÉCNICA",
      testCardText: "Mira técnica da projeção",
      standbyShortText: "Em espera",
      standbyText: "Projeção em espera",
    },
    toolbar: {
      transparent: "Transparente",
      transparentHint:
        "Mostrar só as legendas por cima de outras imagens neste ecrã. A janela volta a abrir-se por instantes.",
      transparentLive: "Não disponível durante Live",
      transparentUnsupported: "Este ambiente de trabalho não mostra janelas transparentes.",
      white: "Branco",
      yellow: "Amarelo",
      cyan: "Ciano",
      black: "Preto",
      custom: "Personalizada…",
      windowTitle: "Saída de projeção do Orrivane Cue Vezevod",
      controlsLabel: "Comandos da janela de projeção",
      moveWindow: "Mover a janela de projeção",
      moveHint: "Selecione este botão e prima uma seta para deslocar um pouco a janela neste monitor.",
      decreaseTextSize: "Diminuir o tamanho do texto",
      increaseTextSize: "Aumentar o tamanho do texto",
      resetPosition: "Repor",
      resetPositionHint: "Repor a posição; manter o tamanho do texto",
      toggleFullscreen: "Ativar/desativar ecrã inteiro",
      closeWindow: "Fechar a janela de projeção",
    },
  },
  qlab: {
    page: {
      subtitle:
        "Arraste as legendas para o QLab. Durante o espetáculo, cada GO do QLab faz avançar os telemóveis do público através do Orrivane Cue Vezevod.",
      workspace: "Workspace do QLab",
      refresh: "Atualizar",
      checking: "A verificar o QLab…",
      workspaceHint: "Para utilizar outro workspace, abra-o no QLab e clique em «Atualizar».",
      notEditable: "Pare primeiro o QLab e ponha este workspace em modo Edit.",
      stageUnknown:
        "O QLab não tem nenhum Stage com este nome. Escolha outro, ou crie-o no QLab, e envie de novo.",
      cuesSelected:
        "Foram selecionadas cues no QLab durante o envio das legendas. Estão de novo no seu lugar. Envie de novo e não mexa no QLab até terminar.",
      numberTaken:
        "Outras cues no QLab já têm os números destas legendas. Altere ou apague esses números no QLab e envie de novo.",
      languagesOverlap:
        "Cada idioma precisa do seu próprio Stage, ou da sua própria posição num Stage partilhado.",
      enableHint:
        "Para que o GO do QLab faça avançar os telemóveis, ative o controlo pelo QLab para este espetáculo na web, em Deployment Tessery.",
      liveLocked: "As alterações às legendas no QLab estão em pausa enquanto o espetáculo estiver em Live.",
      license:
        "O QLab precisa de uma licença para executar a Script cue que faz avançar os telemóveis no GO. Sem licença, as legendas são colocadas na mesma, mas os telemóveis não acompanham.",
      inQlab: "{n} no QLab",
      outdated: "{n} por atualizar",
      duplicate: "{n} colocadas mais de uma vez",
      missing: "{n} por colocar",
      updateAll: "Atualizar todas as legendas no QLab",
      upToDate: "As legendas no QLab estão atualizadas",
      cannotCheck:
        "Não foi possível verificar que legendas estão no QLab. Clique em «Atualizar» para tentar novamente.",
      format: "Colocadas no QLab com:",
      change: "Alterar",
      routing: "Com vários idiomas",
      sameStage: "Um debaixo do outro no mesmo Stage",
      separateStages: "Em Stages separados",
      qlabStageLabel: "Stage",
      stageName: "Nome do Stage no QLab",
      stageNameFor: "Stage para {language}",
      stageOther: "+ Outro nome de Stage…",
      stageNameHelp: "Tem de ser exatamente igual ao nome do Stage no QLab.",
      stageUnsavedHint: "Guarde o workspace no QLab para escolher entre os seus Stages, ou escreva o nome.",
      stageMissing:
        "Este Stage ainda não está no workspace guardado. Crie-o no QLab e guarde antes de arrastar.",
      unpatched: "Não atribuir Stage e escolhê-lo mais tarde no QLab",
      stageHelpUnpatched: "As Text cues são colocadas sem Stage; escolha-o no QLab.",
      layer: "Camada",
      layerHelp:
        "Se o Stage também mostrar vídeo ou imagens, ponha as legendas numa camada superior; caso contrário, ficam tapadas.",
      shown: "Visíveis",
      hidden: "Ocultos",
      search: "Procurar legendas",
      selected: "Seleção: {n}",
      sendSelected: "Enviar para o QLab…",
      selectAll: "Selecionar tudo",
      previousPage: "200 anteriores",
      nextPage: "200 seguintes",
      statusCurrent: "No QLab",
      statusOutdated: "Por atualizar",
      statusMissing: "Por colocar",
      statusDuplicate: "Colocada duas vezes",
      accessibilityCaption: "Legenda para surdos",
      reasonTranslationMissing: "Falta a tradução",
      reasonEmptyText: "Sem texto de legenda",
      selectFirst: "Clique para selecionar legendas (uma ou várias) e arraste-as juntas para o QLab",
      updateSelected: "Atualizar a seleção ({n}) no QLab",
      dragUnsupported: "Não é possível arrastar. Envie as legendas selecionadas para o QLab.",
      dragHint: "Mantenha premida uma legenda selecionada e arraste-a para o QLab",
      dragNew: "Novas: {n}",
      dragAlsoUpdate: "Já no QLab, atualizadas depois de largar: {n}",
      preparing: "A preparar o arrasto…",
      stageSaveToDrag:
        "O QLab tem alterações por guardar. Guarde o workspace no QLab (⌘S) e clique em «Atualizar» para arrastar com este Stage.",
      dropNotVerified:
        "Não foi possível confirmar se as legendas chegaram. Verifique no QLab antes de tentar novamente.",
      transferWorking: "A preparar as legendas e as ligações ao GO…",
      transferFinishing: "A concluir a importação no QLab…",
      transferCancelling: "A parar depois do passo atual…",
      verifying: "A verificar no QLab as legendas recebidas ({n})…",
      transferHint: "Mantenha as duas apps abertas até ao fim, mesmo que as legendas já apareçam no QLab.",
      placedResult: "Novas legendas colocadas: {a}. Atualizadas no lugar: {u}.",
      updatedResult: "Legendas atualizadas no lugar: {u}.",
      sendNeedsAnchor:
        "No QLab, selecione a cue a seguir à qual devem ficar as novas legendas (ou utilize uma cue list vazia) e envie de novo.",
      forceApply: "Aplicar todas as definições da app…",
      forceWarning:
        "Substituir o texto, os idiomas, a apresentação, o Stage, a camada e a reprodução de todas as legendas importadas de «{show}» em «{workspace}» pelas definições da app? Os nomes das cues, as notas do operador e as outras cues mantêm-se.",
      noQlab: "Abra o ficheiro do espetáculo no QLab e clique em «Atualizar».",
      automationDenied:
        "Permita que o Orrivane Cue Vezevod controle o QLab em Definições do Sistema → Privacidade e segurança → Automatização e clique em «Atualizar».",
      cancelled: "Cancelado. Verifique no QLab se já foram enviadas legendas.",
      syncRequired: "Sincronize de novo este espetáculo para guardar as suas cues do QLab neste Mac.",
      cueConflict:
        "Algumas cues de legendas estão duplicadas no QLab, ou a sua estrutura ou os seus tempos mudaram. Verifique-as no QLab ou selecione outras legendas para atualizar.",
      failed: "Não foi possível concluir a operação. Clique em «Atualizar» e tente novamente.",
      languages: "Idiomas",
      language2: "Segundo idioma",
      language3: "Terceiro idioma",
      none: "—",
      working: "Em curso…",
      followOn: "A app segue o GO do QLab",
      followWaiting: "A app passa a seguir quando o QLab e o Orrivane Cue Vezevod estiverem prontos.",
      manualOn: "Manual: o GO do QLab não faz avançar os telemóveis.",
      followIntro:
        "Depois de Go Live, o Orrivane Cue Vezevod segue automaticamente o GO do QLab quando tudo isto estiver pronto:",
      checkCues: "As legendas no QLab estão atualizadas",
      checkLive: "O espetáculo está em Live",
      checkBlackoutOff: "O blackout não está ativo",
      checkReceiver:
        "O Orrivane Cue Vezevod consegue escutar o QLab (outra app pode estar a utilizar a ligação ao QLab)",
      checkPhonesSynced: "Os telemóveis estão sincronizados",
      switchManual: "Passar a manual",
      resumeFollow: "Voltar a seguir o QLab",
      lastGo: "Último GO: {cue}",
      consoleLocked:
        "O QLab conduz o espetáculo. Para dar as cues a partir daqui, abra «QLab ativado» em baixo e clique em «Passar a manual».",
      title: "QLab",
    },
    displaySettings: {
      title: "Apresentação das legendas no QLab",
      apply: "Aplicar",
      preview: "Antevisão da disposição",
      resetPosition: "Repor posição",
      alignment: "Alinhamento do texto",
      help: "As posições são percentagens a partir do canto superior esquerdo. Para as legendas já existentes, utilize «{forceApply}».",
      clipping: "O texto perto da margem pode ficar cortado. Ajuste a posição ou o tamanho.",
    },
    linkFolder: {
      required:
        "Escolha Pública ou outra pasta partilhada para a ligação local ao QLab e atualize. Não são guardadas legendas nem credenciais da nuvem.",
    },
  },
  updates: {
    panel: {
      softwareUpdates: "Atualizações",
      checkUpdates: "Procurar atualizações",
      checkingUpdates: "A procurar atualizações assinadas…",
      updateCurrent: "Versão atual",
      updateAvailable: "Atualização assinada disponível",
      updateUnavailable: "As atualizações não estão ativadas nesta versão.",
      updateUpToDate: "A app está atualizada.",
      downloadUpdate: "Transferir a atualização verificada",
      downloadRollback: "Transferir a versão assinada anterior",
      downloadingUpdate: "A transferir e a verificar…",
      updateReady: "Atualização verificada, pronta para instalação manual",
      revealUpdate: "Mostrar a atualização verificada",
      updateBlockedLive: "As atualizações estão bloqueadas enquanto houver uma saída de projeção aberta.",
      updateFailed: "Não foi possível verificar a atualização assinada. A app atual não foi alterada.",
    },
    prompts: {
      updateRestartRequired:
        "Não foi possível confirmar que a atualização terminou. Saia da app e volte a abri-la antes de começar um espetáculo. As definições e os espetáculos offline mantêm-se.",
      updatePromptTitle: "Atualização da app disponível",
      updatePromptBody:
        "A versão {version} está pronta. Atualizar e reiniciar agora? As definições e os espetáculos offline mantêm-se.",
      updateAndRestart: "Atualizar e reiniciar",
      installingUpdate: "A atualizar a app… Vai reiniciar quando estiver pronta.",
      updateFailed:
        "Não foi possível concluir a atualização da app. As definições e os espetáculos offline mantêm-se. Pode tentar novamente.",
      rollbackPromptTitle: "Voltar a uma versão anterior da app?",
      rollbackPromptBody:
        "Instalar a versão assinada {version} e reiniciar? As definições atuais e os espetáculos offline mantêm-se. Antes de avançar, a app verifica se esta versão os consegue ler.",
      rollbackAndRestart: "Voltar à versão anterior e reiniciar",
      installingRollback: "A voltar à versão anterior da app… Vai reiniciar quando estiver pronta.",
    },
  },
  system: {
    messages: {
      authCallbackInvalid: "Não foi possível concluir a autorização. Volte à app e tente novamente.",
      authCallbackCancelled:
        "A autorização foi cancelada. Pode fechar esta janela e voltar ao Orrivane Cue Vezevod.",
      authCallbackReceived: "Autorização recebida. Pode fechar esta janela e voltar ao Orrivane Cue Vezevod.",
      startupFailed: "A app não conseguiu arrancar. Contacte o suporte e indique o código {code}.",
      startupDiskFull: "O disco está cheio. Liberte espaço e volte a abrir a app.",
      startupNotWritable:
        "A app não consegue guardar nada na sua pasta. O disco é só de leitura ou não tem permissão.",
      stillStarting: "A app ainda está a iniciar. Isto pode demorar alguns minutos.",
      notResponding:
        "A app já está aberta, mas não responde. Reiniciá-la? Durante um espetáculo, o público vê um ecrã preto até continuar.",
      notRespondingRestart: "Reiniciar",
      notRespondingWait: "Esperar",
      presetFileType: "Preset de projeção do Orrivane Cue",
      moveToApplicationsTitle: "Mover o Orrivane Cue Vezevod para Aplicações?",
      moveToApplicationsDetail:
        "Abra a app a partir da pasta Aplicações para que possa instalar atualizações. Os espetáculos sincronizados e as definições ficam neste Mac.",
      moveToApplicationsConfirm: "Mover para Aplicações",
      moveToApplicationsLater: "Agora não",
      moveToApplicationsExists:
        "Já existe uma cópia do Orrivane Cue Vezevod em Aplicações. Saia desta cópia e abra a que está em Aplicações. Para a substituir, apague primeiro a cópia antiga no Finder.",
      moveToApplicationsManual:
        "Não foi possível mover automaticamente o Orrivane Cue Vezevod. Saia da app, arraste-a para a pasta Aplicações no Finder e abra-a a partir daí.",
    },
    menu: {
      mainWindowLabel: "Abrir a janela principal",
      standard: {
        file: "Ficheiro",
        edit: "Edição",
        view: "Visualização",
        window: "Janela",
        help: "Ajuda",
        closeWindow: "Fechar janela",
        quit: "Sair",
        undo: "Desfazer",
        redo: "Refazer",
        cut: "Cortar",
        copy: "Copiar",
        paste: "Colar",
        selectAll: "Selecionar tudo",
        toggleFullScreen: "Ativar/desativar ecrã inteiro",
        minimize: "Minimizar",
        zoom: "Ampliar/reduzir",
        bringAllToFront: "Trazer tudo para a frente",
      },
    },
    migration: {
      menu: "Importar dados da App Store…",
      offer: "Utilizar as definições e os espetáculos offline da App Store?",
      detail:
        "A cópia da App Store não é alterada. Os dados existentes da app do site ficam numa cópia de segurança. Feche primeiro a app da App Store.",
      grant: "Permitir o acesso aos dados da App Store",
      failed:
        "Não foi possível copiar os dados. Os originais mantêm-se. Tente novamente a partir do menu Ficheiro.",
      blocked: "Termine o espetáculo e feche a projeção antes de importar dados.",
      restart: "Reiniciar para importar os dados da App Store antes de a consola abrir?",
      restartButton: "Reiniciar",
    },
  },
};
