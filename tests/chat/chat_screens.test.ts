import {
  TIME_ONE_DAY_MSEC,
  TIME_ONE_HOUR_MSEC,
  TIME_ONE_MIN_MSEC,
} from "#scripts/client_core/time/time_const";
import "#scripts/client_core/main";
import { beforeAll, beforeEach, describe, expect, it, onTestFinished, vi } from "vitest";
import { clock } from "#engine/clock";
import { game as engine } from "#engine/game";
import type { Node } from "#engine/node";
import { NodeEvent } from "#engine/node";
import { scheduler } from "#engine/scheduler";
import { touches } from "#engine/touch";
import { Label } from "#engine/widgets/label";
import type { ChatGuildView } from "#scripts/chat/chat_base_view";
import type { ChatEntranceView } from "#scripts/chat/chat_entrance_view";
import { chatMsgKey, type StoredMessage } from "#scripts/chat/chat_kinds";
import type { ChatReportReasonWindow } from "#scripts/chat/chat_report_reason_window";
import { type ChatScrollView, ScrollState } from "#scripts/chat/chat_scroll_view";
import type { ChatWindow } from "#scripts/chat/chat_window";
import { FriendsItemView } from "#scripts/chat/friends_item_view";
import type { FriendsWindow } from "#scripts/chat/friends_window";
import { ChatMgr } from "#scripts/chat/gamedata_chat";
import { FriendsMgr } from "#scripts/chat/gamedata_friends";
import { updateMessageList } from "#scripts/chat/message_list_update";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { emChatChannel } from "#scripts/commons/chat/im_models";
import { socialScene } from "#scripts/game_data/gamedata_social";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import type { CommonHead } from "#scripts/global/widgets/common_head";
import { saveDrafts } from "#scripts/global/windows/drafts";
import type { HallScene } from "#scripts/hall/hall_scene";
import { emChatChannelType, FriApplyStatus, MessageType } from "#scripts/protocol/chat_codes";
import type { SocialPersonalV2Window } from "#scripts/social/social_personal_v2_window";
import type { SocialPersonalWindow } from "#scripts/social/social_personal_window";
import { createProfile } from "#server/chat/profiles";
import { SmallTalk } from "#server/chat/small_talk";
import { conversationsByLanguage } from "#server/chat/small_talk_lines";
import { addMember, removeMember } from "#server/game/guild/guild_members";
import { editGuild, type Guild as GuildRecord } from "#server/game/guild/guild_store";
import { getPlayerDirectory } from "#server/game/inhabitants/player_directory";
import { clock as device } from "../client_core/scripted_connections";
import { type OpenGame, openGame } from "../support/open_game";
import { playUnlockedGame, type RealServices, resetGame } from "../support/real_services";
import { type Chatter, openChat } from "./chat_world";

const { World, Guild, Private, Activity } = emChatChannel;
const BEA = 2;
const CAT = 3;

let game: OpenGame;
let services: RealServices;
let hall: HallScene;
let world: ReturnType<typeof openChat>;
let bea: Chatter;
const tips = vi.fn();

beforeAll(async () => {
  game = await openGame();
  const opened = await playUnlockedGame(game);
  ({ services, hall } = opened);
  opened.player.record.StringPropMgr.nick = "Me";
  opened.player.record.PayStatsManager.TotalPayCNY = 1;
  world = openChat(services.service);
  Object.assign(SystemInfo, world.settings);
  Notifier.trigger(GameEventType.SYSTEM_UNLOCK);
  await game.waitUntil(() => ChatMgr.isLogin());
  bea = await world.connectPlayer(BEA, "Bea");
  await game.play(2);
}, 90_000);

/** Begins each test without friends and conversations. */
beforeEach(async () => {
  await resetGame(game);
  for (const { playerId } of FriendsMgr.friendsList) await FriendsMgr.deleteFriend(playerId);
  for (const playerId of ChatMgr.getServerPrivateSessionIds()) await ChatMgr.deletePrivateSession(playerId);
  tips.mockReset();
  vi.spyOn(GF, "showTip").mockImplementation(tips);
  // Waits for the cooldown after the last message.
  await game.play(6);
});

const getShownTexts = (node: Node | undefined) =>
  (node?.getComponentsInChildren(Label) ?? [])
    .filter(({ node: { activeInHierarchy, opacity } }) => activeInHierarchy && opacity > 0)
    .map(({ text }) => text);

async function openChatWindow(opening = {}) {
  const window = await game.openWindow<ChatWindow>("chat_window", opening);
  await game.play(1);
  return window;
}

const getMessageList = (window: ChatWindow) =>
  window.contentArea.node.children
    .find(({ active }) => active)
    ?.getComponentInChildren<ChatScrollView>("chat_scroll_view") as ChatScrollView;

const getShownMessages = (list: ChatScrollView) =>
  list
    .getItems()
    .filter(({ node }) => node)
    .map(({ data }) => data.commonPart?.content);

/** Types a text as a player does. The window reads it when the player leaves the field. */
function typeText(window: ChatWindow, text: string) {
  window.edit.text = text;
  window.onTyped();
}

let lastMessageId = 1_000_000;

const createMessage = (
  content: string,
  values: { sender?: number; time?: number; key?: chatMsgKey } = {},
) => {
  const { sender = BEA, time = ServerTime.getServerTimeMS(), key = chatMsgKey.text_other } = values;
  return {
    key,
    commonPart: {
      content,
      senderUserId: sender,
      type: MessageType.Text,
      channelType: emChatChannelType.WorldChat,
    },
    serverPart: { messageId: ++lastMessageId, serverTime: time },
  } as unknown as StoredMessage;
};

it("keeps the text typed in each tab, and says why a message can't be sent", async () => {
  const window = await openChatWindow({ channelType: World });
  expect(window.title.text).toBe("World Channel ");
  typeText(window, "  hi i18n_27 <b>all</b> ");
  window.tabContainer.changeTab(1);
  await game.play(0.5);
  expect(window.title.text).toBe("Event");
  expect(window.edit.text).toBe("");
  window.tabContainer.changeTab(0);
  expect(window.edit.text).toBe("  hi i18n_27 <b>all</b> ");
  game.tap(window.inputNode.getChildByName("send") as Node);
  window.edit.text += "and more";
  await game.play(0.5);
  expect(bea.receivedMessages.at(-1)).toBe("Push hi i18n_27 <b>all</b>");
  expect(window.edit.text).toBe("and more");
  const [cell] = getMessageList(window).getItems().slice(-1);
  expect(getShownTexts(cell.node)).toContain("hi i18n_27 <b>all</b>");
  expect(getShownTexts(cell.node)).toContain("Me");
  expect(cell.node?.find("head.head")?.active).toBe(true);

  const refusals: [text: string, tip: string | undefined][] = [
    ["too soon", "i18n_1029"],
    ["", undefined],
    ["olá", "i18n_848"],
    ["   ", "i18n_849"],
  ];
  for (const [text, tip] of refusals) {
    tips.mockReset();
    typeText(window, text);
    await game.tapAndWait(window.inputNode.getChildByName("send"));
    expect(tips.mock.lastCall?.[0]).toBe(tip);
    await game.play(6);
  }
  window.tabContainer.changeTab(2);
  await game.play(0.5);
  await game.tapAndWait(window.inputNode.getChildByName("send"));
  expect(tips).toHaveBeenLastCalledWith("i18n_149");
});

it("explains what unlocks the guild's tab, while a tap on its lock only says that it is locked", async () => {
  vi.spyOn(SystemLock, "isUnlock").mockImplementation((key) => key !== SystemTargetType.GUILD);
  vi.spyOn(core.UIUtils, "showTip").mockImplementation(tips);
  const { tabBar } = await openChatWindow();
  const tapAndGetTips = (path: string) => {
    tips.mockReset();
    game.tap(tabBar.find(path) as Node);
    return tips.mock.calls.map(([text]) => text);
  };
  expect(tapAndGetTips("toggle_guild")).toEqual([SystemLock.getDesc(SystemTargetType.GUILD)]);
  expect(tapAndGetTips("toggle_guild.lock")).toEqual(["i18n_847"]);
});

describe("the list of messages", () => {
  let list: ChatScrollView;
  const states: ScrollState[] = [];

  beforeEach(async () => {
    list = getMessageList(await openChatWindow({ channelType: World }));
    list.setScrollStateListener((state) => void states.push(state));
  });

  it("has cells for visible messages only, and shows each message at its position", async () => {
    const tallText = "word ".repeat(300);
    const texts = Array.from({ length: 50 }, (_, index) => (index === 20 ? tallText : `n${index}`));
    list.setData(texts.map((text) => createMessage(text)));
    expect(list.isScrollEnd()).toBe(true);
    expect(getShownMessages(list).at(-1)).toBe("n49");
    expect(getShownMessages(list).length).toBeLessThan(12);
    list.scrView.scrollToTop();
    await game.play(0.1);
    expect(getShownMessages(list)[0]).toBe("n0");
    expect(states.at(-1)).toEqual(ScrollState.start);

    // Scroll past the tall message. There, one end of the range of visible messages stays the same for a
    // while.
    const { y, height } = list.getItems()[20];
    for (const offset of [-y - 300, -y + 100, -y + height - 500, -y + height - 200]) {
      list.scrView.scrollToOffset({ y: offset });
      await game.play(0.1);
      const visible = list
        .getItems()
        .filter((item) => item.y > -offset - 800 && item.y - item.height < -offset);
      expect(visible.every(({ node }) => node)).toBe(true);
    }

    // Older messages are added above, and the visible ones stay in place.
    list.scrView.scrollToTop();
    await game.play(0.1);
    const first = list.getItems()[0];
    const position = first.node?.worldPosition.y;
    list.insertData(0, [createMessage("older"), createMessage("old")]);
    await game.play(0.1);
    expect(
      list
        .getItems()
        .slice(0, 3)
        .map(({ data }) => data.commonPart?.content),
    ).toEqual(["older", "old", "n0"]);
    expect(first.node?.worldPosition.y).toBeCloseTo(position as number, 0);
    list.setData([
      createMessage("own purchase", { key: undefined }),
      { ...createMessage("none"), key: undefined },
    ]);
    expect(list.getItems().length).toBe(1);
  });

  it("opens a menu next to a message, to copy it or, while it is recent, to report it", async () => {
    const setClipboardData = vi
      .spyOn(core.Device, "setClipboardData")
      .mockImplementation(({ success }) => success?.());
    list.setData([
      createMessage("old news", {
        time: ServerTime.getServerTimeMS() - 6 * TIME_ONE_HOUR_MSEC - TIME_ONE_MIN_MSEC,
      }),
      createMessage("rude"),
      createMessage("my own", { key: chatMsgKey.text_my }),
    ]);
    await game.play(0.1);
    const getContentNode = (index: number) => list.getItems()[index].node?.getChildByName("content");
    await game.tapAndWait(getContentNode(2));
    const { menuMineNode: own, menuOthersNode: menu } = list;
    expect(own.node.active).toBe(true);
    expect(own.reportButton.active).toBe(false);
    await game.tapAndWait(own.node.getChildByName("btn_copy"));
    await game.tapAndWait(getContentNode(0));
    expect(menu.node.active).toBe(true);
    expect(menu.reportButton.active).toBe(false);
    expect(list.scrView.locked).toBe(true);
    await game.tapAndWait(menu.node.getChildByName("btn_copy"));
    expect(setClipboardData).toHaveBeenCalledWith(expect.objectContaining({ data: "old news" }));
    expect(list.isPopMenuShowing()).toBe(false);

    await game.tapAndWait(getContentNode(1));
    expect(menu.reportButton.active).toBe(true);
    const report = vi.spyOn(ChatMgr, "report").mockRejectedValueOnce("refused").mockResolvedValue(4);
    await game.tapAndWait(menu.reportButton);
    const window = await game.findWindow<ChatReportReasonWindow>("chat_report_reason_window");
    window.reasons.index = 1;
    await game.tapAndWait(window.node.find("window.report"));
    expect(window.isShow).toBe(true);
    await game.tapAndWait(window.node.find("window.report"));
    expect(report.mock.lastCall?.[1]).toEqual([1]);
    expect(report.mock.lastCall?.[0].commonPart?.content).toBe("rude");
    expect(window.isShow).toBe(false);
  });

  it("new messages are held back while a menu is open, so that its message stays in place", async () => {
    list.setData(Array.from({ length: 12 }, (_, index) => createMessage(`n${index}`)));
    await game.play(0.1);
    const readItem = list.getItems()[11];
    const position = readItem.node?.worldPosition.y;
    await game.tapAndWait(readItem.node?.getChildByName("content"));
    for (let i = 0; i < 6; i++)
      updateMessageList(list, { channelId: "", isHistory: false, data: [createMessage(`new ${i}`)] }, []);
    await game.play(1);
    expect(readItem.node?.worldPosition.y).toEqual(position);
    expect(list.newMsgNode.active).toBe(true);
    list.hideMenu();
    expect(getShownMessages(list)).toContain("new 0");
  });

  it("keeps following a touch while messages are added above or below", async () => {
    list.setData(Array.from({ length: 40 }, (_, index) => createMessage(`n${index}`)));
    await game.play(0.1);
    const { x, y } = list.node.worldPosition;
    const readItem = list.getItems()[36];
    const getPosition = () => Math.round(Number(readItem.node?.worldPosition.y));
    touches.start(1, x, y);
    touches.move(1, x, y - 108);
    const position = getPosition();
    updateMessageList(list, { channelId: "", isHistory: false, data: [createMessage("new")] }, []);
    list.insertData(0, [createMessage("old")]);
    await game.play(0.5);
    touches.move(1, x, y - 208);
    expect(getPosition()).toBe(position - 100);
    touches.end(1, x, y - 208);
  });

  it("older messages don't disturb scrolling with the wheel, and a short list stays at its end", async () => {
    const older = Array.from({ length: 30 }, (_, index) => createMessage(`old ${index}`));
    list.setData(Array.from({ length: 40 }, (_, index) => createMessage(`n${index}`)));
    list.scrView.scrollToOffset({ y: 300 });
    await game.play(0.1);
    const [readItem] = list.getItems();
    const getPosition = () => readItem.y + list.scrView.getScrollOffset().y;
    const { x, y } = list.node.worldPosition;
    touches.wheel(x, y, 0, 100);
    await game.play(0.05);
    const position = getPosition();
    expect(position).toBeLessThan(300);
    list.insertData(0, older);
    await game.play(0.5);
    expect(getPosition()).toBeCloseTo(position, 0);

    list.setData([createMessage("only one")]);
    list.insertData(0, older);
    expect(list.scrView.getScrollOffset().y).toBe(list.scrView.getMaxScrollOffset().y);
  });

  it("still shows the first message after the phone was rotated", async () => {
    list.setData(Array.from({ length: 40 }, (_, index) => createMessage(`n${index}`)));
    list.scrView.scrollToTop();
    for (const height of [1560, 1280]) {
      engine.resize(720, height);
      await game.play(0.1);
      expect(getShownMessages(list)[0]).toBe("n0");
    }
  });

  it("keeps the scroll position of a player who reads older messages during a reconnect", async () => {
    const messages = Array.from({ length: 40 }, (_, index) => createMessage(`n${index}`));
    list.setData(messages);
    list.scrView.scrollToTop();
    const history = [...messages.slice(20), createMessage("missed")];
    updateMessageList(list, { channelId: "", isHistory: true, data: history }, history);
    await FriendsMgr.loadBlackList();
    await game.play(0.5);
    expect(getShownMessages(list)[0]).toBe("n0");
    expect(list.getItems().length).toBe(41);
    expect(list.newMsgNode.active).toBe(true);
  });

  it("shows nothing for invalid contents, and still shows the other messages", async () => {
    const cards = [chatMsgKey.share_other, chatMsgKey.charge_other, chatMsgKey.bbqsos_other];
    const contents = ["{", "null", '{"shareItemId":"../x","productId":"../x","playerUid":"x"}'];
    list.setData(
      cards.flatMap((key) => contents.map((content) => createMessage(content, { key, sender: 77 }))),
    );
    const purchase = '{"productId":"H5_P20551_AD60"}';
    list.appendData([createMessage(purchase, { key: chatMsgKey.charge_other, sender: 77 })]);
    list.scrollToEnd(0);
    await game.play(0.2);
    expect(list.getItems().length).toBe(10);
    expect(getShownTexts(list.getItems()[9].node).join()).toMatch(/Remove Ad 60 .*No more ads for me!/);
    expect(list.getItems()[9].node?.find("head.head")?.active, "no portrait").toBe(false);
  });
});

it("lists private conversations separately, marks unread ones, and deletes one after a long press", async () => {
  const window = await openChatWindow({ channelType: World });
  const badge = window.tabBar.find("toggle_private.redpoint") as Node;
  await bea.reqSendChatMsgToPrivate(1001, "psst", MessageType.Text);
  await game.play(1);
  expect(badge.active).toBe(true);
  expect(ChatMgr.getSessionUnreadMsgCnt(Private, BEA)).toBe(1);
  window.tabContainer.changeTab(3);
  await game.play(1);
  expect(window.inputNode.active).toBe(false);
  const row = window.contentArea.node.find("chat_session_view.sessions.view.content")?.children[0] as Node;
  expect(getShownTexts(row)).toEqual(expect.arrayContaining(["Bea", "psst", "【 1 】", "Online"]));
  // Many messages arrive at the same time, as after a night offline.
  const getPrivateSessions = vi.spyOn(ChatMgr, "getPrivateSessions");
  for (let count = 0; count < 9; count++)
    Notifier.trigger(GameEventType.CHAT_REFRESH, {
      channelType: Private,
      channelId: "",
      isHistory: false,
      data: [],
    });
  await game.play(0.1);
  expect(getPrivateSessions).toHaveBeenCalledTimes(1);
  device.advance(10 * TIME_ONE_MIN_MSEC);
  window.tabContainer.changeTab(0);
  window.tabContainer.changeTab(3);
  await game.play(1);
  expect(getShownTexts(row)).toContain("Online");

  const board = row.getChildByName("bg") as Node;
  game.tap(board);
  await game.play(0.5);
  expect(window.inputNode.active).toBe(true);
  expect(window.btnBack.active).toBe(true);
  expect(badge.active).toBe(false);
  expect(getShownMessages(getMessageList(window))).toEqual(["psst"]);
  typeText(window, "what?");
  await game.tapAndWait(window.inputNode.getChildByName("send"));
  expect(bea.receivedMessages.at(-1)).toBe("Push what?");
  expect(getShownMessages(getMessageList(window))).toEqual(["psst", "what?"]);
  await game.tapAndWait(window.btnBack);

  const touch = { x: 0, y: 0 };
  board.emit(NodeEvent.touchStart, { touch });
  await game.play(0.7);
  board.emit(NodeEvent.touchEnd, { touch });
  expect(window.inputNode.active).toBe(false);
  const question = await game.findWindow<ChatWindow>("msg_box_window");
  await game.tapAndWait(question.node.find("window.right:but"));
  await game.play(1);
  expect(ChatMgr._currentPrivateSessions).toEqual([]);
});

it("an old conversation opens with its messages, although the login has only loaded those of newer ones", async () => {
  const talk = ChatMgr.getChannelId(Private, BEA);
  await bea.reqSendChatMsgToPrivate(1001, "long ago", MessageType.Text);
  await game.play(1);
  ChatMgr.chatData.leaveChannel(talk);
  ChatMgr.emptyChatData(talk);
  await ChatMgr.reqHistoryMsgIdsByChannelId([talk]);
  const window = await openChatWindow({ channelType: Private, receiverId: BEA });
  expect(getShownMessages(getMessageList(window))).toContain("long ago");
});

it("a conversation that starts in the guild war's chat shows the other player's name", async () => {
  await game.openWindow("chat_gvg_window", { channelType: World });
  ChatMgr.gotoPrivateChat({ playerId: 77, userName: "Dan", userPic: "" });
  expect(getShownTexts((await game.findWindow<ChatWindow>("chat_window")).node)).toContain("Dan");
});

it("a private text is kept for its recipient if an update interrupts the player", async () => {
  const openConversation = async (receiverId: number) => {
    await resetGame(game);
    return openChatWindow({ channelType: Private, receiverId });
  };
  await world.connectPlayer(CAT, "Cat");
  (await openConversation(BEA)).edit.text = "only you";
  saveDrafts();
  expect((await openConversation(CAT)).edit.text).toBe("");
  const window = await openConversation(BEA);
  await game.tapAndWait(window.inputNode.getChildByName("send"));
  expect(bea.receivedMessages.at(-1)).toBe("Push only you");
});

it("keeps a text that was refused, and a private text for its recipient", async () => {
  await world.connectPlayer(CAT, "Cat");
  const window = await openChatWindow({ channelType: Private, receiverId: BEA });
  const openConversation = (playerId: number) =>
    Notifier.trigger(GameEventType.CHAT_PRIVATE_SESSION_SELECT, playerId);
  let refuse = () => {};
  vi.spyOn(ChatMgr, "sendChatMsg").mockImplementation(
    () =>
      new Promise((resolve) => {
        refuse = () => resolve(false);
      }),
  );
  typeText(window, "for Bea");
  game.tap(window.inputNode.getChildByName("send") as Node);
  window.edit.text = ", too";
  openConversation(CAT);
  expect(window.edit.text).toBe("");
  window.edit.text = "for Cat";
  refuse();
  await game.play(0.5);
  expect(window.edit.text).toBe("for Cat");
  openConversation(BEA);
  expect(window.edit.text).toBe("for Bea, too");
  openConversation(CAT);
  expect(window.edit.text).toBe("for Cat");

  game.tap(window.inputNode.getChildByName("send") as Node);
  window.close();
  await game.play(0.5);
  refuse();
  await game.play(0.1);
  const again = await openChatWindow({ channelType: Private, receiverId: CAT });
  expect(again.edit.text, "the refused text is restored").toBe("for Cat");
  typeText(again, "");
});

it("finds friends, answers requests, and starts a conversation with a friend", async () => {
  const cat = await world.connectPlayer(CAT, "Cat");
  const window = await game.openWindow<FriendsWindow>("friends_window");
  const choose = (index: number) => game.tapAndWait(window.tabs.toggles[index].node);
  const getButtons = () => {
    const row = window.list.content?.children.find(({ active }) => active);
    return (row?.getChildByName("actions")?.children ?? []).filter(({ active }) => active);
  };
  await choose(3);
  window.edit.text = "Cat";
  await game.tapAndWait(window.search.getChildByName("find"));
  await game.play(0.5);
  const obstacles = [
    [{ blocked: [1001] }, "i18n_12212"],
    [{ friends: Array.from({ length: 50 }, (_, index) => 100 + index) }, "i18n_31500020"],
  ] as const;
  for (const [obstacle, reason] of obstacles) {
    Object.assign(world.chat.store.editMember(CAT), obstacle);
    await game.tapAndWait(getButtons()[0]);
    expect(tips.mock.lastCall).toEqual([reason]);
    Object.assign(world.chat.store.editMember(CAT), { blocked: [], friends: [] });
  }
  await game.tapAndWait(getButtons()[0]);
  expect(FriendsMgr.isWaiting(CAT)).toBe(true);
  expect(getButtons().length).toBe(0);
  // A player who was refused may ask again.
  await cat.dealFriApplyReq(1001, FriApplyStatus.Refuse);
  await game.play(0.5);
  expect(FriendsMgr.isWaiting(CAT)).toBe(false);
  await game.tapAndWait(getButtons()[0]);
  await cat.dealFriApplyReq(1001, 1);
  await bea.reqFriendAdd(1001, "hi");
  await game.play(0.5);
  expect(window.redpoint.active).toBe(true);
  await choose(1);
  expect(getButtons().map(({ name }) => name)).toEqual(["accept", "refuse"]);
  await game.tapAndWait(getButtons()[0]);
  expect(FriendsMgr.friendsList.map(({ userName }) => userName).sort()).toEqual(["Bea", "Cat"]);
  await choose(0);
  // The client checks regularly which friends are online.
  const isOnline = () => FriendsMgr.friendsList.find(({ playerId }) => playerId === CAT)?.isOnline;
  expect(isOnline()).toBe(true);
  cat.UnInit();
  await game.play(31);
  expect(isOnline()).toBe(false);
  await game.tapAndWait(getButtons()[0]);
  const chat = await game.findWindow<ChatWindow>("chat_window");
  await game.play(1);
  expect(chat.channels[chat.tabContainer.getTabIdx()]).toEqual(Private);
  expect(chat._selectSession).toEqual(expect.any(Number));
  expect(chat.inputNode.active).toBe(true);
  expect(chat.btnBack.active).toBe(true);
});

it("a quick second tap accepts no other request", async () => {
  for (const [id, name] of [
    [5, "Eve"],
    [6, "Fay"],
  ] as const)
    await (await world.connectPlayer(id, name)).reqFriendAdd(1001, "");
  const window = await game.openWindow<FriendsWindow>("friends_window");
  await game.tapAndWait(window.tabs.toggles[1].node);
  const counts: number[] = [];
  for (const seconds of [0.2, 0.6, 0.2]) {
    game.tap(window.list.content?.find("friend_item.actions.accept") as Node);
    await game.play(seconds);
    counts.push(FriendsMgr.applyList.length);
  }
  expect(counts).toEqual([1, 1, 0]);
});

it("accepting twice on a slow connection shows no error", async () => {
  const IDA = 9;
  await (await world.connectPlayer(IDA, "Ida")).reqFriendAdd(1001, "");
  const accept = ChatMgr.dealFriApplyReq.bind(ChatMgr);
  vi.spyOn(ChatMgr, "dealFriApplyReq").mockImplementation(async (...response) => {
    await new Promise<void>((resolve) => scheduler.once({}, () => resolve(), 1.5));
    return accept(...response);
  });
  const window = await game.openWindow<FriendsWindow>("friends_window");
  await game.tapAndWait(window.tabs.toggles[1].node);
  for (let taps = 0; taps < 2; taps++) {
    await game.play(0.6);
    game.tap(window.list.content?.find("friend_item.actions.accept") as Node);
  }
  await game.play(3);
  expect(FriendsMgr.isMyFriend(IDA)).toBe(true);
  expect(tips.mock.calls).toEqual([]);
});

it("a quick second tap doesn't remove the friend that the first one has added", async () => {
  const HAL = 8;
  await (await world.connectPlayer(HAL, "Hal")).reqFriendAdd(1001, "");
  const { friendsMenu } = await game.openWindow<SocialPersonalV2Window>("social_personal_v2_window", {
    playerId: HAL,
    scene: socialScene.chat,
  });
  await game.waitUntil(() => friendsMenu.node.activeInHierarchy);
  for (let taps = 0; taps < 2; taps++) {
    game.tap(friendsMenu.node.getChildByName("add") as Node);
    await game.play(0.3);
  }
  expect(FriendsMgr.isMyFriend(HAL)).toBe(true);
});

it("shows whether the sender of a request is online, and removes the request if they block the player", async () => {
  const gil = await world.connectPlayer(7, "Gil");
  await gil.reqFriendAdd(1001, "");
  const window = await game.openWindow<FriendsWindow>("friends_window");
  await game.tapAndWait(window.tabs.toggles[1].node);
  await game.play(150);
  expect(getShownTexts(window.list.node)).toEqual(expect.arrayContaining(["Gil", "Online"]));
  await gil.reqBlockAction(true, 1001);
  await game.play(0.5);
  expect(FriendsMgr.applyList).toEqual([]);
});

it("says why a player can't become a friend, and removes a request that no longer exists", async () => {
  const DAN = 4;
  const ME = 1001;
  const dan = await world.connectPlayer(DAN, "Dan");
  const window = await game.openWindow<FriendsWindow>("friends_window");
  const tapButton = (button: string) =>
    game.tapAndWait(window.list.content?.find(`friend_item.actions.${button}`));
  await dan.reqFriendAdd(ME, "");
  await game.tapAndWait(window.tabs.toggles[1].node);
  await dan.reqBlockAction(true, ME);
  await tapButton("accept");
  expect(tips.mock.lastCall?.[0]).toBe("i18n_31500021");
  expect(FriendsMgr.applyList).toEqual([]);

  await game.tapAndWait(window.tabs.toggles[3].node);
  window.edit.text = "Dan";
  await game.tapAndWait(window.search.getChildByName("find"));
  await tapButton("add");
  expect(tips).toHaveBeenLastCalledWith("i18n_12212");

  await dan.reqBlockAction(false, ME);
  const crowd = Array.from({ length: 50 }, (_, index) => 100 + index);
  for (const [full, tip] of [
    [ME, "i18n_31500019"],
    [DAN, "i18n_31500020"],
  ] as const) {
    const member = world.chat.store.editMember(full);
    const { friends } = member;
    member.friends = crowd;
    await tapButton("add");
    expect(tips).toHaveBeenLastCalledWith(tip);
    member.friends = friends;
  }
});

it("opens a player's card, with buttons to chat, to add them as a friend or to block them", async () => {
  const [strongPlayer] = getPlayerDirectory(services.players).selectInhabitantsNear(1e9, 2, "card").slice(-1);
  const window = await game.openWindow<SocialPersonalV2Window>("social_personal_v2_window", {
    playerId: strongPlayer.id,
    scene: socialScene.chat,
  });
  await game.play(2);
  expect(getShownTexts(window.top.node)).toContain(strongPlayer.name);
  expect(window.role.role.roleSpine.data).toBeDefined();
  const countIcons = (list: Node) => list.children.filter(({ active }) => active).length;
  const { blopPetSkill, prop, friendsMenu } = window;
  expect(countIcons(blopPetSkill.gloops)).toBeGreaterThan(0);
  expect(countIcons(blopPetSkill.pets)).toBeGreaterThan(0);
  expect(prop.node.active).toBe(false);
  expect(friendsMenu.node.active).toBe(true);
  await game.tapAndWait(window.node.find("windowNode.center.btm.change:but"));
  await game.play(1);
  expect(blopPetSkill.node.active).toBe(false);
  expect(getShownTexts(prop.node).slice(0, 1)).toEqual(["ATK"]);

  // Open the card for another player while the first card is still loading.
  ViewFactory.popWindow("social_personal_v2_window", {
    playerId: strongPlayer.id - 1,
    scene: socialScene.chat,
  });
  ViewFactory.popWindow("social_personal_v2_window", { playerId: BEA, scene: socialScene.chat });
  await game.play(2);
  expect(getShownTexts(window.top.node)).toContain("Bea");
  expect(blopPetSkill.node.active).toBe(true);
  expect(prop.node.active).toBe(false);
  expect(friendsMenu.node.active).toBe(true);
  await game.tapAndWait(friendsMenu.blacklistButton);
  const question = await game.findWindow<ChatWindow>("msg_box_window");
  await game.tapAndWait(question.node.find("window.right:but"));
  await game.play(0.5);
  expect(FriendsMgr.isInBlack(BEA)).toBe(true);
  expect(friendsMenu.blacklistLabel.text).toBe("Unblock");
  await game.tapAndWait(friendsMenu.blacklistButton);
  expect(FriendsMgr.isInBlack(BEA)).toBe(false);
  await game.tapAndWait(friendsMenu.node.getChildByName("chat"));
  const chat = await game.findWindow<ChatWindow>("chat_window");
  expect(chat._selectSession).toBe(BEA);
});

it("reports once that a card can't be loaded, and shows nothing of the previous one", async () => {
  const open = (playerId: number) =>
    game.openWindow<SocialPersonalV2Window>("social_personal_v2_window", {
      playerId,
      scene: socialScene.chat,
    });
  const [strongPlayer] = getPlayerDirectory(services.players).selectInhabitantsNear(1e9, 2, "card").slice(-1);
  const { top, friendsMenu } = await open(strongPlayer.id);
  await game.play(1);
  const head = top.head.getComponentInChildren<CommonHead>("common_head");
  expect(head?.params.url).toBeTruthy();
  await open(987_654_321);
  await game.play(2);
  expect(tips.mock.calls.filter(([tip]) => tip === "i18n_992")).toHaveLength(1);
  expect(top.nameLabel.text).toBe("");
  expect(head?.params.url).toBeUndefined();
  expect(friendsMenu.node.active).toBe(false);
});

it("shows the same card in its older version, with the line-up if it is opened from the arena", async () => {
  const [strongPlayer] = getPlayerDirectory(services.players).selectInhabitantsNear(1e9, 2, "card").slice(-1);
  const open = (scene: socialScene) =>
    game.openWindow<SocialPersonalWindow>("social_personal_window", { playerId: strongPlayer.id, scene });
  const window = await open(socialScene.chat);
  await game.play(2);
  expect(getShownTexts(window.info.node)).toContain(strongPlayer.name);
  expect(window.changeButton.active).toBe(false);
  expect(window.roles.active).toBe(false);
  expect(window.prop.node.active).toBe(true);
  expect(window.equip.children.length).toBeGreaterThan(0);
  await open(socialScene.pvp);
  await game.play(2);
  expect(window.changeButton.active).toBe(true);
  expect(window.roles.active).toBe(true);
  expect(window.prop.node.active).toBe(false);
  const [row] = window.roleList.content?.children ?? [];
  expect(row.getComponentsInChildren("social_personal_role_item").length).toBe(3);
  await game.tapAndWait(window.changeButton);
  expect(getShownTexts(window.prop.node)[0]).toBe("ATK");
});

it("shows the newest message in the hall, but keeps a guild's message for longer", async () => {
  const chatEntrance = hall.mainView?.node.getComponentInChildren<ChatEntranceView>(
    "chat_entrance_view",
  ) as ChatEntranceView;
  const say = (channelType: emChatChannel, content: string, key = chatMsgKey.text_other) =>
    Notifier.trigger(GameEventType.CHAT_REFRESH, {
      channelType,
      channelId: "",
      isHistory: false,
      data: [createMessage(content, { key })],
    });
  await bea.reqSendChatMsgToWorld("a line that is far too long for it\nreally", MessageType.Text);
  await game.play(0.3);
  expect(chatEntrance.node.active).toBe(true);
  expect(chatEntrance.channelLab.text).toBe("【World】");
  expect(chatEntrance.contentLab.text).toBe("Bea:a line that is f...");
  await FriendsMgr.addToBlackList(BEA);
  expect(chatEntrance.contentLab.text).not.toContain("Bea");
  await FriendsMgr.removeFromBlackList(BEA);
  say(Guild, "guild");
  await game.play(10);
  say(World, "world");
  say(World, "bought", chatMsgKey.charge_other);
  say(World, "{", chatMsgKey.bbqsos_other);
  await game.play(1);
  expect(chatEntrance.contentLab.text).toBe("Bea:guild");
  say(Activity, "event");
  await game.play(18);
  expect(chatEntrance.contentLab.text).toBe("Bea:guild");
  await game.play(3);
  expect(chatEntrance.contentLab.text).toBe("Bea:event");
  chatEntrance.showEnter(8);
  expect(chatEntrance.node.active).toBe(false);
  chatEntrance.showEnter(1);
  await game.tapAndWait(chatEntrance.node);
  await game.findWindow("chat_window");
});

it.each([
  [0, "i18n_12097(1)"],
  [30_000, "here"],
  [TIME_ONE_HOUR_MSEC - 1000, "59i18n_12051"],
  [TIME_ONE_HOUR_MSEC, "1i18n_12052"],
  [29 * TIME_ONE_DAY_MSEC, "29i18n_12053"],
  [30 * TIME_ONE_DAY_MSEC, "i18n_12097(1)"],
])("shows when a player was last online: %i ms ago is %s", (ago, text) => {
  // The device's clock is five minutes ahead.
  ServerTime.setime(clock.now() - 5 * 60_000);
  expect(FriendsItemView.getStatusStr(ago && ServerTime.getServerTimeMS() - ago, "here")).toBe(text);
  ServerTime.setime(clock.now());
});

it("lets inhabitants accept friendships and answer messages", async () => {
  const talk = new SmallTalk(world.chat);
  const { id } = getPlayerDirectory(services.players).getGuilds()[0].members[0];
  world.chat.onMessage = (message) => talk.answerPrivateMessage(message);
  await FriendsMgr.addFriend(id);
  const respond = async () => {
    await game.play(40);
    talk.continueConversations();
    world.chat.deliver();
    await game.play(0.2);
  };
  // Shares the farm with all friends.
  await ChatMgr.sendShareMsg("farm_101", Private);
  await respond();
  await ChatMgr.sendChatMsg(Private, "hello", id);
  await game.play(2);
  await ChatMgr.sendChatMsg(Private, "are you there?", id);
  await respond();
  const messages = ChatMgr.getChatData(Private, id) ?? [];
  expect(messages.map(({ commonPart }) => Number(commonPart?.senderUserId))).toEqual([1001, 1001, 1001, id]);
  expect(FriendsMgr.isMyFriend(id)).toBe(true);
  expect(ChatMgr.isPrivateSessionRed(id)).toBe(true);
});

it("lets inhabitants chat a little, in the player's language and without repetitions", () => {
  const { store } = world.chat;
  for (const [channelId, language, conversations] of [
    ["C1_serverId_8", "en", conversationsByLanguage.en],
    ["C1_serverId_9", "zh_tw", conversationsByLanguage.zh],
    ["C1_serverId_10", "pt", conversationsByLanguage.pt],
  ] as const) {
    let talk = new SmallTalk(world.chat);
    for (let check = 0; check < 36; check++) {
      talk.continueChannel(channelId, language);
      // The server may restart in the middle of a conversation.
      if (check === 20) talk = new SmallTalk(world.chat);
      device.shiftWallClock(5 * TIME_ONE_MIN_MSEC);
    }
    const messages = store.getMessages(channelId);
    expect(messages.length).toBeGreaterThan(10);
    expect(messages.length).toBeLessThan(60);
    expect(messages.map(({ time }) => time)).toEqual(messages.map(({ time }) => time).sort((a, b) => a - b));
    expect(new Set(messages.map(({ time }) => time)).size).toBe(messages.length);
    for (const { sender, content } of messages) {
      expect(conversations.flat()).toContain(content);
      const { userName = "" } = createProfile(world.chat, sender) ?? {};
      expect(/[\u4e00-\u9fa5]/.test(userName)).toBe(conversations === conversationsByLanguage.zh);
    }
  }
});

it("allows new reports on the day after the daily limit was reached", async () => {
  Object.assign(ChatMgr.reports, { _reportRemainingTimes: 0 });
  device.advance(TIME_ONE_DAY_MSEC);
  await game.play(2);
  expect(ChatMgr.getReportRemainingTimes()).toBe(5);
});

it("updates the guild's tab when the player is admitted to a guild", async () => {
  const { contentArea } = await openChatWindow({ channelType: Guild });
  const page = contentArea.node.getComponentInChildren<ChatGuildView>("chat_guild_view");
  expect(page?.noneText.text).toBe("Not in a Guild yet");
  const { players, service } = services;
  const guild = editGuild(players, getPlayerDirectory(players).getGuilds()[0].id) as GuildRecord;
  addMember(players, guild, 1001);
  onTestFinished(() => removeMember(players, guild, 1001));
  service.deliver();
  await game.play(3);
  expect(page?.noneText.text).toBe("Nobody has said a word yet. You start!");
});
