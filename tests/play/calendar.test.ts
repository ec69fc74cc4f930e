import { beforeAll, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import { ActivityPreviewCell } from "#scripts/calendar/activity_preview_cell";
import { ActivityPreviewData } from "#scripts/calendar/activity_preview_data";
import { ActivityPreviewCellData } from "#scripts/calendar/activity_preview_entry";
import type { ActivityPreviewWindow } from "#scripts/calendar/activity_preview_window";
import { Notifier } from "#scripts/client_core/events/notifier";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ActivityTimeState, RewardStatus } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { sendRequest } from "../server/game/new_player";
import { type OpenGame, openGame } from "../support/open_game";
import { enterHall, startServices } from "../support/real_services";
import { isLit } from "../support/screen_contents";

let game: OpenGame;
beforeAll(async () => {
  game = await openGame();
}, 60_000);

it("lists running events first, and gives each day's gift once", { timeout: 60_000 }, async () => {
  const { players, service, signIn } = startServices();
  SystemInfo.unLockAll = true;
  signIn();
  await enterHall(game);
  const player = players.get(1001) as Player;
  const { record } = player;
  // This stage unlocks all events of the calendar.
  record.MaxProgress = 220301001;
  service.deliver();
  await game.play(0.3);
  const isBadgeLitWith = (ActivityPreview: number) => {
    Object.assign(SystemInfo, { ActivityPreview });
    Notifier.trigger(GameEventType.SYSTEM_UNLOCK);
    return isLit("ActivityPreview");
  };
  expect([0, 1].map(isBadgeLitWith), "the badge is off while the calendar is closed").toEqual([false, true]);
  const states = ActivityPreviewData.getSoredActivitys().map(({ state }) => state);
  const order = [ActivityTimeState.running, ActivityTimeState.notstart, ActivityTimeState.ended];
  expect(states).toEqual(states.toSorted((a, b) => order.indexOf(a) - order.indexOf(b)));

  const [first] = ActivityPreviewData.getSoredActivitys();
  expect(first.getRewardState()).toBe(RewardStatus.CanRecevie);
  const window = await game.openWindow<ActivityPreviewWindow>("activity_preview_window" as never);
  const cell = await game.waitUntil(() => window.node.getComponentInChildren(ActivityPreviewCell));
  await game.play(0.3);
  expect(cell.underway.active).toBe(true);
  expect(cell.redpoint.active).toBe(true);
  const isLocked = (unLockAll: boolean) => {
    Object.assign(SystemInfo, { unLockAll });
    Notifier.trigger(GameEventType.SYSTEM_UNLOCK);
    return [cell.locked.active, isLit("ActivityPreview")];
  };
  vi.spyOn(ActivityPreviewCellData.prototype, "isUnlocked").mockImplementation(() => SystemInfo.unLockAll);
  expect([false, true].map(isLocked), "the badge lights when the event unlocks").toEqual([
    [true, false],
    [false, true],
  ]);
  // Both the start and the end say AM or PM.
  expect(cell.timeLabel.text.match(/[AP]M/g)).toHaveLength(2);
  const tips = vi.spyOn(GF, "showTip");
  const claim = () => ActivityPreviewData.requestReward(first.id);
  await Promise.all([claim(), claim(), game.play(1)]);
  expect(tips).not.toHaveBeenCalled();
  expect(first.getRewardState()).toBe(RewardStatus.HasRecevie);
  expect(cell.redpoint.active).toBe(false);
  expect(sendRequest(player, "ActPreviewGetReward", { ActPreviewId: first.id }).Code).toBe(
    Code.AlreadyClaimed,
  );
});

it("has a running event and a future one in every later year", async () => {
  const { players, service, signIn } = startServices();
  signIn();
  await enterHall(game);
  game.clock.advance(Date.parse("2029-08-15T12:00:00Z") - clock.now());
  service.settleOnlinePlayers();
  await game.play(0.5);
  const [first, ...others] = ActivityPreviewData.getSoredActivitys();
  const states = others.map(({ state }) => state);
  expect(first.state).toEqual(ActivityTimeState.running);
  expect(states.includes(ActivityTimeState.notstart)).toBe(true);
  expect(states).not.toContain(ActivityTimeState.ended);
  expect(sendRequest(players.get(1001) as Player, "ActPreviewGetReward", { ActPreviewId: 1 }).Code).toBe(
    Code.Ok,
  );
});
