import { clock } from "#engine/clock";
import { fightingPower } from "#scripts/game_data/rules/fighting_power";
import type { ChatDraft } from "#scripts/protocol/chat_codec";
import { CommonOpCode } from "#scripts/protocol/chat_codes";
import { packProfile } from "#scripts/protocol/chat_profile";
import { guildOf } from "#server/game/guild/guild_book";
import { type Person, peopleOf } from "#server/game/inhabitants/people";
import { type ChatHandlers, failure, success } from "./chat_handler";
import type { ChatService } from "./chat_service";

const MOST_FOUND = 10;
/** As many profiles as one question brings. */
const MOST_PROFILES = 100;

/** The player as others see him, by the game's record: nobody can speak under another one's name. */
export function profileOf({ players, isOnline }: ChatService, id: number): ChatDraft<"UserInfo"> | undefined {
  const person = peopleOf(players).find(id);
  if (!person) return undefined;
  const { record } = person;
  const { StringPropMgr, DecorateManager } = record;
  const guild = guildOf(players, id);
  const userPic = StringPropMgr.gloop_image || StringPropMgr.image_url;
  // Those who live in the world are always somewhere near.
  const isHere = isOnline(id) || !person.player;
  return {
    userId: id,
    userName: person.name,
    serverId: record.ServerId,
    level: 1,
    allianceId: guild ? String(guild.id) : "",
    headPic: userPic,
    userExtra: packProfile({
      userName: person.name,
      playerId: id,
      userPic,
      guildName: guild?.name ?? "",
      userHeadFrame: DecorateManager.UsingAvatar,
      title: DecorateManager.UsingTitle,
      bubble: DecorateManager.UsingBubble,
      fp: Math.round(fightingPower(record)),
    }),
    lastOnline: isHere ? clock.now() : 1000 * (person.player?.lastSeen ?? 0),
    isOnline: isHere,
  };
}

export const senderOf = (chat: ChatService, id: number): ChatDraft<"SenderInfo"> => ({
  userId: id,
  userInfo: profileOf(chat, id),
});

/** Players see an id with a letter before it. */
const idIn = (key: string) => Number(/^r?(\d+)$/i.exec(key)?.[1] ?? 0);

function find(people: readonly Person[], key: string) {
  const words = key.toLowerCase();
  const rank = ({ id, name }: Person) => Number(id !== idIn(key)) + Number(name.toLowerCase() !== words);
  return people
    .filter(({ id, name }) => id === idIn(key) || name.toLowerCase().includes(words))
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
    const isMeant = ({ id, player }: Person) =>
      id !== speaker.id && (!player || serverIds.length === 0 || serverIds.includes(player.record.ServerId));
    const found = find(peopleOf(chat.players).everybody().filter(isMeant), words);
    return { users: found.flatMap(({ id }) => profileOf(chat, id) ?? []) };
  },
};
