import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC, TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import { give } from "#server/game/bag";
import { GEM_ID, TOKEN_COIN_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { settle } from "#server/game/settle";
import { createNewPlayer, sendRequest } from "../server/game/new_player";

const LIFE_CARD_TYPE = 1;
const WEEK_CARD_TYPE = 2;
const MONTH_CARD_TYPE = 3;
const GLOOP_CARD_TYPE = 100;

let player: Player;
let time: ReturnType<typeof installFakeClock>;
beforeEach(() => {
  time = installFakeClock();
  player = createNewPlayer();
  give(player.record, [{ itemId: TOKEN_COIN_ID, count: 100_000 }]);
});
afterEach(() => time.restore());

const buy = (name: string) =>
  sendRequest(player, "GameTokenBuyProduct", { ProductId: `H5_P20551_${name}` }).Code;
const claim = (typeId: unknown) => sendRequest(player, "Get_Privilege_Rewards", { typeId });
const getCards = () => player.record.PrivilegeMgr;

it("rewards the owner of a card once a day", () => {
  expect(claim(MONTH_CARD_TYPE).Code).toBe(Code.NotServed);
  expect(buy("MonthCard")).toBe(Code.Ok);
  expect(claim(MONTH_CARD_TYPE)).toMatchObject({ Code: Code.Ok, Rewards: { [GEM_ID]: 2000 } });
  // The card's ID is 2, which is the type of the weekly card.
  expect(claim(MONTH_CARD_TYPE).Code).toBe(Code.AlreadyClaimed);
  expect(claim(2).Code).toBe(Code.NotServed);
  expect(claim("x").Code).toBe(Code.IllegalParameter);
  time.advance(TIME_ONE_DAY_MSEC);
  expect(claim(MONTH_CARD_TYPE).Code).toBe(Code.Ok);
});

it("grants a card's bonuses until its days are over", () => {
  const coins = player.record.CoinAdditionProp.Value;
  buy("WeekCard");
  expect(player.record.CoinAdditionProp.Value).toBeCloseTo(coins + 2);
  const days = Array.from({ length: 8 }, () => {
    const { Code } = claim(WEEK_CARD_TYPE);
    time.advance(TIME_ONE_DAY_MSEC);
    return Code;
  });
  expect(days).toEqual([Code.Ok, Code.Ok, Code.Ok, Code.Ok, Code.Ok, Code.Ok, Code.Ok, Code.NotServed]);
  settle(player);
  expect(player.record.CoinAdditionProp.Value).toBeCloseTo(coins);

  buy("WeekCard");
  const end = getCards().get(WEEK_CARD_TYPE)?.ExpirtionTime ?? 0;
  expect(claim(WEEK_CARD_TYPE).Code).toBe(Code.Ok);
  expect(buy("WeekCard")).toBe(Code.Ok);
  expect(claim(WEEK_CARD_TYPE).Code).toBe(Code.AlreadyClaimed);
  expect(getCards().get(WEEK_CARD_TYPE)?.ExpirtionTime).toBe(end + 7 * TIME_ONE_DAY_SEC);
});

it("sells the lifetime card once, and gives the rewards of the gloop draws' card three times", () => {
  expect(buy("LifeCard")).toBe(Code.Ok);
  expect(buy("LifeCard")).toBe(Code.SoldOut);
  expect(getCards().get(LIFE_CARD_TYPE)?.ExpirtionTime).toBe(-1);
  buy("GloopCard");
  const codes = Array.from({ length: 4 }, () => {
    const { Code } = claim(GLOOP_CARD_TYPE);
    time.advance(TIME_ONE_DAY_MSEC);
    return Code;
  });
  expect(codes).toEqual([Code.Ok, Code.Ok, Code.Ok, Code.AlreadyClaimed]);
  expect(getCards().get(GLOOP_CARD_TYPE)?.LeftRewardCnt).toBe(0);
});

it("gives the daily specials to the owner of the bundle for seven days", () => {
  const SMALL_SPECIAL_ID = 41;
  const OTHER_SET_SPECIAL_ID = 45;
  const claimSpecialGift = (Id: unknown) => sendRequest(player, "TakeDaily", { Id }).Code;
  expect(claimSpecialGift(SMALL_SPECIAL_ID)).toBe(Code.NotServed);
  expect(buy("MR60")).toBe(Code.Ok);
  expect(buy("MR60")).toBe(Code.SoldOut);
  expect(claimSpecialGift(SMALL_SPECIAL_ID)).toBe(Code.Ok);
  expect(claimSpecialGift(SMALL_SPECIAL_ID)).toBe(Code.AlreadyClaimed);
  expect(claimSpecialGift(OTHER_SET_SPECIAL_ID)).toBe(Code.NotServed);
  expect(claimSpecialGift(null)).toBe(Code.IllegalParameter);
  for (let day = 2; day <= 7; day++) {
    time.advance(TIME_ONE_DAY_MSEC);
    expect(claimSpecialGift(SMALL_SPECIAL_ID)).toBe(Code.Ok);
  }
  time.advance(TIME_ONE_DAY_MSEC);
  expect(claimSpecialGift(SMALL_SPECIAL_ID)).toBe(Code.NotServed);
  expect(buy("MR60")).toBe(Code.Ok);
});

it("unlocks one gift for each day with enough payments", () => {
  const claimGift = (Id: number) => sendRequest(player, "TakeAccumulate", { Id }).Code;
  const { accumulateMgr } = player.record;
  buy("MR01");
  expect(accumulateMgr.payDays).toBe(0);
  expect(claimGift(1)).toBe(Code.IllegalParameter);
  buy("MR06");
  buy("MonthCard");
  expect(accumulateMgr.payDays).toBe(1);
  expect(claimGift(1)).toBe(Code.Ok);
  expect(claimGift(1)).toBe(Code.AlreadyClaimed);
  expect(claimGift(2)).toBe(Code.IllegalParameter);
  for (let step = 2; step <= 15; step++) {
    time.advance(TIME_ONE_DAY_MSEC);
    buy("MR06");
    expect(claimGift(step)).toBe(Code.Ok);
  }
  // After its 15 steps, the last round starts again.
  for (const first of [16, 16]) {
    time.advance(TIME_ONE_DAY_MSEC);
    for (let step = 0; step < 15; step++) {
      expect(buy("MR06")).toBe(Code.Ok);
      expect(claimGift(first + step)).toBe(Code.Ok);
      time.advance(TIME_ONE_DAY_MSEC);
    }
  }
});

it("counts days with payments toward the next round if the last gift is claimed late", () => {
  const claimGift = (Id: number) => sendRequest(player, "TakeAccumulate", { Id }).Code;
  for (let day = 1; day <= 16; day++) {
    buy("MR06");
    if (day < 16) time.advance(TIME_ONE_DAY_MSEC);
  }
  const gifts = Array.from({ length: 15 }, (_, step) => claimGift(step + 1));
  time.advance(TIME_ONE_DAY_MSEC);
  expect([...new Set(gifts), claimGift(16), claimGift(17)]).toEqual([
    Code.Ok,
    Code.Ok,
    Code.IllegalParameter,
  ]);
});
