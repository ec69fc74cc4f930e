import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC, TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import { give } from "#server/game/bag";
import { GEM, TOKEN_COIN } from "#server/game/items";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { settle } from "#server/game/settle";
import { createNewPlayer, sendRequest } from "../server/game/new_player";

const LIFE = 1;
const WEEK = 2;
const MONTH = 3;
const GLOOP = 100;

let player: Player;
let time: ReturnType<typeof installFakeClock>;
beforeEach(() => {
  time = installFakeClock();
  player = createNewPlayer();
  give(player.record, [{ itemId: TOKEN_COIN, count: 100_000 }]);
});
afterEach(() => time.restore());

const buy = (name: string) =>
  sendRequest(player, "GameTokenBuyProduct", { ProductId: `H5_P20551_${name}` }).Code;
const claim = (typeId: unknown) => sendRequest(player, "Get_Privilege_Rewards", { typeId });
const cards = () => player.record.PrivilegeMgr;

it("rewards the owner of a card once a day", () => {
  expect(claim(MONTH).Code).toBe(Code.NotServed);
  expect(buy("MonthCard")).toBe(Code.Ok);
  expect(claim(MONTH)).toMatchObject({ Code: Code.Ok, Rewards: { [GEM]: 2000 } });
  // The card's ID is 2, which is the type of the weekly card.
  expect(claim(MONTH).Code).toBe(Code.AlreadyClaimed);
  expect(claim(2).Code).toBe(Code.NotServed);
  expect(claim("x").Code).toBe(Code.IllegalParameter);
  time.advance(TIME_ONE_DAY_MSEC);
  expect(claim(MONTH).Code).toBe(Code.Ok);
});

it("grants a card's bonuses until its days are over", () => {
  const coins = player.record.CoinAdditionProp.Value;
  buy("WeekCard");
  expect(player.record.CoinAdditionProp.Value).toBeCloseTo(coins + 2);
  const days = Array.from({ length: 8 }, () => {
    const { Code } = claim(WEEK);
    time.advance(TIME_ONE_DAY_MSEC);
    return Code;
  });
  expect(days).toEqual([Code.Ok, Code.Ok, Code.Ok, Code.Ok, Code.Ok, Code.Ok, Code.Ok, Code.NotServed]);
  settle(player);
  expect(player.record.CoinAdditionProp.Value).toBeCloseTo(coins);

  buy("WeekCard");
  const end = cards().get(WEEK)?.ExpirtionTime ?? 0;
  expect(claim(WEEK).Code).toBe(Code.Ok);
  expect(buy("WeekCard")).toBe(Code.Ok);
  expect(claim(WEEK).Code).toBe(Code.AlreadyClaimed);
  expect(cards().get(WEEK)?.ExpirtionTime).toBe(end + 7 * TIME_ONE_DAY_SEC);
});

it("sells the lifetime card once, and gives the rewards of the gloop draws' card three times", () => {
  expect([buy("LifeCard"), buy("LifeCard")]).toEqual([Code.Ok, Code.SoldOut]);
  expect(cards().get(LIFE)?.ExpirtionTime).toBe(-1);
  buy("GloopCard");
  const codes = Array.from({ length: 4 }, () => {
    const { Code } = claim(GLOOP);
    time.advance(TIME_ONE_DAY_MSEC);
    return Code;
  });
  expect([codes, cards().get(GLOOP)?.LeftRewardCnt]).toEqual([
    [Code.Ok, Code.Ok, Code.Ok, Code.AlreadyClaimed],
    0,
  ]);
});

it("gives the daily specials to the owner of the bundle for seven days", () => {
  const SMALL = 41;
  const OF_OTHER_SET = 45;
  const take = (Id: unknown) => sendRequest(player, "TakeDaily", { Id }).Code;
  expect(take(SMALL)).toBe(Code.NotServed);
  expect([buy("MR60"), buy("MR60")]).toEqual([Code.Ok, Code.SoldOut]);
  expect(take(SMALL)).toBe(Code.Ok);
  expect(take(SMALL)).toBe(Code.AlreadyClaimed);
  expect(take(OF_OTHER_SET)).toBe(Code.NotServed);
  expect(take(null)).toBe(Code.IllegalParameter);
  for (let day = 2; day <= 7; day++) {
    time.advance(TIME_ONE_DAY_MSEC);
    expect(take(SMALL)).toBe(Code.Ok);
  }
  time.advance(TIME_ONE_DAY_MSEC);
  expect([take(SMALL), buy("MR60")]).toEqual([Code.NotServed, Code.Ok]);
});

it("unlocks one gift for each day with enough payments", () => {
  const take = (Id: number) => sendRequest(player, "TakeAccumulate", { Id }).Code;
  const { accumulateMgr } = player.record;
  buy("MR01");
  expect([accumulateMgr.payDays, take(1)]).toEqual([0, Code.IllegalParameter]);
  buy("MR06");
  buy("MonthCard");
  expect(accumulateMgr.payDays).toBe(1);
  expect(take(1)).toBe(Code.Ok);
  expect(take(1)).toBe(Code.AlreadyClaimed);
  expect(take(2)).toBe(Code.IllegalParameter);
  for (let step = 2; step <= 15; step++) {
    time.advance(TIME_ONE_DAY_MSEC);
    buy("MR06");
    expect(take(step)).toBe(Code.Ok);
  }
  // After its 15 steps, the last round starts again.
  for (const first of [16, 16]) {
    time.advance(TIME_ONE_DAY_MSEC);
    for (let step = 0; step < 15; step++) {
      expect([buy("MR06"), take(first + step)]).toEqual([Code.Ok, Code.Ok]);
      time.advance(TIME_ONE_DAY_MSEC);
    }
  }
});

it("counts days with payments toward the next round if the last gift is claimed late", () => {
  const take = (Id: number) => sendRequest(player, "TakeAccumulate", { Id }).Code;
  for (let day = 1; day <= 16; day++) {
    buy("MR06");
    if (day < 16) time.advance(TIME_ONE_DAY_MSEC);
  }
  const gifts = Array.from({ length: 15 }, (_, step) => take(step + 1));
  time.advance(TIME_ONE_DAY_MSEC);
  expect([...new Set(gifts), take(16), take(17)]).toEqual([Code.Ok, Code.Ok, Code.IllegalParameter]);
});
