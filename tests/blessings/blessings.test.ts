import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import type { Node } from "#engine/node";
import type { Sprite } from "#engine/widgets/sprite";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import { BlessingData } from "#scripts/offers/blessings/blessing_data";
import { BlessingItem } from "#scripts/offers/blessings/blessing_item";
import type { BlessingWindow } from "#scripts/offers/blessings/blessing_window";
import { give } from "#server/game/bag";
import { getNowInSeconds } from "#server/game/days";
import { type OpenGame, openGame } from "../support/open_game";
import { type Play, playUnlockedGame, resetGame } from "../support/real_services";
import { getTextAt } from "../support/screen_contents";

const AUTO_BLESSING_ID = 11090002;

let game: OpenGame;
let play: Play;

beforeAll(async () => {
  game = await openGame();
  // Hide the offer to remove ads, which follows the first blessing and would catch the taps.
  Object.assign(SystemInfo, { freeADsWeekOpen: 0, freedReceive: false, guideOpen: 0, showAd: 0 });
  play = await playUnlockedGame(game);
}, 60_000);

/** In each test, the player has never had a blessing. */
beforeEach(async () => {
  const { ADSManager, BagManager, BlessMgr } = play.player.record;
  BagManager.remove(AUTO_BLESSING_ID);
  ADSManager.ADSInfos.clear();
  for (const blessing of BlessMgr.CurrBless.values())
    Object.assign(blessing, { Level: 1, Exp: 0, ExpireTime: 0, GetTime: 0 });
  play.services.service.deliver();
  await resetGame(game);
});

const getBlessing = (id: number) => play.player.record.BlessMgr.CurrBless.get(id) as { ExpireTime: number };

async function openBlessings() {
  const window = await game.openWindow<BlessingWindow>("blessing_window" as never);
  return window.node.getComponentsInChildren(BlessingItem);
}

const getButtonStates = (cell: BlessingItem) => [
  cell.freeButton.active,
  cell.adButton.active,
  cell.timeBox.active,
];

it("offers each blessing for free once a day, and then for an ad", async () => {
  const entrance = play.hall.mainView?.node.find("top.blessing_buff") as Node;
  expect(BlessingData.isBlessingRed()).toBe(true);
  expect(entrance.find("inner:but.redpoint")?.active).toBe(true);
  const getIconStates = () =>
    ["gold", "attack", "cooldown"].map(
      (name) => entrance.find(`inner:but.${name}`)?.getComponent<Sprite>("Sprite")?.gray,
    );
  expect(getIconStates()).toEqual([true, true, true]);
  const cells = await openBlessings();
  expect(cells.map(getButtonStates)).toEqual(Array(3).fill([true, false, false]));
  for (const cell of cells) {
    game.tap(cell.freeButton);
    await game.play(0.5);
  }
  expect(cells.map(getButtonStates)).toEqual(Array(3).fill([false, false, true]));
  expect(getTextAt(cells[0], "time.time:lab")).toBe("19 min");
  expect(getTextAt(cells[0], "bar.exp:lab")).toBe("1/2");
  expect(BlessingData.isBlessingRed()).toBe(false);
  await game.play(1);
  expect(getIconStates()).toEqual([false, false, false]);

  await play.change(() => {
    getBlessing(2).ExpireTime = getNowInSeconds() - 1;
    play.player.record.ADSManager.ADSInfos.remove(152);
  });
  expect(getButtonStates(cells[0])).toEqual([false, true, false]);
  const show = vi.spyOn(core.RewardedAdManager, "show").mockImplementation(({ success }) => success?.());
  game.tap(cells[0].adButton);
  const offer = await game.findWindow<BlessingWindow>("blessing_ad_window" as never);
  game.tap(offer.node.find("window.ad:but") as Node);
  await game.waitUntil(() => !cells[0].adButton.active);
  await game.play(1);
  expect(show).toHaveBeenCalledTimes(1);
  expect(getTextAt(cells[0], "tag.level:lab")).toBe("Lv.2");
  expect(getTextAt(cells[0], "bar.exp:lab")).toBe("0/2");
});

it("offers a free blessing again if it expires on the next day, even in an open window", async () => {
  await play.change(
    () =>
      void Object.assign(getBlessing(2), {
        ExpireTime: getNowInSeconds() + 3,
        GetTime: getNowInSeconds() - TIME_ONE_DAY_SEC,
      }),
  );
  const [cell] = await openBlessings();
  expect(getButtonStates(cell)).toEqual([false, false, true]);
  await game.play(4);
  expect(getButtonStates(cell)).toEqual([true, false, false]);
});

it("reports blessings as available only if all have expired and a free one is due", async () => {
  const setAllTimes = (left: number, got: number) =>
    play.change(() => {
      for (const blessing of play.player.record.BlessMgr.CurrBless.values())
        Object.assign(blessing, { ExpireTime: getNowInSeconds() + left, GetTime: getNowInSeconds() - got });
    });
  await setAllTimes(-1, 0);
  expect(BlessingData.isBlessingAvailable()).toBe(false);
  await setAllTimes(-1, TIME_ONE_DAY_SEC);
  expect(BlessingData.isBlessingAvailable()).toBe(true);
});

it("offers free blessings again after the reset, and makes them permanent for players who have bought them", async () => {
  await play.change(() => {
    for (const blessing of play.player.record.BlessMgr.CurrBless.values())
      Object.assign(blessing, {
        ExpireTime: getNowInSeconds() - TIME_ONE_DAY_SEC,
        GetTime: getNowInSeconds() - TIME_ONE_DAY_SEC,
      });
  });
  expect(BlessingData.isBlessingRed()).toBe(true);
  await play.change(() => Object.assign(getBlessing(2), { ExpireTime: getNowInSeconds() + 2 }));
  const [cell] = await openBlessings();
  await play.change(() => void give(play.player.record, [{ itemId: AUTO_BLESSING_ID, count: 1 }]));
  await game.play(1);
  expect(getButtonStates(cell)).toEqual([false, false, false]);
  expect(cell.activeBg.active).toBe(true);
});

it("shows how long a blessing still lasts", async () => {
  const [cell] = await openBlessings();
  expect([75, 59, 0].map((left) => cell.timeFormat(left))).toEqual(["i18n_735(1)", "i18n_746(59)", ""]);
});
