import { expect, it } from "vitest";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { type ItemStack, parseItemStacks } from "#scripts/game_data/item_stacks";
import { TaskConst } from "#scripts/game_data/task_const";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GuideManager } from "#scripts/guide/guide_manager";
import { GuideTargetHandler } from "#scripts/guide/guide_target_handler";
import type { HallBottomView } from "#scripts/hall/hall_bottom_view";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import { give } from "#server/game/bag";
import { COIN_ID, parseItemPairs } from "#server/game/items";
import type { Player } from "#server/game/player";
import { openGame } from "../support/open_game";
import { enterHall, startServices } from "../support/real_services";
import { closeWindow, PlayerTouches } from "./player_touches";
import { getCoveringWindows, questTargets } from "./quest_targets";

const { Completed } = TaskConst.TaskState;

/** The test ends with this quest. After it, progress only depends on the strength of the player. */
const LAST_TESTED_QUEST_ID = 51010044;
/** Maximum duration of one quest, in seconds of the game's clock. */
const TIMEOUT_SECONDS = 800;
const STEP_SECONDS = 0.5;
/** After this many steps without a hint from the guide, the player acts on their own. */
const MAX_STEPS_WITHOUT_HINT = 4;
/** Once this quest is reached, the player gets extra coins, which only shortens the fights. */
const FIRST_RICH_QUEST_ID = 51010014;
const EXTRA_COINS = 100_000_000_000;

/** Windows that close by themselves. */
const TRANSIENT_WINDOWS = ["msg_box_tip", "fp_change_window", "fp_big_change_window"];
const poolByItemKind: Record<string, number> = { equip: 0, skill: 1, partner: 2 };
const PROPERTIES = ["AttackProp", "HpProp"];
/** Number of steps that the player spends on upgrades before calling a boss again. */
const UPGRADE_STEPS = 25;

it("all main quests of the first day can be done, and are rewarded", { timeout: 300_000 }, async () => {
  const game = await openGame();
  const { service, signIn } = startServices();
  const { record } = signIn() as Player;
  const hall = await enterHall(game);
  const playerTouches = new PlayerTouches(game, hall);
  const find = (path: string) => hall.node.find(path) as Node;
  const tabs = hall.node.getComponentInChildren<HallBottomView>("hall_bottom_view") as HallBottomView;
  const questBar = find("main.hall_main_view.main_task.task.inner:but");
  const getQuestId = () => GameDataTask.mainTask?.ID ?? 0;
  const isDone = () => GameDataTask.getDailyTaskState(getQuestId()) === Completed;
  const getOpenScreens = () =>
    ViewFactory.getAllViewsInfo().filter(
      (info) => !TRANSIENT_WINDOWS.includes(info.split(".")[0]) && !/false$/.test(info),
    );
  let stepsWithoutHint = 0;
  let workCount = 0;

  /** Rewards of the quests. A swipe over the upgrades may hit the quest bar, so any touch can claim one. */
  const receivedRewards: ItemStack[] = [];
  messageManager.listen(ClientProtocols.TaskGetReward, ({ Rewards }) =>
    receivedRewards.push(...parseItemStacks(Rewards)),
  );

  async function claim(id: number) {
    // Try several times, because a tap right after another one may be ignored as a double tap.
    for (let i = 0; i < 10 && getQuestId() === id; i++) {
      for (const window of ViewFactory.getAllViews(true)) closeWindow(window);
      game.tap(questBar);
      await game.play(STEP_SECONDS);
    }
  }

  /** Works on the quest in its window. Returns false if the window can't be reached from here. */
  async function workInWindow() {
    const next = isDone()
      ? undefined
      : questTargets[ConfigLoad.TaskConfigData.getOne(getQuestId())?.typeId ?? ""]?.();
    if (!next) return false;
    for (const window of getCoveringWindows()) closeWindow(window);
    await playerTouches.press(next);
    return true;
  }

  /** Follows the instruction in the quest bar. */
  async function work() {
    const { todo, typeId, argument_1 } = ConfigLoad.TaskConfigData.getOne(getQuestId()) ?? {};
    if (todo && tabs.selectIdx === null) return game.tap(questBar);
    if (todo === "ShopDraw")
      return playerTouches.tapOrScroll(
        GuideTargetHandler.getTarget({ type: "draw", index: poolByItemKind[`${argument_1}`] ?? 0 }),
      );
    const call = find("main.hall_main_view.fighting.boss_view.call:but");
    if (++workCount % UPGRADE_STEPS === 0 && call.activeInHierarchy) game.tap(call);
    for (const prop of typeId === "strengthen_base_attr_level" ? [`${argument_1}`] : PROPERTIES)
      await playerTouches.upgrade(prop);
  }

  async function doNextStep() {
    const step = GuideManager.current;
    stepsWithoutHint = step?.isForced() ? 0 : stepsWithoutHint + 1;
    // Follow optional hints only while no window is open, because a window would cover the hint's target.
    const isHint = step && (step.isForced() || getOpenScreens().length === 0);
    if (isHint && step.target?.type !== "main_task") {
      const target = GuideTargetHandler.getTarget(step.target);
      if (target) await playerTouches.tapOrScroll(target);
      else game.tap(find("main.hall_main_view.fighting"));
      return;
    }
    if (await workInWindow()) return;
    if (getOpenScreens().length > 0) {
      if (stepsWithoutHint >= MAX_STEPS_WITHOUT_HINT)
        for (const window of ViewFactory.getAllViews(true)) closeWindow(window);
      Notifier.trigger(GameEventType.GUIDE_TRY_START);
      return;
    }
    const page = tabs.selectIdx;
    const isAtWork = !isDone() && ConfigLoad.TaskConfigData.getOne(getQuestId())?.todo;
    if (page !== null && !isAtWork)
      return void (stepsWithoutHint >= MAX_STEPS_WITHOUT_HINT && game.tap(tabs.toggles[page].node));
    if (!isDone()) return work();
  }

  const finishedQuests: number[] = [];
  while (getQuestId() && getQuestId() <= LAST_TESTED_QUEST_ID) {
    const id = getQuestId();
    finishedQuests.push(id);
    const text = questBar.find("content:lab")?.getComponent<Label>("Label")?.text ?? "";
    const name = `${id} "${text}"`;
    expect(text, name).toMatch(/^[A-Z][^_]+$/);
    if (id >= FIRST_RICH_QUEST_ID) {
      give(record, [{ itemId: COIN_ID, count: EXTRA_COINS }]);
      service.deliver();
    }
    const isFree = () => tabs.selectIdx === null && getOpenScreens().length === 0 && isDone();
    let seconds = 0;
    for (
      ;
      seconds < TIMEOUT_SECONDS &&
      getQuestId() === id &&
      !(isFree() && (!GuideManager.current || GuideManager.current.target?.type === "main_task"));
      seconds += STEP_SECONDS
    ) {
      await game.play(STEP_SECONDS);
      await doNextStep();
    }
    expect(isDone() || getQuestId() !== id, `${name} is not completed`).toBe(true);
    await claim(id);
    // The record changes a moment before the response is published.
    await game.play(STEP_SECONDS);
    const promised = parseItemPairs(ConfigLoad.TaskConfigData.getField(id, "rewards") ?? []);
    const expectedRewards = promised
      .map(({ itemId, count }) => ({ ItemId: itemId, Count: count }))
      .sort((a, b) => a.ItemId - b.ItemId);
    expect(receivedRewards.splice(0), `rewards of ${name}`).toEqual(expectedRewards);
  }
  const all = Object.keys(ConfigLoad.TaskConfigData.getAll()).map(Number);
  expect(finishedQuests).toEqual(
    all.filter((id) => id <= LAST_TESTED_QUEST_ID && ConfigLoad.TaskConfigData.isMainTask(id)).sort(),
  );
  service.close();
});
