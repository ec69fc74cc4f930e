import { beforeEach, expect, it, vi } from "vitest";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import { takeDelta } from "#scripts/entity/delta";
import { GameEntity } from "#scripts/entity/game_entity";
import { GF } from "#scripts/global/definitions/global_functions";
import { DrawRoleLegendView } from "#scripts/gloop_draws/draw_role_legend_view";
import { DrawRoleMain } from "#scripts/gloop_draws/draw_role_main";
import type { DrawRoleMainWindow } from "#scripts/gloop_draws/draw_role_main_window";
import legend from "#scripts/gloop_draws/gamedata_draw_role_legend";
import pools from "#scripts/gloop_draws/gamedata_role_draw";
import "#scripts/gloop_draws/main";
import type { RewardShowWindow } from "#scripts/global/windows/reward_show_window";
import { type OpenGame, openGame } from "../support/open_game";

const LEGEND_IDS = [11061037, 11061039];

let game: OpenGame;
let player: InstanceType<typeof GameEntity.GamePlayer>;
beforeEach(async () => {
  game = await openGame();
  SystemInfo.unLockAll = true;
  player = new GameEntity.GamePlayer();
  player.PlayerUid = 4_300_000_001;
  return () => {
    SystemInfo.unLockAll = false;
    vi.restoreAllMocks();
  };
});

it("counts the remaining draws until the chosen legend is guaranteed", async () => {
  await game.logIn(player);
  expect(legend.getLegendDrawCfgs().map(({ itemId }) => itemId)).toEqual(LEGEND_IDS);
  expect(legend.getNextDrawCnt()).toBeNull();
  player.LegendGloopDrawManager.GuaranteeItem = LEGEND_IDS[1];
  player.LegendGloopDrawManager.ChooseGuaranteeCount = 12;
  await game.server.respond("SynData", { Buff: takeDelta(player) });
  expect(legend.getNextDrawCnt()).toBe(9987);
});

it("draws legends once one is chosen, and shows the last rewards separately", async () => {
  await game.logIn(player);
  const tip = vi.spyOn(GF, "showTip").mockReturnValue(undefined);
  DrawRoleMain.tryOpenWindow({ jumpData: { pIdx: 1 } });
  const drawsWindow = await game.findWindow<DrawRoleMainWindow>("draw_role_main_window");
  const page = await game.waitUntil(() => drawsWindow.node.getComponentsInChildren(DrawRoleLegendView)[0]);
  page.onClickOne();
  page.onClickOne();
  expect(tip.mock.calls).toEqual([["i18n_13451"]]);
  expect(game.server.takeRequests()).toEqual([]);

  player.LegendGloopDrawManager.GuaranteeItem = LEGEND_IDS[0];
  await game.server.respond("SynData", { Buff: takeDelta(player) });
  expect(page.addIcon.active).toBe(false);
  expect(page.icon.node.active).toBe(true);
  await game.play(1.1);
  page.onClickOne();
  // Simulate a slow connection.
  await game.play(1.1);
  page.onClickOne();
  expect(game.server.takeRequests()).toEqual([{ name: "LegendBlopDraw", DrawCount: 1 }]);
  const response = { Code: 0, Rewards: [[11011001, 200]], LastRewards: [[11011001, 7]] } as const;
  await game.server.respond("LegendBlopDraw", response);
  await game.play(0.5);
  page.onClickOne();
  expect(game.server.takeRequests(), "no draw before the last result is shown").toEqual([]);
  const first = await game.findWindow<RewardShowWindow>("reward_show_window");
  await game.play(0.5);
  first.close();
  await game.play(0.5);
  const second = await game.findWindow<RewardShowWindow>("reward_show_window");
  expect(second.showParam?.rewards).toEqual(response.LastRewards);
});

it("keeps the pool with fixed dates closed while new players have a pool of their own", async () => {
  player.timeManger.CreateTime = ServerTime.getServerTime();
  await game.logIn(player);
  // The day's start depends on the time zone, which the login sets.
  const today = ServerTime.getCurDayStartTime().sec;
  expect(pools.getNewHandTime()).toEqual({ start: today * 1000, end: (today + 7 * TIME_ONE_DAY_SEC) * 1000 });
  expect(pools.isOpen()).toBe(false);
  expect(pools.getPoolTime(1181)[0]).toMatch(/ 00:00:00$/);

  vi.spyOn(ServerTime, "getServerTimeMS").mockReturnValue((today + 7 * TIME_ONE_DAY_SEC) * 1000);
  expect(pools.isInNewHandTime()).toBe(false);
  const during = ServerTime.getTimeStampByDate("2027-05-01 12:00:00") * 1000;
  vi.spyOn(ServerTime, "getServerTimeMS").mockReturnValue(during);
  expect(pools.isOpen()).toBe(true);
  expect(pools.getPoolTime(1181)[0]).toBe("2026-12-01 04:00:00");
  const pool = Object.assign(new GameEntity.GameGloopDraw(), { resetCount: 4 });
  player.GameGloopDrawManager.add(1181, pool);
  await game.server.respond("SynData", { Buff: takeDelta(player) });
  expect(pools.bDrawRole(1181)).toBe(false);
  expect(pools.bDrawRole(1171)).toBe(true);
});
