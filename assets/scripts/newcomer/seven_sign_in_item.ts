import { component } from "#engine/component";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { RewardStatus } from "#scripts/global/facts/game_enums";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import { DayPresent } from "./day_present";

/** A day of the newcomer's sign-in. */
@component("seven_sign_in_item")
export class SevenSignInItem extends DayPresent {
  private state = RewardStatus.UnDone;
  private isListening = false;

  init(index: number, state: RewardStatus) {
    this.state = state;
    this.draw(index, ConfigLoad.SevenDaysSignInConfigData.getOne(index + 1), state);
    if (!this.isListening) messageManager.listen(ClientProtocols.LoginRewardGet, this.onClaimed, this);
    this.isListening = true;
  }

  private onClaimed({ Code }: { Code?: number }) {
    if (Code || this.state !== RewardStatus.CanRecevie) return;
    this.state = RewardStatus.HasRecevie;
    this.playStamp();
  }
}
