import { clock } from "#engine/clock";
import type { GamePlayer } from "#scripts/entity/game_player";
import { chatGameType, emChatChannelType } from "#scripts/protocol/chat_codes";
import type { Handlers } from "#server/game/handler";
import type { Player } from "#server/game/player";

/** Maximum number of messages per player and day in the world channels. */
const MAX_WORLD_MESSAGES = 100;
/** Maximum number of messages per player and day in the guild's channel. */
const MAX_GUILD_MESSAGES = 200;

/**
 * If `chatNotLimit` is above 0, there is no limit to the number of messages per day. The clients get this
 * setting, too.
 */
export const chatSettings = { chatNotLimit: 0 };

/**
 * Returns the name of the field that counts messages of this type. Undefined for messages without a daily
 * limit, such as shares, purchases and private messages.
 */
function getCounterName(channelType: number, gameType: number) {
  const { WorldChat, CustomChat, AllianceChat } = emChatChannelType;
  const isText = gameType === chatGameType.text;
  if (channelType === AllianceChat)
    return isText || gameType === chatGameType.bbqsos ? "guildRemaining" : undefined;
  return isText && (channelType === WorldChat || channelType === CustomChat) ? "serverRemaining" : undefined;
}

/** Whether the player may send another message of this type today. */
export function hasMessageLeft({ UgcManager }: GamePlayer, channelType: number, gameType: number) {
  const counter = getCounterName(channelType, gameType);
  return !counter || chatSettings.chatNotLimit > 0 || UgcManager[counter] > 0;
}

export function countMessage({ UgcManager }: GamePlayer, channelType: number, gameType: number) {
  const counter = getCounterName(channelType, gameType);
  if (counter) UgcManager[counter] -= 1;
}

export function onNewDay({ record }: Player) {
  Object.assign(record.UgcManager, {
    serverRemaining: MAX_WORLD_MESSAGES,
    guildRemaining: MAX_GUILD_MESSAGES,
    lastResetChat: clock.now(),
  });
}

export const handlers: Handlers = {
  /** Does nothing: the client reports a sent message that the server has already counted. */
  ConsumeChat() {},
};
