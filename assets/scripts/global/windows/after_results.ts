import { clock } from "#engine/clock";
import { scheduler } from "#engine/scheduler";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";

/** The windows in which players see what they have won. */
const WINS = [
  "role_receive_window",
  "reward_show_window",
  "treasury_show_reward_window",
  "draw_reward_window",
  "zhtw_draw_reward_window",
  "idle_reward_window",
  "wing_receive_window",
  "wing_reward_show_window",
  "linkage_card_reward_show_window",
];
/** Those as well in which they choose out of it. */
const RESULTS = [...WINS, "select_reward_window", "open_boxes_window"];
/** Those that greet the player. */
const GREETINGS = [
  "idle_extra_reward_window",
  "seven_sign_in_window",
  "seven_days_login_window",
  "free_ad_week_window",
  "battlepass_buy_pop_window",
  "blessing_window",
  "time_limit_window",
  "gvg_pop_window",
  "first_recharge_window",
  "first_multi_recharge_window",
];
/** Seconds between two looks. */
const PATIENCE = 0.3;
/** Seconds in which the next result follows the one that was closed. */
const APART = 0.5;
/** Seconds that an answer may take, and until it is shown. */
const LONGEST = 10;
const REVEAL = 4;

let expectedUntil = 0;

/** A result will be shown within so many seconds; 0 when nothing comes of it. */
export function expectResult(seconds: number) {
  expectedUntil = clock.steady() + seconds * 1000;
}

export const isResultDue = () => clock.steady() < expectedUntil;

/** Keeps the news waiting from the tap that draws until the result is there. */
export async function drawInPeace<Answer extends { Code?: number } | undefined>(request: Promise<Answer>) {
  expectResult(LONGEST);
  let hasWon = false;
  try {
    const answer = await request;
    hasWon = answer !== undefined && !answer.Code;
    return answer;
  } finally {
    expectResult(hasWon ? REVEAL : 0);
  }
}

export const showsWins = (window = "") => WINS.includes(window);

const isOnShow = (name: string) =>
  ViewFactory.findView(name).some(({ activeInHierarchy }) => activeInHierarchy);

/** Waits for a result that is due, and until nothing has kept the player busy for a moment. */
export function whenIdle(show: () => void, isBusy: () => boolean, quietUntil = 0) {
  const now = clock.steady();
  const until = isBusy() ? now + APART * 1000 : quietUntil;
  if (now >= Math.max(until, expectedUntil)) return show();
  scheduler.once({}, () => whenIdle(show, isBusy, until), PATIENCE);
}

/** News that would cover what the player has just won wait until he has seen it. */
export const afterResults = (show: () => void) => whenIdle(show, () => RESULTS.some(isOnShow));

/** What only flies by leaves the greetings in peace as well. */
export const afterGreetings = (show: () => void) =>
  whenIdle(show, () => [...RESULTS, ...GREETINGS].some(isOnShow));
