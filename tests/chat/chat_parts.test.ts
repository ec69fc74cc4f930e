import { beforeEach, expect, it, vi } from "vitest";
import type { ChatRules } from "#scripts/chat/chat_rules";
import { ChatSessions, type PrivateSession } from "#scripts/chat/chat_sessions";
import type { ChatTabs } from "#scripts/chat/chat_tabs";
import { ChatUnread } from "#scripts/chat/chat_unread";
import { FriendsMgr } from "#scripts/chat/gamedata_friends";
import { StorageInterface } from "#scripts/client_core/phone/frame_storage";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { emChatChannel } from "#scripts/commons/chat/im_models";

const { Private } = emChatChannel;
const unusedPart = {} as never;

beforeEach(() => vi.restoreAllMocks());

it.each([
  [[], [1, 2]],
  [[4], [1, 4]],
  [
    [3, 4],
    [3, 4],
  ],
  [
    [1, 2, 3, 4],
    [1, 2],
  ],
])("with the friends %j, the four conversations are reduced to those with %j", (friends: number[], left) => {
  vi.spyOn(FriendsMgr, "isMyFriend").mockImplementation((id) => friends.includes(id));
  SystemInfo.friendsConfig.chatSessionLimit = 2;
  const sessions = [1, 2, 3, 4].map((playerId) => ({ user: { playerId } }) as PrivateSession);
  new ChatSessions(unusedPart, unusedPart, unusedPart, unusedPart)._evictPrivateSession(sessions);
  expect(sessions.map(({ user }) => user.playerId)).toEqual(left);
});

it("counts unread messages on the device, but none if the chat is locked", () => {
  const storedValues = new Map<string, string>();
  const device = new StorageInterface();
  vi.spyOn(device, "getItem").mockImplementation((key, fallback) => storedValues.get(key) ?? fallback);
  vi.spyOn(device, "setItem").mockImplementation((key, text) => void storedValues.set(key, `${text}`));
  let isOpen = true;
  const rules = { getSystemUnlock: () => isOpen } as ChatRules;
  const tabs = { getChannelId: (_channel, playerId) => `with ${playerId}` } as ChatTabs;
  for (const added of [2, 1]) new ChatUnread(rules, tabs).addToUnreadCount("with 7", added);
  const unread = new ChatUnread(rules, tabs);
  const count = () => unread.getSessionUnreadMsgCnt(Private, 7);
  expect(count()).toBe(3);
  isOpen = false;
  unread.setSessionUnreadMsgCnt(Private, 7, 9);
  expect(count()).toBe(0);
  isOpen = true;
  expect(count()).toBe(3);
  for (const key of storedValues.keys()) storedValues.set(key, "{");
  unread.clear();
  expect(count()).toBe(0);
});
