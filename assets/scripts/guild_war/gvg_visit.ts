import { scheduler } from "#engine/scheduler";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { FightEventType } from "#scripts/fight/fight_events";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { closeAllWindows, openWindow } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { messageManager } from "#scripts/protocol/message_manager";
import { sendMessage } from "#scripts/protocol/send_message";
import { CONNECTION_LOST } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { BattleConnection } from "./battle_connection";
import { gvg_city_data } from "./gvg_city_data";
import { getWar } from "./gvg_data_prop";
import type { WarMapData } from "./gvg_map_data";
import type { WarPhase } from "./gvg_phase";
import { gvg_player_data } from "./gvg_player_data";

const TAG = "[GVG]";
/** Seconds before the connection is closed, so that the message about leaving is sent first. */
const CLOSE_DELAY_SECONDS = 0.5;
/** Minimum number of seconds before reconnecting. */
const RECONNECT_DELAY_SECONDS = 3;
/** Maximum number of random extra seconds, so that not all players reconnect at the same time. */
const RECONNECT_JITTER_SECONDS = 2;

type Registration = ResponseFields<typeof ClientProtocols.GVGRegiser>;

/** The player's visit to the map: entering, reconnecting after a lost connection, and leaving. */
export class WarVisit {
  readonly connection = new BattleConnection(
    () => this.register(),
    () => this.onConnectionLost(),
  );
  private _actorId = 0;
  private _url = "";
  private _tcpClosed = false;
  private _enterCallback?: () => void;
  /** Whether the player has requested the map, and hasn't left it since. */
  private isVisiting = false;
  /** Whether the battle server's address was requested for this entry, not for an earlier one. */
  private isAddressFresh = false;

  constructor(
    private readonly mapData: WarMapData,
    private readonly phase: WarPhase,
    /**
     * Called when the connection to the open map was lost and can't be restored, because the war is over or
     * the server refuses.
     */
    private readonly onCannotReturn: () => void,
  ) {}

  init() {
    this.connection.init();
    messageManager.listen(ClientProtocols.GVGRegiser, this.onRegistered, this);
    Notifier.listen(GameEventType.GVG_EXIT_GVG, this.exit, this);
    Notifier.listen(GameEventType.GVG_MAP_INITED, () => scheduler.schedule(this, this.update), this);
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.onGameLogin, this);
    Notifier.listen(FightEventType.FIGHT_PLAY_DATA_END, this.onFightShown, this);
    core.TCP.regMsg(FrameEvent.TCP_OPENED, this.onGameConnected, this);
    const { TCP_ERROR, TCP_CLOSE, TCP_ERROR_TIMEOUT, TCP_LOGOUT } = FrameEvent;
    for (const event of [TCP_ERROR, TCP_CLOSE, TCP_ERROR_TIMEOUT, TCP_LOGOUT])
      core.TCP.regMsg(event, this.onGameConnectionLost, this);
  }

  // Entering

  /**
   * Enters the map, and then calls the callback. If a connection is lost before that, this resumes once it is
   * restored.
   */
  async fetchEnterData(callback?: () => void) {
    scheduler.unschedule(this, this.reconnect);
    // Keep the connection if the player returns immediately.
    scheduler.unschedule(this, this.disconnect);
    if (callback) {
      this._enterCallback = callback;
      // Reset the phase. If the last map never opened, it may still be the end of that war.
      this.phase.reset();
    }
    this.isVisiting = true;
    this.isAddressFresh = false;
    if (this._actorId && this._url) this.connection.connectServer(this._url);
    else await this.requestAddress();
  }

  private async requestAddress() {
    const response = await sendRequestOnce("GVGEnter");
    // Stop if another request is under way, or if the player has left in the meantime.
    if (!response || !this.isVisiting) return;
    const { Code, Data, Url } = response;
    if (Code !== 0 || !Data || !Url) {
      // Keep the callback if the connection is lost, because entering the map resumes after the next login.
      if (Code !== CONNECTION_LOST) this._enterCallback = undefined;
      // Close the connection. Otherwise its loss would make the client try to enter the map again.
      this.disconnect();
      if (this.mapData.gvgMain) this.onCannotReturn();
      return;
    }
    this._actorId = Number(Data);
    this._url = `${SystemInfo.loginUrl.includes("https://") ? "wss" : "ws"}://${Url}`;
    this.isAddressFresh = true;
    this.connection.connectServer(this._url);
  }

  private register() {
    if (this.hasWarEnded()) return;
    const fields = { UserId: UserInfo.playerId, ActorId: this._actorId };
    sendMessage("GVGRegiser", fields);
  }

  private onRegistered({ Code, Data }: Registration) {
    if (!this.isVisiting) return;
    if (Code !== 0 || !Data) return this.onRefused(Code);
    try {
      this.mapData.loadSnapshot(Data);
    } catch (error) {
      Log.e(TAG, "进入 gvg 错误: ", error);
      return;
    }
    // Update the phase first, because the screens that open now show it.
    this.phase.update();
    const { _enterCallback } = this;
    this._enterCallback = undefined;
    _enterCallback?.();
  }

  /** Requests a new address from the game server if the refused one may be that of an earlier war. */
  private onRefused(code?: number) {
    Log.e(TAG, "进入 gvg 错误: ", code);
    const wasFresh = this.isAddressFresh;
    this.forgetAddress();
    if (wasFresh) this.disconnect();
    else void this.requestAddress();
  }

  private forgetAddress() {
    this._actorId = 0;
    this._url = "";
  }

  // On the map

  private update(seconds: number) {
    if (!this.mapData.gvgMain) return;
    this.phase.update();
    if (this.phase.isOver) return;
    gvg_player_data.onUpdate(seconds);
    gvg_city_data.onUpdate(seconds);
  }

  private onConnectionLost() {
    // Don't reconnect a player who has left the map. The socket also reports the loss of their connection,
    // because it retries until it is closed.
    if (this._tcpClosed || !this.isVisiting) return;
    if (this.phase.isOver) return this.disconnect();
    scheduler.once(this, this.reconnect, RECONNECT_DELAY_SECONDS + Math.random() * RECONNECT_JITTER_SECONDS);
  }

  private reconnect() {
    if (!this.hasWarEnded()) void this.fetchEnterData();
  }

  /**
   * Whether the war has ended since the player was on the map. In that case they can't return, so this also
   * closes the connection and loads the results.
   */
  private hasWarEnded() {
    if (!this.mapData.gvgMain) return false;
    this.phase.update();
    if (!this.phase.isOver) return false;
    this.disconnect();
    this.onCannotReturn();
    return true;
  }

  private onGameConnected() {
    // If the client closed the old connection itself, no event has reported the loss, so handle it now. The
    // connection to the battle server is lost by now, too.
    if (!this._tcpClosed) this.onGameConnectionLost();
    this._tcpClosed = false;
  }

  private onGameConnectionLost() {
    this._tcpClosed = true;
    scheduler.unschedule(this, this.reconnect);
    // Forget the address, because a server that has restarted no longer accepts it.
    this.forgetAddress();
    this.connection.disconnect("tcp");
  }

  private onGameLogin() {
    if (this.mapData.gvgMain) this._enterCallback = () => Notifier.trigger(GameEventType.GVG_MAP_DATA_ONLOAD);
    // If the player was still entering the map, don't take them to the map of the next war instead.
    else if (!getWar().isWarEvening()) this._enterCallback = undefined;
    if (this._enterCallback) this.reconnect();
  }

  /** Returns the player to the map after watching a fight of the war, unless the war has ended. */
  private onFightShown(type?: number) {
    if (type !== AppConst.GuildGVGType) return;
    if (!getWar().isWarEvening()) return GF.showTip("i18n_12416");
    void this.fetchEnterData(() => {
      closeAllWindows();
      openWindow("gvg_window", "fight");
    });
  }

  // Leaving

  private exit() {
    this.leave();
    closeAllWindows();
  }

  /**
   * Leaves the map. Also called when the map's window closes because the player goes elsewhere, such as to a
   * camp.
   */
  leave() {
    if (!this.isVisiting) return;
    scheduler.unschedule(this, this.reconnect);
    scheduler.unschedule(this, this.update);
    this._enterCallback = undefined;
    this.isVisiting = false;
    void this.connection.sendRequest("GVGLeave").then(({ Code }) => Log.d(TAG, "left", Code));
    this.mapData.clear();
    this.phase.reset();
    scheduler.once(this, this.disconnect, CLOSE_DELAY_SECONDS);
  }

  private disconnect() {
    this.connection.disconnect();
  }
}
