import { beforeEach, expect, it, vi } from "vitest";
import type { Node } from "#engine/node";
import type { Graphics } from "#engine/widgets/graphics";
import type { Label } from "#engine/widgets/label";
import type { ScrollView } from "#engine/widgets/scroll_view";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import mastery from "#scripts/commons/talents/gamedata_mastery";
import { GF } from "#scripts/global/definitions/global_functions";
import { GEM_ID, TALENT_POINT_ID } from "#server/game/items";
import { type GameWithTalents, openGameWithTalents } from "./game_with_talents";

let game: GameWithTalents;
beforeEach(async () => {
  game = await openGameWithTalents();
  return () => vi.restoreAllMocks();
});

async function open() {
  const window = await game.openWindow("personal_mastery_window");
  const view = await game.waitUntil(() => window.node.find("window.holder.personal_mastery_view"));
  const find = (path: string) => view.find(path) as Node;
  const scroll = find("tree").getComponent<ScrollView>("ScrollView") as ScrollView;
  await game.play(2);
  return {
    window,
    find,
    scroll,
    getText: (path: string) => find(path).getComponent<Label>("Label")?.text,
    getNodes: () => find("tree.view.content.nodes").children,
    getIcons: () => find("tree.view.content.icons").children,
    async press(node: Node) {
      game.tap(node);
      await game.play(0.5);
    },
  };
}

const isAtRoot = ({ scroll }: { scroll: ScrollView }) =>
  Math.round(scroll.getScrollOffset().y) === Math.round(scroll.getMaxScrollOffset().y);

it("buys stages of the selected talent while there are points", async () => {
  game.setItemCount(TALENT_POINT_ID, 2);
  await game.logIn(game.player);
  const talents = await open();
  expect(mastery.selectMasteryPointId[1]).toBe(1011);
  expect(isAtRoot(talents)).toBe(true);
  await talents.press(talents.find("detail.btn_strengthen"));
  expect(game.server.takeRequests()).toEqual([{ name: "MasteryEnhance", NodeId: 1011, Stage: 1 }]);
  expect(talents.getText("detail.stages.next.row1.value:lab")).toBe("+4%");

  game.setStages({ 1011: 1 });
  game.setItemCount(TALENT_POINT_ID, 0);
  await game.sync();
  await game.play(0.2);
  expect(talents.getText("detail.point.label_layer.stage:lab")).toBe("1/5");
  expect(talents.find("tree.view.content.up_ani").active).toBe(true);
  await talents.press(talents.find("detail.btn_strengthen"));
  expect(game.server.takeRequests()).toEqual([]);
});

it("shows the requirements of a locked talent", async () => {
  game.setStages({ 1101: 7, 1102: 20 });
  await game.logIn(game.player);
  mastery.selectMasteryPointId[1] = 1211;
  const talents = await open();
  // The window opens at the root, even if another talent was selected before.
  expect(isAtRoot(talents)).toBe(true);
  const getRequirement = (index: number) =>
    ["stage:lab", "need:lab"].map((name) => {
      const label = talents.find(`detail.unlock.needs.need${index}.${name}`).getComponent<Label>("Label");
      return [label?.text, label?.color];
    });
  expect(getRequirement(1)).toEqual([
    ["7", "#f72025"],
    ["/20", "#ffffff"],
  ]);
  expect(getRequirement(2)).toEqual([
    ["20", "#39e005"],
    ["/20", "#39e005"],
  ]);
  expect(talents.find("detail.unlock.needs.need3").active).toBe(false);
  expect(talents.find("detail.btn_strengthen").active).toBe(false);
});

it("only has nodes near the visible area, and reuses them", async () => {
  await game.logIn(game.player);
  const talents = await open();
  const getHighestY = () => Math.max(...talents.getNodes().map(({ y }) => y));
  const nodeCount = talents.getNodes().length;
  expect(nodeCount).toBeLessThan(30);
  expect(talents.getIcons()).toHaveLength(nodeCount);
  const lowest = getHighestY();
  talents.scroll.scrollToTop();
  await game.play(0.5);
  expect(getHighestY()).toBe(-103);
  expect(getHighestY()).toBeGreaterThan(lowest);
  expect(talents.getNodes().length).toBeLessThan(30);
  // The icons have moved with the nodes.
  expect(
    talents
      .getIcons()
      .map(({ x, y }) => `${x},${y}`)
      .sort(),
  ).toEqual(
    talents
      .getNodes()
      .map(({ x, y }) => `${x},${y}`)
      .sort(),
  );

  // Each tree has its own scroll position.
  await talents.press(talents.find("tabs.toggle_break"));
  expect(mastery.selectMasteryPointId[2]).toBe(2011);
  expect(isAtRoot(talents)).toBe(true);
  expect(talents.find("break_bg").active).toBe(true);
  await talents.press(talents.find("tabs.toggle_common"));
  expect(talents.scroll.getScrollOffset().y).toBe(0);
  await talents.press(talents.window.node.find("window.close:but") as Node);
  expect(isAtRoot(await open())).toBe(true);
});

it("draws the lines of a tree once its talents are there", async () => {
  await game.logIn(game.player);
  const talents = await open();
  const lines = talents.find("tree.view.content.lines").getComponent<Graphics>("Graphics") as Graphics;
  game.tap(talents.find("tabs.toggle_break"));
  await game.play(0.05);
  const nodeCount = talents.getNodes().length;
  expect(lines.shapes).toEqual([]);
  await game.play(1);
  expect(talents.getNodes().length).toBeGreaterThan(nodeCount);
  expect(lines.shapes.length).toBeGreaterThan(0);
});

it("asks before it resets a tree", async () => {
  SystemInfo.masteryOptimize = 0;
  await game.logIn(game.player);
  const tips = vi.spyOn(GF, "showTip").mockImplementation(() => undefined as never);
  const talents = await open();
  expect(talents.getIcons()).toEqual([]);
  const reset = talents.find("detail.btn_reset");
  await talents.press(reset);
  game.setStages({ 1011: 2 });
  await game.sync();
  await talents.press(reset);
  expect(tips.mock.calls).toEqual([["i18n_918"], ["i18n_729"]]);
  game.setItemCount(GEM_ID, 10);
  await game.sync();
  await talents.press(reset);
  const box = await game.findWindow("msg_box_window");
  await talents.press(box.node.find("window.right:but") as Node);
  expect(game.server.takeRequests()).toEqual([{ name: "MasteryReset", MasteryType: 1 }]);
  game.clearStages();
  await game.sync();
  await game.play(0.5);
  expect(talents.getText("detail.point.label_layer.stage:lab")).toBe("0/5");
  expect(mastery.needReset(1)).toBe(false);
});
