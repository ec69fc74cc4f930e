import "#scripts/client_core/main";
import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import type { Component } from "#engine/component";
import { core } from "#scripts/client_core/modules/core_module";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { DrawMessage } from "#scripts/draws/draw_message";
import type { DrawRewardWindow } from "#scripts/draws/draw_reward_window";
import { GameEntity } from "#scripts/entity/game_entity";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import type { MsgBoxWindow } from "#scripts/global/windows/msg_box_window";
import { openWindow } from "#scripts/global/windows/open_window";
import { pendingNotices, waitForNotices } from "#scripts/global/windows/pending_notices";
import { queuePopup } from "#scripts/global/windows/popup_queue";
import type { RewardShowWindow } from "#scripts/global/windows/reward_show_window";
import type { GuildListWindow } from "#scripts/guild/guild_list_window";
import { LoginManager } from "#scripts/launch/login_manager";
import { AppConst } from "#scripts/protocol/app_const";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { splitFrames } from "#scripts/protocol/frame_codec";
import { CONNECTION_LOST, sendRequest } from "#scripts/protocol/send_request";
import type { PersonalRolePromoteWindow } from "#scripts/roster/personal_role_promote_window";
import GameDataWorldBoss from "#scripts/world_boss/gamedata_worldboss";
import { countItem, getOrCreateStack, give } from "#server/game/bag";
import { getDailyCounter } from "#server/game/daily_counters";
import { COIN_ID, GEM_ID, TOKEN_COIN_ID } from "#server/game/items";
import { sendMail, WELCOME_MAIL_ID } from "#server/game/mail";
import { openSummons } from "../server/game/new_player";
import {
  BINGO_CHIP_ID,
  CREAM_ID,
  CROWN_ID,
  HERO_TICKET_ID,
  JOURNEY_TICKET_ID,
  MOUNT_FEED_ID,
  PACT_SCROLL_ID,
  RELIC_DUST_ID,
  SKY_TICKET_ID,
  VIP_EXPERIENCE_ID,
} from "../support/items";
import { type OpenGame, openGame } from "../support/open_game";
import { type Play, playUnlockedGame, resetGame } from "../support/real_services";

const LEAF_PIECE_ID = 11151001;
const CARROT_ID = 11220001;
const WING_ID = 11150001;
const MOUNT_ID = 11180101;
const RELIC_ID = 810010001;
const ARTIFACT_ID = 11133011;
const RING_ID = 11031006;
const PET_ID = 11041006;
const BOOK_ID = 11051006;
const FEATHERS_ID = 11150103;
const STEED_ID = 11180202;
const FRAME_ID = 11141006;
const TITLE_ID = 11142006;
/** Key of the daily counter of requests for new arena opponents. */
const REFRESH_COUNTER = 1000;
/** No valid message begins with this byte. */
const UNREADABLE_BYTE = 0xc1;
/** ID of an offer in `ExchangeItemsConfigData`. */
const ARENA_TICKET_OFFER = 5;
const GLOOP_ID = 19010001;
/** A gloop that can gain stars. */
const HERO_ID = 19010002;
const LEGEND_ID = 11061039;
const LEGEND_GLOOP_ID = 19010039;
const NEWCOMER_POOL = 9999;
const COIN_KEY_ID = 11021002;
const DUNGEON_PASS = 3;

let game: OpenGame;
let play: Play;
beforeAll(async () => {
  game = await openGame();
  play = await playUnlockedGame(game);
  const { record } = play.player;
  await play.change(() => {
    openSummons(play.player);
    // The first servers unlock everything immediately.
    record.ServerId = 0;
    record.LegendGloopDrawManager.GuaranteeItem = LEGEND_ID;
    const draws = [
      GEM_ID,
      HERO_TICKET_ID,
      JOURNEY_TICKET_ID,
      RELIC_DUST_ID,
      BINGO_CHIP_ID,
      SKY_TICKET_ID,
      PACT_SCROLL_ID,
    ];
    for (const item of [...draws, CROWN_ID, LEAF_PIECE_ID, MOUNT_FEED_ID, CREAM_ID, CARROT_ID])
      getOrCreateStack(record, item).Count = 1_000_000;
    give(record, [{ itemId: ARTIFACT_ID, count: 100 }]);
    record.GloopManager.getOrCreate(HERO_ID, { ID: HERO_ID, Level: 200 });
    record.RemainsManager.Remains.getOrCreate(RELIC_ID, { ID: RELIC_ID, Level: 1 });
    // This set of items in the collection book makes the first guard join.
    const equip = Object.assign(new GameEntity.Unit(), { UnitID: 1001, UnitLevel: 3 });
    record.CollectionMgr.EquipUnits.add(1001, equip);
    // With the pass, a sweep without a ticket costs an ad.
    record.PrivilegeMgr.add(
      DUNGEON_PASS,
      Object.assign(new GameEntity.PrivilegeItem(), { ExpirtionTime: -1 }),
    );
    record.DungeonMgr.MaxRecords.add(AppConst.DungeonTypeCoinId, 1);
    getOrCreateStack(record, COIN_KEY_ID).Count = 0;
  });
  void sendRequest("GloopDrawMainInfo");
  void sendRequest("SetBattleLineup", { Type: AppConst.WestJourneyId, BlopIds: `${GLOOP_ID}` });
  await game.play(0.5);
}, 60_000);
beforeEach(() => resetGame(game));

/**
 * Loses the connection before the response, reconnects, and returns the message that the player then gets. An
 * update must not reload the page before the player has closed it.
 */
async function getMessageAfterLoss(request: () => unknown, beforeLogin = () => {}) {
  request();
  play.services.disconnect();
  expect(pendingNotices.size).toBe(1);
  vi.restoreAllMocks();
  await game.play(1.5);
  play.services.reconnect();
  beforeLogin();
  await game.waitUntil(() => LoginManager.completed);
  await game.play(2);
  const [found] = ViewFactory.findWindow("msg_box_window");
  const box = found?.getMainComp() as unknown as MsgBoxWindow | undefined;
  expect(pendingNotices.size).toBe(box ? 1 : 0);
  if (box) await game.tapAndWait(box.right);
  expect(pendingNotices.size).toBe(0);
  return box?.content.text;
}

it.each([
  ["Draw_Card", { drawType: "1", drawMode: "min_draw" }],
  ["RoleDraw", { DrawCount: 1 }],
  ["LegendBlopDraw", { DrawCount: 1 }],
  ["GloopDrawCard", { poolId: NEWCOMER_POOL, drawCnt: 1 }],
  ["WingDraw", { DrawCount: 1 }],
  ["ArtifactDraw", { DrawType: 1, DrawCount: 1 }],
  ["ActBingoPlay", { PlayCount: 10 }],
  ["CujuOpenGrid", { index: 1 }],
  ["RemainsFindNew", {}],
] as const)("%s: reports that a draw counted although its response was lost", async (name, fields) => {
  vi.spyOn(core.TCP, "decodeMessage").mockReturnValue([]);
  expect(await getMessageAfterLoss(() => sendRequest(name, fields))).toMatch(
    /^The connection broke off during your draw/,
  );
});

it.each([
  ["RoleDraw", { DrawCount: 1 }, () => play.player.record.RoleDrawManager.Count],
  // Only the first name change is free, but the message box would call the second one free, too.
  ["SetStringProp", { PropList: { nick: "Owl" } }, () => play.player.record.UgcManager.editNickCnt],
  // The packs of the first levels can be bought three times.
  ["NewVipGetReward", { Level: 1, Selects: [] }, () => play.player.record.NewVipMgr.RewardTimes.get(1) ?? 0],
  // A second roll would replace the first result before the player has seen it.
  ["Quen_Ching", { ID: 1 }, () => play.player.record.ContractMgr.get(1)?.Count ?? 0],
  [
    "GuardComprehend",
    { GuardId: 1, RuleId: 1, LockHoles: "" },
    () => play.player.record.GuardMgr.Guards.get(1)?.Rules.get(1)?.ComprehendCount ?? 0,
  ],
  ["ArenaRefreshList", {}, () => getDailyCounter(play.player.record, REFRESH_COUNTER)],
  // A second upgrade would cost more, and the items are rare.
  ["GloopPromote", { GloopId: HERO_ID }, () => play.player.record.GloopManager.get(HERO_ID)?.Star ?? 0],
  ["WingUpgrade", { WingId: WING_ID }, () => play.player.record.WingsManager.Wings.get(WING_ID)?.Level ?? 0],
  ["Mount_Upgrade", { MountId: MOUNT_ID }, () => play.player.record.MountMgr.MountLevel],
  [
    "RemainsUpgrade",
    { ItemId: RELIC_ID, Count: 1 },
    () => play.player.record.RemainsManager.Remains.get(RELIC_ID)?.Level ?? 0,
  ],
  [
    "ArtifactUpgrade",
    { ItemId: ARTIFACT_ID, GloopId: 0 },
    () => play.player.record.ArtifactManager.Artifacts.get(ARTIFACT_ID + 1)?.Count ?? 0,
  ],
  [
    "BirthdayPartyBuildCake",
    { Count: 1 },
    () => play.player.record.ActivityManager.BirthdayPartyManager.Score,
  ],
  [
    "DomainFarmCropExchange",
    { ItemId: CARROT_ID, ItemCount: 1 },
    () => -countItem(play.player.record, CARROT_ID),
  ],
] as const)("%s: a second tap before the reconnection isn't charged", async (name, fields, countCharges) => {
  const before = countCharges();
  vi.spyOn(core.TCP, "decodeMessage").mockReturnValue([]);
  const request = () => void sendRequest(name, fields);
  await getMessageAfterLoss(request, request);
  expect(countCharges()).toBe(before + 1);
  request();
  await game.play(0.5);
  expect(countCharges(), "a later request counts as a new one").toBe(before + 2);
});

it("a tap in the same frame as the reconnection isn't charged again", async () => {
  const { RoleDrawManager } = play.player.record;
  const before = RoleDrawManager.Count;
  const draw = () => void sendRequest("RoleDraw", { DrawCount: 1 });
  vi.spyOn(core.TCP, "decodeMessage").mockReturnValue([]);
  draw();
  play.services.disconnect();
  vi.restoreAllMocks();
  await game.play(1.5);
  play.services.reconnect();
  await game.waitUntil(() => LoginManager.completed);
  draw();
  await game.play(0.5);
  expect(RoleDrawManager.Count).toBe(before + 1);
});

it.each([
  ["guild_list_window", "list"],
  ["territory_neighbor_window", "table"],
  ["worldboss_rank_window", "list"],
  ["arena_pvp_king_window", "list"],
  ["party_rank_window", "list"],
  ["mine_region_rank", "table"],
] as const)("%s: gets requested data after the login if the connection was lost", async (name, list) => {
  vi.spyOn(core.TCP, "decodeMessage").mockReturnValue([]);
  const window = await game.openWindow<Component & Record<string, CommonTableView>>(name as never);
  const countRows = () => window[list].getCellDatalist()?.length;
  expect(countRows()).toBeFalsy();
  play.services.disconnect();
  vi.restoreAllMocks();
  await game.play(1.5);
  play.services.reconnect();
  await game.waitUntil(countRows);
});

it("a window that was reopened without a connection gets its data as well", async () => {
  const open = () => game.openWindow<GuildListWindow>("guild_list_window");
  vi.spyOn(core.TCP, "decodeMessage").mockReturnValue([]);
  const first = await open();
  play.services.disconnect();
  vi.restoreAllMocks();
  first.close();
  await game.play(1.5);
  const window = await open();
  play.services.reconnect();
  await game.waitUntil(() => window.list.getCellDatalist()?.length);
});

it("after a promotion whose response was lost, the window offers the next star", async () => {
  const gloop = play.player.record.GloopManager.getOrCreate(HERO_ID);
  const window = await game.openWindow<PersonalRolePromoteWindow>("personal_role_promote_window", {
    gloopId: HERO_ID,
  });
  const before = window.levels[0].text;
  vi.spyOn(core.TCP, "decodeMessage").mockReturnValue([]);
  const { Star } = gloop;
  await getMessageAfterLoss(() => game.tap(window.button.node));
  expect(gloop.Star).toBe(Star + 1);
  expect(Number(window.levels[0].text)).toBeGreaterThan(Number(before));
});

it("after a lost second draw, the player gets a message instead of the old results", async () => {
  void DrawMessage.reqDrawCard("1", "min_draw");
  const window = await game.findWindow<DrawRewardWindow>("zhtw_draw_reward_window");
  await game.waitUntil(() => !window.blocker.active);
  await game.play(1);
  vi.spyOn(core.TCP, "decodeMessage").mockReturnValue([]);
  expect(await getMessageAfterLoss(() => game.tap(window.minNode))).toMatch(
    /^The connection broke off during your draw/,
  );
  expect(ViewFactory.findWindow("zhtw_draw_reward_window")).toEqual([]);
});

it("an unreadable response is reported immediately, and again until the message is closed", async () => {
  const decode = core.TCP.decodeMessage;
  vi.spyOn(core.TCP, "decodeMessage").mockImplementation((bytes) => {
    const { frames } = splitFrames(new Uint8Array(bytes));
    for (const { id, body } of frames)
      if (id === -ClientProtocols.RoleDraw.protoId) body.fill(UNREADABLE_BYTE);
    return decode.call(core.TCP, bytes);
  });
  expect((await sendRequest("RoleDraw", { DrawCount: 1 })).Code).toBe(CONNECTION_LOST);
  const { text } = (await game.findWindow<MsgBoxWindow>("msg_box_window")).content;
  expect(text).toMatch(/It still counted/);
  // The next connection closes all message boxes.
  expect(await getMessageAfterLoss(() => {})).toBe(text);
  expect(game.takeExceptions()).toHaveLength(1);
});

it.each([
  [
    "in the arena",
    () => {
      const [TargetPlayerId] = play.player.record.ArenaInfo.CurrChallengeList.keys().map(Number);
      return sendRequest("ArenaChallenge", { TargetPlayerId });
    },
  ],
  ["on the journey", () => sendRequest("WestJourneyFightResult")],
  ["with the world boss", () => GameDataWorldBoss.c2sChallengeTarget()],
  [
    "in a dungeon after an ad",
    () => sendRequest("DungeonSweep", { Id: AppConst.DungeonTypeCoinId, Level: 1, SweepCount: 1 }),
  ],
])("reports that a fight %s counted if its result was lost", async (_place, fight) => {
  void sendRequest("ArenaRankInfo", { kingRank: 0 });
  await game.play(0.5);
  vi.spyOn(core.TCP, "decodeMessage").mockReturnValue([]);
  expect(await getMessageAfterLoss(fight)).toMatch(/your last fight.* still counted/);
});

it.each([
  ["GameTokenBuyProduct", { ProductId: "H5_P20551_BS6" }],
  ["ExchangeItem", { ExchangeId: ARENA_TICKET_OFFER, ExchangeCount: 1 }],
  ["NewVipGetReward", { Level: 1, Selects: [1], SelectType: 2 }],
] as const)("%s: confirms a purchase whose response was lost", async (name, fields) => {
  await play.setItemCount(TOKEN_COIN_ID, 1000);
  vi.spyOn(core.TCP, "decodeMessage").mockReturnValue([]);
  expect(await getMessageAfterLoss(() => sendRequest(name, fields))).toBe("Purchase Complete");
});

it("a purchase at the end of a day is confirmed on the next day", async () => {
  await play.setItemCount(TOKEN_COIN_ID, 1000);
  vi.spyOn(core.TCP, "decodeMessage").mockReturnValue([]);
  const buyBeforeMidnight = () => {
    void sendRequest("GameTokenBuyProduct", { ProductId: "H5_P20551_Daily01_6" });
    game.clock.advance(TIME_ONE_DAY_MSEC);
  };
  expect(await getMessageAfterLoss(buyBeforeMidnight)).toBe("Purchase Complete");
});

it.each([
  [
    "CDK",
    { Code: "GLOOPS" },
    [
      { item: GEM_ID, count: 500 },
      { item: COIN_ID, count: 10_000 },
    ],
  ],
  ["NewVipGetExp", {}, [{ item: VIP_EXPERIENCE_ID, count: expect.any(Number) }]],
] as const)(
  "%s: shows claimed rewards after a lost response, and needs no second attempt",
  async (name, fields, rewards) => {
    vi.spyOn(core.TCP, "decodeMessage").mockReturnValue([]);
    const responses: (number | undefined)[] = [];
    const claim = () => void sendRequest(name, fields).then(({ Code }) => responses.push(Code));
    expect(await getMessageAfterLoss(claim, claim)).toBeUndefined();
    const window = await game.findWindow<RewardShowWindow>("reward_show_window");
    expect(window.showParam).toEqual({ rewards });
    expect(responses).toEqual([CONNECTION_LOST, CONNECTION_LOST]);
  },
);

it("shows claimed rewards even if they aren't kept in the bag", async () => {
  const { record } = play.player;
  await play.change(() => {
    // The player already owns the title, which hasn't expired yet.
    give(record, [{ itemId: TITLE_ID, count: 1 }]);
    // Draws may have given the wing and the legend already, and second ones would be converted to pieces.
    record.WingsManager.Wings.remove(FEATHERS_ID);
    record.GloopManager.remove(LEGEND_GLOOP_ID);
  });
  const [passPoints] = record.BattlePassMgr.Exps.keys().map(Number);
  const items = [
    LEGEND_ID,
    RING_ID,
    PET_ID,
    BOOK_ID,
    FEATHERS_ID,
    ARTIFACT_ID,
    STEED_ID,
    FRAME_ID,
    TITLE_ID,
    passPoints,
  ];
  const gifts = items.map((item) => ({ item, count: 1 }));
  const contents = gifts.map(({ item, count }) => ({ itemId: item, count }));
  await play.change(() => sendMail(play.player, WELCOME_MAIL_ID, contents));
  vi.spyOn(core.TCP, "decodeMessage").mockReturnValue([]);
  await getMessageAfterLoss(() => sendRequest("Get_Mail_Rewards", { MailId: record.MailMgr.counter }));
  const { showParam } = await game.findWindow<RewardShowWindow>("reward_show_window");
  expect(showParam?.rewards).toEqual(expect.arrayContaining(gifts));
});

it.each([
  ["coins from fights", () => give(play.player.record, [{ itemId: COIN_ID, count: 100 }])],
  ["the tickets of a new day", () => game.clock.advance(TIME_ONE_DAY_MSEC)],
])("a claim that never arrived doesn't show %s", async (_gains, doMeanwhile) => {
  vi.spyOn(core.TCP, "sendMsg").mockReturnValue();
  const claim = () => {
    void sendRequest("CDK", { Code: "GLOOPS" });
    doMeanwhile();
  };
  expect(await getMessageAfterLoss(claim)).toBeUndefined();
  expect(ViewFactory.findWindow("reward_show_window")).toEqual([]);
});

it.each([
  [
    "gets another pack",
    "GameTokenBuyProduct",
    ["6", "30"].map((pack) => ({ ProductId: `H5_P20551_BS${pack}` })),
    0,
  ],
  // The second name change isn't free.
  [
    "isn't charged for another name",
    "SetStringProp",
    ["Ann", "Bea"].map((nick) => ({ PropList: { nick } })),
    CONNECTION_LOST,
  ],
] as const)(
  "a player who requests something else before the reconnection %s",
  async (_what, name, wishes, code) => {
    await play.setItemCount(TOKEN_COIN_ID, 1000);
    vi.spyOn(core.TCP, "decodeMessage").mockReturnValue([]);
    const [first, other] = wishes.map((fields) => () => sendRequest(name, fields));
    let response: ReturnType<typeof other> | undefined;
    await getMessageAfterLoss(first, () => {
      response = other();
    });
    expect((await response)?.Code).toBe(code);
  },
);

it("doesn't report a draw that never reached the server, and makes the next one", async () => {
  const countDraws = () => play.player.record.RoleDrawManager.Count;
  const before = countDraws();
  vi.spyOn(core.TCP, "sendMsg").mockReturnValue();
  const draw = () => sendRequest("RoleDraw", { DrawCount: 1 });
  expect(await getMessageAfterLoss(draw, draw)).toBeUndefined();
  expect(countDraws()).toBe(before + 1);
});

it("a second tap isn't charged, even if a new day has reset the purchase counters", async () => {
  const { record } = play.player;
  const before = countItem(record, GEM_ID);
  vi.spyOn(core.TCP, "decodeMessage").mockReturnValue([]);
  const request = () =>
    void sendRequest("ExchangeItem", { ExchangeId: ARENA_TICKET_OFFER, ExchangeCount: 1 });
  const buyBeforeMidnight = () => {
    request();
    game.clock.advance(TIME_ONE_DAY_MSEC);
  };
  await getMessageAfterLoss(buyBeforeMidnight, request);
  expect(countItem(record, GEM_ID)).toBe(before - 100);
});

it("an update waits until the player has seen the result of a draw", async () => {
  void DrawMessage.reqDrawCard("1", "min_draw");
  const reload = vi.fn();
  void waitForNotices().then(reload);
  const window = await game.findWindow<DrawRewardWindow>("zhtw_draw_reward_window");
  await game.waitUntil(() => !window.blocker.active);
  // An update that arrives now has to wait, too.
  void waitForNotices().then(reload);
  await game.play(0.1);
  expect(reload).not.toHaveBeenCalled();
  window.close();
  await game.waitUntil(() => reload.mock.calls.length);
});

it("announcements appear one by one, and an update waits until all are closed", async () => {
  queuePopup("news", () => openWindow("research_complete_window", { techCircleId: 11 }));
  queuePopup("news", () => openWindow("vip_level_up_window", { nowLevel: 1, newLevel: 2 }));
  const reload = vi.fn();
  void waitForNotices().then(reload);
  const infoWindows = ["research_complete_window", "vip_level_up_window"];
  for (const name of infoWindows) {
    const window = await game.findWindow<BaseWindow>(name);
    const open = infoWindows.filter((each) => ViewFactory.findView(each).length > 0);
    expect(open).toEqual([name]);
    expect(reload).toHaveBeenCalledTimes(0);
    window.close();
  }
  await game.waitUntil(() => reload.mock.calls.length);
});
