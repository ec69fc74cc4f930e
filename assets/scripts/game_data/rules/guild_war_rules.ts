import { TIME_ONE_DAY_SEC, TIME_ONE_HOUR_SEC, TIME_ONE_MIN_SEC } from "#scripts/client_core/time/time_const";
import type { GameGVGCity, GameGVGGuild, GameGVGPlayer, GVGMain } from "#scripts/entity/guild_war_records";
import { GVGPVPRet, GVGState } from "#scripts/entity/server_constants";
import type { ConfigData } from "../tables/config_data";
import type { TableRow } from "../tables/table_rows";

/** Rows of the war's timetable. */
export enum GVGTimeNodeType {
  Signup = 1,
  Preview = 2,
  Safe = 3,
  Scuffle = 4,
  /** The guilds that take part this week are known. */
  Grouping = 5,
  GVGEnd = 6,
}

/** Rows of the war's settings. */
export enum GVGParamEnum {
  SIGN_MEMBER_NUM = 1,
  SIGN_FP = 2,
  SIGN_REGISTER_NUM = 3,
  /** Seconds per tile. */
  MARCH_UNIT_TIME = 4,
  MARCH_SPEED_UP_INTERVAL = 5,
  MARCH_SPEED_UP_COST = 6,
  REVIVE_FREE_TIMES = 7,
  REVIVE_CD = 8,
  REVIVE_COST = 9,
  PVP_ENERGY_COST = 10,
  PVC_ENERGY_COST = 11,
  AUTO_FIGHT_CIYT_CD = 12,
  OPEN_SERVER_IDS = 24,
  ITEM_DESC_DIAMOND = 26,
  ITEM_DESC_ENERGY = 27,
  ITEM_DESC_REVIVAL_PILL = 28,
  PVP_GAME_POP_WINDOW = 30,
}

/** A condition that a guild has to meet for the war, with a text about its progress. */
export interface WarCondition {
  txt: string;
  result: boolean;
}

/**
 * Returns the start, duration and end of a phase, in seconds. `monday` is the midnight at which the week
 * began.
 */
export function getTimeNode(monday: number, { Week, BeginTime, RunTime }: TableRow<"GVGTimeConfigData">) {
  const [hour, minute = 0, second = 0] = BeginTime;
  const startTs =
    monday + (Week - 1) * TIME_ONE_DAY_SEC + TIME_ONE_HOUR_SEC * hour + TIME_ONE_MIN_SEC * minute + second;
  const duration = 60 * (RunTime || 0);
  return { startTs, duration, endTs: startTs + duration };
}

/**
 * Returns an army's current state, based on the last one from the battle server. `now` is in milliseconds.
 */
export function getArmyState(army: GameGVGPlayer | undefined, now: number, reviveSeconds: number): GVGState {
  if (!army) return GVGState.DIE;
  const { State, StateEndTime, PVPRet, RevivalTimes } = army;
  const isOver = StateEndTime <= now;
  switch (State) {
    case GVGState.March:
    case GVGState.PVC:
      return isOver ? GVGState.STAY : State;
    case GVGState.PVP:
      if (!isOver) return State;
      if (PVPRet === GVGPVPRet.Victory) return GVGState.STAY;
      return RevivalTimes > 0 && StateEndTime + 1000 * reviveSeconds <= now
        ? GVGState.Embattle
        : GVGState.Relive;
    case GVGState.Relive:
      return RevivalTimes > 0 && isOver ? GVGState.Embattle : State;
    default:
      return State;
  }
}

type GetArmyState = (army: GameGVGPlayer) => GVGState;

/**
 * Returns the armies in a city that are idle or fighting. Others, such as armies on the march, don't count.
 */
export const getArmiesInCity = ({ GVGPlayer }: GVGMain, cityId: number, getState: GetArmyState) =>
  GVGPlayer.values().filter(
    (army) =>
      army.StayCityId === cityId && [GVGState.STAY, GVGState.PVC, GVGState.PVP].includes(getState(army)),
  );

/** Whether a guild that holds the city or lives there has an army in front of its walls. */
export const isDefended = (map: GVGMain, { CityId, GuildId }: GameGVGCity, getState: GetArmyState) =>
  GuildId > 0 && getArmiesInCity(map, CityId, getState).some((army) => isAtHome(map, army.GuildId, CityId));

/**
 * Whether an undefeated guild lives in a city. There may be more guilds than homes, so late ones live with
 * another guild, which holds the walls for both.
 */
export function hasHomeIn({ GVGGuild }: GVGMain, guildId: number, cityId: number) {
  const guild = GVGGuild.get(guildId);
  return guild?.HomeId === cityId && !guild.Alive;
}

/** Whether a guild holds a city, or lives there. */
export const isAtHome = (map: GVGMain, guildId: number, cityId: number) =>
  map.GVGCity.get(cityId)?.GuildId === guildId || hasHomeIn(map, guildId, cityId);

/** Whether an army can attack another one on the spot. Guilds living in the same city don't fight there. */
export const areEnemies = (map: GVGMain, army: GameGVGPlayer, other: Pick<GameGVGPlayer, "GuildId">) =>
  army.GuildId !== other.GuildId &&
  ![army, other].every(({ GuildId }) => hasHomeIn(map, GuildId, army.StayCityId));

/** Whether an army can attack the walls in front of it. A truce may still forbid it. */
export const canAttackCity = (map: GVGMain, army: GameGVGPlayer, city: GameGVGCity, getState: GetArmyState) =>
  getState(army) === GVGState.STAY &&
  army.StayCityId === city.CityId &&
  !isAtHome(map, army.GuildId, city.CityId) &&
  !isDefended(map, city, getState);

/** Ranks the guilds: undefeated ones by score, then the defeated ones, the last to fall first. */
export function rankGuilds(guilds: readonly GameGVGGuild[]): GameGVGGuild[] {
  const standing = guilds.filter((guild) => !guild.Alive);
  const beaten = guilds.filter((guild) => guild.Alive);
  return [
    ...standing.sort((a, b) => b.GuildScore - a.GuildScore || a.ScoreUpdateTime - b.ScoreUpdateTime),
    ...beaten.sort((a, b) => b.ScoreUpdateTime - a.ScoreUpdateTime),
  ];
}

export const rankPlayers = (players: readonly GameGVGPlayer[]): GameGVGPlayer[] =>
  [...players].sort((a, b) => b.PlayerScore - a.PlayerScore || a.ScoreUpdateTime - b.ScoreUpdateTime);

type CityRow = TableRow<"GVGMapRelationConfigData">;

/** Tables that lead from a city to its tile, and to the type of that tile. */
export interface WarMapTables {
  GVGMapRelationConfigData: ConfigData<CityRow>;
  GVGMapData: ConfigData<TableRow<"GVGMapConfigData">>;
  GVGMapTypeConfigData: ConfigData<TableRow<"GVGMapTypeConfigData">>;
}

export function getCityType(tables: WarMapTables, cityId: number) {
  const tile = tables.GVGMapData.getOne(tables.GVGMapRelationConfigData.getOne(cityId)?.Type ?? 0);
  return tables.GVGMapTypeConfigData.getOne(tile?.Type ?? 0);
}

/**
 * Whether a march can't pass through a city, because another guild holds it. The march can still end there.
 */
const isClosedTo = (guildId: number, cityId: number, map: GVGMain) =>
  Boolean(map.GVGCity.get(cityId)?.GuildId) && !isAtHome(map, guildId, cityId);

type Road = { to: number; tiles: readonly number[] };

/** The roads between the cities, as lists of tiles. */
export class WarRoads {
  private readonly roads = new Map<number, Road[]>();

  constructor(rows: readonly TableRow<"GVGMapPathConfigData">[]) {
    for (const { FromCity, ToCity, Path } of rows) {
      this.getRoadsFrom(FromCity).push({ to: ToCity, tiles: Path });
      this.getRoadsFrom(ToCity).push({ to: FromCity, tiles: [...Path].reverse() });
    }
  }

  getNeighbors(city: number) {
    return this.getRoadsFrom(city).map(({ to }) => to);
  }

  /** Returns the tiles of the shortest route for a guild, including both ends. Empty if there is none. */
  findRoute(from: number, to: number, map: GVGMain, guildId: number): number[] {
    const paths = new Map([[from, this.getRoadsFrom(from)[0]?.tiles.slice(0, 1) ?? []]]);
    const openCities = new Set([from]);
    const getLength = (city: number) => paths.get(city)?.length ?? Number.POSITIVE_INFINITY;
    while (openCities.size > 0) {
      const city = [...openCities].reduce((best, other) =>
        getLength(other) < getLength(best) ? other : best,
      );
      const path = paths.get(city) ?? [];
      if (city === to) return [...path];
      openCities.delete(city);
      if (city !== from && isClosedTo(guildId, city, map)) continue;
      for (const road of this.getRoadsFrom(city)) {
        if (path.length + road.tiles.length - 1 >= getLength(road.to)) continue;
        paths.set(road.to, [...path, ...road.tiles.slice(1)]);
        openCities.add(road.to);
      }
    }
    return [];
  }

  private getRoadsFrom(city: number) {
    const roads = this.roads.get(city) ?? [];
    this.roads.set(city, roads);
    return roads;
  }
}

/** Returns the duration of a march along a road, in milliseconds. */
export const getMarchDuration = (tiles: readonly unknown[], secondsPerTile: number) =>
  1000 * secondsPerTile * (tiles.length - 1);
