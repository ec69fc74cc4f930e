import { beforeEach, expect, it, vi } from "vitest";
import { TIME_ONE_DAY_MSEC, TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import type { ActivityShop } from "#scripts/offers/activity_shop/activity_shop";
import "#scripts/offers/activity_shop/main";
import { core } from "#scripts/client_core/modules/core_module";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { takeDelta } from "#scripts/entity/delta";
import { GameEntity } from "#scripts/entity/game_entity";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GF } from "#scripts/global/definitions/global_functions";
import "#scripts/gloop_draws/main";
import type { ShopDrawRoleWindow } from "#scripts/gloop_draws/shop_draw_role_window";
import { EXPERIENCE_CRYSTAL_ID, GEM_ID } from "#server/game/items";
import { Code } from "#server/game/request_error";
import { HERO_TICKET_ID } from "../support/items";
import { type OpenGame, openGame } from "../support/open_game";

const NEWCOMER_POOL_ID = 9999;
const DATED_POOL_ID = 1181;
const GLOOP_ID = 11061022;
const HIGH_QUALITY_GLOOP_ID = 11061004;

let game: OpenGame;
let player: InstanceType<typeof GameEntity.GamePlayer>;
let pool: InstanceType<typeof GameEntity.GameGloopDraw>;
beforeEach(async () => {
  game = await openGame();
  player = new GameEntity.GamePlayer();
  player.PlayerUid = 4_300_000_001;
  player.timeManger.CreateTime = ServerTime.getServerTime();
  pool = Object.assign(new GameEntity.GameGloopDraw(), { CardPoolIndex: NEWCOMER_POOL_ID });
  player.GameGloopDrawManager.add(NEWCOMER_POOL_ID, pool);
  return () => vi.restoreAllMocks();
});

async function open(tickets: number, poolId = NEWCOMER_POOL_ID) {
  player.BagManager.add(
    HERO_TICKET_ID,
    Object.assign(new GameEntity.GameItem(), { ItemId: HERO_TICKET_ID, Count: tickets }),
  );
  await game.logIn(player);
  return game.openWindow<ShopDrawRoleWindow>("shop_draw_role_window", poolId);
}

const getShownSlots = ({ slots }: ShopDrawRoleWindow) =>
  slots.flatMap(({ children: [cell] }, index) => (cell.active ? index : []));

/** Closes the next window that shows rewards, and returns the rewards. */
async function takeRewards(name: string) {
  const window = await game.findWindow<BaseWindow>(name);
  const { rewards } = window.showParam as { rewards: unknown };
  window.close();
  await game.play(0.3);
  return rewards;
}

it("keeps the large slots for special prizes", async () => {
  const rows = ConfigLoad.HeroDrawProbData.getPoolData(NEWCOMER_POOL_ID) ?? [];
  const window = await open(0);
  expect(getShownSlots(window)).toEqual([0, 1, 2, 3, 4, 5, 6, 7, 8, 9]);
  vi.spyOn(ConfigLoad.HeroDrawProbData, "getPoolData").mockReturnValue(rows.slice(2));
  pool.RewardsIndex.add(rows[2].ID, 1);
  await game.server.respond("SynData", { Buff: takeDelta(player) });
  expect(getShownSlots(window)).toEqual([0, 1, 4, 5, 6, 7, 8, 9]);
  const [first, second] = window.slots.map((slot) => slot.children[0].find("has")?.active);
  expect(first).toBe(true);
  expect(second).toBe(false);
});

it("shows the rewards of a draw in several windows, and blocks further draws in the meantime", async () => {
  const window = await open(10);
  game.tap(window.drawButtons[1].node);
  await game.play(0.5);
  expect(window.blocker.active).toBe(true);
  expect(game.server.takeRequests()).toEqual([]);
  await game.play(0.6);
  expect(game.server.takeRequests()).toEqual([
    { name: "GloopDrawCard", poolId: NEWCOMER_POOL_ID, drawCnt: 10 },
  ]);
  await game.server.respond("GloopDrawCard", {
    Code: 0,
    ItemData: [{ [GEM_ID]: 200 }, { [GLOOP_ID]: 1 }],
    ExtraData: [{ [HIGH_QUALITY_GLOOP_ID]: 1 }],
    BoxData: [{ [EXPERIENCE_CRYSTAL_ID]: 5 }],
  });
  expect(await takeRewards("role_receive_window")).toEqual([{ item: GLOOP_ID, isNew: true }]);
  expect(await takeRewards("reward_show_window")).toEqual([
    [GEM_ID, 200],
    [GLOOP_ID, 1],
  ]);
  expect(await takeRewards("reward_show_window")).toEqual([[HIGH_QUALITY_GLOOP_ID, 1]]);
  expect(window.blocker.active).toBe(true);
  expect(await takeRewards("reward_show_window")).toEqual([[EXPERIENCE_CRYSTAL_ID, 5]]);
  expect(window.blocker.active).toBe(false);
});

it.each([
  ["is refused", () => game.server.respond("GloopDrawCard", { Code: Code.Locked })],
  ["loses its connection", async () => core.TCP.close()],
])("continues after a draw that %s", async (_what, fail) => {
  vi.spyOn(GF, "showTip").mockReturnValue(undefined);
  const window = await open(1);
  game.tap(window.drawButtons[0].node);
  await game.play(1.1);
  await fail();
  await game.waitUntil(() => !window.blocker.active);
  expect(ViewFactory.findView("reward_show_window")).toEqual([]);
});

it("offers tickets to a player without any, and says when the prizes can't be refilled any more", async () => {
  const window = await open(0);
  const tip = vi.spyOn(GF, "showTip").mockReturnValue(undefined);
  window.onClickOne();
  const shop = await game.findWindow<ActivityShop>("activity_shop" as never);
  expect(shop.count.text).toBe("x0");
  shop.close();
  await game.play(1);
  tip.mockClear();
  pool.resetCount = 4;
  await game.server.respond("SynData", { Buff: takeDelta(player) });
  window.onClickOne();
  await game.play(1.2);
  expect(tip.mock.calls).toEqual([["i18n_984"]]);
  expect(game.server.takeRequests()).toEqual([]);
});

it.each([
  ["new players", NEWCOMER_POOL_ID, 0],
  // By the time the device wakes up, the pool has its next set of prizes.
  ["all players", DATED_POOL_ID, 20],
])("the pool of %s closes when its time is over", async (_whose, poolId, age) => {
  player.timeManger.CreateTime -= age * TIME_ONE_DAY_SEC;
  player.GameGloopDrawManager.add(
    DATED_POOL_ID,
    Object.assign(new GameEntity.GameGloopDraw(), { CardPoolIndex: DATED_POOL_ID }),
  );
  const window = await open(0, poolId);
  const now = ServerTime.getServerTimeMS();
  window.onClickShop();
  await game.play(1.1);
  expect(window.isShow).toBe(true);
  expect(ViewFactory.findView("activity_shop").length).toBe(1);
  vi.spyOn(ServerTime, "getServerTimeMS").mockReturnValue(now + 28 * TIME_ONE_DAY_MSEC);
  await game.play(1.1);
  expect(window.isShow).toBe(false);
  expect(ViewFactory.findView("activity_shop")).toEqual([]);
});
