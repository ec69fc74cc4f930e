import { downloadQueue } from "#engine/download_queue";
import { game } from "#engine/game";
import { ConsoleTool } from "#scripts/client_core/debug/console_tool";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import "#scripts/client_core/time/server_time";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import "#scripts/global/definitions/game_event";
import { ConnectionRetry } from "./connection_retry";
import { Launcher } from "./launcher";
import {
  askToReconnect,
  type ConnectionDialog,
  formatErrorCode,
  showConnectionLost,
  showOtherLogin,
  showVersionTooOld,
  timeOutTip,
} from "./login_dialogs";
import { maintenanceNotice } from "./maintenance_notice";
import { MESSAGE_BOX, PersistentDialog } from "./persistent_dialog";
import { Timeout } from "./timeout";

export enum TcpState {
  Idle = 0,
  Open = 1,
  /** The message box about repeated failures is open. */
  Failed = 2,
  Reconnecting = 3,
}

/** Values of `Reason` when the server logs a player out. */
enum LogoutReason {
  OtherLogin = 1,
  Maintenance = 103,
  ServerSwitched = 104,
}

/** `Code` of a refused login if this client is too old. */
export const VERSION_TOO_OLD_CODE = 8;

/** Seconds after which the player is asked about a connection that neither opens nor fails. */
const OPEN_TIMEOUT_SECONDS = 10;

/**
 * Additional seconds of silence that are allowed while files are loading, or if nothing arrived during the
 * previous login.
 */
const EXTRA_SILENCE_SECONDS = 60;

/** Why a login has ended: the server's reason, or the `Code` of a refused login. */
export interface Logout {
  Reason?: number;
  Code?: number;
}

/**
 * Handles lost connections. A socket that was closed on request never reconnects by itself, so code that
 * closes it here has to reconnect or ask the player.
 */
export abstract class GameConnection {
  readonly _TAG = "[LoginManager]";
  /** Whether the account service has accepted the player. */
  isSDKLogin = false;
  /**
   * Whether another device uses the account. If so, nothing reconnects until the player restarts the game.
   */
  isOthersLogin = false;
  isGameEnter = false;
  /** Whether the login on this connection is complete. */
  completed = false;
  tcpState = TcpState.Idle;
  /** Number of `TCP_TIMEOUT` events since the last heartbeat. */
  timeOutCount = 0;
  /** Number of `TCP_ERROR_TIMEOUT` events since the last heartbeat. */
  timeErrCount = 0;
  /** Whether the player is switching to another server. The window for switching asks for the restart. */
  isSwitchServer = false;
  /**
   * Whether the player is being asked about a lost connection. False for the message box about repeated
   * failures, see `TcpState.Failed`.
   */
  modalShown = false;
  /** Whether the socket is being reopened because the game has returned from the background. */
  backgroundClose = false;
  /**
   * Number of `TCP_TIMEOUT` events that are tolerated. Contains a random part, chosen once, so that not all
   * players reconnect at the same moment.
   */
  _tcpTimeOutCount = 0;

  /**
   * Number of successive logins that the server refused, perhaps because the data from the account service is
   * outdated.
   */
  protected refusals = 0;
  /** Whether a heartbeat was answered since the last login was sent. */
  protected wasHeartbeatAnswered = false;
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
  protected readonly question = new PersistentDialog();
  /**
   * Runs for a moment after the return from the background, during which the player isn't notified of a lost
   * connection.
   */
  private readonly timerModal = new Timeout();
  private readonly openTimeout = new Timeout();
  private readonly retry = new ConnectionRetry();

  /** Signs in to the account service again, and then connects. */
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
    // The last attempt timed out: drop its half-open socket before connecting again.
    if (!core.TCP.isOpened() && !this.openTimeout.isPending) core.TCP.close();
    core.TCP.connect(SystemInfo.webSocketUrl);
    this.startOpenTimeout();
  }

  protected onOpened() {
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

  // Socket events

  onTcpErr(hasFailed = true) {
    Log.d(this._TAG, "onTcpErr ---", this.isSDKLogin);
    if (this.isUnderMaintenance() || this.isSwitchServer) return;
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
    if (this.isUnderMaintenance()) return;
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

  onStartReconnect() {
    this.startOpenTimeout();
    // Don't cover the message box about repeated failures.
    if (this.tcpState === TcpState.Failed) return;
    this.tcpState = TcpState.Reconnecting;
    if (this.checkNetErrorShowLoading()) this.popLoadingWindow("i18n_11188", 1, 7);
  }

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

  // Server events

  /** Handles the end of a login, which the server or a long silence has caused. */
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
    if (Reason === LogoutReason.ServerSwitched) Notifier.trigger(FrameEvent.SERVER_SWITCHED);
    else if (Reason === LogoutReason.OtherLogin) {
      this.isOthersLogin = true;
      showOtherLogin(this.question);
    } else if (Code !== VERSION_TOO_OLD_CODE) {
      // After two refusals, sign in again: the data from the account service may be outdated.
      const keepsAccount = SystemInfo.tcpReconnectSkipLogin && this.refusals < 2;
      this.reconnect(keepsAccount ? undefined : () => this.loginAccount());
    }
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

  /**
   * Shows the maintenance notice if maintenance is the reason for the logout. Without `logout`, the server
   * has refused a login because of maintenance.
   */
  serverShutdown(logout?: Logout) {
    if (!logout || logout.Reason === LogoutReason.Maintenance) maintenanceNotice.open();
  }

  checkVersion({ Code, Msg }: { Code?: number; Msg?: string }) {
    if (Code === VERSION_TOO_OLD_CODE) showVersionTooOld(this.question, Msg);
  }

  onHeartBeat(response: { ServerTs?: number }) {
    this.timeOutCount = 0;
    this.timeErrCount = 0;
    this.wasHeartbeatAnswered = true;
    this.wasLoginSilent = false;
    Notifier.trigger(FrameEvent.HEAD_BEAT, response);
  }

  // Background and foreground

  /**
   * Called when the game returns from the background. For a moment, the player isn't notified of errors and
   * closed connections.
   */
  onShow() {
    this.timerModal.cancel();
    if (SystemInfo.backgroundNoModal) this.timerModal.start(SystemInfo.backgroundNoModal / 1000);
  }

  onRestart() {
    this.stopConnecting();
  }

  protected stopConnecting() {
    this.retry.cancel();
    this.openTimeout.cancel();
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

  /** Whether there is a scene that can show windows. */
  checkNetErrorShowLoading() {
    return game.scene.children.length > 0;
  }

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
   * Whether maintenance keeps this player out, which never applies to testers. Callers neither reconnect nor
   * ask anything then, because the maintenance notice explains the problem.
   */
  private isUnderMaintenance() {
    return Launcher.isServerDown && !ConsoleTool.$debugUID.includes(core.UserInfo.userId);
  }
}
