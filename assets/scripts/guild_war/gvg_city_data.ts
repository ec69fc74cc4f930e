import { Notifier } from "#scripts/client_core/events/notifier";
import type { GameGVGCity } from "#scripts/entity/guild_war_records";
import { GVGState } from "#scripts/entity/server_constants";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { getCityType, isAtHome, isDefended } from "#scripts/game_data/rules/guild_war_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { gvg_data_prop, ownId, stateNow, ViewMap, war } from "./gvg_data_prop";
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

/** A city on the map. */
export class gvg_city_data extends gvg_data_prop<GameGVGCity> {
  private static readonly cities = new ViewMap((id) => new gvg_city_data(id));

  /** Values at the last update, to detect changes. */
  private oldHp: number;
  private oldGuild: number;

  static initAllData() {
    gvg_city_data.cities.meetAll(war().getGvgMainData()?.GVGCity.keys());
  }

  /** Returns undefined for a city that isn't on the map. */
  static getCity(id: number) {
    return ConfigLoad.GVGMapRelationConfigData.getOne(id) && gvg_city_data.cities.meet(id);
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
    this.oldGuild = this.GuildId;
  }

  override getData() {
    return war().getCityData(this.cityId);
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
    return war().getGuildData(this.GuildId)?.HomeId === this.cityId;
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
  isPlayerInCity(playerId = ownId()) {
    return this.armies().some((army) => army.PlayerId === playerId && stateNow(army) !== March);
  }

  /** Whether armies defend the city. Its walls can only be attacked if there are none. */
  isHaveDefendPlayer() {
    const map = war().getGvgMainData();
    const city = this.getData();
    return Boolean(map && city && isDefended(map, city, stateNow));
  }

  /** The armies in the city, as one list per `GVGCityMarchType`. */
  getCityMarchs(): CityMarch[][] {
    const marches: CityMarch[][] = [[], [], []];
    const map = war().getGvgMainData();
    const paired = new Set<number>();
    for (const army of this.armies()) {
      const { PlayerId, GuildId, FightId } = army;
      if (paired.has(PlayerId)) continue;
      const state = stateNow(army);
      const isOfCity = map && isAtHome(map, GuildId, this.cityId);
      const home = isOfCity ? GVGCityMarchType.Defend : GVGCityMarchType.Attack;
      const list = state === PVP || state === PVC ? GVGCityMarchType.Fighting : home;
      marches[list].push({ pIds: state === PVP ? [PlayerId, FightId] : [PlayerId] });
      if (state === PVP) paired.add(FightId);
    }
    return marches;
  }

  /** Armies in the city, and those on their way there. */
  private armies() {
    const players = war().getGvgMainData()?.GVGPlayer.values() ?? [];
    return players.filter(
      (army) => army.StayCityId === this.cityId && [STAY, March, PVC, PVP].includes(stateNow(army)),
    );
  }

  private onUpdate() {
    const { HP, GuildId, cityId } = this;
    if (GuildId !== this.oldGuild) Notifier.trigger(GameEventType.GVG_CITY_GUILD_CHANGE, cityId);
    if (HP !== this.oldHp) Notifier.trigger(GameEventType.GVG_CITY_HP_UPDATE, cityId);
    this.oldGuild = GuildId;
    this.oldHp = HP;
  }
}
