import { expect, it } from "vitest";
import { type ComponentName, countUpdatedComponents } from "#engine/component";
import type { Node } from "#engine/node";
import { scheduler } from "#engine/scheduler";
import { tweens } from "#engine/tween";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { GEM_ID } from "#server/game/items";
import { CROWN_ID, HERO_TICKET_ID } from "../support/items";
import { openGame } from "../support/open_game";

const SWORD_ID = 11031001;
const WINGS_ID = 11150001;
const CHOICE_BOX_ID = 12000104;
const text = { title: "i18n_281", content: "i18n_27" };
const exchange = {
  costItemId: GEM_ID,
  costItemCount: 1,
  exchangeItemId: HERO_TICKET_ID,
  exchangeItemCount: 1,
};

/** Windows shared by all features, and those for testers, with their parameters. */
const getWindowParams = () => ({
  msg_box_window: { ...text, showCancel: true, isCheckNex: 1 },
  msg_box_tip: "i18n_27",
  msg_tip_window: text,
  loading_window: { text: "i18n_11188", delay: 0.2 },
  com_text_window: text,
  com_help_window: text,
  help_list_window: { title: "i18n_109", name: "mastery" },
  com_box_tip_window: { item: `${GEM_ID},5` },
  reward_show_window: { rewards: { [GEM_ID]: 5, [SWORD_ID]: 1 } },
  items_detail_window: { item: SWORD_ID, info: { count: 2, level: 4 } },
  common_skill_tip: { data: 910014001, pos: { x: 0, y: 0 } },
  gift_item_tips: { itemId: GEM_ID, pos: { x: 0, y: 0 } },
  wing_gift_item_tips: { itemId: WINGS_ID, pos: { x: 0, y: 0 } },
  obtain_window: {
    good_id: CROWN_ID,
    desc: "i18n_3",
    jump_fun: 2,
    icon: "daily",
    jump_desc: "i18n_189",
    productgroup: [""],
  },
  select_reward_window: { boxCfg: GameDataGoods.getItemOptionalBox(CHOICE_BOX_ID), showGet: true },
  common_shop_window: { storeId: 2, itemId: GEM_ID, taskTitle: "i18n_189", taskDes: "i18n_11943" },
  common_exchange_window: { ...exchange, exchangeMaxCount: 20 },
  debug_window: undefined,
  debug_error_window: undefined,
  debug_input_window: {},
  debug_time_window: undefined,
  debug_server_window: {},
});

const countNodes = (node: Node): number =>
  1 + node.children.reduce((sum, child) => sum + countNodes(child), 0);

it("opening and closing windows a hundred times leaves nothing behind", async () => {
  const game = await openGame();
  const windowEntries = Object.entries(getWindowParams()) as [ComponentName, unknown][];
  const isOpen = (name: string) =>
    ViewFactory.findView(name).some((proxy) => (proxy.getMainComp() as unknown as BaseWindow)?.isFinish);
  const countRemainingObjects = () => ({
    listeners: Notifier.count(),
    timers: scheduler.size,
    tweens: tweens.size,
    updating: countUpdatedComponents(),
    // The count includes the node that blocks touches.
    nodes: countNodes(game.roots.window.parent as Node),
  });
  const openedWindows = new Set<string>();
  const round = async (seconds: number) => {
    for (const [name, param] of windowEntries) ViewFactory.popWindow(name, param);
    await game.play(seconds);
    for (const [name] of windowEntries) {
      if (isOpen(name)) openedWindows.add(name);
      ViewFactory.closeWindow(name);
    }
    await game.play(0.1);
  };
  for (const [name, param] of windowEntries) {
    await game.openWindow(name, param);
    ViewFactory.closeWindow(name);
  }
  await game.play(3);
  const before = countRemainingObjects();
  // Some windows are closed while they are still loading or moving.
  for (let i = 0; i < 100; i++) await round((i % 10) / 10);
  await game.play(3);
  expect(countRemainingObjects()).toEqual(before);
  expect([...openedWindows].sort()).toEqual(windowEntries.map(([name]) => name).sort());
}, 120_000);
