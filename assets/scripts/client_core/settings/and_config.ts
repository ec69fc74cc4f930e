import { PlatformEnum } from "#scripts/client_core/modules/enums";
import { CoreConfig } from "./default_config";
import "#scripts/client_core/modules/macro";

/*
 * Settings of the phone client, which override the defaults in frame_config.ts. The page around the game may
 * set `$Global.PlatformConfig`, which overrides both tables for its deployment.
 */

const pageSettings = $Global.PlatformConfig ?? {};

/** Base URL of all services unless a setting says otherwise: the page's own address. */
const servicesUrl = pageSettings.storage5 ?? (globalThis.location ? `${location.origin}/` : "");

const FightConfig = { effCacheMode: 0, roleCacheMode: 0, roleEnableBatch: false, wingEnableBatch: false };

const sharedSettings = {
  ignoreDownConfig: 1,
  ignoreErrorTxts: [],
  ignoreErrorMsgTxts: [
    "rejectAfterPromiseResolved",
    "unhandledRejectedPromise",
    "handlerAddedAfterPromiseRejected",
    "resolveAfterPromiseResolved",
  ],
  superLogin: { userId: 0, password: 0 },
};

/** Technical settings for phones, such as frame rates and caches. */
const platformTable = {
  ...sharedSettings,
  AssetsDownload: { asyncDownloadAssets: 0 },
  AssetsLoader: { assetsRefrence: 0 },
  ExtendManager: { ttfRenderDelay: 0 },
  FightHighConfig: { ...FightConfig },
  FightMidConfig: { ...FightConfig },
  FightLowConfig: { ...FightConfig },
  MemoryObserver: { open: 0 },
  // Replaces the whole default map. Queues that aren't listed use the number in their own code.
  Relaxs: { relaxs: { TableCellRelax: 5 } },
  SpineCache: 0,
  backgroundAutoLogin: 0,
  callExitGame: 0,
  cdnRoot: undefined,
  deviceId: "and",
  downConfig: "",
  downZipConfig: false,
  gvgCacheMode: 0,
  highFrameRate: 60,
  lowFrameRate: 40,
  iosHighFrameRate: 60,
  spineFrameRateIOS: 60,
  intClientId: 34575,
  iosCompliance: 0,
  loadingJumpClientConfig: 1,
  multiServerExit: 0,
  nativeGA: 1,
  nativeJsErrorOpen: 1,
  inputJsErrorOpen: 1,
  throwJsErrorOpen: 1,
  powerSavingTime: 45,
  releaseResOnDestroy: 0,
  spineDestroyRelease: 0,
  spriteDestroyRelease: 0,
  tcpReconnectSkipLogin: 1,
  useMessagePack: false,
};

/** Identity and features of this client. */
const clientTable = {
  ...sharedSettings,
  appId: 20581,
  gameId: 20581,
  cloudId: 150,
  intClientId: 24403,
  clientId: "Android_5.00_guest.googleplay.0-hall20581.googleplay.gloops",
  version: "v3.2.90",
  svnVersion: "56475",
  build: 33,
  channel: "hwGoogle",
  i18nLanguage: "en",

  storage5: servicesUrl,
  loginUrl: servicesUrl,
  loginTest: servicesUrl,
  IPLocUrl: `${servicesUrl}api/ip`,
  gaServer: `${servicesUrl}api/bilog5/ga`,
  biLogServer: `${servicesUrl}api/bilog5/text`,
  errorLogServer: `${servicesUrl}api/bilog5/text/error`,
  errReportUrl: `${servicesUrl}robot/send`,
  // `{proof}` is replaced with a hash of the player's token. Leave it out if the chat server doesn't check
  // one.
  chatServerOnline: `${servicesUrl}chat/{proof}`.replace(/^http/, "ws"),
  // Never share the chat channel with neighboring servers, because the local server has a single world.
  chatSwitchRegion: 1_000_000,

  AFEvents: ["c_gift", "c_scene_fight", "c_login", "ad_reward"],
  gaMaxProgressList: [220105101, 220108101, 220210101, 220310101, 220410101],

  autoLogin: 1,
  autoLoginByGuset: true,
  autoTokenLogin: "1",
  guestLogin: 1,
  forcePopLoginAccountWindow: false,
  isSuperLogin: false,
  loginChannels: ["google", "facebook", "guest"],
  bindChannels: ["google", "facebook"],
  loginDeclarationOpen: false,
  loginRoleAnimOpen: false,
  switchLoginUrlOpen: true,
  nativeOpenDebug: 0,
  surveySwitch: 0,
  logoutSwitch: 0,

  isShowPrivacy: true,
  jumpPrivacyUrl: true,
  privacyOpen: false,
  limitAge: false,
  policy_18: 0,
  privacyContent: {
    terms: "i18n_551\n\ni18n_552\n\ni18n_553\n\ni18n_554\n\ni18n_555",
    privacy: "i18n_31040012",
    yy_18_policy: "i18n_31040013",
  },

  showAIHelpVer: 14,
  cdKey: 1,
  areaOpen: 0,
  overSeaServe: 1,
  questionnaire: 1,
  showBindAccount: 1,
  showChangeAccount: 1,
  showIndividuation: 1,
  showLogoff: 1,
  iosInAppPurchseCard: false,
  useUSDollar: true,
  webview: 1,

  nativeShareConfig: {
    content: "",
    imageUrl: "",
    pageID: "Gloops",
    quote: "Come and raise gloops with me!",
    ref: "",
    tag: "#zuvedade",
  },
  shareCfgRate: 0,
  shareCfgTime: 0,
  shareTaskOpen: 0,
};

if ($platform === PlatformEnum.And) {
  $Global.PlatformConfig = { ...platformTable, ...pageSettings };
  CoreConfig.$LoadSys(PlatformEnum.And, { ...clientTable, ...pageSettings });
}
