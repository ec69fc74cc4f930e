import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween } from "#engine/tween";
import type { Animation } from "#engine/widgets/animation";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { showItems } from "#scripts/commons/goods/show_items";
import type { TreasuryReward } from "#scripts/game_data/rules/treasury_rules";

/** Events in the animation of a slot. */
enum SlotEvent {
  Center = "center",
  Hidden = "hidden",
}

/** A slot on the belt, with one of the rewards. */
@component("treasury_reward_item")
export class TreasuryRewardItem extends BaseComponent {
  @ncg({ path: "", type: "Animation" }) animation: Animation;
  @ncg("reward") reward: Node;
  @ncg("glow") glow: Node;
  private row: TreasuryReward | undefined = undefined;

  setCenterEvent(handler: () => void) {
    this.listenTo(SlotEvent.Center, handler);
  }

  setHideEvent(handler: () => void) {
    this.listenTo(SlotEvent.Hidden, handler);
  }

  private listenTo(event: SlotEvent, handler: () => void) {
    this.node.on("clip-event", (name: string) => name === event && handler(), this);
  }

  updateView(_index: number, row: TreasuryReward) {
    this.row = row;
    showItems(this.reward, { item: row.ItemId, count: row.Count });
  }

  getDataID() {
    return this.row?.ID;
  }

  /** Highlights the reward that was won. */
  playRewardAni() {
    this.glow.active = true;
    tween(this.reward)
      .to(0.12, { scale: 1.35 }, { easing: "quadOut" })
      .to(0.3, { scale: 1 }, { easing: "backOut" })
      .delay(0.4)
      .call(() => {
        this.glow.active = false;
      })
      .start();
  }
}
