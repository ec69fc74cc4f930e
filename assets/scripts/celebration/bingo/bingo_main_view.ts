import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { Rewards } from "#scripts/global/items/reward_entry";
import { setButtonReady } from "#scripts/global/widgets/button_look";
import { CelebrationViewBase, showCelebrationRewards } from "../celebration_view_base";
import { BingoCircleReward } from "./bingo_circle_reward";
import { BingoData, BingoEventType } from "./bingo_data";
import { BingoFigureItem } from "./bingo_figure_item";
import { BingoGridItem } from "./bingo_grid_item";
import { BingoProgressReward } from "./bingo_progress_reward";

/** Seconds between two drawn numbers. */
const INTERVAL_SECONDS = 0.14;
/**
 * Seconds between the last number and the rewards if no line was filled, in addition to `INTERVAL_SECONDS`.
 */
const REWARD_DELAY_SECONDS = 0.45;
/** Seconds between the strokes through full lines and the rewards. */
const FULL_LINE_DELAY_SECONDS = 0.9;
/** Number of draws per button, by node name. */
const DRAW_BUTTONS = { one_btn: 1, ten_btn: 10 };

/** The bingo board with the rewards for its lines, and the buttons that draw numbers. */
@component("bingo_main_view")
export class BingoMainView extends CelebrationViewBase {
  static readonly resPath = "prefab/hall/celebration/bingo/bingo_main_view";

  @ncg({ list: "board.grid_content.grid[1-25]", type: BingoGridItem }) backgrounds: BingoGridItem[];
  @ncg({ list: "board.figure_content.figure[1-25]", comp: BingoFigureItem, type: BingoFigureItem })
  figures: BingoFigureItem[];
  @ncg({ list: "board.lines.line[0-11]" }) lines: Node[];
  @ncg({ list: "board.ani_content.glow[1-3]" }) bursts: Node[];
  @ncg({ list: "board.circle_rewards.reward[0-11]", comp: BingoCircleReward, type: BingoCircleReward })
  lineRewards: BingoCircleReward[];
  @ncg({ list: "progress_content.rewards.box[0-4]", comp: BingoProgressReward, type: BingoProgressReward })
  boxes: BingoProgressReward[];
  @ncg({ path: "progress_content.progressBar", type: "ProgressBar" }) progress: ProgressBar;
  @ncg("progress_content.des.sum:lab") sum: Label;
  @ncg({ list: Object.keys(DRAW_BUTTONS), type: "Button" }) playButtons: Button[];
  /** Rewards for the numbers that are still being shown. */
  private pendingRewards: Rewards[] = [];
  private isPlaying = false;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.BINGO_DATA_REFRESH, this.onChange, this);
    Notifier.listen(GameEventType.GAME_DATA_USER, this.showCosts, this);
    // Redraw the board after a login, because numbers drawn just before the connection was lost may have
    // filled lines.
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.showAll, this);
  }

  override onDisable() {
    super.onDisable();
    if (this.isPlaying) this.finishDraw();
  }

  override initComplete() {
    for (const [i, figure] of this.figures.entries()) figure.initData(i + 1, i);
    this.showAll();
    void BingoData.requestInfo().then(this.safeCall(() => this.isPlaying || this.showAll()));
  }

  override onShow() {
    this.showAll();
  }

  // Display

  private showAll() {
    for (const cell of this.figures.keys()) this.showCell(cell);
    this.showLines();
    this.showCosts();
  }

  private showCosts() {
    const chipCount = GameDataPlayer.getItemCount(this.data.itemID);
    for (const [i, count] of Object.values(DRAW_BUTTONS).entries())
      setButtonReady(this.playButtons[i], chipCount >= count);
  }

  private showCell(cell: number) {
    this.figures[cell].updateUI();
    this.backgrounds[cell].setLit(BingoData.isGridLight(cell + 1));
  }

  private showLines() {
    for (const [i, line] of this.lines.entries()) line.active = BingoData.isLineLight(i + 1);
    for (const reward of BingoData.getCircleRewardConfig())
      this.lineRewards[reward.TypeParam - 1]?.initData(reward);
    const boxes = BingoData.getProgressRewardConfig();
    for (const [i, reward] of boxes.entries()) this.boxes[i]?.initData(reward);
    const count = BingoData.getLineLightCount();
    this.sum.text = count;
    this.progress.progress = getBarProgress(
      count,
      boxes.map(({ TypeParam }) => TypeParam),
    );
  }

  private onChange({ type, index }: { type: BingoEventType; index: number }) {
    // Ignore changes during the animation, which shows the drawn numbers one by one, and the lines after
    // them.
    if (this.isPlaying) return;
    if (type === BingoEventType.grid) this.showCell(index - 1);
    else this.showLines();
  }

  // Playing

  @ccg(Object.entries(DRAW_BUTTONS).map(([node, customEventData]) => ({ node, customEventData })))
  async onClickPlay(_touch: unknown, count: number) {
    // Skip the rest of the animation if the player taps during it.
    if (this.pendingRewards.length > 0) return this.finishDraw();
    if (this.isPlaying) return;
    if (!BingoData.inOpenTime()) return GF.showTip("i18n_763");
    this.isPlaying = true;
    const {
      Code,
      GridRewards = {},
      LineRewards = {},
      GridIds = [],
      LineIds = [],
    } = (await BingoData.requestPlay(count)) ?? {};
    this.pendingRewards = [GridRewards, LineRewards];
    if (!this.isAlive || !this.node.activeInHierarchy || Code) return this.finishDraw();
    this.revealNumbers(GridIds, LineIds);
  }

  private revealNumbers(numbers: readonly number[], fullLines: readonly number[]) {
    // Clear the numbers and lines of the previous board, which may have been completed and replaced.
    for (const [i, line] of this.lines.entries()) line.active &&= BingoData.isLineLight(i + 1);
    for (const cell of this.figures.keys()) if (!numbers.includes(cell + 1)) this.showCell(cell);
    for (const [index, number] of numbers.entries())
      this.scheduleOnce(() => {
        this.showCell(number - 1);
        this.figures[number - 1].bounce();
      }, index * INTERVAL_SECONDS);
    const revealSeconds = numbers.length * INTERVAL_SECONDS;
    if (fullLines.length > 0) this.scheduleOnce(() => this.showFullLines(fullLines), revealSeconds);
    this.scheduleOnce(
      this.finishDraw,
      revealSeconds + (fullLines.length > 0 ? FULL_LINE_DELAY_SECONDS : REWARD_DELAY_SECONDS),
    );
  }

  /** Draws a stroke through each line that has just been filled, and makes the board flash. */
  private showFullLines(fullLines: readonly number[]) {
    for (const line of fullLines) {
      const stroke = this.lines[line - 1];
      stroke.active = true;
      stroke.scaleX = 0;
      tween(stroke).to(0.3, { scaleX: 1 }, { easing: "quadOut" }).start();
    }
    for (const [index, burst] of this.bursts.entries()) {
      tweens.stopTarget(burst);
      burst.scale = 0.4;
      burst.opacity = 0;
      tween(burst)
        .delay(index * 0.12)
        .show()
        .to(0.15, { scale: 1, opacity: 180 }, { easing: "quadOut" })
        .to(0.35, { scale: 1.2, opacity: 0 })
        .hide()
        .start();
    }
  }

  /** Shows the current state of the board, and the rewards for the last numbers. */
  private finishDraw() {
    this.unscheduleAll();
    const rewards = sumRewards(this.pendingRewards);
    this.pendingRewards = [];
    this.isPlaying = false;
    if (Object.keys(rewards).length > 0) showCelebrationRewards(rewards);
    if (this.isAlive) this.showAll();
  }
}

/**
 * Returns the filled fraction of the progress bar. The boxes on it are evenly spaced, whatever number of
 * lines each one needs.
 */
function getBarProgress(count: number, targets: readonly number[]) {
  const reachedCount = targets.filter((target) => target <= count).length;
  if (reachedCount >= targets.length) return 1;
  const from = targets[reachedCount - 1] ?? 0;
  return (reachedCount + (count - from) / (targets[reachedCount] - from)) / targets.length;
}

function sumRewards(wins: readonly Rewards[]) {
  const sum: Record<string, number> = {};
  for (const [item, count] of wins.flatMap((win) => Object.entries(win as Record<string, number>)))
    sum[item] = (sum[item] ?? 0) + count;
  return sum;
}
