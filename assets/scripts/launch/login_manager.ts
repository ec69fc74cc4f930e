import { clock } from "#engine/clock";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import "#scripts/client_core/phone/sdk_event";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import { registerDebugLogins } from "./debug_login";
import { TcpState } from "./game_connection";
import { GameLogin } from "./game_login";
import { Launcher } from "./launcher";
import { askAboutAccount, showUpdateRequired } from "./login_dialogs";
import { Timeout } from "./timeout";

/** Maximum number of seconds for a new login to the account service. */
const ACCOUNT_LOGIN_TIMEOUT_SECONDS = 20;

/** The player's login to the game server, from the start of the game until the logout. */
export class LoginManagerClass extends GameLogin {
  static readonly instance = new LoginManagerClass();

  private readonly reconnectTimer = new Timeout();
  /** Runs during a new login to the account service, if a connection has to follow. */
  private readonly accountTimer = new Timeout();

  /** Whether requests can be sent: the socket is open and the player is logged in. */
  get isContentServer() {
    return core.TCP.isOpened() && this.completed;
  }

  init() {
    this.log("============ init");
    this.clearLogin();
    this.listenEvents();
    registerDebugLogins();
  }

  private listenEvents() {
    Notifier.listen(FrameEvent.SDK_LOGIN_SUCCESS, this.loginSuccess, this);
    Notifier.listen(FrameEvent.NATIVE_SDK_LOGIN_FAIL, this.onAccountLoginFailed, this);
    const socket = core.TCP;
    socket.regMsg(FrameEvent.TCP_OPENED, this.onTcpOpen, this);
    socket.regMsg(FrameEvent.TCP_ERROR, this.onTcpErr, this);
    socket.regMsg(FrameEvent.TCP_CLOSE, this.onTcpClose, this);
    socket.regMsg(FrameEvent.TCP_TIMEOUT, this.onTcpTimeout, this);
    socket.regMsg(FrameEvent.TCP_ERROR_TIMEOUT, this.onTcpErrorTimeout, this);
    socket.regMsg(FrameEvent.TCP_RECONNECT, this.onStartReconnect, this);
    socket.regMsg(FrameEvent.TCP_LOGOUT, this.onLogout, this);
    messageManager.listen(ClientProtocols.ReloadConfig, this.reloadConfig, this);
    messageManager.listen(ClientProtocols.HeartBeat, this.onHeartBeat, this);
    messageManager.listen(ClientProtocols.TickOut, this.serverShutdown, this);
    messageManager.listen(ClientProtocols.MultiServerSwitch, this.onRespMultiServerSwitch, this);
    Notifier.listen(FrameEvent.FRAME_ON_SHOW, this.onShow, this);
    Notifier.listen(FrameEvent.ON_RESTART, this.onRestart, this);
    Notifier.listen(FrameEvent.ON_ACCOUNT_LOGOUT, this.logoutGame, this);
  }

  /** Called before the load tasks of a player who is already signed in. */
  sendSplitServer() {
    this.completed = false;
    this.sendGameEnter();
  }

  checkLoginFZ(_login?: unknown) {}

  // Messages from the server

  reloadConfig() {
    showUpdateRequired(this.question);
  }

  onRespMultiServerSwitch({ Code }: { Code?: number }) {
    if (Code === 0) this.isSwitchServer = true;
  }

  // Return from the background

  connect() {
    if (!core.Frame.inited || this.isOthersLogin) return;
    if (Launcher.isServerDown) {
      Launcher.checkStopServer(SystemInfo);
      if (Launcher.isServerDown) return;
    }
    if (!this.isAccountLoggedIn) {
      if (SystemInfo.backgroundAutoLogin) this.loginAccount();
      return;
    }
    // Do nothing while the game is still starting. A load task connects when its turn comes.
    if (!SystemInfo.webSocketUrl) return;
    if (!core.TCP.isOpened()) {
      this.backgroundClose = true;
      this.contentTCP();
    } else if (getBackgroundSeconds() > SystemInfo.backgroundCloseTcp) {
      this.backgroundClose = true;
      core.TCP.close();
      this.completed = false;
      this.reconnectTimer.start(1, () => core.TCP.reconnet());
    } else {
      // Nothing was received in the background, so measure the silence from now on.
      core.TCP.clearTickCountBefore();
      // If the connection was replaced in the meantime, the new one still needs a login.
      if (this.completed) this.checkGameLoginComplete();
      else this.sendBindUser();
    }
  }

  /**
   * Whether there is a valid account login. If reconnecting doesn't require a new one, the old one stays
   * valid.
   */
  private get isAccountLoggedIn() {
    return this.isSDKLogin || (this.isBindUser && Boolean(SystemInfo.tcpReconnectSkipLogin));
  }

  // Account

  /** Continues the login after the account service has accepted the player. */
  loginSuccess(login?: { isCreate?: unknown }) {
    core.UserInfo.isCreate = login?.isCreate;
    this.isSDKLogin = true;
    core.ConsoleTool.updateDebug();
    this.connectAfterLogin();
  }

  protected loginAccount() {
    this.accountTimer.start(ACCOUNT_LOGIN_TIMEOUT_SECONDS, () => this.askAboutAccount());
    // Not every platform calls back. The login event, which is always triggered, connects as well.
    core.SDK.login(() => this.connectAfterLogin());
  }

  private connectAfterLogin() {
    if (!this.accountTimer.isPending) return;
    this.accountTimer.cancel();
    this.contentTCP();
  }

  private onAccountLoginFailed() {
    if (!this.accountTimer.isPending) return;
    this.accountTimer.cancel();
    this.askAboutAccount();
  }

  private askAboutAccount() {
    askAboutAccount(this.question, () => this.loginAccount());
  }

  /** Logs the player out. A restart follows. */
  logoutGame() {
    this.clearLogin();
    this.stopLogin();
    this.accountTimer.cancel();
    this.reconnectTimer.cancel();
    core.SDK.logoutState = 1;
    core.SDK.isLogout = true;
    core.UserInfo.snsLogined = false;
    Launcher.serverSplited = false;
    core.TCP.stopCheckTimer();
    this.stopConnecting();
    Notifier.trigger(FrameEvent.ON_LOGIN_OUT);
    // Measure no silence until the next message arrives.
    core.TCP.tickCountBefore = undefined;
  }

  private clearLogin() {
    this.isSDKLogin = false;
    this.isGameLogin = false;
    this.isBindUser = false;
    this.isGameEnter = false;
    this.isOthersLogin = false;
    this.completed = false;
    this.tcpState = TcpState.Idle;
    this.refusals = 0;
  }
}

/** Returns the number of seconds that the game was in the background. */
function getBackgroundSeconds() {
  const since = core.Share.startTime;
  return since ? (clock.now() - since) / 1000 : 0;
}

export const LoginManager = LoginManagerClass.instance;

core.setModule("LoginManager", LoginManager);

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    LoginManager: LoginManagerClass;
  }
}
