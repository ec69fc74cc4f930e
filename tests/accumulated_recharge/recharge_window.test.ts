import { beforeAll, beforeEach, expect, it, onTestFinished, vi } from "vitest";
import type { Node } from "#engine/node";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { TIME_ONE_DAY_MSEC, TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { RedDotState } from "#scripts/commons/badges/red_dot_node";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { RewardStatus } from "#scripts/global/definitions/game_enums";
import event from "#scripts/offers/accumulated_recharge/new_hand_accumulate_recharge_data";
import type { RechargeEventWindow } from "#scripts/offers/accumulated_recharge/recharge_event_window";
import { unopenedBoxes } from "#scripts/rewards/unopened_boxes";
import { type OpenGame, openGame } from "../support/open_game";
import { type Play, playUnlockedGame } from "../support/real_services";
import { getTextAt } from "../support/screen_contents";

const WINDOW_NAME = "new_hand_accumulate_recharge_window";

let game: OpenGame;
let play: Play;

beforeAll(async () => {
  game = await openGame();
  play = await playUnlockedGame(game);
}, 60_000);

// A new day brings boxes, which would open after the rewards.
beforeEach(() => void vi.spyOn(unopenedBoxes, "offerNextBox").mockReturnValue());

async function setMoneySpent(PeriodPay: number, claimStates: Record<number, number>) {
  const progress = play.player.record.ActivityManager.NewPlayerAccumulateRechargeMgr;
  progress.PeriodPay = PeriodPay;
  for (const [step, mark] of Object.entries(claimStates)) progress.ReceiveInfos.add(Number(step), mark);
  play.services.service.deliver();
  await game.play(0.5);
}

it("rewards the money spent, and gives the daily gift once until the reset hour", async () => {
  expect(event.isOpen()).toBe(true);
  expect(event.isRed()).toBe(true);
  await setMoneySpent(7.5, { 1: 0 });
  const window = await game.openWindow<RechargeEventWindow>(WINDOW_NAME as never);
  await game.waitUntil(() => window.list.itemInitCompleted && window.list.getVisibleCellList().length > 1);
  const getCellStates = () =>
    window.list.getVisibleCellList().map(({ node }) => {
      const isActive = (name: string) => node.find(name)?.active;
      return [
        getTextAt(node, "ProgressBar.title1"),
        isActive("click_btn_yellow"),
        isActive("click_btn_gree"),
      ];
    });
  expect(getCellStates().slice(0, 2)).toEqual([
    ["4.99/4.99", false, true],
    ["7.50/9.99", true, false],
  ]);
  expect(getTextAt(window.node, "money:lab")).toBe("Total recharge: 7.50");

  game.tap(window.list.getVisibleCellList()[0].node.find("click_btn_gree") as Node);
  const rewards = await game.findWindow<RechargeEventWindow>("reward_show_window" as never);
  rewards.close();
  await game.play(0.5);
  // Claimed steps are listed last.
  expect(getCellStates()[0]).toEqual(["7.50/9.99", true, false]);

  expect(event.getFreeStatus()).toBe(RewardStatus.CanRecevie);
  game.tap(window.freeGift.button.node);
  (await game.findWindow<RechargeEventWindow>("reward_show_window" as never)).close();
  await game.play(0.5);
  expect(event.getFreeStatus()).toEqual(RewardStatus.HasRecevie);
  expect(event.isRed()).toBe(false);
  await setMoneySpent(10, { 2: 0 });
  expect(event.isRed()).toBe(true);
  await setMoneySpent(10, { 2: 1 });

  // It is after midnight, but before the reset hour.
  const { record } = play.player;
  record.ActivityManager.NewPlayerAccumulateRechargeMgr.lastGetFree -= TIME_ONE_DAY_SEC;
  play.services.service.deliver();
  await game.play(0.5);
  expect(event.getFreeStatus()).toEqual(RewardStatus.HasRecevie);
  expect(event.isRed()).toBe(false);
  for (const exchange of record.ExchangeMgr.values()) exchange.ExchangeCount = 0;
  play.services.service.deliver();
  await game.play(0.5);
  expect(event.getFreeStatus()).toEqual(RewardStatus.CanRecevie);
  expect(window.freeGift.button.interactable).toBe(true);
  expect(RedDotSystem.getInstance().getRedDot(RedDotKey.NewHandAccumulateRecharge)).toBe(RedDotState.Red);
});

it("closes when the new player's week is over", async () => {
  const window = await game.openWindow<RechargeEventWindow>(WINDOW_NAME as never);
  const tips = vi.spyOn(UIUtils, "showTip");
  game.clock.shiftWallClock(7 * TIME_ONE_DAY_MSEC);
  onTestFinished(() => game.clock.shiftWallClock(-7 * TIME_ONE_DAY_MSEC));
  await game.play(1.5);
  expect(window.isShow).toBe(false);
  expect(tips.mock.calls).toEqual([["i18n_12109"]]);
});

it("is closed, without a badge, if the operators disable it", () => {
  SystemInfo.newHandAccumulateRechargeOpen = 0;
  expect(event.isOpen()).toBe(false);
  expect(event.isRed()).toBe(false);
  SystemInfo.newHandAccumulateRechargeOpen = 1;
});
