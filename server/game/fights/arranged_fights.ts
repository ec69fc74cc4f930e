import type { FightingPlayer } from "#scripts/battle/client/client_base";
import { ClientCallBack, createListener } from "#scripts/battle/client/client_callback";
import { TICK_MS } from "#scripts/battle/definitions/fight_const";
import { EUnitResponsibility } from "#scripts/battle/definitions/fight_enum";
import type { FieldLineupInfo, FightInfo } from "#scripts/battle/definitions/fight_info";
import {
  ArrangedFightField,
  FIRST_SIDE,
  type FightingSide,
  SECOND_SIDE,
} from "#scripts/battle/field/arranged_fight_field";
import type { GloopStats } from "#scripts/battle/field/damage_list";
import { GameEventManager } from "#scripts/battle/skill_script/game_event_manager";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
import { getFightingPower } from "#scripts/game_data/rules/fighting_power";
import { getJourneyBuffs } from "#scripts/game_data/rules/journey_rules";
import { FIGHTER_SLOTS } from "#scripts/game_data/rules/lineup_slots";
import { AppConst } from "#scripts/protocol/app_const";
import { rollInteger } from "../random";
import { tables } from "../tables";
import { getLineup } from "./lineups";

/*
 * Fights that the server simulates. Each runs to its end in one go, with the client's own fight code, and has
 * no side effects on the players' records or on the next fight.
 *
 *   const fight = fightDuel(AppConst.ArenaPVPType, attacker.record, defender.record);
 *   return { FightResult: fight.FightResult, FightInfo: fight.FightInfo, ... };
 *
 * The capitalized fields are those of the responses, ready to be sent.
 */

/** A gloop's entry in the statistics. `isHelper` is 1 for a helper. */
type StatisticsLine = [gloopId: number, isHelper: number, dealt: number, taken: number, healed: number];

export interface ArrangedFight {
  isWon: boolean;
  /** 1 when the first side has won, otherwise 2. */
  FightResult: number;
  /** The replay, as the client receives it. */
  FightInfo: FightInfo[];
  /** Statistics of both sides, with the keys 1 and 2. */
  Statistisc: Record<number, StatisticsLine[]>;
  /** Damage that the boss has taken, including that by pets. */
  FightDamage: number;
  /** In the Lamp Trial, the number of health bars that the boss has lost. */
  FightLevel: number;
  /** Length of the fight in milliseconds. */
  duration: number;
  /** Remaining health of the gloops in percent, by side. */
  remainingHealth: ArrangedFightField["_substitute_unit_hp_map"];
}

export interface Duel extends ArrangedFight {
  PlayerInfo: FieldLineupInfo;
  TargetInfo: FieldLineupInfo;
}

interface Options {
  /** Seed of the random numbers. The same seed and the same records result in the same fight. */
  seed?: number;
  /** Level of the dungeon, of the Heavenly Palace or of the boss. */
  level?: number;
  /** Milliseconds after which the fight ends without a winner. */
  maxDurationMs?: number;
  /** The kind of fight whose line-ups are used, if it isn't the stage's own. */
  lineupKind?: number;
  /** Changes the copy of the player that fights against a stage. */
  prepare?(player: GamePlayer): void;
}

/**
 * Intended minimum duration of a duel in milliseconds. A duel is simulated again with more or less health
 * until its duration fits, up to `MAX_ATTEMPTS` times, because no formula predicts the effect of skills, pets
 * and helpers.
 */
const MIN_DUEL_MS = 12_000;
/** Ideal duration of a duel in milliseconds. */
const BEST_DUEL_MS = 22_000;
const MAX_DUEL_MS = 40_000;
const MAX_ATTEMPTS = 10;
/** Factor for the gloops' health in the first attempt. */
const FIRST_ATTEMPT_HEALTH = 100;
/** Exponent for the ratio of both players' power. The result is divided between both sides' hits. */
const POWER_EXPONENT = 0.5;
/**
 * Start of the fight's clock in milliseconds. It can't be 0, which stands for "not yet" in a fight's times.
 */
const START_MS = 1000;
/** Maximum length of a fight in milliseconds, because not all stages have a limit of their own. */
export const MAX_FIGHT_MS = 180_000;

/**
 * Slots of the line-up whose gloops fight, by kind of fight, if they differ from the default. All other
 * gloops only help.
 */
const SPECIAL_FIGHTER_SLOTS: Record<number, readonly number[] | undefined> = {
  [AppConst.WestJourney]: [0, 3, 5],
  [AppConst.TournamentType]: [0, 1, 2, 3, 4],
};

/** Simulates a duel. The kind of fight determines the stage, and usually the line-ups. */
export function fightDuel(
  kind: number,
  attacker: GamePlayer,
  defender: GamePlayer,
  { seed = rollSeed(), lineupKind = kind }: Options = {},
): Duel {
  const sides = [createSide(attacker, lineupKind), createSide(defender, lineupKind)] as const;
  const rates = getHitFactors(getFightingPower(attacker), getFightingPower(defender));
  const [PlayerInfo, TargetInfo] = sides.map(createLineupInfo);
  const [{ LastTime }] = tables.FieldStateData.findConfigsByType(kind);
  /**
   * Returns the distance to the ideal duration. Fights that run out of time come last, because the clock
   * decides them.
   */
  const getDistance = ({ duration }: ArrangedFight) =>
    duration < LastTime ? Math.abs(Math.log(duration / BEST_DUEL_MS)) : Number.POSITIVE_INFINITY;
  let bestFight: ArrangedFight | undefined;
  let health = FIRST_ATTEMPT_HEALTH;
  let lowerHealth = 0;
  let upperHealth = Number.POSITIVE_INFINITY;
  for (let attempt = 1; ; attempt++) {
    const fight = simulateDuel(kind, sides, { seed, health, factors: rates });
    const { duration } = fight;
    if (!bestFight || getDistance(fight) < getDistance(bestFight)) bestFight = fight;
    const isWatchable = duration >= MIN_DUEL_MS && duration <= MAX_DUEL_MS;
    if (isWatchable || attempt === MAX_ATTEMPTS) return { ...bestFight, PlayerInfo, TargetInfo };
    if (duration < MIN_DUEL_MS) lowerHealth = health;
    else upperHealth = health;
    const isBetween = lowerHealth > 0 && upperHealth < Number.POSITIVE_INFINITY;
    health = isBetween ? Math.sqrt(lowerHealth * upperHealth) : health * (BEST_DUEL_MS / duration);
  }
}

interface Balance {
  seed: number;
  health: number;
  factors: readonly [own: number, other: number];
}

function simulateDuel(
  kind: number,
  [firstSide, secondSide]: readonly [FightingSide, FightingSide],
  { seed, health, factors }: Balance,
) {
  const [stage] = tables.FieldStateData.findConfigsByType(kind);
  const field = createField(kind, seed);
  field._prop_coefficients = { HpProp: health };
  field._fightRates = factors;
  return runDetached(field, () => {
    const lead = field.enterSide(FIRST_SIDE, firstSide, stage.BornPos);
    if (!lead) throw new Error("The first side of the duel has no gloop that can fight.");
    field.createFieldController().initFieldController(stage.ID, lead);
    field.enterSide(SECOND_SIDE, secondSide, stage._unit_poses[0]);
  });
}

/**
 * Returns factors for both players' hits. Duels compress the players' attributes, so without these factors
 * power would hardly count.
 */
function getHitFactors(ownPower: number, otherPower: number) {
  const advantage = (Math.max(1, ownPower) / Math.max(1, otherPower)) ** (POWER_EXPONENT / 2);
  return [advantage, 1 / advantage] as const;
}

/**
 * Simulates a fight against a stage's monsters. `fightId` is the dungeon's ID if there is one, otherwise the
 * kind of fight.
 */
export function fightStage(
  fightId: number,
  stageId: number,
  player: GamePlayer,
  { seed, level = 1, maxDurationMs, prepare }: Options = {},
): ArrangedFight {
  const stage = tables.FieldStateData.getDataById(stageId);
  if (!stage) throw new Error(`FieldStateConfigData has no stage ${stageId}.`);
  const side = createSide(player, stage.Type, level);
  prepare?.(side.player);
  const field = createField(fightId, seed);
  field._fight_level = level;
  const prepareField = () => {
    const lead = field.enterSide(FIRST_SIDE, side, stage.BornPos);
    if (!lead) throw new Error(`The player has no gloop that can fight in stage ${stageId}.`);
    field.createFieldController().initFieldController(stageId, lead);
  };
  return runDetached(field, prepareField, maxDurationMs);
}

/** Simulates one stage after another, each with fresh gloops, until one is lost. */
export function fightRounds(
  fightId: number,
  [firstStageId, lastStageId]: readonly [first: number, last: number],
  player: GamePlayer,
  options: Options = {},
) {
  const rounds: ArrangedFight[] = [];
  for (let stageId = firstStageId; stageId <= lastStageId; stageId++) {
    rounds.push(fightStage(fightId, stageId, player, options));
    if (!rounds.at(-1)?.isWon) break;
  }
  const isWon = rounds.every((round) => round.isWon);
  // The client expects a round's replay as the third element.
  const FightInfo = rounds.map((round, index) => [index + 1, round.FightResult, round.FightInfo] as const);
  return { isWon, FightResult: isWon ? 1 : 2, FightInfo, rounds };
}

/** Simulates a level of the Heavenly Palace. */
export function fightJourney(player: GamePlayer, level: number, seed?: number) {
  const row = tables.WestJourneyRewardsConfigData.getOne(level);
  if (!row) throw new Error(`WestJourneyRewardsConfigData has no level ${level}.`);
  const stageIds = [row.DNTGStartID, row.DNTGEndID] as const;
  return fightRounds(AppConst.WestJourneyId, stageIds, player, { level, seed });
}

export function fightMountTrial(player: GamePlayer, level: number, seed?: number) {
  const row = tables.DungeonMountConfigData.getOne(level);
  if (!row) throw new Error(`DungeonMountConfigData has no level ${level}.`);
  const stageIds = [row.MountStartID, row.MountEndID] as const;
  return fightRounds(AppConst.DungeonMountId, stageIds, player, { level, seed });
}

export const rollSeed = () => rollInteger(1, 0xffff_ffff);

function createField(fightId: number, seed = rollSeed()) {
  const clock = new GameEventManager();
  clock._time_now = START_MS;
  const field = new ArrangedFightField(seed, clock);
  field._fight_id = fightId;
  return field;
}

/**
 * Runs a fight without notifying the client. In tests, client and server share a process, and the client may
 * be showing another fight.
 */
function runDetached(field: ArrangedFightField, prepare: () => void, maxDurationMs?: number): ArrangedFight {
  const before = ClientCallBack.client_recall;
  ClientCallBack.client_recall = createListener({ CheckMd5: () => true });
  try {
    prepare();
    const boss = field._corp_units[SECOND_SIDE - 1].values().next().value;
    const duration = runToEnd(field, maxDurationMs);
    const isWon = field.reportedResult === FIRST_SIDE;
    return {
      isWon,
      FightResult: isWon ? 1 : 2,
      FightInfo: field.report,
      Statistisc: { 1: getStatistics(field, FIRST_SIDE), 2: getStatistics(field, SECOND_SIDE) },
      FightDamage: boss?.getDamagedHp() ?? 0,
      FightLevel: field._fight_level,
      duration,
      remainingHealth: field._substitute_unit_hp_map,
    };
  } finally {
    field.destroy();
    ClientCallBack.client_recall = before;
  }
}

function runToEnd(field: ArrangedFightField, maxDurationMs = MAX_FIGHT_MS) {
  const clock = field._global_event_manager;
  field.nextFight();
  const begin = clock._time_now;
  while (field._fight_result < 0 && clock._time_now - begin < maxDurationMs) {
    clock._time_now += TICK_MS;
    clock.raiseExpireEvent(clock._time_now);
    clock.handleEvents();
  }
  return clock._time_now - begin;
}

/** Returns a side with a copy of the record, because fights write into the records that they use. */
function createSide(record: GamePlayer, kind: number, level = 1): FightingSide {
  const player: FightingPlayer = new GameEntity.GamePlayer();
  player.MsgReadFromBuffer(record.MsgWriteAll(), true);
  player._auto_skill = true;
  if (kind === AppConst.WestJourney) equipForJourney(player, level);
  const fallenIds = kind === AppConst.GuildGVGType ? getFallenGloopIds(player) : [];
  const fighterSlots = SPECIAL_FIGHTER_SLOTS[kind] ?? FIGHTER_SLOTS;
  const gloops = getLineup(player, kind).map((id) => (fallenIds.includes(id) ? 0 : Number(id)));
  const fighters = gloops.filter((id, slot) => id && fighterSlots.includes(slot));
  const helpers = gloops.filter((id, slot) => id && !fighterSlots.includes(slot));
  // Without fighters, the helpers fight.
  return fighters.length > 0 ? { player, fighters, helpers } : { player, fighters: helpers, helpers: [] };
}

const getFallenGloopIds = ({ GVGMgr }: GamePlayer) =>
  GVGMgr.GVGBattleArray.values().flatMap(({ ID, Hp }) => (Hp <= 0 ? ID : []));

/**
 * Adds the line-up bonus, and the gloop that the Heavenly Palace lends to each player. The gloop's level
 * rises with the level of the fight.
 */
function equipForJourney(player: GamePlayer, level: number) {
  const { GloopManager, AttackProp, HpProp } = player;
  const row = tables.WestJourneyRewardsConfigData.getOne(level);
  const ID = AppConst.SpecialAssistanceGloopId;
  const lentGloop = GloopManager.getOrCreate(ID, { ID });
  lentGloop.Level = Math.max(lentGloop.Level, row?.MonkeyKingLevel ?? 1);
  lentGloop.Star = Math.max(lentGloop.Star, row?.MonkeyKingRating ?? 0);
  if (!row || getJourneyBuffs(row, getLineup(player, AppConst.WestJourney)).length === 0) return;
  AttackProp.BaseVal *= 1 + row.DNTGATKBuffPower;
  HpProp.BaseVal *= 1 + row.DNTGHPBuffPower;
}

const getStatistics = ({ damageList }: ArrangedFightField, side: number) =>
  damageList.getStats(side).map(toStatisticsLine);

function toStatisticsLine({
  gloopId,
  role,
  damageDealt,
  damageTaken,
  healedHealth,
}: GloopStats): StatisticsLine {
  return [gloopId, role === EUnitResponsibility.EUnit_Assist ? 1 : 0, damageDealt, damageTaken, healedHealth];
}

function createLineupInfo({ player, fighters, helpers }: FightingSide, index: number): FieldLineupInfo {
  const { nick, gloop_image, image_url } = player.StringPropMgr;
  const LineupGloopIds = [...fighters, ...helpers];
  return {
    Crop: index + 1,
    PlayerId: player.PlayerUid,
    // Guests have no name yet, so a text key takes the name's place.
    NickName: nick || "i18n_728",
    ImgUrl: gloop_image || image_url,
    LineupGloopIds,
    GloopInfos: LineupGloopIds.map((id) => {
      const gloop = player.GloopManager.get(id);
      return [id, gloop?.Level ?? 1, gloop?.Star ?? 0];
    }),
  };
}
