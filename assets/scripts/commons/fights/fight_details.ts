import { FIGHTER_COUNT } from "#scripts/game_data/rules/lineup_slots";

/** The player on one side of a fight. */
export interface FighterInfo {
  /** Negative for a robot, whose name may be a text key. */
  ID?: number;
  NickName: string;
  url: string | number;
  headframe: string | number;
}

/** What one gloop did: damage, damage taken and healing. */
export interface RoleValues {
  roleId: number;
  values: readonly number[];
}

interface FightSide {
  playerInfo: FighterInfo;
  /** `p1Roles` are the fighters, `p2Roles` the supporters. */
  fightInfo: { p1Roles: RoleValues[]; p2Roles: RoleValues[] };
  /** Whether the attacker won. */
  result: boolean;
  /**
   * Maximum of each value over both sides. `p1MaxVars` covers the first three gloops of each list,
   * `p2MaxVars` the others.
   */
  p1MaxVars: readonly number[];
  p2MaxVars: readonly number[];
}

export interface FightDetails {
  /** Screen that opens the details, as a `PvpStatisticsScene`. */
  from: number;
  battleURL: string;
  1: FightSide;
  2: FightSide;
}

/** Statistics of one gloop: its ID, its kind (0 for a fighter) and its values. */
type UnitStatistics = readonly [roleId: number, kind: number, ...values: number[]];

export interface FightStatistics {
  /** The attacker's gloops. `2` holds the defender's. */
  1?: readonly UnitStatistics[];
  2?: readonly UnitStatistics[];
}

export interface DetailsInput {
  from: number;
  attack: FighterInfo;
  defense: FighterInfo;
  battleURL: string;
  /** Whether the attacker won. */
  result: boolean;
  Statistisc?: FightStatistics;
}

const VALUE_COUNT = 3;

export function createFightDetails(input: DetailsInput): FightDetails {
  const { from, attack, defense, battleURL, result, Statistisc = {} } = input;
  const maxValues = { p1MaxVars: [0, 0, 0], p2MaxVars: [0, 0, 0] };
  const createSide = (playerInfo: FighterInfo, lines: readonly UnitStatistics[] = []): FightSide => {
    const p1Roles: RoleValues[] = [];
    const p2Roles: RoleValues[] = [];
    for (const [index, [roleId, kind, ...all]] of lines.entries()) {
      const values = all.slice(0, VALUE_COUNT);
      (kind === 0 ? p1Roles : p2Roles).push({ roleId, values });
      // The position decides, not the kind. With fewer than three fighters, a supporter counts here, too.
      const maximums = index < FIGHTER_COUNT ? maxValues.p1MaxVars : maxValues.p2MaxVars;
      for (const [i, value] of values.entries()) maximums[i] = Math.max(maximums[i], value);
    }
    return { playerInfo, fightInfo: { p1Roles, p2Roles }, result, ...maxValues };
  };
  return { from, battleURL, 1: createSide(attack, Statistisc[1]), 2: createSide(defense, Statistisc[2]) };
}
