/** Who stood on one side of a fight. */
export interface FighterInfo {
  /** Below 0 for a robot, whose name may be a text's key. */
  ID?: number;
  NickName: string;
  url: string | number;
  headframe: string | number;
}

/** What one gloop did: damage, damage taken, health given back. */
export interface RoleValues {
  roleId: number;
  values: readonly number[];
}

interface FightSide {
  playerInfo: FighterInfo;
  /** Those who fought, and those who helped. */
  fightInfo: { p1Roles: RoleValues[]; p2Roles: RoleValues[] };
  /** Of the attacker: whether he won. */
  result: boolean;
  /** The most that any gloop of that kind did, for both sides together. */
  p1MaxVars: readonly number[];
  p2MaxVars: readonly number[];
}

export interface FightDetails {
  /** A `PvpStatisticsScene`. */
  from: number;
  battleURL: string;
  1: FightSide;
  2: FightSide;
}

/** A gloop's line in the statistics: its id, 0 for one that fought, and its values. */
type UnitLine = readonly [roleId: number, kind: number, ...values: number[]];

export interface FightStatistics {
  /** The attacker's. */
  1?: readonly UnitLine[];
  2?: readonly UnitLine[];
}

export interface DetailsInput {
  from: number;
  attack: FighterInfo;
  defense: FighterInfo;
  battleURL: string;
  /** The attacker won. */
  result: boolean;
  Statistisc?: FightStatistics;
}

/** Places of gloops that fight; the later ones help. */
const FIGHTERS = 3;
const VALUES = 3;

export function fightDetails(input: DetailsInput): FightDetails {
  const { from, attack, defense, battleURL, result, Statistisc = {} } = input;
  const most = { p1MaxVars: [0, 0, 0], p2MaxVars: [0, 0, 0] };
  const side = (playerInfo: FighterInfo, lines: readonly UnitLine[] = []): FightSide => {
    const p1Roles: RoleValues[] = [];
    const p2Roles: RoleValues[] = [];
    for (const [place, [roleId, kind, ...all]] of lines.entries()) {
      const values = all.slice(0, VALUES);
      (kind === 0 ? p1Roles : p2Roles).push({ roleId, values });
      const reached = place < FIGHTERS ? most.p1MaxVars : most.p2MaxVars;
      for (const [i, value] of values.entries()) reached[i] = Math.max(reached[i], value);
    }
    return { playerInfo, fightInfo: { p1Roles, p2Roles }, result, ...most };
  };
  return { from, battleURL, 1: side(attack, Statistisc[1]), 2: side(defense, Statistisc[2]) };
}
