import { cpSync } from "node:fs";
import { beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { DEFAULT_CONFIG } from "#scripts/chat/im/im_config";
import { IMErrorCode, type IMResponse } from "#scripts/chat/im/im_response";
import { FrameConfigInterface } from "#scripts/client_core/settings/frame_config";
import { toLong } from "#scripts/protocol/chat_codec";
import {
  CommonOpCode,
  chatGameType,
  emChatChannelType,
  FriApplyStatus,
  GroupStatusType,
  MessageType,
  OWN_APP_IDS,
  SYSTEM_USER_ID,
} from "#scripts/protocol/chat_codes";
import { readProfile } from "#scripts/protocol/chat_profile";
import type { ChatClient } from "#server/chat/chat_client";
import { ChatStore, MAX_TALKS, type Message } from "#server/chat/chat_store";
import { chatSettings, hasMessageLeft } from "#server/chat/daily_messages";
import { MAX_GROUPS } from "#server/chat/groups";
import { chatNotLimitUid } from "#server/chat/limits";
import type { GameService } from "#server/game/game_service";
import { getPlayerDirectory } from "#server/game/inhabitants/player_directory";
import type { Player } from "#server/game/player";
import { Players } from "#server/game/players";
import { noteAddress } from "#server/game/shared_address";
import { Store } from "#server/store";
import { advanceTime } from "../client_core/scripted_connections";
import { startServices } from "../support/real_services";
import { createTemporaryFolder } from "../support/temporary_folder";
import { waitForResponses } from "../support/wait_for_responses";
import { type Chatter, openChat } from "./chat_world";

const { Text, GameDefine, System } = MessageType;
const { WorldChat, AllianceChat, GroupChat, PrivateChat } = emChatChannelType;

let folder: string;
let game: GameService;
let world: ReturnType<typeof openChat>;
let ann: Chatter;
let bob: Chatter;

const getRecord = ({ id }: Chatter) => (game.players.get(id) as Player).record;

/** Waits until the next message is allowed. */
async function waitForCooldown(seconds = 6) {
  advanceTime(seconds);
  await waitForResponses();
}

const createRange = (from: number, to: number) =>
  Array.from({ length: to - from }, (_, index) => String(from + index));

const getErrorCode = (failing: Promise<unknown>) =>
  failing.then(
    () => 0,
    (error: IMResponse) => error.errCode,
  );

beforeEach(async () => {
  folder = createTemporaryFolder();
  game = startServices(folder).service;
  world = openChat(game);
  ann = await world.connectPlayer(1, "Ann");
  bob = await world.connectPlayer(2, "Bob");
});

it("delivers messages in the world, in the guild and in private", async () => {
  await ann.reqSendChatMsgToWorld("hello <b>i18n_1</b>", Text);
  await ann.reqSendChatMsgToPrivate(2, "psst", Text);
  await waitForResponses();
  expect(ann.receivedMessages).toEqual(["Send hello <b>i18n_1</b>", "Send psst"]);
  expect(bob.receivedMessages).toEqual(["Push hello <b>i18n_1</b>", "Push psst"]);
  expect(await getErrorCode(ann.reqSendChatMsgToAlliance("guild?", Text))).toBe(
    IMErrorCode.ChatLimit_Not_In_Alliance,
  );

  for (const chatter of [ann, bob]) {
    getRecord(chatter).GuildManager.GuildId = 88;
    await chatter.reqUpdateUserInfo({ userId: chatter.id, serverId: 1, allianceId: "88" });
    await chatter.reqJoinChannelByData([{ channelId: chatter.allianceId, channelType: AllianceChat }]);
  }
  await ann.reqSendChatMsgToAlliance("guild!", Text);
  await waitForResponses();
  expect(bob.receivedMessages.at(-1)).toBe("Push guild!");
  getRecord(bob).GuildManager.GuildId = 0;
  await waitForCooldown();
  await ann.reqSendChatMsgToAlliance("now that he is gone", Text);
  await waitForResponses();
  expect(bob.receivedMessages.at(-1)).toBe("Push guild!");
  expect(readProfile(bob.getSenderInfoFromCache(1)?.userInfo?.userExtra)).toMatchObject({
    userName: "Ann",
    playerId: 1,
  });
});

it("delivers long messages from the few players who may write them", async () => {
  const speech = "bla ".repeat(200).trim();
  expect(await getErrorCode(ann.reqSendChatMsgToWorld(speech, Text))).toBe(
    IMErrorCode.ChatLimit_Length_Error,
  );
  chatNotLimitUid.push(5);
  const herald = await world.connectPlayer(5);
  await herald.reqSendChatMsgToWorld(speech, Text);
  chatNotLimitUid.pop();
  await waitForResponses();
  expect(bob.receivedMessages).toEqual([`Push ${speech}`]);
});

it("limits line breaks, so that no message can push all others off the screen", async () => {
  for (const lineEnd of ["\n", "\\n"]) {
    await ann.reqSendChatMsgToWorld(["two", "lines"].join(lineEnd), Text);
    await waitForCooldown();
    await ann.reqSendChatMsgToWorld(`a${lineEnd.repeat(38)}b`, Text);
    await waitForCooldown();
    expect(bob.receivedMessages.splice(0)).toEqual([
      `Push two${lineEnd}lines`,
      `Push a${lineEnd.repeat(4)}${" ".repeat(34)}b`,
    ]);
  }
});

/** Opens the players from disk, as after a kill. Everything that wasn't in the database is lost. */
const reopenPlayers = () => new Players(new Store(folder));

it("keeps messages for an absent player, even if the server is killed", async () => {
  bob.UnInit();
  await ann.reqSendChatMsgToWorld("one", Text);
  await ann.reqSendChatMsgToPrivate(2, "for you", Text);
  await waitForResponses();
  const oldFolder = createTemporaryFolder();
  cpSync(folder, oldFolder, { recursive: true });
  game = startServices(oldFolder).service;
  world = openChat(game);
  const back = await world.connectPlayer(2);
  // Only the private message is reported as new. The messages in the world's channel are history.
  expect(back.receivedMessages).toEqual(["Push for you"]);
  expect(back.getMessagesIn()).toEqual(["one"]);
  expect(back.getMessagesWith(ann)).toEqual(["for you"]);
  back.UnInit();
  expect((await world.connectPlayer(2)).receivedMessages).toEqual([]);
});

it("stores messages and friendships before players are notified", async () => {
  const receivedTexts = new Set<string>();
  for (const { connection } of [ann, bob]) {
    const { server } = connection as NonNullable<typeof connection>;
    const { send } = server;
    server.send = (bytes) => {
      const players = reopenPlayers();
      const store = new ChatStore(players);
      const said = store.getMessages(ann.worldChannelId).map(({ content }) => content);
      const { asked, friends } = store.getMember(1);
      const left = players.get(1)?.record.UgcManager.serverRemaining;
      receivedTexts.add(JSON.stringify({ said, left, asked, friends }));
      send(bytes);
    };
  }
  await ann.reqSendChatMsgToWorld("hello", Text);
  await ann.reqFriendAdd(2, "");
  await bob.dealFriApplyReq(1, 1);
  const then = { said: ["hello"], left: 99 };
  expect([...receivedTexts].map((state) => JSON.parse(state))).toEqual([
    { ...then, asked: [], friends: [] },
    { ...then, asked: [2], friends: [] },
    { ...then, asked: [], friends: [2] },
  ]);
});

it("undoes a change that fails halfway", async () => {
  await ann.reqFriendAdd(2, "");
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  const { store } = world.chat;
  const getFriends = () => [1, 2].map((id) => store.getMember(id).friends);
  const open = store.editMember.bind(store);
  const opening = vi.spyOn(store, "editMember").mockImplementation((id) => {
    if (getFriends().flat().length > 0) throw new TypeError("no such friend");
    return open(id);
  });
  expect(await getErrorCode(bob.dealFriApplyReq(1, 1))).not.toBe(0);
  expect(getFriends()).toEqual([[], []]);
  expect(store.getMember(2).applies.length).toBe(1);
  opening.mockRestore();
  expect(await getErrorCode(bob.dealFriApplyReq(1, 1))).toBe(0);
  expect(getFriends()).toEqual([[2], [1]]);
  log.mockRestore();
});

it("continues while nothing can be stored, and stores everything once there is space", async () => {
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  const full = vi.spyOn(game.players.store, "put").mockImplementation(() => {
    throw new Error("the disk is full");
  });
  const loadStoredMessages = () => new ChatStore(reopenPlayers()).getMessages(ann.worldChannelId);
  await ann.reqSendChatMsgToWorld("one", Text);
  await waitForResponses();
  expect(bob.receivedMessages).toEqual(["Push one"]);
  expect(loadStoredMessages()).toEqual([]);
  full.mockRestore();
  await waitForCooldown();
  await ann.reqSendChatMsgToWorld("two", Text);
  expect(loadStoredMessages().map(({ content }) => content)).toEqual(["one", "two"]);
  log.mockRestore();
});

it("neither loses nor duplicates messages when a connection is lost", async () => {
  const say = async (text: string) => {
    await ann.reqSendChatMsgToWorld(text, Text);
    await waitForCooldown();
  };
  for (let count = 1; count <= 3; count++) await say(`${count}`);
  world.close();
  bob.connection?.close();
  for (let count = 4; count <= 40; count++) await say(`${count}`);
  world.acceptConnections();
  // When the game's own connection returns, the game also makes the chat reconnect.
  bob.onNetworkBack();
  await waitForCooldown();
  const all = Array.from({ length: 40 }, (_, index) => `${index + 1}`);
  expect(bob.getMessagesIn()).toEqual(all.slice(-30));
  await bob.reqHistoryMsgByLastChatId(WorldChat, bob.worldChannelId);
  expect(bob.getMessagesIn()).toEqual(all);
  expect(await getErrorCode(bob.reqHistoryMsgByLastChatId(WorldChat, bob.worldChannelId))).toBe(
    IMErrorCode.ChatLimit_NOHistory_Error,
  );
  await say("41");
  expect(bob.getMessagesIn()).toEqual([...all, "41"]);
});

it("delivers a message once if its response was lost, however often it is sent", async () => {
  if (ann.connection) ann.connection.isStalled = true;
  const sending = ann.reqSendChatMsgToWorld("did it arrive?", Text);
  await waitForResponses();
  ann.connection?.close();
  const end = await getErrorCode(sending);
  await waitForCooldown();
  await getErrorCode(ann.reqSendChatMsgToWorld("did it arrive?", Text));
  await waitForResponses();
  expect(end).toEqual(IMErrorCode.ChatSDK_Ws_Close);
  expect(bob.getMessagesIn()).toEqual(["did it arrive?"]);
  expect(ann.getMessagesIn()).toEqual(["did it arrive?"]);
});

it("resends private messages to a phone that was asleep", async () => {
  if (bob.connection) bob.connection.isStalled = true;
  await ann.reqSendChatMsgToPrivate(2, "are you there?", Text);
  await waitForResponses();
  bob.connection?.close();
  await waitForCooldown();
  expect(bob.receivedMessages).toEqual(["Push are you there?"]);
  bob.connection = world.getLastConnection();
  bob.connection?.close();
  await waitForCooldown();
  expect(bob.receivedMessages.length).toBe(1);
  expect(bob.getMessagesWith(ann)).toEqual(["are you there?"]);
});

it("keeps the world's channel for a player who is removed from their guild while the connection is lost", async () => {
  getRecord(bob).GuildManager.GuildId = 88;
  await bob.reqUpdateUserInfo({ userId: 2, serverId: 1, allianceId: "88" });
  bob.connection?.close();
  getRecord(bob).GuildManager.GuildId = 0;
  await ann.reqSendChatMsgToWorld("he is out", Text);
  await waitForCooldown();
  expect(bob.getMessagesIn()).toEqual(["he is out"]);
});

it("lets nobody write as another player, or in a channel that isn't theirs", async () => {
  const stranger = await world.connectPlayer(3);
  stranger.setUserInfo({ userId: 1 });
  await stranger.connectChatRoom();
  await waitForResponses();
  expect(stranger.isLogin()).toBe(false);
  expect(ann.isMutiLogin).toBe(false);
  expect(ann.isLogin()).toBe(true);

  const talkOfOthers = ann.changeGameUserIdToChatChannelId(2);
  await ann.reqSendChatMsgToPrivate(2, "secret", Text);
  const carl = await world.connectPlayer(3);
  await carl.reqHistoryMsgIdsByChannelId([talkOfOthers]);
  const stolen = await carl.reqHistoryMsg(
    PrivateChat,
    [1, 2, 3].map((id) => ({ low: id, high: 0, unsigned: false })),
  );
  expect(carl.isChannelInHistory(talkOfOthers)).toBe(true);
  expect(stolen.messageList).toEqual([]);
  const send = (channelId: string, type = Text, content = "x", gameType = 0) =>
    getErrorCode(carl.reqSendChatMsg(WorldChat, channelId, content, type, gameType));
  // Variants of the name of an existing conversation don't work either.
  const misspelled = ["P10050_3_1", "P10050_01_3", "P10050_1_3_3", "P10050_3_3"];
  const withTheGame = carl.changeGameUserIdToChatChannelId(SYSTEM_USER_ID);
  for (const channel of [talkOfOthers, ...misspelled, withTheGame]) {
    expect(await send(channel), channel).toBe(CommonOpCode.NotInChannel);
    await waitForCooldown();
  }
  expect(await send("C10050_guildId_88")).toBe(CommonOpCode.NotInChannel);
  for (const [type, content, gameType] of [
    [System, "{}", 1],
    [GameDefine, '{"productId":"../../x"}', 1],
    [GameDefine, '{"productId":"H5_P20551_BP19"}', 1],
    [Text, '{"playerUid":1,"content":"help Ann"}', 3],
    [Text, "free words", 2],
  ] as const)
    expect(await send(carl.worldChannelId, type, content, gameType)).toBe(CommonOpCode.CommonInvalidArgs);
});

it("returns each message once, up to a maximum, and the last ones of every conversation", async () => {
  const { store } = world.chat;
  const talks = [2, 3, 4].map((id) => ann.changeGameUserIdToChatChannelId(id));
  const common = { channelType: PrivateChat, type: Text, gameType: 0, serverId: "1", receiverId: "" };
  const ids = talks.flatMap((channelId) =>
    Array.from({ length: 60 }, (_, time) => {
      const message = { ...common, channelId, time, sentAt: time, sender: 1, content: `${time}` };
      return toLong(store.add(message).id);
    }),
  );
  const { messageList } = await ann.reqHistoryMsg(PrivateChat, [...ids, ...ids]);
  const found = messageList.map(({ messageInfo }) => String(messageInfo?.serverPart?.messageId));
  expect(found.length).toBe(100);
  expect(new Set(found).size).toBe(100);
  for (const talk of talks) expect(ann.getMessagesIn(talk).slice(-30)).toEqual(createRange(30, 60));

  expect(await ann.people.reqUserList([1, 2, 1, 2, 2].map(toLong))).toHaveLength(2);
  // Requests more profiles than the player can have conversations. The response is limited.
  const crowdIds = getPlayerDirectory(game.players).getInhabitants().slice(0, 400);
  expect(await ann.people.reqUserList(crowdIds.map(({ id }) => toLong(id)))).toHaveLength(3 * MAX_TALKS);
});

it("sends a returning player the last messages of each conversation, even if a crowd has written", async () => {
  bob.UnInit();
  const { store } = world.chat;
  const common = { channelType: PrivateChat, type: Text, gameType: 0, serverId: "1", receiverId: "2" };
  const crowdIds = getPlayerDirectory(game.players).getInhabitants().slice(0, MAX_TALKS);
  const talks = crowdIds.map(({ id }) => bob.changeGameUserIdToChatChannelId(id));
  store.editMember(2).talks = talks;
  for (const [index, { id: sender }] of crowdIds.entries())
    for (let time = 0; time < 20; time++)
      store.add({
        ...common,
        channelId: talks[index],
        time,
        sentAt: time,
        sender,
        content: `${index} ${time}`,
      });
  const { receivedMessages } = await world.connectPlayer(2);
  const pushedMessages = receivedMessages.filter((line) => line.startsWith("Push"));
  expect(pushedMessages).toHaveLength(500);
  expect(pushedMessages.slice(-5)).toEqual(
    createRange(15, 20).map((time) => `Push ${crowdIds.length - 1} ${time}`),
  );
  expect(pushedMessages[0]).toBe("Push 0 15");
});

it("makes two players friends if both want it, and ends that if one blocks the other", async () => {
  const notifications: string[] = [];
  bob.addChatSDKListener(
    ({ friendId, isRemoved }) => notifications.push(`${isRemoved ? "lost" : "won"} ${friendId}`),
    ({ fromId, reason }) => notifications.push(`${fromId} asks: ${reason}`),
    () => {},
  );
  await ann.reqFriendAdd(2, "play?");
  await ann.reqFriendAdd(2, "play?");
  const { applies } = await bob.friendApplyList();
  expect(applies.length).toBe(1);
  expect((await ann.friendApplyList()).waitingFor.map(Number)).toEqual([2]);
  await bob.dealFriApplyReq(1, 1);
  const friends = await ann.reqFriendList();
  expect(friends.map(({ userName, isOnline }) => [userName, isOnline])).toEqual([["Bob", true]]);

  await ann.reqBlockAction(true, 2);
  await waitForResponses();
  expect(notifications).toEqual(["1 asks: play?", "won 1", "lost 1"]);
  expect(await ann.reqFriendList()).toEqual([]);
  expect((await ann.reqBlockList()).map(Number)).toEqual([2]);
  expect(await getErrorCode(bob.reqFriendAdd(1, ""))).toBe(CommonOpCode.OtherHasRejectedApply);
  const { result } = await bob.reqSendChatMsgToPrivate(1, "why?", Text);
  await waitForResponses();
  expect(result?.opCode).toEqual(CommonOpCode.BlockedByOther);
  expect(ann.receivedMessages).toEqual([]);
  expect(bob.getMessagesWith(ann)).toEqual(["why?"]);
});

it("accepts a friend's request after requests from fifty strangers", async () => {
  const strangers = createRange(100, 150).map(Number);
  for (const id of strangers) {
    const stranger = await world.connectPlayer(id);
    await stranger.reqFriendAdd(2, "");
    stranger.UnInit();
  }
  await ann.reqFriendAdd(2, "it's me");
  const { applies } = await bob.friendApplyList();
  expect(applies.map(({ fromId }) => Number(fromId))).toEqual([1, ...strangers.slice(1).reverse()]);
  // The first stranger may ask again, and the player can still remove the old request.
  expect(world.chat.store.getMember(strangers[0]).asked).toEqual([]);
  expect(await getErrorCode(bob.dealFriApplyReq(strangers[0], FriApplyStatus.Refuse))).toBe(0);
  await bob.dealFriApplyReq(1, FriApplyStatus.Accept);
  expect(world.chat.store.getMember(2).friends).toEqual([1]);
});

it("keeps friends' requests while a crowd of new guests asks again and again", async () => {
  const newPlayer = await world.connectPlayer(4, undefined, "198.51.100.7");
  await newPlayer.reqFriendAdd(2, "it's me");
  const friend = await world.connectPlayer(3);
  getRecord(friend).MaxProgress += 1;
  await friend.reqFriendAdd(2, "it's me");
  const crowdIds = createRange(100, 155).map(Number);
  for (const id of crowdIds) await (await world.connectPlayer(id)).reqFriendAdd(2, "");
  const asking = world.chat.store.getMember(2).applies.map(({ from }) => from);
  expect(asking.length).toBe(50);
  expect(asking.includes(3)).toBe(true);
  expect(asking.includes(4)).toBe(true);

  for (let times = 0; times < 3; times++) {
    await friend.reqFriendAdd(1, "");
    await ann.dealFriApplyReq(3, FriApplyStatus.Refuse);
  }
  expect(await getErrorCode(friend.reqFriendAdd(1, ""))).toBe(CommonOpCode.ExceedRateLimit);
});

it("finds players by ID and by name", async () => {
  world.enterGame(30, "Annabel");
  const findNames = async (key: string) => (await bob.searchUsers(key)).map(({ userName }) => userName);
  expect(await findNames("ANN")).toEqual(["Ann", "Annabel"]);
  expect(await findNames("r30")).toEqual(["Annabel"]);
  expect(await findNames("2")).toEqual([]);
  expect(await findNames(" ")).toEqual([]);
});

it("finds a player whose name a hundred guests have taken", async () => {
  for (const id of createRange(100, 220)) world.enterGame(Number(id), "Carl", "192.0.2.9");
  world.enterGame(300, "Carl", "198.51.100.7");
  const [first] = await bob.searchUsers("carl");
  expect(Number(first.userId)).toBe(300);
});

it("enforces the limits that it sends to its clients", async () => {
  expect(await getErrorCode(ann.reqSendChatMsgToWorld("x".repeat(81), Text))).toBe(
    IMErrorCode.ChatLimit_Length_Error,
  );
  expect(await getErrorCode(ann.reqSendChatMsgToWorld("", Text))).toBe(IMErrorCode.ChatLimit_Empty_Error);
  await ann.reqSendChatMsgToWorld("x".repeat(80), Text);
  advanceTime(2.3);
  const tooSoon = await ann.reqSendChatMsgToWorld("y", Text).catch((error) => error);
  expect(tooSoon).toMatchObject({ errCode: IMErrorCode.ChatLimit_Frequency_Error, data: 3 });
  // The server enforces the same limits if a client doesn't. A slow connection may deliver two messages at
  // the same time.
  Object.assign(ann, { chatLimitMap: undefined });
  const codes = ["a", "b", "c"].map((text) => getErrorCode(ann.reqSendChatMsgToWorld(text, Text)));
  expect(await Promise.all(codes)).toEqual([0, 0, CommonOpCode.ExceedRateLimit]);
  expect(await getErrorCode(ann.reqSendChatMsgToWorld("x".repeat(81), Text))).toBe(
    CommonOpCode.CommonInvalidArgs,
  );
  const { UgcManager } = getRecord(ann);
  const remaining = UgcManager.serverRemaining;
  await waitForCooldown(15);
  await ann.reqSendChatMsgToWorld("z", Text);
  expect(UgcManager.serverRemaining).toBe(remaining - 1);
  UgcManager.serverRemaining = 0;
  await waitForCooldown();
  expect(await getErrorCode(ann.reqSendChatMsgToWorld("zz", Text))).toBe(CommonOpCode.NoChatRemaining);
  expect(hasMessageLeft(getRecord(ann), WorldChat, chatGameType.bbqsos), "calls for help still work").toBe(
    true,
  );
  // The operators can disable the daily limit.
  chatSettings.chatNotLimit = 1;
  expect(await getErrorCode(ann.reqSendChatMsgToWorld("zz", Text))).toBe(0);
  chatSettings.chatNotLimit = 0;
});

it("limits how fast a player can write, rename and send requests", async () => {
  for (const id of [3, 4]) world.enterGame(id);
  const { channelBase } = await ann.createGroup("campers", "", [2, 3, 4]);
  const { channelId = "", channelType = 0 } = channelBase ?? {};
  const countRefusedRequests = async (ask: (count: number) => Promise<unknown>) => {
    const responses = Array.from({ length: 60 }, (_, count) => getErrorCode(ask(count)));
    return (await Promise.all(responses)).filter((code) => code === CommonOpCode.ExceedRateLimit).length;
  };
  for (const id of createRange(100, 160)) world.enterGame(Number(id));
  Object.assign(ann, { chatLimitMap: undefined });
  const refused = [
    await countRefusedRequests((count) => ann.reqFriendAdd(100 + count, "")),
    // The limit counts messages to all recipients together.
    await countRefusedRequests((count) =>
      count % 2
        ? ann.reqSendChatMsgToPrivate(100 + count, "hi", Text)
        : ann.reqSendChatMsg(channelType, channelId, `${count}`, Text),
    ),
    await countRefusedRequests((count) =>
      ann.request("ModifyChannelBaseInfoReq", { channelBase, fieldName: "name", fieldValue: `${count}` }),
    ),
  ];
  // Ten quick requests have to be accepted, and most of the sixty refused.
  for (const count of refused) {
    expect(count).toBeGreaterThan(30);
    expect(count).toBeLessThan(50);
  }
  await waitForCooldown();
  expect(await getErrorCode(ann.reqSendChatMsg(channelType, channelId, "again", Text))).toBe(0);

  const countJoinedChannels = () => world.chat.getClient(1)?.joinedChannels.size;
  const before = countJoinedChannels();
  const invented = createRange(100, 200).map((id) => ann.changeGameUserIdToChatChannelId(Number(id)));
  const joinReqList = invented.map((channelId) => ({ channelId, channelType: PrivateChat }));
  await ann.request("JoinChannelReq", { joinReqList });
  expect(countJoinedChannels()).toBe(before);

  const names = Object.fromEntries(createRange(0, 60_000).map((name) => [name, 0]));
  await expect(ann.reqHistoryMsgIds(names)).rejects.toMatchObject({ channelMsgList: [] });
});

it("lets new players only read, until they have enough progress or have paid", async () => {
  const { record } = world.enterGame(3);
  const carl = await world.connectPlayer(3);
  const say = async () => {
    await waitForCooldown();
    return getErrorCode(carl.reqSendChatMsgToWorld("hello", Text));
  };
  record.PayStatsManager.TotalPayCNY = 0;
  expect(await say()).toBe(CommonOpCode.Mute);
  record.MaxProgress = 220103011;
  expect(await say()).toBe(0);
});

it("lets a whole class write from one address, even if many new guests write from it at the same time", async () => {
  const connectPlayers = async (from: number, to: number) => {
    const all: Chatter[] = [];
    for (const id of createRange(from, to))
      all.push(await world.connectPlayer(Number(id), id, `2001:db8::${id}`));
    return all;
  };
  const pupils = await connectPlayers(100, 140);
  for (const pupil of pupils) getRecord(pupil).MaxProgress += 1;
  const guests = await connectPlayers(200, 230);
  // Sends all messages at the same time, like a client without limits.
  const say = (words: string[], speakers = pupils) =>
    Promise.all(
      words.flatMap((word) =>
        speakers.map((pupil) => {
          Object.assign(pupil, { chatLimitMap: undefined });
          return getErrorCode(pupil.reqSendChatMsgToWorld(word, Text));
        }),
      ),
    );
  const countAcceptedRequests = (codes: number[]) => codes.filter((code) => code === 0).length;
  expect(countAcceptedRequests(await say(["hello", "all"]))).toBe(80);
  expect(countAcceptedRequests(await say(["noise"], guests))).toBe(20);
  expect(countAcceptedRequests(await say(["and"]))).toBe(40);
  expect(await getErrorCode(ann.reqSendChatMsgToWorld("elsewhere", Text))).toBe(0);
  expect(await getErrorCode(pupils[39].reqSendChatMsgToPrivate(1, "psst", Text)), "private chat works").toBe(
    0,
  );
  await waitForCooldown(10);
  expect(countAcceptedRequests(await say(["again"]))).toBe(40);
  const storedTexts = world.chat.store.getMessages(ann.worldChannelId).map(({ content }) => content);
  expect(storedTexts.includes("elsewhere")).toBe(true);
  expect(storedTexts.includes("noise")).toBe(false);
});

/** Returns the messages that a player would see when opening the world chat now. */
function getVisibleTexts({ id }: Chatter) {
  const { store } = world.chat;
  const heads = store.getHeads(ann.worldChannelId);
  const visible = heads.filter((head) => world.chat.getClient(id)?.canSee(ann.worldChannelId, head));
  return visible.map((head) => store.getMessage(head.id)?.content);
}

const removeLimits = (chatter: Chatter) => Object.assign(chatter, { chatLimitMap: undefined });

it("delivers a whole class's greetings to everybody, but doesn't let them push out other players", async () => {
  const pupils: Chatter[] = [];
  for (const id of createRange(100, 140))
    pupils.push(removeLimits(await world.connectPlayer(Number(id), id, "192.0.2.9")));
  const say = (word: string) => Promise.all(pupils.map((pupil) => pupil.reqSendChatMsgToWorld(word, Text)));
  for (let count = 0; count < 20; count++) {
    await ann.reqSendChatMsgToWorld("elsewhere", Text);
    await waitForCooldown();
  }
  const countReceivedMessages = ({ receivedMessages }: Chatter, word: string) =>
    receivedMessages.filter((receivedText) => receivedText.endsWith(word)).length;
  await say("hello");
  await waitForResponses();
  expect(countReceivedMessages(ann, "hello")).toBe(40);
  await say("noise");
  await waitForResponses();
  expect([ann, pupils[0]].map((chatter) => countReceivedMessages(chatter, "noise"))).toEqual([6, 40]);

  const page = getVisibleTexts(ann).slice(-30);
  expect(page.filter((word) => word === "elsewhere").length).toBeGreaterThanOrEqual(15);
  expect(getVisibleTexts(pupils[0]).slice(-40)).toEqual(Array(40).fill("noise"));

  // After a restart, the server doesn't know which players share an address until they return.
  for (const { id } of pupils) noteAddress(id, `198.51.100.${id}`);
  expect(getVisibleTexts(ann).slice(-30)).toEqual(page);
  const alone = getVisibleTexts(pupils[0]).length;
  for (const { id } of pupils.slice(0, 20)) noteAddress(id, "192.0.2.9");
  expect(getVisibleTexts(pupils[0]).length).toBeGreaterThan(alone);
});

it("shows the messages of a quiet world to players who join later, even if all come from one address", async () => {
  const texts = createRange(0, 15);
  for (const word of texts) {
    await ann.reqSendChatMsgToWorld(word, Text);
    await waitForCooldown();
  }
  expect(getVisibleTexts(await world.connectPlayer(3, "Carl", "198.51.100.7"))).toEqual(texts);
});

it("limits the private messages from many guests at one address, but delivers some from each", async () => {
  const guests: Chatter[] = [];
  for (const id of createRange(100, 150))
    guests.push(removeLimits(await world.connectPlayer(Number(id), id, "192.0.2.9")));
  const { channelBase } = await guests[0].createGroup("campers", "", [
    2,
    ...createRange(101, 149).map(Number),
  ]);
  const { channelId = "", channelType = 0 } = channelBase ?? {};
  const send = (write: (guest: Chatter, text: string) => Promise<unknown>) =>
    Promise.all(
      createRange(0, 5).flatMap((text) =>
        guests.slice(0, 49).map((guest) => getErrorCode(write(guest, text))),
      ),
    );
  const countArrived = async () => {
    await waitForResponses();
    return bob.receivedMessages.splice(0).length;
  };
  // One message from each of the 49 guests, and a hundred more.
  await send((guest, text) => guest.reqSendChatMsgToPrivate(2, text, Text));
  expect(await countArrived()).toBe(149);
  await send((guest, text) => guest.reqSendChatMsg(channelType, channelId, text, Text));
  expect(await countArrived()).toBe(149);
  expect(await getErrorCode(guests[49].reqSendChatMsgToPrivate(2, "I mean it", Text))).toBe(0);
  expect(await getErrorCode(guests[49].reqSendChatMsgToPrivate(2, "really", Text))).toBe(
    CommonOpCode.ExceedRateLimit,
  );
  await bob.reqSendChatMsgToPrivate(149, "hello!", Text);
  expect(await getErrorCode(guests[49].reqSendChatMsgToPrivate(2, "at last", Text))).toBe(0);
});

it("keeps the conversations with friends, and the latest of all others", async () => {
  const { store } = world.chat;
  await ann.reqSendChatMsgToPrivate(2, "hello", Text);
  advanceTime(1);
  const crowdIds = getPlayerDirectory(game.players)
    .getInhabitants()
    .slice(0, MAX_TALKS + 20);
  await ann.reqFriendAdd(crowdIds[0].id, "");
  for (const { id } of crowdIds) {
    await ann.reqSendChatMsgToPrivate(id, "hello", Text).catch(() => {});
    advanceTime(1);
  }
  const getTalkId = (index: number) => ann.changeGameUserIdToChatChannelId(crowdIds[index].id);
  const { talks } = store.getMember(1);
  expect(talks.length).toEqual(MAX_TALKS + 1);
  expect(talks.includes(getTalkId(0))).toBe(true);
  expect(talks.includes(getTalkId(1))).toBe(false);
  expect(store.getMessages(getTalkId(1)), "conversations with inhabitants are deleted").toEqual([]);
  // The other player keeps the conversation until they delete it too, and no third player can remove it.
  const talkToBob = ann.changeGameUserIdToChatChannelId(2);
  const carl = await world.connectPlayer(3);
  await getErrorCode(carl.reqExitChannel(PrivateChat, talkToBob));
  expect(talks.includes(talkToBob)).toBe(false);
  expect(store.getMessages(talkToBob).length).toBe(1);
  await bob.reqExitChannel(PrivateChat, talkToBob);
  expect(store.getMessages(talkToBob)).toEqual([]);
});

it("loses no messages because of a crowd of guests, neither private ones nor those in the world", async () => {
  const { store } = world.chat;
  const carl = await world.connectPlayer(3, "Carl", "198.51.100.7");
  await carl.reqSendChatMsgToPrivate(2, "not answered yet", Text);
  await ann.reqSendChatMsgToWorld("hello", Text);
  await ann.reqSendChatMsgToPrivate(2, "hello", Text);
  await bob.reqSendChatMsgToPrivate(1, "hello!", Text);
  const kind = { type: Text, gameType: 0, serverId: "1", receiverId: "2", time: 0, sentAt: 0, content: "hi" };
  for (const sender of createRange(100, 301).map(Number)) {
    noteAddress(sender, "192.0.2.9");
    const channelId = bob.changeGameUserIdToChatChannelId(sender);
    store.addTalk(store.add({ ...kind, sender, channelId, channelType: PrivateChat }));
    store.add({ ...kind, sender, channelId: ann.worldChannelId, channelType: WorldChat });
  }
  expect(store.getMessages(ann.worldChannelId)[0].content).toBe("hello");
  const { talks } = store.getMember(2);
  const remainingTalks = [ann, carl].map(({ id }) => talks.includes(bob.changeGameUserIdToChatChannelId(id)));
  expect([...remainingTalks, talks.length]).toEqual([true, true, MAX_TALKS + 1]);
});

it("only accepts the game's own apps, and delivers no private messages between them", async () => {
  const { chatAppIdOnline, chatAppIdTest } = new FrameConfigInterface();
  expect(OWN_APP_IDS).toEqual([chatAppIdOnline, chatAppIdTest, DEFAULT_CONFIG.appId]);
  ann.config = { ...ann.config, appId: chatAppIdTest };
  ann.appId = chatAppIdTest;
  await ann.connectChatRoom();
  await ann.reqSendChatMsgToPrivate(2, "boo", Text);
  expect((await world.connectPlayer(2)).receivedMessages).toEqual([]);
  ann.config = { ...ann.config, appId: 7 };
  await ann.connectChatRoom().catch(() => {});
  await waitForResponses();
  expect(ann.isLogin()).toBe(false);
  expect(world.chat.isOnline(1)).toBe(false);
});

const report = (reporter: Chatter, messageId: number, userId = 2) =>
  reporter
    .reqReport({ messageId, userId, userName: "", headPic: "", source: 1, channelId: "", reasons: [1] })
    .catch((error) => error.errCode);

it("accepts five reports a day, each of them once", async () => {
  expect(await report(ann, 1)).toBe(4);
  expect(await report(ann, 1)).toEqual(CommonOpCode.ReportRepeat);
  for (const id of [2, 3, 4, 5]) await report(ann, id);
  expect(await report(ann, 6)).toEqual(CommonOpCode.NoReportRemaining);
  expect(await ann.reqReportRemainTimes(1)).toBe(0);
});

it("keeps the text of a reported message, but only if the reporter can see it", async () => {
  const eve = await world.connectPlayer(3);
  await bob.reqSendChatMsgToWorld("rude", Text);
  await bob.reqSendChatMsgToPrivate(1, "secret", Text);
  const { store } = world.chat;
  const getLastId = (channelId: string) => store.getHeads(channelId).at(-1)?.id ?? 0;
  const [rude, secret] = [bob.worldChannelId, store.getMember(1).talks[0]].map(getLastId);
  for (const [reporter, messageId, userId] of [
    [ann, rude, 2],
    [ann, secret, 2],
    [eve, secret, 2],
    [eve, rude, 1],
  ] as const)
    await report(reporter, messageId, userId);
  const reports = game.players.shared.getCollection("chatReports").getAll();
  expect(reports.map(([, { content }]) => content)).toEqual(["rude", "secret", undefined, undefined]);
});

it("lets muted players read, but write nothing", async () => {
  vi.stubEnv("MUTED", "7, 2");
  onTestFinished(() => void vi.unstubAllEnvs());
  for (const id of [3, 4]) await world.connectPlayer(id);
  for (const attempt of [
    () => bob.reqSendChatMsgToWorld("rude", Text),
    () => bob.reqSendChatMsgToPrivate(1, "rude", Text),
    () => bob.reqFriendAdd(1, "rude"),
    () => bob.createGroup("rude", "", [1, 3, 4]),
  ])
    expect(await getErrorCode(attempt())).toBe(CommonOpCode.Mute);
  await ann.reqSendChatMsgToWorld("hello", Text);
  await waitForResponses();
  expect(ann.receivedMessages).toEqual(["Send hello"]);
  expect(bob.receivedMessages).toEqual(["Push hello"]);
});

it("lets all members of a group write, but only its owner close it", async () => {
  const carl = await world.connectPlayer(3);
  const dora = await world.connectPlayer(4);
  const few = await ann.createGroup("few", "", [2, 3]).catch((error) => error);
  expect(few.errMsg).toMatch(/three members/);
  const { channelBase } = await ann.createGroup("campers", "", [2, 3, 4]);
  const { channelId = "", channelType = 0 } = channelBase ?? {};
  await waitForResponses();
  await bob.reqSendChatMsg(channelType, channelId, "marshmallows?", Text);
  await waitForResponses();
  expect(carl.receivedMessages).toEqual(["Push marshmallows?"]);
  expect(dora.receivedMessages).toEqual(["Push marshmallows?"]);
  const base = { channelId, channelType };
  const dissolve = (chatter: Chatter) =>
    chatter.modifyGroupStatus(base, GroupStatusType.GroupStatusTypeDissolve);
  expect(await getErrorCode(bob.modifyGroupMember(base, false, [3]))).toBe(IMErrorCode.Chat_Invalid_Args);
  // A player who is named several times is notified only once.
  await ann.modifyGroupAdmins(base, [4, 4, 4, 9]);
  expect(world.chat.store.getGroup(channelId)?.admins).toEqual([4]);
  const push = vi.spyOn(world.chat.getClient(3) as ChatClient, "push");
  await ann.modifyGroupMember(base, false, [3, 3, 3]);
  await waitForResponses();
  expect(push).toHaveBeenCalledTimes(1);
  expect(carl.isInGroup()).toBe(false);
  expect((await ann.queryGroupMember(base)).map(Number)).toEqual([1, 2, 4]);
  await dissolve(ann);
  await waitForResponses();
  expect(world.chat.store.getMessages(channelId)).toEqual([]);
  expect(bob.isInGroup()).toBe(false);
  expect(await getErrorCode(dissolve(bob))).toEqual(IMErrorCode.Chat_Invalid_Args);
});

it("never reuses the ID of a message, even after the players were restored from an older copy", () => {
  const copy = createTemporaryFolder();
  game.players.store.copyTo(copy);
  const say = (players: Players) => new ChatStore(players).add({ channelId: "C1" } as Message).id;
  const lost = say(game.players);
  advanceTime(1);
  expect(say(new Players(new Store(copy)))).toBeGreaterThan(lost);
});

it("limits the number of groups, and leaves out players who are in enough of them", async () => {
  for (const id of [3, 4, 5, 6]) await world.connectPlayer(id);
  const createGroup = (chatter: Chatter, ids: number[]) => chatter.createGroup("crowd", "", ids);
  for (let count = 0; count < MAX_GROUPS; count++) await createGroup(ann, [2, 3, 4]);
  expect(await getErrorCode(createGroup(ann, [4, 5, 6]))).toBe(CommonOpCode.CommonStatusError);
  const carl = await world.connectPlayer(5);
  expect(await getErrorCode(createGroup(carl, [2, 3, 4, 6]))).toBe(CommonOpCode.CommonInvalidArgs);

  const { store } = world.chat;
  await bob.reqExitChannel(GroupChat, store.getMember(2).groups[0]);
  expect(store.getMember(2).groups).toHaveLength(MAX_GROUPS - 1);
});

it("hands an account over to the client that connects last", async () => {
  const phone = await world.connectPlayer(1);
  await waitForCooldown(3);
  expect(ann.isMutiLogin).toBe(true);
  expect(phone.isMutiLogin).toBe(false);
  expect(phone.isLogin()).toBe(true);
  expect(world.chat.getClients().length).toBe(2);
});
