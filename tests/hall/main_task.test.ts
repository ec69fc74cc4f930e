import { beforeEach, expect, it, vi } from "vitest";
import type { Label } from "#engine/widgets/label";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { GameDataPopWinds } from "#scripts/commons/hall/gamedata_pop_winds";
import { GameEntity } from "#scripts/entity/game_entity";
import { FightEventType } from "#scripts/fight/fight_events";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GuideManager } from "#scripts/guide/guide_manager";
import type { GuideView } from "#scripts/guide/guide_view";
import { GEM_ID } from "#server/game/items";
import { sockets } from "../client_core/scripted_connections";
import { type OpenHall, openHall, recordEvents } from "./open_hall";

const BAR_PATH = "main.hall_main_view.main_task.task";
const KILL_QUEST_ID = 51010001;
const SUMMON_QUEST_ID = 51010012;
const CARROT_QUEST_ID = 51010081;
const STAGE_QUEST_ID = 51010004;
/** Quest whose reward is a box with a choice of items. */
const BOX_QUEST_ID = 51010056;
/** Step of the tutorial in which players claim the reward for their first quest. */
const CLAIM_LESSON_ID = 10020;
/** Width of the line that the tutorial draws around a target. */
const FRAME_LINE_WIDTH = 11;

let hall: OpenHall;
const getLabel = (path: string) => hall.find(`${BAR_PATH}.${path}`).getComponent<Label>("Label") as Label;
const getTexts = () => ["inner:but.name:lab", "inner:but.content:lab"].map((path) => getLabel(path).text);
const tap = () => hall.tapPath(`${BAR_PATH}.inner:but`);

async function kill(count: number) {
  for (let i = 0; i < count; i++) Notifier.trigger(FightEventType.ENEMY_DEAD);
  await hall.play(0.1);
}

/** Makes the server count the kills, as at the end of a stage. */
async function countKillsOnServer(count: number) {
  Object.assign(hall.record.GameSimpleTaskManager.get(KILL_QUEST_ID) as object, { count });
  await hall.sync();
}

beforeEach(async () => {
  // Later quests bring offers, which would cover the hall.
  vi.spyOn(GameDataPopWinds, "queueOffer").mockReturnValue();
  hall = await openHall({ task: KILL_QUEST_ID });
});

it("counts kills as they happen, and can be claimed once the server has counted them", async () => {
  await kill(2);
  expect(getTexts()).toEqual(["Monster Mop-Up", "Defeat monsters(2/5)"]);
  expect(getLabel("inner:but.name:lab").color).toBe("#e2e2e2");
  expect(hall.find(`${BAR_PATH}.inner:but.task_light`).active).toBe(false);
  await kill(4);
  expect(getTexts()).toEqual(["Monster Mop-Up", "Defeat monsters(5/5)"]);
  await countKillsOnServer(5);
  expect(getTexts()).toEqual(["Claim Reward", "Defeat monsters(5/5)"]);
  expect(getLabel("inner:but.name:lab").color).toBe("#ffea7e");
  expect(hall.find(`${BAR_PATH}.inner:but.task_light`).active).toBe(true);
});

it("is claimed once, however often it is tapped, and lets the diamonds fly", async () => {
  const claims = recordEvents(GameEventType.TASK_MAIN_FINISH);
  await countKillsOnServer(5);
  await tap();
  await tap();
  expect(hall.takeRequests("TaskGetReward")).toMatchObject([{ TaskId: KILL_QUEST_ID }]);
  await hall.server.respond("TaskGetReward", { Code: 0, Rewards: { [GEM_ID]: 100 } });
  expect(claims.length).toBe(1);
  expect(hall.find("fly_anim").children.length).toBe(8);
  // The record moves on to the next quest, which the bar then shows.
  hall.record.GameSimpleTaskManager.remove(KILL_QUEST_ID);
  hall.record.GameSimpleTaskManager.add(
    STAGE_QUEST_ID,
    Object.assign(new GameEntity.GameSimpleTask(), { ID: STAGE_QUEST_ID }),
  );
  await hall.sync();
  expect(getTexts()).toEqual(["Onward!", "Clear Normal 1-1"]);
});

it("shows the reward even if it is a box with a choice", async () => {
  hall = await openHall({ task: BOX_QUEST_ID });
  Object.assign(hall.record.GameSimpleTaskManager.get(BOX_QUEST_ID) as object, { count: 1 });
  await hall.sync();
  await tap();
  await hall.server.respond("TaskGetReward", { Code: 0, Rewards: { 12000113: 1 } });
  await hall.play(0.5);
  expect(ViewFactory.findView("reward_show_window")).toHaveLength(1);
});

it.each([
  ["a refusal", () => hall.server.respond("TaskGetReward", { Code: 5 })],
  ["a lost connection", async () => sockets.at(-1)?.end()],
])("can be claimed again after %s", async (_what, fail) => {
  const claims = recordEvents(GameEventType.TASK_MAIN_FINISH);
  await countKillsOnServer(5);
  await tap();
  await fail();
  await hall.play(0.1);
  expect(claims).toEqual([]);
  expect(getTexts()[0]).toBe("Claim Reward");
  expect(hall.find("fly_anim").children).toEqual([]);
});

it("is inside the frame of its lesson, with its title and its badge", async () => {
  await countKillsOnServer(5);
  GuideManager.forceStep(CLAIM_LESSON_ID);
  await hall.waitUntil(() => GuideManager.view?.maskStyle.lightNode.activeInHierarchy);
  await hall.play(0.5);
  const outer = (GuideManager.view as GuideView).maskStyle.lightNode.worldBox;
  for (const path of ["task_title", "inner:but.redpoint"]) {
    const inner = hall.find(`${BAR_PATH}.${path}`).worldBox;
    const right = outer.x + outer.width - inner.x - inner.width;
    const top = outer.y + outer.height - inner.y - inner.height;
    expect(Math.min(right, top), path).toBeGreaterThanOrEqual(FRAME_LINE_WIDTH);
  }
});

it("leads to where a task can be done", async () => {
  const jumps = recordEvents(GameEventType.HALL_SELECT_VIEW);
  await tap();
  expect(jumps).toEqual([]);
  hall = await openHall({ task: SUMMON_QUEST_ID });
  await tap();
  hall = await openHall({ task: CARROT_QUEST_ID });
  await tap();
  const { SHOP, TERRITORY_MINE } = Const.BOTTOM_TOGGLE;
  expect(jumps.map(([tab]) => tab)).toEqual([SHOP, TERRITORY_MINE]);
});

it("skips updates while it is hidden, and catches up later", async () => {
  Notifier.trigger(GameEventType.TASK_MAIN_ACTIVE, false);
  await kill(3);
  expect(getTexts()[1]).toBe("Defeat monsters(0/5)");
  Notifier.trigger(GameEventType.TASK_MAIN_ACTIVE, true);
  expect(getTexts()[1]).toBe("Defeat monsters(3/5)");
});

it("shows a number above the quest if the tables contain one", () => {
  const isTitleShown = () => hall.find(`${BAR_PATH}.task_title`).active;
  expect(isTitleShown()).toBe(true);
  expect(getLabel("task_title.layout.lbl2:lab").text).toBe("500000");
  vi.spyOn(ConfigLoad.GlobalConfigData, "getInt").mockReturnValue(0);
  Notifier.trigger(GameEventType.TASK_MAIN_UPDATE);
  expect(isTitleShown()).toBe(false);
});
