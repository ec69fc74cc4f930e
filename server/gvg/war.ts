import { TIME_ONE_MIN_MSEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GameGVGCity, GameGVGPlayer, GVGMain } from "#scripts/entity/guild_war_records";
import { GVGPVPRet, GVGState } from "#scripts/entity/server_constants";
import {
  areEnemies,
  canAttackCity,
  getArmiesInCity,
  getArmyState,
  getMarchDuration,
  hasHomeIn,
  isAtHome,
  type WarRoads,
} from "#scripts/game_data/rules/guild_war_rules";
import { Code, RequestError } from "#server/game/request_error";

/** Settings of a war, from the tables. */
export interface WarRules {
  roads: WarRoads;
  getCityType(cityId: number): { CityHp: number; CityScore: number };
  secondsPerTile: number;
  reviveSeconds: number;
  fightEnergy: number;
  siegeEnergy: number;
}

/** Decides a fight, and updates the health of the gloops. Returns whether the attacker has won. */
export type FightResolver = (attacker: GameGVGPlayer, defender: GameGVGPlayer, now: number) => boolean;

export interface Troop {
  id: number;
  isHelper: boolean;
  level: number;
  star: number;
}

const SIEGE_MS = 10_000;
const FIGHT_MS = 8000;
/** Health that the walls lose in a siege. */
const SIEGE_DAMAGE = 10;
/** Milliseconds without an attack after which walls are repaired. */
const REPAIR_DELAY_MS = TIME_ONE_MIN_MSEC;
/** Milliseconds after which the guilds get points for their cities again. */
const INCOME_INTERVAL_MS = TIME_ONE_MIN_MSEC;
const FIGHT_SCORE = 2;
/** Maximum number of additional points for a winning streak. */
const MAX_STREAK_POINTS = 3;
/** Minimum energy, so that a tired team can still fight a little. */
const MIN_ENERGY = 10;
/** Full health or energy, in percent. */
export const FULL_PERCENT = 100;

/**
 * The war on the map: the positions of all armies, and the results of their orders. The caller passes the
 * time in milliseconds, and has to call `step` with it before each order.
 */
export class War {
  constructor(
    readonly main: GVGMain,
    readonly rules: WarRules,
    private readonly resolveFight: FightResolver,
    /** Whether a city is safe from the attacker, such as a guild's home during the truce. */
    readonly isProtected: (city: GameGVGCity, attacker: GameGVGPlayer) => boolean,
    /** Start of the war in milliseconds. Before it, players can only look at the map. */
    readonly startTime = 0,
  ) {}

  get armies() {
    return this.main.GVGPlayer.values();
  }

  get cities() {
    return this.main.GVGCity.values();
  }

  getState(army: GameGVGPlayer, now: number) {
    return getArmyState(army, now, this.rules.reviveSeconds);
  }

  getArmiesInCity(cityId: number, now: number) {
    return getArmiesInCity(this.main, cityId, (army) => this.getState(army, now));
  }

  canAttackCity(army: GameGVGPlayer, city: GameGVGCity, now: number) {
    const getState = (each: GameGVGPlayer) => this.getState(each, now);
    return canAttackCity(this.main, army, city, getState) && !this.isProtected(city, army);
  }

  march(army: GameGVGPlayer, target: number, now: number) {
    this.requireReadyArmy(army, now);
    const route = this.rules.roads.findRoute(army.StayCityId, target, this.main, army.GuildId);
    if (route.length === 0) throw new RequestError(Code.NotServed);
    army.FromCityId = army.StayCityId;
    // Set the target now, because clients simulate the army's arrival.
    army.StayCityId = target;
    army.SpeedUpTimeList.clear();
    this.setState(army, GVGState.March, now + getMarchDuration(route, this.rules.secondsPerTile));
  }

  /** Halves the remaining time of a march. */
  speedUp(army: GameGVGPlayer, now: number) {
    if (!this.canSpeedUp(army, now)) throw new RequestError(Code.NotServed);
    army.SpeedUpTime = now;
    army.SpeedUpTimeList.add(army.SpeedUpTimeList.size + 1, now);
    army.StateEndTime = now + Math.ceil((army.StateEndTime - now) / 2);
  }

  canSpeedUp(army: GameGVGPlayer, now: number) {
    return this.getState(army, now) === GVGState.March;
  }

  attackCity(army: GameGVGPlayer, cityId: number, now: number) {
    const city = this.main.GVGCity.get(cityId);
    if (!city || !this.canAttackCity(army, city, now)) throw new RequestError(Code.NotServed);
    army.FightId = cityId;
    this.useEnergy(army, this.rules.siegeEnergy);
    this.setState(army, GVGState.PVC, now + SIEGE_MS);
  }

  attackArmy(army: GameGVGPlayer, targetId: number, now: number) {
    this.requireReadyArmy(army, now);
    const target = this.main.GVGPlayer.get(targetId);
    if (!target || !areEnemies(this.main, army, target)) throw new RequestError(Code.NotServed);
    const isFree = target.StayCityId === army.StayCityId && this.getState(target, now) === GVGState.STAY;
    if (!isFree) throw new RequestError(Code.OpponentBusy);
    const isWon = this.resolveFight(army, target, now);
    const [winner, loser] = isWon ? [army, target] : [target, army];
    for (const [side, [ownArmy, other]] of [
      [army, target],
      [target, army],
    ].entries()) {
      ownArmy.FightId = other.PlayerId;
      ownArmy.PVPSide = side + 1;
      this.useEnergy(ownArmy, this.rules.fightEnergy);
      this.setState(ownArmy, GVGState.PVP, now + FIGHT_MS);
    }
    Object.assign(loser, { PVPRet: GVGPVPRet.Defeat, WinningStreak: 0 });
    Object.assign(winner, { PVPRet: GVGPVPRet.Victory, WinningStreak: winner.WinningStreak + 1 });
    winner.KillPlayerNum += 1;
    this.addScore(winner, FIGHT_SCORE + Math.min(MAX_STREAK_POINTS, winner.WinningStreak - 1), now);
    return isWon;
  }

  /** Revives a team before its time, or after its free revivals are used up. */
  revive(army: GameGVGPlayer, now: number) {
    if (!this.canRevive(army, now)) throw new RequestError(Code.NotServed);
    this.prepareAtHome(army, now);
  }

  canRevive(army: GameGVGPlayer, now: number) {
    return this.getState(army, now) === GVGState.Relive;
  }

  /** Sends a team home to start again. It gives up its position. */
  rebirth(army: GameGVGPlayer, now: number) {
    this.requireReadyArmy(army, now);
    this.prepareAtHome(army, now);
  }

  /** Ends the preparation at home. Without new troops, the team keeps the old ones. */
  setLineup(army: GameGVGPlayer, troops: readonly Troop[] | undefined, now: number) {
    if (this.getState(army, now) !== GVGState.Embattle) throw new RequestError(Code.NotServed);
    if (troops) setArmyLineup(army, troops);
    this.setState(army, GVGState.STAY, now);
  }

  /** Processes everything that was due until `now`. */
  step(now: number) {
    for (const army of this.armies) if (army.StateEndTime <= now) this.finishState(army, now);
    for (const city of this.cities) this.repair(city, now);
  }

  /** Gives the guilds points for the cities that they hold or live in. Called once for each minute of war. */
  payIncome(now: number) {
    for (const guild of this.main.GVGGuild.values()) {
      const heldCities = this.cities.filter(({ CityId }) => isAtHome(this.main, guild.GuildID, CityId));
      const income = heldCities.reduce(
        (sum, { CityId }) => sum + this.rules.getCityType(CityId).CityScore,
        0,
      );
      if (income > 0) Object.assign(guild, { GuildScore: guild.GuildScore + income, ScoreUpdateTime: now });
    }
  }

  static readonly incomeIntervalMs = INCOME_INTERVAL_MS;

  private finishState(army: GameGVGPlayer, now: number) {
    switch (army.State) {
      case GVGState.March:
        this.setState(army, GVGState.STAY, now);
        break;
      case GVGState.PVC:
        this.setState(army, GVGState.STAY, now);
        this.damageWalls(army, this.main.GVGCity.get(army.FightId), now);
        break;
      case GVGState.PVP:
        if (army.PVPRet === GVGPVPRet.Victory) this.setState(army, GVGState.STAY, now);
        else this.sendHome(army);
        break;
      case GVGState.Relive:
        if (army.RevivalTimes <= 0) break;
        army.RevivalTimes -= 1;
        this.prepareAtHome(army, now);
    }
  }

  /** Moves a defeated team home, where it waits to be revived. */
  private sendHome(army: GameGVGPlayer) {
    army.StayCityId = this.getHomeId(army);
    this.setState(army, GVGState.Relive, army.StateEndTime + 1000 * this.rules.reviveSeconds);
  }

  private prepareAtHome(army: GameGVGPlayer, now: number) {
    army.StayCityId = this.getHomeId(army);
    army.EnergyNum = FULL_PERCENT;
    for (const gloop of army.Lineup.values()) gloop.HP = FULL_PERCENT;
    this.setState(army, GVGState.Embattle, now);
  }

  private getHomeId({ GuildId }: GameGVGPlayer) {
    return this.main.GVGGuild.get(GuildId)?.HomeId ?? 0;
  }

  private damageWalls(army: GameGVGPlayer, city: GameGVGCity | undefined, now: number) {
    if (!city || city.GuildId === army.GuildId || this.isProtected(city, army)) return;
    city.CityHP = Math.max(0, city.CityHP - SIEGE_DAMAGE);
    city.HPReduceTime = now;
    if (city.CityHP > 0) return;
    const { CityHp, CityScore } = this.rules.getCityType(city.CityId);
    const formerGuild = this.main.GVGGuild.get(city.GuildId);
    Object.assign(city, { GuildId: army.GuildId, CityHP: CityHp, KillCityPlyer: army.PlayerId });
    army.KillCityNum += 1;
    this.addScore(army, CityScore, now);
    if (formerGuild?.HomeId !== city.CityId) return;
    for (const { GuildID } of this.main.GVGGuild.values())
      if (hasHomeIn(this.main, GuildID, city.CityId)) this.eliminateGuild(GuildID, now);
  }

  /** Marks a guild as defeated after it has lost its home. Its cities are free again. */
  private eliminateGuild(guildId: number, now: number) {
    // Contrary to its name, `Alive` is 1 for a defeated guild.
    Object.assign(this.main.GVGGuild.get(guildId) ?? {}, { Alive: 1, ScoreUpdateTime: now });
    for (const city of this.cities) if (city.GuildId === guildId) city.GuildId = 0;
    for (const army of this.armies) if (army.GuildId === guildId) this.setState(army, GVGState.DIE, now);
  }

  private repair(city: GameGVGCity, now: number) {
    const { CityHp } = this.rules.getCityType(city.CityId);
    if (city.CityHP < CityHp && city.HPReduceTime + REPAIR_DELAY_MS <= now) city.CityHP = CityHp;
  }

  private addScore(army: GameGVGPlayer, points: number, now: number) {
    Object.assign(army, { PlayerScore: army.PlayerScore + points, ScoreUpdateTime: now });
    const guild = this.main.GVGGuild.get(army.GuildId);
    if (guild) Object.assign(guild, { GuildScore: guild.GuildScore + points, ScoreUpdateTime: now });
  }

  private useEnergy(army: GameGVGPlayer, energy: number) {
    army.EnergyNum = Math.max(MIN_ENERGY, army.EnergyNum - energy);
  }

  private requireReadyArmy(army: GameGVGPlayer, now: number) {
    if (this.getState(army, now) !== GVGState.STAY) throw new RequestError(Code.NotServed);
  }

  private setState(army: GameGVGPlayer, State: GVGState, StateEndTime: number) {
    Object.assign(army, { State, StateEndTime });
  }
}

/** Puts the troops into their positions, and clears the remaining positions. */
export function setArmyLineup(army: GameGVGPlayer, troops: readonly Troop[]) {
  for (const position of army.Lineup.keys())
    if (Number(position) >= troops.length) army.Lineup.remove(position);
  for (const [position, { id, isHelper, level, star }] of troops.entries()) {
    const gloop = new GameEntity.GVGGloop();
    Object.assign(gloop, { ID: id, Level: level, Star: star, HP: FULL_PERCENT, PosType: Number(isHelper) });
    army.Lineup.add(position, gloop);
  }
}
