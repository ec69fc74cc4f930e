import type { AnyEvent, EventArgs } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { openWindow } from "#scripts/global/windows/open_window";
import { parseItemStacks } from "./item_stacks";

/** Shows the rewards in a response. */
export function showRewards(items: unknown) {
  const rewards = parseItemStacks(items).map(({ ItemId, Count }) => ({ item: ItemId, count: Number(Count) }));
  if (rewards.length > 0) openWindow("reward_show_window", { rewards });
}

/**
 * Triggers `event` for a screen that shows rewards in its own way. If that screen isn't visible, also calls
 * `show`.
 */
export function notifyOrShow<Event extends AnyEvent>(
  show: () => unknown,
  event: Event,
  ...args: EventArgs<Event>
) {
  const hasListener = Notifier.hasVisibleListener(event);
  Notifier.trigger(event, ...args);
  if (!hasListener) show();
}
