import { clock } from "#engine/clock";
import type { ComponentName } from "#engine/component";
import { game } from "#engine/game";
import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { WindowNotice } from "#scripts/client_core/modules/late_events";
import type { BaseView } from "#scripts/client_core/screens/base_view";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { ViewManager } from "#scripts/client_core/screens/view_manager";
import { answers } from "#scripts/global/facts/answers";
import { Const } from "#scripts/global/facts/const2";
import { GameEventType } from "#scripts/global/facts/game_event";
import { reopen } from "./reopen";

/** Windows that show what the player has won. */
const WINS: readonly string[] = [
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
/** Windows in which the player chooses a reward. */
const CHOICES: readonly string[] = [
  "idle_extra_reward_window",
  "open_boxes_window",
  "select_reward_window",
] satisfies ComponentName[];
const RESULTS = [...WINS, ...CHOICES];
/** Other windows with information that is only shown once. */
const OUTCOMES: readonly string[] = [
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
/** Seconds between two checks. */
const LOOK = 0.1;
/** Default number of seconds that a result may take to appear after the response. */
const REVEAL = 4;
/**
 * Seconds for which a window that opens by itself blocks touches. The player hasn't seen it yet, so a tap is
 * meant for what was there before.
 */
const UNREAD = 0.5;

/**
 * Steady time in milliseconds until which the player's attention is reserved, even while there is nothing to
 * see yet.
 */
const reserved = { result: 0, lesson: 0, greeting: 0, fight: 0, boss: 0 };
type Reason = keyof typeof reserved;

/** Reserves the player's attention for this many seconds from now. 0 ends the reservation. */
export function reserve(reason: Reason, seconds: number) {
  reserved[reason] = clock.steady() + seconds * 1000;
}

export const isReserved = (reason: Reason) => clock.steady() < reserved[reason];

/**
 * Holds back pop-ups during the request for a draw and, if it succeeds, for `reveal` seconds while the result
 * appears.
 */
export async function drawInPeace<Answer extends { Code?: number } | undefined>(
  request: Promise<Answer>,
  reveal = REVEAL,
) {
  reserve("result", Number.POSITIVE_INFINITY);
  let hasWon = false;
  try {
    const answer = await request;
    hasWon = answer !== undefined && !answer.Code;
    return answer;
  } finally {
    reserve("result", hasWon ? reveal : 0);
  }
}

// Registered before anything else can take its turn, because some pop-ups wait until the player has seen
// these windows.
reopen(
  reserved,
  [...RESULTS, ...OUTCOMES],
  (name, args) => ViewFactory.showView(name as ComponentName, ...args),
  LOOK,
);

export const showsWins = (window = "") => WINS.includes(window);

const isOnShow = (names: readonly string[]) =>
  openWindows().some(({ name, activeInHierarchy }) => activeInHierarchy && names.includes(name));
/** Windows that open during the login disappear when the hall opens. */
const isLoggingIn = () => game.scene.name === Const.SCENE_NAME.LOGIN;
const isWinning = () => isReserved("result") || isOnShow(RESULTS);
const isHeldUp = () => isLoggingIn() || isWinning() || ViewFactory.isMoving || answers.isTeaching();
const isBusy = () => isHeldUp() || ViewManager.windows.length > 0;
const isVisited = () => hasVisitor || isReserved("greeting");

/** Everything that appears without a tap, and whether it has to wait at the moment. */
const waitsFor = {
  lesson: () => isReserved("result") || isVisited() || ViewFactory.isMoving,
  /** A hint may stay for a long time, so everything else that is ready to appear comes first. */
  hint: (): boolean =>
    waitsFor.lesson() || turns.some(({ speaker }) => speaker !== "hint" && !mustWait(speaker)),
  /**
   * Says that the player has paid for something without seeing the result. Must appear early, or the player
   * would pay again. It may cover older rewards.
   */
  loss: () => isLoggingIn() || isReserved("result"),
  /** May cover any window except rewards and other news. */
  news: () => isWinning() || isOnShow(OUTCOMES),
  /** A change of power. Disappears by itself. */
  power: isWinning,
  /** Progress of a quest. Appears where windows have their titles. */
  quest: isBusy,
  /** May appear anywhere, since a new day can begin at any time. Greetings never cover each other. */
  greeting: () =>
    hasVisitor ||
    waitsFor.news() ||
    ViewFactory.isMoving ||
    answers.isTeaching() ||
    isReserved("fight") ||
    isReserved("boss"),
  question: () => isBusy() || isReserved("fight") || isVisited(),
  /** Appears in the hall. It must neither interrupt the guide nor cover a boss. */
  offer: (): boolean =>
    waitsFor.question() || ViewManager.existWindowAndView() || answers.isAtGuideStep() || isReserved("boss"),
};
type Speaker = keyof typeof waitsFor;

export const mustWait = (speaker: Speaker): boolean => waitsFor[speaker]();

/** These come before questions and offers. */
const FIRST: readonly Speaker[] = ["lesson", "greeting", "news"];
/**
 * Number of successive checks in which nothing may be in the way, since a closed window may be followed by
 * another.
 */
const calmFor = (speaker: Speaker) => (FIRST.includes(speaker) ? 3 : 5);

/** Returns false if there was nothing to show after all. */
type Speech = () => unknown;

interface Turn {
  speaker: Speaker;
  speak: Speech;
  /** Number of free checks that are still needed. */
  left: number;
}

const turns: Turn[] = [];

/** Shows something immediately, or queues it until nothing has been in the way for a moment. */
export function inTurn(speaker: Speaker, speak: Speech) {
  const turn = { speaker, speak, left: calmFor(speaker) };
  if (!mustWait(speaker)) begin(turn);
  else if (!turns.some((other) => other.speak === speak)) turns.push(turn);
  keepLooking();
}

/** Whether the window of a greeting or an offer is still open, or another one that it led to. */
let hasVisitor = false;
/** Windows that were open before the greeting or offer. It can end while these are still open. */
let hosts: readonly BaseView[] = [];

/** Whether news is being shown, or waits for a window to close. */
export const hasNews = () => mustWait("news") || turns.some(({ speaker }) => speaker === "news");

const openWindows = () => ViewFactory.checkViewRoot()?.children ?? [];
/** Names of windows that open without a tap, until they have opened. */
const uncalled = new Set<string>();
/** A greeting is still waiting for a response from the server. The next window that opens belongs to it. */
let isAnnounced = false;

function shield({ window }: WindowNotice) {
  const opened = window as BaseWindow;
  const greets = isAnnounced && hasVisitor;
  if (!uncalled.delete(opened.node.name) && !greets) return;
  isAnnounced = false;
  opened.setInputBlock(true, true, UNREAD);
}

Notifier.listen(GameEventType.WINDOW_OPEN, shield, reserved);

function begin({ speaker, speak }: Turn) {
  const before = new Set(openWindows());
  const greets = speaker === "offer" || speaker === "greeting";
  if (greets) {
    hasVisitor = true;
    hosts = ViewManager.windows;
  }
  try {
    if (speak() === false && greets) hasVisitor = false;
  } finally {
    const opened = openWindows().filter((each) => !before.has(each));
    for (const { name } of opened) uncalled.add(name);
    if (greets) isAnnounced = hasVisitor && opened.length === 0;
    // An error must not stop the queue.
    endVisit();
    keepLooking();
  }
}

function endVisit() {
  const isAlone = ViewManager.windows.every((window) => hosts.includes(window));
  if (hasVisitor && isAlone && !isHeldUp()) hasVisitor = false;
}

function look() {
  endVisit();
  for (const turn of turns) turn.left = mustWait(turn.speaker) ? calmFor(turn.speaker) : turn.left - 1;
  const next = turns.findIndex(({ left }) => left <= 0);
  const [turn] = next < 0 ? [] : turns.splice(next, 1);
  if (turn) begin(turn);
  keepLooking();
}

function keepLooking() {
  if ((hasVisitor || turns.length > 0) && !scheduler.isScheduled(turns, look))
    scheduler.once(turns, look, LOOK);
}
