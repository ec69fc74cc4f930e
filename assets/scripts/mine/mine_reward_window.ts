import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { RewardShowWindow, type RewardsToShow } from "#scripts/global/windows/reward_show_window";

interface MineRewards extends RewardsToShow {
  /** Text key of the title. Without one, the title is "Prize claimed". */
  title?: string;
  closeCallback?(): void;
}

/** Rewards from chests, events and ads in the mine. */
@component("mine_reward_window")
export class MineRewardWindow extends RewardShowWindow {
  @ncg("window.ribbon.title:lab") title: Label;

  override onShow(param: MineRewards = {}) {
    super.onShow(param);
    this.title.text = param.title || "i18n_123";
  }
}
