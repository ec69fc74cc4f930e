import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { RewardStatus } from "#scripts/global/definitions/game_enums";
import { ClaimState, type RewardBase } from "./reward_base";
import type { RewardEntry } from "./reward_entry";
import { RewardItemFactory } from "./reward_item_factory";

interface Claim<Data> {
  /** Passed to `statusHandle` and `claimHandle`. */
  data: Data;
  reward: RewardEntry;
  statusHandle(data: Data): RewardStatus;
  /** Claims the reward. If this returns a promise, the button is disabled until the promise settles. */
  claimHandle(data: Data): unknown;
}

const cellStates = {
  [RewardStatus.UnDone]: ClaimState.Normal,
  [RewardStatus.CanRecevie]: ClaimState.CanReceive,
  [RewardStatus.HasRecevie]: ClaimState.Received,
};

/** A reward with a button to claim it. */
@component("claim_reward_single_item")
export class ClaimRewardSingleItem extends BaseComponent {
  static readonly resPath = "prefab/common/claim_reward_single_item";

  @ncg("reward") holder: Node;
  @ncg("claim:but") button: Button;
  @ncg("claim:but.face.label:lab") caption: Label;
  private claim: Claim<unknown> | undefined = undefined;
  private cell: RewardBase | undefined = undefined;
  private isClaiming = false;

  init<Data>(claim: Claim<Data>) {
    this.claim = claim as Claim<unknown>;
    RewardItemFactory.putFromParent(this.holder);
    this.cell = undefined;
    RewardItemFactory.createItem({
      parent: this.holder,
      data: claim.reward,
      callback: (cell) => {
        this.cell = cell;
        this.updateStatus();
      },
    });
    this.updateStatus();
  }

  /** Redraws the cell and the button. Call this when the reward may have become available. */
  updateStatus() {
    const { status } = this;
    this.button.interactable = status === RewardStatus.CanRecevie && !this.isClaiming;
    this.caption.text = status === RewardStatus.HasRecevie ? "i18n_210" : "i18n_201";
    if (this.claim) this.cell?.init({ data: this.claim.reward, state: cellStates[status] });
  }

  @ccg("claim:but")
  async onClickClaim() {
    if (this.isClaiming || this.status !== RewardStatus.CanRecevie) return;
    this.isClaiming = true;
    try {
      await this.claim?.claimHandle(this.claim.data);
    } finally {
      this.isClaiming = false;
      if (this.isAlive) this.updateStatus();
    }
  }

  private get status() {
    return this.claim?.statusHandle(this.claim.data) ?? RewardStatus.UnDone;
  }
}
