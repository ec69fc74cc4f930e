import { clock } from "#engine/clock";
import type { GamePlayer } from "#scripts/entity/game_player";
import { chatGameType, emChatChannelType } from "#scripts/protocol/chat_codes";
import type { Handlers } from "#server/game/handler";
import type { Player } from "#server/game/player";

/** Enough for everybody who has something to say. */
const WORLD_MESSAGES = 100;
const GUILD_MESSAGES = 200;

/** Above 0 nobody is held to these numbers, neither by the services nor by the clients. */
export const dailyCount = { chatNotLimit: 0 };

/** Which messages are counted where. Shares, purchases and calls for help to the whole world are free. */
function counterOf(channelType: number, gameType: number) {
  const { WorldChat, CustomChat, AllianceChat } = emChatChannelType;
  const isText = gameType === chatGameType.text;
  if (channelType === AllianceChat)
    return isText || gameType === chatGameType.bbqsos ? "guildRemaining" : undefined;
  return isText && (channelType === WorldChat || channelType === CustomChat) ? "serverRemaining" : undefined;
}

/** False when the player has none left for today. */
export function hasMessageLeft({ UgcManager }: GamePlayer, channelType: number, gameType: number) {
  const counter = counterOf(channelType, gameType);
  return !counter || dailyCount.chatNotLimit > 0 || UgcManager[counter] > 0;
}

export function countMessage({ UgcManager }: GamePlayer, channelType: number, gameType: number) {
  const counter = counterOf(channelType, gameType);
  if (counter) UgcManager[counter] -= 1;
}

export function newDay({ record }: Player) {
  Object.assign(record.UgcManager, {
    serverRemaining: WORLD_MESSAGES,
    guildRemaining: GUILD_MESSAGES,
    lastResetChat: clock.now(),
  });
}

export const handlers: Handlers = {
  /** The client tells what it has sent. It was counted when it came. */
  ConsumeChat() {},
};
