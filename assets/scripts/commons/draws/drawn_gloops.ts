import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { ItemType } from "#scripts/game_data/tables/item_config_data";

export type Reward = readonly [itemId: number, count: number];

/** `itemDetailType` of a complete gloop, as opposed to its fragments. */
const COMPLETE_GLOOP_TYPE = 1;
const ORANGE_QUALITY = 5;

const findItem = (itemId: number) => ConfigLoad.ItemConfigData.getItemInfo(itemId);

function isGloop([itemId]: Reward) {
  const item = findItem(itemId);
  return item?.itemType === ItemType.Hero && item.itemDetailType === COMPLETE_GLOOP_TYPE;
}

/** IDs of the gloops that the player owned before the draw. */
let knownIds: ReadonlySet<number> | undefined;

/** Call this before a draw, so that `getDrawnGloops` can mark new gloops. */
export function rememberGloops() {
  knownIds = new Set(GameDataPlayer.getGamePlayer().GloopManager.keys().map(Number));
}

/** Returns the complete gloops among the rewards, in draw order, without fragments. */
export function getDrawnGloops(rewards: readonly Reward[]) {
  const seenIds = new Set(knownIds);
  return rewards.filter(isGloop).map(([item]) => {
    const id = GameDataRole.getDataByItemId(item)?.ID ?? 0;
    const isNew = knownIds !== undefined && !seenIds.has(id);
    seenIds.add(id);
    return isNew ? { item, isNew } : { item };
  });
}

/** Whether a gloop is better than orange, so that its draw is celebrated with more effects. */
export const isHighQuality = (itemId: number) => (findItem(itemId)?.quality ?? 0) > ORANGE_QUALITY;

export const hasHighQualityGloop = (rewards: readonly Reward[]) =>
  getDrawnGloops(rewards).some(({ item }) => isHighQuality(item));
