import type { GameObjectMap } from "#scripts/entity/game_map";
import type { GamePlayer } from "#scripts/entity/game_player";
import type { GameGoods } from "#scripts/entity/roster_records";
import { give } from "../bag";
import { Code, RequestError, requireInteger } from "../request_error";
import { shardRules, tables } from "../tables";

/**
 * Number of spare copies that are merged into one copy of the next item in the line, once the item has its
 * highest level.
 */
const COPIES_PER_MERGER = 5;

interface Lines {
  /** ID of the next item in the line; 0 or undefined for the last one. */
  getField(id: number, column: "NextId"): number | undefined;
}

/**
 * Uses up copies to raise the level of one item, or of all items in the list if the ID is 0. Returns the
 * response's fields.
 */
export function raiseLevels(
  record: GamePlayer,
  ownedItems: GameObjectMap<GameGoods>,
  lines: Lines,
  requestedItem: unknown,
  allIds: readonly number[],
) {
  const requestedId = requireInteger(requestedItem);
  const Update: [itemId: number, before: number, now: number][] = [];
  const Convert: [itemId: number, next: number, count: number][] = [];
  // Go through the items in the table's order, so that copies merged from one item count for the next.
  for (const id of requestedId ? [requestedId] : allIds) {
    const item = allIds.includes(id) ? ownedItems.get(id) : undefined;
    if (!item) continue;
    const before = item.Level;
    raiseLevel(item);
    if (item.Level > before) Update.push([id, before, item.Level]);
    const next = lines.getField(id, "NextId");
    const mergedCount = next ? merge(item) : 0;
    if (!next || !mergedCount) continue;
    give(record, [{ itemId: next, count: mergedCount }]);
    Convert.push([id, next, mergedCount]);
  }
  if (Update.length + Convert.length === 0) throw new RequestError(Code.TooFewItems);
  return { Update, Convert };
}

const getItemRow = ({ ID }: GameGoods) => {
  const row = tables.ItemConfigData.getItemInfo(ID);
  if (!row) throw new RequestError(Code.IllegalParameter);
  return row;
};

function raiseLevel(item: GameGoods) {
  const row = getItemRow(item);
  for (;;) {
    const copies = shardRules.getCopyCount(row, item.Level);
    if (copies === undefined || item.Count < copies) return;
    item.Count -= copies;
    item.Level++;
  }
}

/**
 * Uses up spare copies, and returns how many copies of the next item they make. The player keeps as many as
 * the item has levels.
 */
function merge(item: GameGoods) {
  const highest = shardRules.getMaxLevel(getItemRow(item));
  if (item.Level < highest) return 0;
  const mergedCount = Math.max(0, Math.floor((item.Count - highest) / COPIES_PER_MERGER));
  item.Count -= mergedCount * COPIES_PER_MERGER;
  return mergedCount;
}
