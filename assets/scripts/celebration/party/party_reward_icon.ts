import type { Node } from "#engine/node";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import type { EventName } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { showBadge } from "#scripts/commons/badges/badges";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { PartyData } from "./party_data";

const TILE_SCALE = 0.78;

/** The reward for a level of the player or of the cake. Levels are claimed in order. */
export interface PartyReward {
  reward: string;
  /** Image name of the box that holds the reward; "" for a single item without a box. */
  boxImage: string;
}

/**
 * Shows the next reward for a level. A tap claims it. If it isn't available yet, the tap opens the list of
 * all rewards.
 */
export abstract class PartyRewardIcon extends BaseComponent {
  @ncg("item") item: Node;
  @ncg("box:spr") box: Sprite;
  @ncg("red") badge: Node;
  @ncg("mask") overlay: Node;
  @ncg("check") check: Node;
  private isFilled = false;

  protected abstract readonly redKey: string;
  protected abstract readonly event: EventName;
  /** The next reward; undefined once all are claimed. */
  protected abstract get nextReward(): PartyReward | undefined;
  protected abstract get lastReward(): PartyReward | undefined;
  protected abstract get isAvailable(): boolean;
  protected abstract claim(choices: number[]): void;
  protected abstract showAll(): void;

  override onLoad() {
    super.onLoad();
    Notifier.listen(this.event, () => this.isFilled && this.refresh(), this);
    showBadge(this.badge, this.redKey);
  }

  initUI() {
    this.isFilled = true;
    this.refresh();
  }

  @ccg("btn")
  onClickBox() {
    if (!this.isAvailable || !this.nextReward) return this.showAll();
    if (!PartyData.inOpenTime()) return GF.showTip("i18n_763");
    GameDataGoods.getOptionalBoxIdx(this.nextReward.reward.split(","), ({ selectIdx }) =>
      this.claim(selectIdx),
    );
  }

  private refresh() {
    const { nextReward } = this;
    this.overlay.active = !nextReward;
    this.check.active = !nextReward;
    const { reward = "", boxImage = "" } = nextReward ?? this.lastReward ?? {};
    this.box.node.active = boxImage !== "";
    RewardItemFactory.putFromParent(this.item);
    if (boxImage) GF.setTexture(this.box, Const.BoxPath + boxImage);
    else if (reward) RewardItemFactory.createItems(reward, { parent: this.item, scale: TILE_SCALE });
  }
}
