import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataExchange } from "#scripts/game_data/gamedata_exchange";
import type { TableRow } from "#scripts/game_data/tables/table_rows";

/** What a page gives away, a few times in each cycle. */
export type Gift = TableRow<"ExchangeItemsConfigData">;

/** By the name of its place; none before the tables are there. */
export const giftAt = (place: string) =>
  Object.values(ConfigLoad.ExchangeItemsConfigData?.getAll() ?? {}).find(({ pos }) => pos === place);

/** How often the player has had it in this cycle. */
export const timesTaken = (id: number) => GameDataExchange.getExchangeData(id)?.ExchangeCount ?? 0;

export const isGiftLeft = (gift: Gift | null | undefined) => Boolean(gift && timesTaken(gift.ID) < gift.num);
