import { beforeEach, expect, it, vi } from "vitest";
import type { Node } from "#engine/node";
import { core } from "#scripts/client_core/modules/core_module";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { TimeScheduler } from "#scripts/client_core/time/time_scheduler";
import { takeDelta } from "#scripts/entity/delta";
import { GameEntity } from "#scripts/entity/game_entity";
import { GF } from "#scripts/global/definitions/global_functions";
import { DrawRoleLegendSelectItem } from "#scripts/gloop_draws/draw_role_legend_select_item";
import type { DrawRoleLegendSelectWindow } from "#scripts/gloop_draws/draw_role_legend_selecte_window";
import { DrawRoleLegendShopCell } from "#scripts/gloop_draws/draw_role_legend_shop_cell";
import type { DrawRoleLegendShopWindow } from "#scripts/gloop_draws/draw_role_legend_shop_window";
import type { DrawRolePrivilegeCardWindow } from "#scripts/gloop_draws/draw_role_privilege_card_window";
import draw from "#scripts/gloop_draws/gamedata_draw_role_legend";
import DrawCard from "#scripts/gloop_draws/gamedata_draw_role_privilege_card";
import "#scripts/gloop_draws/main";
import { Code } from "#server/game/request_error";
import { VIP_EXPERIENCE_ID } from "../support/items";
import { type OpenGame, openGame } from "../support/open_game";

const VIP_LEGEND_ID = 11061037;
const LEGEND_ID = 11061039;

let game: OpenGame;
let player: InstanceType<typeof GameEntity.GamePlayer>;
beforeEach(async () => {
  game = await openGame();
  player = new GameEntity.GamePlayer();
  player.PlayerUid = 4_300_000_001;
  return () => vi.restoreAllMocks();
});

async function openSelection() {
  await game.logIn(player);
  const window = await game.openWindow<DrawRoleLegendSelectWindow>("draw_role_legend_selecte_window");
  const items = await game.waitUntil(() => {
    const found = window.node.getComponentsInChildren(DrawRoleLegendSelectItem);
    return found.length === 2 ? found : undefined;
  });
  await game.play(0.3);
  return { window, items };
}

const tapButton = async (window: { node: Node }, path: string) => {
  game.tap(window.node.find(path) as Node);
  await game.play(0.4);
};

it("lets players choose from the legends that they have unlocked", async () => {
  const tip = vi.spyOn(GF, "showTip").mockReturnValue(undefined);
  draw.selectedItem = LEGEND_ID;
  const { window, items } = await openSelection();
  // The selection from an earlier visit was discarded.
  expect(window.emptyHint.active).toBe(true);
  expect(items.map(({ lock }) => lock.active)).toEqual([true, false]);
  game.tap(items[0].node);
  await game.play(0.4);
  expect(tip.mock.calls).toEqual([["i18n_13465(15)"]]);
  expect(draw.selectedItem).toBe(null);

  game.tap(items[1].node);
  await game.play(0.4);
  expect(window.emptyHint.active).toBe(false);
  expect(window.guaranteeLabel.text).toBe("9999");
  expect(items[1].selectedMark.active).toBe(true);
  await tapButton(window, "window.confirm:but");
  await tapButton(window, "window.confirm:but");
  expect(game.server.takeRequests()).toEqual([{ name: "LegendBlopDrawChoose", ItemId: LEGEND_ID }]);
  await game.server.respond("LegendBlopDrawChoose", { Code: Code.Locked });
  expect(window.isShow).toBe(true);
  expect(game.server.takeRequests()).toEqual([]);
  await tapButton(window, "window.confirm:but");
  await game.server.respond("LegendBlopDrawChoose", { Code: 0 });
  expect(window.isShow).toBe(false);
  expect(tip.mock.lastCall).toEqual(["i18n_13582"]);
});

it("sends no request if the choice hasn't changed", async () => {
  player.LegendGloopDrawManager.GuaranteeItem = VIP_LEGEND_ID;
  const { window, items } = await openSelection();
  expect(items.map(({ equippedMark, selectedMark }) => [equippedMark.active, selectedMark.active])).toEqual([
    [true, true],
    [false, false],
  ]);
  await tapButton(window, "window.confirm:but");
  expect(window.isShow).toBe(true);
  expect(game.server.takeRequests()).toEqual([]);
});

it("restocks legend tickets every Monday", async () => {
  await game.logIn(player);
  // A Wednesday evening, four days and six hours before the tickets are restocked.
  const now = ServerTime.getTimeStampByDate("2027-05-05 22:00:00");
  vi.spyOn(ServerTime, "getServerTimeMS").mockReturnValue(now * 1000);
  const window = await game.openWindow<DrawRoleLegendShopWindow>("draw_role_legend_shop_window");
  const cells = await game.waitUntil(() => {
    const found = window.node.getComponentsInChildren(DrawRoleLegendShopCell);
    return found.length === 3 ? found : undefined;
  });
  expect(cells[0].limitLabel.text).toBe("Limit (0/1)");
  expect(cells[0].timeLabel.text).toBe("Resets in: 4 Days 6 h");
});

it("marks the card as seen when it is opened, and claims the rewards that are due", async () => {
  const privilege = Object.assign(new GameEntity.PrivilegeItem(), { NextGetRewardTime: 0, LeftRewardCnt: 3 });
  player.PrivilegeMgr.add(100, privilege);
  player.ProductMgr.add(259, Object.assign(new GameEntity.ProductItem(), { BuyCount: 1 }));
  await game.logIn(player);
  core.Storage.setItem(`draw_role_privilege_card_window${player.PlayerUid}`, 1);
  expect(DrawCard.checkPopWindow()).toBe(true);
  const window = await game.openWindow<DrawRolePrivilegeCardWindow>("draw_role_privilege_card_window");
  expect(DrawCard.checkPopWindow()).toBe(false);
  expect(window.buttonText.text).toBe("Claim");
  expect(window.remainingLabel.text).toBe("Remaining: 3 days");
  expect(window.badge.active).toBe(true);
  await tapButton(window, "window.buyPass");
  expect(game.server.takeRequests()).toEqual([{ name: "Get_Privilege_Rewards", typeId: 100 }]);
});

async function reachVipLevel() {
  const experience = Object.assign(new GameEntity.GameItem(), {
    ItemId: VIP_EXPERIENCE_ID,
    Count: 10_000_000,
  });
  player.BagManager.add(VIP_EXPERIENCE_ID, experience);
  await game.server.respond("SynData", { Buff: takeDelta(player) });
  // Otherwise, the announcement would cover the windows of the next test.
  await game.findWindow("vip_level_up_window");
}

async function advanceDay() {
  TimeScheduler.init();
  game.clock.advance(TIME_ONE_DAY_MSEC);
  await game.play(2);
}

it.each([
  ["VIP level", reachVipLevel],
  ["day", advanceDay],
])("lights the badge when the player reaches the %s that unlocks the legend draw", async (_what, reach) => {
  player.UgcManager.serverOpenTime = ServerTime.getServerTimeMS() - 29 * TIME_ONE_DAY_MSEC;
  await game.logIn(player);
  expect(draw.isUnLock()).toBe(false);
  expect(draw.isRed()).toBe(0);
  await reach();
  expect(draw.isUnLock()).toBe(true);
  expect(draw.isRed()).toBe(1);
});
