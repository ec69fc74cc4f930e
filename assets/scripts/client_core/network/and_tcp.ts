import { clock } from "#engine/clock";
import { scheduler } from "#engine/scheduler";
import { type EventName, FrameEvent } from "#scripts/client_core/events/event";
import { Notifier, reportException } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { ModuleMaps } from "#scripts/client_core/phone/frame_interface";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { GAPropValue } from "#scripts/client_core/reports/ga_event";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { SocketTask } from "./frame_socket";
import { type SocketMessage, TCPInterface } from "./frame_tcp";

const TAG = "[TCPClient]";

/** Seconds between two calls of `timerSchedule`. */
const TICK_SECONDS = 0.1;
/** If the device's clock jumps by more than this many milliseconds, its time was changed. */
const CLOCK_JUMP_MS = 1000;
/** `TCP_ERROR_TIMEOUT` is triggered each time this many successive checks have found no connection. */
const CHECKS_PER_REPORT = 5;

/** WebSocket close code: the server received a message that was too long. */
const CLOSE_MESSAGE_TOO_LONG = 1009;

const HEARTBEAT_PROTOCOL_ID = 5;
const LOGOUT_PROTOCOL_ID = 6;

/** The game socket. Once it has been open, it reconnects automatically until it is closed on request. */
export class AndTCP extends TCPInterface {
  private socketTask: SocketTask | undefined;
  /** Seconds since the last message or heartbeat. */
  private tickCount = 0;
  private lastTick = 0;
  /**
   * How far the device's clock was ahead of the monotonic one at the last tick, in milliseconds. 0 before the
   * first tick.
   */
  private clockLead = 0;
  /** Seconds since the last check of the connection. */
  private tickCount2 = 0;
  /** Number of successive checks without a connection. */
  private ucTickCount = 0;
  /** Messages received since the last frame. */
  private receivedMessages: SocketMessage[] = [];

  override connect(url: string) {
    Log.d(TAG, "doConnect tcp", this.connectStatus);
    if (this.connectStatus === this.CONNECT_STATUS_OPENING || this.isOpened()) return;
    GALog.ga("c_tcp", { stage: GAPropValue.start, url });
    this.connectStatus = this.CONNECT_STATUS_OPENING;
    // Close a failed socket: it may still be half open, and the player would be connected twice.
    this.socketTask?.close();
    const task = new SocketTask(SystemInfo.webSocketUrl);
    this.socketTask = task;
    task.onOpen(() => this.onOpen(task, url));
    task.onError((event) => this.onError(task, url, event));
    task.onClose(({ code }) => this.onClose(task, code));
    task.onMessage(({ data }) => this.onMessage(task, data));
  }

  override close() {
    this.connectStatus = this.CONNECT_STATUS_CLOSING;
    Log.d(TAG, "doConnect close", this.connectStatus);
    const task = this.socketTask;
    if (!task) return;
    this.socketTask = undefined;
    task.onClose(() => {
      Log.d(TAG, "close : onClose !");
      task.destroy();
      if (!this.socketTask) this.connectStatus = this.CONNECT_STATUS_FAIL;
    });
    task.onError(() => Log.d(TAG, "close : onErroe !"));
    task.close();
    this.stopCheckTimer();
    Log.d(TAG, "TCP close..............");
    this.deliverMessages();
  }

  override sendMsg(bytes: Uint8Array) {
    if (this.isOpened()) this.socketTask?.send(bytes);
    else Log.d(TAG, "socket is closed");
  }

  override sendHeartBeat() {
    if (!UserInfo.gameEnter && !UserInfo.loginWaiting) return;
    const heartBeat = {
      protoId: HEARTBEAT_PROTOCOL_ID,
      className: "HeartBeat",
      param: ["ClientTs", "ClientPkgId"],
    } as const;
    globalThis.ClientMessageHandle?.sendTcp(heartBeat, { ClientTs: clock.now(), ClientPkgId: 0 });
  }

  override startCheckTimer() {
    this.stopCheckTimer();
    this.isTimerInited = true;
    this.lastTick = clock.steady();
    scheduler.schedule(this, this.timerSchedule, { interval: TICK_SECONDS });
  }

  override stopCheckTimer() {
    this.isTimerInited = false;
    scheduler.unschedule(this, this.timerSchedule);
  }

  /**
   * Sends heartbeats and checks the connection. Measures real time: on a slow device, game time lags behind,
   * but the server's timeout doesn't.
   */
  override timerSchedule() {
    const now = clock.steady();
    const seconds = (now - this.lastTick) / 1000;
    this.lastTick = now;
    this.tickCount += seconds;
    // The server's time is calculated from the device's clock. If that clock was changed, a heartbeat
    // corrects the server's time.
    const clockLead = clock.now() - now;
    const hasClockJumped = Math.abs(clockLead - this.clockLead) > CLOCK_JUMP_MS;
    this.clockLead = clockLead;
    if (hasClockJumped || this.tickCount >= SystemInfo.heartBeatInterval) {
      if (this.isOpened()) this.sendHeartBeat();
      // Keep the remainder for the next heartbeat, but don't send several after a long pause.
      this.tickCount %= Math.max(TICK_SECONDS, SystemInfo.heartBeatInterval);
    }
    this.tickCount2 += seconds;
    if (this.tickCount2 < 1) return;
    this.reconnet();
    this.tickCount2 %= 1;
  }

  override reconnet() {
    // Skip the check in the background, because it runs again when the player returns.
    if (!core.Frame.isForeground) return;
    Log.d(TAG, "TCP reconnet..............");
    if (this.isOpened()) this.checkSilence();
    else if (++this.ucTickCount % CHECKS_PER_REPORT === 0)
      this.Notifier.trigger(FrameEvent.TCP_ERROR_TIMEOUT);
    // Check again, because a listener of `TCP_TIMEOUT` may have closed the socket.
    if (this.isOpened()) return;
    this.triggerOnBoth(FrameEvent.TCP_RECONNECT);
    this.connect(SystemInfo.webSocketUrl);
  }

  private checkSilence() {
    this.ucTickCount = 0;
    const now = clock.steady();
    if (this.tickCountBefore === 0) this.tickCountBefore = now;
    const { tickCountBefore = now } = this;
    if (now - tickCountBefore > SystemInfo.tickTimeOut) this.Notifier.trigger(FrameEvent.TCP_TIMEOUT);
  }

  private onOpen(task: SocketTask, url: string) {
    Log.d(TAG, "TCP webSocket opened...");
    if (!this.isCurrent(task)) return;
    this.connectStatus = this.CONNECT_STATUS_OK;
    // Restart the timeout, because the silence of the old connection doesn't count for the new one.
    this.clearTickCountBefore();
    this.triggerOnBoth(FrameEvent.TCP_OPENED);
    GALog.ga("c_tcp", { stage: GAPropValue.success, url });
    if (!this.isTimerInited) this.startCheckTimer();
  }

  private onError(task: SocketTask, url: string, { type }: Event) {
    Log.d(TAG, "TCP webSocket error...", type);
    GALog.ga("c_tcp", { stage: GAPropValue.failed, url, err_msg: type });
    if (!this.flushBeforeClose(task)) return;
    this.triggerOnBoth(FrameEvent.TCP_ERROR);
    GALog.uploadLogTimely(`TCP webSocket error...${type}`, "err_tcp");
  }

  private onClose(task: SocketTask, code: number) {
    Log.d(TAG, "WebSocket 已关闭！", code);
    if (!this.flushBeforeClose(task)) return;
    if (code === CLOSE_MESSAGE_TOO_LONG) this.triggerOnBoth(FrameEvent.TCP_REFUSED);
    this.triggerOnBoth(FrameEvent.TCP_CLOSE);
  }

  /**
   * Delivers the messages that arrived before the connection was lost. Returns whether the loss still has to
   * be reported: a listener may have closed or reopened the socket.
   */
  private flushBeforeClose(task: SocketTask) {
    if (!this.isCurrent(task)) return false;
    this.connectStatus = this.CONNECT_STATUS_FAIL;
    this.deliverMessages();
    return this.isCurrent(task);
  }

  private onMessage(task: SocketTask, frame: ArrayBuffer) {
    // Drop messages from an earlier connection, because they may belong to another account.
    if (!this.isCurrent(task)) return;
    let messages: SocketMessage[];
    try {
      messages = this.decodeMessage(frame);
    } catch (error) {
      return reportException(TAG, "unreadable frame:", error);
    }
    // Don't log whole messages: they are too long, and the login response contains credentials.
    Notifier.nextNoInfoLog = true;
    Notifier.trigger(FrameEvent.TCP_RECEIVE, { data: messages });
    this.tickCount = 0;
    this.tickCountBefore = clock.steady();
    for (const { protoId, data } of messages) {
      if (protoId === LOGOUT_PROTOCOL_ID) this.Notifier.trigger(FrameEvent.TCP_LOGOUT, data);
    }
    this.receivedMessages.push(...messages);
    scheduler.once(this, this.deliverMessages);
  }

  /**
   * Delivers the received messages. Called in the next frame, or when the connection ends, since a hidden tab
   * has no frames.
   */
  private deliverMessages() {
    const messages = this.receivedMessages;
    this.receivedMessages = [];
    for (const message of messages) {
      this.Notifier.nextNoInfoLog = true;
      this.Notifier.trigger(`tcp-${message.protoId}`, message);
    }
  }

  private isCurrent(task: SocketTask) {
    if (task === this.socketTask) return true;
    Log.d(TAG, "ws 已变更");
    return false;
  }

  /** Triggers an event on the global bus first, then on the socket's own. */
  private triggerOnBoth(event: EventName) {
    Notifier.trigger(event);
    this.Notifier.trigger(event);
  }
}

ModuleMaps.TCP = AndTCP;
