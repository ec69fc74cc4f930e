import { beforeEach, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameDataSubscribe } from "#scripts/commons/events/gamedata_subscribe";
import { GameEntity } from "#scripts/entity/game_entity";
import { ButtonEventInterface } from "#scripts/game_data/button_event_behavior";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { getFinishPrice } from "#scripts/game_data/rules/research_prices";
import { FUNCID } from "#scripts/global/definitions/game_enums";
import research from "#scripts/research/gamedata_research";
import type { MineMainWindow } from "#scripts/research/research_main_window";
import { type GameWithResearch, openGameWithResearch } from "./game_with_research";

const ALL_RESEARCH = Object.fromEntries(
  [11, 21, 22, 31, 32, 33, 41, 51, 52, 53, 61, 62, 71, 72, 81, 82, 83, 91, 101, 102, 111, 112, 121, 122].map(
    (id) => [id, 20],
  ),
);

let game: GameWithResearch;
beforeEach(async () => {
  game = await openGameWithResearch();
  research.selectTechCircleId = undefined;
  return () => vi.restoreAllMocks();
});

async function open() {
  const window = await game.openWindow<MineMainWindow>("research_main_window");
  const find = (path: string) => window.node.find(`window.${path}`) as Node;
  return {
    window,
    find,
    getText: (path: string) => find(path).getComponent<Label>("Label")?.text,
    getNodes: () => find("tree.view.content.nodes").children,
    async press(node: Node) {
      game.tap(node);
      await game.play(0.4);
    },
  };
}

it("starts the selected research, and reuses its nodes when it opens again", async () => {
  game.setOreCount(100);
  await game.logIn(game.player);
  const subscribe = vi.spyOn(GameDataSubscribe, "subReserch").mockImplementation(() => {});
  const laboratory = await open();
  expect(laboratory.getNodes().length).toBe(24);
  expect(research.selectTechCircleId).toBe(11);
  // Only visible nodes are drawn.
  expect(laboratory.getNodes().filter(({ active }) => active).length).toBeLessThan(10);
  const strengthen = laboratory.find("detail.btn_strengthen");
  await laboratory.press(strengthen);
  expect(game.server.takeRequests()).toEqual([
    { name: "ResearchCenterOpen" },
    { name: "ResearchNodeEnhance", NodeId: 11, Stage: 1 },
  ]);
  expect(subscribe).not.toHaveBeenCalled();
  game.setOreCount(200);
  await game.sync();
  await laboratory.press(strengthen);
  expect(subscribe).toHaveBeenCalledOnce();
  // The first request has no response yet.
  expect(game.server.takeRequests()).toEqual([]);

  await laboratory.press(laboratory.getNodes()[1]);
  expect(research.selectTechCircleId).toBe(21);
  expect(laboratory.find("detail.btn_unlock").active).toBe(true);
  expect(strengthen.active).toBe(false);
  // The large copy of the node isn't a button.
  await laboratory.press(laboratory.find("detail.circle"));
  expect(research.selectTechCircleId).toBe(21);
  await laboratory.press(laboratory.find("close:but"));
  const reopenedLab = await open();
  expect(reopenedLab.getNodes().length).toBe(24);
  expect(research.selectTechCircleId).toBe(21);
  expect(reopenedLab.find("tree.view.content.icons").children).toHaveLength(24);
});

it("shows a stage's duration without the player's speed bonus", async () => {
  game.setStages({ ...ALL_RESEARCH, 72: 9 });
  research.selectTechCircleId = 72;
  await game.logIn(game.player);
  expect((await open()).getText("detail.circle.cd.time:lab")).toBe("15:54:00");
});

it("counts down the current research, and requests its end", async () => {
  game.setStages({ 11: 1 });
  const end = Math.floor(clock.now() / 1000) * 1000 + 3900;
  game.startResearch(21, end);
  const watched = Object.assign(new GameEntity.ADSInfo(), { DayTimes: 4, LastTime: clock.now() });
  game.player.ADSManager.ADSInfos.add(FUNCID.MINE_SCIENCE_QUICKEN, watched);
  await game.logIn(game.player);
  vi.spyOn(ButtonEventInterface, "bActivitedFreeAD").mockReturnValue(false);
  const laboratory = await open();
  const progress = laboratory.find("progress");
  expect(progress.active).toBe(true);
  expect(laboratory.getText("progress.btn_finish.face.cost.cost:lab")).toBe("200");
  const getAdButtonState = () => [
    laboratory.getText("progress.btn_ad.face.count:lab"),
    laboratory.find("progress.btn_ad").getComponent<Sprite>("Sprite")?.gray,
  ];
  expect([...getAdButtonState(), laboratory.find("progress.btn_ad.face.video").active]).toEqual([
    "（0/4）",
    true,
    true,
  ]);
  // Another day begins.
  watched.DayTimes = 0;
  await game.sync();
  expect(getAdButtonState()).toEqual(["（4/4）", false]);
  await laboratory.press(laboratory.find("progress.btn_finish"));
  const watchAd = vi.spyOn(ButtonEventInterface, "btnClickEvent");
  await laboratory.press(laboratory.find("progress.btn_ad"));
  expect(watchAd).not.toHaveBeenCalled();
  game.server.takeRequests();
  // If the request arrived a moment too early, the server wouldn't end the research.
  const response = await game.waitUntil(() => game.server.takeRequests()[0]);
  expect(response).toEqual({ name: "ResearchCenterOpen" });
  expect(clock.now()).toBeGreaterThanOrEqual(end);

  game.setStages({ 21: 1 });
  game.startResearch(0, 0);
  await game.sync();
  expect(progress.active).toBe(false);
  const completeWindow = await game.findWindow("research_complete_window");
  expect(completeWindow.node.find("window.effect:lab")?.getComponent<Label>("Label")?.text).toContain("10%");
});

it("finishing early costs at least 200 gems, or 10 per minute if that is more", () => {
  const prices = [30, 1501, 0, -3].map((secondsLeft) =>
    getFinishPrice(ConfigLoad.GlobalConfigData, secondsLeft),
  );
  expect(prices).toEqual([200, 260, 200, 200]);
});

it("selects the last node when everything is complete, even with shared layers disabled", async () => {
  SystemInfo.researchOptimize = 0;
  game.setStages(ALL_RESEARCH);
  await game.logIn(game.player);
  const laboratory = await open();
  expect(research.selectTechCircleId).toBe(122);
  expect(laboratory.find("detail.btn_max").active).toBe(true);
  await laboratory.press(laboratory.find("close:but"));
  const reopenedLab = await open();
  expect(reopenedLab.getNodes().filter(({ isValid }) => isValid)).toHaveLength(24);
  expect(reopenedLab.find("tree.view.content.icons").children).toHaveLength(0);
});
