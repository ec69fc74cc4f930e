import { beforeEach, expect, it, vi } from "vitest";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataGuide, GameDataGuideClass } from "#scripts/game_data/gamedata_guide";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { socket } from "../protocol/scripted_socket";
import { player, publishTables, resetPlayer, tables } from "./feature_managers";

const ga = vi.spyOn(GALog, "ga").mockReturnValue();

/** Steps, each with the progress that the server saves after it (0: none). */
// biome-ignore format: the steps in their chains
const steps: [id: number, reached: number][] = [
  [-2, 0], [10190, 0], [10203, 10204], [10204, 10215], [10210, 0], [10215, 10215], [10220, 10220],
];

const publishSteps = () =>
  publishTables({
    ...tables,
    GuideConfigData: steps.map(([ID, server_guide_id]) => ({ ID, server_guide_id })) as never,
  });

GameDataGuide.init();

function logIn(ID: number, Data = "") {
  resetPlayer();
  Object.assign(player.GuideMgr, { ID, Data });
  socket.respond("Login", { Code: 0 });
}

/** Returns the progress that was sent to the server since the last call. */
const takeSavedProgress = () =>
  socket.takeRequests().map(({ values: [id, data] }) => [id, JSON.parse(`${data}`)]);

beforeEach(() => {
  // The game has just started.
  Object.assign(GameDataGuide, new GameDataGuideClass());
  publishSteps();
  takeSavedProgress();
  ga.mockClear();
});

it("waits for both the login and the tables", () => {
  Object.assign(ConfigLoad, { GuideData: undefined });
  expect(GameDataGuide.getNextGuideId()).toBe(0);
  logIn(10203);
  expect(GameDataGuide.getNextGuideId()).toBe(0);
  publishSteps();
  expect(GameDataGuide.getNextGuideId()).toBe(10204);
  socket.respond("Login", { Code: 16 });
  expect(GameDataGuide.getNextGuideId()).toBe(10204);
  logIn(0);
  expect(GameDataGuide.getNextGuideId()).toBe(10190);
});

it("saves the progress after the steps that require it, and always reports the step", () => {
  logIn(0, '{"flag":2,"other":[1]}');
  expect(GameDataGuide.finishGuide()).toBe(10190);
  expect(takeSavedProgress()).toEqual([]);
  expect(GameDataGuide.finishGuide()).toBe(10203);
  expect(takeSavedProgress()).toEqual([[10204, { flag: 2, other: [1] }]]);
  expect(ga.mock.calls).toEqual([
    ["c_guide", { guide_id: 10190 }],
    ["c_guide", { guide_id: 10203 }],
  ]);
});

it("skips the steps that an automatic finish has made unnecessary", () => {
  logIn(10203);
  expect(GameDataGuide.finishGuide(true)).toBe(10204);
  expect(GameDataGuide.getNextGuideId()).toBe(10220);
  expect(GameDataGuide.finishGuide()).toBe(10220);
  expect(GameDataGuide.finishGuide()).toBeUndefined();
  // The server has lost the player's record, so the player starts again.
  resetPlayer();
  player.timeManger.CreateTime++;
  socket.respond("Login", { Code: 0 });
  expect(GameDataGuide.getNextGuideId()).toBe(10190);
});

it("ends for good when it is skipped", () => {
  logIn(0);
  GameDataGuide.skipGuide();
  expect(GameDataGuide.getNextGuideId()).toBe(0);
  expect(takeSavedProgress()).toEqual([[99999, { flag: 0 }]]);
});

it.each(["", "{", "null", "7", "[3]"])("ignores invalid saved data: %j", (data) => {
  logIn(5, data);
  expect(GameDataGuide.getGuideFlag("mine")).toBe(false);
  expect(GameDataGuide.setGuideFlag("plant")).toBe(false);
  expect(GameDataGuide.setGuideFlag("")).toBe(false);
  expect(takeSavedProgress()).toEqual([]);
  GameDataGuide.setGuideFlag("mine");
  expect(GameDataGuide.getGuideFlag("mine")).toBe(true);
  expect(GameDataGuide.getGuideFlag("research")).toBe(false);
  expect(takeSavedProgress()).toEqual([[5, { flag: 1 }]]);
});

it("remembers the last defeat after a restart", () => {
  logIn(5);
  const defeat = { power: 90, strength: 40, byFall: true };
  GameDataGuide.lastDefeat = defeat;
  const [[, data]] = takeSavedProgress();
  logIn(5);
  expect(GameDataGuide.lastDefeat).toEqual({ power: 0, strength: 0, byFall: false });
  logIn(5, JSON.stringify(data));
  expect(GameDataGuide.lastDefeat).toEqual(defeat);
});

it("remembers whether draw rewards were closed, and whether the player has dug since the mine was opened", () => {
  const getFacts = () => [GameDataGuide.hasClosedDrawReward(), GameDataGuide.mineDigged];
  expect(getFacts()).toEqual([false, false]);
  Notifier.trigger(GameEventType.MINE_FINISH_DIG);
  Notifier.trigger(GameEventType.GUIDE_CLOSE_DRAWREWARD);
  expect(getFacts()).toEqual([true, true]);
  Notifier.trigger(GameEventType.MINE_CLOSE_WINDOW);
  expect(getFacts()).toEqual([true, false]);
});
