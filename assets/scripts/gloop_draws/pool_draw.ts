import { getDrawnGloops, hasHighQualityGloop, type Reward } from "#scripts/commons/draws/drawn_gloops";
import type { Received } from "#scripts/commons/draws/role_receive_window";
import { openWindow } from "#scripts/global/windows/open_window";
import type { ItemCounts } from "#scripts/protocol/message_fields";
import type { PoolDrawResponse } from "./gamedata_role_draw";

/** Converts the rewards of a draw. The server sends each one as a map of its own, from item ID to count. */
export const parsePoolRewards = (results: readonly ItemCounts[] | undefined): Reward[] =>
  (results ?? []).flatMap((entry) =>
    Object.entries(entry).map(([itemId, count]): Reward => [Number(itemId), count]),
  );

const showRewardWindow = (
  name: "role_receive_window" | "reward_show_window",
  rewards: Reward[] | Received[],
) => new Promise<void>((resolve) => openWindow(name, { rewards, callback: resolve }));

/**
 * Shows the result of a draw in a series of windows: the gloops, all drawn items, the extra rewards, and the
 * contents of the boxes. Parts without rewards are skipped. `pause` runs before each of the last two windows.
 * Returns whether an item or extra reward is a gloop of high quality.
 */
export async function showDrawResults(response: PoolDrawResponse, pause: () => Promise<void>) {
  const { ItemData, ExtraData, BoxData } = response;
  const [items, extras, boxContents] = [ItemData, ExtraData, BoxData].map(parsePoolRewards);
  const gloops = getDrawnGloops(items);
  if (gloops.length > 0) await showRewardWindow("role_receive_window", gloops);
  if (items.length > 0) await showRewardWindow("reward_show_window", items);
  for (const rewards of [extras, boxContents]) {
    if (rewards.length === 0) continue;
    await pause();
    await showRewardWindow("reward_show_window", rewards);
  }
  return hasHighQualityGloop([...items, ...extras]);
}
