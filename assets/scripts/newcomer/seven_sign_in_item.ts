import { component } from "#engine/component";
import { scheduler } from "#engine/scheduler";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { RewardStatus } from "#scripts/global/definitions/game_enums";
import { openWindow } from "#scripts/global/windows/open_window";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import { DayPresent, getGloopItemId, STAMP_DELAY_SECONDS } from "./day_present";

/** Rewards for all days claimed by one response, to be shown together. */
const claimedRewards: Record<number, number>[] = [];

const showClaimedRewards = () =>
  openWindow("reward_show_window", { rewards: { ...claimedRewards.splice(0) } });

const getPresent = (index: number) => ConfigLoad.SevenDaysSignInConfigData.getOne(index + 1);

/** Shows the reward for a day while the day is being stamped, even if the window has closed by then. */
export function showRewardSoon(index: number) {
  const present = getPresent(index);
  if (!present) return;
  const { rewardType, itemID, gloopID, count } = present;
  claimedRewards.push({ 0: rewardType ? getGloopItemId(gloopID) : itemID, 1: count, 2: rewardType });
  scheduler.once(claimedRewards, showClaimedRewards, STAMP_DELAY_SECONDS);
}

/** A day of a new player's sign-in. */
@component("seven_sign_in_item")
export class SevenSignInItem extends DayPresent {
  private index = 0;
  private state = RewardStatus.UnDone;
  private isListening = false;

  init(index: number, state: RewardStatus) {
    this.index = index;
    this.state = state;
    this.showDay(index, getPresent(index), state);
    if (!this.isListening) messageManager.listen(ClientProtocols.LoginRewardGet, this.onClaimed, this);
    this.isListening = true;
  }

  private onClaimed({ Code }: { Code?: number }) {
    if (Code || this.state !== RewardStatus.CanRecevie) return;
    this.state = RewardStatus.HasRecevie;
    this.playStamp();
    showRewardSoon(this.index);
  }
}
