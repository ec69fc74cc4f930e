import { ChatStore } from "./chat/chat_store";
import { leaveGroup } from "./chat/groups";
import { editGuild } from "./game/guild/guild_store";
import { createPlayer } from "./game/new_player";
import { Players } from "./game/players";
import type { Store } from "./store";

/**
 * Deletes what a player has reached, written and bought. The player ID remains, as that of a new player,
 * because guilds and other players refer to it. Returns the deleted name, or undefined for an unknown ID. No
 * server may use the database in the meantime.
 */
export function deletePlayer(store: Store, id: number) {
  const players = new Players(store);
  const summary = players.getSummary(id);
  if (!summary) return undefined;
  const { record } = createPlayer(players, id);
  // Keep the player in the guild. If they are its president, the other members can take over, because the new
  // player was never online.
  const { guildId, name } = summary;
  const guild = editGuild(players, guildId);
  const membership = guild?.members[id];
  if (membership) Object.assign(record.GuildManager, { GuildId: guildId, JoinGuildTime: membership.joined });
  for (const news of guild?.news ?? []) if (news.name === name) news.name = record.StringPropMgr.nick;
  for (const collection of ["farms", "grills", "homes"] as const)
    players.shared.getCollection(collection).remove(id);
  const chat = new ChatStore(players);
  for (const group of chat.getMember(id).groups) leaveGroup({ id }, group, { store: chat });
  chat.removeMember(id);
  if (!players.commit(true)) throw new Error(`Player ${id} was not deleted.`);
  store.compact();
  return name;
}
