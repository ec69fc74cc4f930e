import type { GamePlayer } from "#scripts/entity/game_player";
import type { ItemCount } from "#scripts/game_data/tables/items";
import { encodeStacks, give, sumItems } from "../bag";
import { reserveIdleCookies } from "../celebration/cookie_factory";
import { getNowInSeconds } from "../days";
import type { Handlers } from "../handler";
import { COIN_ID } from "../items";
import { getPropValue } from "../properties";
import { advanceQuests } from "../quest_progress";
import { getSetting, stages } from "../tables";
import { getCoinsPerMinute } from "./income";

/** Key in `HookItems` of the entry with the chests' last collection time. Coins use `GoldGetRewardTime`. */
const CHESTS_KEY = 1;

/** Number of minutes of AFK Rewards that one ad brings. */
const EXTRA_MINUTES = 120;
/**
 * Number of minutes that one ad brings a new player. With more, they could buy so many upgrades that no boss
 * would be a danger.
 */
const FIRST_EXTRA_MINUTES = 12;
/** Seconds after the first login for which a player counts as new. */
const NEW_PLAYER_SECONDS = 1800;

/** Returns the maximum number of idle seconds that are rewarded. Privilege cards and VIP levels raise it. */
const getMaxIdleSeconds = (record: GamePlayer) =>
  60 * getSetting(105) * (1 + getPropValue(record, "HangUpTimeProp"));

export const handlers: Handlers = {
  Get_Hook_Reward({ record }) {
    const { HookRewardManger } = record;
    const now = getNowInSeconds();
    // If the clock was ahead for a moment, the stored time may lie in the future. Don't make the player wait
    // for it.
    if (HookRewardManger.GoldGetRewardTime > now) HookRewardManger.GoldGetRewardTime = now;
    const passedSeconds = Math.min(now - HookRewardManger.GoldGetRewardTime, getMaxIdleSeconds(record));
    const coinsPerMinute = getCoinsPerMinute(record);
    const Count = Math.floor(coinsPerMinute);
    if (passedSeconds < 60) return { Rewards: encodeStacks({}), Count };
    const items = [
      { itemId: COIN_ID, count: Math.floor((coinsPerMinute * passedSeconds) / 60) },
      ...collectChests(record),
      reserveIdleCookies(record, passedSeconds),
    ];
    HookRewardManger.GoldGetRewardTime = now;
    advanceQuests(record, "earn_placement_rewards");
    return { Rewards: encodeStacks(give(record, items)), Count };
  },

  Preview_Extra_Hook_Reward: ({ record }) => ({ Rewards: encodeStacks(sumItems(getExtraReward(record))) }),
};

/** Returns the chests earned since the last collection. The time towards the next chest still counts. */
function collectChests(record: GamePlayer): ItemCount[] {
  const { HookItems } = record.HookRewardManger;
  const stage = stages.getOne(record.MaxProgress);
  if (!stage) return [];
  const chest = HookItems.getOrCreate(CHESTS_KEY);
  const now = getNowInSeconds();
  const maxSeconds = getMaxIdleSeconds(record);
  const since = Math.max(chest.GetRewardTime || record.timeManger.CreateTime, now - maxSeconds);
  const count = Math.floor((now - since) / (60 * stage.Minute));
  chest.GetRewardTime = since + count * 60 * stage.Minute;
  return [{ itemId: stage.DropId, count }];
}

export function payExtraReward(record: GamePlayer): [itemId: number, count: number][] {
  const rewards = give(record, getExtraReward(record));
  return Object.entries(rewards).map(([id, count]) => [Number(id), count]);
}

function getExtraReward(record: GamePlayer): ItemCount[] {
  const isNewPlayer = getNowInSeconds() - record.timeManger.CreateTime < NEW_PLAYER_SECONDS;
  const minutes = isNewPlayer ? FIRST_EXTRA_MINUTES : EXTRA_MINUTES;
  const coins = { itemId: COIN_ID, count: Math.floor(minutes * getCoinsPerMinute(record)) };
  const stage = stages.getOne(record.MaxProgress);
  const chestCount = stage ? Math.floor(minutes / stage.Minute) : 0;
  return stage && chestCount > 0 ? [coins, { itemId: stage.DropId, count: chestCount }] : [coins];
}
