import { beforeEach, expect, it } from "vitest";
import { game as engine } from "#engine/game";
import { Node } from "#engine/node";
import { touches } from "#engine/touch";
import { core } from "#scripts/client_core/modules/core_module";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { GuideUpgradeProp } from "#scripts/commons/guide/guide_def";
import { closeAllWindows } from "#scripts/global/windows/open_window";
import { GuideManager } from "#scripts/guide/guide_manager";
import { GuideTargetHandler } from "#scripts/guide/guide_target_handler";
import type { HallScene } from "#scripts/hall/hall_scene";
import type { Player } from "#server/game/player";
import { type OpenGame, openGame } from "../support/open_game";
import { enterHall, type RealServices, startServices } from "../support/real_services";

/**
 * Number of simulated new players. Run `NEWCOMERS=40 npx vitest run tests/play/newcomers.test.ts` before
 * releasing a change to the first minutes of the game.
 */
const NEWCOMER_COUNT = Number(process.env.NEWCOMERS ?? 3);
const FIRST_NEWCOMER = Number(process.env.FIRST_NEWCOMER ?? 1);
const MINUTE_COUNT = 10;
/** Share of taps that follow the pointer, or close the top window or the open page. The others are random. */
const GUIDED_TAP_SHARE = 0.6;

let game: OpenGame;
beforeEach(async () => {
  game = await openGame();
}, 60_000);

/** Returns a random number generator, which repeats its numbers for the same seed. */
function createRandom(seed: number) {
  let state = seed * 2_654_435_761;
  return () => {
    state = (Math.imul(state ^ (state >>> 15), 2_246_822_519) + 0x9e3779b9) | 0;
    return ((state ^ (state >>> 13)) >>> 0) / 2 ** 32;
  };
}

/** Buttons that would end the test, because they leave or restart the game or delete the account. */
const LEAVING_BUTTONS = /exit|logout|restart|cancel_account|delete|switch/i;

function findNode(node: Node, matches: (node: Node) => boolean): Node | undefined {
  if (!node.activeInHierarchy) return undefined;
  for (const child of [...node.children].reverse()) {
    const found = findNode(child, matches);
    if (found) return found;
  }
  return matches(node) ? node : undefined;
}

class Newcomer {
  private readonly random: () => number;

  constructor(
    seed: number,
    private readonly hall: HallScene,
  ) {
    this.random = createRandom(seed);
  }

  pickBetween(low: number, high: number) {
    return low + (high - low) * this.random();
  }

  /** Touches the screen once. The topmost node receives the touch. */
  act() {
    const top = findTopWindow();
    if (top && this.random() < GUIDED_TAP_SHARE) return this.leaveWindow(top);
    const step = GuideManager.current;
    const target = step && GuideTargetHandler.getTarget(step.target);
    if (target instanceof Node && this.random() < GUIDED_TAP_SHARE) return touches.tap(target);
    if (typeof target === "number")
      return drag(0, -300, 0, target === GuideUpgradeProp.ScrollUp ? -60 : -540);
    // A page is closed with the tab that opens it.
    const { selectIdx, toggles } = this.hall.bottomBar;
    if (selectIdx !== null && this.random() < GUIDED_TAP_SHARE) return touches.tap(toggles[selectIdx].node);
    const { width, height } = engine.visibleSize;
    const x = this.pickBetween(-width / 2, width / 2);
    const y = this.pickBetween(-height / 2, height / 2);
    touches.start(1, x, y);
    touches.end(1, x, y);
  }

  private leaveWindow(window: Node) {
    const slider = findNode(window, ({ name }) => name === "slider");
    if (slider) return dragSlider(slider);
    const button = findNode(
      window,
      ({ name }) => /close|back:|confirm|sure/i.test(name) && !LEAVING_BUTTONS.test(name),
    );
    if (button) return touches.tap(button);
    const { width, height } = engine.visibleSize;
    const x = this.pickBetween(-width / 2, width / 2);
    const y = height / 2 - 4;
    touches.start(1, x, y);
    touches.end(1, x, y);
  }
}

function drag(fromX: number, fromY: number, toX: number, toY: number) {
  touches.start(1, fromX, fromY);
  for (let progress = 0; progress <= 1; progress += 0.1)
    touches.move(1, fromX + progress * (toX - fromX), fromY + progress * (toY - fromY));
  touches.end(1, toX, toY);
}

/** Moves a slider from its left end to the right one. */
function dragSlider(slider: Node) {
  const { x, y, width, height } = slider.worldBox;
  drag(x + 1, y + height / 2, x + width - 1, y + height / 2);
}

const findTopWindow = () =>
  ViewFactory.viewRoot?.children.filter(({ activeInHierarchy }) => activeInHierarchy).at(-1);

const countSummons = ({ record }: Player) =>
  record.DrawManager.values().reduce((sum, { drawCardCount }) => sum + drawCardCount, 0);

/** Returns the seconds until the first summon, or undefined if there is none. */
async function play(services: RealServices, player: Player, newcomer: Newcomer) {
  const disconnectSecond = Math.round(newcomer.pickBetween(5, 300));
  for (let second = 0; second < MINUTE_COUNT * 60; second++) {
    if (second === disconnectSecond) services.disconnect();
    // The connection returns as soon as the game requests it.
    if (second > disconnectSecond && !core.TCP.isOpened()) services.reconnect();
    await game.play(newcomer.pickBetween(0.5, 1.5));
    newcomer.act();
    if (countSummons(player) > 0) return second;
  }
  return undefined;
}

it.each(Array.from({ length: NEWCOMER_COUNT }, (_, i) => [FIRST_NEWCOMER + i]))(
  "new player %i reaches the first summon, despite random taps and a lost connection",
  { timeout: 300_000 },
  async (seed) => {
    // Reset the guide, as in a game that has just been started.
    GuideManager.clear();
    GuideManager.retries.clear();
    GuideManager.guideTriggered = false;
    const services = startServices();
    const player = services.signIn(1000 + seed) as Player;
    const reached = await play(services, player, new Newcomer(seed, await enterHall(game)));
    const window = findTopWindow()?.name;
    const step = GuideManager.current?.id;
    expect({ reached, window, step, stage: player.record.MaxProgress }).toMatchObject({
      reached: expect.any(Number),
    });
    services.service.close();
    closeAllWindows();
  },
);
