import { clock } from "#engine/clock";
import type { ComponentName } from "#engine/component";
import { game } from "#engine/game";
import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { WindowNotice } from "#scripts/client_core/modules/late_bound_events";
import type { BaseView } from "#scripts/client_core/screens/base_view";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { ViewManager } from "#scripts/client_core/screens/view_manager";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { providers } from "#scripts/global/definitions/providers";
import { retryFailedWindows } from "./retry_failed_windows";

/** Windows that show what the player has won. */
const REWARD_WINDOWS: readonly string[] = [
  "dig_treasure_reward_window",
  "role_receive_window",
  "reward_show_window",
  "treasury_show_reward_window",
  "draw_reward_window",
  "zhtw_draw_reward_window",
  "idle_reward_window",
  "wing_receive_window",
  "wing_reward_show_window",
  "linkage_card_reward_show_window",
] satisfies ComponentName[];
/** Windows in which the player chooses a reward, or can get more for an ad. */
const CHOICE_WINDOWS: readonly string[] = [
  "idle_extra_reward_window",
  "open_boxes_window",
  "select_reward_window",
] satisfies ComponentName[];
const RESULT_AND_CHOICE_WINDOWS = [...REWARD_WINDOWS, ...CHOICE_WINDOWS];
/** Windows with results and news that are only shown once. */
const RESULT_WINDOWS: readonly string[] = [
  "arena_pvp_result_window",
  "dungeon_result_window",
  "dungeon_result_window2",
  "guild_boss_win_window",
  "gvg_settlement_window",
  "mine_reward_window",
  "personal_role_promote_result_window",
  "research_complete_window",
  "run_championship_newrecord_window",
  "territory_farm_reward_show_window",
  "territory_farm_success_window",
  "territory_fight_result_window",
  "tiangong_fight_result_lose",
  "tiangong_fight_result_win",
  "vip_level_up_window",
  "worldboss_result_window",
] satisfies ComponentName[];
const POLL_SECONDS = 0.1;
/** Default number of seconds that a result may take to appear after the response. */
const REVEAL_SECONDS = 4;
/**
 * Seconds for which a window that opens by itself blocks touches. The player hasn't seen it yet, so a tap is
 * meant for what was there before.
 */
const TOUCH_BLOCK_SECONDS = 0.5;

/**
 * Monotonic time in milliseconds until which pop-ups are held back for each reason, even while there is
 * nothing to see yet.
 */
const heldUntil = { result: 0, lesson: 0, greeting: 0, fight: 0, boss: 0 };
type Reason = keyof typeof heldUntil;

/** Holds back pop-ups for this many seconds from now. With 0, they can open again. */
export function holdPopups(reason: Reason, seconds: number) {
  heldUntil[reason] = clock.steady() + seconds * 1000;
}

export const arePopupsHeld = (reason: Reason) => clock.steady() < heldUntil[reason];

/**
 * Holds back pop-ups during a request for rewards, such as a draw. If it succeeds, also holds them back for
 * `reveal` seconds while the result appears.
 */
export async function holdPopupsDuring<Answer extends { Code?: number } | undefined>(
  request: Promise<Answer>,
  reveal = REVEAL_SECONDS,
) {
  holdPopups("result", Number.POSITIVE_INFINITY);
  let hasWon = false;
  try {
    const response = await request;
    hasWon = response !== undefined && !response.Code;
    return response;
  } finally {
    holdPopups("result", hasWon ? reveal : 0);
  }
}

// Reopen windows with results and choices if they fail to load, because some pop-ups wait until the player
// has seen them. The delay is a single check, so that a queued pop-up can't open first.
retryFailedWindows(
  heldUntil,
  [...RESULT_AND_CHOICE_WINDOWS, ...RESULT_WINDOWS],
  (name, args) => ViewFactory.showView(name as ComponentName, ...args),
  POLL_SECONDS,
);

export const isRewardWindow = (window = "") => REWARD_WINDOWS.includes(window);

const isAnyOpen = (names: readonly string[]) =>
  openWindows().some(({ name, activeInHierarchy }) => activeInHierarchy && names.includes(name));
/** Whether the login screen is still shown. Windows that open on it disappear when the hall opens. */
const isLoggingIn = () => game.scene.name === Const.SCENE_NAME.LOGIN;
const isShowingRewards = () => arePopupsHeld("result") || isAnyOpen(RESULT_AND_CHOICE_WINDOWS);
const isHeldUp = () => isLoggingIn() || isShowingRewards() || ViewFactory.isMoving || providers.isTeaching();
const isBusy = () => isHeldUp() || ViewManager.windows.length > 0;
const isGreetingActive = () => isGreetingOrOfferOpen || arePopupsHeld("greeting");

/**
 * For each kind of pop-up, whether it has to wait at the moment. A pop-up is anything that appears without a
 * tap.
 */
const mustWaitRules = {
  /** A step of the guide, in a lesson that leads the player from step to step. */
  lesson: () => arePopupsHeld("result") || isGreetingActive() || ViewFactory.isMoving,
  /**
   * A step of the guide that leaves the player free to do something else. It may stay for a long time, so
   * everything else that is ready to appear comes first.
   */
  hint: (): boolean =>
    mustWaitRules.lesson() || popups.some(({ kind }) => kind !== "hint" && !mustPopupWait(kind)),
  /**
   * Notice that the player has paid for something without seeing the result. Must appear early, or the player
   * would pay again. It may cover older rewards.
   */
  loss: () => isLoggingIn() || arePopupsHeld("result"),
  /**
   * Something that has happened, such as a completed research. May cover any window except rewards and other
   * news.
   */
  news: () => isShowingRewards() || isAnyOpen(RESULT_WINDOWS),
  /** A change in fighting power. Disappears by itself. */
  power: isShowingRewards,
  /** Progress of a quest. Appears where windows have their titles. */
  quest: isBusy,
  /**
   * A pop-up after a login or on a new day. May cover other windows, since a new day can begin at any time,
   * but never rewards, news or another greeting.
   */
  greeting: () =>
    isGreetingOrOfferOpen ||
    mustWaitRules.news() ||
    ViewFactory.isMoving ||
    providers.isTeaching() ||
    arePopupsHeld("fight") ||
    arePopupsHeld("boss"),
  question: () => isBusy() || arePopupsHeld("fight") || isGreetingActive(),
  /** Appears in the hall. It must neither interrupt the guide nor cover a boss. */
  offer: (): boolean =>
    mustWaitRules.question() ||
    ViewManager.existWindowAndView() ||
    providers.isAtGuideStep() ||
    arePopupsHeld("boss"),
};
type PopupKind = keyof typeof mustWaitRules;

export const mustPopupWait = (kind: PopupKind): boolean => mustWaitRules[kind]();

/** Kinds that come before questions and offers. */
const FIRST_KINDS: readonly PopupKind[] = ["lesson", "greeting", "news"];
/**
 * Returns how many checks in a row must find no obstacle before a pop-up opens, because a closed window may
 * be followed by another.
 */
const getCalmChecks = (kind: PopupKind) => (FIRST_KINDS.includes(kind) ? 3 : 5);

/** Shows the pop-up. Returns false if there was nothing to show after all. */
type ShowPopup = () => unknown;

interface QueuedPopup {
  kind: PopupKind;
  open: ShowPopup;
  /** Number of further checks that must find no obstacle. */
  calmChecksLeft: number;
}

const popups: QueuedPopup[] = [];

/** Shows a pop-up immediately, or queues it until nothing has been in the way for a moment. */
export function queuePopup(kind: PopupKind, open: ShowPopup) {
  const popup = { kind, open, calmChecksLeft: getCalmChecks(kind) };
  if (!mustPopupWait(kind)) openPopup(popup);
  else if (!popups.some((other) => other.open === open)) popups.push(popup);
  scheduleCheck();
}

/** Whether the window of a greeting or an offer is still open, or a window that it led to. */
let isGreetingOrOfferOpen = false;
/** Windows that were open before the greeting or offer, which can end while these windows are still open. */
let windowsBefore: readonly BaseView[] = [];

/** Whether rewards, results or news are being shown, or news is waiting in the queue. */
export const hasPendingNews = () => mustPopupWait("news") || popups.some(({ kind }) => kind === "news");

const openWindows = () => ViewFactory.checkViewRoot()?.children ?? [];
/** Names of windows that open without a tap, until they have opened. */
const untappedWindows = new Set<string>();
/** Whether the next window that opens belongs to a greeting that is still waiting for the server. */
let isGreetingWindowPending = false;

function blockEarlyTaps({ window }: WindowNotice) {
  const openedWindow = window as BaseWindow;
  const isGreeting = isGreetingWindowPending && isGreetingOrOfferOpen;
  if (!untappedWindows.delete(openedWindow.node.name) && !isGreeting) return;
  isGreetingWindowPending = false;
  openedWindow.setInputBlock(true, true, TOUCH_BLOCK_SECONDS);
}

Notifier.listen(GameEventType.WINDOW_OPEN, blockEarlyTaps, heldUntil);

function openPopup({ kind, open }: QueuedPopup) {
  const before = new Set(openWindows());
  const isGreetingOrOffer = kind === "offer" || kind === "greeting";
  if (isGreetingOrOffer) {
    isGreetingOrOfferOpen = true;
    windowsBefore = ViewManager.windows;
  }
  try {
    if (open() === false && isGreetingOrOffer) isGreetingOrOfferOpen = false;
  } finally {
    const opened = openWindows().filter((each) => !before.has(each));
    for (const { name } of opened) untappedWindows.add(name);
    if (isGreetingOrOffer) isGreetingWindowPending = isGreetingOrOfferOpen && opened.length === 0;
    // An error must not stop the queue.
    checkPopupClosed();
    scheduleCheck();
  }
}

function checkPopupClosed() {
  const isAlone = ViewManager.windows.every((window) => windowsBefore.includes(window));
  if (isGreetingOrOfferOpen && isAlone && !isHeldUp()) isGreetingOrOfferOpen = false;
}

function checkQueue() {
  checkPopupClosed();
  for (const popup of popups)
    popup.calmChecksLeft = mustPopupWait(popup.kind) ? getCalmChecks(popup.kind) : popup.calmChecksLeft - 1;
  const next = popups.findIndex(({ calmChecksLeft }) => calmChecksLeft <= 0);
  const [popup] = next < 0 ? [] : popups.splice(next, 1);
  if (popup) openPopup(popup);
  scheduleCheck();
}

function scheduleCheck() {
  if ((isGreetingOrOfferOpen || popups.length > 0) && !scheduler.isScheduled(popups, checkQueue))
    scheduler.once(popups, checkQueue, POLL_SECONDS);
}
