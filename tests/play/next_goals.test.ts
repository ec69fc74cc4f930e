import { readFileSync } from "node:fs";
import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { GameEntity } from "#scripts/entity/game_entity";
import { BOSS_TICKET_ID } from "#scripts/game_data/rules/guild_rules";
import { AppConst } from "#scripts/protocol/app_const";
import { countItem, getOrCreateStack, give } from "#server/game/bag";
import type { Player } from "#server/game/player";
import { advanceQuests, type Quest } from "#server/game/quest_progress";
import { seedRandom } from "#server/game/random";
import { Code } from "#server/game/request_error";
import { tables } from "#server/game/tables";
import { repeatWhile } from "#server/repeat_while";
import { createNewPlayer, sendRequest } from "../server/game/new_player";
import { KeenPlayer } from "./keen_player";

/** Main quest at the start of the second day. Other tests cover the time before. */
const SECOND_DAY_QUEST_ID = 51010045;
/** Stage at the start of the second day. */
const SECOND_DAY_STAGE_ID = 220103095;
/** Even a fast player needs more visits than this to reach the late quests. */
const MIN_VISITS = 28;
const HALF_DAY_MS = 12 * 3_600_000;
/** Levels of the main line that are won on each visit. */
const LEVELS_PER_VISIT = 15;
const KILL_COUNT = 300;
/** Maximum number of visits in a row without a completed quest. */
const MAX_VISITS_WITHOUT_QUEST = 3;
const SUMMON_POOLS = [1, 2, 3];
/** Progress of a casual player on two days. */
const CASUAL_PROGRESS = [
  { day: 45, level: 654, bossRush: 69, journey: 79, research: 65 },
  { day: 75, level: 692, bossRush: 84, journey: 94, research: 74 },
];
const LATE_QUEST_ID = 51010160;
const MAX_LATE_VISITS_WITHOUT_QUEST = 7;
const CARROT_SEEDS = { itemId: 11210001, count: 4 };
const HERO_LEVEL = 300;
const GUILD_DEPTH = 80;
const GUILD_PRICE = { itemId: 11011001, count: 200_000 };
const FIRST_STAGE_ID = 220101011;
const LATE_STAGE_ID = 220701101;

const { TaskConfigData, TaskPoolConfigData } = tables;
const mainQuests = Object.values(TaskConfigData.getAll()).filter(({ ID }) => TaskConfigData.isMainTask(ID));
const lastQuest = mainQuests[mainQuests.length - 1].ID;
const FIRST_VETERAN_QUEST = TaskPoolConfigData.getField(3, "argument_1") as number;

let time: ReturnType<typeof installFakeClock>;
beforeEach(() => {
  time = installFakeClock();
});
afterEach(() => time.restore());

/** Returns the level on the main line, which has a hundred levels per difficulty. */
function getLevel(progress: number) {
  const [difficulty, chapter, level] = [100_000, 1000, 10].map((size) => Math.floor(progress / size) % 100);
  return 100 * (difficulty - 1) + 10 * (chapter - 1) + level;
}

function getFirstStage(level: number) {
  const [difficulty, chapter] = [100, 10].map((size) => Math.floor((level - 1) / size));
  return 220101011 + 100_000 * difficulty + 1000 * (chapter % 10) + 10 * ((level - 1) % 10);
}

/** Returns a casual player's progress on a day, interpolated between the two known days. */
function getCasualProgress(day: number) {
  const [from, to] = CASUAL_PROGRESS;
  const interpolate = (field: keyof typeof from) =>
    Math.floor(from[field] + ((to[field] - from[field]) * (day - from.day)) / (to.day - from.day));
  return {
    level: interpolate("level"),
    bossRush: interpolate("bossRush"),
    journey: interpolate("journey"),
    research: interpolate("research"),
  };
}

function getQuest({ record }: Player) {
  const found = mainQuests.filter(({ ID }) => record.GameSimpleTaskManager.get(ID));
  expect(found, "number of active main quests").toHaveLength(1);
  return found[0] as Quest;
}

/** Creates a player at a main quest and a stage. `state` is the quest's progress. */
function createPlayerAt(quest: number, stage: number, state = {}) {
  const player = createNewPlayer();
  const tasks = player.record.GameSimpleTaskManager;
  tasks.remove(getQuest(player).ID);
  tasks.add(quest, Object.assign(new GameEntity.GameSimpleTask(), { ID: quest }, state));
  Object.assign(player.record, { CurProgress: stage, MaxProgress: stage });
  return player;
}

/**
 * Returns functions that play as a player who visits every half day, and uses everything that is available.
 */
function createVisitor(player: Player) {
  const { record } = player;
  const keen = new KeenPlayer(player, time.advance, () => getLevel(record.MaxProgress));
  for (const prop of [record.AttackProp, record.HpProp]) prop.Level = 1e40;
  let visitsWithoutQuest = 0;

  /** Summons only as often as the quest requires. */
  function summon({ ID, count }: Quest) {
    const isMissing = () => (record.GameSimpleTaskManager.get(ID)?.count ?? 0) < count;
    for (const drawType of SUMMON_POOLS)
      repeatWhile(
        () => isMissing() && sendRequest(player, "Draw_Card", { drawType, drawMode: "min_draw" }).Code === 0,
      );
  }

  function workOnQuests(skippedTypes: readonly string[]) {
    for (let count = 0; ; count++) {
      const quest = getQuest(player);
      if (quest.typeId === "all_summon") summon(quest);
      else if (!skippedTypes.includes(quest.typeId)) keen.workOnQuest(quest);
      if (sendRequest(player, "TaskGetReward", { TaskId: quest.ID }).Code) return count;
    }
  }

  return {
    /** Advances on the main line without its fights, which other tests cover. */
    advanceLevels(levels: number) {
      const stage = getFirstStage(getLevel(record.MaxProgress) + levels);
      Object.assign(record, { CurProgress: stage, MaxProgress: stage });
      advanceQuests(record, "challenge_any_chapter_count", levels);
      advanceQuests(record, "kill_enemy_count", KILL_COUNT);
      advanceQuests(record, "strengthen_base_attr_level", 20, "AttackProp");
    },

    /** Works on the quests, except for the types in `skippedTypes`, whose progress the test sets. */
    work(maxVisits: number, skippedTypes: readonly string[] = []) {
      keen.claimRewards();
      visitsWithoutQuest = workOnQuests(skippedTypes) > 0 ? 0 : visitsWithoutQuest + 1;
      const { ID, typeId } = getQuest(player);
      expect(visitsWithoutQuest, `${ID} ${typeId} takes too long`).toBeLessThanOrEqual(maxVisits);
      time.advance(HALF_DAY_MS);
    },
  };
}

it("has goals for weeks, and one that can be reached on nearly every visit", { timeout: 300_000 }, () => {
  seedRandom(7);
  const player = createPlayerAt(SECOND_DAY_QUEST_ID, SECOND_DAY_STAGE_ID);
  const { advanceLevels, work } = createVisitor(player);
  let visits = 0;
  for (; getQuest(player).ID < LATE_QUEST_ID; visits++) {
    advanceLevels(LEVELS_PER_VISIT);
    work(MAX_VISITS_WITHOUT_QUEST);
  }
  expect(visits).toBeGreaterThan(MIN_VISITS);
});

it("leads a casual player to the last goal, and once through the quests for veterans", {
  timeout: 300_000,
}, () => {
  seedRandom(7);
  const [{ day: first, level }] = CASUAL_PROGRESS;
  const player = createPlayerAt(LATE_QUEST_ID, getFirstStage(level));
  const { advanceLevels, work } = createVisitor(player);
  const { DungeonMgr, GloopManager } = player.record;
  give(player.record, [CARROT_SEEDS]);
  for (const hero of GloopManager.values()) hero.Level = HERO_LEVEL;
  let reached = LATE_QUEST_ID;
  // After the last quest, the next ID is lower again.
  for (let day = first; getQuest(player).ID >= reached; day += 0.5) {
    reached = getQuest(player).ID;
    const [before, now] = [day, day + 0.5].map(getCasualProgress);
    advanceLevels(now.level - before.level);
    advanceQuests(player.record, "complete_research", now.research - before.research);
    DungeonMgr.Records.add(AppConst.DungeonTypeBossRushId, now.bossRush);
    DungeonMgr.Records.add(AppConst.WestJourneyId, now.journey);
    work(MAX_LATE_VISITS_WITHOUT_QUEST, ["complete_research", "dungeon_level"]);
  }
});

it("repeats the last series of quests after its end", () => {
  const player = createPlayerAt(lastQuest, LATE_STAGE_ID, { count: 1000 });
  expect(sendRequest(player, "TaskGetReward", { TaskId: lastQuest }).Code).toBe(Code.Ok);
  expect(getQuest(player).ID).toBe(FIRST_VETERAN_QUEST);
});

it("gives a ticket with a quest for the guild boss if the player has none left", () => {
  const fights = mainQuests.filter(({ typeId }) => typeId === "guild_boss_battle");
  expect(fights.length).toBeGreaterThan(0);
  for (const { ID } of fights) {
    const before = mainQuests[mainQuests.findIndex((quest) => quest.ID === ID) - 1];
    const player = createPlayerAt(before.ID, LATE_STAGE_ID, { count: before.count });
    player.record.MineManager.Deep = GUILD_DEPTH;
    give(player.record, [GUILD_PRICE]);
    sendRequest(player, "GuildCreate", { Name: "", IconId: 3, JoinType: 1, JoinCondition: 1 });
    getOrCreateStack(player.record, BOSS_TICKET_ID).Count = 0;
    sendRequest(player, "TaskGetReward", { TaskId: before.ID });
    expect(getQuest(player).ID).toEqual(ID);
    expect(countItem(player.record, BOSS_TICKET_ID)).toBe(1);
  }
});

it("skips quests for features that are still locked", () => {
  const locked = mainQuests.findIndex(({ unlockSystemType }) => unlockSystemType === "Guild");
  const before = mainQuests[locked - 1].ID;
  const player = createPlayerAt(before, FIRST_STAGE_ID, { count: 1 });
  expect(sendRequest(player, "TaskGetReward", { TaskId: before }).Code).toBe(Code.Ok);
  expect(getQuest(player).unlockSystemType).toBe("");
});

it("continues on the next day for players who had completed all quests", () => {
  const player = createPlayerAt(SECOND_DAY_QUEST_ID, SECOND_DAY_STAGE_ID, { count: 1, getReward: 1 });
  time.advance(2 * HALF_DAY_MS);
  sendRequest(player, "Get_Hook_Reward");
  expect(getQuest(player).ID).toBeGreaterThan(SECOND_DAY_QUEST_ID);
});

it("promises no more gems above the quest than a casual player earns in 60 days", () => {
  const [, gemsPerDay] = readFileSync("docs/growth.md", "utf8").match(/\| casual +\| (\d+) +\| \d+ of/) ?? [];
  expect(60 * Number(gemsPerDay)).toBeGreaterThan(tables.GlobalConfigData.getInt(90001));
});
