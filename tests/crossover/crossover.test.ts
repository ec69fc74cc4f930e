import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import type { ComponentName } from "#engine/component";
import type { Node } from "#engine/node";
import { Node as SceneNode } from "#engine/node";
import { Label } from "#engine/widgets/label";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import GameDataLinkageCard from "#scripts/crossover/cards/gamedata_linkage_card";
import type { LinkageCardDetailsWindow } from "#scripts/crossover/cards/linkage_card_details_window";
import type { LinkageCardKeyConvertWindow } from "#scripts/crossover/cards/linkage_card_key_convert_window";
import type { LinkageCardPageListView } from "#scripts/crossover/cards/linkage_card_page_list_view";
import type { LinkageCardRewardShowWindow } from "#scripts/crossover/cards/linkage_card_reward_show_window";
import { Linkage86Manager } from "#scripts/crossover/gamedata_linkage86";
import { getHubOffers } from "#scripts/crossover/hub_offers";
import type { Linkage86Window } from "#scripts/crossover/linkage86_window";
import { GameEntity } from "#scripts/entity/game_entity";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { holdPopups } from "#scripts/global/windows/popup_queue";
import { getOrCreateStack } from "#server/game/bag";
import { createPlayer } from "#server/game/new_player";
import type { Player } from "#server/game/player";
import { seedRandom } from "#server/game/random";
import { settle } from "#server/game/settle";
import { sendRequest } from "../server/game/new_player";
import { type OpenGame, openGame } from "../support/open_game";
import { type Play, playUnlockedGame, resetGame } from "../support/real_services";
import { isLit } from "../support/screen_contents";

const COUPON_ID = 11015003;
const CARD_TWO_ID = 201;
const SPECIAL_CARD_ID = 255;
const AFTER_EVENT_MS = Date.parse("2031-01-03T12:00:00Z");

let game: OpenGame;
let player: Player;
let friend: Player;
let play: Play;

beforeAll(async () => {
  game = await openGame();
  play = await playUnlockedGame(game);
  player = play.player;
  await play.change(() => settle(player));
  friend = createPlayer(play.services.players, 4711);
  friend.record.StringPropMgr.nick = "i18n_27, (Ben)";
  friend.record.MaxProgress = player.record.MaxProgress;
}, 60_000);

beforeEach(async () => {
  SystemInfo.communityPage = "";
  await resetGame(game);
});

const openHub = () => game.openWindow<Linkage86Window>("linkage86_window");

async function openPage<Page>(hub: Linkage86Window, tab: number, name: ComponentName) {
  await game.tapAndWait(hub.bar.children[tab]);
  return game.waitUntil(() => hub.content.getComponentInChildren(name)) as Promise<Page>;
}

async function setCardCounts(id: number, Normal: number, Star = 0) {
  const card = Object.assign(new GameEntity.GameLinkageCardItem(), { Count: Normal + Star, Normal, Star });
  await play.change(() => player.record.LinkageCardMgr.BagManager.add(id, card));
}

const countCards = () =>
  player.record.LinkageCardMgr.BagManager.values().reduce((sum, { Count }) => sum + Count, 0);

const getTexts = (node: Node) => node.getComponentsInChildren(Label).map(({ text }) => text);

it("shows one visitor at a time on a screen, and rewards the player once for finding all eight", async () => {
  const view = play.hall.node.addChild(new SceneNode("screen"));
  const getIcons = () => view.children.filter(({ name }) => name === "linkage86_find_icon");
  const addVisitor = (index: number) => Linkage86Manager.addLinkageIcon({ index, view, pos: { x: 5, y: 6 } });
  SystemInfo.linkage86 = 0;
  addVisitor(0);
  SystemInfo.linkage86 = 1;
  // A screen that was opened before the event gets its visitor when the event is unlocked.
  const isUnlock = vi.spyOn(SystemLock, "isUnlock").mockReturnValue(false);
  addVisitor(0);
  await game.play(0.3);
  expect(getIcons()).toHaveLength(0);
  isUnlock.mockRestore();
  // No visitor appears below the pointer of a tutorial, where it would catch the tap.
  holdPopups("lesson", 5);
  Notifier.trigger(GameEventType.SYSTEM_UNLOCK);
  await game.play(0.3);
  expect(getIcons()).toHaveLength(0);
  holdPopups("lesson", 0);
  Notifier.trigger(GameEventType.SYSTEM_UNLOCK);
  await game.waitUntil(() => getIcons().length);
  for (let index = 0; index < 8; index++) {
    // Some screens request their visitor each time they are shown.
    addVisitor(index);
    addVisitor(index);
    await game.waitUntil(() => getIcons().length);
    addVisitor(index);
    await game.play(0.3);
    expect(getIcons().length).toBe(1);
    expect(getIcons()[0].x).toBe(5);
    expect(isLit(RedDotKey.Linkage86Collect)).toBe(false);
    await game.tapAndWait(getIcons()[0]);
    await game.waitUntil(() => getIcons().length === 0);
  }
  expect(isLit(RedDotKey.Linkage86Collect)).toBe(true);
  addVisitor(3);
  await game.play(0.3);
  expect(getIcons()).toHaveLength(0);

  const hub = await openHub();
  const hunt = await openPage<{ node: Node }>(hub, 5, "linkage86_tab4_window");
  const chest = hunt.node.find("bg.box");
  await game.tapAndWait(chest);
  (await game.findWindow<BaseWindow>("reward_show_window")).close();
  await game.play(0.5);
  expect(isLit(RedDotKey.Linkage86Collect)).toBe(false);
  expect(chest?.find("mask")?.active).toBe(true);
  // A second tap sends nothing. Otherwise the server would refuse it with a message.
  const tips = vi.spyOn(GF, "showTip").mockReturnValue(undefined as never);
  await game.tapAndWait(chest);
  expect(tips).not.toHaveBeenCalled();
  view.destroy();
});

it("draws cards once for a double tap on a coupon, and lists the special card only once it is owned", async () => {
  seedRandom(11);
  await play.change(() => {
    getOrCreateStack(player.record, COUPON_ID).Count = 2;
  });
  const hub = await openHub();
  const page = await openPage<LinkageCardPageListView>(hub, 2, "linkage_card_page_list_view");
  await game.waitUntil(() => page.list.itemInitCompleted);
  expect(GameDataLinkageCard.getCardsTableViewList()).toHaveLength(54);
  const button = page.node.find("BTM.btn_coupon") as Node;
  const earlierCount = countCards();
  game.tap(button);
  game.tap(button);
  const deal = await game.findWindow<LinkageCardRewardShowWindow>("linkage_card_reward_show_window");
  await game.waitUntil(() => deal.okButton.active);
  expect(deal.table.node.children.length).toEqual(countCards() - earlierCount);
  expect(page.couponCountLabel.text).toBe("1");
  await game.tapAndWait(deal.okButton);
  await setCardCounts(SPECIAL_CARD_ID, 0, 1);
  expect(GameDataLinkageCard.getCardsTableViewList()).toHaveLength(55);
  seedRandom();
});

it("gives a spare card to another player by code, and accepts one of theirs", async () => {
  const showTip = vi.spyOn(core.UIUtils, "showTip").mockReturnValue(undefined as never);
  await setCardCounts(CARD_TWO_ID, 1);
  const details = await game.openWindow<LinkageCardDetailsWindow>("linkage_card_details_window", {
    cardId: CARD_TWO_ID,
  });
  expect(details.giveButton.interactable).toBe(false);
  await setCardCounts(CARD_TWO_ID, 2);
  expect(details.giveButton.interactable).toBe(true);
  await game.tapAndWait(details.giveButton.node);
  const gift = await game.findWindow<BaseWindow>("linkage_card_giveAway_window");
  // The window ignores taps while it opens, so that a double tap doesn't give the card away.
  await game.play(0.5);
  await game.tapAndWait(gift.node.find("windowNode.btn_giveAway"));
  expect(showTip.mock.calls).toEqual([["i18n_10431"]]);
  const code = game.hostCalls.find(([method]) => method === "copyText")?.[1] as string;
  // The card counts as owned until another player has accepted it.
  expect(code.slice(0, 3)).toBe("DA#");
  expect(getTexts(details.cardItem.front)).toEqual(expect.arrayContaining(["x2"]));

  expect(sendRequest(friend, "LinkageCardUseCDK", { CardCDK: code }).CardId).toBe(CARD_TWO_ID);
  await play.change(() => {});
  expect(gift.isShow).toBe(false);
  expect(details.giveButton.interactable).toBe(false);
  await resetGame(game);

  const card = Object.assign(new GameEntity.GameLinkageCardItem(), { Count: 2, Normal: 2 });
  friend.record.LinkageCardMgr.BagManager.add(CARD_TWO_ID + 1, card);
  const { CardCDK } = sendRequest(friend, "LinkageCardGetCDK", { CardId: CARD_TWO_ID + 1 });
  const window = await game.openWindow<LinkageCardKeyConvertWindow>("linkage_card_key_convert_window");
  const tips = vi.spyOn(GF, "showTip").mockReturnValue(undefined as never);
  for (const wrong of ["DH#45678901234567", "DA#4567890123", "DA#45678901234567890"]) {
    window.editBox.text = wrong;
    await game.tapAndWait(window.confirmButton);
  }
  // These codes weren't sent. A refusal by the server would have shown another text.
  expect(tips.mock.calls).toEqual(Array(3).fill(["i18n_11460"]));
  window.editBox.text = `  ${CardCDK} `;
  await game.tapAndWait(window.confirmButton);
  await game.findWindow("linkage_card_reward_show_window");
  expect(window.isShow).toBe(false);
  expect(GameDataLinkageCard.isHeld(CARD_TWO_ID + 1)).toBe(true);

  const records = await game.openWindow<BaseWindow>("linkage_card_record_window");
  await game.waitUntil(() => getTexts(records.node).some((text) => text.includes("Ben")));
  const recordTexts = getTexts(records.node).filter((text) => text.includes("Ben"));
  expect(recordTexts).toEqual([
    "Received from [Server 1] i18n_27, (Ben):",
    "Sent to [Server 1] i18n_27, (Ben):",
  ]);
});

it("opens the window for a code from a link, until the code has been sent", async () => {
  core.Share.setQuery({ funcType: "card_share", extra: "DA#NEWCODE2345678" });
  GameDataLinkageCard.tryShowCdKeyWindow();
  const window = await game.findWindow<LinkageCardKeyConvertWindow>("linkage_card_key_convert_window");
  expect(window.editBox.text).toBe("DA#NEWCODE2345678");
  const tips = vi.spyOn(GF, "showTip").mockReturnValue(undefined as never);
  await game.tapAndWait(window.confirmButton);
  expect(tips.mock.calls).toEqual([["i18n_11459"]]);
  expect(window.isShow).toBe(true);
  window.close();
  GameDataLinkageCard.tryShowCdKeyWindow();
  await game.play(0.5);
  expect(window.isShow).toBe(false);
  core.Share.setQuery({});
});

it("finds the player behind an invite code, and keeps them as the inviter", async () => {
  const tips = vi.spyOn(core.UIUtils, "showTip").mockReturnValue(undefined as never);
  const hub = await openHub();
  const page = await openPage<{ node: Node }>(hub, 3, "linkage_card_page_task_view");
  await game.tapAndWait(page.node.find("btm.btn_bind"));
  const editor = await game.findWindow<LinkageCardKeyConvertWindow>("linkage_card_bind_player_editor_window");
  for (const wrong of ["4711x", GameDataLinkageCard.getMyInviteCode(), "4799"]) {
    editor.editBox.text = wrong;
    await game.tapAndWait(editor.confirmButton);
  }
  expect(tips.mock.calls.map(([text]) => text)).toEqual(["i18n_11460", "i18n_11460", "i18n_1076"]);
  editor.editBox.text = "4711";
  await game.tapAndWait(editor.confirmButton);
  const question = await game.findWindow<LinkageCardKeyConvertWindow>("linkage_card_bind_player_window");
  expect(getTexts(question.headNode)).toContain("i18n_27, (Ben)");
  await game.tapAndWait(question.confirmButton);
  expect(tips.mock.lastCall).toEqual(["i18n_31660008"]);
  expect(GameDataLinkageCard.getBindedpId()).toBe(4711);
  await game.tapAndWait(page.node.find("btm.btn_friend"));
  const friends = await game.findWindow<BaseWindow>("linkage_card_friends_window");
  await game.waitUntil(() => friends.node.find("windowNode.none")?.active);
  friends.close();
  const guest = createPlayer(play.services.players, 4712);
  Object.assign(guest.record.StringPropMgr, { nick: "Cleo" });
  guest.record.MaxProgress = 220102051;
  sendRequest(guest, "PersistClientSet", { type: 3001, intData: 1 });
  sendRequest(guest, "Bind_Invite_Data", { BindPlayerUid: player.id });
  await game.tapAndWait(page.node.find("btm.btn_friend"));
  const updatedFriends = await game.findWindow<BaseWindow>("linkage_card_friends_window");
  await game.waitUntil(() => getTexts(updatedFriends.node).includes("Cleo"));
  expect(getTexts(updatedFriends.node)).toEqual(expect.arrayContaining(["Normal 2-5", "Server: 1"]));
  expect(getTexts(updatedFriends.node).join(), "the friend hides the VIP level").not.toContain("VIP");
});

it("rewards the player for sharing, even if the connection is lost in the meantime", async () => {
  vi.spyOn(core.Frame, "canShare2SNS").mockReturnValue(true);
  const start = vi.spyOn(core.Share, "start").mockReturnValue();
  const login = vi.spyOn(core.LoginManager, "isContentServer", "get").mockReturnValue(false);
  const [gift] = getHubOffers();
  const getClaimedCount = () => getHubOffers().find(({ title }) => title === gift.title)?.claimedCount;
  gift.take();
  start.mock.calls[0][0].success?.();
  await game.play(1);
  expect(getClaimedCount()).toBe(0);
  login.mockReturnValue(true);
  await game.findWindow("reward_show_window");
  expect(getClaimedCount()).toBe(1);
});

it("grants the reward for sharing the event once", async () => {
  const start = vi.spyOn(core.Share, "start").mockImplementation(({ success }) => success?.());
  const home = (await openHub()).content.getChildByName("linkage86_tab1_window");
  const chest = home?.find("share.gift.box");
  await game.tapAndWait(chest);
  (await game.findWindow<BaseWindow>("reward_show_window")).close();
  await game.tapAndWait(chest);
  expect(start).toHaveBeenCalledTimes(1);
  expect(chest?.find("done")?.active).toBe(true);
});

it("shows the tabs of running events, and removes them when the events end", async () => {
  const getShownTabs = (window: Linkage86Window) =>
    window.bar.children.map(({ active }) => Number(active)).join("");
  // Without a community page on the web, the links to it are hidden.
  const hubWithoutPage = await openHub();
  expect(getShownTabs(hubWithoutPage)).toBe("101111");
  expect(hubWithoutPage.clubNode.active).toBe(false);
  expect(isLit(RedDotKey.LinkageEaster)).toBe(false);
  await resetGame(game);
  SystemInfo.communityPage = "https://page.test";
  const hub = await openHub();
  const getTabs = () => getShownTabs(hub);
  expect(getTabs()).toBe("111111");
  expect(hub.timeRow.active).toBe(false);
  expect(hub.clubNode.active).toBe(true);
  await openPage(hub, 2, "linkage_card_page_list_view");
  expect(hub.timeRow.active).toBe(true);
  expect(hub.clubNode.active).toBe(false);
  vi.spyOn(ServerTime, "getServerTimeMS").mockReturnValue(AFTER_EVENT_MS);
  await game.play(1.5);
  // The open page stays until the player leaves it.
  const page = hub.content.getChildByName("linkage_card_page_list_view");
  expect(getTabs()).toBe("110000");
  expect(page?.active).toBe(true);
});
