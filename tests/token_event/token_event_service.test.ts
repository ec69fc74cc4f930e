import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { EXPERIENCE_CRYSTAL_ID, GEM_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { purchaseEffects } from "#server/game/shop/purchase_effects";
import { createNewPlayer, sendRequest } from "../server/game/new_player";

let clock: ReturnType<typeof installFakeClock>;
let player: Player;
beforeEach(() => {
  clock = installFakeClock(Date.parse("2027-01-10T12:00:00"));
  player = createNewPlayer();
});
afterEach(() => clock.restore());

const getProgress = () => player.record.ActivityManager.GameTokenActMgr;
const claimReward = (RewardId: unknown) => sendRequest(player, "GetGameTokenProcessReward", { RewardId });

/** Runs the effects of a purchase in the store. */
function buy(content: string[]) {
  const product = { productId: "pack", content } as Parameters<(typeof purchaseEffects)[number]>[1];
  for (const effect of purchaseEffects) effect(player, product);
}

it("counts coins that are gained during the event, and rewards each tier once", () => {
  buy(["11011007:99", `${GEM_ID}:5`]);
  expect(getProgress().GameTokenNum).toBe(99);
  expect(claimReward(3).Code).toBe(Code.JustEnded);
  expect(claimReward(1)).toEqual({
    Code: Code.Ok,
    RewardId: 1,
    Items: { [GEM_ID]: 500, [EXPERIENCE_CRYSTAL_ID]: 10 },
  });
  expect(claimReward(1).Code).toBe(Code.AlreadyClaimed);
  expect(claimReward(2).Code).toBe(Code.Ok);
  expect(claimReward(7).Code).toBe(Code.IllegalParameter);
  expect(claimReward("x").Code).toBe(Code.IllegalParameter);
});

it("neither counts coins nor gives rewards outside the event", () => {
  buy(["11011007:99"]);
  clock.shiftWallClock(-60 * TIME_ONE_DAY_MSEC);
  buy(["11011007:99"]);
  expect(getProgress().GameTokenNum).toBe(99);
  expect(claimReward(1).Code).toBe(Code.JustEnded);
});

it("starts again with each run of the event, and mails unclaimed rewards", () => {
  buy(["11011007:99"]);
  claimReward(1);
  clock.shiftWallClock(14 * TIME_ONE_DAY_MSEC);
  sendRequest(player, "RefreshChapter");
  expect(getProgress().GameTokenNum).toBe(0);
  expect(getProgress().ProgressRewards.size).toBe(0);
  const mail = player.record.MailMgr.Mails.values().at(-1)?.MailRewards.values();
  expect(
    mail?.map(({ ItemId, Count }) => [ItemId, Count]),
    "only the unclaimed second reward",
  ).toEqual([[11080227, 1]]);
});
