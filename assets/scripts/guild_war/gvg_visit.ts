import { scheduler } from "#engine/scheduler";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { FightEventType } from "#scripts/fight/fight_events";
import { GameEventType } from "#scripts/global/facts/game_event";
import { GF } from "#scripts/global/facts/global_functions";
import { closeAllWindows, openWindow } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";
import { CONNECTION_LOST } from "#scripts/protocol/ask";
import { askOnce } from "#scripts/protocol/ask_once";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { AnswerFields } from "#scripts/protocol/message_fields";
import { messageManager } from "#scripts/protocol/message_manager";
import { gvg_city_data } from "./gvg_city_data";
import { war } from "./gvg_data_prop";
import { WarLine } from "./gvg_line";
import type { WarMirror } from "./gvg_mirror";
import type { WarPhase } from "./gvg_phase";
import { gvg_player_data } from "./gvg_player_data";

const TAG = "[GVG]";
/** Seconds: the farewell has to go out first. */
const FAREWELL = 0.5;
/** Seconds before a lost connection is sought again. Not all players at once. */
const [PAUSE, MORE_PAUSE] = [3, 2];

type Registration = AnswerFields<typeof ClientProtocols.GVGRegiser>;

/** The player's visit to the map: how he gets there, stays when the line is cut, and leaves. */
export class WarVisit {
  readonly line = new WarLine(
    () => this.register(),
    () => this.onCut(),
  );
  private _actorId = 0;
  private _url = "";
  private _tcpClosed = false;
  private _enterCallback?: () => void;
  /** The player has asked for the map, and not left it since. */
  private isComing = false;
  /** The game server has named the way in for this very entry. */
  private isWayFresh = false;

  constructor(
    private readonly mirror: WarMirror,
    private readonly phase: WarPhase,
    /** There is no way back to the map that the player still sees. */
    private readonly onShutOut: () => void,
  ) {}

  init() {
    this.line.init();
    messageManager.listen(ClientProtocols.GVGRegiser, this.onRegistered, this);
    Notifier.listen(GameEventType.GVG_EXIT_GVG, this.exit, this);
    Notifier.listen(GameEventType.GVG_MAP_INITED, () => scheduler.schedule(this, this.update), this);
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.onGameLogin, this);
    Notifier.listen(FightEventType.FIGHT_PLAY_DATA_END, this.onFightShown, this);
    core.TCP.regMsg(FrameEvent.TCP_OPENED, this.onGameOpened, this);
    const { TCP_ERROR, TCP_CLOSE, TCP_ERROR_TIMEOUT, TCP_LOGOUT } = FrameEvent;
    for (const event of [TCP_ERROR, TCP_CLOSE, TCP_ERROR_TIMEOUT, TCP_LOGOUT])
      core.TCP.regMsg(event, this.onGameCut, this);
  }

  // Coming

  /** Enters the map. The callback runs once the player is on it, also when the line is cut meanwhile. */
  async fetchEnterData(callback?: () => void) {
    scheduler.unschedule(this, this.comeBack);
    // Who comes back at once keeps his line.
    scheduler.unschedule(this, this.hangUp);
    if (callback) {
      this._enterCallback = callback;
      // Whoever never saw the last map open has still its end in mind.
      this.phase.reset();
    }
    this.isComing = true;
    this.isWayFresh = false;
    if (this._actorId && this._url) this.line.connectServer(this._url);
    else await this.askTheWay();
  }

  private async askTheWay() {
    const answer = await askOnce("GVGEnter");
    // Somebody else is asking already, or the player has changed his mind.
    if (!answer || !this.isComing) return;
    const { Code, Data, Url } = answer;
    if (Code !== 0 || !Data || !Url) {
      // Whose connection is lost goes on with the next login.
      if (Code !== CONNECTION_LOST) this._enterCallback = undefined;
      // A line left open is cut in the end, and then he would ask again and again.
      this.hangUp();
      if (this.mirror.gvgMain) this.onShutOut();
      return;
    }
    this._actorId = Number(Data);
    this._url = `${SystemInfo.loginUrl.includes("https://") ? "wss" : "ws"}://${Url}`;
    this.isWayFresh = true;
    this.line.connectServer(this._url);
  }

  private register() {
    if (this.isTooLate()) return;
    const fields = { UserId: UserInfo.playerId, ActorId: this._actorId };
    messageManager.request(ClientProtocols.GVGRegiser, fields);
  }

  private onRegistered({ Code, Data }: Registration) {
    if (!this.isComing) return;
    if (Code !== 0 || !Data) return this.onRefused(Code);
    try {
      this.mirror.read(Data);
    } catch (error) {
      Log.e(TAG, "进入 gvg 错误: ", error);
      return;
    }
    // The screens that open now tell the phase at once.
    this.phase.update();
    const { _enterCallback } = this;
    this._enterCallback = undefined;
    _enterCallback?.();
  }

  /** The way in may be that of an earlier war: then the game server knows a new one. */
  private onRefused(code?: number) {
    Log.e(TAG, "进入 gvg 错误: ", code);
    const wasFresh = this.isWayFresh;
    this.forgetTheWay();
    if (wasFresh) this.hangUp();
    else void this.askTheWay();
  }

  private forgetTheWay() {
    this._actorId = 0;
    this._url = "";
  }

  // Staying

  private update(seconds: number) {
    if (!this.mirror.gvgMain) return;
    this.phase.update();
    if (this.phase.isOver) return;
    gvg_player_data.onUpdate(seconds);
    gvg_city_data.onUpdate(seconds);
  }

  private onCut() {
    // Whoever has left is not led back, though the line still tries to open until it is hung up.
    if (this._tcpClosed || !this.isComing) return;
    if (this.phase.isOver) return this.hangUp();
    scheduler.once(this, this.comeBack, PAUSE + Math.random() * MORE_PAUSE);
  }

  private comeBack() {
    if (!this.isTooLate()) void this.fetchEnterData();
  }

  /** When the war has ended meanwhile, nobody is let in any more. That is no news to somebody who was there. */
  private isTooLate() {
    if (!this.mirror.gvgMain) return false;
    this.phase.update();
    if (!this.phase.isOver) return false;
    this.hangUp();
    this.onShutOut();
    return true;
  }

  private onGameOpened() {
    // Nobody hears of a line that the game itself has given up. By then the one to the map is dead as well.
    if (!this._tcpClosed) this.onGameCut();
    this._tcpClosed = false;
  }

  private onGameCut() {
    this._tcpClosed = true;
    scheduler.unschedule(this, this.comeBack);
    // The services may start anew, and then know no way in that they have named before.
    this.forgetTheWay();
    this.line.hangUp("tcp");
  }

  private onGameLogin() {
    if (this.mirror.gvgMain) this._enterCallback = () => Notifier.trigger(GameEventType.GVG_MAP_DATA_ONLOAD);
    // He may also have been on his way to the map. That of the next war is not what he wanted.
    else if (!war().isWarEvening()) this._enterCallback = undefined;
    if (this._enterCallback) this.comeBack();
  }

  /** Whoever has watched a fight of the war goes back to it, unless it has ended meanwhile. */
  private onFightShown(type?: number) {
    if (type !== AppConst.GuildGVGType) return;
    if (!war().isWarEvening()) return GF.showTip("i18n_12416");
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

  /** Whoever is led elsewhere, by a card or to somebody's land, leaves with the map's window. */
  leave() {
    if (!this.isComing) return;
    scheduler.unschedule(this, this.comeBack);
    scheduler.unschedule(this, this.update);
    this._enterCallback = undefined;
    this.isComing = false;
    void this.line.ask("GVGLeave").then(({ Code }) => Log.d(TAG, "left", Code));
    this.mirror.clear();
    this.phase.reset();
    scheduler.once(this, this.hangUp, FAREWELL);
  }

  private hangUp() {
    this.line.hangUp();
  }
}
