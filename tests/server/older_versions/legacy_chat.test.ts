import { expect, it } from "vitest";
import { ChatStore, createMember, type Message } from "#server/chat/chat_store";
import { MAX_GROUPS } from "#server/chat/groups";
import { Players } from "#server/game/players";
import { importLegacyChat } from "#server/older_versions/legacy_chat";
import { createEmptyWorld } from "../../support/create_empty_world";

it("reads the conversations, friends and groups of an older chat from its file", () => {
  const say = (id: number, channelId: string) =>
    ({ id, time: id, sentAt: id, sender: 1, content: `${id}`, channelId, channelType: 1 }) as Message;
  const { asked: _asked, groups: _groups, ...member } = createMember();
  const crowdIds = Array.from({ length: 1000 }, (_, index) => `G1_${index}`);
  const group = { name: "", pic: "", status: 0, owner: 7, admins: [8], members: [7, 8, 9] };
  const players = createEmptyWorld();
  importLegacyChat(
    {
      lastId: 5000,
      channels: { C1: [say(4000, "C1"), say(4001, "C1")], G1_999: [say(4002, "G1_999")] },
      members: {
        7: { ...member, friends: [8] },
        8: { ...member, applies: [{ from: 9, reason: "", time: 1 }] },
      },
      groups: Object.fromEntries(crowdIds.map((channelId) => [channelId, group])),
      reports: [],
    },
    players,
  );
  players.commit();
  const storedPlayers = new Players(players.store);
  const store = new ChatStore(storedPlayers);
  expect(store.getMember(7).friends).toEqual([8]);
  expect(store.getMember(9).asked).toEqual([8]);
  expect(store.getMember(8).applies.length).toBe(1);
  expect(store.getMessages("C1").map(({ id }) => id)).toEqual([4000, 4001]);
  expect(store.add(say(0, "C1")).id).toBeGreaterThan(5000);
  for (const id of [7, 8, 9]) expect(store.getMember(id).groups).toEqual(crowdIds.slice(0, MAX_GROUPS));
  const { shared } = storedPlayers;
  expect(shared.getCollection("chatGroups").getAll().length).toEqual(MAX_GROUPS);
  expect(store.getMessage(4002)).toBeUndefined();
});
