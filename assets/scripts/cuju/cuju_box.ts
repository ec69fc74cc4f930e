import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { BreatheAnim } from "#scripts/global/widgets/breathe_anim";
import type { GravityComp } from "#scripts/global/widgets/gravity_comp";
import { openWindow } from "#scripts/global/windows/open_window";
import CujuData, { type DoorResult, ItemState, LevelState } from "./cuju_data";

/** Images of a door, by its state. */
export const doorImages = ["closed", "open", "grand"].map((look) => `images/hall/activity/cuju/door_${look}`);

/** Duration of a single shake to one side, in seconds. */
const SHAKE_SECONDS = 0.05;
/** Number of shakes before a door opens. */
const NORMAL_SHAKES = 3;
/** Number of shakes before the door with the grand prize opens. */
const GRAND_PRIZE_SHAKES = 12;
const SHAKE_DEGREES = 5;

/** A door in the Sky City, with a prize behind it. */
@component("cuju_box")
export class CuJuBox extends BaseComponent {
  @ncg({ path: "door", type: "Sprite" }) door: Sprite;
  @ncg("prize") prize: Node;
  @ncg({ path: "prize.icon", type: "Sprite" }) icon: Sprite;
  @ncg({ path: "prize.count", type: "Label" }) count: Label;
  @ncg({ path: "effect", type: "gravity_comp" }) effect: GravityComp;
  @ncg({ path: "next:but", type: "Node", comp: BreatheAnim }) nextButton: Node;
  private key: number | string = 0;
  private shownState = ItemState.UnClick;
  /** Ends the shaking and opens the door. Another tap calls this early. */
  private openNow: (() => void) | undefined = undefined;
  /** Rewards from behind the door that the player hasn't seen yet. */
  private unseenRewards: Record<string, number> | undefined = undefined;

  init(key: number | string) {
    this.key = key;
    this.node.active = true;
    this.showState();
  }

  reset() {
    for (const node of [this.door.node, this.prize]) tweens.stopTarget(node);
    this.openNow = undefined;
    this.door.node.angle = 0;
    this.effect.stop();
    this.node.active = false;
  }

  /** Shows the rewards right away if the player leaves before the door has opened. */
  override onDisable() {
    super.onDisable();
    this.showUnseenRewards();
  }

  /** Opens the door and shows what was behind it. `onSeen` is called when the door is open. */
  setSel(result: DoorResult, onSeen?: () => void) {
    this.unseenRewards = result.rewards ?? { [result.itemId]: result.count };
    const { node } = this.door;
    tweens.stopTarget(node);
    this.openNow = () => {
      this.openNow = undefined;
      tweens.stopTarget(node);
      node.angle = 0;
      this.showResult(result);
      onSeen?.();
    };
    const shake = tween(node)
      .to(SHAKE_SECONDS, { angle: SHAKE_DEGREES })
      .to(SHAKE_SECONDS, { angle: -SHAKE_DEGREES });
    tween(node)
      .repeat(result.isBig ? GRAND_PRIZE_SHAKES : NORMAL_SHAKES, shake)
      .call(() => this.openNow?.())
      .start();
  }

  @ccg("door")
  onClickDoor() {
    if (this.openNow) return this.openNow();
    const state = CujuData.checkItemState(this.key);
    if (state !== ItemState.UnClick) {
      // This door is already open, but the response that opened it was lost, so only show its state.
      if (this.shownState === ItemState.UnClick) this.showState();
      return;
    }
    const { costItemData: cost } = CujuData;
    if (cost && GameDataPlayer.getItemCount(cost.itemId) < cost.count) return GF.showObtainWay(cost.itemId);
    if (isLastDoorWithoutPrize()) return openWindow("cuju_reward_select_window");
    void CujuData.itemClick(this.key);
  }

  @ccg("next:but")
  onClickNext() {
    CujuData.enterNextLevel();
  }

  private showState() {
    const state = CujuData.checkItemState(this.key);
    this.shownState = state;
    GF.setTexture(this.door, doorImages[state]);
    const wonPrize = state === ItemState.BigReward ? CujuData.getBigReward() : undefined;
    this.prize.active = wonPrize !== undefined;
    if (wonPrize) this.showPrize(wonPrize.itemId, wonPrize.itemCount);
    this.updateNextButton(state === ItemState.BigReward);
  }

  private showPrize(itemId: number, count: number) {
    GF.setTexture(this.icon, GF.getLocalItemPath(itemId));
    this.count.text = `x${Util.formatNumber(count)}`;
  }

  private updateNextButton(isWon: boolean) {
    this.nextButton.active = isWon && CujuData.getCurLevel() < CujuData.maxLevel;
    const breath = this.nextButton.getComponent(BreatheAnim);
    if (this.nextButton.active) breath?.play();
    else breath?.stop();
  }

  private showResult({ itemId, count, isBig, rewards }: DoorResult) {
    this.showState();
    // A chest that opened by itself was already drawn by `showState`. Its contents are shown in a window.
    if (!rewards) {
      this.unseenRewards = undefined;
      this.showPrize(Number(itemId), count);
    }
    this.effect.create();
    AudioHelper.playEffect(isBig ? "sounds/research_complete" : "sounds/fly_reward");
    this.prize.active = true;
    this.prize.scale = 0;
    tween(this.prize)
      .to(0.14, { scale: isBig ? 1.7 : 1.3 }, { easing: "quadOut" })
      .to(0.16, { scale: 1 })
      .call(() => this.showUnseenRewards())
      .start();
  }

  private showUnseenRewards() {
    const { unseenRewards } = this;
    this.unseenRewards = undefined;
    if (unseenRewards) openWindow("reward_show_window", { rewards: unseenRewards });
  }
}

/**
 * Whether only one door is left and no grand prize was chosen. That door hides the grand prize, so the player
 * has to choose it first.
 */
function isLastDoorWithoutPrize() {
  if (CujuData.getBigReward() || CujuData.checkLevelState() === LevelState.Got) return false;
  const closed = CujuData.getCurLevelGrids()?.values() ?? [];
  return closed.filter((state) => state === ItemState.UnClick).length === 1;
}
