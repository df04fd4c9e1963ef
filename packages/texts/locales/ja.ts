/*
 * Supplies the Japanese wording for the app's screens, from the show list, console and projector
 * settings to QLab, updates and system menus. The module holds one constant of nested plain
 * strings, grouped by screen and then by panel, with no functions and no state that changes. Both
 * imports are type-only, so they vanish at build time and loading this module does not pull in the
 * English one through them. The constant is annotated with Translation applied to Texts, so the
 * compiler checks its shape against a type built from the English module. Names in braces are
 * ordinary characters here, and nothing in this module substitutes them.
 */
import type { Translation } from "../text-table";
import type { Texts } from "./en";

/**
 * Keep brace names exactly as spelled while moving them freely to suit Japanese word order: with a
 * = 3 and u = 2, placedResult should read 新しい字幕を3件配置し、既存の字幕を2件更新しました。 Japanese counters do not
 * change with number, so screenCountSingular and screenCountPlural are deliberately equal. Several
 * messages quote button labels word for word, so edit both together: presetStatus.unsavedChanges
 * repeats savePreset and backToConsole, and console.phones-independent texts such as
 * qlab.page.consoleLocked repeat qlabEnabled and switchManual. By contrast, displaySettings.help
 * takes its label through {forceApply}. The spaces inside summarySeparator are part of the value.
 */
export const ja: Translation<Texts> = {
  common: {
    title: "Orrivane Cue Vezevod",
    live: "Live",
    version: "バージョン",
    cancel: "キャンセル",
    tryAgain: "再試行",
    retry: "再試行",
    later: "後で",
    language: "言語",
    cuesLabel: "キュー",
    stageDirection: "ト書き",
    skipStageDirections: "ト書きを飛ばす",
    hideCharacterNames: "役名を非表示",
    untitledShow: "準備済みの公演",
    noPackage: "このMacに同期した公演はありません",
    noPackageHint:
      "Orrivane Cueにログインし、確定した公演を同期してから、リハーサルまたはLiveを始めてください。",
    actionFailed: "出力の操作を完了できませんでした。",
  },
  navigation: {
    entry: {
      continueShow: "公演を続ける",
      liveSwitchHint: "「{show}」はLive中です。別の公演を開くには、この公演を終了してください。",
      outputSwitchHint:
        "「{show}」の投影ウィンドウが開いています。別の公演を開くには、出力を閉じてください。",
      openLiveConsole: "Liveコンソールを開く",
      prepareQlab: "QLab用のキューを準備",
      goToPrepareQlab: "「QLab用のキューを準備」へ",
      backToShows: "公演一覧に戻る",
    },
    surfaces: {
      console: "コンソール",
      returnToConsole: "コンソールに戻る",
    },
  },
  showList: {
    page: {
      shows: "公演",
      localPackageReady: "このMacで公演の準備完了",
    },
    account: {
      cloudStatus: "Orrivane Cue",
      accountLabel: "アカウント",
      signedOut: "未ログイン",
      signingIn: "ブラウザの応答を待っています",
      connected: "接続済み",
      offline: "オフライン — 同期済みの公演は引き続き使えます",
      expired: "ログインの有効期限が切れました",
      signIn: "Orrivane Cueにログイン",
      signOut: "ログアウト",
      memoryOnly: "キーチェーンを利用できません。アプリを終了すると、クラウドからログアウトします。",
      cloudIntegrationUnavailable:
        "このローカルビルドでは、クラウドへのログインと同期を意図的に無効にしています。",
    },
    signInFailures: {
      auth_timed_out: "ブラウザでのログインが時間切れになりました。ログインをやり直してください。",
      auth_listener_failed:
        "このMacでブラウザからのログインを受け取れませんでした。もう一度試すか、アプリを再起動してください。",
      auth_grant_rejected:
        "1回限りのログインが拒否されたか、期限切れになりました。ログインをやり直してください。",
      auth_service_unavailable: "ログインサービスを一時的に利用できません。後でもう一度お試しください。",
      auth_response_invalid:
        "ログインの応答をこのアプリで処理できませんでした。下のコードをサポートにお知らせください。",
      auth_storage_failed:
        "このMacにログイン情報を安全に保存できませんでした。キーチェーンへのアクセスを確認して、もう一度お試しください。",
      other:
        "ログインを完了できませんでした。もう一度お試しください。解決しない場合は、下のコードをサポートにお知らせください。",
    },
    windowsStorage: {
      memoryOnly: "安全な保存領域を利用できません。アプリを終了すると、クラウドからログアウトします。",
      saveFailed:
        "このPCにログイン情報を安全に保存できませんでした。もう一度試すか、アプリを再起動してください。解決しない場合は、下のコードをサポートにお知らせください。",
      readFailed:
        "このPCに安全に保存されたログイン情報を読み込めませんでした。もう一度試すか、アプリを再起動してください。保存済みの公演に変更はありません。",
    },
    picker: {
      title: "公演を選択",
      hint: "本番の前に字幕を開き、投影の準備をしてください。",
      needsSync: "初めて使う前に字幕を同期してください",
      undeployed: "未公開のプロジェクト",
      refreshPrompt:
        "公演が見つかりませんか？先にOrrivane Cueでプロジェクトを作成し、字幕を準備する必要があるかもしれません。",
      moreActions: "その他の操作",
    },
    cloudShows: {
      refreshCloud: "プロジェクトを再読み込み",
      refreshingCloud: "プロジェクトを再読み込み中…",
      noCloudShows: "利用できるプロジェクトはありません。",
      downloadCloud: "このMacに同期",
      downloadingCloud: "同期して検証中…",
      expiresAt: "有効期限",
      cloudSyncFailed: "クラウドから再読み込みできません。同期済みの公演は、このMacで引き続き使えます。",
      cloudRefreshFailed:
        "プロジェクトを読み込めませんでした。接続を確認して、もう一度「プロジェクトを再読み込み」を押してください。",
      deploymentRequired: "字幕が未公開",
      deploymentRequiredHint: "このプロジェクトを同期する前に、Orrivane Cueで字幕を公開してください。",
      openDeployment: "Orrivane Cueで公開ページを開く",
      readyOnMac: "このMacで準備完了",
      editInLanternquill: "Orrivane Cueで編集",
      updateAvailableRevision: "新しい確定版があります",
      activateUpdate: "更新を確認",
      updateDialogTitle: "新しい確定版に切り替えますか？",
      updateDialogBody:
        "確定版を同期し、検証してから切り替えます。失敗した場合も、同期済みの現在の公演は引き続き使えます。",
      cancelUpdate: "現在の版を維持",
      confirmUpdate: "同期して切り替え",
      pendingDownloadReady:
        "新しい版をダウンロードしました。自動では開きません。公演がLive中でなく、出力が閉じているときに開けます。",
      openPendingDownload: "新しい版を開く",
      pendingDownloadBlocked: "新しい版を開くには、公演を終了し、出力を閉じてください。",
    },
    localCopy: {
      localCacheRecovery:
        "ローカルの公演を開けませんでした。再試行するか、オンラインのときに同期し直してください。保存済みのコピーは削除されていません。",
      localCacheInvalid:
        "保存済みの公演は検証に失敗したため使えません。接続し直して、もう一度同期してください。保存済みのコピーは削除されていません。",
      localCacheWrongDate:
        "このコンピューターの日付が前に戻ったため、保存済みの公演を開けません。今日の日付が正しければ、インターネットに接続してログインしてください。再び開けるようになります。",
      localCacheUpdateRequired:
        "この公演を開くには、Orrivane Cue Vezevodを更新してください。保存済みのデータは残ります。",
    },
    expiredCopy: {
      signin: "このMacにあるコピーは期限切れです。ログインして、公演に新しい版がないか確認してください。",
      refresh:
        "このMacにあるコピーは期限切れです。プロジェクトを再読み込みして、同期し直せるか確認してください。",
      deployment:
        "このMacにあるコピーは期限切れです。Orrivane Cueでこのプロジェクトの公開ページを開いて公開状態を更新し、ここに戻ってプロジェクトを再読み込みしてから同期してください。",
      dashboard:
        "このMacにあるコピーは期限切れで、このアカウントの現在の一覧にも使えるコピーがありません。Orrivane Cueでプロジェクトとその公開状態を確認し、ここに戻ってプロジェクトを再読み込みしてから同期してください。",
    },
    cloudFailures: {
      access:
        "このアカウントには、Orrivane Cue Vezevodでプロジェクトを開く権限がありません。プロジェクトの所有者に権限の確認を依頼してください。",
      service:
        "プロジェクトのサービスを利用できません。後でもう一度お試しください。解決しない場合は、下のコードをサポートに送ってください。",
      contract:
        "サーバーのプロジェクトデータを読み取れません。下のコードをサポートに送り、アプリとサーバーの互換性の確認を依頼してください。",
      network: "プロジェクトのサービスに接続できませんでした。接続を確認して、もう一度お試しください。",
      verification:
        "ダウンロードした公演は検証に失敗しました。このデータは使わず、同期をやり直すか、下のコードをサポートにお知らせください。",
      wrongDate: "このコンピューターの日付と時刻を確認して、もう一度お試しください。",
    },
    offlineAdmission: {
      preparationFailed:
        "この公演をオフラインで使う準備ができませんでした。インターネット接続を確認し、必要なら接続し直してから、もう一度同期してください。解決しない場合は、下のコードをサポートにお知らせください。",
      passwordNotSetUp:
        "DOZのパスワードが設定されていないため、この公演はオフラインで使えません。Orrivane CueでDOZのパスワードを設定し、もう一度公開してください。",
      syncNeeded: "オフラインでのロック解除には同期が必要",
    },
    failures: {
      initialSnapshot:
        "アプリの現在の状態を読み込めませんでした。もう一度お試しください。解決しない場合は、アプリを再起動し、下のコードをサポートにお知らせください。",
      signInRestore:
        "このMacのキーチェーンから、保存済みのログイン情報を読み込めませんでした。再試行して解決しない場合は、キーチェーンへのアクセスを確認するか、アプリを再起動してください。保存済みの公演に変更はありません。",
      signInRollback:
        "ログインをキャンセルしましたが、以前のアカウントを復元できませんでした。同期する前に、もう一度ログインしてください。検証済みのローカルの公演に変更はありません。",
      cacheWrite:
        "ダウンロードした公演を、このMacで使える状態にできませんでした。「準備完了」と表示されている公演を確認してから、もう一度同期してください。",
      externalOpen:
        "ブラウザを開けませんでした。ブラウザでOrrivane Cueを開いてから、もう一度お試しください。",
      packageAdmission:
        "このMacにある公演のコピーは期限切れです。プロジェクトを再読み込みし、公演を同期し直してからDOZを開いてください。",
    },
    password: {
      dozUnlockTitle: "DOZのパスワードを入力",
      dozUnlockBody:
        "DOZのロックを解除すると、この公演の操作を引き継ぎます。クラウドで操作中のオペレーターと交代する場合があります。",
      dozPasswordLabel: "DOZのパスワード",
      dozUnlockButton: "DOZのロックを解除",
      dozPasswordRequired: "続けるには、DOZのパスワードを入力してください。",
      dozPasswordRejected: "DOZのパスワードが正しくありません。もう一度お試しください。",
      dozUnlockUnavailable: "DOZのロックを解除できませんでした。接続を確認して、もう一度お試しください。",
      dozActivationTimeout:
        "公演の操作は許可されましたが、時間内に有効になりませんでした。少し待ってからもう一度お試しください。クラウドのオペレーターは、すでに交代している可能性があります。",
    },
  },
  console: {
    header: {
      operatorLabel: "オペレーター",
      statusConnecting: "接続中...",
      endShow: "公演を終了",
      goLive: "Go Live",
      viewersLabel: "閲覧者:",
      intermission: {
        buttonLabel: "休憩",
        title: "休憩",
        extend: "+5分",
        end: "休憩を終了",
      },
    },
    cuePanel: {
      activeCue: "現在のキュー",
      notStarted: "開始前",
      skippedMarker: "X",
      emptyCueText: "...",
    },
    paging: {
      earlierLines: "これより前のセリフ",
      laterLines: "これより後のセリフ",
      leaveShowBlocked: "先に、公演の終了処理を完了してください。",
      contentUpdateWaiting: "休憩中、またはGo Liveの前に適用してください。",
    },
    cueSearch: {
      noCueMatch: "一致する字幕がありません。セリフの番号か、別の語句でお試しください。",
    },
    previewPanel: {
      previewLabel: "プレビュー",
      mobilePreviewAria: "スマホのプレビュー",
      projectionPreviewAria: "プロジェクターのプレビュー",
      mobileMode: "スマホ",
      projectionMode: "プロジェクター",
      setupRequired: "要設定",
      screensLabel: "スクリーン",
      rotateLabel: "回転",
      preLivePrompt: "「Go Live」で開始",
      audienceHiddenPrompt: "観客に字幕は見えていません - 「Go Live」で開始",
    },
    controlBar: {
      lineLabel: "セリフ",
      jumpPlaceholder: "#",
      jumpAction: "キューへ移動",
      showPreviousLine: "前のセリフを表示",
      lowGlareMode: "コンソールの明るさ",
      previousTitle: "前へ",
      nextTitle: "次へ",
      blackout: "暗転",
      blackoutActiveNotice: "暗転中: 観客に字幕は見えていません",
      cloudBehindNotice: "クラウドが投影より遅れています。",
      resync: "再同期",
      mobileControlsProjectorPreviewNotice:
        "プロジェクターのプレビューは「プロジェクター設定」に従います。ここでの操作はスマホの字幕だけに反映されます。",
    },
    state: {
      cannotSaveHint:
        "このコンピュータに公演を保存できません。ディスクに空きがないか、読み取り専用の可能性があります。",
      calibrationHint:
        "Liveを始める前に、公演または開いている出力の「開始不可」の項目を解決してください。リハーサルの確認項目は任意です。",
      endShowRecoveryWarning:
        "ローカルの公演は終了しましたが、終了処理の完了を確認できませんでした。次に始める前に、接続し直して公演の状態を確認してください。",
      endShowLocalRecoveryWarning:
        "公演の終了は完了していません。このMacに終了の記録を保存できなかったため、Viewerはまだ終了していません。アプリを閉じたり別の公演を始めたりする前に、もう一度「公演を終了」を押してください。 · DODAZEZEV_END_LOCAL_RECOVERY_WRITE_FAILED",
    },
    shortcuts: {
      nextCue: "GO / 次へ",
      shortcutConflict: "このキーは、別の操作に割り当て済みです。",
      shortcutDone: "完了",
      shortcutLiveLocked: "ショートカットを変更するには、公演を終了してください。",
      shortcutPressKey: "キーを押してください…",
      shortcutRestoreDefaults: "デフォルトに戻す",
      shortcutSaveFailed: "このショートカットは今回だけ使えますが、保存できませんでした。",
      shortcutSettings: "キーボードショートカット",
      shortcutSettingsHint:
        "操作を選択してから、文字、数字、矢印、またはナビゲーションキーを1つだけ、修飾キーなしで押してください。",
      shortcutUnsupported:
        "文字、数字、矢印、またはナビゲーションキーを1つだけ、修飾キーなしで使ってください。",
    },
    footer: {
      qlabActiveOptionsHint:
        "QLabで制御中です。DOZの字幕オプションを変更するには、QLab制御を停止するか、QLabとの接続を切断してください。",
      qlabOpenControl: "QLab制御を開く",
      qlabEnabledHint:
        "この公演ではQLab制御が有効です。QLabからDOZを操作するには、ローカルのQLab接続を開始してください。",
      qlabEnabled: "QLab有効",
      beta: "ベータ",
      pageUpKey: "Page Up",
      pageDownKey: "Page Down",
      spaceKey: "スペース",
    },
    startPerformance: {
      title: "本番を開始",
      connectBody:
        "観客のスマホと接続してから開始するか、このMacだけで開始してください。このMacだけの場合、スマホの字幕は進みません。",
      localBody: "観客のスマホと接続できません。このMacだけで開始しますか？スマホの字幕は進みません。",
      connectAndStart: "接続して開始",
      startLocal: "このMacだけで開始",
      notReady: "観客のスマホとの接続がまだできていません。もう一度試すか、このMacだけで開始してください。",
    },
    phones: {
      closeAudiencePanel: "観客用パネルを閉じる",
      audienceUrlLabel: "観客用URL",
      copyAudienceUrl: "URLをコピー",
      audienceUrlCopied: "コピーしました",
      showAudienceQr: "QRコードを表示",
      hideAudienceQr: "QRコードを非表示",
      audienceQrLabel: "観客用QRコード",
      audienceQrTooLong: "このURLは長すぎるため、QRコードにできません。",
      openAudienceLinks: "Orrivane Cueで観客用リンクを見る",
      phoneDelivery: "観客用URLとQRコード",
      phoneDisconnected: "未接続",
      phoneConnecting: "接続中…",
      phoneConnected: "接続済み",
      phoneOffline: "オフライン — ローカルの投影は続いています",
      phoneReplaced: "別のオペレーターが操作を引き継ぎました",
      phoneAhead: "スマホが先に進んでいます",
      phoneOutdated: "より新しい字幕が必要です",
      connectPhones: "観客のスマホと接続",
      reconnectPhones: "観客のスマホと再接続",
      disconnectPhones: "観客のスマホとの接続を切断",
      resyncPhones: "現在の状態を送信",
      resyncNeeded: "クラウドと再同期する前に、ローカルの現在の状態を確認する必要があります。",
      resyncPublishing: "現在の状態を送信中…",
      resyncCloudAhead:
        "スマホの字幕のほうが先に進んでいます。ローカルのキューを進めてから再同期してください。",
      cloudAck: "クラウドのキュー",
      viewerLiveAcknowledged: "ViewerでLiveを確認済み",
      viewerLivePending: "ViewerでのLiveの確認待ち",
      cloudDelivery: "観客用URLとQRコード",
    },
    audienceLink: {
      checking: "観客用URLを確認中…",
      unverified:
        "現在の観客用URLを確認できません。インターネットに接続して再試行してください。ローカルの操作は引き続き使えます。",
      unavailable:
        "この公演には有効な観客用URLがありません。プロジェクトを再読み込みして、新しく公開されていないか確認してください。",
    },
    subtitleUpdates: {
      historyUnavailable:
        "この公演には操作の履歴がないため、字幕を安全に更新できませんでした。現在の字幕と操作は引き続き使えます。本番の後に公演を終了し、公開し直してから字幕を更新してください。",
      regionLabel: "字幕の更新",
      title: "字幕を更新",
      closeLabel: "字幕の更新を閉じる",
      updating: "字幕を更新中…",
      applied: "字幕を更新しました。",
      waiting: "操作の復旧を待っています…",
      recovering: "操作を復旧中…",
      retrying: "自動で再試行しています。操作は一時停止中です。",
      paused: "操作は一時停止中です。",
      newer: "さらに新しい字幕があります。この更新を確認してください。",
      retained: "更新できませんでした。これまでの字幕をそのまま使っています。",
      checkFailed: "更新の有無を確認できませんでした。",
      confirm: "DOZとViewerを今すぐ更新しますか？操作が少しの間止まります。",
      none: "更新はありません。",
      close: "閉じる",
      review: "最新の更新を確認",
      apply: "更新を適用",
    },
    runtime: {
      previewUnavailableTitle: "DOZのプレビューを表示できません",
    },
    quitting: {
      quitLiveTitle: "投影出力が開いたままです",
      quitLiveBody:
        "アプリを終了すると、ローカルの出力がすべて止まります。会場の安全を確認してから「暗転してアプリを終了」を選択してください。",
      cancelQuit: "出力を続ける",
      blackoutAndQuit: "暗転してアプリを終了",
    },
  },
  projectorSettings: {
    shared: {
      languageLocked: "出力の言語は、同期した公演で決まっています。",
      title: "プロジェクター設定",
      summary: "リハーサルの前に、プロジェクターのプリセットを設定してください。",
      screenLabels: {
        a: "スクリーンA",
        b: "スクリーンB",
        c: "スクリーンC",
      },
      sections: {
        calibrationTests: "調整テスト",
        position: "位置",
        basicSetup: "基本設定",
        advancedSettings: "詳細設定",
        diagnostics: "診断",
      },
      labels: {
        custom: "カスタム",
        screenShape: "スクリーンの形",
        width: "幅",
        height: "高さ",
        fontFamily: "フォント",
        textSize: "フォントサイズ",
        weight: "太さ",
        shadow: "影",
        maxLines: "最大行数",
        lineHeight: "行の高さ",
        safeArea: "セーフエリア",
        maxWidth: "最大幅",
        outline: "縁取り",
        textColor: "テキストの色",
        backgroundColor: "背景の色",
        blackoutColor: "暗転の色",
        speakerNames: "役名",
        stageDirections: "ト書き",
        vertical: "縦の位置",
        horizontal: "横の位置",
        fineTune: "微調整",
        safeMode: "セーフモード",
        previewCue: "プレビュー中のキュー {position}",
        emptyCueMode: "空のキューの表示",
      },
      actions: {
        savePreset: "プリセットを保存",
        downloadPreset: "プリセットをエクスポート",
        uploadPreset: "プリセットをインポート",
        showTestCard: "テストパターンを表示",
        testCurrentCue: "現在のキューをテスト",
        testBlackout: "暗転をテスト",
        auto: "自動",
        longestSentence: "最も長い文",
        previousCue: "前のキュー",
        nextCue: "次のキュー",
        restoreShowPreset: "公演のプリセットに戻す",
        testCard: "テストパターン",
        moveSubtitlesUp: "字幕を上へ移動",
        moveSubtitlesLeft: "字幕を左へ移動",
        moveSubtitlesRight: "字幕を右へ移動",
        moveSubtitlesDown: "字幕を下へ移動",
      },
      position: {
        top: "上",
        middle: "中央",
        bottom: "下",
        left: "左",
        center: "中央",
        right: "右",
      },
      options: {
        off: "なし",
        soft: "弱",
        strong: "強",
        thin: "細",
        medium: "中",
        show: "表示",
        hide: "非表示",
        blank: "空白",
        standby: "スタンバイ",
        blackout: "暗転",
      },
      recovery: {
        backWithoutSaving: "保存せずに戻る",
        backWithoutProjectorReady: "プロジェクターなしで戻る",
        savingBackToConsole: "保存中...",
        backWithoutSavingTooltip: "プロジェクター設定を保存せずにコンソールに戻ります。",
        backWithoutProjectorReadyTooltip: "プロジェクターの字幕を有効にせずにコンソールに戻ります。",
        returnWithoutSavingAvailable: "設定は保存されませんでした。",
        projectorNotReadyStayInSettings:
          "プロジェクターの字幕の準備ができていません。この画面のまま、もう一度保存してください。",
      },
    },
    editor: {
      screenProfiles: {
        sixteenNineProjector: {
          label: "16:9プロジェクター",
          summary: "中央に配置し、字幕を2行で収める幅です。",
        },
        fourThreeProjector: {
          label: "4:3プロジェクター",
          summary: "古いプロジェクターに合わせて、左右の余白を広めにとります。",
        },
        ultrawide: {
          label: "ウルトラワイド",
          summary: "横に長いスクリーンのために、1行を短めにします。",
        },
        ledStrip: {
          label: "電光掲示板",
          summary: "細長い電光掲示板に、字幕を2行で表示します。",
        },
        custom: {
          label: "カスタム",
          summary: "詳細設定で手動調整します。",
        },
        customWithSize: "カスタム {width}x{height}",
      },
      fontFamilies: {
        systemSans: "システム（ゴシック体）",
        systemSerif: "システム（明朝体）",
        systemMono: "システム（等幅）",
        cjkFallback: "日中韓フォント",
      },
      fontWeights: {
        regular: "標準",
        medium: "中字",
        semibold: "中太",
        bold: "太字",
      },
      presetStatus: {
        savedInThisBrowser: {
          detail: "このデバイスで準備完了。",
        },
        unsavedChanges: {
          detail: "この画面を離れる前に「プリセットを保存」か「保存してコンソールに戻る」を押してください。",
        },
        notSaved: {
          detail: "この設定でよければ保存してください。",
        },
      },
      sections: {
        livePreview: "Liveプレビュー",
        screen: "スクリーン",
        text: "テキスト",
      },
      labels: {
        customColorAriaLabel: "{label}: カスタム",
        projectionSubtitles: "プロジェクターの字幕:",
        presetName: "プリセット名",
        presetStatus: "プリセットの状態",
        safeModePrefix: "セーフモード:",
        focusedPreview: "選択中のプレビュー",
        clickToFocus: "クリックして選択",
        blackoutPreviewAria: "{label}: 暗転のプレビュー",
        safeAreaSummary: "{profile} / セーフエリア{percent}%",
        subtitleAreaSummary: "字幕の範囲: {vertical} / {align} / X {x} / Y {y}",
        cuePosition: "キュー {position}",
        fineTuneReadout: "X {x} / Y {y}",
        screens: "スクリーン",
        screenCountSingular: "{count}面",
        screenCountPlural: "{count}面",
        screenSettings: "スクリーンの設定",
        editScreen: "編集するスクリーン",
        screenLanguageSummary: "{label}: {language}",
        summarySeparator: " / ",
        textSizePx: "フォントサイズ（px）",
      },
      actions: {
        disableProjection: "プロジェクター出力をオフ",
        backToConsole: "保存してコンソールに戻る",
        showSafeAreaGuide: "セーフエリアの枠を表示",
        resetOffset: "微調整をリセット",
        unifiedSettings: "共通の設定",
        perScreenSettings: "スクリーンごとの設定",
        copySettingsFrom: "別のスクリーンの設定をコピー",
        applyCopyToScreen: "{label}に設定を適用",
        selectSourceForScreen: "{label}へのコピー元を選択",
        restoreBasicDefaults: "基本設定をデフォルトに戻す",
        restoreAdvancedDefaults: "詳細設定をデフォルトに戻す",
      },
      tooltips: {
        disableProjection: "プロジェクター出力をオフにして、コンソールに戻ります。",
        backToConsole: "プロジェクター設定を保存して、コンソールに戻ります。",
        savePreset: "このプロジェクター設定をこのデバイスに保存します。",
        downloadPreset:
          "バックアップや別のコンピューターのために、プロジェクターのプリセットをファイルに書き出します。",
        uploadPreset:
          "プロジェクターのプリセットファイルを読み込みます。設定を確認してから保存してください。",
        safeMode:
          "プロジェクターの文字を読みやすく保ちます。あえて多くの行を使う長文のページでは、オフにしてください。",
        restoreBasicDefaults: "編集中の対象の、スクリーンの形、テキスト、位置をデフォルトに戻します。",
        restoreAdvancedDefaults:
          "編集中の対象の、色、セーフエリア、行の高さ、縁取り、表示内容の設定をデフォルトに戻します。",
      },
      warnings: {
        safeModeLongCue: "長すぎるキューがあります。キューを分けるか、セーフモードをオフにしてください。",
        longCueCount: "長すぎるキュー：{count}。",
        safeModeSmallText: "{size}px未満の文字は読みにくい場合があります。",
        nearSafeAreaEdge: "セーフエリアの端付近",
      },
      help: {
        eachScreenOpensWindow: "スクリーンごとに投影ウィンドウが開きます。",
        unifiedAppliesToAllScreens:
          "共通の設定で変えた形とスタイルは、有効なスクリーンすべてに反映されます。",
        onlyOneScreenEdited: "一度に編集できるスクリーンは1面だけです。",
        safeModeFixesTwoLines: "セーフモードでは2行に固定されます。",
        longTextAllowsLines: "長文モードでは1-50行まで設定できます。",
      },
      statusMessages: {
        unsavedPreviewChanges: "プレビューに未保存の変更があります",
      },
    },
    readiness: {
      showReadiness: "本番の準備",
      readinessBlocked: "開始不可",
      readinessWarning: "リハーサルでの確認が必要",
      readinessReady: "準備完了",
      packageValidated: "確定した公演を検証済み",
      encryptedCacheReady: "暗号化されたオフラインコピーの読み込みを確認済み",
      languagesMaterialized: "選択した出力言語がすべて揃っている",
      outputsMapped: "設定した出力をすべてディスプレイに割り当て済み",
      outputsHealthy: "出力は正常で、復旧待ちなし",
      viewportFitPassed: "すべての映像が割り当て先の画面に収まっている",
      recoveryLedgerWritable: "復旧用の記録をローカルに保存できる",
      sleepProtectionReady: "ディスプレイのスリープ防止が有効",
      testCardPassed: "すべての出力でテストパターンを確認済み",
      testCuePassed: "すべての出力でテスト用キューを確認済み",
      blackoutRoundTripPassed: "すべての出力で暗転と復帰を確認済み",
    },
    scale: {
      sourceCanvas: "基準サイズ",
      previewScale: "プレビューの倍率",
      outputScale: "投影の倍率",
      outputClosed: "出力は閉じています",
      scalingHint:
        "フォントサイズはこの基準サイズに対する値です。ウィンドウの大きさを変えると映像全体が拡大・縮小され、フォントの設定は変わりません。",
      autoSaved: "すべての設定をこのデバイスに自動保存しました",
      savingSettings: "設定を保存中…",
      saveSettingsFailed: "設定を保存できませんでした。もう一度「プリセットを保存」を押してください。",
    },
  },
  outputs: {
    windows: {
      safety: "投影出力は黒画面で始まり、クラウドの状態に左右されません。",
      output: "投影出力",
      display: "ディスプレイ",
      primary: "メイン",
      openOutput: "投影ウィンドウを開く",
      closeOutput: "出力を閉じる",
      outputOpen: "出力中 — 安全な黒画面",
      outputClosed: "未出力",
      notReady: "準備未完了",
      ready: "準備完了",
      reactivate: "再開",
      outputCueVisible: "出力中 — キューを表示",
      outputStandbyVisible: "出力中 — スタンバイを表示",
      outputTestCardVisible: "出力中 — テストパターンを表示",
    },
    problems: {
      recoveryBlack:
        "問題のあった出力を、同じディスプレイに安全な黒画面で開き直しました。確認してから「再開」を押してください。",
      displayRemoved:
        "割り当てたディスプレイが外れました。出力はほかのディスプレイに移していません。接続し直して、必ず表示を確認してください。",
      displayInUse: "このディスプレイは、別の投影出力で使用中です。ほかのディスプレイを選択してください。",
      outputFailed: "問題のあった出力を安全に停止しました。開き直して確認してから「再開」を押してください。",
      outputOverflow: "開始不可 — 字幕が安全な表示範囲に収まっていません",
    },
    availability: {
      enableScreen: "「基本設定」でこのスクリーンを有効にしてください。",
      closeBeforeChangingDisplay: "ディスプレイを変更するには、この出力を閉じてください。",
      chooseDisplay: "ディスプレイを接続するか、使えるディスプレイを選択してください。",
      alreadyOpen: "この出力はすでに開いています。",
    },
  },
  projectionWindow: {
    picture: {
      testCardLabel: "テストパターン",
      testCardText: "投影テストパターン",
      standbyShortText: "スタンバイ",
      standbyText: "投影スタンバイ中",
    },
    toolbar: {
      transparent: "透明",
      transparentHint:
        "このディスプレイのほかの映像に、字幕だけを重ねて表示します。ウィンドウが一瞬開き直します。",
      transparentLive: "Live中は使えません",
      transparentUnsupported: "このデスクトップ環境では透明なウィンドウを表示できません。",
      white: "白",
      yellow: "黄",
      cyan: "シアン",
      black: "黒",
      custom: "カスタム…",
      windowTitle: "Orrivane Cue Vezevodの投影出力",
      controlsLabel: "投影ウィンドウの操作",
      moveWindow: "投影ウィンドウを移動",
      moveHint: "ここを選択して矢印キーを押すと、ウィンドウがこのディスプレイの中で少しずつ動きます。",
      decreaseTextSize: "文字を小さく",
      increaseTextSize: "文字を大きく",
      resetPosition: "リセット",
      resetPositionHint: "位置をリセット（フォントサイズはそのまま）",
      toggleFullscreen: "全画面表示を切り替え",
      closeWindow: "投影ウィンドウを閉じる",
    },
  },
  qlab: {
    page: {
      subtitle:
        "字幕をQLabにドラッグしてください。本番中は、QLabのGOのたびに、Orrivane Cue Vezevodが観客のスマホの字幕を進めます。",
      workspace: "QLabワークスペース",
      refresh: "再読み込み",
      checking: "QLabを確認中…",
      workspaceHint: "別のワークスペースを使うには、QLabで開いてから「再読み込み」を押してください。",
      notEditable: "先にQLabを停止し、このワークスペースをEditモードに切り替えてください。",
      stageUnknown:
        "この名前のStageはQLabにありません。別のStageを選ぶか、QLabで作成してから、もう一度送信してください。",
      cuesSelected:
        "字幕の送信中にQLabでキューが選択されました。キューは元の場所に戻っています。もう一度送信し、終わるまでQLabを操作しないでください。",
      numberTaken:
        "この字幕のキュー番号は、QLabの別のキューですでに使われています。QLabでその番号を変更または削除してから、もう一度送信してください。",
      languagesOverlap: "言語ごとに別のStageを指定するか、同じStageでは別の位置を指定してください。",
      enableHint:
        "QLabのGOでスマホの字幕を進めるには、Webの「Deployment Tessery」でこの公演のQLab制御を有効にしてください。",
      liveLocked: "公演がLive中のため、QLabの字幕は変更できません。",
      license:
        "GOでスマホの字幕を進めるScript cueの実行には、QLabのライセンスが必要です。ライセンスがなくても字幕は配置できますが、スマホの字幕は進みません。",
      inQlab: "QLabに{n}件",
      outdated: "要更新{n}件",
      duplicate: "重複{n}件",
      missing: "未配置{n}件",
      updateAll: "QLabの字幕をすべて更新",
      upToDate: "QLabの字幕は最新です",
      cannotCheck: "QLabにある字幕を確認できませんでした。再読み込みして、もう一度お試しください。",
      format: "QLabへの配置形式:",
      change: "変更",
      routing: "複数の言語がある場合",
      sameStage: "1つのStageで上下に配置",
      separateStages: "言語ごとに別のStage",
      qlabStageLabel: "Stage",
      stageName: "QLabのStage名",
      stageNameFor: "{language}のStage",
      stageOther: "+ 別のStage名…",
      stageNameHelp: "QLabのStage名と完全に一致させてください。",
      stageUnsavedHint:
        "QLabでワークスペースを保存すると、Stageを選択できます。名前を入力することもできます。",
      stageMissing:
        "このStageは、保存済みのワークスペースにまだありません。ドラッグする前に、QLabで作成して保存してください。",
      unpatched: "Stageを割り当てず、後からQLabで設定する",
      stageHelpUnpatched: "Text cueはStageなしで配置されます。StageはQLabで選択してください。",
      layer: "レイヤー",
      layerHelp:
        "同じStageにビデオや画像も表示する場合は、字幕のレイヤーをそれらより上にしてください。下にあると字幕が隠れます。",
      shown: "表示",
      hidden: "非表示",
      search: "字幕を検索",
      selected: "{n}件を選択中",
      sendSelected: "QLabに送信…",
      selectAll: "すべて選択",
      previousPage: "前の200件",
      nextPage: "次の200件",
      statusCurrent: "QLabにあり",
      statusOutdated: "要更新",
      statusMissing: "未配置",
      statusDuplicate: "重複",
      accessibilityCaption: "バリアフリー字幕",
      reasonTranslationMissing: "翻訳がありません",
      reasonEmptyText: "字幕のテキストがありません",
      selectFirst: "字幕をクリックして選択し（複数可）、まとめてQLabにドラッグしてください",
      updateSelected: "選択中の{n}件をQLabで更新",
      dragUnsupported: "ドラッグは使えません。代わりに、選択した字幕をQLabに送信してください。",
      dragHint: "選択した字幕を押したまま、QLabにドラッグしてください",
      dragNew: "新規{n}件",
      dragAlsoUpdate: "QLabにある{n}件はドロップ後に更新されます",
      preparing: "ドラッグを準備中…",
      stageSaveToDrag:
        "QLabに未保存の変更があります。このStageでドラッグするには、QLabでワークスペースを保存し（⌘S）、「再読み込み」を押してください。",
      dropNotVerified: "ドロップの結果を確認できませんでした。やり直す前に、QLabを確認してください。",
      transferWorking: "字幕とGOの連動を準備中…",
      transferFinishing: "QLabへの読み込みを仕上げています…",
      transferCancelling: "現在の処理が終わりしだい停止します…",
      verifying: "QLabに届いた字幕{n}件を確認中…",
      transferHint: "QLabに字幕が表示されていても、完了するまで両方のアプリを開いたままにしてください。",
      placedResult: "新しい字幕を{a}件配置し、既存の字幕を{u}件更新しました。",
      updatedResult: "既存の字幕を{u}件更新しました。",
      sendNeedsAnchor:
        "QLabで、新しい字幕の直前に来るキューを選択し（または空のcue listを使い）、もう一度送信してください。",
      forceApply: "アプリの設定をすべて適用…",
      forceWarning:
        "「{workspace}」に読み込んだ「{show}」のすべての字幕について、テキスト、言語、表示、Stageとレイヤー、再生の設定をアプリの設定で置き換えますか？キューの名前、オペレーターのメモ、ほかのキューは変わりません。",
      noQlab: "QLabで公演のファイルを開いてから、再読み込みしてください。",
      automationDenied:
        "「システム設定」→「プライバシーとセキュリティ」→「オートメーション」で、Orrivane Cue VezevodによるQLabの制御を許可してから、再読み込みしてください。",
      cancelled: "キャンセルしました。すでに送信された字幕がないか、QLabを確認してください。",
      syncRequired: "QLab用のキューをこのMacに保存するため、この公演をもう一度同期してください。",
      cueConflict:
        "QLabの字幕キューの一部が重複しているか、構成やタイミングが変更されています。QLabで確認するか、更新する字幕を選び直してください。",
      failed: "操作を完了できませんでした。再読み込みして、もう一度お試しください。",
      languages: "言語",
      language2: "第2言語",
      language3: "第3言語",
      none: "—",
      working: "処理中…",
      followOn: "アプリはQLabのGOに追従しています",
      followWaiting: "QLabとOrrivane Cue Vezevodの準備ができると、アプリが追従を始めます。",
      manualOn: "手動: QLabのGOではスマホの字幕は進みません。",
      followIntro: "Go Liveの後、次の準備が整うと、Orrivane Cue Vezevodは自動でQLabのGOに追従します。",
      checkCues: "QLabの字幕が最新",
      checkLive: "公演がLive中",
      checkBlackoutOff: "暗転がオフ",
      checkReceiver:
        "Orrivane Cue VezevodがQLabから受信できる（別のアプリがQLabとの接続を使っている可能性があります）",
      checkPhonesSynced: "スマホと同期済み",
      switchManual: "手動に切り替え",
      resumeFollow: "QLabへの追従を再開",
      lastGo: "最後のGO: {cue}",
      consoleLocked:
        "QLabが公演を進行中です。ここから操作するには、下の「QLab有効」を開いて「手動に切り替え」を押してください。",
      title: "QLab",
    },
    displaySettings: {
      title: "QLabの表示設定",
      apply: "適用",
      preview: "レイアウトのプレビュー",
      resetPosition: "位置をリセット",
      alignment: "テキストの配置",
      help: "位置は左上からの割合（%）です。既存の字幕に反映するには「{forceApply}」を使ってください。",
      clipping: "端に近い文字は切れることがあります。位置かサイズを調整してください。",
    },
    linkFolder: {
      required:
        "ローカルQLab接続用に「パブリック」などの共有フォルダを選び、再読み込みしてください。字幕やクラウドのログイン情報は保存されません。",
    },
  },
  updates: {
    panel: {
      softwareUpdates: "ソフトウェアの更新",
      checkUpdates: "更新の有無を確認",
      checkingUpdates: "署名済みの更新情報を確認中…",
      updateCurrent: "現在のバージョン",
      updateAvailable: "署名済みの更新があります",
      updateUnavailable: "このビルドでは更新機能が無効です。",
      updateUpToDate: "このアプリは最新です。",
      downloadUpdate: "検証済みの更新をダウンロード",
      downloadRollback: "以前の署名済みバージョンをダウンロード",
      downloadingUpdate: "ダウンロードして検証中…",
      updateReady: "検証済みの更新を手動でインストールできます",
      revealUpdate: "検証済みの更新を表示",
      updateBlockedLive: "投影出力が開いている間は更新できません。",
      updateFailed: "署名済みの更新を検証できませんでした。現在のアプリに変更はありません。",
    },
    prompts: {
      updateRestartRequired:
        "更新の完了を確認できませんでした。公演を始める前に、アプリを終了して開き直してください。設定とオフラインの公演は残ります。",
      updatePromptTitle: "アプリの更新があります",
      updatePromptBody:
        "バージョン{version}の準備ができました。今すぐ更新して再起動しますか？設定とオフラインの公演は残ります。",
      updateAndRestart: "更新して再起動",
      installingUpdate: "アプリを更新中… 準備ができると再起動します。",
      updateFailed:
        "アプリの更新を完了できませんでした。設定とオフラインの公演は残っています。もう一度お試しください。",
      rollbackPromptTitle: "以前のバージョンに戻しますか？",
      rollbackPromptBody:
        "署名済みのバージョン{version}をインストールして再起動しますか？現在の設定とオフラインの公演は残ります。このバージョンで読み込めるかどうかを、アプリが事前に確認します。",
      rollbackAndRestart: "以前のバージョンに戻して再起動",
      installingRollback: "以前のバージョンに戻しています… 準備ができると再起動します。",
    },
  },
  system: {
    messages: {
      authCallbackInvalid: "認証を完了できませんでした。アプリに戻って、もう一度お試しください。",
      authCallbackCancelled:
        "認証をキャンセルしました。このウィンドウを閉じて、Orrivane Cue Vezevodに戻ってください。",
      authCallbackReceived:
        "認証を受け付けました。このウィンドウを閉じて、Orrivane Cue Vezevodに戻ってください。",
      startupFailed: "アプリを起動できませんでした。コード{code}をサポートにお知らせください。",
      startupDiskFull: "ディスクに空きがありません。空き容量を増やしてから、アプリを開き直してください。",
      startupNotWritable:
        "アプリのフォルダに何も保存できません。ディスクが読み取り専用か、アクセス権がありません。",
      stillStarting: "アプリはまだ起動中です。数分かかることがあります。",
      notResponding:
        "アプリはすでに開いていますが、応答していません。再起動しますか？公演中は、再開するまで客席の画面が黒になります。",
      notRespondingRestart: "再起動",
      notRespondingWait: "待機",
      presetFileType: "Orrivane Cue投影プリセット",
      moveToApplicationsTitle: "Orrivane Cue Vezevodを「アプリケーション」フォルダに移動しますか？",
      moveToApplicationsDetail:
        "更新をインストールできるように、アプリは「アプリケーション」フォルダから起動してください。同期済みの公演と設定は、このMacに残ります。",
      moveToApplicationsConfirm: "「アプリケーション」に移動",
      moveToApplicationsLater: "今はしない",
      moveToApplicationsExists:
        "「アプリケーション」フォルダには、すでにOrrivane Cue Vezevodがあります。このアプリを終了し、「アプリケーション」にあるほうを開いてください。置き換えるには、先にFinderで古いほうを削除してください。",
      moveToApplicationsManual:
        "Orrivane Cue Vezevodを自動で移動できませんでした。アプリを終了し、Finderで「アプリケーション」フォルダにドラッグしてから、そこから開いてください。",
    },
    menu: {
      mainWindowLabel: "メインウィンドウを開く",
      standard: {
        file: "ファイル",
        edit: "編集",
        view: "表示",
        window: "ウィンドウ",
        help: "ヘルプ",
        closeWindow: "ウィンドウを閉じる",
        quit: "終了",
        undo: "取り消す",
        redo: "やり直す",
        cut: "カット",
        copy: "コピー",
        paste: "ペースト",
        selectAll: "すべてを選択",
        toggleFullScreen: "全画面表示を切り替え",
        minimize: "しまう",
        zoom: "拡大/縮小",
        bringAllToFront: "すべてを手前に移動",
      },
    },
    migration: {
      menu: "App Store版のデータをインポート…",
      offer: "App Store版の設定とオフラインの公演を使いますか？",
      detail:
        "App Store版のデータは変更されません。Webサイト版の既存のデータはバックアップに残ります。先にApp Store版のアプリを終了してください。",
      grant: "App Store版のデータへのアクセスを許可",
      failed:
        "データをコピーできませんでした。元のデータは残っています。「ファイル」メニューからもう一度お試しください。",
      blocked: "データをインポートするには、公演を終了し、投影を閉じてください。",
      restart: "再起動して、コンソールが開く前にApp Store版のデータをインポートしますか？",
      restartButton: "再起動",
    },
  },
};
