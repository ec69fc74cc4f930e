import type { EventArgs, EventName } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { openWindow } from "#scripts/global/windows/open_window";
import { readStacks } from "./item_stacks";

/** Shows what the server has paid. */
export function showRewards(answer: unknown) {
  const rewards = readStacks(answer).map(({ ItemId, Count }) => ({ item: ItemId, count: Number(Count) }));
  if (rewards.length > 0) openWindow("reward_show_window", { rewards });
}

/**
 * For what a screen shows in a manner of its own when it hears of `event`. `show` is for the player who has left that
 * screen before the answer came.
 */
export function handOver<Event extends EventName>(
  show: () => unknown,
  event: Event,
  ...args: EventArgs<Event>
) {
  const isSeen = Notifier.isSeen(event);
  Notifier.trigger(event, ...args);
  if (!isSeen) show();
}
