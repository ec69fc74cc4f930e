import { beforeEach, expect, it } from "vitest";
import type { ComponentName } from "#engine/component";
import type { Node } from "#engine/node";
import { Label } from "#engine/widgets/label";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import { ActivityTimeState } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import {
  DiamondDrawWeekData,
  DrawHeroWeekData,
  NewHandDiamondDrawWeekData,
} from "#scripts/weekly_draws/draw_week_data";
import type { DrawWeekStorePage, DrawWeekTaskPage } from "#scripts/weekly_draws/draw_week_pages";
import { getNowInSeconds } from "#server/game/days";
import { advanceQuests } from "#server/game/quest_progress";
import { recordEvents } from "../hall/open_hall";
import { type OpenGame, openGame } from "../support/open_game";
import { type Play, playUnlockedGame, resetGame } from "../support/real_services";

let game: OpenGame;
let play: Play;

// Each test has a new player, because the event changes a week after the registration.
beforeEach(async () => {
  game = await openGame();
  play = await playUnlockedGame(game);
  await resetGame(game);
}, 60_000);

const summon = (count: number) => play.change(() => advanceQuests(play.player.record, "all_summon", count));
const getPoolIds = (data: typeof DiamondDrawWeekData) => [
  ...new Set(data.getTasks().map(({ poolId }) => poolId)),
];

async function open<Page>(page: ComponentName) {
  const window = await game.openWindow<BaseWindow & { node: Node }>("diamond_draw_week_main_window" as never);
  const found = await game.waitUntil(
    () => window.node.getComponentInChildren(page) as (Page & DrawWeekTaskPage) | undefined,
  );
  await game.waitUntil(() => found.list.itemInitCompleted && found.list.getVisibleCellList().length > 0);
  return { window, page: found };
}

it("has a variant for new players", async () => {
  expect(DiamondDrawWeekData.isOpen()).toBe(false);
  expect(NewHandDiamondDrawWeekData.isOpen()).toBe(true);
  expect(getPoolIds(DiamondDrawWeekData)).toEqual([78]);
  expect(DiamondDrawWeekData.getStoreFreeItem()?.ID).toBe(22);
  expect(DiamondDrawWeekData.isStoreRed()).toBe(true);
  expect(DiamondDrawWeekData.isTaskRed()).toBe(false);

  const pops = recordEvents(GameEventType.FLY_TASK_POP);
  await summon(100);
  expect(pops).toMatchObject([[{ task: { ID: 51078001 }, comName: "diamond_draw_week_task_popup_cell" }]]);
  expect(DiamondDrawWeekData.isTaskRed()).toBe(true);

  const { window, page } = await open<DrawWeekTaskPage>("diamond_draw_week_task_view");
  expect(page.round.active).toBe(false);
  expect(page.testButton.active).toEqual(DEBUG_MODEL);
  const first = page.list.getVisibleCellList()[0].node;
  expect(first.find("progress:lab")?.getComponent(Label)?.text).toBe("35/35");
  game.tap(first.find("get_reward:but") as Node);
  (await game.findWindow<BaseWindow>("reward_show_window" as never)).close();
  await game.play(0.5);
  expect(
    DiamondDrawWeekData.getTasks()
      .map(({ ID }) => ID)
      .at(-1),
  ).toBe(51078001);

  game.tap(window.node.find("tabs.tab2") as Node);
  const store = await game.waitUntil(() =>
    window.node.getComponentInChildren<DrawWeekStorePage>("diamond_draw_week_store_view"),
  );
  await game.waitUntil(() => store.list.itemInitCompleted && store.list.getVisibleCellList().length > 0);
  const findFreeIndex = () =>
    (store.list.cellDatalist as { free: boolean }[]).map((entry) => entry.free).indexOf(true);
  expect(findFreeIndex()).toBe(0);
  const claim = store.list.getVisibleCellList()[0].node.find("free:but") as Node;
  expect(claim.find("redpoint")?.activeInHierarchy).toBe(true);
  game.tap(claim);
  (await game.findWindow<BaseWindow>("reward_show_window" as never)).close();
  await game.play(0.5);
  expect(findFreeIndex()).toBe(5);
  expect(DiamondDrawWeekData.isStoreRed()).toBe(false);
});

it("announces progress in a quest, but nothing after a login", async () => {
  const pops = recordEvents(GameEventType.FLY_TASK_POP);
  for (const quest of play.player.record.GameSimpleTaskManager.values()) quest.count++;
  play.services.signIn();
  await game.play(1);
  expect(pops).toEqual([]);
  await summon(1);
  expect(pops).toHaveLength(1);
});

it("continues with the normal variant, round by round", async () => {
  await play.change(() => {
    play.player.record.timeManger.CreateTime -= 8 * TIME_ONE_DAY_SEC;
    for (const name of ["NewHandRoleDrawMgr", "NewHandSummonWeekMgr"] as const)
      play.player.record.ActivityManager[name].EndTime = getNowInSeconds() + 5;
  });
  // Determine the variant again, as at a login.
  DiamondDrawWeekData.initData();
  await open("diamond_draw_week_task_view");
  await game.play(6);
  expect(ViewFactory.findView("diamond_draw_week_main_window")).toEqual([]);
  Notifier.trigger(GameEventType.SYSTEM_UNLOCK);
  expect(DiamondDrawWeekData.isOpen()).toBe(true);
  expect(DrawHeroWeekData.isOpen()).toBe(true);
  expect(getPoolIds(DiamondDrawWeekData)).toEqual([20]);
  expect(DiamondDrawWeekData.getActTimeData()?.getTimeCmpInfo().state).toBe(ActivityTimeState.running);

  await summon(2000);
  await play.change(() => {
    for (const { ID } of DiamondDrawWeekData.getTasks()) {
      const task = play.player.record.GameSimpleTaskManager.get(ID);
      if (task) task.getReward = 1;
    }
  });
  expect(DiamondDrawWeekData.getShowCount()).toBe(1);
  expect(getPoolIds(DiamondDrawWeekData)).toEqual([21]);
  const hasTask = ({ ID }: { ID: number }) => play.player.record.GameSimpleTaskManager.get(ID) !== undefined;
  expect(DiamondDrawWeekData.getTasks().every(hasTask)).toBe(true);
  const { page } = await open<DrawWeekTaskPage>("diamond_draw_week_task_view");
  expect(page.roundCountLabel.text).toBe("2/4");
});
