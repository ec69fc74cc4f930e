import { component } from "#engine/component";
import { type Node, NodeEvent } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import type { EventName } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { Possessions } from "./possessions";

interface Choice {
  reward: { itemId: number; count: number };
  /** Whether the player can choose. Otherwise a tap shows the item's details. */
  showGet: boolean;
}

/** One of the rewards in a box that lets the player choose. */
@component("select_reward_item")
export class SelectRewardItem extends BaseComponent {
  @ncg("reward") holder: Node;
  @ncg("chosen") chosenMark: Node;
  @ncg("owned") ownedMark: Node;
  /** Triggered with the index of the tapped reward. */
  protected readonly choiceEvent: EventName<[index: number]> = GameEventType.SELECT_REWARD;
  private index = 0;

  intData({ reward, showGet }: Choice, index: number) {
    this.initParse();
    this.index = index;
    RewardItemFactory.createItems(reward, { parent: this.holder, noClick: showGet });
    this.ownedMark.active = Possessions.isOwned(reward.itemId);
    if (showGet) this.node.on(NodeEvent.touchEnd, this.choose, this);
  }

  markIfChosen(index: number) {
    this.chosenMark.active = index === this.index;
  }

  private choose() {
    Notifier.trigger(this.choiceEvent, this.index);
  }
}
