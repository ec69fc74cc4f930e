import { Notifier } from "#scripts/client_core/events/notifier";
import type { GameGVGCity } from "#scripts/entity/guild_war_records";
import { GVGState } from "#scripts/entity/server_constants";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { getCityType, isAtHome, isDefended } from "#scripts/game_data/rules/guild_war_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { getCurrentState, getOwnId, getWar, gvg_data_prop, ViewMap } from "./gvg_data_prop";
import { getTileData } from "./gvt_tile_data";

/** Lists in which a city's armies are shown. */
export enum GVGCityMarchType {
  Attack = 0,
  Defend = 1,
  Fighting = 2,
}

/** One army alone, or two that fight each other. */
export interface CityMarch {
  pIds: number[];
}

const { STAY, March, PVC, PVP } = GVGState;

export class gvg_city_data extends gvg_data_prop<GameGVGCity> {
  private static readonly cities = new ViewMap((id) => new gvg_city_data(id));

  /** Values at the last update, to detect changes. */
  private oldHp: number;
  private oldGuildId: number;

  static initAllData() {
    gvg_city_data.cities.createMissingEntries(getWar().getGvgMainData()?.GVGCity.keys());
  }

  /** Returns undefined for a city that isn't on the map. */
  static getCity(id: number) {
    return ConfigLoad.GVGMapRelationConfigData.getOne(id) && gvg_city_data.cities.getOrCreate(id);
  }

  static getAllCities(): ReadonlyMap<number, gvg_city_data> {
    return gvg_city_data.cities;
  }

  static reset() {
    gvg_city_data.cities.clear();
  }

  static onUpdate(_seconds: number) {
    for (const city of gvg_city_data.cities.values()) city.onUpdate();
  }

  constructor(readonly cityId: number) {
    super();
    this.oldHp = this.HP;
    this.oldGuildId = this.GuildId;
  }

  override getData() {
    return getWar().getCityData(this.cityId);
  }

  get HP() {
    return this.getData()?.CityHP ?? 0;
  }

  get CityMaxHp() {
    return getCityType(ConfigLoad, this.cityId)?.CityHp ?? 0;
  }

  /** ID of the guild that holds the city; 0 for none. */
  get GuildId() {
    return this.getData()?.GuildId ?? 0;
  }

  /** Whether the guild that holds the city has its home here. */
  get isHome() {
    return getWar().getGuildData(this.GuildId)?.HomeId === this.cityId;
  }

  get CityName() {
    return ConfigLoad.GVGMapData.getOne(this.tileId)?.Name ?? "";
  }

  private get tileId() {
    return ConfigLoad.GVGMapRelationConfigData.getOne(this.cityId)?.Type ?? 0;
  }

  getCityTileData() {
    const tile = ConfigLoad.GVGMapData.getOne(this.tileId);
    return tile && getTileData(tile.uuid);
  }

  /** Whether an army has arrived in the city, by default the player's own. */
  isPlayerInCity(playerId = getOwnId()) {
    return this.getArmies().some((army) => army.PlayerId === playerId && getCurrentState(army) !== March);
  }

  /** Whether armies defend the city. Its walls can only be attacked if there are none. */
  isHaveDefendPlayer() {
    const map = getWar().getGvgMainData();
    const city = this.getData();
    return Boolean(map && city && isDefended(map, city, getCurrentState));
  }

  /** The armies in the city and those on their way there, as one list per `GVGCityMarchType`. */
  getCityMarchs(): CityMarch[][] {
    const marches: CityMarch[][] = [[], [], []];
    const map = getWar().getGvgMainData();
    const paired = new Set<number>();
    for (const army of this.getArmies()) {
      const { PlayerId, GuildId, FightId } = army;
      if (paired.has(PlayerId)) continue;
      const state = getCurrentState(army);
      const isDefender = map && isAtHome(map, GuildId, this.cityId);
      const idleListType = isDefender ? GVGCityMarchType.Defend : GVGCityMarchType.Attack;
      const listType = state === PVP || state === PVC ? GVGCityMarchType.Fighting : idleListType;
      marches[listType].push({ pIds: state === PVP ? [PlayerId, FightId] : [PlayerId] });
      if (state === PVP) paired.add(FightId);
    }
    return marches;
  }

  /** Armies in the city, and those on their way there. */
  private getArmies() {
    const players = getWar().getGvgMainData()?.GVGPlayer.values() ?? [];
    return players.filter(
      (army) => army.StayCityId === this.cityId && [STAY, March, PVC, PVP].includes(getCurrentState(army)),
    );
  }

  private onUpdate() {
    const { HP, GuildId, cityId } = this;
    if (GuildId !== this.oldGuildId) Notifier.trigger(GameEventType.GVG_CITY_GUILD_CHANGE, cityId);
    if (HP !== this.oldHp) Notifier.trigger(GameEventType.GVG_CITY_HP_UPDATE, cityId);
    this.oldGuildId = GuildId;
    this.oldHp = HP;
  }
}
