import { afterEach, beforeAll, beforeEach, expect, it, vi } from "vitest";
import { FrameEvent, type ViewRequest } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import type { PopUpOffer } from "#scripts/global/definitions/event_payloads";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { BattlePassData } from "#scripts/offers/battle_pass/battlepass_data";
import { type OpenGame, openGame } from "../support/open_game";

const OLD_THEME_ID = 1;
const NEW_THEME_ID = 12;
const LAST_THEME_ID = 20;
const BUY_WINDOW = "battlepass_buy_pop_window";

const listener = {};
let game: OpenGame;
beforeAll(async () => void (await openGame()), 60_000);
afterEach(() => Notifier.ignoreScope(listener));
beforeEach(async () => {
  vi.restoreAllMocks();
  game = await openGame();
  SystemInfo.unLockAll = true;
  await game.logIn(new GameEntity.GamePlayer());
});

interface Season {
  theme?: number;
  level?: number;
  count?: number;
  /** Number of days since the season began. */
  days?: number;
  owned?: number[];
}

/** Puts the player into a season. */
function startSeason({ theme = NEW_THEME_ID, level = 1, count = 0, days = 0, owned = [] }: Season) {
  const { BattlePassMgr: pass, BagManager: bag } = GameDataPlayer.getGamePlayer();
  const { lockItem = 0 } = ConfigLoad.BattlePassBaseConfigData.getOne(theme) ?? {};
  pass.BattlePassId = theme;
  pass.StartTime = ServerTime.getServerTimeMS() - days * TIME_ONE_DAY_MSEC - 1000;
  pass.EndTime = pass.StartTime + 30 * TIME_ONE_DAY_MSEC;
  const experience = new GameEntity.GameGoods();
  pass.Exps.add(lockItem, Object.assign(experience, { ID: lockItem, Level: level, Count: count }));
  for (const ItemId of owned) bag.add(ItemId, Object.assign(new GameEntity.GameItem(), { ItemId, Count: 1 }));
  BattlePassData.initData();
  return pass;
}

const getLevelState = (level: number) => BattlePassData.getBpRewardDataList()[level - 1];

/** Starts recording which windows are requested. */
function recordRequests() {
  const events: ViewRequest[] = [];
  Notifier.listen(FrameEvent.VIEW_EVENT, (request) => events.push(request), listener);
  return events;
}

it("fills the bar from halfway through one level to halfway through the next", () => {
  const cases: [level: number, count: number, row: number, pro: number][] = [
    [12, 15, 13, 0.25],
    [12, 15, 12, 1],
    [12, 15, 11, 1],
    [12, 15, 14, 0],
    [12, 5, 12, 0.75],
    [12, 5, 13, 0],
    [30, 3, 30, 1],
  ];
  for (const [level, count, row, pro] of cases) {
    startSeason({ level, count });
    expect(getLevelState(row).pro, `${level}+${count}: ${row}`).toBe(pro);
  }
});

it("counts the rewards that the player's passes unlock, on two tracks or three", () => {
  const countClaimableRewards = () =>
    BattlePassData.getBpRewardDataList().reduce(
      (sum, state) => sum + BattlePassData.countClaimableRewards(state),
      0,
    );
  startSeason({ theme: OLD_THEME_ID, level: 2 });
  expect(BattlePassData.isSenorBattlePass()).toBe(false);
  expect(getLevelState(1).claims).toEqual([1, 1]);
  expect(countClaimableRewards()).toBe(2);
  const pass = startSeason({ level: 2 });
  expect(getLevelState(2).claims).toEqual([1, 1, 1]);
  expect(getLevelState(3).claims).toEqual([0, 0, 0]);
  expect(countClaimableRewards()).toBe(2);
  pass.BattlePassItems.add(1201, Object.assign(new GameEntity.BattlePassItem(), { Normal: 1 }));
  startSeason({ level: 2, owned: [11091012] });
  expect(getLevelState(1).claims).toEqual([2, 1, 1]);
  expect(countClaimableRewards()).toBe(3);
  expect(BattlePassData.isRewardRed()).toBe(true);
  expect(BattlePassData.getRewardClaimStateById(-1).claims).toEqual([0, 0, 0]);
});

it("doesn't announce an old purchase of a pass at login", () => {
  const tip = vi.spyOn(GF, "showTip");
  startSeason({ owned: [11091012] });
  GameDataPlayer.handleGameData();
  expect(tip).not.toHaveBeenCalled();
});

it("grants extra rewards for experience after the last level", () => {
  const isClaimable = (level: number, count: number, extraCount: number) => {
    startSeason({ level, count }).extraCount = extraCount;
    return BattlePassData.isRewardExtra();
  };
  expect(isClaimable(29, 19, 0)).toBe(false);
  expect(isClaimable(30, 19, 0)).toBe(false);
  expect(isClaimable(30, 20, 49)).toBe(true);
  expect(isClaimable(30, 20, 50)).toBe(false);
  expect(BattlePassData.getExtraRewardData()).toEqual({
    reward: { itemId: 12000110, count: 1 },
    maxExp: 20,
    curExp: 20,
    txt: "i18n_1012(30,20,50)",
    maxReward: 50,
    claimed: 50,
  });
});

it("opens a window at login for each pass that is still for sale", () => {
  const offers: PopUpOffer[] = [];
  Notifier.listen(GameEventType.POP_WINDOW_COLLECT, (offer) => offers.push(offer), listener);
  const collectOffer = (season: Season) => {
    startSeason(season);
    Notifier.trigger(GameEventType.POP_WINDOW_START);
    return offers.findLast(({ type }) => type === "battlepass") as PopUpOffer;
  };
  expect(collectOffer({ theme: OLD_THEME_ID }).show).toBe(true);
  expect(collectOffer({ theme: OLD_THEME_ID, owned: [11091001] }).show).toBe(false);
  const opened = recordRequests();
  collectOffer({ theme: LAST_THEME_ID }).popCallback();
  const offer = collectOffer({ theme: LAST_THEME_ID, owned: [11091020] });
  offer.popCallback();
  expect([offer.show, ...opened.map(({ name, param }) => [name, param])]).toEqual([
    true,
    ...[1, 2, 2].map((pass) => [BUY_WINDOW, pass]),
  ]);
  SystemInfo.closebattlepass = 1;
  expect(collectOffer({ theme: LAST_THEME_ID }).show).toBe(false);
  expect(BattlePassData.canShowEntrance()).toBe(false);
});

it("presents a season once, and offers its passes on certain days, at most once a day", () => {
  const key = `${GameDataPlayer.getGamePlayer().PlayerUid}isOpenBuyBp${NEW_THEME_ID}`;
  core.Storage.removeItem(key);
  core.Storage.removeItem(`${GameDataPlayer.getGamePlayer().PlayerUid}isOpenTitleBp${NEW_THEME_ID}`);
  const opened = recordRequests();
  const readState = (days: number) => {
    startSeason({ days });
    BattlePassData.isNeedPopTitleWindow();
    return [opened.splice(0).map(({ name }) => name), core.Storage.getItem(key, "")];
  };
  expect(readState(1)).toEqual([["battlepass_role_pop_window"], ""]);
  expect(readState(1)).toEqual([[BUY_WINDOW], "2"]);
  expect(readState(1)).toEqual([[], "2"]);
  expect(readState(3)).toEqual([[], "2"]);
  expect(readState(2)).toEqual([[BUY_WINDOW], "2,3"]);
});

it("knows whether there is a newer season, and works without a season", () => {
  vi.spyOn(console, "error").mockReturnValue(undefined);
  startSeason({ theme: OLD_THEME_ID });
  expect(BattlePassData.isLatestPass()).toBe(false);
  startSeason({ theme: NEW_THEME_ID });
  expect(BattlePassData.isLatestPass()).toBe(true);
  // After the last theme, the first one follows at the end of the season.
  const [december, september] = ["2026-12-23", "2027-09-05"].map((date) => Date.parse(date));
  game.clock.shiftWallClock(september - december);
  startSeason({ theme: LAST_THEME_ID });
  expect(BattlePassData.isLatestPass()).toBe(true);
  expect(BattlePassData.getNextIconPath()).toBe("battlepass/themes/theme1/bpIcon1");
  game.clock.shiftWallClock(december - september);
  startSeason({ theme: 99 });
  expect(BattlePassData.getBpCurCfg()).toBe(null);
  expect(BattlePassData.getBpRewardDataList()).toEqual([]);
  expect(BattlePassData.getBpLevel()).toBe(1);
  expect(BattlePassData.isBuyBattlePass()).toBe(false);
  expect(BattlePassData.canShowEntrance()).toBe(false);
  expect(BattlePassData.getIconPath()).toBe("");
  expect(BattlePassData.getThemePopWindData(1)).toBe(null);
  startSeason({});
});

it("reports the purchase of a pass, but no other change in the bag", async () => {
  startSeason({ theme: OLD_THEME_ID, level: 1 });
  const bought = vi.fn();
  Notifier.listen(GameEventType.BATTLEPASS_BUY_ITEM, bought, listener);
  Notifier.trigger(GameEventType.GAME_DATA_USER, { itemId: 0, itemType: 0 });
  expect(bought).not.toHaveBeenCalled();
  Notifier.trigger(GameEventType.GAME_DATA_USER, { itemId: 11091001, itemType: 1 });
  expect(bought).toHaveBeenCalledOnce();
});
