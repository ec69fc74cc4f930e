import { readFileSync } from "node:fs";
import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import {
  TIME_ONE_DAY_MSEC,
  TIME_ONE_HOUR_MSEC,
  TIME_ONE_MIN_MSEC,
} from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import { countPurchasesLeft } from "#scripts/game_data/rules/possessions";
import { unpack } from "#scripts/protocol/message_pack";
import { countItem, getOrCreateStack, give, pay } from "#server/game/bag";
import { COIN_ID, GEM_ID } from "#server/game/items";
import { sendMail } from "#server/game/mail";
import { advanceQuests } from "#server/game/quest_progress";
import { seedRandom } from "#server/game/random";
import { Code, RequestError } from "#server/game/request_error";
import { settle, startDayIfDue } from "#server/game/settle";
import { tables } from "#server/game/tables";
import { isUnlocked } from "#server/game/unlocks";
import { setMainProgress } from "../../gear/game_with_gear";
import { createNewPlayer, openSummons, sendRequest } from "./new_player";

/** Coins per minute at the first stage, with the bonus of the first VIP level. */
const COINS_PER_MINUTE = 110 * 1.05;

/** Noon on a Wednesday. */
const NOON_MS = new Date(2026, 11, 23, 12).getTime();

let clock: ReturnType<typeof installFakeClock>;
beforeEach(() => {
  clock = installFakeClock(NOON_MS);
  seedRandom(1);
});
afterEach(() => {
  clock.restore();
  seedRandom();
});

/** Daily quest that counts watched ads. */
const AD_QUEST_ID = 51001015;
/** A feature that unlocks on the server's third day. */
const PACTS_UNLOCK_ID = "ContractPos1";

const textsFile = new URL("../../../assets/resources/ClientConfig/texts.tsv", import.meta.url);
/**
 * Names under which clients show the game's own chat messages, one for each language. Players can't use them.
 */
const [, ...SYSTEM_NAMES] = /^i18n_12667\t.*$/m.exec(readFileSync(textsFile, "utf8"))?.[0].split("\t") ?? [];

it("a main quest leads to the next one, and is rewarded once", () => {
  const player = createNewPlayer();
  const quests = player.record.GameSimpleTaskManager;
  const claim = (TaskId: number) => sendRequest(player, "TaskGetReward", { TaskId });
  expect(claim(51010001)).toEqual({ Code: Code.QuestNotDone });
  advanceQuests(player.record, "kill_enemy_count", 9);
  expect(quests.get(51010001)).toMatchObject({
    count: 5,
    finishTime: NOON_MS / 1000,
  });
  expect(claim(51010001)).toEqual({ Code: Code.Ok, Rewards: { [GEM_ID]: 100 } });
  expect(claim(51010001)).toEqual({ Code: Code.NotServed });

  // The main quest requires a certain level, while the daily quest counts the levels bought since it started.
  player.record.AttackProp.Level = 4;
  getOrCreateStack(player.record, COIN_ID).Count = 1000;
  sendRequest(player, "PropUpgrade", { PropName: "AttackProp", Count: 1, CoinTotal: 0 });
  expect(quests.get(51010002)?.count).toBe(5);
  expect(quests.get(51001003)?.count).toBe(1);
  expect(claim(51010002).Code).toBe(Code.Ok);
  expect(quests.get(51010003)?.count).toBe(1);

  // Keys and gems that were used before the quest must count, because the player can't use them again.
  quests.add(51010036, Object.assign(new GameEntity.GameSimpleTask(), { ID: 51010036, count: 1 }));
  for (const dungeon of [1001, 1002]) player.record.DungeonMgr.MaxRecords.add(dungeon, 1);
  expect([51010036, 51010037].map((id) => claim(id).Code)).toEqual([Code.Ok, Code.Ok]);
  for (const pool of [1, 3]) player.record.DrawManager.getOrCreate(pool, {}).drawCardCount = 40;
  quests.add(51010042, Object.assign(new GameEntity.GameSimpleTask(), { ID: 51010042, count: 5 }));
  expect([51010038, 51010042].map((id) => claim(id).Code)).toEqual([Code.Ok, Code.Ok]);
  expect(quests.get(51010043)?.count).toBe(80);
  // A quest that was completed before an update changed its condition still gives its reward.
  Object.assign(quests.get(51010043) as object, { count: 1, finishTime: 1 });
  settle(player);
  expect(claim(51010043).Code).toBe(Code.Ok);
});

it("claims only the completed quests of a list, and only counts events that clients may report", () => {
  const player = createNewPlayer();
  const claim = (TaskIds: string) => sendRequest(player, "TasksGetReward", { TaskIds });
  expect(claim("51001002,51001013")).toEqual({ Code: Code.QuestNotDone });
  expect(sendRequest(player, "Up_Task", { typeId: "share_game" }).Code).toBe(Code.Ok);
  expect(sendRequest(player, "TaskTest", { typeId: "kill_enemy_count", count: 1e6 }).Code).toBe(
    Code.IllegalParameter,
  );
  expect(claim("51001002,51001013,51001013,51001001")).toEqual({ Code: Code.Ok, Rewards: { [GEM_ID]: 200 } });
  expect(claim("51001013")).toEqual({ Code: Code.AlreadyClaimed });
  // The player taps at the daily reset: the quests start again, and no error message is needed.
  clock.advance(16 * TIME_ONE_HOUR_MSEC);
  expect(claim("51001013")).toEqual({ Code: Code.NotServed });
  clock.advance(TIME_ONE_MIN_MSEC);
  expect(claim("51001013")).toEqual({ Code: Code.QuestNotDone });
});

it("gives a mail's rewards once: by a tap, by an ad, or with all other mails", () => {
  const player = createNewPlayer();
  const { Mails } = player.record.MailMgr;
  for (const mailRow of [101, 103, 2]) sendMail(player, mailRow);
  const claim = (MailId: number) => sendRequest(player, "Get_Mail_Rewards", { MailId });
  expect(claim(1)).toEqual({ Code: Code.Ok, MailId: 1, Rewards: { [GEM_ID]: 300 } });
  expect(claim(1)).toEqual({ Code: Code.Ok, MailId: 1, Rewards: {} });
  expect(claim(3)).toEqual({ Code: Code.Ok, MailId: 3, Rewards: {} });
  expect(claim(0)).toEqual({ Code: Code.Ok, MailId: 0, Rewards: { [GEM_ID]: 500 } });
  expect(Mails.values().map((mail) => mail.GetState)).toEqual([1, 1, 0, 0]);

  const paid = sendRequest(player, "ADSGetReward", { ADSType: 171, argument_1: 3 });
  expect(paid).toMatchObject({ Code: Code.Ok, argument_1: 3 });
  const { Vip } = player.record.BlessMgr;
  const watched = [Vip.Level, Vip.Count];
  sendMail(player, 103);
  // One mail is claimed already, the other one requires an ad of another kind, and the quest requires no ad.
  advanceQuests(player.record, "kill_enemy_count", 9);
  const others = [
    [171, 3],
    [172, 5],
    [20, 51010001],
  ];
  const codes = others.map(
    ([ADSType, argument_1]) => sendRequest(player, "ADSGetReward", { ADSType, argument_1 }).Code,
  );
  expect(codes).toEqual([Code.AlreadyClaimed, Code.AlreadyClaimed, Code.IllegalParameter]);
  expect([Vip.Level, Vip.Count]).toEqual(watched);
  expect(Object.keys(paid.Rewards).length).toBeGreaterThan(0);
  expect(Mails.get(3)?.GetState).toBe(1);
  expect(claim(99)).toEqual({ Code: Code.NotServed });

  sendRequest(player, "See_Mail", { MailId: 4 });
  expect(Mails.get(4)?.IsSee).toBe(1);
  expect([4, 4].map((MailId) => sendRequest(player, "Del_Mail", { MailId }).Code)).toEqual([
    Code.Ok,
    Code.Ok,
  ]);
  clock.advance(8 * TIME_ONE_DAY_MSEC);
  sendRequest(player, "VipFlag");
  expect(Mails.keys()).toEqual([]);
});

it("adds an expired mail's rewards to the bag, unless they required an ad", () => {
  const player = createNewPlayer();
  const { MailMgr, BagManager, DecorateManager } = player.record;
  const TITLE_ID = 11142004;
  const COSTUME_ID = 11170004;
  const PICKS_ID = 11070001;
  const CHEST_ID = 12000108;
  const claimed = MailMgr.counter + 1;
  for (const mailRow of [102, 107, 103]) sendMail(player, mailRow);
  sendRequest(player, "Get_Mail_Rewards", { MailId: claimed });
  const countItems = () =>
    [GEM_ID, COSTUME_ID, PICKS_ID, CHEST_ID].map((item) => BagManager.get(item)?.Count ?? 0);
  clock.advance(7 * TIME_ONE_DAY_MSEC - 1);
  settle(player);
  expect(countItems()).toEqual([0, 0, 50, 0]);
  clock.advance(1);
  settle(player);
  // The first count includes the gems of the welcome mail.
  expect(countItems()).toEqual([1300, 1, 50, 0]);
  expect(MailMgr.Mails.size).toBe(0);
  expect(DecorateManager.Stats.get(TITLE_ID)).toMatchObject({ IsNew: 1 });
});

it("mails the gifts of stages that the player passed earlier, each once", () => {
  const player = createNewPlayer();
  player.record.MaxProgress = 220101106;
  for (let check = 0; check < 2; check++) settle(player);
  expect(player.record.MailMgr.Mails.values().map(({ ConfId }) => ConfId)).toEqual([1, 101]);
});

it("starts a mail's expiry time when an absent player returns", () => {
  const player = createNewPlayer();
  const { Mails } = player.record.MailMgr;
  player.isOnline = false;
  sendMail(player, 101);
  clock.advance(60 * TIME_ONE_DAY_MSEC);
  player.isOnline = true;
  startDayIfDue(player);
  settle(player);
  expect(Mails.values().map(({ ConfId, ExpireTime }) => [ConfId, ExpireTime])).toContainEqual([
    101,
    NOON_MS + 67 * TIME_ONE_DAY_MSEC,
  ]);
  expect(sendRequest(player, "Get_Mail_Rewards", { MailId: 2 }).Rewards).toEqual({ [GEM_ID]: 500 });
});

it("collects coins for up to twelve hours, and keeps the progress of unfinished chests", () => {
  const player = createNewPlayer();
  const collect = () => {
    const { Rewards, Count } = sendRequest(player, "Get_Hook_Reward");
    const stacks = Object.values(unpack(Rewards) as Record<string, { 0: number; 1: number }>);
    const coins = stacks.find((stack) => stack[0] === COIN_ID)?.[1] ?? 0;
    return [Count, coins, stacks.length - Number(coins > 0)];
  };
  expect(collect()).toEqual([Math.floor(COINS_PER_MINUTE), 0, 0]);
  clock.advance(40 * TIME_ONE_MIN_MSEC);
  expect(collect()).toEqual([Math.floor(COINS_PER_MINUTE), 40 * COINS_PER_MINUTE, 0]);
  clock.advance(40 * TIME_ONE_MIN_MSEC);
  expect(collect()).toEqual([Math.floor(COINS_PER_MINUTE), 40 * COINS_PER_MINUTE, 1]);
  clock.advance(2 * TIME_ONE_MIN_MSEC);
  expect(collect()).toEqual([Math.floor(COINS_PER_MINUTE), 2 * COINS_PER_MINUTE, 0]);
  clock.advance(100 * TIME_ONE_HOUR_MSEC);
  const [, coins, pieces] = collect();
  expect(coins).toBe(12 * 60 * COINS_PER_MINUTE);
  expect(pieces).toBeGreaterThan(5);
  expect(pieces).toBeLessThan(13);
  expect(player.record.GameSimpleTaskManager.get(51001005)?.count).toBe(1);
  // The machine's clock was ahead, and is corrected.
  clock.shiftWallClock(-50 * TIME_ONE_HOUR_MSEC);
  collect();
  clock.advance(40 * TIME_ONE_MIN_MSEC);
  expect(collect()[1]).toBe(40 * COINS_PER_MINUTE);
});

it("rewards ads as often as their placement allows", () => {
  const player = createNewPlayer();
  const { record } = player;
  const check = (ADSType: number) => sendRequest(player, "ADSCheck", { ADSType }).result;
  const watch = (ADSType: number) => sendRequest(player, "ADSGetReward", { ADSType, argument_1: 0 });

  const preview = () => unpack(sendRequest(player, "Preview_Extra_Hook_Reward").Rewards);
  expect(preview(), "little for a new player").toMatchObject({ [COIN_ID]: { 1: 12 * COINS_PER_MINUTE } });
  expect(watch(11).Rewards).toEqual([[COIN_ID, 12 * COINS_PER_MINUTE]]);
  expect(check(11)).toBe(false);
  expect(watch(11).Code).toBe(Code.Wait);
  clock.advance(TIME_ONE_HOUR_MSEC);
  expect(check(11)).toBe(true);
  expect(preview()).toMatchObject({ [COIN_ID]: { 1: 120 * COINS_PER_MINUTE }, 12000101: { 1: 2 } });

  expect(watch(18).Rewards).toEqual({ 11012001: 10 });
  expect(check(18)).toBe(false);
  expect(watch(18).Code).toBe(Code.AdLimit);
  expect(record.GameSimpleTaskManager.get(AD_QUEST_ID)?.count).toBe(2);
  openSummons(player);
  expect(Object.keys(watch(15).Rewards)).toHaveLength(11);
  clock.advance(5 * TIME_ONE_MIN_MSEC);
  expect(Object.keys(watch(15).Rewards)).toHaveLength(12);
  expect(check(999)).toBe(false);
  expect(watch(999).Code).toBe(Code.IllegalParameter);
  expect(record.BlessMgr.Vip).toMatchObject({ Level: 0, Count: 4 });

  clock.advance(TIME_ONE_DAY_MSEC);
  expect(check(18)).toBe(true);
});

it.each([
  ["another level", { Level: 9, Count: 449 }, { Level: 10, Count: 0 }],
  ["a full bar at the highest level", { Level: 10, Count: 500 }, { Level: 10, Count: 500 }],
])("an ad brings %s", (_name, before, after) => {
  const player = createNewPlayer();
  const { Vip } = player.record.BlessMgr;
  Object.assign(Vip, before);
  sendRequest(player, "ADSGetReward", { ADSType: 18, argument_1: 0 });
  expect(Vip).toMatchObject(after);
});

it("gives blessings that last twenty minutes, and get stronger after some renewals", () => {
  const player = createNewPlayer();
  const bless = () => sendRequest(player, "ADSGetReward", { ADSType: 152 }).Code;
  expect(bless()).toBe(Code.Ok);
  expect(player.record.AttackProp.Value).toBeCloseTo(30);
  expect(bless()).toBe(Code.Wait);
  clock.advance(20 * TIME_ONE_MIN_MSEC);
  sendRequest(player, "VipFlag");
  expect(player.record.AttackProp.Value).toBe(10);
  expect(bless()).toBe(Code.Ok);
  expect(player.record.BlessMgr.CurrBless.get(2)).toMatchObject({ Level: 2, Exp: 0 });
});

it("blessings that a purchase activates automatically still count for quests, and get stronger", () => {
  const player = createNewPlayer();
  const { GameSimpleTaskManager: quests, BlessMgr } = player.record;
  const BLESSINGS_TASK_ID = 51010067;
  quests.add(BLESSINGS_TASK_ID, Object.assign(new GameEntity.GameSimpleTask(), { ID: BLESSINGS_TASK_ID }));
  const getState = () => [quests.get(BLESSINGS_TASK_ID)?.count, BlessMgr.Vip.Count];
  const readState = () => sendRequest(player, "VipFlag");
  readState();
  expect(getState()).toEqual([0, 0]);
  getOrCreateStack(player.record, 11090002).Count = 1;
  readState();
  readState();
  expect(getState()).toEqual([2, 3]);
  clock.advance(20 * TIME_ONE_MIN_MSEC);
  readState();
  expect(BlessMgr.CurrBless.values()).toMatchObject(Array(3).fill({ Level: 2, Exp: 0 }));
});

it("starts a day at four o'clock, and a week on Monday", () => {
  const player = createNewPlayer();
  const { record } = player;
  const getCycleValue = () => record.CycleManager.get("1_501")?.CurrValue;
  const getTaskCount = (id: number) => record.GameSimpleTaskManager.get(id)?.count;
  sendRequest(player, "PopQueueSetMap", { Type: 1, QueueId: 501 });
  sendRequest(player, "Up_Task", { typeId: "share_game" });
  sendRequest(player, "TaskGetReward", { TaskId: 51001013 });
  advanceQuests(record, "all_summon", 5);
  const WEEKLY_QUEST_ID = 51082003;
  clock.advance(16 * TIME_ONE_HOUR_MSEC - 1);
  sendRequest(player, "VipFlag");
  expect(getCycleValue()).toBe(1);
  expect(getTaskCount(51001013)).toBe(1);
  expect(getTaskCount(51001004)).toBe(5);
  clock.advance(1);
  sendRequest(player, "VipFlag");
  expect(getCycleValue()).toBeUndefined();
  expect(getTaskCount(51001013)).toBe(0);
  expect(getTaskCount(51001004)).toBe(0);
  expect(getTaskCount(51001001)).toBe(1);
  expect(record.GameSimpleTaskManager.get(51001013)?.getReward).toBe(0);
  expect(getTaskCount(WEEKLY_QUEST_ID)).toBe(5);
  expect(getTaskCount(51082001)).toBe(2);
  expect(new Date(record.timeManger.dailyTaskResetTime).getHours()).toBe(4);
  clock.advance(4 * TIME_ONE_DAY_MSEC - 1);
  sendRequest(player, "VipFlag");
  expect(getTaskCount(WEEKLY_QUEST_ID)).toBe(5);
  clock.advance(1);
  sendRequest(player, "VipFlag");
  expect(getTaskCount(WEEKLY_QUEST_ID)).toBe(0);
  expect(getTaskCount(51082001)).toBe(1);
});

it("unlocks a feature at the start of a server day, at whatever hour the server was opened", () => {
  const { record } = createNewPlayer();
  record.MaxProgress = 220301001;
  clock.advance(36 * TIME_ONE_HOUR_MSEC - 1);
  expect(isUnlocked(record, PACTS_UNLOCK_ID)).toBe(false);
  clock.advance(1);
  expect(isUnlocked(record, PACTS_UNLOCK_ID), "unlocked on the server's third day").toBe(true);
});

it("stores names and settings only if they are valid", () => {
  const player = createNewPlayer();
  const { record } = player;
  const rename = (nick: unknown) => sendRequest(player, "SetStringProp", { PropList: { nick } }).Code;
  expect(rename("")).toBe(Code.IllegalParameter);
  expect(rename("a name without an end")).toBe(Code.IllegalParameter);
  expect(rename(7)).toBe(Code.IllegalParameter);
  for (const unseen of ["\u200b\u3164", "\u2800", "Bo\nb", "Bo\u2028b"])
    expect(rename(unseen)).toBe(Code.IllegalParameter);
  expect(SYSTEM_NAMES).toHaveLength(4);
  for (const name of [...SYSTEM_NAMES, "SYS\u200btem", "[系统]"])
    expect(rename(name)).toBe(Code.ForbiddenWords);
  expect(rename(" Bob ")).toBe(Code.Ok);
  expect(rename("Rob")).toBe(Code.TooFewItems);
  getOrCreateStack(record, GEM_ID).Count = 5000;
  expect(rename("Rob")).toBe(Code.Ok);
  expect(getOrCreateStack(record, GEM_ID).Count).toBe(0);
  expect(record.StringPropMgr.nick).toBe("Rob");
  for (const nick of ["小团子", "👩‍👩‍👧", "Zoë ❤️", "Systema", "Rob"]) {
    getOrCreateStack(record, GEM_ID).Count = 5000;
    expect(rename(nick)).toBe(Code.Ok);
    expect(record.StringPropMgr.nick).toEqual(nick);
  }

  // If the name is refused, the avatar isn't changed either.
  expect(sendRequest(player, "SetStringProp", { PropList: { nick: "", image_url: "5" } }).Code).toBe(
    Code.IllegalParameter,
  );
  expect(record.StringPropMgr.image_url).toBe("");

  expect(sendRequest(player, "PersistClientSet", { type: 3002, intData: 0, strData: "en" })).toMatchObject({
    strData: "en",
  });
  expect(record.PersistDataManager.get(3002)?.CurrString).toBe("en");
  expect(sendRequest(player, "PersistClientSet", { type: 3003, strData: "1023" })).toMatchObject({
    strData: "1023",
  });
  expect(sendRequest(player, "PersistClientSet", { type: 101, intData: 1, strData: "" }).Code).toBe(
    Code.IllegalParameter,
  );
  expect(sendRequest(player, "GetFpInfo", { TargetUid: 7, Scene: 6 }).Data).toBeCloseTo(110);
  expect(sendRequest(player, "GetFpInfo", { TargetUid: 8, Scene: 6 }).Code).toBe(Code.InvalidPlayer);
  expect(sendRequest(player, "GuildMainInfo").Code).toBe(Code.NoGuild);
  expect(unpack(sendRequest(player, "DomainQueryMain").Self)).toMatchObject({ 1: 7, 2: "Rob" });
});

it("converts further copies of permanent items to gems, and reports the actual rewards", () => {
  const player = createNewPlayer();
  const { record } = player;
  const COSTUME_ID = 11170001;
  const FRAME_ID = 11141001;
  const TITLE_OF_A_MONTH_ID = 11142006;
  const CHOICE_BOX_ID = 12000120;
  const get = (itemId: number, count = 1) => {
    const rewards = give(record, [{ itemId, count }]);
    settle(player);
    return rewards;
  };
  expect(get(COSTUME_ID, 2)).toEqual({ [COSTUME_ID]: 1, [GEM_ID]: 3000 });
  expect(get(COSTUME_ID)).toEqual({ [GEM_ID]: 3000 });
  sendRequest(player, "FashionUnlock", { FashionId: COSTUME_ID });
  expect(get(COSTUME_ID)).toEqual({ [GEM_ID]: 3000 });
  expect(get(FRAME_ID)).toEqual({ [FRAME_ID]: 1 });
  expect(get(FRAME_ID)).toEqual({ [GEM_ID]: 200 });
  expect([get(TITLE_OF_A_MONTH_ID), get(TITLE_OF_A_MONTH_ID)]).toEqual(
    Array(2).fill({ [TITLE_OF_A_MONTH_ID]: 1 }),
  );

  // A shop doesn't sell a box that can't contain anything new.
  const BARGAINS = 101;
  const BOX = 43;
  const TICKETS = 45;
  const BARGAIN_COIN_ID = 11024001;
  setMainProgress(record, 220301011, 51010045);
  getOrCreateStack(record, BARGAIN_COIN_ID).Count = 100;
  const buy = (GoodsId = BOX) =>
    sendRequest(player, "ShopExchange", { ShopId: BARGAINS, GoodsId, ExcahngeCount: 1 }).Code;
  for (const id of tables.BoxConfigData.getOne(CHOICE_BOX_ID)?.rewards ?? [])
    get(tables.BoxRewardConfigData.getField(id, "itemId") ?? 0);
  expect(buy()).toBe(Code.SoldOut);
  record.FashionMgr.Fashions.remove(COSTUME_ID);
  expect(buy()).toBe(Code.Ok);
  // The shop never restocks, but gets items that were added to the tables after the player's first visit.
  record.ShopMgr.get(BARGAINS)?.CircleStats.remove(TICKETS);
  expect(buy(TICKETS)).toBe(Code.Ok);
});

it("sells copies of senior mounts and wings until those have all their stars", () => {
  const { record } = createNewPlayer();
  const HONEY_BEAR_ID = 11180203;
  const CRIMSON_WINGS_ID = 11230001;
  const GOODS_OF_STABLE = 62;
  const GOODS_OF_ADVENTURERS = 51;
  const countRemainingPurchases = (star: number) => {
    record.MountMgr.MountSkins.getOrCreate(HONEY_BEAR_ID, {}).Level = star;
    record.WingsManager.SeniorWings.getOrCreate(CRIMSON_WINGS_ID, {}).Level = star;
    return [GOODS_OF_STABLE, GOODS_OF_ADVENTURERS].map((goods) =>
      countPurchasesLeft(tables, record, goods, 0),
    );
  };
  expect([0, 4, 5].map(countRemainingPurchases)).toEqual([
    [1, 1],
    [1, 1],
    [0, 0],
  ]);
});

it("converts senior wings that no star needs to gems, and doesn't sell them", () => {
  const { record } = createNewPlayer();
  const CRIMSON_WINGS_ID = 11230001;
  const GOODS_OF_ADVENTURERS = 51;
  const get = (count: number) => give(record, [{ itemId: CRIMSON_WINGS_ID, count }]);
  const isSold = () => countPurchasesLeft(tables, record, GOODS_OF_ADVENTURERS, 0) > 0;
  // The last star costs three.
  record.WingsManager.SeniorWings.getOrCreate(CRIMSON_WINGS_ID, {}).Level = 4;
  expect(get(2)).toEqual({ [CRIMSON_WINGS_ID]: 2 });
  expect(isSold()).toBe(true);
  expect(get(2)).toEqual({ [CRIMSON_WINGS_ID]: 1, [GEM_ID]: 1000 });
  expect(isSold()).toBe(false);
  expect(get(1)).toEqual({ [GEM_ID]: 1000 });
});

it("doesn't sell wings, or a choice of wings or mounts, when all of these are at their maximum", () => {
  const { record } = createNewPlayer();
  const DRAGON_WINGS = 52;
  const WING_CHOICE = 163;
  const MOUNT_CHOICE = 61;
  const isSold = () =>
    [DRAGON_WINGS, WING_CHOICE, MOUNT_CHOICE].map(
      (goods) => countPurchasesLeft(tables, record, goods, 0) !== 0,
    );
  expect(isSold()).toEqual([true, true, true]);
  for (const { WingsGroupId, WingsLevel } of Object.values(tables.WingsAttributeConfigData.getAll()))
    record.WingsManager.Wings.getOrCreate(WingsGroupId, {}).Level = WingsLevel;
  for (const { SeniorMountGroupId, StarLevel } of Object.values(tables.SeniorMountConfigData.getAll()))
    record.MountMgr.MountSkins.getOrCreate(SeniorMountGroupId, {}).Level = StarLevel;
  expect(isSold()).toEqual([false, false, false]);
});

it("never takes more of an item than the player has, even if a price contains it twice", () => {
  const { record } = createNewPlayer();
  getOrCreateStack(record, GEM_ID).Count = 5;
  const price = [3, 3].map((count) => ({ itemId: GEM_ID, count }));
  expect(() => pay(record, price)).toThrow(RequestError);
  expect(countItem(record, GEM_ID)).toBe(5);
  getOrCreateStack(record, GEM_ID).Count = 6;
  pay(record, price);
  expect(countItem(record, GEM_ID)).toBe(0);
  // A count that a mistake in a table could cause.
  const unreadable = [{ itemId: GEM_ID, count: Number.NaN }];
  expect(() => pay(record, unreadable)).toThrow(RequestError);
  expect(give(record, unreadable)).toEqual({});
});
