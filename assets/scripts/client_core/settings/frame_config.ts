/**
 * Maximum number of tasks per run, by the name of the queue. The map for the device's level overrides
 * `relaxs`.
 */
export interface RelaxBudgets {
  relaxs?: Record<string, number>;
  relaxsHigh?: Record<string, number>;
  relaxsMid?: Record<string, number>;
  relaxsLow?: Record<string, number>;
}

/** A maintenance notice. The times are strings in the server's time zone. */
export interface MaintenanceNotice {
  startTime: string;
  endTime: string;
  content: string;
  superUID?: number[];
  isSuper?: boolean;
}

/**
 * The operator's settings with their defaults. The client's own table, the page and the remote configuration
 * override them, so read a setting when you need it instead of keeping a copy. Switches are booleans, or 1
 * and 0; times are in seconds unless noted. Addresses and access tokens of external services depend on the
 * deployment, so they are empty here.
 */
export class FrameConfigInterface {
  _TAG = "[FrameConfig]";

  // Identity
  deviceId = "zuvidorur";
  appId = 9999;
  cloudId = 133;
  gameId = 20551;
  hallId = 9999;
  intClientId = 33630;
  /**
   * Platform, version, ways to sign in, channel, hall and product. Also the name of the client configuration.
   */
  clientId = "Android_5.00_guest.googleplay.0-hall20551.googleplay.gloops";
  snsAppId = "";
  version = "v1.0.0";
  svnVersion = "";
  serverId = 0;
  channel: string | undefined;
  newestVersion = "";
  currency = "USD";
  systemVersion = "";
  appVersion = "";
  /** Path of a certificate file for the game socket. No code reads this setting. */
  andCert = "";

  // Frame rates and animation
  highFrameRate = 60;
  midFrameRate = 60;
  lowFrameRate = 45;
  iosHighFrameRate = 60;
  iosMidFrameRate = 45;
  iosLowFrameRate = 30;
  /**
   * Frame rate of animated figures. `SystemInfo.onConfigUpdate` sets it and `spineCustomInterval` by the
   * device.
   */
  spineFrameRate = 60;
  spineFrameRateAndHigh = 60;
  spineFrameRateAndLow = 20;
  spineFrameRateIOS = 20;
  spineCustomInterval = 1 / 60;
  spineOptimizeCache = 1;
  spineHidePause = 1;
  /** Windows only open with the scale animation above this frame rate. */
  windowScaleAniFrame = 31;
  benchmarkLevelHigh = 30;
  benchmarkLevelMiddle = 20;
  benchmarkLevelUnknown = 0;
  /** Benchmark level by device model. */
  benchmarkLevelConfig: Record<string, number> | undefined;

  // Addresses
  chatAppIdOnline = 10050;
  chatAppIdTest = 10049;
  chatServerOnline = "";
  chatServerTest = "";
  biLogServer = "";
  gaServer = "";
  errorLogServer = "";
  loginFZ = "";
  loginOnline = "";
  loginTs = "";
  loginTest = "";
  loginUrl = this.loginOnline;
  onlineLoginFzUrl = "";
  cdnOnlineRoot = "";
  cdnTestRoot = "";
  cdnRoot = "";
  /** Base URL of the configuration service. */
  storage5 = "";
  shareManagerUrl = "";
  /** URL of the game socket, set at login. */
  webSocketUrl = "";
  customerUrl = "";
  loadBalanceServerUrl = "";
  loadBalanceServerUrls: string[] = [];
  nativeManifestUrl = "";
  androidManifestUrl = "";
  downConfig = "";
  downConfigFZ = "";
  markUrl = "";
  privacyUrl = { terms: "", privacy: "", yy_18_policy: "" };

  // Analytics and error reports
  closeBI = 0;
  closeGA = 0;
  nativeGA = 0;
  /** Access tokens of the chat bots that receive reports. Without one, nothing is posted. */
  onlineErrReportToken = "";
  debugErrReportToken = "";
  specialErrReportToken = "";
  onlinePayErrReportToken = "";
  ignoreErrorTxts: string[] = [];
  ignoreErrorMsgTxts: string[] = [];
  /** `timeReport` is the minimum number of minutes between two reports. */
  errReport = { isReport: true, link: "", timeReport: 2 };
  debugErrReportUID: number[] = [];
  nativeJsErrorOpen = 0;
  inputJsErrorOpen = 0;
  throwJsErrorOpen = 0;
  payErrReport = false;
  orderErrReport = false;
  /** Minimum version of the phone app that accepts log lines. */
  buglyLogVer = 15;
  gaMaxProgressList: number[] = [];
  gaLimitDay = 2;
  AFEvents: string[] = [];

  // Login and account
  serverAuthorCode = "";
  switchLoginUrlOpen = false;
  loginDeclarationOpen = false;
  onlineLoginFzUid: number[] = [];
  isSuperLogin = false;
  isAccountLogin = false;
  superLogin: { userId: number | string; password: number | string } | undefined;
  isCreateSuperLogin = false;
  stopServer: MaintenanceNotice | undefined;
  sdkInitPublicKey = "";
  loginReturnErrMsg = "";
  coverClearToken = 0;
  autoTokenLogin: number | string = 0;
  autoLogin = 0;
  guestLogin = 1;
  loginChannels = ["apple", "google", "facebook", "guest"];
  bindChannels = ["google", "facebook"];
  autoLoginByGuset = false;
  forcePopLoginAccountWindow = false;
  logoutSwitch = 0;
  showLogoff: boolean | number = false;
  blockServerDownLogin = 1;
  serviceWindowOnLogOff = 1;
  loginRoleAnimOpen = false;
  multiServerOpen = 1;
  multiServerExit = 1;
  serverNames: Record<string, string> | undefined;
  serverOpen = 1;

  // Game socket and reconnection
  useMessagePack = true;
  heartBeatInterval = 3;
  heartBeatOptimize = 1;
  /** Milliseconds of silence that count as a timeout. Has to exceed the time between two heartbeats. */
  tickTimeOut = 9000;
  tcpTimeOutCount = 2;
  tcpTimeOutRankCount = 1;
  /** In milliseconds. No code reads this setting. */
  tickTimeOutError = 9000;
  tcpTimeErrCount = 3;
  /** In milliseconds. No code reads this setting. */
  connectTimeout = 5000;
  tcpServerTips = "";
  tcpReconnectWaitServer = 0;
  tcpReconnectSkipLogin = 0;
  tcpTimeErrTips = ["i18n_11181", "i18n_11182", "i18n_11183", "i18n_11184", "i18n_11185"];
  tcpTimeOutTips = ["i18n_694"];
  reConnectCount = 3;
  reLoginCount = 3;
  backgroundCloseTcp = 90;
  /** For this many milliseconds after the return from the background, connection errors aren't shown. */
  backgroundNoModal = 3000;
  backgroundAutoLogin = 1;
  /** Milliseconds to wait for the response to a game login before it is sent again. Default: 5000. */
  bindGameTimeout: number | undefined;
  cacheMsgOnSocketUnavailable = 0;
  CheckFightStartTime = 3;
  orderSupplement = 0;

  // Framework, screens and resources
  notifierThrottle = 1;
  AssetsLoader: Record<string, unknown> = { assetsRefrence: 1 };
  releaseResOnDestroy = 1;
  labelDestroyRelease = 1;
  spineDestroyRelease = 1;
  spriteDestroyRelease = 1;
  compAssetPoolSize = 6;
  jumpRetainPrefabs: string[] = [];
  retainResPrefabs: string[] = [];
  viewOpacityOptimizeIgnores: string[] = [];
  Relaxs: RelaxBudgets = {
    relaxs: {
      FightMsg: 6,
      doGravityCreate: 1,
      doFlyAnim: 1,
      doDamageEnter: 1,
      doRecycleEffectComp: 1,
      doShowNodeEffectComp: 2,
      doEffectEnter: 1,
      doRecycleRoleComp: 1,
      doSetSpineRes: 1,
      doShadowRoleEnter: 1,
      doShadowRoleOut: 1,
      doHpBarRoleEnter: 1,
      doHpBarRoleOut: 2,
      doDmgHandlerBarEnter: 1,
      doDmgHandlerBarOut: 1,
      doPlaySpineRelax: 1,
      "LoadAssetRelax-SkeletonData": 1,
      "LoadAssetRelax-SpriteFrame": 2,
      "LoadAssetRelax-Prefab": 1,
      doMasteryComp: 1,
      doMineComp: 1,
      doGVGMapTileComp: 8,
      doItemsUpgradeComp: 1,
      LabelUpdateRenderRelax: 2,
    },
    relaxsHigh: {
      "LoadAssetRelax-SkeletonData": 3,
      "LoadAssetRelax-SpriteFrame": 5,
      "LoadAssetRelax-Prefab": 3,
      doMasteryComp: 3,
      LabelUpdateRenderRelax: 5,
    },
    relaxsMid: {
      "LoadAssetRelax-SkeletonData": 2,
      "LoadAssetRelax-SpriteFrame": 3,
      "LoadAssetRelax-Prefab": 1,
      doMasteryComp: 2,
      LabelUpdateRenderRelax: 3,
    },
    relaxsLow: {},
  };
  uiInstantiateNextFrame = 1;
  uiWindowShowNextFrame = 1;
  openMainViewStatic = 1;
  windowHideBottom = 1;
  enableDestroyAllWindows = true;
  commonTabOptCreateFirst = 1;
  timeSchedulerOpen = 1;
  /** Default time zone, in hours east of UTC, until the server has sent its own. */
  useTimeZone = -5;
  scriptBundles: string[] | undefined;
  lowMemoryIOSTags: string[] = [];
  webview = 1;
  useCdnConfig: boolean | undefined = false;

  // Data tables, hot update and restart
  ignoreDownConfig = 0;
  downZipConfig = true;
  configCheck = true;
  closeConfigCheck = false;
  showDownloadErr = true;
  configClearCache = false;
  loadAllConfig = 0;
  nativeSkipUpTip = 0;
  /** Hot updates below this size start without a confirmation. */
  nativeSkipUpMB = 5;
  upTipNetworkTypeOpen = 1;
  loadRemoteManifest = false;
  loadingJumpClientConfig = 0;
  Loadtask: unknown;
  /**
   * What to offer players who can't get into the game. 0: nothing, 1: a restart, 2: clearing the cache and a
   * restart.
   */
  loadTaskClearCacheMode = 0;
  /** Milliseconds between clearing the cache and the restart. */
  loadTaskClearCacheExitTimeout = 1000;
  loadTaskClearCacheShowTimeout = 5;
  latestVersionInfo = { version: "", updateContent: "", url: "", once: 0, noTips: 0, loginLimit: 0 };
  restartOpen = 0;
  restartFrameRateWindow = 0;
  /** Minimum frame rate, and the maximum number of seconds below it before a restart is offered. */
  restartFrameRateConfig = [5, 60];
  restartErrorWindow = 0;
  restartErrorMessages: string[] = [];
  restartErrorStacks: string[] = [];
  restartTitle = "提示";
  restartContent = "发现游戏异常，请重启游戏？";
  callExitGame = 1;
  restarOrExitOpen = 1;
  restartCancelExit = 0;
  stopGame: { title: string; desc: string } | undefined;

  // Privacy and compliance
  isShowPrivacy = false;
  privacyOpen = false;
  privacyBtnShow = true;
  limitAge = false;
  jumpPrivacyUrl = false;
  useUrlPrivacy = false;
  privacyContentUrl = ["user_privacy.json", "privacy.json", "children_privacy.json"];
  privacyContent = {
    terms: "i18n_551\n\ni18n_552\n\ni18n_553\n\ni18n_554\n\ni18n_555",
    privacy: "",
    yy_18_policy: "",
  };
  policy_18 = 1;
  iosCompliance = 1;
  surveySwitch = 0;
  openAuthorize = 0;

  // Debug
  debugUID: number[] = [];
  debugWinUID: number[] = [];
  superUID: number[] = [];
  nativeOpenDebug = 0;
  /** Whether all features count as unlocked, except those that are locked by a setting of their own. */
  unLockAll = false;
  roleUpgradeDebug = 0;

  // Chat and social
  closeChat = 0;
  chatHistoryConfig = {
    historyRefreshCount: 30,
    historyCount: 50,
    privateHistoryCount: 50,
    activityHistoryCount: 50,
  };
  chatConfig = { enableActivityChannel: true };
  friendsConfig = {
    maxFriendsLimit: 50,
    maxBlackLimit: 50,
    searchRetLimit: 10,
    searchCD: 3,
    chatSessionLimit: 100,
  };
  chatLongTimeShow = 30;
  chatTimeLimit = 5;
  chatNotLimit = 0;
  /** After this many days, a server shares its world channel with neighboring servers. */
  chatSwitchRegion = 30;
  /** Minimum age of a server with chat, in days. */
  chatServerOpenTime = 0;
  /** IDs of the first and the last game server with chat. */
  chatOpenServer = [1, 9999];
  chatNotLimitUid: number[] = [];
  closeSocial = 0;
  closeSocialRole = 1;
  personalHead = 1;

  // Battle
  gravityNodePoolSimple = 1;
  gvgNodePoolSimple = 1;
  gvgCacheMode = 1;
  fightDeathBone = 1;
  fightReleasePoolAssets = 1;
  fightNodePoolSimple = 1;
  fightEffectNodePoolSimple = 1;
  fightRoleNodePoolSimple = 1;
  fightShadowNodePoolSimple = 1;
  fightHpBarNodePoolSimple = 1;
  /** Logic frames per second, by operating system. */
  fightLogicFrameRate: Record<string, number> | undefined = { Android: 30, iOS: 30, default: 30 };
  fightPoolSize = { role: 6 };
  fightCheckMd5 = true;
  fightReleaseRes = true;
  fightAutoAdapter = true;
  /** Pairs of a frame time in seconds and the quality level that applies from that time up. */
  fightAutoLevels: [seconds: number, level: number][] | undefined;
  closeNearAttackEff = true;
  openMainLineMultRole = 1;
  serverLampFight = true;
  serverChampionFight = 1;
  ignoreCoverFights: number[] | undefined;
  /** Minimum number of hours between two offers of advice after a lost boss fight. */
  failPopTime = 1;

  // Share, rating, ads and recording
  propagateShare = 1;
  shareFailTips = ["请分享给真实用户", "已被分享的次数太多"];
  cloudIdShare = 1;
  checkShareCallBack: number | boolean | undefined;
  orientKey = 28;
  shareTaskOpen = 1;
  gameClubOpen = 1;
  shareVer = 16;
  shareCfgTime = 2;
  shareCfgRate = 0.3;
  shareAutoSuccessAppNames: string[] = [];
  nativeShareConfig = { content: "", imageUrl: "", quote: "", tag: "#zuvedade", ref: "", pageID: "" };
  rewardAdId_strength = "";
  videoAdPreload = 1;
  showAd = 1;
  adCrossDayCheck = 1;
  freedReceiveExcludeAd = false;
  openMarkApp = 0;
  iosMarkWay = 1;
  markHwAPP = 1;
  /** Ratings with up to this many stars lead to the feedback page instead of the store. */
  markStarNoJump = -2;
  record_screen_time = 30;
  checkScreenRecordAuth = 1;
  byteCard = { open: 0 };

  // Payment and shop
  checkBuyingBeforeBuy = 1;
  buyingLoadingTime = 10;
  payByqqzone = 0;
  h5qqzonePayWhiteListUid: number[] = [];
  FriendPay = 0;
  iosRechargeCustomerTip = 0;
  useUSDollar = true;
  sandboxShop = 0;
  iosCloseGift = 0;
  vipOpen = 0;

  // Customer service and contact
  contactInfo = {
    customer: "",
    payCustomer: "",
    phoneNumber: "",
    playerGroup: "",
    subscriptionInfo: "（签到领好礼，资讯早知道）",
    wechatSubscription: "",
  };
  kefu = 1;
  overSeaServe = 0;
  overSeaKefu = "";
  isHideOfficialAccount = { ios: false, android: false, windows: false };

  // Tutorial guide
  guideOpen = 1;
  /** Screens that don't interrupt the guide. */
  guideIgnoreWindows: Record<string, number> = { fp_change_window: 1, msg_box_tip: 1 };
  guideIgnoreViews: Record<string, number> = {};
  guideCloseWindowIgnores: Record<string, number> = { dungeon_result_window: 1 };
  guideDialogStart = 0;
  guideBlockInputOpen = 1;
  guideDialogCommonClick = 1;
  guideFeatureMainFieldFight = 1;
  popWindowcheckForceGuilding = 1;
  firstGuideTriggerInFight = 1;

  // Feature switches and optimizations
  masteryInfiniteStage = 100;
  masteryOptimize = 1;
  /**
   * Whether the talent tree opens at its last position, or at its root, instead of at a node that can be
   * bought.
   */
  masteryNotAutoScroll = 0;
  researchOptimize = 1;
  mainTaskCustomMaterial = 1;
  taskOptimize = 1;
  mainTaskOptimize = 1;
  taskCheckTime = 1;
  taskUpdateCountOnChange = 1;
  ignoreTaskUpdateOnHide = 1;
  checkInitSubTasksMode = 1;
  checkInitSubTasksGA = 1;
  roleUpgradeCheckMax = 1;
  gloopActivateWindow = 1;
  gloopUpgradeGA = 1;
  gloopUpgradeCheckSmallerCount = 1;
  reportSceneOpen = 1;
  checkEnhanceAll = 0;
  changeEnhanceText = 1;
  guildBossOpenTime = "";
  cdKey = 1;
  sevenWelfareEntranceOpen = 0;
  changeName = true;
  subOpen = 1;
  /** Server hour at which a feature's daily badge returns. -1: never. */
  localHourRed = { guildBoss: 4, miningRank: 5, progressChampion: 6, runChampionship: -1 };
  showGvg = 1;
  areaOpen = 1;
  closebattlepass = 0;
  hideBlops: number[] = [];
  closePrivilegeCard = 0;
  smoothPropUpgradeOpen = 0;
  questionnaire = 1;
  roundInterval = 15;
  sevenWelfareType2 = 1;
  /** Seconds without a touch until the power-saving screen opens; 0 for never. */
  powerSavingTime = 60;
  showIndividuation = 0;
  wipw = 0;
  wipwLog = 0;
  firstShowPNG = 0;
}
