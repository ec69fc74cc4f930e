import { clock } from "#engine/clock";
import { downloadQueue } from "#engine/download_queue";
import { game } from "#engine/game";
import { ConsoleTool } from "#scripts/client_core/debug/console_tool";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Const } from "#scripts/client_core/modules/const";
import { core } from "#scripts/client_core/modules/core_module";
import "#scripts/client_core/phone/sdk_event";
import { BIEventType, GAEvent, GAPropValue } from "#scripts/client_core/reports/ga_event";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { Log } from "#scripts/client_core/reports/log";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import "#scripts/client_core/texts/i18n_const";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { getPlayerRecord } from "#scripts/game_data/own_record";
import "#scripts/global/definitions/game_event";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { messageManager } from "#scripts/protocol/message_manager";
import { sendMessage } from "#scripts/protocol/send_message";
import { AccountLogin } from "./account_login";
import { ConnectionRetry } from "./connection_retry";
import { registerDebugLogins } from "./debug_login";
import { Launcher } from "./launcher";
import { LoginCode, type Logout, LogoutReason } from "./login_codes";
import {
  askToReconnect,
  type ConnectionDialog,
  formatErrorCode,
  showConnectionLost,
  showOtherLogin,
  showUpdateRequired,
  showVersionTooOld,
  timeOutTip,
} from "./login_dialogs";
import { LoginQueue } from "./login_queue";
import { createLoginRequest } from "./login_request";
import { maintenanceNotice } from "./maintenance_notice";
import { MESSAGE_BOX, PersistentDialog } from "./persistent_dialog";
import { Timeout } from "./timeout";

type LoginResponse = ResponseFields<typeof ClientProtocols.Login>;

@regSysConfig("LoginManagerClass")
class LoginSettings {
  pcwxVerTipsShowRestart = false;
  /** Whether to log in again after a lost connection, even if the game could be resumed. */
  reconnectForceLogin = true;
}

enum TcpState {
  Idle = 0,
  Open = 1,
  /** The message box about repeated failures is open. */
  Failed = 2,
  Reconnecting = 3,
}

/** Seconds after which the player is asked about a connection that neither opens nor fails. */
const OPEN_TIMEOUT_SECONDS = 10;
/** Default number of seconds before a login without a response is repeated. */
const RESEND_SECONDS = 5;
const DEFAULT_QUEUE_SECONDS = 10;
/**
 * Additional seconds of silence that are allowed while files are loading, or if nothing arrived during the
 * previous login.
 */
const EXTRA_SILENCE_SECONDS = 60;

/**
 * The player's login to the game server, from the start of the game until the logout. Logs in on every new
 * connection, and restores lost ones. A socket that was closed on request never reconnects by itself, so code
 * that closes it here has to reconnect or ask the player.
 */
export class LoginManagerClass {
  static readonly instance = new LoginManagerClass();

  readonly _TAG = "[LoginManager]";

  /** Whether the account service has accepted the player. */
  isSDKLogin = false;
  /** Whether the server has accepted a login in this run. */
  isBindUser = false;
  isGameEnter = false;
  /** Whether a login has been completed at least once. */
  isGameLogin = false;
  /** Whether the login on this connection is complete. */
  completed = false;
  /**
   * Whether another device uses the account. If so, nothing reconnects until the player restarts the game.
   */
  isOthersLogin = false;
  /** Whether the player is switching to another server. The window for switching asks for the restart. */
  isSwitchServer = false;

  tcpState = TcpState.Idle;
  /** Whether the socket is being reopened because the game has returned from the background. */
  backgroundClose = false;
  /**
   * Whether the player is being asked about a lost connection. False for the message box about repeated
   * failures, see `TcpState.Failed`.
   */
  modalShown = false;
  /** Number of `TCP_TIMEOUT` events since the last heartbeat. */
  timeOutCount = 0;
  /** Number of `TCP_ERROR_TIMEOUT` events since the last heartbeat. */
  timeErrCount = 0;
  /**
   * Number of `TCP_TIMEOUT` events that are tolerated. Contains a random part, chosen once, so that not all
   * players reconnect at the same moment.
   */
  _tcpTimeOutCount = 0;

  /**
   * Number of successive logins that the server refused, perhaps because the data from the account service is
   * outdated.
   */
  private refusals = 0;
  /** Whether a heartbeat was answered since the last login was sent. */
  private wasHeartbeatAnswered = false;
  /**
   * Whether the server closed the connection during the game. If so, failed attempts to reconnect are
   * repeated before the player is asked, because a restart of the server takes some seconds.
   */
  private wasClosedByServer = false;
  /**
   * Whether nothing arrived during the last login. If so, a longer silence is allowed, because the player's
   * record is long, and shares the connection with all files that are still loading.
   */
  private wasLoginSilent = false;

  private readonly question = new PersistentDialog();
  private readonly accountLogin = new AccountLogin(this.question, () => this.contentTCP());
  private readonly queue = new LoginQueue(() => this.onQueueEnd());
  private readonly retry = new ConnectionRetry();
  private readonly openTimeout = new Timeout();
  private readonly bindUserTimer = new Timeout();
  private readonly gameEnterTimer = new Timeout();
  private readonly reconnectTimer = new Timeout();
  /**
   * Runs for a moment after the return from the background, during which the player isn't notified of a lost
   * connection.
   */
  private readonly timerModal = new Timeout();

  init() {
    this.log("============ init");
    this.clearLogin();
    this.listenEvents();
    registerDebugLogins();
  }

  private listenEvents() {
    const { accountLogin } = this;
    Notifier.listen(FrameEvent.SDK_LOGIN_SUCCESS, this.loginSuccess, this);
    Notifier.listen(FrameEvent.NATIVE_SDK_LOGIN_FAIL, accountLogin.onFailure, accountLogin);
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

  /** Whether requests can be sent: the socket is open and the player is logged in. */
  get isContentServer() {
    return core.TCP.isOpened() && this.completed;
  }

  log(...args: unknown[]) {
    if (DEBUG_MODEL) Log.d(this._TAG, ...args);
  }

  // Account

  /** Continues the login after the account service has accepted the player. */
  loginSuccess(login?: { isCreate?: unknown }) {
    core.UserInfo.isCreate = login?.isCreate;
    this.isSDKLogin = true;
    core.ConsoleTool.updateDebug();
    this.accountLogin.onSuccess();
  }

  /** Logs the player out. A restart follows. */
  logoutGame() {
    this.clearLogin();
    this.stopLogin();
    this.accountLogin.cancel();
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

  // Connecting

  /** Opens the socket, unless maintenance keeps the player out. */
  contentTCP() {
    if (SystemInfo.blockServerDownLogin && Launcher.isServerDown) {
      Launcher.checkStopServer(SystemInfo);
      if (Launcher.isServerDown) return;
    }
    this.retry.cancel();
    // The last attempt timed out: drop its half-open socket before connecting again.
    if (!core.TCP.isOpened() && !this.openTimeout.isPending) core.TCP.close();
    core.TCP.connect(SystemInfo.webSocketUrl);
    this.startOpenTimeout();
  }

  /**
   * Asks the player if the socket neither opens nor fails, as on networks that drop everything. The attempt
   * continues behind the question, because a slow network may still open the socket.
   */
  private startOpenTimeout() {
    if (core.TCP.isOpened() || this.openTimeout.isPending) return;
    this.openTimeout.start(OPEN_TIMEOUT_SECONDS, () => {
      const isOtherQuestion = this.question.isOpen && !this.modalShown;
      if (!core.TCP.isOpened() && !core.TCP.isTimerInited && !isOtherQuestion) this.onTcpErr(false);
    });
  }

  onTcpOpen() {
    this.tcpState = TcpState.Open;
    this.completed = false;
    this.timeOutCount = 0;
    this.timeErrCount = 0;
    this.modalShown = false;
    this.wasClosedByServer = false;
    this.openTimeout.cancel();
    this.retry.cancel();
    this.question.withdraw();
    ViewFactory.closeWindow("loading_window");
    ViewFactory.closeWindow(MESSAGE_BOX);
    core.SDK.isLogout = false;
    // Register this listener last. The response also contains the player's record, which another listener has
    // to store before the login is complete.
    messageManager.listen(ClientProtocols.Login, this.onBindUser, this);
    if (this.isReconnect()) {
      if (!SystemInfo.reconnectForceLogin) {
        this.sendReconnect();
        return;
      }
      this.log("断线重连时，强制登录！！！！");
    }
    this.sendBindUser();
  }

  onRestart() {
    this.stopConnecting();
  }

  private stopConnecting() {
    this.retry.cancel();
    this.openTimeout.cancel();
    core.TCP.close();
  }

  // Login to the game server

  sendBindUser() {
    if (core.UserInfo.loginWaiting) return;
    GALog.ga(GAEvent.c_login, { stage: GAPropValue.req });
    sendMessage("Login", createLoginRequest());
    this.scheduleResend();
  }

  /** Sends a login again if there is no response. Also called after an attempt to resume the game. */
  private scheduleResend() {
    this.wasHeartbeatAnswered = false;
    // Send a heartbeat now. The automatic one is only sent after a silence, and the main line's fight reports
    // may prevent that.
    core.TCP.sendHeartBeat();
    this.bindUserTimer.start(getResendSeconds(), () => {
      if (!core.TCP.isOpened() || this.completed) return;
      // The server responds in order. Until the heartbeat is answered, the login may still be on its way over
      // a slow connection.
      if (this.isBindUser && !this.wasHeartbeatAnswered) return this.scheduleResend();
      GALog.stat(BIEventType.BindUserTimeout);
      this.sendBindUser();
    });
  }

  onBindUser(response: LoginResponse) {
    // Stop if another response in the same frame has closed the connection.
    if (!core.TCP.isOpened()) return;
    const { Code, Seconds } = response;
    GALog.ga(GAEvent.c_login, { stage: GAPropValue.resp, err_code: Code });
    this.bindUserTimer.cancel();
    if (Code === LoginCode.Success) this.onAccepted(response);
    else if (Code === LoginCode.MustQueue) this.queue.enter(Seconds || DEFAULT_QUEUE_SECONDS);
    else if (Code === LoginCode.ServerDown) {
      core.TCP.close();
      this.serverShutdown();
      Launcher.isServerDown = true;
    } else this.onRefused(response);
  }

  private onAccepted({ ServerTs }: LoginResponse) {
    core.TCP.clearTickCountBefore();
    ServerTime.init(ServerTs ?? clock.now());
    this.refusals = 0;
    this.isBindUser = true;
    this.queue.leave();
    maintenanceNotice.withdraw();
    this.onGameEnter({});
  }

  private onRefused(response: LoginResponse) {
    const { Code, Msg } = response;
    this.refusals++;
    core.TCP.close();
    this.onLogout(response);
    Log.e(this._TAG, "tcp登录失败", { Code, Msg });
    this.checkVersion(response);
  }

  checkVersion({ Code, Msg }: { Code?: number; Msg?: string }) {
    if (Code === LoginCode.VersionTooOld) showVersionTooOld(this.question, Msg);
  }

  /**
   * Tries again, because the server may have room now. After a lost connection, the login follows when it is
   * restored.
   */
  private onQueueEnd() {
    if (core.TCP.isOpened()) this.sendBindUser();
  }

  private stopLogin() {
    this.bindUserTimer.cancel();
    this.gameEnterTimer.cancel();
    this.queue.leave();
  }

  checkLoginFZ(_login?: unknown) {}

  // Resuming the game

  /**
   * Whether to resume the game instead of logging in again. Only true until the server's time passes the last
   * login, so almost never.
   */
  private isReconnect() {
    const lastLogin = getPlayerRecord().timeManger?.LastLoginTime ?? 0;
    return this.isGameEnter && ServerTime.getServerTime() <= lastLogin;
  }

  private sendReconnect() {
    const { userId: UserId, playerId: PlayerId } = core.UserInfo;
    const fields = { UserId, PlayerId, ClientVersion: SystemInfo.version, Token: getPlayerRecord().Token };
    // Don't use `sendRequest`, because it holds back all requests until this one has succeeded.
    messageManager.request(ClientProtocols.Reconnect, fields, this.onReconnect, this);
    GALog.ga(GAEvent.c_reconnect, { stage: GAPropValue.req });
    this.scheduleResend();
  }

  onReconnect(response: ResponseFields<typeof ClientProtocols.Reconnect>) {
    const { Code } = response;
    if (Code !== LoginCode.Success) {
      core.TCP.close();
      this.onLogout(Code === LoginCode.VersionTooOld ? { Code } : {});
      this.checkVersion(response);
      return;
    }
    this.checkGameLoginComplete();
    core.TCP.clearTickCountBefore();
    ViewFactory.closeWindow("loading_window");
  }

  // Entering the game

  onGameEnter({ error }: { error?: unknown }) {
    GALog.stat(BIEventType.GameEnterReceived);
    this.log("====== onGameEnter");
    this.gameEnterTimer.cancel();
    if (error) {
      GALog.stat(BIEventType.GameEnterError);
      return;
    }
    const language = { type: Const.SERVER_I18N, intData: 0, strData: SystemInfo.i18nLanguage };
    sendMessage("PersistClientSet", language);
    GALog.stat(BIEventType.GameEnterSuccess);
    this.isGameEnter = true;
    core.UserInfo.gameEnter = true;
    core.TCP.sendHeartBeat();
    GALog.stat(BIEventType.GameEnterOver);
    this.checkGameLoginComplete();
  }

  /** Called before the load tasks of a player who is already signed in. */
  sendSplitServer() {
    this.completed = false;
    this.sendGameEnter();
  }

  /**
   * Reports to the operators how long the player waits to enter the game. Sends nothing to the game server.
   */
  sendGameEnter() {
    this.gameEnterTimer.start(getResendSeconds(), () => {
      if (!core.TCP.isOpened() || this.isGameEnter) return;
      GALog.stat(BIEventType.GameEnterTimeout);
      this.sendGameEnter();
    });
  }

  checkGameLoginComplete() {
    if (!this.isBindUser) {
      this.log("no login yet");
      this.sendBindUser();
      return;
    }
    if (!this.isGameEnter) {
      this.log("not in the game yet");
      this.sendGameEnter();
      return;
    }
    this.isGameLogin = true;
    if (core.Share.isShare) {
      core.Share.handleSNSShare();
      // If the login is still valid after the share, there is nothing else to do.
      if (this.completed) return;
    } else GALog.stat(BIEventType.SNSHandleOnShow);
    this.handleGameLoginSuccess();
  }

  private handleGameLoginSuccess() {
    Log.d(this._TAG, "============= 游戏信息同步成功！");
    Launcher.initData();
    this.completed = true;
    Notifier.trigger(FrameEvent.ON_GAME_LOGINED);
    if (SystemInfo.orderSupplement) core.SDK.checkCacheOrder(5);
    core.SDK.checkUpLoadOnce();
    Launcher.checkLaunchComplete();
  }

  // Return from the background

  /**
   * Restores the connection and the login. Called when the game returns from the background, and when
   * maintenance is over.
   */
  connect() {
    if (!core.Frame.inited || this.isOthersLogin) return;
    if (Launcher.isServerDown) {
      Launcher.checkStopServer(SystemInfo);
      if (Launcher.isServerDown) return;
    }
    if (!this.isAccountLoggedIn) {
      if (SystemInfo.backgroundAutoLogin) this.accountLogin.start();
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

  /**
   * Called when the game returns from the background. For a moment, the player isn't notified of errors and
   * closed connections.
   */
  onShow() {
    this.timerModal.cancel();
    if (SystemInfo.backgroundNoModal) this.timerModal.start(SystemInfo.backgroundNoModal / 1000);
  }

  // Failures of the connection

  onTcpErr(hasFailed = true) {
    Log.d(this._TAG, "onTcpErr ---", this.isSDKLogin);
    if (isUnderMaintenance() || this.isSwitchServer) return;
    if (hasFailed) core.TCP.close();
    this.openTimeout.cancel();
    this.completed = false;
    if (this.isOthersLogin) return;
    if (this.wasClosedByServer && hasFailed) return this.reconnect();
    this.onConnectionLost(`i18n_11181${formatErrorCode()}`, this.backgroundClose ? 2 : 1, askToReconnect);
    ConsoleTool.printWarn("网络错误!");
  }

  onTcpClose() {
    Log.d(this._TAG, "onTcpClose ---");
    if (isUnderMaintenance()) return;
    const hadLogin = this.completed;
    this.completed = false;
    if (core.TCP.isTimerInited) {
      // Let the socket reconnect by itself. Only step in if there was no login, because a server that opens
      // and closes the connection would keep it reconnecting forever.
      if (hadLogin) this.wasClosedByServer = true;
      else this.reconnect();
    } else if (!core.SDK.isLogout) {
      this.onConnectionLost(timeOutTip(), 4, showConnectionLost);
    }
    this.backgroundClose = false;
    ConsoleTool.printWarn("网络已断开!");
  }

  /** Called every second once the open socket has been silent for `tickTimeOut`. */
  onTcpTimeout() {
    this.timeOutCount++;
    // Allow a longer silence on a slow connection, because messages wait behind files.
    const { isReceiving } = downloadQueue;
    if (
      this.timeOutCount >
      this.tcpTimeOutCount + (this.wasLoginSilent || isReceiving ? EXTRA_SILENCE_SECONDS : 0)
    ) {
      this.wasLoginSilent = !this.completed;
      Log.d(this._TAG, "the server has stopped responding, closing the connection");
      core.TCP.close();
      this.onLogout({});
      return;
    }
    if (!isReceiving && this.checkNetErrorShowLoading())
      this.popLoadingWindow(timeOutTip(), this.backgroundClose ? 2 : 1, 2);
    ConsoleTool.print("网络超时了!");
  }

  private get tcpTimeOutCount() {
    const { tcpTimeOutCount, tcpTimeOutRankCount } = SystemInfo;
    this._tcpTimeOutCount ||= tcpTimeOutCount + Math.trunc(tcpTimeOutRankCount * Math.random());
    return this._tcpTimeOutCount;
  }

  onStartReconnect() {
    this.startOpenTimeout();
    // Don't cover the message box about repeated failures.
    if (this.tcpState === TcpState.Failed) return;
    this.tcpState = TcpState.Reconnecting;
    if (this.checkNetErrorShowLoading()) this.popLoadingWindow("i18n_11188", 1, 7);
  }

  /** Called after every five seconds without a connection. */
  onTcpErrorTimeout() {
    if (!this.checkNetErrorShowLoading()) return;
    if (++this.timeErrCount < SystemInfo.tcpTimeErrCount) return;
    this.timeErrCount = 0;
    if (!this.question.isOpen) this.askAfterFailures();
    // Check for maintenance, which is only announced in the settings.
    Launcher.checkStopServer();
  }

  private askAfterFailures() {
    this.tcpState = TcpState.Failed;
    ViewFactory.closeWindow("loading_window");
    this.question.open({ content: timeOutTip() }, () => {
      this.tcpState = TcpState.Reconnecting;
      // Stop the old attempt, because browsers keep it open for minutes on a dead connection.
      this.stopConnecting();
      this.onStartReconnect();
      this.contentTCP();
    });
  }

  // Reconnecting

  /** Reconnects after a connection was lost and nothing else restores it, or asks the player first. */
  private onConnectionLost(text: string, delay: number, dialog: ConnectionDialog) {
    // Do nothing in the background: the player can't read a question there, and returning to the game
    // reconnects anyway.
    if (!core.Frame.isForeground && core.UserInfo.gameEnter) return;
    const canAsk = !this.backgroundClose && this.checkNetErrorShowLoading();
    if (canAsk && !this.timerModal.isPending) return this.showDialog(dialog, text, () => this.contentTCP());
    if (canAsk) ViewFactory.closeWindow("loading_window");
    else this.popLoadingWindow(text, delay, 4);
    this.backgroundClose = false;
    this.reconnect();
  }

  /** Closes the connection and tries again. After too many attempts, the player decides. */
  private reconnect(action = () => this.contentTCP()) {
    // Close the socket first, because an open one would count as connected.
    core.TCP.close();
    // Don't reconnect: the notice about the switch already asks for a restart.
    if (this.isSwitchServer) return;
    const delaySeconds = this.retry.schedule(action);
    if (delaySeconds === undefined) this.showDialog(askToReconnect, `i18n_11181${formatErrorCode()}`, action);
    else if (delaySeconds > 0) this.popLoadingWindow("i18n_11188", 0, delaySeconds + 1);
  }

  // Windows about a lost connection

  /**
   * Asks the player about the lost connection. In the meantime, the game keeps trying to reconnect, unless
   * the server itself refuses the player. The question is withdrawn once a socket opens.
   */
  private showDialog(dialog: ConnectionDialog, text: string, reconnect: () => void) {
    // Don't retry if the server itself refuses the player. Then only the player decides when to try again.
    if (this.refusals === 0 && !maintenanceNotice.isOpen)
      this.retry.scheduleLateRetry(() => this.retryDuringDialog());
    if (this.modalShown) return;
    ViewFactory.closeWindow("loading_window");
    this.modalShown = true;
    dialog(this.question, text, () => {
      this.modalShown = false;
      this.retry.resetAttempts();
      reconnect();
    });
  }

  /**
   * Tries to reconnect while the player is asked about the lost connection. Not in the background, because
   * returning to the game reconnects anyway.
   */
  private retryDuringDialog() {
    if (this.modalShown && core.Frame.isForeground) this.contentTCP();
  }

  /**
   * Withdraws the question about the lost connection during maintenance, because the maintenance notice
   * already explains the problem.
   */
  withdrawQuestion() {
    if (!this.modalShown && this.tcpState !== TcpState.Failed) return;
    this.modalShown = false;
    this.tcpState = TcpState.Reconnecting;
    this.question.withdraw();
  }

  popLoadingWindow(text: string, delay: number, hideTime: number) {
    if (this.modalShown) return;
    ViewFactory.popWindow(
      "loading_window",
      { text, delay, showWifi: true },
      { hideTime, touchEnabled: true },
    );
  }

  /** Whether there is a scene that can show windows. */
  checkNetErrorShowLoading() {
    return game.scene.children.length > 0;
  }

  // Messages from the server

  /** Handles the end of a login, which the server or a long silence has caused. */
  onLogout({ Reason, Code }: Logout) {
    this.stopLogin();
    Log.d(this._TAG, "onLogout ---");
    this.isSDKLogin = false;
    this.isGameEnter = false;
    this.isOthersLogin = false;
    this.completed = false;
    this.timeOutCount = 0;
    this.timeErrCount = 0;
    core.SDK.isLogout = true;
    core.TCP.stopCheckTimer();
    if (Reason === LogoutReason.ServerSwitched) Notifier.trigger(FrameEvent.SERVER_SWITCHED);
    else if (Reason === LogoutReason.OtherLogin) {
      this.isOthersLogin = true;
      showOtherLogin(this.question);
    } else if (Code !== LoginCode.VersionTooOld) {
      // After two refusals, sign in again: the data from the account service may be outdated.
      const keepsAccount = SystemInfo.tcpReconnectSkipLogin && this.refusals < 2;
      this.reconnect(keepsAccount ? undefined : () => this.accountLogin.start());
    }
  }

  /**
   * Shows the maintenance notice if maintenance is the reason for the logout. Without `logout`, the server
   * has refused a login because of maintenance.
   */
  serverShutdown(logout?: Logout) {
    if (!logout || logout.Reason === LogoutReason.Maintenance) maintenanceNotice.open();
  }

  onHeartBeat(response: { ServerTs?: number }) {
    this.timeOutCount = 0;
    this.timeErrCount = 0;
    this.wasHeartbeatAnswered = true;
    this.wasLoginSilent = false;
    Notifier.trigger(FrameEvent.HEAD_BEAT, response);
  }

  reloadConfig() {
    showUpdateRequired(this.question);
  }

  onRespMultiServerSwitch({ Code }: { Code?: number }) {
    if (Code === 0) this.isSwitchServer = true;
  }
}

const getResendSeconds = () =>
  SystemInfo.bindGameTimeout ? SystemInfo.bindGameTimeout / 1000 : RESEND_SECONDS;

/** Returns the number of seconds that the game was in the background. */
function getBackgroundSeconds() {
  const since = core.Share.startTime;
  return since ? (clock.now() - since) / 1000 : 0;
}

/**
 * Whether maintenance keeps this player out, which never applies to testers. Callers neither reconnect nor
 * ask anything then, because the maintenance notice explains the problem.
 */
const isUnderMaintenance = () =>
  Launcher.isServerDown && !ConsoleTool.$debugUID.includes(core.UserInfo.userId);

export const LoginManager = LoginManagerClass.instance;

core.setModule("LoginManager", LoginManager);

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends LoginSettings {}
}

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    LoginManager: LoginManagerClass;
  }
}
