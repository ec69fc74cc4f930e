import type { GamePlayer } from "#scripts/entity/game_player";
import { SWEEP_ENABLED_ROW, unlockKeyByDungeonId } from "#scripts/game_data/rules/dungeon_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import { AppConst } from "#scripts/protocol/app_const";
import { countItem, give, pay, type Rewards } from "../bag";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { getPropValue } from "../properties";
import { advanceQuests } from "../quest_progress";
import { Code, RequestError, requireInteger } from "../request_error";
import { countAd, countAdsLeft } from "../shop/ads";
import { dungeons, getSetting, loadedTables, stages, tables } from "../tables";
import { isUnlocked } from "../unlocks";
import { fightStage, rollSeed } from "./arranged_fights";
import { getPlausibleDamage } from "./claimed_damage";
import { canHaveWon } from "./claimed_victory";
import type { FightCheck } from "./fight_checks";
import { countKills } from "./kills";

/** Result of a stage, as it is sent to the client. */
enum End {
  Continue,
  Fail,
  Over,
}

/** A player's run through a dungeon. */
interface Run {
  id: number;
  level: number;
  /** ID of the next stage. */
  stage: number;
  end: End;
  damage: number;
  /** Number of tickets that are still to be paid. */
  due: number;
  /** The rewards, once the run is finished. */
  rewards?: Rewards;
}

declare module "../player" {
  interface ServerState {
    dungeonRun?: Run;
    /** Seed of a lamp trial that was paid for, but isn't finished. */
    lampSeed?: number;
  }
}

const { DungeonTypeLampId: LAMP_ID, DungeonMountId, DungeonTypes, ZonesRewardMap } = AppConst;
const CLIENT_DUNGEONS = Object.keys(ZonesRewardMap).map(Number);
const SWEEPABLE_DUNGEONS = [...CLIENT_DUNGEONS, DungeonMountId];

export function settle({ record }: Player) {
  const { Records } = record.DungeonMgr;
  for (const id of SWEEPABLE_DUNGEONS) if (!Records.get(id)) Records.add(id, 1);
}

// Fights

/** Credits a stage that the client has fought, and sends the result, with the next stage if there is one. */
export function creditDungeon(player: Player, check: FightCheck) {
  const id = CLIENT_DUNGEONS.find((dungeon) => DungeonTypes[dungeon] === check.stage.Type) ?? 0;
  checkRun(player, id, check);
  countKills(player, check);
  const { stage } = check;
  const nextState = stage.NextID ? End.Continue : End.Over;
  const isWon = check.won && isPlausible(player, id, check);
  const damage =
    id === LAMP_ID ? getPlausibleDamage(check.damage, id, stage.ID, player.record) : check.damage;
  player.serverState.dungeonRun = {
    id,
    level: id === LAMP_ID ? countLampBars(stage, damage) : check.level,
    stage: stage.NextID,
    end: isWon ? nextState : End.Fail,
    damage,
    due: 1,
  };
  resendDungeonCheck(player);
}

/**
 * Whether a claimed victory is plausible. As on the main line, the server simulates the last stage of a new
 * level itself. The boss of the Lamp Trial is never defeated, so its damage is checked instead.
 */
function isPlausible({ record }: Player, id: number, { stage, level }: FightCheck) {
  const unlocksNext = !stage.NextID && level > (record.DungeonMgr.MaxRecords.get(id) ?? 0);
  return id === LAMP_ID || !unlocksNext || canHaveWon(record, stage, { fightId: id, level });
}

/** Sends the result of the last stage. Also called when the client may not have received it. */
export function resendDungeonCheck(player: Player) {
  const run = player.serverState.dungeonRun;
  if (run)
    player.push("DungeonCheck", { End: run.end, CurrProcess: run.end === End.Continue ? run.stage : 0 });
}

/** Throws if the stage can't have been fought. */
function checkRun({ record, serverState }: Player, id: number, { stage, level }: FightCheck) {
  if (!stage.ParentID) {
    checkEntry(record, id);
    // The Lamp Trial has a single level. The level in its results is the number of health bars that the boss
    // has lost.
    const isOpen = id === LAMP_ID || (level >= 1 && level <= (record.DungeonMgr.Records.get(id) ?? 0));
    if (!isOpen) throw new RequestError(Code.IllegalParameter);
    return;
  }
  const run = serverState.dungeonRun;
  const continuesRun =
    run?.end === End.Continue && run.id === id && run.level === level && run.stage === stage.ID;
  if (!continuesRun) throw new RequestError(Code.IllegalParameter);
}

export const getTicketId = (id: number) => dungeons.getField(id, "Ticket") ?? 0;

export function checkEntry(record: GamePlayer, id: number) {
  if (!isUnlocked(record, unlockKeyByDungeonId[id] ?? "")) throw new RequestError(Code.Locked);
  if (countItem(record, getTicketId(id)) < 1) throw new RequestError(Code.TooFewItems);
}

/** Returns the number of health bars that the boss of the Lamp Trial loses by this much damage. */
function countLampBars(stage: FightCheck["stage"], damage: number) {
  const boss = loadedTables.NpcAttributeData?.find(({ ID }) => ID === Number(stage.UnitIDs));
  const bar = (boss?.Hp ?? 0) * stage.HPPower;
  let remainingDamage = damage;
  let level = 0;
  for (const { LampHPPower } of Object.values(tables.ZonesAttPowerConfigData.getAll())) {
    remainingDamage -= bar * LampHPPower;
    if (remainingDamage < 0) break;
    level++;
  }
  return level;
}

/**
 * Fights of lamp trials that were paid for, but aren't finished. They are cached, because repeated requests
 * with one ticket could otherwise keep the server busy.
 */
const lampFights = new WeakMap<Player, { seed: number; fight: ReturnType<typeof fightStage> }>();

// Rewards

/** From this level on, the lamp gives more crystals, because heroes' later levels cost more. */
const RICH_LAMP_LEVEL = 80;

function getReward(id: number, level: number) {
  if (id === LAMP_ID) {
    const [scrolls, crystals] = tables.ZonesAttPowerConfigData.getField(1, "LampReward") as number[];
    return [
      { itemId: scrolls, count: 20 + level },
      { itemId: crystals, count: 5 + Math.floor(level / 4) + 2 * Math.max(0, level - RICH_LAMP_LEVEL) },
    ];
  }
  if (id === DungeonMountId)
    return parseItems(tables.DungeonMountConfigData.getField(level, "MountPassReward") ?? "");
  const row = tables.ZonesAttPowerConfigData.getOne(level) as Record<string, unknown> | undefined;
  const [itemId, count] = (row?.[ZonesRewardMap[id] ?? ""] ?? []) as number[];
  return itemId ? [{ itemId, count }] : [];
}

function giveRewards(record: GamePlayer, id: number, level: number, times = 1): Rewards {
  advanceQuests(record, "challenge_copy_chapter_count", times, id);
  return give(
    record,
    getReward(id, level).map(({ itemId, count }) => ({ itemId, count: count * times })),
  );
}

function recordBestResult({ DungeonMgr }: GamePlayer, { id, level, damage }: Run) {
  const { Records, MaxRecords } = DungeonMgr;
  const reachedLevel = Records.get(id) ?? 1;
  if (level > (MaxRecords.get(id) ?? 0)) MaxRecords.add(id, level);
  if (id === LAMP_ID) {
    DungeonMgr.DmgRecord = Math.max(DungeonMgr.DmgRecord ?? 0, damage);
    if (level > reachedLevel) Records.add(id, level);
  } else if (level === reachedLevel && level < (dungeons.getField(id, "MaxLevel") ?? 0))
    Records.add(id, level + 1);
}

export const handlers: Handlers = {
  /** Only checks whether the player may enter. The client reports the fight when it is over. */
  DungeonEnter({ record }, { Id }) {
    checkEntry(record, requireInteger(Id));
  },

  /**
   * Ends a run, and returns its rewards. If the response was lost, the client gets the same one again, and
   * pays nothing more.
   */
  DungeonFinish(player, { Id, Level }) {
    const { record, serverState } = player;
    const run = serverState.dungeonRun;
    const isRequestedRun =
      run?.end === End.Over && run.id === requireInteger(Id) && run.level === requireInteger(Level);
    if (!run || !isRequestedRun) throw new RequestError(Code.IllegalParameter);
    if (!run.rewards) {
      pay(record, [{ itemId: getTicketId(run.id), count: run.due }]);
      if (run.id === LAMP_ID) {
        serverState.lampSeed = undefined;
        lampFights.delete(player);
      }
      recordBestResult(record, run);
      run.rewards = giveRewards(record, run.id, run.level);
    }
    return { Update: run.rewards };
  },

  /** Sweeps a cleared level. Uses tickets first, and then the remaining ads. */
  DungeonSweep({ record }, { Id, Level, SweepCount }) {
    const [id, level, count] = [Id, Level, SweepCount].map(requireInteger);
    const isOpen = getSetting(SWEEP_ENABLED_ROW) && getPropValue(record, "CopyQuickPassProp");
    if (!isOpen) throw new RequestError(Code.Locked);
    const isCleared = level >= 1 && level <= (record.DungeonMgr.MaxRecords.get(id) ?? 0);
    if (!isCleared || count < 1 || !SWEEPABLE_DUNGEONS.includes(id))
      throw new RequestError(Code.IllegalParameter);
    const placement = dungeons.getField(id, "ADSId") ?? 0;
    const tickets = Math.min(count, countItem(record, getTicketId(id)));
    if (count - tickets > countAdsLeft(record, placement)) throw new RequestError(Code.TooFewItems);
    pay(record, [{ itemId: getTicketId(id), count: tickets }]);
    for (let ads = tickets; ads < count; ads++) countAd(record, placement);
    return { Update: giveRewards(record, id, level, count) };
  },

  /**
   * Simulates a lamp trial. Takes the ticket before the fight, so that players can't repeat it until they
   * like the result. If the response was lost, the player gets the same fight again, which is cached while
   * they are in the game.
   */
  LampFightResult(player) {
    const { record, serverState } = player;
    if (!serverState.lampSeed) checkEntry(record, LAMP_ID);
    const seed = serverState.lampSeed ?? rollSeed();
    const stage = Object.values(stages.getAll()).find(({ Type }) => Type === AppConst.DungeonTypeLamp);
    const last = lampFights.get(player);
    const fight = last?.seed === seed ? last.fight : fightStage(LAMP_ID, stage?.ID ?? 0, record, { seed });
    lampFights.set(player, { seed, fight });
    const { FightResult, FightInfo, FightDamage, FightLevel } = fight;
    if (!serverState.lampSeed) pay(record, [{ itemId: getTicketId(LAMP_ID), count: 1 }]);
    serverState.lampSeed = seed;
    serverState.dungeonRun = {
      id: LAMP_ID,
      level: FightLevel,
      stage: 0,
      end: End.Over,
      damage: FightDamage,
      due: 0,
    };
    resendDungeonCheck(player);
    return { FightResult, FightInfo, FightDamage, FightLevel };
  },
};
