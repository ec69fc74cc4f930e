import type { Image } from "#scripts/entity/container";
import { takeDelta } from "#scripts/entity/delta";
import type { GVGMain } from "#scripts/entity/guild_war_records";

/** Slots whose records are stored by ID. */
const KEYED = [1, 2, 3];

const isTable = (value: unknown): value is Image =>
  typeof value === "object" && value !== null && !ArrayBuffer.isView(value);

/**
 * Returns what has changed on the map since the last call. Each changed record is complete, and also names
 * what was removed from its lists, because clients merge it into what they have.
 */
export function takeNews(main: GVGMain): Image | undefined {
  const delta = takeDelta(main);
  if (!delta) return undefined;
  const all = main.MsgWriteAll();
  const news: Image = {};
  for (const slot of KEYED) {
    const changes = delta[slot];
    if (!isTable(changes)) continue;
    const records = all[slot] as Image;
    news[slot] = Object.fromEntries(
      Object.entries(changes).map(([id, change]) => [id, withGone(records[id] as Image, change)]),
    );
  }
  return news;
}

function withGone(whole: Image, change: unknown): Image {
  const lists = Object.entries(change as Image).filter(([, value]) => isTable(value));
  return {
    ...whole,
    ...Object.fromEntries(
      lists.map(([slot, value]) => [slot, { ...(value as Image), ...((whole[slot] ?? {}) as Image) }]),
    ),
  };
}
