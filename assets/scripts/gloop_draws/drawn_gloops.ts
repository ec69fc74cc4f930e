import { ConfigLoad } from "#scripts/game_data/config_load";
import { ItemType } from "#scripts/game_data/tables/item_config_data";

export type Reward = [itemId: number, count: number];

const GLOOP = 1;
const ORANGE = 5;

const itemOf = (itemId: number) => ConfigLoad.ItemConfigData.getItemInfo(itemId);

function isGloop([itemId]: Reward) {
  const item = itemOf(itemId);
  return item?.itemType === ItemType.Hero && item.itemDetailType === GLOOP;
}

/** Whole gloops, in the order in which they were drawn; fragments are ordinary rewards. */
export const gloopsIn = (rewards: readonly Reward[]) => rewards.filter(isGloop).map(([item]) => ({ item }));

export const isGreat = (itemId: number) => (itemOf(itemId)?.quality ?? 0) > ORANGE;

export const hasGreatGloop = (rewards: readonly Reward[]) =>
  gloopsIn(rewards).some(({ item }) => isGreat(item));
