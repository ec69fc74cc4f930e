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
/** Of the players with these letters in their names, some may be on other servers, or a crowd that gives way. */
const SEARCHED = 1000;
/** As many profiles as one question brings: clients ask at once for all with whom a player talks, friends and others. */
const MOST_PROFILES = 3 * MOST_TALKS;

/** The player as others see him, by the game's record: nobody can speak under another one's name. */
export function profileOf({ players, isOnline }: ChatService, id: number): ChatDraft<"UserInfo"> | undefined {
  const person = peopleOf(players).find(id);
  if (!person) return undefined;
  const { face } = person;
  const guild = guildOf(players, id);
  const userPic = face.gloopPicture || face.picture;
  // Those who live in the world are always somewhere near.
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

/** Players see an id with a letter before it. */
const idIn = (key: string) => Number(/^r?(\d+)$/i.exec(key)?.[1] ?? 0);

/** Those who are called just so, or have the id, come first; of namesakes the crowd from one address last. */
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
  /** What the game knows of the player is newer than what his client says. */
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
    // The inhabitants are at home on every server.
    const isMeant = ({ id, face }: Person) =>
      id !== speaker.id && (isInhabitant(id) || serverIds.length === 0 || serverIds.includes(face.server));
    const found = find(chat, words, isMeant);
    return { users: found.flatMap(({ id }) => profileOf(chat, id) ?? []) };
  },
};
