import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { GameDataLineup } from "#scripts/commons/heroes/gamedata_lineup";
import type { GameGVGPlayer } from "#scripts/entity/guild_war_records";
import { GVGState } from "#scripts/entity/server_constants";
import { areEnemies, GVGParamEnum } from "#scripts/game_data/rules/guild_war_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { AppConst } from "#scripts/protocol/app_const";
import { CONNECTION_LOST } from "#scripts/protocol/send_request";
import { gvg_city_data } from "./gvg_city_data";
import { getCurrentState, getOwnId, getWar, gvg_data_prop, ViewMap } from "./gvg_data_prop";
import { GVGPathfinding } from "./gvg_pathfinding";
import { getWarNumber } from "./gvg_settings";

const { STAY, March, PVC, PVP, Relive, Embattle } = GVGState;

/** A stored number; 0 if there is none. */
const getStoredNumber = (key: string) => Number(core.Storage.getItem(key, 1)) || 0;
const getAutoFightKey = () => `gvg_auto_fightcity_${getOwnId()}_key`;
const getReminderKey = () => `gvg_speedupTip_${getOwnId()}_key`;

/** A player on the map. The state depends on the clock: a march ends without a server message. */
export class gvg_player_data extends gvg_data_prop<GameGVGPlayer> {
  private static readonly _dataMap = new ViewMap((id) => new gvg_player_data(id));

  /** Values at the last update, to detect changes. */
  private _oldState: GVGState;
  private _speed: number;
  /** Seconds until the team attacks the same city again automatically; undefined if it won't. */
  private _AutoFightCityCd?: number;
  /** Whether the outcome of the team's last attack on a city still has to be shown. */
  private isSiegeResultPending = false;
  /** Timestamp of the player's last speed-up, in seconds. */
  lastSpeedupTime = 0;

  static initAllData() {
    gvg_player_data._dataMap.createMissingEntries(getWar().getGvgMainData()?.GVGPlayer.keys());
  }

  static initData(id: number) {
    gvg_player_data._dataMap.getOrCreate(id);
  }

  static getPlayer(id: number) {
    return gvg_player_data._dataMap.getOrCreate(id);
  }

  static getSelfPlayer() {
    return gvg_player_data.getPlayer(getOwnId());
  }

  static getAllPlayers(): ReadonlyMap<number, gvg_player_data> {
    return gvg_player_data._dataMap;
  }

  static reset() {
    gvg_player_data._dataMap.clear();
  }

  static onUpdate(seconds: number) {
    for (const player of gvg_player_data._dataMap.values()) player.onUpdate(seconds);
  }

  static get maxFreeReviveTimes() {
    return getWarNumber(GVGParamEnum.REVIVE_FREE_TIMES);
  }

  static get SpeedUpCD() {
    return getWarNumber(GVGParamEnum.MARCH_SPEED_UP_INTERVAL);
  }

  static get reviveCD() {
    return getWarNumber(GVGParamEnum.REVIVE_CD);
  }

  constructor(readonly playerId: number) {
    super();
    this._oldState = this.State;
    this._speed = this.Speed;
  }

  override getData() {
    return getWar().getPlayerData(this.playerId);
  }

  get State(): GVGState {
    return getCurrentState(this.getData());
  }

  /** Number of times the march has been sped up. */
  get Speed() {
    return this.getData()?.SpeedUpTimeList.size ?? 0;
  }

  get GuildId() {
    return this.getData()?.GuildId ?? 0;
  }

  /**
   * Returns when a team with free revivals left is revived, in milliseconds. For a team that fights another
   * one, this assumes a defeat. Undefined in all other states.
   */
  getRevivalStateEndTime() {
    const { State, StateEndTime = 0 } = this.getData() ?? {};
    if (State === PVP) return StateEndTime + 1000 * gvg_player_data.reviveCD;
    return State === Relive ? StateEndTime : undefined;
  }

  getHeadUrl() {
    const { gloop_image, image_url } = this.getData() ?? {};
    return gloop_image || image_url || "";
  }

  /** Returns the gloops that fight and the gloops that help. */
  getLineUpRoles(): [number[], number[]] {
    const gloops = this.getData()?.Lineup.values() ?? [];
    const getGloopIds = (helps: boolean) =>
      gloops.filter(({ PosType }) => Boolean(PosType) === helps).map(({ ID }) => ID);
    return [getGloopIds(false), getGloopIds(true)];
  }

  /** Gloops by slot, as line-up windows expect them. */
  getLineupGloops() {
    const [fighters, helpers] = this.getLineUpRoles();
    const front = GameDataLineup.getLineUpTypeIdxByType(AppConst.GuildGVGType, "top");
    return [...front.map((slot) => fighters[slot] ?? 0), ...helpers];
  }

  getCurStayCity() {
    return gvg_city_data.getCity(this.getData()?.StayCityId ?? 0);
  }

  /** Returns the tiles on the way from the player's own team to a city. */
  getMoveToCityPath(cityId: number) {
    const from = gvg_player_data.getSelfPlayer().getCurStayCity()?.getCityTileData();
    const to = gvg_city_data.getCity(cityId)?.getCityTileData();
    return from && to ? GVGPathfinding.moveTo(from.uuid, to.uuid, getOwnId()) : [];
  }

  isCanFight() {
    return this.getData()?.State === STAY;
  }

  isSameGuild() {
    return this.GuildId === gvg_player_data.getSelfPlayer().GuildId;
  }

  /** Whether the player can attack this army right now. */
  isCanBeFight() {
    const ownPlayer = gvg_player_data.getSelfPlayer();
    const map = getWar().getGvgMainData();
    const army = this.getData();
    const ownArmy = ownPlayer.getData();
    return (
      this.State === STAY &&
      ownPlayer.State === STAY &&
      this !== ownPlayer &&
      army?.StayCityId === ownArmy?.StayCityId &&
      Boolean(map && army && ownArmy && areEnemies(map, ownArmy, army))
    );
  }

  // Settings stored on this device

  setAutoFightCity(on: boolean) {
    core.Storage.setItem(getAutoFightKey(), Number(on));
    if (!on) this._AutoFightCityCd = undefined;
  }

  getAutoFightCity() {
    return getStoredNumber(getAutoFightKey()) !== 0;
  }

  /** `on` turns off the confirmation of speed-ups for the rest of the day. */
  setNeedPopSpeedupTip(on: boolean) {
    core.Storage.setItem(getReminderKey(), on ? ServerTime.getServerTime() : 1);
  }

  isNotNeedPopSpeedupTip() {
    return ServerTime.isSameDayStampS(getStoredNumber(getReminderKey()) || 1);
  }

  // Updates over time

  onSpedUp() {
    this.lastSpeedupTime = ServerTime.getServerTime();
    GF.showTip("i18n_12433");
  }

  onUpdate(seconds: number) {
    const data = this.getData();
    if (!data) return;
    this.attackAgain(data, seconds);
    const newState = this.State;
    if (newState !== this._oldState) this.onStateChange(newState, data);
    this.showSiegeResult(data);
    if (this._oldState !== March || this._speed === this.Speed) return;
    this._speed = this.Speed;
    Notifier.trigger(GameEventType.GVG_PLAYER_MARCH_CHANGE, this.playerId);
  }

  private attackAgain({ FightId }: GameGVGPlayer, seconds: number) {
    if (this._AutoFightCityCd === undefined) return;
    this._AutoFightCityCd -= seconds;
    if (this._AutoFightCityCd > 0) return;
    this._AutoFightCityCd = undefined;
    void this.attack(FightId);
  }

  private async attack(cityId: number) {
    const code = await getWar().c2sGVGFightCity(cityId, true);
    // Try again, because the connection will be restored and the city is still there.
    if (code === CONNECTION_LOST) this.planAttack();
  }

  private planAttack() {
    if (this.getAutoFightCity()) this._AutoFightCityCd = getWarNumber(GVGParamEnum.AUTO_FIGHT_CIYT_CD);
  }

  private onStateChange(newState: GVGState, data: GameGVGPlayer) {
    const { _oldState: oldState, playerId: pId } = this;
    this._oldState = newState;
    Notifier.trigger(GameEventType.GVG_PLAYER_STATE_CHANGE, { pId, oldState, newState });
    if (pId !== getOwnId()) return;
    this.isSiegeResultPending = oldState === PVC;
    if (newState === Embattle) GF.showTip("i18n_12384");
    if (newState === PVP) GF.showTip("i18n_452");
    this._AutoFightCityCd = undefined;
    if (oldState === PVC) this.planAttack();
    if (oldState === PVP) GF.showTip(data.PVPRet === 0 ? "i18n_12386" : "i18n_12387");
  }

  /**
   * Tells the player if a city still stands after their siege. Waits for the server, because the client only
   * knows by itself when a siege ends, not whether the walls have fallen.
   */
  private showSiegeResult({ State, FightId }: GameGVGPlayer) {
    if (!this.isSiegeResultPending || State === PVC) return;
    this.isSiegeResultPending = false;
    const city = gvg_city_data.getCity(FightId);
    if (city?.getData() && city.HP !== city.CityMaxHp) GF.showTip("i18n_12385");
  }
}
