import { clock } from "#engine/clock";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Const } from "#scripts/client_core/modules/const";
import { core } from "#scripts/client_core/modules/core_module";
import { BIEventType, GAEvent, GAPropValue } from "#scripts/client_core/reports/ga_event";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { getPlayerRecord } from "#scripts/game_data/own_record";
import "#scripts/client_core/texts/i18n_const";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { messageManager } from "#scripts/protocol/message_manager";
import { sendMessage } from "#scripts/protocol/send_message";
import { GameConnection, type Logout, VERSION_TOO_OLD_CODE } from "./game_connection";
import { Launcher } from "./launcher";
import { LoginQueue } from "./login_queue";
import { createLoginRequest } from "./login_request";
import { maintenanceNotice } from "./maintenance_notice";
import { Timeout } from "./timeout";

type LoginResponse = ResponseFields<typeof ClientProtocols.Login>;

@regSysConfig("LoginManagerClass")
class LoginSettings {
  pcwxVerTipsShowRestart = false;
  /** Whether to log in again after a lost connection, even if the game could be resumed. */
  reconnectForceLogin = true;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends LoginSettings {}
}

/** `Code` of an accepted login, or of a game that was resumed. */
const SUCCESS_CODE = 0;
const SERVER_DOWN_CODE = 7;
const MUST_QUEUE_CODE = 16;

/** Default number of seconds before a login without a response is repeated. */
const RESEND_SECONDS = 5;
const DEFAULT_QUEUE_SECONDS = 10;

/** Logs in on every new connection, and handles everything until the player can play. */
export abstract class GameLogin extends GameConnection {
  /** Whether a login has been completed at least once. */
  isGameLogin = false;
  /** Whether the server has accepted a login in this run. */
  isBindUser = false;
  private readonly bindUserTimer = new Timeout();
  private readonly gameEnterTimer = new Timeout();
  private readonly queue = new LoginQueue(() => this.onQueueEnd());

  log(...args: unknown[]) {
    if (DEBUG_MODEL) Log.d(this._TAG, ...args);
  }

  protected stopLogin() {
    this.bindUserTimer.cancel();
    this.gameEnterTimer.cancel();
    this.queue.leave();
  }

  override onLogout(logout: Logout) {
    this.stopLogin();
    super.onLogout(logout);
  }

  // Login

  onTcpOpen() {
    this.onOpened();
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
    if (Code === SUCCESS_CODE) this.onAccepted(response);
    else if (Code === MUST_QUEUE_CODE) this.queue.enter(Seconds || DEFAULT_QUEUE_SECONDS);
    else if (Code === SERVER_DOWN_CODE) {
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

  /**
   * Tries again, because the server may have room now. After a lost connection, the login follows when it is
   * restored.
   */
  private onQueueEnd() {
    if (core.TCP.isOpened()) this.sendBindUser();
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

  // Resuming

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
    if (Code !== SUCCESS_CODE) {
      core.TCP.close();
      this.onLogout(Code === VERSION_TOO_OLD_CODE ? { Code } : {});
      this.checkVersion(response);
      return;
    }
    this.checkGameLoginComplete();
    core.TCP.clearTickCountBefore();
    ViewFactory.closeWindow("loading_window");
  }
}

const getResendSeconds = () =>
  SystemInfo.bindGameTimeout ? SystemInfo.bindGameTimeout / 1000 : RESEND_SECONDS;
