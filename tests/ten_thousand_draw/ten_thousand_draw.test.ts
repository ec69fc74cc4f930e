import { beforeAll, describe, expect, it, vi } from "vitest";
import type { ComponentName } from "#engine/component";
import type { Node } from "#engine/node";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { GF } from "#scripts/global/definitions/global_functions";
import { RewardItem } from "#scripts/global/items/reward_item";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { closeAllWindows } from "#scripts/global/windows/open_window";
import { TenThousandDraw } from "#scripts/ten_thousand_draw/ten_thousand_draw_manager";
import type { TenThousandDrawShopView } from "#scripts/ten_thousand_draw/ten_thousand_draw_shop_view";
import type { TenThousandDrawTaskView } from "#scripts/ten_thousand_draw/ten_thousand_draw_task_view";
import type { TenThousandDrawWindow } from "#scripts/ten_thousand_draw/ten_thousand_draw_window";
import { getNowInSeconds } from "#server/game/days";
import { advanceQuests } from "#server/game/quest_progress";
import { type OpenGame, openGame } from "../support/open_game";
import { type Play, playUnlockedGame } from "../support/real_services";
import { getTextAt } from "../support/screen_contents";

let game: OpenGame;
let play: Play;

beforeAll(async () => {
  game = await openGame();
  play = await playUnlockedGame(game, 220101011);
  // The server only opens the event at this stage, whatever the client has unlocked.
  play.player.record.MaxProgress = 220103011;
  await play.change(() => advanceQuests(play.player.record, "all_summon", 720));
}, 60_000);

const getCellNodes = (list: CommonTableView) => list.getVisibleCellList().map(({ node }) => node);

async function waitUntilFilled(list: () => CommonTableView | undefined) {
  const found = await game.waitUntil(list);
  await game.waitUntil(() => found.itemInitCompleted && found.getVisibleCellList().length > 0);
  return found;
}

async function closeRewards() {
  (await game.findWindow<BaseWindow>("reward_show_window" as never)).close();
  await game.play(0.5);
}

describe("an event in which the player has summoned 720 times", { shuffle: false }, () => {
  it("gives rewards for summons", () => {
    expect(TenThousandDraw.getCanReceiveTaskIdList()).toEqual([51081001, 51081002]);
  });

  it("leads from the tasks to the shop, and closes when the event ends", async () => {
    const window = await game.openWindow<TenThousandDrawWindow>("ten_thousand_draw_window" as never);
    const findPage = <Page>(name: ComponentName) =>
      window.node.getComponentInChildren(name) as Page | undefined;
    const tasks = await waitUntilFilled(
      () => findPage<TenThousandDrawTaskView>("ten_thousand_draw_task_view")?.list,
    );
    const getProgressTexts = () => getCellNodes(tasks).map((cell) => getTextAt(cell, "progress:lab"));
    expect(getProgressTexts().slice(0, 3)).toEqual(["350/350", "700/700", "720/1000"]);
    // These images must be loaded before the window opens, or else its first frame lacks them.
    const [reward] = getCellNodes(tasks)[0].getComponentsInChildren(RewardItem);
    const pictures = [reward.quality, reward.icon].map(({ frame }) => frame?.path);
    expect(RewardItem.getImagesToPreload()).toEqual(expect.arrayContaining(pictures));
    game.tap(getCellNodes(tasks)[0].find("get_reward:but") as Node);
    await closeRewards();
    expect(getProgressTexts()[0]).toBe("720/1000");
    expect(TenThousandDraw.getCanReceiveTaskIdList()).toEqual([]);

    game.tap(window.node.find("window.toggleContainer.toggle_shop") as Node);
    const shopList = await waitUntilFilled(
      () => findPage<TenThousandDrawShopView>("ten_thousand_draw_shop_view")?.list,
    );
    const getProductIds = () =>
      (shopList.cellDatalist as { productId: string }[]).map(({ productId }) => productId);
    expect(getProductIds()).toEqual(["H5_P20551_WC_1_1_30"]);
    const RINGS_STAGE_ID = 220206011;
    const { record } = play.player;
    record.UgcManager.serverOpenTime = 0;
    await play.change(() => Object.assign(record, { MaxProgress: RINGS_STAGE_ID }));
    game.tap(findPage<TenThousandDrawShopView>("ten_thousand_draw_shop_view")?.free.button.node as Node);
    await closeRewards();
    expect(TenThousandDraw.isShopRedPoint()).toBe(false);
    expect(getProductIds()).toEqual(["H5_P20551_WC_1_1_30", "H5_P20551_WC_1_2_30"]);

    // After three days, the shop has other packs. When the event ends, its window closes.
    const times = play.player.record.ActivityManager.Draw10000Mgr;
    closeAllWindows();
    await play.change(() => {
      times.StartTime -= 4320 * 60;
      times.EndTime = getNowInSeconds() + 60;
    });
    const reopenedWindow = await game.openWindow<TenThousandDrawWindow>("ten_thousand_draw_window" as never);
    game.tap(reopenedWindow.node.find("window.toggleContainer.toggle_shop") as Node);
    await game.waitUntil(() => {
      const [first] = (reopenedWindow.node.getComponentInChildren<TenThousandDrawShopView>(
        "ten_thousand_draw_shop_view",
      )?.list.cellDatalist ?? []) as { productId: string }[];
      return first?.productId === "H5_P20551_WC_2_1_30";
    });
    const showTip = vi.spyOn(GF, "showTip");
    await game.play(61);
    expect(ViewFactory.findView("ten_thousand_draw_window")).toEqual([]);
    expect(showTip, "the player is told why the window closed").toHaveBeenCalledWith("i18n_12109");
    expect(TenThousandDraw.isOpen()).toBe(false);
  });
});
