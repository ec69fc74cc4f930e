import { beforeEach, expect, it } from "vitest";
import { clock } from "#engine/clock";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/definitions/game_event";
import research, { TechCircleState } from "#scripts/research/gamedata_research";
import { createResearchTree } from "#scripts/research/research_tree";
import { type GameWithResearch, openGameWithResearch } from "./game_with_research";

const { Locked, Unlocked, Researching, Complete } = TechCircleState;
let game: GameWithResearch;
let opened: unknown[];
beforeEach(async () => {
  game = await openGameWithResearch();
  const shown: unknown[] = [];
  opened = shown;
  Notifier.listen(
    FrameEvent.VIEW_EVENT,
    ({ name, param }: { name?: unknown; param?: unknown }) => void shown.push([name, param]),
    shown,
  );
});

it("sorts the tree into layers, and doesn't loop on circular parents", () => {
  expect(research.getTechTree().map((layer) => layer.length)).toEqual([1, 2, 3, 1, 3, 2, 2, 3, 1, 2, 2, 2]);
  expect(research.getTechTree().slice(0, 3)).toEqual([[11], [21, 22], [31, 32, 33]]);
  expect(research.getFirstTechCircleId()).toBe(11);
  expect(research.getChildrenMap().get(22)).toEqual([32, 33]);
  const rows = [
    { ID: 1, ParentIds: [0, 2] },
    { ID: 2, ParentIds: [1] },
  ];
  expect(createResearchTree(rows).layers).toEqual([[1], [2], [1]]);
});

it("unlocks a node when all its parents are complete", async () => {
  await game.logIn(game.player);
  const getStates = (...ids: number[]) => ids.map(research.getTechCircleState);
  expect(getStates(11, 21, 41)).toEqual([Unlocked, Locked, Locked]);
  expect(research.hasResearched()).toBe(false);
  game.setStages({ 11: 1, 21: 1, 22: 0, 31: 2, 32: 5, 33: 4 });
  await game.sync();
  expect(getStates(11, 21, 22, 33, 41)).toEqual([Complete, Researching, Unlocked, Researching, Locked]);
  game.setStages({ 33: 5, 72: 1 });
  await game.sync();
  expect(getStates(41)).toEqual([Unlocked]);
  expect(research.hasResearched()).toBe(true);
  expect(research.getLingshiAddition()).toBe(1.3);
});

it("shows the effect and the price of a stage", () => {
  expect(research.getTechCircleDesc(21, 1)).toBe("i18n_4258 10%");
  expect(research.getTechCircleDesc(31, 2)).toBe("i18n_4259 4");
  expect(research.getTechCircleDesc(9, 1)).toBe("");
  expect(research.getTechCircleDescWithColor(21, 2, true)).toContain("<color=#39e005>20%</color>");
  expect([1, 2, 3, 0].map((stage) => research.getTechCircleCost(21, stage))).toEqual([400, 480, 0, ""]);
});

it("shows a badge when research can start, and when it has ended", async () => {
  game.setOreCount(199);
  await game.logIn(game.player);
  const getBadges = () => [research.isRed(), research.isTechCircleRed(11)];
  expect(getBadges()).toEqual([false, false]);
  game.setOreCount(200);
  await game.sync();
  expect(getBadges()).toEqual([true, true]);

  game.startResearch(11, clock.now() + 5000);
  await game.sync();
  expect(getBadges()).toEqual([false, false]);
  let eventCount = 0;
  Notifier.listen(GameEventType.RESEARCH_REDPOINT, () => void eventCount++, game);
  await game.play(11);
  expect([eventCount, ...getBadges()]).toEqual([1, true, false]);

  game.startResearch(0, 0);
  game.setStages({ 11: 1 });
  await game.sync();
  expect(opened).toEqual([["research_complete_window", { techCircleId: 11 }]]);
  // Only one of the next stages is affordable.
  expect(research.isRed()).toBe(true);
  expect(research.isTechCircleRed(21)).toBe(false);
  expect(research.isTechCircleRed(22)).toBe(true);
});
