import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { give } from "#server/game/bag";
import { GEM_ID, TOKEN_COIN_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { advanceQuests } from "#server/game/quest_progress";
import { Code } from "#server/game/request_error";
import { purchaseEffects } from "#server/game/shop/purchase_effects";
import { GUILD_MEDAL_ID, PASS_EXPERIENCE_ID } from "../../support/items";
import { createNewPlayer, sendRequest } from "./new_player";

const UNCLAIMED_MAIL_ID = 6;
/** The first quest of the thirty-day event. */
const DRAW_QUEST_ID = 51081001;

let clock: ReturnType<typeof installFakeClock>;
let player: Player;
beforeEach(() => {
  clock = installFakeClock(Date.parse("2027-01-10T12:00:00"));
  player = createNewPlayer();
  player.record.MaxProgress = 220103011;
});
afterEach(() => clock.restore());

const getRewardMails = () =>
  player.record.MailMgr.Mails.values().filter(({ ConfId }) => ConfId === UNCLAIMED_MAIL_ID);

/** Returns the contents of the mails about unclaimed rewards: counts by item ID. */
const getMailContents = () =>
  getRewardMails().map(({ MailRewards }) =>
    Object.fromEntries(MailRewards.values().map(({ ItemId, Count }) => [ItemId, Count])),
  );

function buy(us_price: number, content: string[]) {
  const product = { productId: "pack", content, us_price } as Parameters<(typeof purchaseEffects)[number]>[1];
  for (const effect of purchaseEffects) effect(player, product);
}

const advanceDays = (days: number) => {
  clock.advance(days * TIME_ONE_DAY_MSEC);
  sendRequest(player, "VipFlag");
};

it.each([
  ["tiers of the token event", 14, () => buy(0, [`${TOKEN_COIN_ID}:99`]), { 11080226: 1, 11080227: 1 }],
  ["steps of the recharge week", 7, () => buy(5, []), { [GEM_ID]: 3000 }],
  [
    "steps of the week pass",
    7,
    () => Object.assign(player.record.WeekBattlePassMgr, { Score: 1 }),
    { [GEM_ID]: 500 },
  ],
  [
    "points of the guild war",
    7,
    () => advanceQuests(player.record, "gvg_score", 100),
    { [GUILD_MEDAL_ID]: 50 },
  ],
  ["quests of the draw week", 7, () => advanceQuests(player.record, "all_summon", 35), { [GEM_ID]: 200 }],
  [
    "quests of a new player's week",
    7,
    () => advanceQuests(player.record, "role_draw_all", 10),
    { [GEM_ID]: 500 },
  ],
  ["quests of the thirty days", 30, () => advanceQuests(player.record, "all_summon", 350), { [GEM_ID]: 300 }],
  [
    "levels of the season",
    30,
    () => give(player.record, [{ itemId: PASS_EXPERIENCE_ID, count: 20 }]),
    { [GEM_ID]: 200, 12000108: 1 },
  ],
])("mails unclaimed rewards once: %s", (_what, days, reach, expected) => {
  reach();
  sendRequest(player, "VipFlag");
  expect(getMailContents()).toEqual([]);
  advanceDays(days + 1);
  expect(getMailContents()).toContainEqual(expected);
  const sent = getMailContents().length;
  advanceDays(1);
  expect(getMailContents()).toHaveLength(sent);
});

it("starts each draw week with the first round", () => {
  sendRequest(player, "VipFlag");
  player.record.SummonWeekManager.ShowCount = 2;
  advanceDays(8);
  expect(player.record.SummonWeekManager.ShowCount).toBe(0);
});

it("refuses claims for an event that is over", () => {
  const claim = () => sendRequest(player, "TaskGetReward", { TaskId: DRAW_QUEST_ID }).Code;
  advanceQuests(player.record, "all_summon", 700);
  expect(claim()).toBe(Code.Ok);
  advanceDays(31);
  expect(claim()).toBe(Code.NotServed);
  expect(sendRequest(player, "TaskGetReward", { TaskId: DRAW_QUEST_ID + 1 }).Code).toBe(Code.NotServed);
});
