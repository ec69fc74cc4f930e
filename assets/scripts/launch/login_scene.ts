import { component } from "#engine/component";
import { game } from "#engine/game";
import type { Node } from "#engine/node";
import { tween } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { obs } from "#scripts/client_core/binding/obs_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Engine } from "#scripts/client_core/modules/engine";
import type { LoginMethod } from "#scripts/client_core/phone/account_operations";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { BIEventType } from "#scripts/client_core/reports/ga_event";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { I18N } from "#scripts/client_core/texts/i18n";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { retryFailedWindows } from "#scripts/global/windows/retry_failed_windows";
import { offerClearCache } from "./clear_cache";
import { Launcher } from "./launcher";
import "./login_account_window";
import { LoginProgress } from "./login_progress";

/** Channels where players choose how to sign in. */
const CHOICE_CHANNELS = ["apple", "hwGoogle"];

const ACCOUNTS_WINDOW = "login_account_window";

const CLEAR_CACHE_LABEL_PATHS = ["title:lab", "text:lab", "button:but.face.label:lab"].map(
  (name) => `bottom.clear_cache.${name}`,
);

/** Signs the player in, and shows the progress until the hall opens. */
@component("LoginScene")
export class LoginScene extends LoginProgress {
  static readonly resPath = "login";

  @ncg("bottom.uid:lab") uidLbl: Label;
  @ncg("crowd.role") roleNode: Node;
  @ncg("crowd.role.figure:ske") loginRole: Skeleton;
  @ncg({ path: "bottom.login:but", type: "Node" }) btnLogin: Node;
  @ncg("bottom.clear_cache") clearCacheNode: Node;
  @ncg({ list: CLEAR_CACHE_LABEL_PATHS }) clearCacheLabelArr: Label[];
  private hasLaunched = false;
  /** The account that the player wants to leave, as JSON. Kept until another login has succeeded. */
  private changeAccount = "";

  override onLoad() {
    super.onLoad();
    this.progressBar.node.active = true;
    Notifier.listen(FrameEvent.ON_START_LOGIN, this.onStartLogin, this);
    Notifier.listen(FrameEvent.ON_LOGIN_END, this.onLoginEnd, this);
    Notifier.listen(FrameEvent.SYS_LAN_CONFIG_LOADED, this.onLanLoaded, this);
    // Reopen this window if it fails to load, because the player can't continue without it.
    retryFailedWindows(this, [ACCOUNTS_WINDOW], this.chooseAccount);
    this.btnLogin.active = false;
    this.tipLabel.node.active = true;
    this.clearCacheNode.active = false;
    this.leftNode.active = core.Frame.IsNativePlatform();
    if (SystemInfo.loginDeclarationOpen) this.listenForDeclaration();
    if (SystemInfo.loginRoleAnimOpen && SystemInfo.channel !== "apple" && !core.Frame.IsAndPlatform())
      this.showLoginRole();
  }

  override start() {
    if (!core.Frame.IsNativePlatform()) Notifier.trigger(FrameEvent.SYS_START_BOOT);
    GALog.stat(BIEventType.LoginStart);
    Engine.loadRelaxImd = true;
    performance.mark("startLoginScene");
    game.scene.name = Const.SCENE_NAME.LOGIN;
    this.showVersion();
    core.Device.setFrameRate();
    core.Storage.setItem(Const.POP_RESULT_FAIL_TIME, 0);
    if (I18N.checkLanLoaded(I18N.lang)) this.onLanLoaded();
  }

  override onDestroy() {
    super.onDestroy();
    core.Device.setFrameRate();
  }

  /** Starts the launch once the first language has loaded. Called again whenever the language changes. */
  onLanLoaded() {
    if (!this.hasLaunched) Launcher.start();
    this.hasLaunched = true;
    this.showPublication(SystemInfo.privacyBtnShow);
    this.showHints();
  }

  @obs(UserInfo, "userId")
  @obs(UserInfo, "playerId")
  onUserIdUpdate() {
    this.uidLbl.text = UserInfo.getPublicIdInfo();
  }

  // Login

  onStartLogin() {
    if (!SystemInfo.autoLogin) {
      this.showLoading(false);
      this.btnLogin.active = true;
      return;
    }
    this.showLoading(Boolean(UserInfo.token));
    this.btnLogin.active = Boolean(SystemInfo.forcePopLoginAccountWindow);
    this.onClickLogin();
  }

  onLoginEnd() {
    this.changeAccount = "";
    this.showLoading(true);
    this.btnLogin.active = false;
  }

  @ccg("bottom.login:but")
  onClickLogin() {
    if (core.Frame.IsHuaweiPlatform()) return core.SDK.continueLoginGame();
    this.changeAccount ||= this.takeChangeAccount();
    const { channel = "" } = SystemInfo;
    if (!CHOICE_CHANNELS.includes(channel)) return this.login(channel as LoginMethod);
    core.SDK.getToken();
    if (this.changeAccount || SystemInfo.forcePopLoginAccountWindow) this.chooseAccount();
    else if (UserInfo.token) core.SDK.login(null, "token");
    else if (SystemInfo.autoLoginByGuset) core.SDK.login(null, "guest");
    else this.chooseAccount();
  }

  /** Returns the account and deletes it, because it contains a token and is only valid for one start. */
  private takeChangeAccount() {
    const key = `changeAccount_${SystemInfo.channel}_flag`;
    const account = core.Storage.getSecret(key);
    if (account) core.Storage.setSecret(key, "");
    return account;
  }

  private chooseAccount() {
    const { changeAccount } = this;
    openWindow(ACCOUNTS_WINDOW, { changeAccount, callback: (method: LoginMethod) => this.login(method) });
  }

  private login(method: LoginMethod) {
    core.SDK.login(null, method);
    this.btnLogin.active = false;
  }

  private showLoading(isShown: boolean) {
    this.progressBar.node.active = isShown;
    this.tipLabel.node.active = isShown;
  }

  // Help for players who can't get in

  override onTaskEnd() {
    super.onTaskEnd();
    const { loadTaskClearCacheMode: mode, loadTaskClearCacheShowTimeout: seconds } = SystemInfo;
    if (mode && seconds) this.scheduleOnce(this.showClearCache, seconds);
  }

  private showClearCache() {
    this.clearCacheNode.active = true;
    this.clearCacheLabelArr.forEach((label, index) => {
      label.text = `i18n_${12697 + index}`;
    });
  }

  @ccg("bottom.clear_cache.button:but")
  onClickClearCacheBtn() {
    offerClearCache();
  }

  // The figure of the scene

  /** Makes the figure float up and down. */
  playRoleAnimation() {
    const float = tween(this.roleNode).by(2, { y: 80 }).by(2, { y: -80 });
    tween(this.roleNode).forever(float).start();
  }

  private showLoginRole() {
    GF.setSpine(this.loginRole, "animation/gloop/dollop", () => {
      if (this.isAlive && this.loginRole.isValid) this.loginRole.play("animation", { loop: true });
    });
  }

  /** Shows a statement after more than 30 touches on the background. */
  private listenForDeclaration() {
    const background = this.getChildByName("login_bg");
    if (background) GF.counterTouch(background, 30, () => GF.showTipWindow("i18n_700", "Vemko游戏"));
  }
}
