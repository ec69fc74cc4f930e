import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Const, regConst } from "#scripts/client_core/modules/const";
import { core } from "#scripts/client_core/modules/core_module";
import { CoreModuleGenerate } from "#scripts/client_core/modules/module_generate";
import { Log } from "#scripts/client_core/reports/log";
import "./sdk_event";
import { TypeUtils } from "#scripts/client_core/modules/type_utils";
import { SystemInfo } from "#scripts/client_core/settings/system_info";

/** How the account signed in. */
export enum loginChannelType {
  GUEST = "device",
  GOOGLE = "google",
  FACEBOOK = "fb",
  APPLE = "ios13",
  EMAIL = "email.global.app",
  USERNAME_PSD = "username.vn.app",
}

/** Data of an account that signed in through the phone app. */
export interface LoginData {
  userId?: number;
  userID?: number;
  token?: string;
  jwttoken?: string;
  authorCode?: string;
  userName?: string;
  purl?: string;
  isCreate?: unknown;
  snsId?: string;
  role_user_type?: string;
  loginChannelTypeS?: string;
  tcpsrv?: { ip: string; port: number; wsport?: number };
  /** Whether the account is stored on this device, but can't be read right now. */
  unreadable?: boolean;
}

/** Properties that the game adds with `regUserProps`. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by the game
export interface UserProps {}

regConst({ KEY_USER_ID: "KEY_USER_ID", OXCODE: 73_514_821 });

/** Channels where players see a scrambled ID instead of their own. */
const SCRAMBLED_CHANNELS = ["hwGoogle", "apple"];

const pickRandomDigit = () => String(Math.floor(Math.random() * 10));

/** The current account, its player on the chosen server, and the device. */
export class UserInfoClass extends CoreModuleGenerate("UserInfo") {
  userId = 0;
  roleId: number | null | undefined;
  playerId: number | undefined;
  vipLevel: number | undefined;
  serverId: number | undefined;
  userName = "Guest";
  avatarUrl: string | undefined;
  /** Whether purchases can be paid for with token coins. */
  showTokenPay: boolean | undefined;
  jwttoken = "";
  token = "";
  roleUserType: string | undefined;
  loginChannelTypeS: string | null | undefined;
  authorCode = "";
  isCreate: unknown;
  snsLogined: boolean | undefined;
  snsAvatarUrl = "";
  snsUserName: string | null | undefined;
  snsOpenId: string | undefined;
  snsId: string | undefined;
  snsAppVer = "6.6.1";
  snsSessionKey: string | undefined;
  launchSceneId = "";
  launchSceneParam = "";
  showQuery: Record<string, unknown> | null | undefined;
  querySceneId: number | string = "";
  querySceneParam: unknown = "";
  queryInviteId: unknown = 0;
  queryActivity: unknown;
  model = "i18n_730";
  system = "and 10.10";
  brand = "unknow";
  snsSDKVer = "2.0.0";
  platform: string | undefined;
  /** Whether the player has entered the game since it started. Stays true when the connection is lost. */
  gameEnter: boolean | undefined;
  userInfoScopeState: boolean | undefined;
  isAuthorizeClicked = false;
  defaultHeadUrl = "";
  defaultNickName = "i18n_728";
  /** Whether the player is waiting in the login queue. */
  loginWaiting = false;
  private _encryptUid: string | null = null;
  private _oxPlayerUid: number | undefined;
  private _benchmarkLevel = 0;

  override onModuleInitEnd() {
    super.onModuleInitEnd();
    Notifier.listen(FrameEvent.ON_ACCOUNT_LOGOUT, this.onAccountLogout, this);
  }

  parseLoginData(data: LoginData) {
    const userId = data?.userId || data?.userID;
    if (!userId) return this.logE("parseLoginData result error!");
    // Log nothing else: the other fields give access to the account.
    this.logD("parseLoginData:", userId);
    this.userId = userId;
    core.Storage.setItem(Const.KEY_USER_ID, userId);
    this.snsUserName = data.userName;
    this.snsAvatarUrl = data.purl ?? "";
    this.authorCode = data.authorCode ?? "";
    this.snsId = data.snsId;
    this.token = data.token ?? "";
    this.jwttoken = data.jwttoken ?? "";
    this.roleUserType = data.role_user_type ?? "";
    this.loginChannelTypeS = data.loginChannelTypeS ?? null;
    this.launchSceneId = "";
    this.launchSceneParam = "";
  }

  /** Stores the parameters that the game was opened with. */
  parseQuery({ scene, query = {} }: { scene: number | string; query?: Record<string, unknown> }) {
    this.querySceneId = scene;
    this.showQuery = query;
    this.querySceneParam = query.from || "";
    this.queryInviteId = query.inviteCode || 0;
    this.queryActivity = query.activity || "";
  }

  uploadSNSInfo(info: Record<string, unknown>) {
    this.logD("uploadSNSInfo:", info);
    Notifier.trigger(FrameEvent.ON_UPLOAD_SNS_USER_INFO, info);
    core.SDK.uploadUserInfo(info);
  }

  /**
   * Returns the user ID with its digits reversed and two random ones inserted. It stays the same until the
   * game restarts.
   */
  getEncryptUid(userId = this.userId): string {
    if (this._encryptUid) return this._encryptUid;
    const digits = [...String(userId)].reverse();
    if (digits.length === 1) digits.push("0");
    const index = digits.length - 2;
    for (let count = 0; count < 2; count++) digits.splice(index, 0, pickRandomDigit());
    const scrambled = digits.join("");
    // Don't keep the result if there is no account yet.
    if (userId) this._encryptUid = scrambled;
    return scrambled;
  }

  /** Returns the ID by which players and the support team identify a player. */
  getPublicIdInfo(): string {
    if (this.playerId && this.OxPlayerUid) return `r${this.OxPlayerUid}`;
    const userId = this.userId || Number(core.Storage.getItem(Const.KEY_USER_ID, 0));
    return userId ? `u${this.getEncryptUid(userId)}` : "";
  }

  get OxPlayerUid(): number | undefined {
    if (this._oxPlayerUid) return this._oxPlayerUid;
    if (!SCRAMBLED_CHANNELS.includes(SystemInfo.channel ?? "")) return this.playerId;
    return (this.playerId ?? 0) ^ Const.OXCODE;
  }

  set OxPlayerUid(value: unknown) {
    if (value && TypeUtils.isNumber(value)) this._oxPlayerUid = value;
  }

  get benchmarkLevel() {
    return this._benchmarkLevel > 0 ? this._benchmarkLevel : SystemInfo.benchmarkLevelUnknown;
  }

  set benchmarkLevel(level: number) {
    this._benchmarkLevel = level;
  }

  destroy() {
    this.logI("destroy---------------------");
  }

  private onAccountLogout() {
    this.snsUserName = null;
    this.roleId = null;
  }
}

export const UserInfo = UserInfoClass.initInstance(UserInfoClass) as UserInfoClass & UserProps;
export default UserInfo;

/**
 * Adds the properties of the decorated class to `UserInfo`. Until a property is set, it contains its own
 * name, so readers of an ID must treat a string as missing.
 */
export function regUserProps() {
  return (group: new () => object) => {
    const user = UserInfo as unknown as Record<string, unknown>;
    for (const name of Object.keys(new group())) {
      if ((user[name] ?? null) !== null) Log.e("UserInfo", "重复注册属性:", name);
      user[name] = name;
    }
  };
}

declare module "#scripts/client_core/modules/const" {
  interface Constants {
    KEY_USER_ID: string;
    /** XOR key that converts player IDs to the IDs that players see, and back. */
    OXCODE: number;
  }
}

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    UserInfo: typeof UserInfo;
  }
}
