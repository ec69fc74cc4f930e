import { beforeEach, describe, expect, it, vi } from "vitest";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { GameDataSubscribe } from "#scripts/commons/events/gamedata_subscribe";
import { GameEntity } from "#scripts/entity/game_entity";
import { GF } from "#scripts/global/definitions/global_functions";
import { type GameWithSettings, openGameWithSettings } from "./game_with_settings";

let game: GameWithSettings;
/**
 * The platform's response when the game asks to send notifications: 1 if they are allowed, 0 if not,
 * undefined if there is no response.
 */
let permission: 0 | 1 | undefined;
const prompts: unknown[] = [];

beforeEach(async () => {
  game = await openGameWithSettings();
  GameDataSubscribe.always = {};
  permission = 1;
  prompts.length = 0;
  vi.spyOn(core.Frame, "setSubMessage").mockImplementation((_templates, callback, mayPrompt) => {
    prompts.push(mayPrompt);
    if (permission !== undefined) (callback as (state: number) => void)(permission);
  });
});

const createSubscription = (state: number, lastPopup = 0) =>
  Object.assign(new GameEntity.SubscribeObj(), { state, lastPopup });

/** Responds to the requests one by one, as the server does, and returns them. */
async function takeReports() {
  const reports: object[] = [];
  for (;;) {
    const sent = game.server.takeRequests().filter(({ name }) => name?.startsWith("ReportSubscribe"));
    if (sent.length === 0) return reports;
    reports.push(...sent);
    await game.server.respond(sent[0].name as "ReportSubscribe", { Code: 0 });
  }
}

const createReport = (Id: unknown, State: number) => ({ name: "ReportSubscribe", Id, State });

describe("on entering the hall", () => {
  it.each([
    ["subscribes to everything where the device allows it", 1, "22", 1, 28],
    ["requests nothing where it doesn't", undefined, "22", 1, 0],
    ["disables itself in an old app", 1, "21", 0, 0],
  ] as const)("%s", async (_case, allowed, appVersion, subOpen, count) => {
    permission = allowed;
    SystemInfo.appVersion = appVersion;
    await game.logIn(game.player);
    GameDataSubscribe.updateAlways();
    const sent = (await takeReports()) as { name: string; Id: number[]; State: number }[];
    expect(SystemInfo.subOpen).toEqual(subOpen);
    expect(sent.length).toEqual(count && 1);
    expect(sent[0]?.Id.length ?? 0).toEqual(count);
    if (count) expect(sent[0]).toMatchObject({ name: "ReportSubscribeMulti", State: 1 });
  });
});

it("offers a notification again after a week, or sooner if it is always allowed", async () => {
  await game.logIn(game.player);
  const requestAfter = async (milliseconds: number) => {
    game.player.subscribeMgr.add(1, createSubscription(0, ServerTime.getServerTimeMS() - milliseconds));
    await game.sync();
    GameDataSubscribe.subSettle();
    return takeReports();
  };
  expect(await requestAfter(7 * TIME_ONE_DAY_MSEC - 60_000)).toEqual([]);
  expect(await requestAfter(7 * TIME_ONE_DAY_MSEC)).toEqual([createReport(1, 1)]);
  GameDataSubscribe.always = { notice_1: 1 };
  expect(await requestAfter(16 * 60_000)).toEqual([createReport(1, 1)]);
  expect(await requestAfter(15 * 60_000)).toEqual([]);
  // The platform doesn't prompt players who haven't asked for a notification.
  expect(prompts).toEqual([false, false]);
  SystemInfo.subOpen = 0;
  expect(await requestAfter(7 * TIME_ONE_DAY_MSEC)).toEqual([]);
  expect(GameDataSubscribe.isOpen(1)).toBeUndefined();
});

it("switches the notifications of a row together, and shows the server's state", async () => {
  game.player.subscribeMgr.add(10, createSubscription(1));
  game.player.subscribeMgr.add(1, createSubscription(0));
  const { press, find } = await game.open("subscribe_window", {});
  await takeReports();
  prompts.length = 0;
  const getRowPath = (path: string) => `windowNode.ScrollView.view.content.Layout.${path}`;
  const isOn = (path: string) => [find(getRowPath(path)).active, find(getRowPath(`${path}Off`)).active];
  expect(isOn("camp.btn_meat1")).toEqual([true, false]);
  expect(isOn("settle_down.btn_settle")).toEqual([false, true]);
  await press(getRowPath("camp.btn_meat1"));
  expect(await takeReports()).toEqual([10, 11, 12].map((id) => createReport(id, 0)));
  expect(prompts).toEqual([]);
  expect(isOn("camp.btn_meat1")).toEqual([true, false]);
  game.player.subscribeMgr.add(10, createSubscription(0));
  await game.sync();
  expect(isOn("camp.btn_meat1")).toEqual([false, true]);

  await press(getRowPath("settle_down.btn_settleOff"));
  expect(await takeReports()).toEqual([createReport(1, 1)]);
  expect(prompts).toEqual([true]);
  // The player has refused permanently, which only the platform's own settings can change.
  GameDataSubscribe.always = { notice_1: 0 };
  const tip = vi.spyOn(GF, "showTip").mockReturnValue();
  await press(getRowPath("settle_down.btn_settleOff"));
  expect(await takeReports()).toEqual([]);
  expect(tip.mock.calls).toEqual([["i18n_1160"]]);
});

it("scrolls to the guild's notifications if it was opened from the guild", async () => {
  const { find, window } = await game.open("subscribe_window", { jumpData: 6 });
  const getOffset = () => find("windowNode.ScrollView.view.content").y;
  await game.play(0.1);
  const guildOffset = getOffset();
  (window as unknown as { show(param: object): void }).show({});
  expect(guildOffset - getOffset()).toBe(1140 - 900);
});
