import { scheduler } from "#engine/scheduler";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import "#scripts/client_core/network/tcp_event";
import { ConnectState, SocketConnect } from "#scripts/client_core/network/socket_connect";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { FightEventType } from "#scripts/fight/fight_events";
import { GVGTimeNodeType } from "#scripts/game_data/rules/guild_war_rules";
import { GameEventType } from "#scripts/global/facts/game_event";
import { closeAllWindows, openWindow } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";
import { AskFailure, ask, endWarRequests } from "#scripts/protocol/ask";
import { askOnce } from "#scripts/protocol/ask_once";
import { ClientMessageHandle } from "#scripts/protocol/client_message_handle";
import { ClientProtocols, ClientProtocolsProto, type MessageName } from "#scripts/protocol/client_protocols";
import type { AnswerFields } from "#scripts/protocol/message_fields";
import { messageManager } from "#scripts/protocol/message_manager";
import { gvg_city_data } from "./gvg_city_data";
import { WarMirror } from "./gvg_mirror";
import { gvg_player_data } from "./gvg_player_data";

const TAG = "[GVG]";
/** The messages that travel to the battle server. */
const BATTLE_IDS = [...Array.from({ length: 12 }, (_, index) => 6200 + index), 6214];
/** Seconds: the farewell has to go out first. */
const FAREWELL = 0.5;
/** Seconds before a lost connection is sought again. Not all players at once. */
const [PAUSE, MORE_PAUSE] = [3, 2];

type Registration = AnswerFields<typeof ClientProtocols.GVGRegiser>;

/** The line to the battle server, beside that to the game. */
export abstract class WarConnection extends WarMirror {
  /** How often the player has looked at the map. */
  enterGvgCount = 0;
  private _actorId = 0;
  private _url = "";
  private _socket?: SocketConnect;
  private _tcpClosed = false;
  private _enterCallback?: () => void;
  /** The player has asked for the map, and not left it since. */
  private isComing = false;
  /** The game server has named the way in for this very entry. */
  private isWayFresh = false;

  protected initConnection() {
    for (const id of BATTLE_IDS) {
      if (ClientProtocolsProto[id]) ClientMessageHandle.setProtocolSender(id, (frame) => this.sendMsg(frame));
    }
    messageManager.listen(ClientProtocols.GVGRegiser, this.onRegistered, this);
    Notifier.listen(GameEventType.GVG_EXIT_GVG, this.leave, this);
    Notifier.listen(GameEventType.GVG_MAP_INITED, () => scheduler.schedule(this, this.update), this);
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.onGameLogin, this);
    Notifier.listen(FightEventType.FIGHT_PLAY_DATA_END, this.onFightShown, this);
    Notifier.listen(FrameEvent.TCP_OPENED, this.onGameOpened, this);
    const { TCP_ERROR, TCP_CLOSE, TCP_ERROR_TIMEOUT, TCP_LOGOUT } = FrameEvent;
    for (const event of [TCP_ERROR, TCP_CLOSE, TCP_ERROR_TIMEOUT, TCP_LOGOUT])
      Notifier.listen(event, this.onGameCut, this);
  }

  sendMsg(frame: Uint8Array) {
    this._socket?.sendMsg(frame);
  }

  /** Like `ask`, but nothing waits for a line that is cut. */
  protected async askWar<Name extends MessageName>(name: Name, fields?: Parameters<typeof ask<Name>>[1]) {
    if (this._socket?.connectStatus !== ConnectState.Open)
      return { Code: AskFailure.ConnectionLost } as Awaited<ReturnType<typeof ask<Name>>>;
    return ask(name, fields);
  }

  // Coming

  /** Enters the map. The callback runs once the player is on it, also when the line is cut meanwhile. */
  async fetchEnterData(callback?: () => void) {
    scheduler.unschedule(this, this.comeBack);
    // Who comes back at once keeps his line.
    scheduler.unschedule(this, this.hangUp);
    if (callback) this._enterCallback = callback;
    this.isComing = true;
    this.isWayFresh = false;
    if (this._actorId && this._url) this.connectServer();
    else await this.askTheWay();
  }

  private async askTheWay() {
    const answer = await askOnce("GVGEnter");
    // Somebody else is asking already, or the player has changed his mind.
    if (!answer || !this.isComing) return;
    const { Code, Data, Url } = answer;
    if (Code !== 0 || !Data || !Url) {
      this._enterCallback = undefined;
      return;
    }
    this._actorId = Number(Data);
    this._url = `${SystemInfo.loginUrl.includes("https://") ? "wss" : "ws"}://${Url}`;
    this.isWayFresh = true;
    this.connectServer();
  }

  private connectServer() {
    const { _socket: socket, _url: url } = this;
    if (!socket) {
      this._socket = SocketConnect.createConnect({
        url,
        onOpen: () => this.register(),
        onMsg: ({ data }) => this.receive(data),
        onClose: () => this.onCut(),
        onError: () => this.onCut(),
        sendHeartBeat() {},
      });
      return;
    }
    if (socket.connectStatus === ConnectState.Open) {
      if (socket.url === url) return this.register();
      socket.close("change url");
    }
    socket.url = url;
    socket.connect(url);
  }

  private register() {
    const fields = { UserId: UserInfo.playerId, ActorId: this._actorId };
    messageManager.request(ClientProtocols.GVGRegiser, fields);
  }

  private onRegistered({ Code, Data }: Registration) {
    if (!this.isComing) return;
    if (Code !== 0 || !Data) return this.onRefused(Code);
    try {
      this.readMap(Data);
    } catch (error) {
      Log.e(TAG, "进入 gvg 错误: ", error);
      return;
    }
    // The screens that open now tell the phase at once.
    this.updatePhase();
    const { _enterCallback } = this;
    this._enterCallback = undefined;
    _enterCallback?.();
  }

  /** The way in may be that of an earlier war: then the game server knows a new one. */
  private onRefused(code?: number) {
    Log.e(TAG, "进入 gvg 错误: ", code);
    const wasFresh = this.isWayFresh;
    this._actorId = 0;
    this._url = "";
    if (wasFresh) this.hangUp();
    else void this.askTheWay();
  }

  private receive(bytes: ArrayBuffer) {
    const messages = ClientMessageHandle.handleMessage(bytes);
    Notifier.trigger(FrameEvent.TCP_RECEIVE, { data: messages });
    // Each in a turn of its own, so that whoever hears one sees the map as the one before has left it.
    for (const message of messages) scheduler.once(message, () => messageManager.onResponse(message));
  }

  // Losing the line

  private onCut() {
    endWarRequests();
    if (this._tcpClosed) return;
    if (this.GvgTimeNodeType === GVGTimeNodeType.GVGEnd) return this.hangUp();
    scheduler.once(this, this.comeBack, PAUSE + Math.random() * MORE_PAUSE);
  }

  private comeBack() {
    void this.fetchEnterData();
  }

  private hangUp() {
    this._socket?.close("exit");
    this._socket = undefined;
    endWarRequests();
  }

  private onGameOpened() {
    this._tcpClosed = false;
  }

  private onGameCut() {
    this._tcpClosed = true;
    scheduler.unschedule(this, this.comeBack);
    this.hangUp();
  }

  private onGameLogin() {
    if (this.gvgMain) void this.fetchEnterData(() => Notifier.trigger(GameEventType.GVG_MAP_DATA_ONLOAD));
  }

  /** Whoever has watched a fight of the war goes back to it. */
  private onFightShown(type?: number) {
    if (type !== AppConst.GuildGVGType) return;
    void this.fetchEnterData(() => {
      closeAllWindows();
      openWindow("gvg_window", "fight");
    });
  }

  // Leaving

  protected leave() {
    scheduler.unschedule(this, this.comeBack);
    scheduler.unschedule(this, this.update);
    this._enterCallback = undefined;
    this.isComing = false;
    void this.askWar("GVGLeave").then(({ Code }) => Log.d(TAG, "left", Code));
    this.clearLocalData();
    this.gvgMain = undefined;
    this.GvgTimeNodeType = GVGTimeNodeType.Preview;
    closeAllWindows();
    scheduler.once(this, this.hangUp, FAREWELL);
  }

  private update(seconds: number) {
    if (!this.gvgMain) return;
    this.updatePhase();
    if (this.GvgTimeNodeType === GVGTimeNodeType.GVGEnd) return;
    gvg_player_data.onUpdate(seconds);
    gvg_city_data.onUpdate(seconds);
  }
}
