import { game } from "#engine/game";
import { traffic } from "#engine/traffic";
import { ConsoleTool } from "#scripts/client_core/debug/console_tool";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import "#scripts/client_core/time/server_time";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import "#scripts/global/facts/game_event";
import { ConnectionRetry } from "./connection_retry";
import { Launcher } from "./launcher";
import {
  askAboutOtherLogin,
  askAboutVersion,
  askToReconnect,
  type ConnectionDialog,
  errorCode,
  tellOfLoss,
  timeOutTip,
} from "./login_dialogs";
import { maintenanceNotice } from "./maintenance_notice";
import { MESSAGE_BOX, StandingQuestion } from "./standing_question";
import { Timeout } from "./timeout";

export enum TcpState {
  Idle = 0,
  Open = 1,
  /** The message box about repeated failures is up. */
  Failed = 2,
  Reconnecting = 3,
}

/** `Reason` of a server that logs a player out. */
enum TickOut {
  OtherLogin = 1,
  Maintenance = 103,
  ServerSwitched = 104,
}

/** `Code` of a login that this client is too old for. */
export const VERSION_TOO_OLD = 8;

/** Seconds after which the player is asked about a connection that neither opens nor fails. */
const LONGEST_OPENING = 10;

/** Seconds that a login gets beyond the usual silence, when the one before it brought nothing else. */
const MORE_PATIENCE = 60;

/** Why a login has ended: the server's reason, or the `Code` of a login that it refused. */
export interface Logout {
  Reason?: number;
  Code?: number;
}

/**
 * What becomes of the game when its connection does not hold. A socket that was closed on request never comes back
 * by itself, so whoever closes it here either connects again or asks the player.
 */
export abstract class GameConnection {
  readonly _TAG = "[LoginManager]";
  /** The account service has accepted the player. */
  isSDKLogin = false;
  /** Somebody else plays with the account: nothing reconnects before the player has restarted the game. */
  isOthersLogin = false;
  isGameEnter = false;
  /** The login on this connection is complete. */
  completed = false;
  tcpState = TcpState.Idle;
  /** Silences since the last news, and failures to reconnect. */
  timeOutCount = 0;
  timeErrCount = 0;
  /** The player goes to another server; its window asks for the restart. */
  isSwitchServer = false;
  /** A question about the connection is up. */
  modalShown = false;
  /** The socket was closed because the game stayed away too long, or reconnects on the way back. */
  backgroundClose = false;
  /** Drawn once, so that not all players reconnect at the same moment. */
  _tcpTimeOutCount = 0;

  /** Logins that the server refused in a row: what the account service gave us may be too old. */
  protected refusals = 0;
  /** A heartbeat was answered since the last login was sent. */
  protected hasNews = false;
  /** The server has hung up on a player in the game. It may be starting anew, which takes it some seconds. */
  private isReturning = false;
  /** The last login brought no news. The player's record is long, and shares the line with all that still loads. */
  private wasLoginSilent = false;
  protected readonly question = new StandingQuestion();
  /** Just back from the background, when a lost connection is nothing to talk about. */
  private readonly timerModal = new Timeout();
  private readonly opening = new Timeout();
  private readonly retry = new ConnectionRetry();

  /** Signs in at the account service anew, and connects then. */
  protected abstract loginAccount(): void;

  private get tcpTimeOutCount() {
    const { tcpTimeOutCount, tcpTimeOutRankCount } = SystemInfo;
    this._tcpTimeOutCount ||= tcpTimeOutCount + Math.trunc(tcpTimeOutRankCount * Math.random());
    return this._tcpTimeOutCount;
  }

  // Connecting

  /** Opens the socket, unless maintenance keeps the player out. */
  contentTCP() {
    if (SystemInfo.blockServerDownLogin && Launcher.isServerDown) {
      Launcher.checkStopServer(SystemInfo);
      if (Launcher.isServerDown) return;
    }
    this.retry.cancel();
    // A try that was waited for in vain makes room for the next one.
    if (!core.TCP.isOpened() && !this.opening.pending) core.TCP.close();
    core.TCP.connect(SystemInfo.webSocketUrl);
    this.watchOpening();
  }

  protected onOpened() {
    this.tcpState = TcpState.Open;
    this.completed = false;
    this.timeOutCount = 0;
    this.timeErrCount = 0;
    this.modalShown = false;
    this.isReturning = false;
    this.opening.cancel();
    this.retry.cancel();
    this.question.withdraw();
    ViewFactory.closeWindow("loading_window");
    ViewFactory.closeWindow(MESSAGE_BOX);
    core.SDK.isLogout = false;
  }

  /** Closes what is left of the connection and tries again; when that does not help, the player decides. */
  private reconnect(action = () => this.contentTCP()) {
    // Still open, it would count as connected.
    core.TCP.close();
    // The notice of the switch asks for a restart.
    if (this.isSwitchServer) return;
    const pause = this.retry.again(action);
    if (pause === undefined) this.ask(askToReconnect, `i18n_11181${errorCode()}`, action);
    else if (pause > 0) this.popLoadingWindow("i18n_11188", 0, pause + 1);
  }

  /**
   * Networks that swallow everything answer with neither an opened socket nor an error. A slow one may still open it:
   * the try goes on behind the question.
   */
  private watchOpening() {
    if (core.TCP.isOpened() || this.opening.pending) return;
    this.opening.start(LONGEST_OPENING, () => {
      const isOtherQuestion = this.question.isOpen && !this.modalShown;
      if (!core.TCP.isOpened() && !core.TCP.isTimerInited && !isOtherQuestion) this.onTcpErr(false);
    });
  }

  // What the socket tells

  onTcpErr(hasFailed = true) {
    Log.d(this._TAG, "onTcpErr ---", this.isSDKLogin);
    if (this.isUnderMaintenance() || this.isSwitchServer) return;
    if (hasFailed) core.TCP.close();
    this.opening.cancel();
    this.completed = false;
    if (this.isOthersLogin) return;
    if (this.isReturning && hasFailed) return this.reconnect();
    this.onConnectionLost(`i18n_11181${errorCode()}`, this.backgroundClose ? 2 : 1, askToReconnect);
    ConsoleTool.printWarn("网络错误!");
  }

  onTcpClose() {
    Log.d(this._TAG, "onTcpClose ---");
    if (this.isUnderMaintenance()) return;
    const hadLogin = this.completed;
    this.completed = false;
    if (core.TCP.isTimerInited) {
      // The socket comes back by itself. A server that opens and closes it would keep it at that for ever.
      if (hadLogin) this.isReturning = true;
      else this.reconnect();
    } else if (!core.SDK.isLogout) {
      this.onConnectionLost(timeOutTip(), 4, tellOfLoss);
    }
    this.backgroundClose = false;
    ConsoleTool.printWarn("网络已断开!");
  }

  /** The socket is open and silent; told every second until news comes. */
  onTcpTimeout() {
    this.timeOutCount++;
    // What it has to say waits behind files on a narrow line.
    const { isAlive } = traffic;
    if (this.timeOutCount > this.tcpTimeOutCount + (this.wasLoginSilent || isAlive ? MORE_PATIENCE : 0)) {
      this.wasLoginSilent = !this.completed;
      Log.d(this._TAG, "silent for too long");
      core.TCP.close();
      this.onLogout({});
      return;
    }
    if (!isAlive && this.checkNetErrorShowLoading())
      this.popLoadingWindow(timeOutTip(), this.backgroundClose ? 2 : 1, 2);
    ConsoleTool.print("网络超时了!");
  }

  /** Five more tries of the socket have failed. */
  onTcpErrorTimeout() {
    if (!this.checkNetErrorShowLoading()) return;
    if (++this.timeErrCount < SystemInfo.tcpTimeErrCount) return;
    this.timeErrCount = 0;
    if (!this.question.isOpen) this.askAfterFailures();
    // Perhaps it is maintenance, which only the settings tell.
    Launcher.checkStopServer();
  }

  private askAfterFailures() {
    this.tcpState = TcpState.Failed;
    ViewFactory.closeWindow("loading_window");
    this.question.ask({ content: timeOutTip() }, () => {
      this.tcpState = TcpState.Reconnecting;
      // Browsers hold on to a try that a dead line has swallowed, for minutes.
      this.stopConnecting();
      this.onStartReconnect();
      this.contentTCP();
    });
  }

  onStartReconnect() {
    this.watchOpening();
    if (this.tcpState === TcpState.Failed) return;
    this.tcpState = TcpState.Reconnecting;
    if (this.checkNetErrorShowLoading()) this.popLoadingWindow("i18n_11188", 1, 7);
  }

  /** The connection is gone and nobody tries to bring it back. */
  private onConnectionLost(text: string, delay: number, dialog: ConnectionDialog) {
    // In the background nobody reads a question, and whoever comes back into the game connects in any case.
    if (!core.Frame.isForeground && core.UserInfo.gameEnter) return;
    const canAsk = !this.backgroundClose && this.checkNetErrorShowLoading();
    if (canAsk && !this.timerModal.pending) return this.ask(dialog, text, () => this.contentTCP());
    if (canAsk) ViewFactory.closeWindow("loading_window");
    else this.popLoadingWindow(text, delay, 4);
    this.backgroundClose = false;
    this.reconnect();
  }

  // What the server tells

  /** The server, or too long a silence, has ended the login. */
  onLogout({ Reason, Code }: Logout) {
    Log.d(this._TAG, "onLogout ---");
    this.isSDKLogin = false;
    this.isGameEnter = false;
    this.isOthersLogin = false;
    this.completed = false;
    this.timeOutCount = 0;
    this.timeErrCount = 0;
    core.SDK.isLogout = true;
    core.TCP.stopCheckTimer();
    if (Reason === TickOut.ServerSwitched) Notifier.trigger(FrameEvent.SERVER_SWITCHED);
    else if (Reason === TickOut.OtherLogin) {
      this.isOthersLogin = true;
      askAboutOtherLogin(this.question);
    } else if (Code !== VERSION_TOO_OLD) {
      const keepsAccount = SystemInfo.tcpReconnectSkipLogin && this.refusals < 2;
      this.reconnect(keepsAccount ? undefined : () => this.loginAccount());
    }
  }

  /** For maintenance, whose notice says all there is to say about the connection. */
  withdrawQuestion() {
    if (!this.modalShown && this.tcpState !== TcpState.Failed) return;
    this.modalShown = false;
    this.tcpState = TcpState.Reconnecting;
    this.question.withdraw();
  }

  /** Without a reason it is maintenance. */
  serverShutdown(logout?: Logout) {
    if (!logout || logout.Reason === TickOut.Maintenance) maintenanceNotice.open();
  }

  checkVersion({ Code, Msg }: { Code?: number; Msg?: string }) {
    if (Code === VERSION_TOO_OLD) askAboutVersion(this.question, Msg);
  }

  onHeartBeat(answer: { ServerTs?: number }) {
    this.timeOutCount = 0;
    this.timeErrCount = 0;
    this.hasNews = true;
    this.wasLoginSilent = false;
    Notifier.trigger(FrameEvent.HEAD_BEAT, answer);
  }

  // The game comes and goes

  /** Errors and closes are nothing to talk about in the first moments after the game was away. */
  onShow() {
    this.timerModal.cancel();
    if (SystemInfo.backgroundNoModal) this.timerModal.start(SystemInfo.backgroundNoModal / 1000);
  }

  onRestart() {
    this.stopConnecting();
  }

  protected stopConnecting() {
    this.retry.cancel();
    this.opening.cancel();
    core.TCP.close();
  }

  // Windows

  popLoadingWindow(text: string, delay: number, hideTime: number) {
    if (this.modalShown) return;
    ViewFactory.popWindow(
      "loading_window",
      { text, delay, showWifi: true },
      { hideTime, touchEnabled: true },
    );
  }

  /** Whether a scene is there to show anything. */
  checkNetErrorShowLoading() {
    return game.scene.children.length > 0;
  }

  /** Behind the question the game goes on trying; an opened socket takes it back. */
  private ask(dialog: ConnectionDialog, text: string, reconnect: () => void) {
    // Where the server itself has kept the player out, the way back in is his.
    if (this.refusals === 0 && !maintenanceNotice.isOpen) this.retry.tryLater(() => this.connectUnasked());
    if (this.modalShown) return;
    ViewFactory.closeWindow("loading_window");
    this.modalShown = true;
    dialog(this.question, text, () => {
      this.modalShown = false;
      this.retry.forgive();
      reconnect();
    });
  }

  /** In the background it rests: whoever comes back from there connects in any case. */
  private connectUnasked() {
    if (this.modalShown && core.Frame.isForeground) this.contentTCP();
  }

  /** Its notice says all there is to say; testers are let through. */
  private isUnderMaintenance() {
    return Launcher.isServerDown && !ConsoleTool.$debugUID.includes(core.UserInfo.userId);
  }
}
