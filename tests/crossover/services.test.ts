import { beforeEach, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import { GameEntity } from "#scripts/entity/game_entity";
import { HIDDEN_VERSION } from "#scripts/game_data/rules/crossover_rules";
import { getOrCreateStack } from "#server/game/bag";
import { parseDateMs } from "#server/game/days";
import { createPlayer } from "#server/game/new_player";
import type { Player } from "#server/game/player";
import type { Players } from "#server/game/players";
import { advanceQuests } from "#server/game/quest_progress";
import { seedRandom } from "#server/game/random";
import { Code } from "#server/game/request_error";
import { settle, startDayIfDue } from "#server/game/settle";
import { sendRequest } from "../server/game/new_player";
import { createEmptyWorld } from "../support/create_empty_world";

const COUPON_ID = 11015003;
/** A card of the current theme, which is the set of cards that this run of the event uses. */
const CARD_TWO_ID = 201;
const HUNT_GIFT_ID = 12;
const UNCLAIMED_MAIL_ID = 6;
const LOGIN_QUEST_ID = 51032001;
const SUMMON_QUEST_ID = 51032004;
const INVITATION_QUEST_ID = 51026007;

const setTime = (text: string) => void vi.spyOn(clock, "now").mockReturnValue(parseDateMs(text));

let players: Players;
let [anna, ben]: Player[] = [];

function createPlayerNamed(id: number, nick: string) {
  const player = createPlayer(players, id);
  player.record.StringPropMgr.nick = nick;
  player.record.MaxProgress = 220301011;
  startDayIfDue(player);
  settle(player);
  return player;
}

beforeEach(() => {
  vi.restoreAllMocks();
  seedRandom(3);
  setTime("2026-12-30 09:00:00");
  players = createEmptyWorld();
  anna = createPlayerNamed(7, "Anna");
  ben = createPlayerNamed(8, "i18n_27, (Ben)");
});

const getCardCounts = ({ record }: Player, id = CARD_TWO_ID) => {
  const { Count, Normal, Star, CDK } = record.LinkageCardMgr.BagManager.get(id) ?? {};
  return [Count, Normal, Star, CDK];
};

function setCardCounts({ record }: Player, Normal: number, Star = 0) {
  const card = Object.assign(new GameEntity.GameLinkageCardItem(), { Count: Normal + Star, Normal, Star });
  record.LinkageCardMgr.BagManager.add(CARD_TWO_ID, card);
}

/** Returns the number of coupons in each mail with unclaimed rewards. */
const getMailedCoupons = ({ record }: Player) =>
  record.MailMgr.Mails.values()
    .filter(({ ConfId }) => ConfId === UNCLAIMED_MAIL_ID)
    .flatMap(({ MailRewards }) => MailRewards.get(COUPON_ID)?.Count ?? []);

it("coupons draw cards of the next theme, too", () => {
  getOrCreateStack(anna.record, COUPON_ID).Count = 2;
  setTime("2027-01-26 09:00:00");
  settle(anna);
  expect([COUPON_ID, 11015001].map((id) => getOrCreateStack(anna.record, id).Count)).toEqual([0, 2]);
  expect(sendRequest(anna, "LinkageCardDraw", { Version: 1 }).Code).toBe(Code.Ok);
  expect(getOrCreateStack(anna.record, 11015001).Count).toBe(1);
});

it("a coupon draws one to four cards of the theme", () => {
  expect(sendRequest(anna, "LinkageCardDraw", { Version: 3 }).Code).not.toBe(Code.Ok);
  getOrCreateStack(anna.record, COUPON_ID).Count = 60;
  expect(sendRequest(anna, "LinkageCardDraw", { Version: 1 }).Code).not.toBe(Code.Ok);
  const draws = Array.from(
    { length: 60 },
    () => sendRequest(anna, "LinkageCardDraw", { Version: 3 }).Rewards,
  );
  expect([...new Set(draws.map((cards) => cards.length))].sort()).toEqual([1, 2, 3, 4]);
  const annasCards = anna.record.LinkageCardMgr.BagManager.values();
  const sum = (field: "Count" | "Normal" | "Star") => annasCards.reduce((all, card) => all + card[field], 0);
  expect(sum("Count")).toEqual(draws.flat().length);
  expect(sum("Normal") + sum("Star")).toEqual(draws.flat().length);
  expect(anna.record.LinkageCardMgr.BagManager.keys().every((id) => Number(id) > 200)).toBe(true);
  expect(getOrCreateStack(anna.record, COUPON_ID).Count).toBe(0);
});

it("the themes alternate, and the same coupons draw cards of each", () => {
  const themes = ["2027-01-26", "2027-03-23", "2027-05-18", "2029-08-01"].map((date) => {
    setTime(`${date} 12:00:00`);
    getOrCreateStack(anna.record, COUPON_ID).Count = 1;
    return [1, 2, 3].filter((Version) => sendRequest(anna, "LinkageCardDraw", { Version }).Code === 0);
  });
  expect(themes).toEqual([[1], [2], [3], [2]]);
});

it("a spare card goes to the first player who sends its code", () => {
  setCardCounts(anna, 1);
  expect(sendRequest(anna, "LinkageCardGetCDK", { CardId: CARD_TWO_ID }).Code).not.toBe(Code.Ok);
  setCardCounts(anna, 1, 1);
  const { CardCDK } = sendRequest(anna, "LinkageCardGetCDK", { CardId: CARD_TWO_ID });
  expect(CardCDK).toMatch(/^DA#[A-Z2-9]{11,16}$/);
  expect(sendRequest(anna, "LinkageCardGetCDK", { CardId: CARD_TWO_ID }).CardCDK).toBe(CardCDK);
  // Only a plain copy is offered, never the starred one.
  expect(getCardCounts(anna)).toEqual([1, 0, 1, CardCDK]);

  for (const wrong of ["DA#AAAAAAAAAAAAAAAA", "__proto__", 7])
    expect(sendRequest(ben, "LinkageCardUseCDK", { CardCDK: wrong }).Code).not.toBe(Code.Ok);
  expect(sendRequest(ben, "LinkageCardUseCDK", { CardCDK })).toEqual({ Code: Code.Ok, CardId: CARD_TWO_ID });
  expect(getCardCounts(anna)).toEqual([1, 0, 1, ""]);
  expect(getCardCounts(ben)).toEqual([1, 1, 0, ""]);
  const getRecords = ({ record }: Player) =>
    record.LinkageCardMgr.Records.values().map((move) => [move.RecordType, move.TargetPlayerName, move.Ver]);
  expect(getRecords(anna)).toEqual([[1, "i18n_27, (Ben)", "6_4"]]);
  expect(getRecords(ben)).toEqual([[2, "Anna", "6_4"]]);
  expect(sendRequest(ben, "LinkageCardUseCDK", { CardCDK }).Code).not.toBe(Code.Ok);
});

it("the record of a gift is shown in every theme", () => {
  for (const date of ["2026-12-30", "2027-01-26", "2027-03-23"]) {
    setTime(`${date} 12:00:00`);
    setCardCounts(anna, 2);
    const { CardCDK } = sendRequest(anna, "LinkageCardGetCDK", { CardId: CARD_TWO_ID });
    expect(sendRequest(ben, "LinkageCardUseCDK", { CardCDK }).Code).toBe(Code.Ok);
  }
  const themes = ben.record.LinkageCardMgr.Records.values().map(({ Ver }) => Ver);
  expect(new Set(themes).size).toBe(3);
  expect(themes.includes(HIDDEN_VERSION)).toBe(false);
});

it("players who send the code of their own card keep the card", () => {
  for (const [plain, starred] of [
    [2, 0],
    [0, 2],
  ]) {
    setCardCounts(anna, plain, starred);
    const { CardCDK } = sendRequest(anna, "LinkageCardGetCDK", { CardId: CARD_TWO_ID });
    sendRequest(anna, "LinkageCardUseCDK", { CardCDK });
    expect(getCardCounts(anna)).toEqual([2, plain, starred, ""]);
  }
  expect(anna.record.LinkageCardMgr.Records.keys()).toEqual([]);
});

it("a player has one inviter, who must be another player", () => {
  const bind = (player: Player, BindPlayerUid: unknown) =>
    sendRequest(player, "Bind_Invite_Data", { BindPlayerUid }).Code;
  const refused = [
    bind(ben, 8),
    bind(ben, 99),
    bind(ben, "7x"),
    bind(ben, 900_000_001),
    bind(createPlayer(players, 9), 7),
  ];
  expect(refused).not.toContain(0);
  expect(bind(ben, 7)).toBe(Code.Ok);
  expect(bind(ben, 7)).toBeGreaterThan(0);
  expect(bind(anna, 8)).toBeGreaterThan(0);
  expect(sendRequest(ben, "Reftresh_Linkage_Card_Task").BindPlayerUid).toBe(7);
  expect(Object.keys(sendRequest(anna, "Get_Invite_Friends").Friends)).toEqual(["8"]);
  expect(anna.record.GameSimpleTaskManager.get(INVITATION_QUEST_ID)?.count).toBe(1);
});

it("a player who was offline when a friend named them as inviter is rewarded in the next week", () => {
  sendRequest(ben, "Bind_Invite_Data", { BindPlayerUid: 7 });
  setTime("2027-01-05 09:00:00");
  startDayIfDue(anna);
  expect(anna.record.GameSimpleTaskManager.get(INVITATION_QUEST_ID)?.count).toBe(0);
  expect(getMailedCoupons(anna)).toEqual([5]);
});

it("the event's quests come and go with it, and unclaimed rewards are mailed", () => {
  const count = (id: number) => anna.record.GameSimpleTaskManager.get(id)?.count;
  expect(count(LOGIN_QUEST_ID)).toBe(1);
  advanceQuests(anna.record, "all_summon", 35);
  setTime("2026-12-31 09:00:00");
  startDayIfDue(anna);
  expect(count(LOGIN_QUEST_ID)).toBe(1);
  expect(count(SUMMON_QUEST_ID)).toBe(0);
  advanceQuests(anna.record, "all_summon", 35);

  setTime("2031-01-02 09:00:00");
  settle(anna);
  expect(count(SUMMON_QUEST_ID)).toBeUndefined();
  expect(getMailedCoupons(anna)).not.toEqual([]);
  const lateRequests = [
    sendRequest(anna, "LinkageCardDraw", { Version: 3 }),
    sendRequest(anna, "ExchangeItem", { ExchangeId: HUNT_GIFT_ID, ExchangeCount: 1 }),
  ];
  expect(lateRequests.map(({ Code }) => Code)).toEqual([Code.JustEnded, Code.JustEnded]);
});
