import type { GameGVGCity, GameGVGPlayer } from "#scripts/entity/guild_war_records";
import { GVGState } from "#scripts/entity/server_constants";
import { areEnemies } from "#scripts/game_data/rules/guild_war_rules";
import { Code, RequestError } from "#server/game/request_error";
import type { War } from "./war";

/** Minimum number of milliseconds that an inhabitant rests between two actions. */
const MIN_REST_MS = 8000;
const MAX_REST_MS = 40_000;
/** Minimum number of milliseconds between two attacks by inhabitants on the same player. */
const MIN_ATTACK_INTERVAL_MS = 90_000;
/** Probability that an inhabitant attacks an enemy in the same city. */
const ATTACK_CHANCE = 0.5;

/** Moves the inhabitants: they take cities near their own, and sometimes attack an enemy. */
export class WarRobots {
  private readonly restsUntil = new Map<number, number>();
  private readonly protectedUntil = new Map<number, number>();

  constructor(
    private readonly isRobot: (playerId: number) => boolean,
    private readonly random: () => number = Math.random,
  ) {}

  /**
   * Makes each inhabitant who has rested take one action. During a truce, they leave the players' teams
   * alone.
   */
  act(war: War, now: number, isTruce: boolean) {
    for (const army of war.armies) {
      if (!this.isRobot(army.PlayerId) || !this.hasRested(army, now)) continue;
      try {
        this.move(war, army, now, isTruce);
      } catch (error) {
        // Ignore refused actions: another team may have been faster.
        if (!(error instanceof RequestError) || error.code === Code.InvalidPlayer) throw error;
      }
    }
  }

  /**
   * Whether an inhabitant has rested since the last action. If so, the next rest begins. At first all of them
   * rest, so that they don't set out at the same moment.
   */
  private hasRested({ PlayerId }: GameGVGPlayer, now: number) {
    const isFresh = !this.restsUntil.has(PlayerId);
    if ((this.restsUntil.get(PlayerId) ?? 0) > now) return false;
    const restMs = MIN_REST_MS + this.random() * (MAX_REST_MS - MIN_REST_MS);
    this.restsUntil.set(PlayerId, now + restMs);
    return !isFresh;
  }

  private move(war: War, army: GameGVGPlayer, now: number, isTruce: boolean) {
    const state = war.getState(army, now);
    if (state === GVGState.Embattle) return war.setLineup(army, undefined, now);
    if (state !== GVGState.STAY) return;
    const enemy = this.pickEnemy(war, army, now, isTruce);
    if (enemy) {
      this.protectedUntil.set(enemy.PlayerId, now + MIN_ATTACK_INTERVAL_MS);
      war.attackArmy(army, enemy.PlayerId, now);
      return;
    }
    const city = war.main.GVGCity.get(army.StayCityId);
    if (city && war.canAttackCity(army, city, now)) return war.attackCity(army, city.CityId, now);
    const target = this.pickTargetCity(war, army);
    if (target) war.march(army, target.CityId, now);
  }

  private pickEnemy(war: War, army: GameGVGPlayer, now: number, isTruce: boolean) {
    if (this.random() > ATTACK_CHANCE) return undefined;
    const canBeAttacked = (other: GameGVGPlayer) =>
      this.isRobot(other.PlayerId) || (!isTruce && (this.protectedUntil.get(other.PlayerId) ?? 0) <= now);
    return war
      .getArmiesInCity(army.StayCityId, now)
      .find(
        (other) =>
          areEnemies(war.main, army, other) &&
          war.getState(other, now) === GVGState.STAY &&
          canBeAttacked(other),
      );
  }

  /** Returns a neighboring city, preferably one that the army's guild doesn't own yet. */
  private pickTargetCity(war: War, army: GameGVGPlayer): GameGVGCity | undefined {
    const nearbyCities = war.rules.roads
      .getNeighbors(army.StayCityId)
      .flatMap((id) => war.main.GVGCity.get(id) ?? [])
      .filter((city) => city.GuildId === army.GuildId || !war.isProtected(city, army));
    const others = nearbyCities.filter(({ GuildId }) => GuildId !== army.GuildId);
    const choice = others.length > 0 ? others : nearbyCities;
    return choice[Math.floor(this.random() * choice.length)];
  }
}
