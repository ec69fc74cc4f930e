import { beforeEach, expect, it, vi } from "vitest";
import { game as engine } from "#engine/game";
import { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { RichText } from "#engine/widgets/rich_text";
import { core } from "#scripts/client_core/modules/core_module";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { GF } from "#scripts/global/definitions/global_functions";
import { Contract } from "#scripts/pacts/gamedata_contract";
import type { PersonalContractAutoSettingWindow } from "#scripts/pacts/personal_contract_auto_setting_window";
import type { PersonalContractCell } from "#scripts/pacts/personal_contract_cell";
import type { PersonalContractView } from "#scripts/pacts/personal_contract_view";
import { PACT_SCROLL_ID } from "../support/items";
import { type GameWithPacts, openGameWithPacts } from "./game_with_pacts";

let game: GameWithPacts;
let tips: unknown[];
beforeEach(async () => {
  game = await openGameWithPacts();
  tips = [];
  vi.spyOn(GF, "showTip").mockImplementation((text) => void tips.push(text));
  return () => vi.restoreAllMocks();
});

const getText = (node: Node, path: string) =>
  (node.find(path)?.getComponent<Label>("Label") ?? node.find(path)?.getComponent<RichText>("RichText"))
    ?.text;

async function press(node: Node | undefined) {
  if (!node) throw new Error("the node to press does not exist");
  game.tap(node);
  // Wait, because buttons are disabled for a moment after two quick taps.
  await game.play(0.4);
}

async function open() {
  await game.logIn(game.player);
  const container = new Node("pages");
  container.setSize(720, 936);
  // Add the page below the windows.
  engine.scene.addChild(container, 0);
  UIUtils.addView("personal_contract_view", container);
  const view = await game.waitUntil(() =>
    container.children[0]?.getComponent<PersonalContractView>("personal_contract_view"),
  );
  const getSlotCells = () =>
    container.getComponentsInChildren<PersonalContractCell>("personal_contract_cell");
  await game.waitUntil(() => view.list.isItemInitCompleted() && getSlotCells().length === 5);
  return { view, getSlotCells, tabs: view.tabs.node.children };
}

it("shows the slots, and can lock all of them except one", async () => {
  game.setItemCount(PACT_SCROLL_ID, 8);
  game.setPact(1, 6, { 101: ["AttackProp", 2.3], 102: ["HpProp", 0.2] });
  const { view, getSlotCells, tabs } = await open();
  expect(getText(getSlotCells()[0].node, "open.attr:ric")).toMatch(/\+230\.00%<.*（46%）/);
  expect(getText(getSlotCells()[2].node, "covered:lab")).toContain("5 times");
  const countMarks = (index: number) =>
    getSlotCells()[index].recommendMarks.children.filter(({ active }) => active).length;
  // A low grade gets no recommendation marks.
  expect(countMarks(0)).toBe(2);
  expect(countMarks(1)).toBe(0);
  expect(tabs.map(({ active }) => active)).toEqual([true, true, true, false, false, false]);
  expect(view.refineButton.width).toBe(200);
  expect(view.autoButton.active).toBe(false);

  await press(getSlotCells()[2].node);
  await press(getSlotCells()[0].node);
  // A second tap before the response would unlock the slot again.
  await press(getSlotCells()[0].node);
  expect(game.server.takeRequests()).toEqual([{ name: "Lock_Contract", ID: 1, PageIds: "101" }]);
  game.setPact(1, 6, { 101: ["AttackProp", 2.3, 1] });
  await game.sync();
  await game.server.respond("Lock_Contract", { Code: 0 });
  expect(getSlotCells()[0].lockedMark.active).toBe(true);
  expect(view.costs[1].count.text).toBe("8/5");
  // Taps are also ignored until the player has had time to notice the lock.
  await press(getSlotCells()[0].node);
  await press(getSlotCells()[1].node);
  expect(tips).toEqual(["i18n_937"]);
  expect(game.server.takeRequests()).toEqual([]);

  // Eight scrolls aren't enough for both costs, so the button is gray and shows where to get more.
  const showObtainWay = vi.spyOn(GF, "showObtainWay").mockImplementation(() => {});
  await press(view.refineButton);
  expect(showObtainWay).toHaveBeenCalledWith(PACT_SCROLL_ID);
});

it("shows long names in a smaller font", async () => {
  game.setPact(1, 20, { 101: ["HpProp", 1], 102: ["BossDmgProp", 1], 103: ["NormalDmgProp", 1] });
  const { getSlotCells } = await open();
  const sizes = getSlotCells().map(({ attr }) => attr.style.size);
  expect(sizes.slice(0, 3)).toEqual([22, 20, 18]);
});

it("signs automatically while its page is shown", async () => {
  game.setItemCount(PACT_SCROLL_ID, 100);
  game.player.OtherPropMgr.AutoSignProp.Value = 1;
  game.setPact(1, 6, { 101: ["AttackProp", 0.1], 102: ["HpProp", 0.2] });
  const { view, getSlotCells, tabs } = await open();
  // No page has this property any more, so signing for it would never end.
  const removedProperty = { idx: 0, check: true, attr: "RecoverProp" };
  Contract.saveAutoRefineCfg({ qualityId: 0, attrs: [removedProperty] }, 1);
  expect(view.refineButton.width).toBe(180);
  expect(view.autoButton.active).toBe(true);
  await press(view.autoButton);
  const window = await game.findWindow<PersonalContractAutoSettingWindow>(
    "personal_contract_auto_setting_window",
  );
  const find = (path: string) => window.node.find(`window.${path}`);
  await press(find("btn_ok"));
  expect(tips).toEqual(["i18n_935"]);
  expect(Contract.hasAutoTask()).toBe(false);

  await press(find("quality.btn_text"));
  await press(find("choices.list")?.children[2]);
  expect(getText(window.node, "window.quality.btn_text.text:lab")).toBe("[S] or above");
  await press(find("attr3.btn_text"));
  await press(find("choices.list")?.children[1]);
  await press(find("attr3.btn_check"));
  await press(find("btn_ok"));
  const settings = { qualityId: 3, attrs: [{ idx: 2, check: true, attr: "HpProp" }] };
  expect(Contract.getAutoRefineCfg(1)).toEqual(settings);
  await game.play(0.6);
  expect(game.server.takeRequests()).toEqual([{ name: "Quen_Ching", ID: 1, FromWindow: 0 }]);

  await press(getSlotCells()[0].node);
  await press(view.refineButton);
  expect(game.server.takeRequests()).toEqual([]);
  expect(view.isAutoSignRunning()).toBe(true);
  await press(tabs[1]);
  expect(Contract.hasAutoTask()).toBe(false);
  expect(view.isAutoSignRunning()).toBe(false);
  for (const [slot, times] of ["0 times", "5 times"].entries())
    expect(getText(getSlotCells()[slot].node, "covered:lab")).toContain(`after ${times}`);

  await press(tabs[0]);
  Contract.beginAutoTask(settings, 1);
  view.node.active = false;
  expect(Contract.hasAutoTask()).toBe(false);
  await game.server.respond("Quen_Ching", { Code: 0 });
});

it("asks once before it replaces a good property, even after quick taps", async () => {
  game.setItemCount(PACT_SCROLL_ID, 100);
  game.setPact(1, 6, { 101: ["AttackProp", 4] });
  const { view } = await open();
  for (let tap = 0; tap < 2; tap++) game.tap(view.refineButton);
  await game.findWindow("msg_box_window");
  await game.play(0.4);
  expect(ViewFactory.findWindow("msg_box_window")).toHaveLength(1);
});

it("ignores taps until the response to a signing arrives", async () => {
  game.setItemCount(PACT_SCROLL_ID, 100);
  game.player.OtherPropMgr.AutoSignProp.Value = 1;
  game.setPact(1, 6, { 101: ["AttackProp", 4], 102: ["HpProp", 0.2] });
  const { view, getSlotCells } = await open();
  const countQuestions = () => ViewFactory.findWindow("msg_box_window").length;
  void Contract.reqRefine(1, 1);
  for (const node of [view.refineButton, view.autoButton, getSlotCells()[0].node]) {
    await press(node);
    expect(countQuestions(), node.name).toBe(0);
  }
  expect(game.server.takeRequests()).toEqual([{ name: "Quen_Ching", ID: 1, FromWindow: 1 }]);
  await game.server.respond("Quen_Ching", { Code: 0 });
  await press(view.autoButton);
  expect(countQuestions()).toBe(1);
});

it("lists the chances and the possible properties", async () => {
  await game.logIn(game.player);
  const odds = await game.openWindow("personal_contract_info_view");
  const attrs = await game.openWindow("personal_contract_attr_window", { pIdx: 1 });
  const getCells = (node: Node) => node.find("window.common_table_view.view.content")?.children ?? [];
  await game.waitUntil(() => getCells(odds.node).length === 8 && getCells(attrs.node).length === 10);
  expect(getCells(odds.node).map((cell) => getText(cell, "chance:lab"))).toEqual(
    expect.arrayContaining(["49.8500%", "0.0300%"]),
  );
  expect(getText(odds.node.find("window.lines") as Node, "line1:ric")).toContain(
    core.I18N.getCfgString("i18n_46"),
  );
  expect(odds.node.find("window.lines")?.children).toHaveLength(6);
  expect(getText(getCells(attrs.node)[0], "name:lab")).toBe("ATK (0 ~ 500%)");
});
