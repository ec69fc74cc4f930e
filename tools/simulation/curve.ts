import type { GamePlayer } from "#scripts/entity/game_player";
import { AppConst } from "#scripts/protocol/app_const";
import { type ArrangedFight, fightStage } from "#server/game/fights/arranged_fights";
import { tables } from "#server/game/tables";
import { findMatchingStrength, type Power } from "./strength";

/**
 * Levels of one kind of fight. Each level matches the strength of a keen player on the day on which it is
 * due.
 */
interface LevelSeries {
  /**
   * Levels that are due on certain days. Between these days, the level rises evenly. The levels up to the
   * first one stay as they are.
   */
  schedule: readonly (readonly [day: number, level: number])[];
  /** Seconds that the fight which decides a level should last. */
  fightSeconds: number;
  /** Maximum factor by which a level can be harder than the one before. */
  maxStepFactor?: number;
  /** Number of levels on both sides over which a leap in strength is spread. */
  smoothingRadius?: number;
  /** Returns the row of `table` with the strength of a level's monsters, which is in `columns`. */
  findRow(level: number): { ID: number } | undefined;
  table: string;
  columns: readonly [attack: string, health: string];
  fight(level: number, record: GamePlayer): ArrangedFight;
}

type Row = Record<string, number>;
/** New values of columns, by table and row ID. */
type Changes = Record<string, Record<number, Row>>;

const { MainFieldType, WestJourneyId, DungeonMountId, TournamentType, DungeonTypeLampId } = AppConst;
/**
 * Share by which levels outside the main line approach the player's strength each time. They don't match it
 * immediately, because in the first days, players run out of tickets before a level is too hard for them.
 */
const APPROACH_SHARE = 0.5;
/** Strength that nobody can beat, for levels that aren't due yet. */
const UNBEATABLE_STRENGTH = 1e290;

/**
 * The boss of the lamp dungeon has a health bar for each level. On each day in `schedule`, the health of all
 * due levels together approaches `share` of the damage that the player deals in one fight.
 */
const lamp = {
  schedule: [
    [3, 18],
    [7, 26],
    [14, 42],
    [30, 62],
    [60, 86],
    [120, 120],
    [315, 199],
  ] as const,
  share: 0.97,
  stage: 340101001,
};

const bossStages = tables.FieldStateData.findConfigsByType(MainFieldType).filter(
  ({ BossFieldID }) => BossFieldID === -1,
);
const raceStages = tables.FieldStateData.findConfigsByType(TournamentType);

/** Returns the levels of a dungeon. The fight at `stage`, its hardest one, decides each level. */
const createDungeonSeries = (
  id: number,
  stage: number,
  fightSeconds: number,
  schedule: LevelSeries["schedule"],
): LevelSeries => ({
  schedule,
  fightSeconds,
  maxStepFactor: 8,
  findRow: (level) => tables.ZonesAttPowerConfigData.getOne(level),
  table: "ZonesAttPowerConfigData",
  columns: [AppConst.ZonesAttPowerAttackMap[id] ?? "", AppConst.ZonesAttPowerHpMap[id] ?? ""],
  fight: (level, record) => fightStage(id, stage, record, { level, seed: level }),
});

/** Returns a function that fights the last round of a level, which decides it. */
const createLastRoundFight =
  (id: number, getStage: (level: number) => number | undefined) => (level: number, record: GamePlayer) =>
    fightStage(id, getStage(level) ?? 0, record, { level, seed: level });

const levelSeries: Record<string, LevelSeries> = {
  road: {
    schedule: [
      [1.4, 100],
      [2.5, 180],
      [3.5, 250],
      [7.5, 432],
      [14.5, 611],
      [30, 647],
      [60, 695],
      [120, 785],
      [330, 1000],
    ],
    fightSeconds: 20,
    maxStepFactor: 2.8,
    smoothingRadius: 8,
    findRow: (level) => bossStages[level - 1],
    table: "FieldStateConfigData",
    columns: ["ATKPower", "HPPower"],
    fight: (level, record) => fightStage(MainFieldType, bossStages[level - 1].ID, record, { seed: level }),
  },
  "boss rush": createDungeonSeries(AppConst.DungeonTypeBossRushId, 310101010, 25, [
    [3, 13],
    [7, 28],
    [14, 48],
    [30, 66],
    [60, 83],
    [120, 108],
    [290, 150],
  ]),
  "coin cave": createDungeonSeries(AppConst.DungeonTypeCoinId, 320101001, 20, [
    [3, 13],
    [7, 29],
    [14, 51],
    [30, 76],
    [60, 98],
    [120, 131],
    [330, 200],
  ]),
  "relic village": createDungeonSeries(AppConst.DungeonTypeRemainsId, 330101004, 24, [
    [3, 13],
    [7, 29],
    [14, 49],
    [30, 67],
    [60, 82],
    [120, 110],
    [270, 150],
  ]),
  journey: {
    schedule: [
      [7, 34],
      [14, 54],
      [30, 75],
      [60, 93],
      [120, 117],
      [270, 153],
    ],
    fightSeconds: 30,
    findRow: (level) => tables.WestJourneyRewardsConfigData.getOne(level),
    table: "WestJourneyRewardsConfigData",
    columns: ["DNTGATKPower", "DNTGHPPower"],
    fight: createLastRoundFight(WestJourneyId, (level) =>
      tables.WestJourneyRewardsConfigData.getField(level, "DNTGEndID"),
    ),
  },
  "mount trial": {
    schedule: [
      [10, 1],
      [14, 13],
      [21, 20],
      [30, 25],
      [60, 37],
      [120, 53],
      [215, 70],
    ],
    fightSeconds: 30,
    findRow: (level) => tables.DungeonMountConfigData.getOne(level),
    table: "DungeonMountConfigData",
    columns: ["MountATKPower", "MountHPPower"],
    fight: createLastRoundFight(DungeonMountId, (level) =>
      tables.DungeonMountConfigData.getField(level, "MountEndID"),
    ),
  },
  race: {
    schedule: [
      [2, 5],
      [7, 13],
      [14, 20],
      [30, 28],
      [60, 36],
      [120, 45],
      [365, 60],
    ],
    fightSeconds: 20,
    findRow: (level) => raceStages[level - 1],
    table: "FieldStateConfigData",
    columns: ["ATKPower", "HPPower"],
    fight: (level, record) => fightStage(TournamentType, raceStages[level - 1].ID, record, { seed: level }),
  },
};

/** Returns the level that is due on a day. */
function getDueLevel(schedule: LevelSeries["schedule"], day: number) {
  const next = schedule.findIndex(([dueDay]) => dueDay > day);
  if (next <= 0) return schedule.at(next)?.[1] ?? 0;
  const [[from, low], [to, high]] = [schedule[next - 1], schedule[next]];
  return Math.floor(low + ((high - low) * (day - from)) / (to - from));
}

/** Returns the current strength of a level's monsters in the tables. */
function getPower({ findRow, columns: [attack, health] }: LevelSeries, level: number): Power {
  const numbers = findRow(level) as Row;
  return { attack: numbers[attack], health: numbers[health] };
}

/** Interpolates geometrically: equal steps in `fraction` multiply the result by equal factors. */
const interpolate = (from: number, to: number, fraction: number) => from * (to / from) ** fraction;

/**
 * Returns the lower attack and health of two strengths. Levels must not get harder, because real players may
 * have just reached them, with the strength that took them there.
 */
const getMinimum = (suggested: Power, original: Power): Power => ({
  attack: Math.min(suggested.attack, original.attack),
  health: Math.min(suggested.health, original.health),
});

/** New strengths of all levels, by series and level. */
export type LevelStrengths = Record<string, Record<number, Power>>;

/**
 * Adjusts the tables while a player's life is simulated: a level opens on its day, and its monsters match the
 * player's strength at that time. This way, rewards and difficulty fit together.
 */
export class DifficultyCurve {
  readonly newStrengths: LevelStrengths = {};
  /** Strengths in the tables before the simulation. */
  private readonly originalStrengths: LevelStrengths = {};
  private readonly openLevels: Record<string, number> = {};

  constructor() {
    for (const [name, series] of Object.entries(levelSeries)) {
      this.newStrengths[name] = {};
      this.originalStrengths[name] = {};
      this.openLevels[name] = series.schedule[0][1];
      for (let level = series.schedule[0][1] + 1; series.findRow(level); level++) {
        this.originalStrengths[name][level] = getPower(series, level);
        this.setStrength(series, level, { attack: UNBEATABLE_STRENGTH, health: UNBEATABLE_STRENGTH });
      }
    }
    this.newStrengths.lamp = {};
    this.originalStrengths.lamp = {};
    this.openLevels.lamp = lamp.schedule[0][1];
    for (const row of this.getLampBars().slice(this.openLevels.lamp)) {
      this.originalStrengths.lamp[row.ID] = { attack: row.LampATKPower, health: row.LampHPPower };
      row.LampHPPower = UNBEATABLE_STRENGTH;
    }
  }

  /** Opens the levels that are due by now. */
  openDueLevels(record: GamePlayer, day: number) {
    for (const [name, series] of Object.entries(levelSeries))
      this.openSeries(name, series, record, getDueLevel(series.schedule, day));
    this.openLampLevels(record, getDueLevel(lamp.schedule, day));
  }

  private openSeries(name: string, series: LevelSeries, record: GamePlayer, dueLevel: number) {
    const first = this.openLevels[name];
    if (dueLevel <= first) return;
    const last = getPower(series, first);
    const full = this.findMatchingPower(series, dueLevel, record, last);
    const approach = name === "road" ? 1 : APPROACH_SHARE;
    const match = {
      attack: interpolate(last.attack, full.attack, approach),
      health: interpolate(last.health, full.health, approach),
    };
    for (let level = first + 1; level <= dueLevel; level++) {
      const fraction = (level - first) / (dueLevel - first);
      const power = {
        attack: Math.max(last.attack, interpolate(last.attack, match.attack, fraction)),
        health: Math.max(last.health, interpolate(last.health, match.health, fraction)),
      };
      this.setStrength(series, level, power);
      this.newStrengths[name][level] = getMinimum(power, this.originalStrengths[name][level]);
    }
    this.openLevels[name] = dueLevel;
  }

  private findMatchingPower(series: LevelSeries, level: number, record: GamePlayer, guess: Power) {
    const original = getPower(series, level);
    const fight = (power: Power) => {
      this.setStrength(series, level, power);
      return series.fight(level, record);
    };
    const matched = findMatchingStrength({ seconds: series.fightSeconds, fight }, guess);
    this.setStrength(series, level, original);
    return matched;
  }

  private setStrength({ findRow, columns }: LevelSeries, level: number, { attack, health }: Power) {
    Object.assign(findRow(level) ?? {}, { [columns[0]]: attack, [columns[1]]: health });
  }

  private getLampBars() {
    return Object.values(tables.ZonesAttPowerConfigData.getAll());
  }

  private openLampLevels(record: GamePlayer, dueLevel: number) {
    const first = this.openLevels.lamp;
    if (dueLevel <= first) return;
    const bars = this.getLampBars();
    const { FightDamage } = fightStage(DungeonTypeLampId, lamp.stage, record, { seed: dueLevel });
    const stage = tables.FieldStateData.getDataById(lamp.stage);
    const barHealth =
      (stage?.HPPower ?? 1) * (tables.NpcAttributeData.getDataById(stage?._unit_ids[0] ?? 0)?.Hp ?? 1);
    const openHealth = bars.slice(0, first).reduce((sum, { LampHPPower }) => sum + LampHPPower, 0);
    const totalHealth = Math.max(
      openHealth,
      interpolate(openHealth, (lamp.share * FightDamage) / barHealth, APPROACH_SHARE),
    );
    for (let level = first + 1; level <= dueLevel; level++) {
      const getHealthUpTo = (to: number) =>
        interpolate(openHealth, totalHealth, (to - first) / (dueLevel - first));
      const health = Math.max(bars[level - 2].LampHPPower, getHealthUpTo(level) - getHealthUpTo(level - 1));
      bars[level - 1].LampHPPower = health;
      const power = { attack: bars[level - 1].LampATKPower, health };
      this.newStrengths.lamp[level] = getMinimum(power, this.originalStrengths.lamp[level]);
    }
    this.openLevels.lamp = dueLevel;
  }
}

/**
 * Smooths the strengths, because players get stronger in leaps, each on another day, but levels should get
 * harder in even steps.
 */
function smoothStrengths(
  { maxStepFactor = Number.POSITIVE_INFINITY, smoothingRadius = 3 }: LevelSeries,
  levels: readonly [number, Power][],
) {
  let last = Number.POSITIVE_INFINITY;
  const capped = levels.map(([, { attack, health }]) => {
    last = Math.min(health, last * maxStepFactor);
    return { attack, health: last };
  });
  return levels.map(([level], index) => {
    const reach = Math.min(smoothingRadius, index, levels.length - 1 - index);
    const neighbors = capped.slice(index - reach, index + reach + 1);
    const getGeometricMean = (property: keyof Power) =>
      Math.exp(neighbors.reduce((sum, power) => sum + Math.log(power[property]), 0) / neighbors.length);
    return [level, { attack: getGeometricMean("attack"), health: getGeometricMean("health") }] as const;
  });
}

/** Extrapolates the rows after the last reachable level: health grows by 10% a level, attack stays. */
function* extrapolateLevels({ findRow }: LevelSeries, [level, { attack, health }]: readonly [number, Power]) {
  for (let next = level + 1; findRow(next); next++)
    yield [next, { attack, health: health * 1.1 ** (next - level) }] as const;
}

/**
 * Converts the monsters' strengths to changes in the tables. Doesn't read the current strengths, so applying
 * it twice changes nothing. On the main line only bosses change. The other monsters stay as they are, so that
 * nobody gets stuck at their current stage.
 */
export function getTableChanges(strengths: LevelStrengths): Changes {
  const changes: Changes = {};
  const addChange = (table: string, id: number, row: Row) => {
    changes[table] ??= {};
    changes[table][id] = { ...changes[table][id], ...row };
  };
  for (const [name, series] of Object.entries(levelSeries)) {
    const [attackColumn, healthColumn] = series.columns;
    const levels = Object.entries(strengths[name]).map(([level, power]): [number, Power] => [
      Number(level),
      power,
    ]);
    const end = series.schedule[series.schedule.length - 1];
    // Require the last level, because the strengths of further levels would otherwise be a guess.
    if (!strengths[name][end[1]])
      throw new Error(
        `The simulation was too short for the ${name}: run "npx tsx tools/simulate.ts lay ${end[0]}" first.`,
      );
    const allStrengths = [
      ...smoothStrengths(series, levels),
      ...extrapolateLevels(series, levels[levels.length - 1]),
    ];
    for (const [level, { attack, health }] of allStrengths)
      addChange(series.table, series.findRow(level)?.ID ?? 0, {
        [attackColumn]: attack,
        [healthColumn]: health,
      });
  }
  for (const [level, { health }] of Object.entries(strengths.lamp))
    addChange("ZonesAttPowerConfigData", Number(level), { LampHPPower: health });
  return changes;
}
