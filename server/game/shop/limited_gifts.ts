import type { GamePlayer } from "#scripts/entity/game_player";
import { ConfigData } from "#scripts/game_data/tables/config_data";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { seconds, timeOf } from "../days";
import type { Player } from "../player";
import { gloopBook, loaded, tables } from "../tables";

type Row = TableRow<"TimeLimitConfigData">;

const products = new ConfigData(loaded.ProductsConfigData, "productId");
const gloops = Object.values(gloopBook.getAll());
const rows = Object.values(tables.TimeLimitConfigData.getAll());

const STAGE = 1;
const DATES = 4;
const FRAGMENTS = 8;
const ITEMS = 9;

/** Newcomers are left alone until the first stage that has an offer of its own. */
const firstStage = Math.min(
  ...rows.flatMap(({ type, condition }) => (type === STAGE ? Number(condition) : [])),
);

const held = (record: GamePlayer, itemId: number) => record.BagManager.get(itemId)?.Count ?? 0;

const datesOf = ({ condition }: Row) => condition.split(",").map((date) => timeOf(date) / 1000);

/** When each kind of offer is due. Kinds that are not here belong to modes that tell the services nothing yet. */
const moments: Record<number, ((record: GamePlayer, row: Row) => boolean) | undefined> = {
  [STAGE]: (record, { condition }) => record.MaxProgress >= Number(condition),
  [DATES]: (_record, row) => {
    const [begin, end] = datesOf(row);
    return begin <= seconds() && seconds() < end;
  },
  /** Whoever has half of a gloop's fragments may want the rest. */
  [FRAGMENTS]: (record, { condition }) => {
    const [itemId, count] = condition.split(",").map(Number);
    const gloop = gloops.find((row) => row.noumenonId === itemId);
    if (!gloop || record.GloopManager.get(gloop.ID)) return false;
    const fragments = held(record, gloop.fragmentID);
    return fragments >= count / 2 && fragments < count;
  },
  /** Whoever gathers these has a use for more. Those that a player begins with tell nothing yet. */
  [ITEMS]: (record, { condition }) => {
    const [items, count] = condition.split(",");
    return items.split("|").some((item) => held(record, Number(item)) > Number(count));
  },
};

/** Makes each player the offers whose moment has come. What has run out stays, to tell when it may come again. */
export function settle({ record }: Player) {
  if (record.MaxProgress < firstStage) return;
  for (const row of rows) {
    if (mayOffer(record, row) && moments[row.type]?.(record, row)) offer(record, row);
  }
}

function mayOffer(record: GamePlayer, { ID, type, CD, productId }: Row) {
  const product = products.getOne(productId);
  if (!product) return false;
  const bought = record.ProductMgr.get(product.ID)?.BuyCount ?? 0;
  if (product.cycle_count >= 0 && bought >= product.cycle_count) return false;
  const last = record.TimeLimitMgr.get(ID);
  // A stage is reached once.
  return !last || (type !== STAGE && seconds() >= last.ExpireTime + CD);
}

function offer(record: GamePlayer, row: Row) {
  const end = seconds() + (products.getField(row.productId, "proExpireTs") ?? 0);
  const gift = record.TimeLimitMgr.open(row.ID, { ID: row.ID });
  gift.ProductId = row.productId;
  gift.Type = row.type;
  gift.LockTime = seconds();
  gift.ExpireTime = row.type === DATES ? Math.min(end, datesOf(row)[1]) : end;
}
