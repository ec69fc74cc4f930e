import type { GamePlayer } from "#scripts/entity/game_player";
import { type ItemCount, parseItems } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { getCoinsPerMinute } from "./fights/income";
import { COIN_ID } from "./items";
import { pickByWeight, rollInteger } from "./random";
import { Code, RequestError, requireInteger } from "./request_error";
import { tables } from "./tables";

/** Whether an item is a box without a choice, which opens when it is received. */
export function isAutoOpened(itemId: number) {
  const type = tables.BoxConfigData.getField(itemId, "type");
  return type !== undefined && type !== "optional";
}

/** Returns what the boxes contain. `chosenItemId` is the item taken from a box with a choice. */
export function rollBoxContents(
  record: GamePlayer,
  boxId: number,
  boxCount: number,
  chosenItemId?: number,
): ItemCount[] {
  const box = tables.BoxConfigData.getOne(boxId);
  if (!box) throw new RequestError(Code.BoxNotOpened);
  const rows = box.rewards.flatMap((id) => tables.BoxRewardConfigData.getOne(id) ?? []);
  if (box.type === "optional") {
    const row = rows.find((each) => each.itemId === chosenItemId);
    if (!row) throw new RequestError(Code.BoxNotOpened);
    return [{ itemId: row.itemId, count: boxCount * rollCount(row) }];
  }
  const contents: ItemCount[] = [];
  for (let opened = 0; opened < boxCount; opened++) {
    const drawnRows = box.type === "random_box" ? drawRows(rows, box.times) : rows;
    for (const row of drawnRows) contents.push({ itemId: row.itemId, count: rollCount(row) });
  }
  // Income boxes contain minutes, each worth the coins that the AFK Rewards bring per minute.
  if (box.type !== "income_box") return contents;
  const minutes = contents.reduce((sum, { count }) => sum + count, 0);
  return [{ itemId: COIN_ID, count: Math.floor(minutes * getCoinsPerMinute(record)) }];
}

type Gift = string | readonly string[];

/**
 * Replaces boxes with a choice by the chosen items. For each box, in order, `selects` holds the 0-based
 * position of the chosen item in the box.
 */
export function applyChoices(record: GamePlayer, gift: Gift, selects: unknown) {
  const positions = Array.isArray(selects) ? selects.map(requireInteger) : [];
  return replaceChoiceBoxes(record, gift, ({ rewards }) =>
    tables.BoxRewardConfigData.getField(rewards[positions.shift() ?? -1] ?? 0, "itemId"),
  );
}

/** Replaces boxes with a choice by the chosen item, for clients that send its ID. */
export const applyChoice = (record: GamePlayer, gift: Gift, itemId: number) =>
  replaceChoiceBoxes(record, gift, () => itemId);

/**
 * Opens one box with a choice from each stack. The others stay closed, so that the player doesn't get many
 * copies of a single item.
 */
function replaceChoiceBoxes(
  record: GamePlayer,
  gift: Gift,
  choose: (box: TableRow<"BoxConfigData">) => number | undefined,
): ItemCount[] {
  return parseItems(gift).flatMap(({ itemId, count }) => {
    const box = tables.BoxConfigData.getOne(itemId);
    if (box?.type !== "optional") return [{ itemId, count }];
    const contents = rollBoxContents(record, itemId, 1, choose(box));
    return count > 1 ? [...contents, { itemId, count: count - 1 }] : contents;
  });
}

type RewardRow = TableRow<"BoxRewardConfigData">;

const drawRows = (rows: RewardRow[], times: number) =>
  Array.from({ length: times }, () => pickByWeight(rows, ({ weight }) => weight));

function rollCount({ range, fix }: RewardRow) {
  if (!range) return fix;
  const [low, high] = range.split(",").map(Number);
  return rollInteger(low, high);
}
