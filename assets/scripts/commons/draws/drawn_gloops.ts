import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { ItemType } from "#scripts/game_data/tables/item_config_data";

export type Reward = readonly [itemId: number, count: number];

/** `itemDetailType` of a complete gloop, as opposed to its fragments. */
const GLOOP_TYPE = 1;
const ORANGE = 5;

const itemOf = (itemId: number) => ConfigLoad.ItemConfigData.getItemInfo(itemId);

function isGloop([itemId]: Reward) {
  const item = itemOf(itemId);
  return item?.itemType === ItemType.Hero && item.itemDetailType === GLOOP_TYPE;
}

/** IDs of the gloops that the player owned before the draw. */
let knownIds: ReadonlySet<number> | undefined;

/** Call this before a draw, so that `gloopsIn` can mark new gloops. */
export function rememberGloops() {
  knownIds = new Set(GameDataPlayer.getGamePlayer().GloopManager.keys().map(Number));
}

/** Returns the complete gloops among the rewards, in draw order, without fragments. */
export function gloopsIn(rewards: readonly Reward[]) {
  const met = new Set(knownIds);
  return rewards.filter(isGloop).map(([item]) => {
    const id = GameDataRole.getDataByItemId(item)?.ID ?? 0;
    const isNew = knownIds !== undefined && !met.has(id);
    met.add(id);
    return isNew ? { item, isNew } : { item };
  });
}

/** Whether a gloop is better than orange, so that its draw is celebrated with more effects. */
export const isGreat = (itemId: number) => (itemOf(itemId)?.quality ?? 0) > ORANGE;

export const hasGreatGloop = (rewards: readonly Reward[]) =>
  gloopsIn(rewards).some(({ item }) => isGreat(item));
