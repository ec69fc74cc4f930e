import { beforeEach, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import type { ComponentName } from "#engine/component";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { ButtonEventInterface as ads } from "#scripts/game_data/button_event_behavior";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { queuePopup } from "#scripts/global/windows/popup_queue";
import type { RewardShowWindow } from "#scripts/global/windows/reward_show_window";
import { GameDataIdleReward } from "#scripts/rewards/gamedata_idle_reward";
import type { IdleExtraRewardWindow } from "#scripts/rewards/idle_extra_reward_window";
import type { IdleRewardWindow } from "#scripts/rewards/idle_reward_window";
import { COIN_ID } from "#server/game/items";
import { type OpenHall, openHall, recordEvents } from "../hall/open_hall";

/** Six kinds of items and the coins, unsorted as in a response. */
const REWARDS = {
  11014001: 9,
  11012001: 2,
  [COIN_ID]: 1500,
  11013001: 1,
  11012002: 3,
  11031001: 1,
  11041001: 1,
};

const adStatus = { type: 1, cnt: 0, totalCnt: 0, maxCnt: 4, leftTime: 0, freeTag: false };
let hall: OpenHall;

const openRewards = (Rewards: object = REWARDS) =>
  hall.openWindow<IdleRewardWindow>("idle_reward_window", { Rewards, Count: 19 });

beforeEach(async () => {
  hall = await openHall();
  // Skip the guide, which would catch the taps.
  getFeature("GuideManager").skipGudie();
  Object.assign(adStatus, { cnt: 0, leftTime: 0, freeTag: false });
  vi.spyOn(ads, "getBtnAdStatus").mockReturnValue(adStatus);
});

it.each([
  { minutes: 725, card: 4, text: "AFK for 725 minutes (Perks: +5)" },
  { minutes: 700, card: 4, text: "AFK for 700 minutes" },
  { minutes: 725, card: 0, text: "AFK for 725 minutes" },
])("shows $minutes minutes with a time bonus of $card", async ({ minutes, card, text }) => {
  hall.record.OtherPropMgr.HangUpTimeProp.Value = card;
  await hall.sync();
  GameDataIdleReward.lastRewardTime = minutes * 60 + 59;
  expect((await openRewards()).time.text).toBe(text);
});

it("shows the coins separately, and the items sorted by ID in rows of four", async () => {
  const window = await openRewards();
  expect(window.coinCountLabel.text).toBe("1.5A");
  expect(window.coinsPerMinuteLabel.text).toBe("19/m");
  const rows = window.list.cellDatalist as { ItemId: number }[][];
  const ids = rows.map((row) => row.map(({ ItemId }) => ItemId));
  expect(ids).toEqual([
    [11012001, 11012002, 11013001, 11014001],
    [11031001, 11041001],
  ]);
});

it("shows a badge in the hall after an hour, until the rewards are collected", async () => {
  const badge = hall.find("main.hall_main_view.top.:wid.idle_reward.inner:but.redpoint");
  const isShownAfter = async (minutes: number) => {
    hall.record.HookRewardManger.GoldGetRewardTime = ServerTime.getServerTime() - 60 * minutes;
    await hall.sync();
    await hall.play(1.1);
    return badge.active;
  };
  expect(await isShownAfter(58)).toBe(false);
  expect(await isShownAfter(61)).toBe(true);
  expect(await isShownAfter(0)).toBe(false);
});

it("counts down to the next extra reward", async () => {
  adStatus.leftTime = 90_000;
  const window = await openRewards();
  const title = window.extraTitle;
  const tap = () => hall.tap(window.extraButton.node);
  expect(title.text).toBe("Next Reward:\n1 Minutes");
  adStatus.leftTime = 3000;
  Notifier.trigger(GameEventType.GAME_DATA_IDLE_EXTRA);
  expect(title.text).toBe("Next Reward:\n3 Seconds");
  tap();
  expect(hall.takeRequests("Preview_Extra_Hook_Reward")).toEqual([]);
  // The time may run out while the browser tab is hidden.
  adStatus.leftTime = 0;
  await hall.play(1.1);
  expect(title.text).toBe("Extra reward");
  tap();
  tap();
  expect(hall.takeRequests("Preview_Extra_Hook_Reward")).toHaveLength(1);
  adStatus.cnt = 4;
  await hall.server.respond("Preview_Extra_Hook_Reward", { Code: 1 });
  window.onShow({ Rewards: {}, Count: 0 });
  expect(title.text).toBe("Today's limit reached");
  expect(window.extraButton.interactable).toBe(false);
  adStatus.cnt = 0;
  Notifier.trigger(GameEventType.ADSINFO_UPDATE, { id: 0, adsInfo: undefined });
  expect(window.extraButton.interactable, "available again on a new day").toBe(true);
});

it("animates its rewards on closing, and offers the extra reward if it wasn't requested yet", async () => {
  const flown = recordEvents(GameEventType.FlyItem);
  const window = await openRewards();
  window.onClickClose();
  const flights = flown.map(([flight]) => flight as { itemId: number; itemNum: number });
  expect(flights.map(({ itemId, itemNum }) => [itemId, itemNum])).toEqual([
    [COIN_ID, 5],
    [11012001, 2],
    [11012002, 3],
    [11013001, 1],
    [11014001, 4],
    [11031001, 1],
  ]);
  expect(hall.takeRequests("Preview_Extra_Hook_Reward")).toHaveLength(1);
  await hall.server.respond("Preview_Extra_Hook_Reward", { Code: 0, Rewards: { [COIN_ID]: 2280 } });
  const extra = await hall.findWindow<IdleExtraRewardWindow>("idle_extra_reward_window");
  expect(extra.coinCountLabel.text).toBe("2.28A");
});

it("gives an ad's reward, or shows why the ad has failed", async () => {
  const extra = await hall.openWindow<IdleExtraRewardWindow>("idle_extra_reward_window", { [COIN_ID]: 2280 });
  const tap = () => hall.tap(extra.node.find("window.btn_extra") as never);
  const btnClickEvent = vi.spyOn(ads, "btnClickEvent").mockRejectedValueOnce("i18n_11854");
  tap();
  await hall.play(0.3);
  expect(extra.isShow).toBe(true);
  expect(GameDataIdleReward.extraReward).toBeUndefined();

  btnClickEvent.mockResolvedValue({
    Rewards: [
      [12000101, 2],
      [COIN_ID, 2280],
    ],
  });
  const changes = recordEvents(GameEventType.GAME_DATA_IDLE_EXTRA);
  tap();
  tap();
  const window = await hall.findWindow<RewardShowWindow>("reward_show_window");
  expect(btnClickEvent.mock.calls).toEqual([[11], [11]]);
  expect(window.showParam).toMatchObject({
    specialItem: COIN_ID,
    rewards: [{ item: COIN_ID, count: 2280 }, { item: 12000101 }],
  });
  expect(changes).toHaveLength(1);
  window.close();
  expect(changes.length).toBe(2);
  expect(extra.isShow).toBe(false);
});

it("only opens after a longer absence, and reports to the popup queue in any case", async () => {
  const offers = recordEvents(GameEventType.POP_WINDOW_COLLECT);
  const collectOffersAfter = async (minutes: number) => {
    hall.record.HookRewardManger.GoldGetRewardTime = Math.floor(clock.now() / 1000) - minutes * 60;
    await hall.sync();
    offers.length = 0;
    Notifier.trigger(GameEventType.POP_WINDOW_START);
    return offers
      .map(([offer]) => offer as { type: string; show: boolean; popCallback(): void })
      .filter(({ type }) => type === "idle_reward");
  };
  expect(await collectOffersAfter(5)).toMatchObject([{ type: "idle_reward", show: false }]);
  const [offer] = await collectOffersAfter(5000);
  expect(offer.show).toBe(true);
  // The queue may call again before the response arrives.
  offer.popCallback();
  offer.popCallback();
  expect(hall.takeRequests("Get_Hook_Reward")).toHaveLength(1);
  await hall.server.respond("Get_Hook_Reward", { Code: 0, Rewards: REWARDS, Count: 19 });
  const window = await hall.findWindow<IdleRewardWindow>("idle_reward_window");
  // The server gives rewards for at most 720 minutes.
  expect(window.time.text).toBe("AFK for 720 minutes");
});

it("a window that opens by itself ignores taps until the player can have read it, unlike one that a tap opens", async () => {
  queuePopup("greeting", () => void GameDataIdleReward.getHookReward());
  await hall.play(1);
  queuePopup("greeting", () => {});
  await hall.server.respond("Get_Hook_Reward", { Code: 0, Rewards: REWARDS, Count: 19 });
  /** Whether the window still ignores taps 0.4 seconds after it has opened. */
  const ignoresTaps = async (name: ComponentName) => {
    await hall.waitUntil(() => ViewFactory.findView(name)[0]?.getMainComp()?.isShow);
    await hall.play(0.4);
    return ViewFactory.findView(name)[0].topBlock > 0;
  };
  expect(await ignoresTaps("idle_reward_window")).toBe(true);
  await hall.play(0.2);
  expect(ViewFactory.findView("idle_reward_window")[0].topBlock).toBe(0);
  ViewFactory.closeWindow("idle_reward_window");
  openWindow("mail_window");
  expect(await ignoresTaps("mail_window")).toBe(false);
});
