import { clock } from "#engine/clock";
import { scheduler } from "#engine/scheduler";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";

/** The windows in which players see what they have won, and choose out of it. */
const RESULTS = [
  "role_receive_window",
  "reward_show_window",
  "draw_reward_window",
  "zhtw_draw_reward_window",
  "select_reward_window",
  "idle_reward_window",
];
/** Seconds between two looks. */
const PATIENCE = 0.3;

let expectedUntil = 0;

/** A result will be shown within so many seconds; 0 when nothing comes of it. */
export function expectResult(seconds: number) {
  expectedUntil = clock.now() + seconds * 1000;
}

const isOnShow = (name: string) =>
  ViewFactory.findView(name).some(({ activeInHierarchy }) => activeInHierarchy);

/** News that would cover what the player has just won wait until he has seen it. */
export function afterResults(show: () => void) {
  if (clock.now() >= expectedUntil && !RESULTS.some(isOnShow)) return show();
  scheduler.once({}, () => afterResults(show), PATIENCE);
}
