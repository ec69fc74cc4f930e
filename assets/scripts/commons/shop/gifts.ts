import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataExchange } from "#scripts/game_data/gamedata_exchange";
import type { TableRow } from "#scripts/game_data/tables/table_rows";

/**
 * An offer on a page, usually a free gift. The player can take it `num` times per cycle, or only `num` times
 * in all.
 */
export type Gift = TableRow<"ExchangeItemsConfigData">;

/** Returns the gift with this `pos` in the table; undefined until the tables have loaded. */
export const findGift = (placement: string) =>
  Object.values(ConfigLoad.ExchangeItemsConfigData?.getAll() ?? {}).find(({ pos }) => pos === placement);

/** Number of times the player has claimed the gift in this cycle. */
export const getClaimCount = (id: number) => GameDataExchange.getExchangeData(id)?.ExchangeCount ?? 0;

export const isGiftLeft = (gift: Gift | null | undefined) =>
  Boolean(gift && getClaimCount(gift.ID) < gift.num);
