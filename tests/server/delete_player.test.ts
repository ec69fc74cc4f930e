import { expect, it } from "vitest";
import { GuildJoinType } from "#scripts/game_data/rules/guild_rules";
import { chatGameType, emChatChannelType, MessageType } from "#scripts/protocol/chat_codes";
import { ChatStore } from "#server/chat/chat_store";
import { deletePlayer } from "#server/delete_player";
import { addMember } from "#server/game/guild/guild_members";
import { addGuildLog, createGuild } from "#server/game/guild/guild_store";
import { createPlayer } from "#server/game/new_player";
import { Players } from "#server/game/players";
import { editHome } from "#server/game/territory/territory_homes";
import { Store } from "#server/store";

it("deletes what a player has reached and written, but keeps their slot in the guild", () => {
  const store = new Store();
  const players = new Players(store);
  const chat = new ChatStore(players);
  for (const [id, friend] of [
    [1, 2],
    [2, 1],
  ]) {
    const { record } = createPlayer(players, id);
    Object.assign(record.StringPropMgr, { nick: `Player ${id}` });
    record.MaxProgress += 5;
    chat.editMember(id).friends = [friend];
    chat.add({
      ...{ channelId: "C1", channelType: emChatChannelType.WorldChat, sender: id, content: `I am ${id}` },
      ...{ type: MessageType.Text, gameType: chatGameType.text, time: id, sentAt: id },
      ...{ serverId: "", receiverId: "" },
    });
  }
  chat.addGroup(1, { name: "Ours", pic: "", status: 0, owner: 1, admins: [], members: [1, 2] });
  const guild = createGuild(players, {
    icon: 1,
    joinType: GuildJoinType.Free,
    joinCondition: 1,
    founder: 1,
  });
  addMember(players, guild, 1);
  addGuildLog(guild, "i18n_31710001", "Player 1");
  const report = { by: 2, messageId: 1, source: 1, reasons: [1], time: 1 };
  for (const about of [1, 2]) chat.addReport({ ...report, about, content: `I am ${about}` });
  for (const id of [1, 2]) editHome({ id, players });
  players.commit(true);

  expect(deletePlayer(store, 1)).toBe("Player 1");
  expect(deletePlayer(store, 3)).toBeUndefined();
  const left = new Players(store);
  const leftChat = new ChatStore(left);
  const [deleted, other] = [1, 2].map((id) => left.get(id)?.record);
  expect(deleted?.StringPropMgr.nick).not.toBe("Player 1");
  expect((other?.MaxProgress ?? 0) - (deleted?.MaxProgress ?? 0)).toBe(5);
  expect(deleted?.GuildManager.GuildId).toBe(guild.id);
  expect(leftChat.getMessages("C1").map(({ content }) => content)).toEqual(["I am 2"]);
  expect(leftChat.getMember(2).friends).toEqual([]);
  const stored = ["guilds", "chatMessages", "chatReports"].flatMap((name) => store.readAll(name));
  const texts = stored.map(([, value]) => value.toString()).join();
  expect(texts).toContain("I am 2");
  expect(texts).not.toMatch(/Player 1|I am 1/);
  expect(store.readAll("homes").map(([id]) => id)).toEqual(["2"]);
  expect(leftChat.getGroup(leftChat.getMember(2).groups[0])).toMatchObject({ owner: 2, members: [2] });
});
