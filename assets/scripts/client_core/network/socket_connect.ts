import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { Timer } from "#scripts/client_core/time/timer";
import type { SocketTask } from "./frame_socket";

const TAG = "[SocketConnect]";

const TICK_SECONDS = 0.1;

export enum ConnectState {
  Idle = 0,
  Connecting = 1,
  Open = 2,
  DisConnected = 3,
}

export interface SocketHandlers {
  url: string;
  onOpen(event: Event): void;
  onError(event: Event): void;
  onClose(event: CloseEvent): void;
  /** Called with each message. The event's `data` contains the bytes of a frame. */
  onMsg(event: MessageEvent<ArrayBuffer>): void;
  sendHeartBeat(): void;
}

/**
 * A connection in addition to the game socket. It reconnects automatically, and leaves the messages to its
 * owner.
 */
export class SocketConnect {
  /** URL of the next connection. The owner may change it. */
  url: string;
  connectStatus = ConnectState.Idle;
  /** Whether a lost connection is reopened, and `timeoutInterval` applies. */
  keepConnect = true;
  /** Seconds between two attempts to reconnect. */
  checkInterval = 0.1;
  /** Seconds between two heartbeats. */
  heartInterval = 3;
  /**
   * Seconds without a call of `onHeartBeat` after which the connection is closed until the next `connect`; 0
   * for no limit.
   */
  timeoutInterval = 0;
  private socket: SocketTask | undefined;
  private checkTick = 0;
  private heartTick = 0;
  private timeoutTick = 0;

  static createConnect(handlers: SocketHandlers) {
    const connection = new SocketConnect(handlers);
    connection.connect(handlers.url);
    return connection;
  }

  constructor(private readonly handlers: SocketHandlers) {
    this.url = handlers.url;
  }

  connect(url: string) {
    Log.d(TAG, "connect", url);
    if (!url) return Log.e(TAG, "connect fail, invalid url:", url);
    this.connectStatus = ConnectState.Connecting;
    Timer.setTimer(this, this.onTick, TICK_SECONDS);
    const task = core.Frame.createSocketTask(url, "arraybuffer");
    this.socket = task;
    task.onOpen((event) => {
      if (!this.checkSocket(task)) return;
      Log.d(TAG, "connect opened...");
      this.connectStatus = ConnectState.Open;
      this.handlers.onOpen(event);
    });
    task.onError((event) => {
      if (!this.checkSocket(task)) return;
      Log.d(TAG, "connect error...");
      this.connectStatus = ConnectState.DisConnected;
      this.handlers.onError(event);
    });
    task.onClose((event) => {
      if (!this.checkSocket(task)) return;
      Log.d(TAG, "connect close...");
      this.connectStatus = ConnectState.DisConnected;
      this.handlers.onClose(event);
    });
    task.onMessage((event) => {
      if (this.checkSocket(task)) this.handlers.onMsg(event);
    });
  }

  /** Closes the connection until the next `connect`, without calling the owner's `onClose`. */
  close(reason: string) {
    if (this.connectStatus === ConnectState.Idle) return;
    Log.d(TAG, "=> close , reason:", reason);
    this.connectStatus = ConnectState.Idle;
    Timer.cancelTimer(this, this.onTick);
    const task = this.socket;
    if (!task) return;
    this.socket = undefined;
    task.destroy();
    Log.d(TAG, "=> close , socket destroy ...");
  }

  reconnect() {
    if (!this.url) return Log.e(TAG, "reconnect fail, invalid url:", this.url);
    this.close("reconnect");
    this.connect(this.url);
  }

  sendMsg(bytes: Uint8Array) {
    if (this.connectStatus === ConnectState.Open) this.socket?.send(bytes);
    else Log.d(TAG, "sendMsg fail, connectStatus:", this.connectStatus);
  }

  /** Restarts the timeout. Called by the owner when the server has responded to its heartbeat. */
  onHeartBeat() {
    this.timeoutTick = 0;
  }

  private onTick() {
    if (this.keepConnect) this.checkConnection();
    if (this.connectStatus !== ConnectState.Open) return;
    this.heartTick += TICK_SECONDS;
    if (this.heartTick <= this.heartInterval) return;
    this.heartTick -= this.heartInterval;
    this.handlers.sendHeartBeat();
  }

  private checkConnection() {
    this.checkTick += TICK_SECONDS;
    if (this.checkTick > this.checkInterval) {
      this.checkTick -= this.checkInterval;
      if (this.connectStatus === ConnectState.DisConnected) this.connect(this.url);
    }
    if (this.timeoutInterval === 0) return;
    this.timeoutTick += TICK_SECONDS;
    if (this.timeoutTick <= this.timeoutInterval) return;
    this.timeoutTick = 0;
    this.close("timeout");
  }

  /**
   * Returns whether an event comes from the current socket. If it comes from an earlier one, destroys that
   * socket.
   */
  private checkSocket(task: SocketTask) {
    if (task === this.socket) return true;
    task.destroy();
    return false;
  }
}
