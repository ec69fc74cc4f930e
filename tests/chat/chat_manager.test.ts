import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import { chatMsgKey, type StoredMessage } from "#scripts/chat/chat_kinds";
import type { ChatChange } from "#scripts/chat/chat_store";
import { ChatMgr } from "#scripts/chat/gamedata_chat";
import { FriendsMgr } from "#scripts/chat/gamedata_friends";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { I18N } from "#scripts/client_core/texts/i18n";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_MSEC, TIME_ONE_MIN_MSEC } from "#scripts/client_core/time/time_const";
import { emChatChannel, getMessageTime } from "#scripts/commons/chat/im_models";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { GuildManager } from "#scripts/guild/gamedata_guild";
import { toReceived } from "#scripts/protocol/chat_codec";
import { chatGameType, MessageType, SYSTEM_USER_ID } from "#scripts/protocol/chat_codes";
import { readProfile } from "#scripts/protocol/chat_profile";
import { pack } from "#scripts/protocol/message_pack";
import { addMember } from "#server/game/guild/guild_members";
import { editGuild, type Guild as GuildRecord } from "#server/game/guild/guild_store";
import type { Player } from "#server/game/player";
import { createCreditPurchase } from "#server/game/shop/purchases";
import { type OpenGame, openGame } from "../support/open_game";
import { type RealServices, startServices } from "../support/real_services";
import { type Chatter, openChat } from "./chat_world";

const { World, Guild, Private, Activity, Siege } = emChatChannel;
const ME = 1001;
const BEA = 2;
const CAT = 3;
const OTHER_GUILD_ID = 900_001;
/**
 * Progress beyond stage 220210105, which unlocks the barbecue in the player's camp. From there, players can
 * call for help.
 */
const CAMP_STAGE_ID = 220210205;

let game: OpenGame;
let services: RealServices;
let world: ReturnType<typeof openChat>;
let player: Player;
let bea: Chatter;
const tips = vi.fn();
const refreshes: ChatChange[] = [];

// The first start of the game takes longer on a busy machine.
beforeAll(async () => void (await openGame()), 60_000);

/** Signs in, and waits until the chat knows the player. */
async function signIn(id = ME) {
  player = services.signIn(id) as Player;
  player.record.StringPropMgr.nick = "Me";
  player.record.PayStatsManager.TotalPayCNY = 1;
  await game.waitUntil(() => ChatMgr.isLogin());
  await game.play(0.5);
}

beforeEach(async () => {
  game = await openGame();
  vi.restoreAllMocks();
  tips.mockReset();
  vi.spyOn(GF, "showTip").mockImplementation(tips);
  services = startServices();
  world = openChat(services.service);
  Object.assign(SystemInfo, { unLockAll: true, ...world.settings });
  Notifier.trigger(GameEventType.ON_LOGIN_OUT);
  await signIn();
  bea = await world.connectPlayer(BEA, "Bea");
  refreshes.length = 0;
  tips.mockClear();
});

const watcher = {};
Notifier.listen(GameEventType.CHAT_REFRESH, (change: ChatChange) => void refreshes.push(change), watcher);

const getShownTexts = (channel: emChatChannel, id?: number) =>
  (ChatMgr.getChatData(channel, id) ?? []).map(({ key, commonPart }) => `${key} ${commonPart?.content}`);

it("sends and receives messages as soon as the player is in the game, and again after a new login", async () => {
  expect(await ChatMgr.sendChatMsg(World, "hi i18n_1 <b>all</b>")).toBe(true);
  await bea.reqSendChatMsgToWorld("hi Me", MessageType.Text);
  await game.play(0.2);
  expect(bea.receivedMessages.at(-2)).toBe("Push hi i18n_1 <b>all</b>");
  expect(getShownTexts(World).slice(-2)).toEqual(["text_my hi i18n_1 <b>all</b>", "text_other hi Me"]);
  expect(refreshes.at(-1)).toMatchObject({
    channelType: World,
    isHistory: false,
    data: [{ key: "text_other" }],
  });
  expect(ChatMgr.getUserName(BEA)).toBe("Bea");
  expect(ChatMgr.getUserName(77)).toBe("i18n_728");
  expect(ChatMgr.getUserName(SYSTEM_USER_ID)).toBe("i18n_12667");

  Notifier.trigger(GameEventType.ON_LOGIN_OUT);
  expect(ChatMgr.isLogin()).toBe(false);
  expect(getShownTexts(World)).toEqual([]);
  await signIn();
  expect(getShownTexts(World).slice(-2)).toEqual(["text_my hi i18n_1 <b>all</b>", "text_other hi Me"]);
});

it("uses another address after each login, because logs contain the old ones", async () => {
  const { url } = ChatMgr.config;
  services.disconnect();
  await game.play(1);
  services.reconnect();
  await game.play(1);
  ChatMgr.reconnect();
  await game.waitUntil(() => ChatMgr.isLogin());
  expect(ChatMgr.config.url).not.toBe(url);
});

it("shows unread messages that another tab has counted while this one was suspended", async () => {
  expect(ChatMgr.getSessionUnreadMsgCnt(Private, CAT)).toBe(0);
  const counts = [[ChatMgr.getChannelId(Private, CAT), 2]];
  core.Storage.setItem(`chat_session_unread_${ME}`, JSON.stringify(counts));
  ChatMgr.reconnect();
  await game.waitUntil(() => ChatMgr.isLogin());
  expect(ChatMgr.getSessionUnreadMsgCnt(Private, CAT)).toBe(2);
  ChatMgr.clearSessionUnreadCnt();
});

it("stays in the world's only channel with its whole history, however old the world is", async () => {
  await bea.reqSendChatMsgToWorld("early", MessageType.Text);
  player.record.UgcManager.serverOpenTime -= 40 * TIME_ONE_DAY_MSEC;
  Notifier.trigger(GameEventType.ON_LOGIN_OUT);
  await signIn();
  await game.play(6);
  await bea.reqSendChatMsgToWorld("late", MessageType.Text);
  await game.play(0.2);
  expect(getShownTexts(World).slice(-2)).toEqual(["text_other early", "text_other late"]);
});

it("counts private messages, lights the badge and sorts the conversations", async () => {
  const cat = await world.connectPlayer(CAT, "Cat");
  expect(await ChatMgr.getPrivateSessions()).toEqual([]);
  await cat.reqSendChatMsgToPrivate(ME, "one", MessageType.Text);
  await game.play(2);
  await cat.reqSendChatMsgToPrivate(ME, "two", MessageType.Text);
  await game.play(2);
  await bea.reqSendChatMsgToPrivate(ME, "three", MessageType.Text);
  await game.play(0.5);
  const names = (await ChatMgr.getPrivateSessions()).map(({ user, lastMsg }) => [
    user.userName,
    lastMsg?.commonPart?.content,
  ]);
  expect(names).toEqual([
    ["Bea", "three"],
    ["Cat", "two"],
  ]);
  expect([CAT, BEA].map((id) => ChatMgr.getSessionUnreadMsgCnt(Private, id))).toEqual([2, 1]);
  for (const id of [CAT, BEA]) {
    expect(ChatMgr.isPrivateRed()).toBe(true);
    ChatMgr.setSessionUnreadMsgCnt(Private, id, 0);
  }
  expect(ChatMgr.isPrivateRed()).toBe(false);

  await game.play(2);
  await bea.reqSendChatMsgToPrivate(ME, "four", MessageType.Text);
  await game.play(0.2);
  await ChatMgr.deletePrivateSession(BEA);
  // The unread count of a deleted conversation remains, but no longer lights the badge.
  expect(ChatMgr.getSessionUnreadMsgCnt(Private, BEA)).toBe(1);
  expect(ChatMgr.isPrivateRed()).toBe(false);
  await ChatMgr.deletePrivateSession(CAT);
  expect(await ChatMgr.getPrivateSessions()).toEqual([]);
  expect(ChatMgr.isPrivateRed()).toBe(false);
  // If a player writes again, the conversation returns, without the deleted messages.
  await game.play(2);
  await bea.reqSendChatMsgToPrivate(ME, "five", MessageType.Text);
  await game.play(0.5);
  expect(ChatMgr.isPrivateRed()).toBe(true);
  expect(getShownTexts(Private, BEA)).toEqual(["text_other five"]);
});

it("opens a local conversation, which the server stores with the first message", async () => {
  world.enterGame(CAT, "Cat");
  const opened = vi.fn();
  Notifier.listen(GameEventType.VIEW_EVENT, opened, watcher, true);
  const [cat] = await FriendsMgr.searchUser(`${CAT}`);
  ChatMgr.gotoPrivateChat(cat);
  const param = { channelType: Private, receiverId: CAT };
  expect(opened).toHaveBeenCalledWith({ action: "show", name: "chat_window", param });
  expect(ChatMgr.getPrivateLocalSessions().map(({ user }) => user.userName)).toEqual(["Cat"]);
  expect(await ChatMgr.sendChatMsg(Private, "hello Cat", CAT)).toBe(true);
  expect(ChatMgr.getPrivateLocalSessions()).toEqual([]);
  expect(ChatMgr.hasServerPrivateSession(CAT)).toBe(true);
});

it("includes a player who writes for the first time while the conversations are loading", async () => {
  const dan = await world.connectPlayer(4, "Dan");
  await ChatMgr.sendChatMsg(Private, "hello Bea", BEA);
  const load = ChatMgr.reqUserList.bind(ChatMgr);
  vi.spyOn(ChatMgr, "reqUserList").mockImplementationOnce(async (ids) => {
    const users = await load(ids);
    await dan.reqSendChatMsgToPrivate(ME, "it's me", MessageType.Text);
    await game.play(0.1);
    return users;
  });
  const sessions = await ChatMgr.getPrivateSessions(true);
  expect(sessions.map(({ user }) => user.userName)).toContain("Dan");
});

it("keeps friends and blocked players, and hides messages from the blocked ones", async () => {
  await FriendsMgr.addFriend(BEA, "hi");
  expect(FriendsMgr.isWaiting(BEA)).toBe(true);
  expect(FriendsMgr.isMyFriend(BEA)).toBe(false);
  await bea.dealFriApplyReq(ME, 1);
  await game.play(0.1);
  expect([FriendsMgr.isWaiting(BEA), FriendsMgr.friendsList[0]]).toMatchObject([
    false,
    { userName: "Bea", playerId: BEA, isOnline: true },
  ]);
  await bea.reqSendChatMsgToWorld("spam", MessageType.Text);
  await game.play(0.1);
  expect(getShownTexts(World).at(-1)).toBe("text_other spam");
  await FriendsMgr.addToBlackList(BEA);
  expect(FriendsMgr.isInBlack(BEA)).toBe(true);
  expect(FriendsMgr.friendsList).toEqual([]);
  expect(getShownTexts(World).includes("text_other spam")).toBe(false);
  await FriendsMgr.removeFromBlackList(BEA);
  expect(getShownTexts(World).at(-1)).toBe("text_other spam");
  await bea.reqFriendAdd(ME, "again?");
  await game.play(0.1);
  expect(FriendsMgr.applyList).toMatchObject([{ playerId: BEA, reason: "again?" }]);
  await FriendsMgr.answerApply(BEA, false);
  expect(FriendsMgr.applyList).toEqual([]);
  expect(FriendsMgr.friendsList).toEqual([]);
});

it("includes a friend who is added while the list of friends is loading", async () => {
  await FriendsMgr.addFriend(BEA);
  const load = ChatMgr.reqFriendList.bind(ChatMgr);
  const reqFriendList = vi.spyOn(ChatMgr, "reqFriendList").mockImplementationOnce(async () => {
    const friends = await load();
    await bea.dealFriApplyReq(ME, 1);
    await game.play(0.1);
    return friends;
  });
  // Several simultaneous calls, as when many friends are accepted in a row, share one more request.
  await Promise.all([1, 2, 3].map(() => FriendsMgr.loadFriends()));
  expect(FriendsMgr.isMyFriend(BEA)).toBe(true);
  expect(reqFriendList).toHaveBeenCalledTimes(2);
});

it("joins the guild's channel, and leaves it with the guild", async () => {
  expect(ChatMgr.canSpeakChannel(Guild)).toBe(false);
  expect(await ChatMgr.sendChatMsg(Guild, "anybody?")).toBe(false);
  expect(tips).toHaveBeenCalledWith("i18n_12335");
  vi.spyOn(ChatMgr, "getGuildInfo").mockImplementation(async () => {
    const { GuildId } = player.record.GuildManager;
    return { guildId: GuildId ? `${GuildId}` : "", guildName: "" };
  });
  const changeGuild = async (guildId: number) => {
    player.record.GuildManager.GuildId = guildId;
    services.service.deliver();
    await game.play(0.2);
  };
  await changeGuild(88);
  const replaced = ChatMgr.updateUserInfo();
  const joining = ChatMgr.joinGuild();
  await game.play(0.5);
  await joining;
  // A call that is replaced by a later one resolves together with the later one.
  expect(await replaced).toBe(true);
  expect(ChatMgr.isInChannel(2, "C10050_guildId_88")).toBe(true);
  await game.play(6);
  expect(await ChatMgr.sendChatMsg(Guild, "mates!")).toBe(true);
  expect(getShownTexts(Guild)).toEqual(["text_my mates!"]);
  const cleared = vi.fn(() => ChatMgr.getChatData(Guild));
  Notifier.listen(GameEventType.CHAT_CLEAR_GUILD_MSG, cleared, watcher, true);
  await changeGuild(0);
  void ChatMgr.leaveGuild();
  await game.play(0.5);
  // Listeners that show the guild's messages read them again during this event. There are none left.
  expect(cleared.mock.results).toEqual([{ type: "return", value: undefined }]);
  expect(ChatMgr.allianceId).toBe("");
});

it("joins the guild's channel even if the connection is lost right after the player has joined the guild", async () => {
  addMember(services.players, editGuild(services.players, OTHER_GUILD_ID) as GuildRecord, ME);
  services.service.deliver();
  world.closeAllConnections();
  await game.play(1);
  world.acceptConnections();
  await game.play(4);
  expect(await ChatMgr.sendChatMsg(Guild, "mates!")).toBe(true);
});

it("knows the player's guild even if the connection was lost during the request for it", async () => {
  addMember(services.players, editGuild(services.players, OTHER_GUILD_ID) as GuildRecord, ME);
  services.service.deliver();
  await game.play(0.2);
  vi.spyOn(GuildManager, "gameGuildInfo", "get").mockReturnValue(undefined);
  services.disconnect();
  const response = ChatMgr.getGuildInfo();
  await game.play(2);
  services.reconnect();
  await game.play(1);
  expect((await response).guildId).toBe(`${OTHER_GUILD_ID}`);
});

it("shares a farm once with each of many friends, however often the button is tapped", async () => {
  const firstFriendId = 200;
  const friendCount = 45;
  const friends = Array.from({ length: friendCount }, (_, index) => firstFriendId + index);
  for (const id of friends) world.enterGame(id);
  const { store } = world.chat;
  store.editMember(ME).friends = friends;
  await FriendsMgr.loadFriends();
  const share = { shareItemId: "farm_101", shareChannelType: Private };
  for (let tap = 0; tap < 2; tap++) Notifier.trigger(GameEventType.SHARE_TO_CHANNEL, share);
  await game.play(1);
  const messageCounts = friends.map(
    (id) => store.getMessages(ChatMgr.changeGameUserIdToChatChannelId(id)).length,
  );
  expect(messageCounts).toEqual(friends.map(() => 1));
  expect(tips.mock.calls).toEqual(friends.map(() => ["i18n_12694"]));
  // The player shares the farm again later.
  Notifier.trigger(GameEventType.SHARE_TO_CHANNEL, share);
  await game.play(1);
  expect(store.getMessages(ChatMgr.changeGameUserIdToChatChannelId(firstFriendId))).toHaveLength(2);
});

it("posts purchases, shares and calls for help", async () => {
  const getLastContent = () => bea.receivedMessages.at(-1)?.replace("Push ", "") ?? "";
  const buy = createCreditPurchase(services.service);
  expect(buy({ userId: ME, product: "H5_P20551_LifeCard", extraProduct: "" })).toBe(true);
  await game.play(0.1);
  expect(getLastContent()).toBe('{"productId":"H5_P20551_LifeCard"}');
  // The buyer doesn't see this message.
  expect(ChatMgr.getChatData(World)?.at(-1)?.key).toBeUndefined();

  const onCooldown = vi.fn();
  Notifier.listen(GameEventType.SHARE_COOL_DOWN, onCooldown, watcher, true);
  Notifier.trigger(GameEventType.SHARE_TO_CHANNEL, { shareItemId: "farm_101", shareChannelType: World });
  await game.play(0.1);
  expect(JSON.parse(getLastContent())).toEqual({ shareItemId: "farm_101", shareChannelType: World });
  expect(onCooldown).toHaveBeenCalledTimes(1);
  Notifier.trigger(GameEventType.SHARE_TO_CHANNEL, { shareItemId: "farm_101", shareChannelType: Private });
  expect(tips.mock.calls).toEqual([["i18n_12694"], ["i18n_12202"]]);

  const success = vi.fn();
  const { record } = player;
  record.MaxProgress = CAMP_STAGE_ID;
  record.UgcManager.serverOpenTime = 0;
  // The cooldown is counted in whole seconds, so wait for the start of one.
  await game.play(1 - (ServerTime.getServerTimeMS() % 1000) / 1000);
  ChatMgr.sendToWorldBBQSOS({ success });
  await game.play(0.1);
  expect(JSON.parse(getLastContent())).toEqual({ playerUid: ME, content: "【Help! I need a hero!】" });
  expect(success).toHaveBeenCalledTimes(1);
  expect(ChatMgr.getTimeLimit(World)).toBe(6);
  await game.play(5);
  expect(ChatMgr.getTimeLimit(World)).toBe(1);
  await game.play(1);
  expect(ChatMgr.getTimeLimit(World)).toBe(0);
});

it("knows in which channels the player may write, and how often", () => {
  const { UgcManager, PayStatsManager } = core.Business.GameDataPlayer.getGamePlayer();
  Object.assign(UgcManager, { serverRemaining: 7, guildRemaining: 3 });
  const getCountLimits = () =>
    [World, Activity, Guild, Private].map((channel) => ChatMgr.getCountLimit(channel));
  expect(getCountLimits()).toEqual([7, 7, 3, 1]);
  SystemInfo.chatNotLimit = 1;
  expect(getCountLimits()).toEqual([1, 1, 1, 1]);
  expect([World, Guild, Siege, Private].map((channel) => ChatMgr.canSpeakChannel(channel))).toEqual([
    true,
    false,
    false,
    true,
  ]);
  Object.assign(SystemInfo, { unLockAll: false, chatOpenServer: [2, 9] });
  PayStatsManager.TotalPayCNY = 0;
  expect(ChatMgr.checkChargeLock()).toBe(true);
  expect(tips.mock.calls).toEqual([["i18n_4277"]]);
  Object.assign(PayStatsManager, { TotalPayCNY: 1 });
  expect(ChatMgr.checkChargeLock()).toBe(false);
  expect(ChatMgr.getSystemUnlock()).toBe(false);
});

it.each([
  [MessageType.Text, chatGameType.text, BEA, chatMsgKey.text_other],
  [MessageType.Text, chatGameType.text, ME, chatMsgKey.text_my],
  [MessageType.Text, chatGameType.share, BEA, chatMsgKey.share_other],
  [MessageType.Text, chatGameType.bbqsos, ME, chatMsgKey.bbqsos_my],
  [MessageType.GameDefine, chatGameType.charge, BEA, chatMsgKey.charge_other],
  [MessageType.GameDefine, chatGameType.charge, ME, undefined],
  [MessageType.Text, 9, BEA, undefined],
  [MessageType.System, 1, SYSTEM_USER_ID, chatMsgKey.sys],
  // Only the system can send system messages.
  [MessageType.System, 1, BEA, chatMsgKey.text_other],
])("shows a message of type %s and kind %s by player %s as %s", (type, gameType, senderUserId, key) => {
  const message: StoredMessage = toReceived("MessageInfo", { commonPart: { type, gameType, senderUserId } });
  ChatMgr.delChatData(message);
  expect(message.key).toBe(key);
});

it("shows the time of a message if some time has passed since the one before", () => {
  const now = ServerTime.getServerTimeMS();
  const createMessage = (minutes: number) =>
    toReceived("MessageInfo", { serverPart: { serverTime: Math.floor(now - minutes * TIME_ONE_MIN_MSEC) } });
  const getTimeText = (before: number, minutes: number) =>
    ChatMgr.getTimeStr(createMessage(before), createMessage(minutes));
  expect(getTimeText(20, 5)).toBe("5 min ago");
  expect(getTimeText(12, 5)).toBeUndefined();
  expect(getTimeText(20, 0)).toBe("i18n_643");
  expect(getTimeText(200, 120)).toBe(ChatMgr.formatTime("HH:mm", getMessageTime(createMessage(120))));
  expect(ChatMgr.getTimeStr(undefined, createMessage(5))).toMatch(/^\d\d\/\d\d {2}\d\d:\d\d$/);
});

it.each([
  ["en", "03/25"],
  ["pt", "25/03"],
])("formats a date for the language: %s", async (language, date) => {
  I18N.setLang("en", language);
  await game.play(0.5);
  const serverTime = new Date(2026, 2, 25).getTime();
  const text = ChatMgr.getTimeStr(undefined, toReceived("MessageInfo", { serverPart: { serverTime } }));
  I18N.setLang("en");
  await game.play(0.5);
  expect(text).toBe(`${date}  00:00`);
});

it("accepts no impossible values in a profile", () => {
  expect(readProfile(new Uint8Array([193, 7]))).toBeUndefined();
  const forged = pack({
    userName: { a: 1 },
    playerId: "12",
    userPic: "../../secret",
    title: [],
    bubble: "x",
  });
  expect(readProfile(forged)).toMatchObject({ userName: "", playerId: 12, userPic: "", title: 0, bubble: 0 });
});
