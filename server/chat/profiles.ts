import { clock } from "#engine/clock";
import type { ChatFields } from "#scripts/protocol/chat_codec";
import { CommonOpCode } from "#scripts/protocol/chat_codes";
import { packProfile } from "#scripts/protocol/chat_profile";
import { findGuildByMember } from "#server/game/guild/guild_store";
import { getPlayerDirectory, isInhabitant, type Person } from "#server/game/inhabitants/player_directory";
import { sortCrowdsLast } from "#server/game/shared_address";
import { type ChatHandlers, createFailure, createSuccess } from "./chat_handler";
import type { ChatService } from "./chat_service";
import { MAX_TALKS } from "./chat_store";

const MAX_RESULTS = 10;
/**
 * Maximum number of players with a matching name to consider. Larger than the response, because some may be
 * on other servers, and those whose network address many others share are sorted last.
 */
const MAX_SEARCHED = 1000;
/**
 * Maximum number of profiles in a response. Clients request the profiles of all conversation partners in one
 * go.
 */
const MAX_PROFILES = 3 * MAX_TALKS;

/**
 * Returns a player's profile as others see it. It comes from the game's record, so no client can use another
 * player's name.
 */
export function createProfile(
  { players, isOnline }: ChatService,
  id: number,
): ChatFields<"UserInfo"> | undefined {
  const person = getPlayerDirectory(players).find(id);
  if (!person) return undefined;
  const { summary } = person;
  const guild = findGuildByMember(players, id);
  const userPic = summary.gloopPicture || summary.picture;
  // Inhabitants are always online.
  const isPlayerOnline = isOnline(id) || isInhabitant(id);
  return {
    userId: id,
    userName: person.name,
    serverId: summary.server,
    level: 1,
    allianceId: guild ? String(guild.id) : "",
    headPic: userPic,
    userExtra: packProfile({
      userName: person.name,
      playerId: id,
      userPic,
      guildName: guild?.name ?? "",
      userHeadFrame: summary.frame,
      title: summary.title,
      bubble: summary.bubble,
      fp: Math.round(summary.power),
    }),
    lastOnline: isPlayerOnline ? clock.now() : 1000 * summary.lastSeen,
    isOnline: isPlayerOnline,
  };
}

export const createSenderInfo = (chat: ChatService, id: number): ChatFields<"SenderInfo"> => ({
  userId: id,
  userInfo: createProfile(chat, id),
});

/** Parses a player ID. The game shows it with the letter "r" in front. */
const parsePlayerId = (key: string) => Number(/^r?(\d+)$/i.exec(key)?.[1] ?? 0);

/**
 * Searches people by name or ID. Exact matches come first. After that, players come before inhabitants, and
 * those whose network address many others share come after all other players.
 */
function searchPeople({ players }: ChatService, key: string, matches: (person: Person) => boolean) {
  const text = key.toLowerCase();
  const getRank = ({ id, name }: Person) =>
    Number(id !== parsePlayerId(key)) + Number(name.toLowerCase() !== text);
  const people = getPlayerDirectory(players);
  const ids = sortCrowdsLast(players, players.searchIds(parsePlayerId(key), text, MAX_SEARCHED));
  const matchingPlayers = ids.flatMap((id) => people.find(id) ?? []);
  const inhabitants = people
    .getInhabitants()
    .filter(({ id, name }) => id === parsePlayerId(key) || name.toLowerCase().includes(text));
  return [...matchingPlayers, ...inhabitants]
    .filter(matches)
    .sort((one, other) => getRank(one) - getRank(other))
    .slice(0, MAX_RESULTS);
}

export const handlers: ChatHandlers = {
  /** Ignored, because the game's record is more recent than what the client sends. */
  UpdateUserInfoReq() {},

  UserInfoReq(_speaker, { userIdList }, chat) {
    const requestedIds = [...new Set(userIdList.map(Number))].slice(0, MAX_PROFILES);
    const resultList = requestedIds.map((id) => {
      const userInfo = createProfile(chat, id);
      return {
        result: userInfo ? createSuccess() : createFailure(CommonOpCode.LoadUserListNotFindInDB),
        userInfo,
      };
    });
    return { resultList };
  },

  UserSearchReq(client, { key, serverIds }, chat) {
    const text = key.trim();
    if (!text) return { users: [] };
    // Include the inhabitants, who belong to every server.
    const matches = ({ id, summary }: Person) =>
      id !== client.id && (isInhabitant(id) || serverIds.length === 0 || serverIds.includes(summary.server));
    const people = searchPeople(chat, text, matches);
    return { users: people.flatMap(({ id }) => createProfile(chat, id) ?? []) };
  },
};
