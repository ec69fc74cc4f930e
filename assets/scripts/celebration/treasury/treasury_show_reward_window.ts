import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { PopUp } from "#scripts/global/windows/pop_up";
import { type DrawnReward, TreasuryShowRewardItem } from "./treasury_show_reward_item";

interface DrawnRewards {
  rewards: readonly DrawnReward[];
  callback?(): void;
}

/** Seconds between two rewards. */
const INTERVAL_SECONDS = 0.06;

/** The rewards of a draw. */
@component("treasury_show_reward_window")
export class TreasuryShowRewardWindow extends PopUp {
  static readonly resPath = "prefab/hall/celebration/treasury/treasury_show_reward_window";
  static override readonly values = ["itemPrefab"];

  override mask = 190;

  declare itemPrefab: Prefab;
  @ncg("window.rewards") holder: Node;
  private callback: (() => void) | undefined = undefined;

  override onShow({ rewards, callback }: DrawnRewards) {
    AudioHelper.playEffect(Const.Music.Complete);
    this.callback = callback;
    this.holder.destroyAllChildren();
    for (const [i, reward] of rewards.entries())
      this.scheduleOnce(() => this.addReward(reward), i * INTERVAL_SECONDS);
  }

  override onClose() {
    super.onClose();
    const { callback } = this;
    this.callback = undefined;
    callback?.();
  }

  @ccg("window.ok")
  onClickOk() {
    this.close();
  }

  private addReward(reward: DrawnReward) {
    const item = GF.addScriptComponent(GF.instantiate(this.itemPrefab), TreasuryShowRewardItem);
    this.holder.addChild(item.node);
    item.initData(reward);
  }
}
