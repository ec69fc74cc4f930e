import { type Component, component } from "#engine/component";
import type { Node } from "#engine/node";
import { tapGuard } from "#engine/tap_guard";
import type { TouchEvent } from "#engine/touch";
import { tween, tweens } from "#engine/tween";
import { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { ScrollView } from "#engine/widgets/scroll_view";
import type { Sprite } from "#engine/widgets/sprite";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { parseRewards, type RewardEntry, type Rewards } from "#scripts/global/items/reward_entry";
import { RewardItem } from "#scripts/global/items/reward_item";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { addRays } from "#scripts/global/widgets/rays";
import { stretchScroll } from "#scripts/global/widgets/stretch_panel";
import { MissedRequests } from "./missed_requests";

/** A second button, which repeats the action that led to the rewards. */
interface RepeatOption {
  title: string;
  /** ID of the item that the repetition costs. */
  itemId: number;
  /** Number of these items that the repetition costs. */
  needNum: number;
  callback?(): void;
}

export interface RewardsToShow {
  rewards?: Rewards | null;
  /** Called when the window closes. */
  callback?(): void;
  custom?: RepeatOption;
  /** ID of an item that is shown apart from the others. */
  specialItem?: number;
}

const missed = new MissedRequests("reward_show_window");

const REWARDS_PER_ROW = 4;
const ROW_HEIGHT = 130;
/** Maximum number of visible rows. If there are more, the list can be scrolled. */
const MAX_ROWS = 5;
const POP_TAG = "pop";
/** Maximum number of seconds between two rewards. */
const INTERVAL_SECONDS = 0.05;
/** Maximum number of seconds until the last reward appears. */
const MAX_DELAY_SECONDS = 0.6;

/** Shows the player's rewards. Each win has its own window, the latest one on top. */
@component("reward_show_window")
export class RewardShowWindow extends BaseWindow {
  static readonly resPath: string = "prefab/common/reward_show_window";
  /** Loads the cells before the window opens. Otherwise they would appear late the first time. */
  static readonly dependentAssets = [{ path: RewardItem.resPath, type: "prefab" }];

  override mask = 190;
  override duplicate = true;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg("window.board") board: Node;
  @ncg("window.board.list:scroll") list: ScrollView;
  @ncg("window.special") special: Node;
  @ncg({ path: "window.again:but", type: "Node" }) again: Node;
  @ncg("window.again:but.face.label:lab") againTitle: Label;
  @ncg("window.again:but.face.cost.costIcon:spr") costIcon: Sprite;
  @ncg("window.again:but.face.cost.cost:lab") cost: Label;
  private cells: Node[] = [];
  /** Height of the board with a single row. */
  private singleRowHeight = 0;

  override onLoad() {
    super.onLoad();
    this.singleRowHeight = this.board.height;
  }

  override onShow(param: RewardsToShow = {}) {
    missed.repeat(this);
    const entries = parseRewards(param.rewards);
    if (entries.length > 0) AudioHelper.playEffect(Const.Music.Complete);
    // A single reward isn't shown apart, because the box would stay empty.
    const specialEntry =
      entries.length > 1 ? entries.find(({ item }) => Number(item) === param.specialItem) : undefined;
    this.showSpecialReward(specialEntry);
    this.showRewards(entries.filter((entry) => entry !== specialEntry));
    this.showAgain(param.custom);
  }

  override onClose() {
    // Repeat the other requests even if the window closes before it was shown.
    missed.repeat(this);
    this.showParam?.callback?.();
  }

  override onHideFinish() {
    for (const cell of this.cells) {
      tweens.stopTag(POP_TAG, cell);
      cell.scale = 1;
    }
    for (const holder of [this.list.content, this.special]) RewardItemFactory.putFromParent(holder);
  }

  /**
   * Ignores the second tap of a double tap on "Claim". It would close the window before the player has seen
   * it.
   */
  override onTouchBegan(event: TouchEvent) {
    const { touch } = event;
    if (tapGuard.isTooEarlyFor(this.node, touch)) touch.isIgnored = true;
    return super.onTouchBegan(event);
  }

  /** Closes the window, unless the touch was on a button or scrolled the list. */
  override onTouchEnded({ target, touch }: TouchEvent) {
    if (this.isFinish && !touch.isIgnored && !touch.owner && !target.getComponent(Button)) this.close();
  }

  @ccg("window.again:but")
  onClickAgain() {
    if (!this.isShow) return;
    const { custom } = this.showParam as RewardsToShow;
    this.close();
    custom?.callback?.();
  }

  private showSpecialReward(entry: RewardEntry | undefined) {
    this.special.active = entry !== undefined;
    if (!entry) return;
    addRays(this.special);
    this.addCell(this.special, entry, 0);
  }

  private showRewards(entries: RewardEntry[]) {
    const { content } = this.list;
    if (!content || !this.windowNode) return;
    const rows = Math.ceil(entries.length / REWARDS_PER_ROW);
    this.board.active = rows > 0;
    const visibleRowCount = Math.max(1, Math.min(rows, MAX_ROWS));
    stretchScroll(
      this.windowNode,
      this.board,
      this.list,
      this.singleRowHeight + ROW_HEIGHT * (visibleRowCount - 1),
    );
    const interval = Math.min(INTERVAL_SECONDS, MAX_DELAY_SECONDS / entries.length);
    for (const [index, entry] of entries.entries()) this.addCell(content, entry, index * interval);
  }

  private addCell(parent: Node, data: RewardEntry, delay: number) {
    RewardItemFactory.createItem({
      parent,
      data,
      showOther: true,
      callback: (cell) => cell && this.popOut(cell, delay),
    });
  }

  private popOut({ node }: Component, delay: number) {
    this.cells.push(node);
    node.scale = 0;
    tween(node)
      .withTag(POP_TAG)
      .delay(delay)
      .to(0.12, { scale: 1.2 }, { easing: "quadOut" })
      .to(0.08, { scale: 1 })
      .start();
  }

  private showAgain(custom: RepeatOption | undefined) {
    this.again.active = custom !== undefined;
    if (!custom) return;
    this.againTitle.text = custom.title;
    GF.setTexture(this.costIcon, GF.getLocalItemPath(custom.itemId));
    this.cost.text = `x${custom.needNum}`;
  }
}
