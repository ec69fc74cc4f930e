import type { Purchase } from "#scripts/global/facts/event_payloads";
import { openWindow } from "./open_window";

interface Shown {
  rewards: Purchase["rewards"];
  /** Called when the player has seen them. */
  callback?: () => void;
}

const shown = new WeakMap<Purchase["rewards"], Shown>();

/** Shows what a purchase has brought, once, however many of its sellers are on the screen. */
export function showPurchase(rewards: Purchase["rewards"], callback?: () => void) {
  const earlier = shown.get(rewards);
  if (!earlier) {
    const param = callback ? { rewards, callback } : { rewards };
    shown.set(rewards, param);
    return openWindow("reward_show_window", param);
  }
  const { callback: before } = earlier;
  if (callback)
    earlier.callback = () => {
      before?.();
      callback();
    };
}
