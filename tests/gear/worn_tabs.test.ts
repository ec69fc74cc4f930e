import { beforeEach, expect, it, vi } from "vitest";
import type { ComponentName } from "#engine/component";
import { game as engine } from "#engine/game";
import { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import type { PartnerTypeCell } from "#scripts/gear/partner_type_cell";
import type { WornItem } from "#scripts/gear/worn_item";
import type { WornTab } from "#scripts/gear/worn_tab";
import { GF } from "#scripts/global/definitions/global_functions";
import { Jump } from "#scripts/global/definitions/jump";
import { GuideTargetHandler } from "#scripts/guide/guide_target_handler";
import { addGoods, type GameWithGear, openGameWithGear } from "./game_with_gear";

const PEBBLE_ID = 11051001;
const SPARK_ID = 11051002;
const BUBBLE_ID = 11051003;
/** A stage where the second book slot is unlocked, but not the third. */
const SECOND_BOOK_STAGE_ID = 220102026;

let game: GameWithGear;
beforeEach(async () => {
  game = await openGameWithGear();
});

/** Opens a tab as the personal screen does. */
async function openTab(name: ComponentName) {
  await game.logIn(game.player);
  const container = new Node("pages");
  container.setSize(720, 880);
  engine.scene.addChild(container);
  UIUtils.addView(name, container);
  const tab = await game.waitUntil(() => container.children[0]?.getComponent<WornTab>(name));
  const getItems = () =>
    tab.node.getComponentsInChildren<WornItem>(
      name === "partner_view" ? "partner_item" : "personal_skill_item",
    );
  await game.waitUntil(() => getItems().length === 20);
  const shownWindows: unknown[][] = [];
  Notifier.listen(
    FrameEvent.VIEW_EVENT,
    ({ name, param }: { name?: unknown; param?: unknown }) => void shownWindows.push([name, param]),
    shownWindows,
  );
  const find = (path: string) => tab.node.find(path) as Node;
  return {
    tab,
    find,
    shownWindows,
    findItem: (id: number) => getItems().find((item) => item.getItemID() === id) as WornItem,
    getText: (path: string) => find(path).getComponent<Label>("Label")?.text,
    async press(node: Node | string) {
      game.tap(typeof node === "string" ? find(node) : node);
      // Wait, because buttons are disabled for a moment after two quick taps.
      await game.play(0.4);
    },
    filterVisibleNodes: (...names: string[]) => names.filter((name) => find(name).activeInHierarchy),
  };
}

const BUTTON_NAMES = [
  "btn_enhance_all",
  "btn_onekey",
  "btn_pub",
  "cancel_btn",
  "common_table_view",
  "select_item",
];

it("leads players who wear their best books to the page where books are drawn", async () => {
  const { Skills, WearSkillRecord } = game.player.SkillManager;
  addGoods(Skills, [PEBBLE_ID], [SPARK_ID]);
  WearSkillRecord.add(1, PEBBLE_ID);
  WearSkillRecord.add(2, SPARK_ID);
  game.setProgress(SECOND_BOOK_STAGE_ID);
  const { press } = await openTab("personal_skill_view");
  vi.spyOn(Jump, "to").mockReturnValue();
  await press("btn_pub");
  expect(getFeature("Zhtw_Draw").jumpIndex).toBe(1);
});

it("equips a book, or lets the player choose which one it replaces", async () => {
  const { Skills, WearSkillRecord } = game.player.SkillManager;
  addGoods(Skills, [PEBBLE_ID, 5], [SPARK_ID], [BUBBLE_ID]);
  WearSkillRecord.add(1, PEBBLE_ID);
  game.setProgress(SECOND_BOOK_STAGE_ID);
  const { tab, findItem, press, filterVisibleNodes, find, getText } = await openTab("personal_skill_view");
  expect(filterVisibleNodes(...BUTTON_NAMES)).toEqual(["btn_enhance_all", "btn_onekey", "common_table_view"]);
  expect(getText("layout.prop:lab")).toBe("ATK +43.35%");
  expect(findItem(PEBBLE_ID).worn.active).toBe(true);
  expect(findItem(SPARK_ID).worn.active).toBe(false);

  await press(findItem(SPARK_ID).wearButton);
  expect(game.server.takeRequests()).toEqual([{ name: "SkillWear", ItemId: SPARK_ID, Position: 2 }]);
  WearSkillRecord.add(2, SPARK_ID);
  await game.sync();
  await game.server.respond("SkillWear", { Code: 0 });
  expect(filterVisibleNodes(...BUTTON_NAMES)).toEqual(["btn_enhance_all", "btn_pub", "common_table_view"]);
  await press(findItem(SPARK_ID).wearButton);
  expect(game.server.takeRequests(), "a second tap sends nothing").toEqual([]);

  await press(findItem(BUBBLE_ID).wearButton);
  expect(filterVisibleNodes(...BUTTON_NAMES)).toEqual(["cancel_btn", "select_item"]);
  expect(tab.slots.map(({ highlight }) => highlight.active)).toEqual([
    true,
    true,
    false,
    false,
    false,
    false,
  ]);
  await press("cancel_btn");
  expect(filterVisibleNodes("select_item", "common_table_view")).toEqual(["common_table_view"]);
  expect(game.server.takeRequests()).toEqual([]);

  await press(findItem(BUBBLE_ID).wearButton);
  await press(find("content_bg1.layout.skill_item1.btn_select"));
  expect(game.server.takeRequests()).toEqual([{ name: "SkillWear", ItemId: BUBBLE_ID, Position: 1 }]);
  expect(filterVisibleNodes("select_item", "common_table_view")).toEqual(["common_table_view"]);
  await game.server.respond("SkillWear", { Code: 0 });
  await press(findItem(SPARK_ID).wearButton);
  expect(game.server.takeRequests()).toEqual([{ name: "SkillWear", ItemId: 0, Position: 2 }]);
  await game.server.respond("SkillWear", { Code: 0 });
});

it("a tapped slot shows its book, equips a spare one, or explains why it stays empty", async () => {
  const tips = vi.spyOn(GF, "showTip").mockReturnValue();
  const { Skills, WearSkillRecord } = game.player.SkillManager;
  addGoods(Skills, [PEBBLE_ID], [SPARK_ID]);
  WearSkillRecord.add(1, PEBBLE_ID);
  game.setProgress(SECOND_BOOK_STAGE_ID);
  const { press, find, shownWindows } = await openTab("personal_skill_view");
  const findSlot = (number: number) => find(`content_bg1.layout.skill_item${number}.btn_select`);
  await press(findSlot(1));
  expect(shownWindows).toEqual([["items_detail_window", { item: PEBBLE_ID, showBtn: true }]]);
  await press(findSlot(2));
  expect(game.server.takeRequests()).toEqual([{ name: "SkillWear", ItemId: SPARK_ID, Position: 2 }]);
  await game.server.respond("SkillWear", { Code: 0 });
  Skills.remove(SPARK_ID);
  await game.sync();
  await press(findSlot(2));
  await press(findSlot(3));
  expect(tips.mock.calls).toEqual([["i18n_31090001"], ["i18n_29000104"]]);
  tips.mockRestore();
});

it("announces new levels, or only those of bulk upgrades if configured", async () => {
  addGoods(game.player.SkillManager.Skills, [PEBBLE_ID, 1, 5]);
  const { press, shownWindows, find } = await openTab("personal_skill_view");
  const response = { Code: 0, Update: [[PEBBLE_ID, 1, 3]], Convert: [] } as const;
  const takeReports = async () => {
    await game.server.respond("SkillUpgrade", response);
    return shownWindows.splice(0).map(([name]) => name);
  };
  expect(await takeReports()).toEqual(["items_upgrade_window"]);
  SystemInfo.checkEnhanceAll = 1;
  expect(await takeReports()).toEqual([]);
  await press("btn_enhance_all");
  expect(game.server.takeRequests()).toEqual([{ name: "SkillUpgrade", ItemId: 0 }]);
  expect(await takeReports()).toEqual(["items_upgrade_window"]);
  expect(await takeReports()).toEqual([]);
  expect(find("btn_enhance_all").getComponent<Button>("Button")?.interactable).toBe(true);
});

it("provides the owned book with the highest ID as a target of the tutorial", async () => {
  addGoods(game.player.SkillManager.Skills, [PEBBLE_ID], [BUBBLE_ID]);
  const { findItem, tab } = await openTab("personal_skill_view");
  const getTarget = (type: string) => GuideTargetHandler.getTarget({ type });
  expect(getTarget("max_skill")).toEqual(findItem(BUBBLE_ID).node);
  expect(getTarget("skill_pos_2")).toEqual(tab.slots[1].node);
  game.player.SkillManager.Skills.remove(PEBBLE_ID);
  game.player.SkillManager.Skills.remove(BUBBLE_ID);
  await game.sync();
  expect(getTarget("max_skill")).toBeUndefined();
});

it("equips pets, and counts them by type", async () => {
  const FLAPKIN_ID = 11041001;
  const CLUCKLES_ID = 11041002;
  const SUNSCALE_ID = 11041020;
  const { Partners, BattleRecord } = game.player.PartnerManager;
  game.player.AttackProp.Value = 10;
  addGoods(Partners, [FLAPKIN_ID, 1, 2], [CLUCKLES_ID]);
  BattleRecord.add(1, FLAPKIN_ID);
  const { findItem, press, filterVisibleNodes, find, shownWindows, tab } = await openTab("partner_view");
  const names = ["btn_enhance", "btn_onekey", "cancel_btn"].map((name) => `bg_node.${name}`);
  const getInteractable = () => [tab.enhanceButton.interactable, tab.wearBestButton.interactable];
  expect(filterVisibleNodes(...names)).toEqual(names.slice(0, 2));
  expect(getInteractable()).toEqual([true, true]);
  expect([FLAPKIN_ID, SUNSCALE_ID].map((id) => findItem(id).wearButton.active)).toEqual([true, false]);
  expect(GuideTargetHandler.getTarget({ type: "max_partner" })).toBe(findItem(CLUCKLES_ID).node);

  await press(names[1]);
  expect(game.server.takeRequests()).toEqual([
    { name: "PartnerWearMulti", ItemIds: [CLUCKLES_ID, FLAPKIN_ID] },
  ]);
  await game.server.respond("PartnerWearMulti", { Code: 0 });
  await press(find("bg_node.bonds.inner:but"));
  expect(shownWindows).toEqual([["partner_type_window", undefined]]);
  const bonds = await game.openWindow("partner_type_window");
  const getCounts = () =>
    bonds.node
      .getComponentsInChildren<PartnerTypeCell>("partner_type_cell")
      .map(({ countLabel }) => countLabel.text);
  await game.waitUntil(() => getCounts().length > 2);
  expect(getCounts().slice(0, 2)).toEqual(["1/3", "0/2"]);

  game.setProgress(0, 51010031);
  await game.sync();
  expect(getInteractable()).toEqual([false, false]);
  expect(find(names[1]).active).toBe(true);
});

it("shows all results of an upgrade, page by page", async () => {
  const createLevelUp = (id: number) => [id, 1, 4];
  const weapons = Array.from({ length: 11 }, (_, index) => createLevelUp(11031001 + index));
  const { node } = await game.openWindow("items_upgrade_window", {
    Update: weapons,
    Convert: [[PEBBLE_ID, SPARK_ID, 3]],
  });
  const find = (path: string) => node.find(`window.${path}`) as Node;
  const getPageContents = () => [
    ...["levels", "mergers"].map((name) => find(name).children.length),
    ...["btn_next", "btn_ok"].filter((name) => find(name).active),
  ];
  const pages = [getPageContents()];
  for (let i = 0; i < 2; i++) {
    game.tap(find("btn_next"));
    await game.play(0.6);
    pages.push(getPageContents());
  }
  expect(pages).toEqual([
    [9, 0, "btn_next"],
    [2, 0, "btn_next"],
    [0, 1, "btn_ok"],
  ]);
});
