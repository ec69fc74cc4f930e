import { component } from "#engine/component";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { RewardStatus } from "#scripts/global/facts/game_enums";
import { openWindow } from "#scripts/global/windows/open_window";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import { DayPresent, gloopItem, type Present } from "./day_present";

/** A day of the newcomer's sign-in. */
@component("seven_sign_in_item")
export class SevenSignInItem extends DayPresent {
  private present: Present | undefined = undefined;
  private state = RewardStatus.UnDone;
  private isListening = false;

  init(index: number, state: RewardStatus) {
    this.present = ConfigLoad.SevenDaysSignInConfigData.getOne(index + 1);
    this.state = state;
    this.draw(index, this.present, state);
    if (!this.isListening) messageManager.listen(ClientProtocols.LoginRewardGet, this.onClaimed, this);
    this.isListening = true;
  }

  private onClaimed({ Code }: { Code?: number }) {
    if (Code || this.state !== RewardStatus.CanRecevie) return;
    this.state = RewardStatus.HasRecevie;
    this.playStamp(() => this.showReward());
  }

  private showReward() {
    if (!this.present) return;
    const { rewardType, itemID, gloopID, count } = this.present;
    const item = rewardType ? gloopItem(gloopID) : itemID;
    openWindow("reward_show_window", { rewards: { 0: { 0: item, 1: count, 2: rewardType } } });
  }
}
