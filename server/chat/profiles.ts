import { clock } from "#engine/clock";
import type { ChatDraft } from "#scripts/protocol/chat_codec";
import { CommonOpCode } from "#scripts/protocol/chat_codes";
import { packProfile } from "#scripts/protocol/chat_profile";
import { guildOf } from "#server/game/guild/guild_book";
import { crowdsLast } from "#server/game/housemates";
import { isInhabitant, type Person, peopleOf } from "#server/game/inhabitants/people";
import { MOST_TALKS } from "./chat_book";
import { type ChatHandlers, failure, success } from "./chat_handler";
import type { ChatService } from "./chat_service";

const MOST_FOUND = 10;
/**
 * Number of players with a matching name that are looked at, because some may be on other servers, or in a
 * crowd that comes last.
 */
const SEARCHED = 1000;
/** Maximum number of profiles in a response. Clients request those of all conversation partners in one go. */
const MOST_PROFILES = 3 * MOST_TALKS;

/** A player as others see them, from the game's record: nobody can write under another player's name. */
export function profileOf({ players, isOnline }: ChatService, id: number): ChatDraft<"UserInfo"> | undefined {
  const person = peopleOf(players).find(id);
  if (!person) return undefined;
  const { face } = person;
  const guild = guildOf(players, id);
  const userPic = face.gloopPicture || face.picture;
  // Inhabitants are always online.
  const isHere = isOnline(id) || isInhabitant(id);
  return {
    userId: id,
    userName: person.name,
    serverId: face.server,
    level: 1,
    allianceId: guild ? String(guild.id) : "",
    headPic: userPic,
    userExtra: packProfile({
      userName: person.name,
      playerId: id,
      userPic,
      guildName: guild?.name ?? "",
      userHeadFrame: face.frame,
      title: face.title,
      bubble: face.bubble,
      fp: Math.round(face.power),
    }),
    lastOnline: isHere ? clock.now() : 1000 * face.lastSeen,
    isOnline: isHere,
  };
}

export const senderOf = (chat: ChatService, id: number): ChatDraft<"SenderInfo"> => ({
  userId: id,
  userInfo: profileOf(chat, id),
});

/** Reads a player ID, which players see with a letter before it. */
const idIn = (key: string) => Number(/^r?(\d+)$/i.exec(key)?.[1] ?? 0);

/** Searches people by name or ID. Exact matches come first, and those from crowded addresses last. */
function find({ players }: ChatService, key: string, isMeant: (person: Person) => boolean) {
  const words = key.toLowerCase();
  const rank = ({ id, name }: Person) => Number(id !== idIn(key)) + Number(name.toLowerCase() !== words);
  const people = peopleOf(players);
  const ids = crowdsLast(players, players.search(idIn(key), words, SEARCHED));
  const real = ids.flatMap((id) => people.find(id) ?? []);
  const madeUp = people
    .madeUp()
    .filter(({ id, name }) => id === idIn(key) || name.toLowerCase().includes(words));
  return [...real, ...madeUp]
    .filter(isMeant)
    .sort((one, other) => rank(one) - rank(other))
    .slice(0, MOST_FOUND);
}

export const handlers: ChatHandlers = {
  /** The game's record is newer than what the client sends. */
  UpdateUserInfoReq() {},

  UserInfoReq(_speaker, { userIdList }, chat) {
    const asked = [...new Set(userIdList.map(Number))].slice(0, MOST_PROFILES);
    const resultList = asked.map((id) => {
      const userInfo = profileOf(chat, id);
      return { result: userInfo ? success() : failure(CommonOpCode.LoadUserListNotFindInDB), userInfo };
    });
    return { resultList };
  },

  UserSearchReq(speaker, { key, serverIds }, chat) {
    const words = key.trim();
    if (!words) return { users: [] };
    // The inhabitants belong to every server.
    const isMeant = ({ id, face }: Person) =>
      id !== speaker.id && (isInhabitant(id) || serverIds.length === 0 || serverIds.includes(face.server));
    const found = find(chat, words, isMeant);
    return { users: found.flatMap(({ id }) => profileOf(chat, id) ?? []) };
  },
};
