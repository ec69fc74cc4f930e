import { beforeEach, describe, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import { instantiate } from "#engine/prefab";
import { type WebPageOptions, webPages } from "#engine/web_page";
import type { Slider } from "#engine/widgets/slider";
import recorderButton from "#prefab/settings/byte_record_node";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { GameMap } from "#scripts/entity/game_map";
import { GameDataByteRecorder, RECORD_STATUS } from "#scripts/game_data/gamedata_byte_recorder";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GuideManager } from "#scripts/guide/guide_manager";
import { GameDataQuestionnaire } from "#scripts/settings/gamedata_questionnaire";
import { markData } from "#scripts/settings/mark_data";
import { PowerSavingControl } from "#scripts/settings/power_saving_control";
import { type GameWithSettings, openGameWithSettings } from "./game_with_settings";

let game: GameWithSettings;
beforeEach(async () => {
  game = await openGameWithSettings();
});

const takeOpenedNames = () => game.takeOpenedWindows().map(([name]) => name);

describe("power saving", () => {
  let control: PowerSavingControl;
  const countPowerSavingWindows = () =>
    takeOpenedNames().filter((name) => name === "power_saving_window").length;
  const setFight = (id: number) => Object.assign(GameDataPlayer.getGamePlayer(), { _cur_fight_id: id });

  beforeEach(async () => {
    await game.logIn(game.player);
    control = PowerSavingControl.getInstance();
    control.isOpenWindow = false;
    setFight(1);
  });

  it("starts after a while without a touch, if the player has enabled it", async () => {
    control.updateSaving(0);
    await game.play(50);
    expect(countPowerSavingWindows()).toBe(0);
    core.Storage.setItem("power_saving_7", 1);
    control.updateSaving();
    setFight(2);
    await game.play(5);
    expect(countPowerSavingWindows()).toBe(0);
    setFight(1);
    await game.play(1.1);
    expect(countPowerSavingWindows()).toBe(1);
    expect(control.isOpenWindow).toBe(true);

    control.isOpenWindow = false;
    await game.play(40);
    control.updateTouchTime();
    await game.play(40);
    expect(countPowerSavingWindows()).toBe(0);
    await game.play(6);
    expect(countPowerSavingWindows()).toBe(1);
    control.updateSaving(0);
  });

  it("can be started by the player, but only on the main line", async () => {
    setFight(2);
    expect(control.openWindow()).toBe(false);
    setFight(1);
    expect(control.openWindow()).toBe(true);
    const window = await game.findWindow<never>("power_saving_window");
    const { node } = window as { node: { find(path: string): { getComponent(name: string): Slider } } };
    const slider = node.find("track.slider").getComponent("Slider");
    const slide = (...positions: number[]) => {
      for (const target of positions) {
        slider.progress = target;
        slider.node.emit("slide", slider);
      }
      slider.node.emit("slide-ended", slider);
      return slider.progress;
    };
    // Neither a tap on the far end nor a slide over half of the way ends power saving.
    expect(slide(1)).toBe(0);
    expect(slide(0.3, 0.6)).toBe(0);
    expect(control.isOpenWindow).toBe(true);
    slide(0.4, 0.8, 1);
    await game.play(0.2);
    expect(control.isOpenWindow).toBe(false);
    expect(control.lastTouchTime).toEqual(expect.closeTo(clock.now(), -3));
  });
});

it("asks for a rating once per device, when the player isn't busy", async () => {
  const isUnlock = vi.spyOn(SystemLock, "isUnlock").mockReturnValue(false);
  core.Storage.removeItem("LOCAL_MARK_APP");
  const ask = () => {
    markData.popMainLevelWindow();
    markData.popRoleWindow();
    return takeOpenedNames();
  };
  expect(ask()).toEqual([]);
  isUnlock.mockReturnValue(true);
  SystemInfo.markHwAPP = 0;
  expect(ask()).toEqual([]);
  SystemInfo.markHwAPP = 1;
  const isTeaching = vi.spyOn(GuideManager, "isTeaching").mockReturnValue(true);
  expect(ask()).toEqual([]);
  expect(ask()).toEqual([]);
  expect(game.getStoredValue("LOCAL_MARK_APP")).toBe("1");
  isTeaching.mockReturnValue(false);
  await game.play(1);
  expect(takeOpenedNames()).toEqual(["native_mark_window2"]);
});

it("records the screen for half a minute at most", async () => {
  const start = vi.spyOn(core.RecorderManager, "startRecorder").mockReturnValue(undefined);
  const stopRecorder = vi.spyOn(core.RecorderManager, "stopRecorder").mockReturnValue(undefined);
  SystemInfo.checkScreenRecordAuth = 0;
  const node = game.roots.window.addChild(instantiate(recorderButton()));
  await game.play(0.1);
  const getActiveNames = () => node.children.filter((child) => child.active).map((child) => child.name);
  expect(getActiveNames()).toEqual(["record_btn", "record", "startLab"]);
  // Wait for the start of a second, because the server's clock counts whole seconds.
  while (ServerTime.getServerTimeMS() % 1000 > 100) await game.play(0.05);
  game.tap(node.children[0]);
  await game.play(12.1);
  expect([getActiveNames(), node.find("time")?.getComponent("Label")]).toMatchObject([
    ["record_btn", "record_ing", "ingLab", "time"],
    { text: "00:12" },
  ]);
  await game.play(19);
  expect(start).toHaveBeenCalledTimes(1);
  expect(stopRecorder).toHaveBeenCalledTimes(1);
  expect(GameDataByteRecorder._cur_status).toEqual(RECORD_STATUS.START);
  expect(getActiveNames()).toEqual(["record_btn", "record", "startLab"]);
});

describe("a survey", () => {
  const survey = { sid: "spring", url: "https://survey.example/spring", rewards: ["11011001:500"] };

  it("is shown while it runs, until the player has answered it", async () => {
    await game.logIn(game.player);
    const isShown = (settings: object) => {
      Object.assign(SystemInfo, { questionnaire: 1, survey, ...settings });
      return GameDataQuestionnaire.canShow();
    };
    expect(isShown({})).toBe(true);
    expect(isShown({ questionnaire: 0 })).toBe(false);
    expect(isShown({ survey: { ...survey, url: "" } })).toBe(false);
    expect(isShown({ survey: { ...survey, url: "http://survey.example/" } })).toBe(false);
    expect(isShown({ survey: { ...survey, url: "javascript:alert(1)" } })).toBe(false);
    game.player.Questionnaire.Questionnaires.add("spring", new GameMap());
    game.player.Questionnaire.Questionnaires.get("spring")?.add(0, 1);
    await game.sync();
    expect(isShown({})).toBe(false);
  });

  it("gives its reward when its page reports the end, as soon as there is a connection", async () => {
    Object.assign(SystemInfo, { questionnaire: 1, survey });
    const close = vi.fn();
    const open = vi.spyOn(webPages, "open").mockReturnValue({ close });
    await game.open("questionnaire_tip_window");
    GameDataQuestionnaire.showWindow();
    const { window } = await game.open("questionnaire_window");
    await game.play(0.5);
    const [page] = open.mock.lastCall as [WebPageOptions];
    expect(page.address).toBe(survey.url);
    game.takeOpenedWindows();
    game.server.takeRequests();
    page.onMessage({ anything: "else" });
    expect(window.isShow).toBe(true);
    core.TCP.close();
    page.onMessage("survey-finished");
    expect(window.isShow).toBe(false);
    expect(close.mock.calls.length).toBeGreaterThan(0);
    await game.logIn(game.player);
    await game.play(2);
    expect(game.server.takeRequests()).toMatchObject([{ name: "RoleQuestionnaire", Sid: "spring" }]);
    // The connection is lost again before the response.
    core.TCP.close();
    await game.play(1.1);
    await game.logIn(game.player);
    await game.server.respond("RoleQuestionnaire", { Code: 0, Sid: "spring", Rewards: { 11011001: 500 } });
    expect(game.takeOpenedWindows()).toEqual([
      ["reward_show_window", { rewards: [{ item: 11011001, count: 500 }] }],
    ]);
  });
});
