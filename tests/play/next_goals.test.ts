import { afterAll, expect, it } from "vitest";
import { fakeClock } from "#engine/clock";
import { GameEntity } from "#scripts/entity/game_entity";
import { seedChance } from "#server/game/chance";
import type { Player } from "#server/game/player";
import { happened, type Quest } from "#server/game/quest_book";
import { tables } from "#server/game/tables";
import { ask, newcomer } from "../server/game/newcomer";
import { KeenPlayer } from "./keen_player";

/** Where the second day begins: the road up to here is played through elsewhere. */
const [QUEST, STAGE] = [51010045, 220103095];
const VISITS = 56;
const HALF_A_DAY = 12 * 3_600_000;
/** Levels of the main line that he beats on each visit. */
const PACE = 15;
const KILLS = 300;
const LEVELS = 610;
/** Visits without a quest done. */
const PATIENCE = 3;
const SUMMONS = [1, 2, 3];
const [NEWCOMER, MASTER] = [220101011, 220701101];

const { TaskConfigData, TaskPoolConfigData } = tables;
const main = Object.values(TaskConfigData.getAll()).filter(({ ID }) => TaskConfigData.isMainTask(ID));
const last = main[main.length - 1].ID;

const time = fakeClock();
afterAll(time.restore);

/** Of a hundred in each difficulty. */
function levelOf(progress: number) {
  const [difficulty, chapter, level] = [100_000, 1000, 10].map((size) => Math.floor(progress / size) % 100);
  return 100 * (difficulty - 1) + 10 * (chapter - 1) + level;
}

/** The first stage of that level. */
function stageAt(level: number) {
  const [difficulty, chapter] = [100, 10].map((size) => Math.floor((level - 1) / size));
  return 220101011 + 100_000 * difficulty + 1000 * (chapter % 10) + 10 * ((level - 1) % 10);
}

function questOf({ record }: Player) {
  const found = main.filter(({ ID }) => record.GameSimpleTaskManager.get(ID));
  expect(found, "one main quest at a time").toHaveLength(1);
  return found[0] as Quest;
}

/** Somebody at that main quest, and how far he has come. */
function playerAt(quest: number, stage: number, state = {}) {
  const player = newcomer();
  const tasks = player.record.GameSimpleTaskManager;
  tasks.remove(questOf(player).ID);
  tasks.add(quest, Object.assign(new GameEntity.GameSimpleTask(), { ID: quest }, state));
  Object.assign(player.record, { CurProgress: stage, MaxProgress: stage });
  return player;
}

it("has a next goal for weeks, and one that is reached on nearly every visit", { timeout: 300_000 }, () => {
  seedChance(7);
  const player = playerAt(QUEST, STAGE);
  const { record } = player;
  const keen = new KeenPlayer(player, time.advance, () => levelOf(record.MaxProgress));
  for (const prop of [record.AttackProp, record.HpProp]) prop.Level = 1e40;

  /** The fights on the road are others' business. */
  function walk() {
    const stage = stageAt(Math.min(levelOf(record.MaxProgress) + PACE, LEVELS));
    Object.assign(record, { CurProgress: stage, MaxProgress: stage });
    happened(record, "challenge_any_chapter_count", PACE);
    happened(record, "kill_enemy_count", KILLS);
    happened(record, "strengthen_base_attr_level", 20, "AttackProp");
  }

  /** Spends no more on summons than his quest asks for. */
  function summon({ ID, count }: Quest) {
    const isMissing = () => (record.GameSimpleTaskManager.get(ID)?.count ?? 0) < count;
    for (const drawType of SUMMONS)
      while (isMissing() && ask(player, "Draw_Card", { drawType, drawMode: "min_draw" }).Code === 0);
  }

  function workOff() {
    for (let done = 0; ; done++) {
      const quest = questOf(player);
      if (quest.typeId === "all_summon") summon(quest);
      else keen.workAt(quest);
      if (ask(player, "TaskGetReward", { TaskId: quest.ID }).Code) return done;
    }
  }

  let waiting = 0;
  for (let visit = 0; visit < VISITS; visit++) {
    walk();
    keen.collect();
    waiting = workOff() > 0 ? 0 : waiting + 1;
    const { ID, typeId } = questOf(player);
    expect(waiting, `${ID} ${typeId} takes too long`).toBeLessThanOrEqual(PATIENCE);
    time.advance(HALF_A_DAY);
  }
  expect(questOf(player).ID).toBeLessThan(TaskPoolConfigData.getField(3, "argument_1") as number);
});

it("begins the last stretch anew after its end", () => {
  const player = playerAt(last, MASTER, { count: 1000 });
  expect(ask(player, "TaskGetReward", { TaskId: last }).Code).toBe(0);
  expect(questOf(player).ID).toBe(TaskPoolConfigData.getField(3, "argument_1"));
});

it("passes over what is still closed to the player", () => {
  const locked = main.findIndex(({ unlockSystemType }) => unlockSystemType === "Guild");
  const before = main[locked - 1].ID;
  const player = playerAt(before, NEWCOMER, { count: 1 });
  expect(ask(player, "TaskGetReward", { TaskId: before }).Code).toBe(0);
  expect(questOf(player).unlockSystemType).toBe("");
});

it("goes on the next day for those who had done all that there was", () => {
  const player = playerAt(QUEST, STAGE, { count: 1, getReward: 1 });
  time.advance(2 * HALF_A_DAY);
  ask(player, "Get_Hook_Reward");
  expect(questOf(player).ID).toBeGreaterThan(QUEST);
});

it("promises on the card as many diamonds as the quests pay", () => {
  const DIAMOND = 11011001;
  const paid = main.flatMap(({ rewards }) =>
    rewards.filter((_, i) => rewards[i - 1] === DIAMOND && i % 2 === 1),
  );
  expect(tables.GlobalConfigData.getInt(90001)).toBe(paid.reduce((sum, count) => sum + Number(count), 0));
});
