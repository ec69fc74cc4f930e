import "#scripts/client_core/main";
import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import type { Component } from "#engine/component";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameDataPopWinds } from "#scripts/commons/hall/gamedata_pop_winds";
import { GameEntity } from "#scripts/entity/game_entity";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GuildPosition } from "#scripts/game_data/rules/guild_rules";
import { GVGTimeNodeType } from "#scripts/game_data/rules/guild_war_rules";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { ExchangeShops } from "#scripts/guild/exchange_shops";
import { GuildManager } from "#scripts/guild/gamedata_guild";
import type { GuildBuyWindow } from "#scripts/guild/guild_buy_window";
import type { GuildHelpWindow } from "#scripts/guild/guild_help_window";
import type { GuildMainView } from "#scripts/guild/guild_main_view";
import type { GuildRankDetailsWindow } from "#scripts/guild/guild_rank_details_window";
import { GuildShopItem } from "#scripts/guild/guild_shop_item";
import type { GuildShopWindow } from "#scripts/guild/guild_shop_window";
import { GameDataGVG } from "#scripts/guild_war/gamedata_gvg";
import { GvgRankGuildCell } from "#scripts/guild_war/gvg_rank_cells";
import { GvgRankType } from "#scripts/guild_war/gvg_ranking";
import type { GuildGvgHistoryRankWindow } from "#scripts/guild_war/week/guild_gvg_history_rank_window";
import type { GuildGvgRewardWindow } from "#scripts/guild_war/week/guild_gvg_reward_window";
import type { GuildGvgSignupWindow } from "#scripts/guild_war/week/guild_gvg_signup_window";
import { getWarWeek } from "#scripts/guild_war/week/war_week";
import { getOrCreateStack, give } from "#server/game/bag";
import { pushGuildChanges } from "#server/game/guild/guild_changes";
import { addMember } from "#server/game/guild/guild_members";
import { createGuild, editGuild, type Guild } from "#server/game/guild/guild_store";
import { createPlayer } from "#server/game/new_player";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { goToPhase } from "../guild_war/war_game";
import { sendRequest } from "../server/game/new_player";
import { expireShop } from "../support/expire_shop";
import { GUILD_COIN_ID, GUILD_MEDAL_ID } from "../support/items";
import { type OpenGame, openGame } from "../support/open_game";
import { type Play, playUnlockedGame, type RealServices, resetGame } from "../support/real_services";

const INHABITANTS_GUILD_ID = 900_001;
const { Signup, Preview, Safe, Scuffle, GVGEnd } = GVGTimeNodeType;

let game: OpenGame;
let player: Player;
let services: RealServices;
let change: Play["change"];

beforeAll(async () => {
  // The server makes new offers as time passes. They would cover the screens.
  GameDataPopWinds.queueOffer = () => {};
  game = await openGame();
  ({ player, services, change } = await playUnlockedGame(game));
  player.record.MineManager.Deep = 80;
  for (const prop of [player.record.AttackProp, player.record.HpProp]) prop.Level = 3000;
  services.service.settleOnlinePlayers();
  await game.play(3);
}, 60_000);

let tips: ReturnType<typeof vi.spyOn>;
beforeEach(async () => {
  await resetGame(game);
  tips = vi.spyOn(GF, "showTip").mockReturnValue(undefined as never);
});

const getShownTips = () => tips.mock.calls.map((call: unknown[]) => call[0]);
const open = <Window extends Component>(name: string, param?: unknown) =>
  game.openWindow<Window>(name as never, param);
const isOpen = (name: string) => ViewFactory.findView(name).some((proxy) => proxy.getMainComp()?.isShow);
async function joinGuild() {
  player.record.GuildManager.NextJoinTime = 0;
  if (!GuildManager.isJoinGuild())
    await change(() => sendRequest(player, "GuildJoin", { GuildId: INHABITANTS_GUILD_ID }));
}
async function leaveGuild() {
  if (GuildManager.isJoinGuild()) await change(() => sendRequest(player, "GuildLeave"));
}
const findGuildHome = () =>
  GameViewFactory.findView("guild_main_view")[0]?.getMainComp() as unknown as GuildMainView | undefined;
async function openGuildHome() {
  Notifier.trigger(GameEventType.HALL_SELECT_VIEW, Const.BOTTOM_TOGGLE.GUILD, { checkIndex: true });
  const home = await game.waitUntil(() => (findGuildHome()?.isShow ? findGuildHome() : undefined));
  await game.play(0.5);
  return home;
}

it("a player who has never opened the guild's page is also told about leaving the guild", async () => {
  GameViewFactory.findView("guild_main_view")[0]?.destroy();
  await joinGuild();
  await leaveGuild();
  expect(findGuildHome()).toBeUndefined();
  expect(getShownTips()).toEqual(["i18n_911"]);
});

it("a player without a guild is led to the list of guilds", async () => {
  await leaveGuild();
  Notifier.trigger(GameEventType.HALL_SELECT_VIEW, Const.BOTTOM_TOGGLE.GUILD, { checkIndex: true });
  await game.findWindow("guild_list_window");
  await game.play(0.5);
  expect(findGuildHome()?.isShow).toBe(false);
});

it("the guild's page shows its members, its boss and the buttons to its other screens", async () => {
  // During the sign-up for the war, its window would cover the page.
  goToPhase(GVGEnd);
  await joinGuild();
  getOrCreateStack(player.record, GUILD_COIN_ID).Count = 12_345;
  await change(() => {});
  const home = await openGuildHome();
  const getOtherMembers = () =>
    GuildManager.gameGuildInfo?.Members.values().filter(({ PlayerUid }) => PlayerUid !== player.id) ?? [];
  const getMemberNames = () =>
    getOtherMembers()
      .slice(0, 3)
      .map(({ Name }) => GuildManager.formatName(Name));
  const getStandNames = () => home.stands.slice(1).map(({ nameLabel }) => nameLabel.text);
  const before = getMemberNames();
  expect(getStandNames()).toEqual(before);
  const guild = editGuild(services.players, INHABITANTS_GUILD_ID) as Guild;
  await change(() => {
    delete guild.members[getOtherMembers()[2].PlayerUid];
    pushGuildChanges(services.players, guild.id);
  });
  expect([getStandNames(), getMemberNames()], "the next member takes the free place").toEqual([
    getMemberNames(),
    expect.not.arrayContaining([before[2]]),
  ]);
  // The names are in front of the members, even if these wear large wings.
  expect(home.nameTags.siblingIndex).toBeGreaterThan(
    Math.max(...home.stands.map(({ node }) => node.siblingIndex)),
  );
  expect(home.stands.every(({ nameLabel }) => nameLabel.node.parent === home.nameTags)).toBe(true);
  expect(home.coinsLabel.text).toBe("12.34A");
  expect(home.idLabel.text).toBe(`ID:${INHABITANTS_GUILD_ID}`);

  home.node.active = false;
  home.node.active = true;
  await game.play(0.5);
  const cards = home.cards.children.filter(({ active }) => active).map(({ name }) => name);
  expect(cards).toEqual(["guild_act_item", "item_gvg_entrance", "item-002"]);
  for (const [path, window] of [
    ["list.content.guild_act_item.btn_enter", "guild_boss_main_window"],
    ["top.btn_datail", "guild_details_window"],
    ["btn_science", "guild_mastery_window"],
    ["btn_shop", "guild_shop_window"],
  ]) {
    await game.tapAndWait(home.node.find(`win_Node.${path}`));
    expect(isOpen(window), path).toBe(true);
    await resetGame(game);
  }

  tips = vi.spyOn(GF, "showTip").mockReturnValue(undefined as never);
  const row = ConfigLoad.ExchangeStoreConfigData.getOne(1);
  vi.spyOn(ConfigLoad.ExchangeStoreConfigData, "getOne").mockReturnValue({ ...row, refreshType: 3 } as never);
  home.onClickShop();
  SystemInfo.showGuildShop = 0;
  home.onClickShop();
  SystemInfo.showGuildShop = 1;
  expect(getShownTips()).toEqual(["i18n_763", "i18n_912"]);
});

it("a player who is no longer in the guild is told why, and only once", async () => {
  await joinGuild();
  await openGuildHome();
  // The hall's icon for the war opens the page a second time, as a window.
  const onShowCallback = vi.fn();
  openWindow("guild_main_view", { onShowCallback });
  await game.waitUntil(() => isOpen("guild_main_view"));
  expect(onShowCallback).toHaveBeenCalledOnce();
  await open("guild_log_window");
  await change(() => sendRequest(player, "GuildLeave"));
  expect(getShownTips()).toEqual(["i18n_911"]);
  expect(isOpen("guild_log_window")).toBe(false);
  expect(findGuildHome()?.isShow).toBe(false);
  // The player isn't told again, whatever else changes.
  await change(() => {
    player.record.GuildManager.NextJoinTime = 0;
  });
  expect(getShownTips()).toHaveLength(1);
  await joinGuild();
  GuildManager.tipMsg = "i18n_31710029";
  await change(() => sendRequest(player, "GuildLeave"));
  expect(getShownTips()).toEqual(["i18n_911", "i18n_31710029"]);
  expect(GuildManager.tipMsg).toBe("");
  player.record.GuildManager.NextJoinTime = 0;
  // Join a friend's guild, which the friend then closes.
  const { players } = services;
  const guild = createGuild(players, { icon: 1, joinType: 1, joinCondition: 1, founder: 8 });
  const friend = createPlayer(players, 8);
  await change(() => {
    addMember(players, guild, friend.id, GuildPosition.President);
    addMember(players, guild, player.id);
  });
  await change(() => sendRequest(friend, "GuildDisband"));
  expect(getShownTips().at(-1)).toBe("i18n_31710046");
});

it("the shop sells what the player can pay for, within its limits", async () => {
  await joinGuild();
  getOrCreateStack(player.record, GUILD_MEDAL_ID).Count = 100;
  await change(() => {});
  const shop = await open<GuildShopWindow>("guild_shop_window");
  await game.waitUntil(() => shop.list.itemInitCompleted && shop.list.cellItemList.length > 0);
  const getShopItems = () =>
    shop.list.cellItemList.flatMap((row) => row.getComponentsInChildren(GuildShopItem));
  const stock = player.record.ShopMgr.get(1)?.CircleStats;
  const getPrice = (id: number) =>
    ConfigLoad.ExchangeGoodsConfigData.getPrice(id, stock?.get(id)?.RandomDiscount ?? 1);
  const first = getShopItems()[0];
  await game.tapAndWait(first.buyButton.node);
  expect(getShownTips()).toEqual(["i18n_917"]);
  expect(first.priceLabel.color).toBe("#f72025");
  expect(getShopItems()[6].priceLabel.text, "the full price is shown").toBe(`${getPrice(7)}`);

  getOrCreateStack(player.record, GUILD_MEDAL_ID).Count = 2 * getPrice(4);
  await change(() => {});
  const fourth = getShopItems()[3];
  expect(fourth.priceLabel.color).toBe("#ffffff");
  expect(fourth.quotaLabel.text).toBe("4/4");
  await game.tapAndWait(fourth.buyButton.node);
  const buying = await game.findWindow<GuildBuyWindow>("guild_buy_window");
  await game.tapAndWait(buying.node.find("window.max:but"));
  await game.tapAndWait(buying.sureButton.node);
  await game.findWindow("reward_show_window");
  expect(getOrCreateStack(player.record, GUILD_MEDAL_ID).Count).toBe(0);
  expect(getShopItems()[3].quotaLabel.text).toBe("2/4");

  // The player buys one more on another device, while this one is asleep.
  services.disconnect();
  const sold = stock?.get(4);
  if (sold) sold.CircleBuyCount++;
  services.signIn(player.id);
  await game.play(2);
  expect(getShopItems()[3].quotaLabel.text).toBe("1/4");

  getOrCreateStack(player.record, GUILD_MEDAL_ID).Count = 2 * getPrice(4);
  await change(() => {});
  getShopItems()[3].onClickBuy();
  const again = await game.findWindow<GuildBuyWindow>("guild_buy_window");
  again.onClickMax();
  again.onClickSure();
  await game.play(0.5);
  const { soldOut, priceNode, amountLabel, quota } = getShopItems()[3];
  expect(soldOut.active).toBe(true);
  expect(priceNode.active).toBe(false);
  expect(amountLabel.text).toBe("");
  expect(quota.active).toBe(false);

  // A bubble that the player gets elsewhere is shown as sold out.
  expect(getShopItems()[6].soldOut.active).toBe(false);
  getOrCreateStack(player.record, GUILD_MEDAL_ID).Count = 100_000;
  await change(() => give(player.record, [{ itemId: 11143007, count: 1 }]));
  expect(getShopItems()[6].soldOut.active).toBe(true);

  await change(() => expireShop(player, 1));
  getShopItems()[0].onClickBuy();
  (await game.findWindow<GuildBuyWindow>("guild_buy_window")).onClickSure();
  await game.play(0.5);
  expect(getShopItems()[3].soldOut.active, "the new stock is shown after the refusal").toBe(false);

  // A player who opens the shop just before it is restocked sees the new items, too.
  shop.close();
  Object.assign(player.record.ShopMgr.get(1) ?? {}, { NextRefreshTime: clock.now() + 3000 });
  await open("guild_shop_window");
  await game.play(5);
  expect(player.record.ShopMgr.get(1)?.NextRefreshTime).toBeGreaterThan(clock.now());
});

it("the bargain shop is open to players who have unlocked the offers", async () => {
  const visit = () => sendRequest(player, "ShopMainInfo", { ShopId: 101 }).Code;
  player.record.MaxProgress = 220_101_011;
  expect(visit()).not.toBe(0);
  player.record.MaxProgress = 220_102_011;
  expect(visit()).toBe(Code.Ok);
  // After a downgrade, the record may contain items from a newer version of the tables. They aren't shown.
  player.record.ShopMgr.get(101)?.CircleStats.getOrCreate(9999, { GoodsId: 9999 });
  const shop = await open<GuildShopWindow>("guild_shop_window", { shopId: 101, costId: 11024001 });
  await game.waitUntil(() => shop.list.itemInitCompleted && shop.list.cellItemList.length > 0);
  expect(shop.title.text).toBe("Bargain Shop");
  expect(shop.refresh.active).toBe(false);
  const shownGoodsIds = ExchangeShops.getStock(101)?.items.map(({ GoodsId }) => GoodsId);
  expect(shownGoodsIds).toEqual(ConfigLoad.ExchangeStoreConfigData.getOne(101)?.goodsID);
});

it("help has the requested title, and is as high as its text", async () => {
  const help = await open<GuildHelpWindow>("guild_help_window", { title: "i18n_3", name: "guildboss" });
  await game.play(0.5);
  expect(help.title.text).toBe("Reminder");
  expect(help.content.children.length).toBe(4);
  expect(help.windowNode?.height).toBeLessThan(600);
});

it("another guild is shown without any controls to manage it", async () => {
  const guild = new GameEntity.GameGuild();
  guild.MsgReadFromBuffer(sendRequest(player, "GuildMainInfoOther", { GuildId: 900_002 }).Data);
  vi.spyOn(GuildManager, "isAuthority").mockReturnValue(true);
  const window = await open<GuildRankDetailsWindow>("guild_rank_details_window", guild);
  await game.waitUntil(() => window.list.itemInitCompleted);
  expect(window.idLabel.text).toBe("ID:900002");
  expect(window.list.cellItemList.some((cell) => cell.find("manage")?.active)).toBe(false);
});

it.each([
  [29, 210_000, "210000/214400"],
  [30, 230_000, "230000/MAX"],
])("a guild on level %i with %i experience shows %s", async (GuildLevel, Exp, text) => {
  const guild = Object.assign(new GameEntity.GameGuild(), { GuildLevel, Exp });
  const window = await open<GuildRankDetailsWindow>("guild_rank_details_window", guild);
  expect(window.expText.text).toEqual(text);
  expect(window.exp.progress === 1).toEqual(GuildLevel === 30);
});

it.each([
  ["before the sign-up", Signup, -100, false, /^i18n_11281\(00:01:40\)/, "i18n_11283", false],
  ["sign-up, not signed up", Signup, 1, false, /^i18n_11280\(53:59:59\)/, "i18n_11268", false],
  ["sign-up, signed up", Signup, 1, true, /^i18n_11279\(76:59:59\)/, "i18n_11270", false],
  ["after the sign-up, signed up", Preview, -60, true, /^i18n_11279\(00:31:00\)/, "i18n_11270", false],
  ["after the sign-up, not signed up", Preview, 60, false, /^i18n_11279\(00:29:00\)/, "i18n_11269", false],
  ["before the war, signed up", Preview, 60, true, /^i18n_11279\(00:29:00\)/, "i18n_11270", true],
  ["during the war, signed up", Scuffle, 60, true, /^i18n_11278\(00:22:00\)/, "i18n_11270", true],
  ["during the war, not signed up", Safe, 60, false, /^i18n_11278\(00:29:00\)/, "i18n_11269", false],
  ["after the war", GVGEnd, 60, true, /^i18n_11281\(90:29:00\)/, "i18n_11283", false],
])("the week of the war: %s", (_name, phase, secondsLater, isSignedUp, text, signUp, canEnter) => {
  goToPhase(phase, secondsLater);
  vi.spyOn(GuildManager, "isSelfGvgSignUpTimeValid").mockReturnValue(isSignedUp);
  const week = getWarWeek();
  expect(week.signUpText).toEqual(signUp);
  expect(week.canEnter).toEqual(canEnter);
  expect(week.phaseText).toMatch(text);
});

it("a member signs up once, when the guild is ready", async () => {
  await joinGuild();
  goToPhase(Signup);
  void GuildManager.c2sGetMyGuildData();
  await game.play(0.3);
  const window = await open<GuildGvgSignupWindow>("guild_gvg_signup_window");
  await game.play(0.5);
  expect(window.changeButton.active).toBe(true);
  expect(window.membersButton.active).toBe(false);
  const signUp = () => game.tapAndWait(window.signUpButton.node);
  const memberCondition = vi.spyOn(GuildManager, "getGuildCount").mockReturnValue({ txt: "", result: false });
  const signInCondition = vi
    .spyOn(GuildManager, "getGuildSignup")
    .mockReturnValue({ txt: "", result: false });
  await signUp();
  memberCondition.mockReturnValue({ txt: "", result: true });
  await signUp();
  signInCondition.mockRestore();
  expect(getShownTips()).toEqual(["i18n_11272", "i18n_11273"]);
  await signUp();
  const confirm = await game.findWindow<Component>("msg_box_window");
  await game.tapAndWait(confirm.node.find("window.right:but"));
  expect(window.success.active).toBe(true);
  expect(window.signCountLabel.text).toBe("Signed up: 1");
  await game.play(6);
  expect(window.success.active).toBe(false);
  expect(window.signUpText.text).toBe("Signed Up");
  ViewFactory.closeWindow("msg_box_window");
  await game.play(0.5);
  await signUp();
  expect(getShownTips().at(-1)).toBe("i18n_11270");
  await game.tapAndWait(window.changeButton);
  await game.tapAndWait(window.rankPage.find("conditions.condition_cell_0.btnClick"));
  expect(window.conditionPage.active).toBe(false);
  expect(getShownTips().at(-1)).toBe("i18n_11274");
});

it("guild prizes are shown for each war, and player prizes once", async () => {
  const window = await open<GuildGvgRewardWindow>("guild_gvg_reward_window");
  const getState = () => [window.warLabel.text, window.subArrow.active, window.addArrow.active];
  expect(getState()).toEqual(["War 1", false, true]);
  for (let war = 0; war < 6; war++) await game.tapAndWait(window.addArrow);
  expect(getState()).toEqual(["War 5", true, false]);
  window.onClickTab(undefined, 1);
  expect(window.guildHeader.active).toBe(false);
  expect(window.list.getCellDatalist()?.length).toBe(9);
  window.onClickTab(undefined, 0);
  expect(getState()).toEqual(["War 5", true, false]);
});

it("the last war's ranking uses the entries of that war", async () => {
  const results = new GameEntity.GvGSettlement();
  results.MsgReadFromBuffer(encodeSnapshot({}), true);
  results.WarID = 3;
  const rank = Object.assign(new GameEntity.GvGRankUnit(), { GuildId: 7, Name: "Owls", Score: 12, Level: 2 });
  results.GuildGVGRank.add(7, rank);
  GameDataGVG.GvgSettlementData = results;
  const window = await open<GuildGvgHistoryRankWindow>("guild_gvg_history_rank_window", {
    guildRank: GvgRankType.GvgHistoryGuildRank,
  });
  await game.waitUntil(() => window.list.itemInitCompleted && window.list.cellItemList.length > 0);
  const cell = window.list.cellItemList[0].getComponent(GvgRankGuildCell);
  expect(window.title.text).toBe("War 3");
  expect(cell?.nameLabel.text).toBe("Owls");
  expect(cell?.scoreLabel.text).toBe("12");
});
