import { Log } from "#scripts/client_core/reports/log";

/** The player on one side of a fight. */
export interface WarFighter {
  PlayerId: number;
  Name: string;
  head: string;
}

/**
 * A gloop's row in the statistics: unit ID, group (0 for fighters, 1 for helpers), damage dealt, damage taken
 * and healing.
 */
export type StatsRow = readonly [unitId: number, group: number, ...values: number[]];

export interface WarFight {
  /** Rows of the gloops, by side (1 or 2). */
  Statistisc: ArrayLike<readonly StatsRow[] | undefined>;
  scene: number;
  battleURL: string;
  attack: WarFighter;
  defense: WarFighter;
  /** Whether the attacker has won. */
  result: boolean;
}

interface GloopStats {
  roleId: number;
  fightVar: number[];
}

export interface WarFightSide {
  playerInfo: WarFighter;
  /** Gloops that fought, and gloops that helped. */
  fightInfo: [GloopStats[], GloopStats[]];
  result: boolean;
  /** Maximum of each value over both sides, by group. */
  maxVars: [number[], number[]];
}

export interface WarFightDetails {
  scene: number;
  battleURL: string;
  1: WarFightSide;
  2: WarFightSide;
}

const VALUE_COUNT = 3;

export function createWarFightDetails(fight: WarFight): WarFightDetails {
  const { Statistisc, scene, battleURL, attack, defense, result } = fight;
  const maxVars: WarFightSide["maxVars"] = [
    [0, 0, 0],
    [0, 0, 0],
  ];
  const createSide = (playerInfo: WarFighter, side: number): WarFightSide => {
    const fightInfo: WarFightSide["fightInfo"] = [[], []];
    try {
      for (const [roleId, group, ...values] of Statistisc[side] ?? []) {
        const fightVar = values.slice(0, VALUE_COUNT);
        fightInfo[group].push({ roleId, fightVar });
        for (const [index, value] of fightVar.entries())
          maxVars[group][index] = Math.max(maxVars[group][index], value);
      }
    } catch (error) {
      Log.e("[GVG]", "数据解析失败！", error);
    }
    return { playerInfo, fightInfo, result, maxVars };
  };
  return { scene, battleURL, 1: createSide(attack, 1), 2: createSide(defense, 2) };
}
