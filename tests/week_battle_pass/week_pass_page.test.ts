import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import type { Node } from "#engine/node";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { GF } from "#scripts/global/definitions/global_functions";
import type { RewardShowWindow } from "#scripts/global/windows/reward_show_window";
import { WeekBattlePass } from "#scripts/offers/week_battle_pass/week_battle_pass_manager";
import type { WeekBattlePassView } from "#scripts/offers/week_battle_pass/week_battle_pass_view";
import type { DailyHandbookWindow } from "#scripts/rewards/daily_handbook_window";
import { GEM_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { createCreditPurchase } from "#server/game/shop/purchases";
import { type OpenGame, openGame } from "../support/open_game";
import { playUnlockedGame, type RealServices, resetGame } from "../support/real_services";
import { findNodeAt } from "../support/screen_contents";

const PRODUCT_ID = "H5_P20551_WeekBP_68";

let game: OpenGame;
let services: RealServices;
let player: Player;

beforeAll(async () => {
  game = await openGame();
  ({ services, player } = await playUnlockedGame(game));
}, 60_000);

beforeEach(() => resetGame(game));

async function setScore(score: number) {
  player.record.WeekBattlePassMgr.Score = score;
  services.service.deliver();
  await game.play(0.5);
}

async function openPage() {
  const window = await game.openWindow<DailyHandbookWindow>("daily_handbook_window");
  window.tabs.changeTab(1);
  const page = await game.waitUntil(() =>
    window.node.getComponentInChildren<WeekBattlePassView>("week_battle_pass_view"),
  );
  await game.waitUntil(() => page.list.itemInitCompleted);
  await game.play(0.5);
  return page;
}

const findCell = (page: WeekBattlePassView, step: number) =>
  page.list.cellItemList.find(({ cellID }) => cellID === step - 1) as Node;
/** Returns the marks of a step's slots as digits: tick, lock and glow. */
const getMarks = (page: WeekBattlePassView, step: number) =>
  [0, 1, 2].map((slot) =>
    ["claimed", "lock", "glow"]
      .map((mark) => Number(findNodeAt(findCell(page, step), `reward${slot}.${mark}`).active))
      .join(""),
  );

async function claimReward(page: WeekBattlePassView, step: number, slot: number) {
  game.tap(findNodeAt(findCell(page, step), `reward${slot}.click:but`));
  (await game.findWindow<BaseWindow>("reward_show_window")).close();
  await game.play(0.5);
}

it("gives free rewards immediately, and the others once the pass is bought", async () => {
  await setScore(3);
  const page = await openPage();
  expect(page.score.text).toBe("Quests claimed: 3");
  expect(page.price.text).toBe("$9.99");
  expect(page.lock.active).toBe(true);
  expect(getMarks(page, 2)).toEqual(["001", "010", "010"]);
  await claimReward(page, 1, 0);
  await claimReward(page, 2, 0);
  expect(getMarks(page, 2)).toEqual(["100", "010", "010"]);
  expect(WeekBattlePass.isRedPoint()).toBe(false);

  const tips = vi.spyOn(GF, "showItemTips").mockReturnValue(undefined);
  game.tap(findNodeAt(findCell(page, 2), "reward1.click:but"));
  expect(tips).toHaveBeenCalledOnce();
  const pay = vi.spyOn(GF, "gamePay").mockReturnValue(undefined);
  game.tap(page.buyButton);
  expect(pay.mock.calls[0][0]).toMatchObject({ productId: PRODUCT_ID });
  const tip = vi.spyOn(GF, "showTip").mockReturnValue(undefined);
  createCreditPurchase(services.service)({ userId: 1001, product: PRODUCT_ID, extraProduct: "" });
  await game.play(0.5);
  expect(tip.mock.calls).toEqual([["i18n_836"]]);
  expect(page.lock.active).toBe(false);
  expect(page.buyButton.active).toBe(false);
  const rewardWindow = await game.findWindow<RewardShowWindow>("reward_show_window");
  expect(rewardWindow.showParam).toEqual({ rewards: [{ item: GEM_ID, count: 5000 }] });
  rewardWindow.close();
  expect(getMarks(page, 2)).toEqual(["100", "001", "001"]);
  expect(WeekBattlePass.isRedPoint()).toBe(true);
  await claimReward(page, 2, 2);
  expect(getMarks(page, 2)).toEqual(["100", "100", "100"]);
});

it("fills the progress bar from step to step", () => {
  const manager = vi.spyOn(WeekBattlePass, "getManager");
  const cases = [
    { score: 0, step: 1, fill: 0 },
    { score: 8, step: 2, fill: 1 },
    { score: 8, step: 3, fill: 1 },
    { score: 8, step: 4, fill: 2 / 3 - 0.5 },
    { score: 8, step: 5, fill: 0 },
    { score: 9, step: 4, fill: 0.5 },
    { score: 75, step: 26, fill: 0.5 },
    { score: 76, step: 26, fill: 1 },
  ];
  for (const { score, step, fill } of cases) {
    manager.mockReturnValue({ Score: score } as never);
    expect(WeekBattlePass.getProgress(step)).toBeCloseTo(fill);
  }
});
