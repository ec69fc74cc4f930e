import { openWindow } from "#scripts/global/windows/open_window";
import type { ClaimAnswer } from "./battlepass_data";

/** Shows what a claim has brought; the general error message tells of a refusal. */
export function showClaimed({ Code, Rewards: rewards }: ClaimAnswer) {
  if (!Code && rewards) openWindow("reward_show_window", { rewards });
}
