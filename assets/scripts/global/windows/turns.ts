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

/** The windows in which players see what they have won. */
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
/** Those in which they choose out of it. */
const CHOICES: readonly string[] = [
  "idle_extra_reward_window",
  "open_boxes_window",
  "select_reward_window",
] satisfies ComponentName[];
const RESULTS = [...WINS, ...CHOICES];
/** What else is told only once. */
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
/** Seconds between two looks. */
const LOOK = 0.1;
/** Seconds until an answer is shown. */
const REVEAL = 4;
/** Seconds in which nobody has read what opens by itself: his tap is meant for what lay there before. */
const UNREAD = 0.5;

/** Until when the player's attention is taken, also while there is nothing to see yet. */
const reserved = { result: 0, lesson: 0, greeting: 0, fight: 0, boss: 0 };
type Reason = keyof typeof reserved;

/** For so many seconds from now; 0 when it is over, or nothing comes of it. */
export function reserve(reason: Reason, seconds: number) {
  reserved[reason] = clock.steady() + seconds * 1000;
}

export const isReserved = (reason: Reason) => clock.steady() < reserved[reason];

/** From the tap that draws until the result is there, and has had `reveal` seconds to show itself. */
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

// Before anybody else has his turn: some wait until the player has seen them.
reopen(
  reserved,
  [...RESULTS, ...OUTCOMES],
  (name, args) => ViewFactory.showView(name as ComponentName, ...args),
  LOOK,
);

export const showsWins = (window = "") => WINS.includes(window);

const isOnShow = (names: readonly string[]) =>
  openWindows().some(({ name, activeInHierarchy }) => activeInHierarchy && names.includes(name));
/** What opens over the picture of the login goes with it when the hall comes. */
const isLoggingIn = () => game.scene.name === Const.SCENE_NAME.LOGIN;
const isWinning = () => isReserved("result") || isOnShow(RESULTS);
const isHeldUp = () => isLoggingIn() || isWinning() || ViewFactory.isMoving || answers.isTeaching();
const isBusy = () => isHeldUp() || ViewManager.windows.length > 0;
const isVisited = () => hasVisitor || isReserved("greeting");

/** All who speak to the player of their own accord, and what they wait for. */
const waitsFor = {
  lesson: () => isReserved("result") || isVisited() || ViewFactory.isMoving,
  /** It points at something for as long as it takes, so whoever is about to speak comes first. */
  hint: (): boolean =>
    waitsFor.lesson() || turns.some(({ speaker }) => speaker !== "hint" && !mustWait(speaker)),
  /** Of what the player has paid for and not seen: he would pay again. Older wins may lie below it. */
  loss: () => isLoggingIn() || isReserved("result"),
  /** May be told over any window but what was won, and other news. */
  news: () => isWinning() || isOnShow(OUTCOMES),
  /** More power, or less: it flies by. */
  power: isWinning,
  /** A quest's progress flies by where windows have their titles. */
  quest: isBusy,
  /** A new day may find the player anywhere. Greetings never lie on each other. */
  greeting: () =>
    hasVisitor ||
    waitsFor.news() ||
    ViewFactory.isMoving ||
    answers.isTeaching() ||
    isReserved("fight") ||
    isReserved("boss"),
  question: () => isBusy() || isReserved("fight") || isVisited(),
  /** It offers something, in the hall: neither under the guide's hand nor over a boss. */
  offer: (): boolean =>
    waitsFor.question() || ViewManager.existWindowAndView() || answers.isAtGuideStep() || isReserved("boss"),
};
type Speaker = keyof typeof waitsFor;

export const mustWait = (speaker: Speaker): boolean => waitsFor[speaker]();

/** These come before whoever has a question or an offer. */
const FIRST: readonly Speaker[] = ["lesson", "greeting", "news"];
/** Looks for which nothing may be in the way: what was closed may be followed by something else. */
const calmFor = (speaker: Speaker) => (FIRST.includes(speaker) ? 3 : 5);

/** Answers false when there was nothing to say after all. */
type Speech = () => unknown;

interface Turn {
  speaker: Speaker;
  speak: Speech;
  /** How many calm looks are still to come. */
  left: number;
}

const turns: Turn[] = [];

/** At once, or as soon as nothing has been in the way for a moment; one after another. */
export function inTurn(speaker: Speaker, speak: Speech) {
  const turn = { speaker, speak, left: calmFor(speaker) };
  if (!mustWait(speaker)) begin(turn);
  else if (!turns.some((other) => other.speak === speak)) turns.push(turn);
  keepLooking();
}

/** A greeting or an offer has opened a window that is still there, or what it has led to. */
let hasVisitor = false;
/** The windows that it came to: what goes on in them doesn't wait until they are closed as well. */
let hosts: readonly BaseView[] = [];

/** Some are told, or will be as soon as what lies before them is closed. */
export const hasNews = () => mustWait("news") || turns.some(({ speaker }) => speaker === "news");

const openWindows = () => ViewFactory.checkViewRoot()?.children ?? [];
/** The names of those that no tap has asked for, until they open. */
const uncalled = new Set<string>();
/** A greeting has asked the services first: the next window to open is its own. */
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
    // One that fails must not hold up the others.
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
