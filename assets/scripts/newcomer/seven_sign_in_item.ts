import { component } from "#engine/component";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { RewardStatus } from "#scripts/global/facts/game_enums";
import { openWindow } from "#scripts/global/windows/open_window";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import { DayPresent, gloopItem, type Present } from "./day_present";

type Reward = Record<number, number>;

/** What one answer brings for all days that waited: the player sees it together. */
let arriving: Reward[] | undefined;

function addReward(reward: Reward) {
  if (!arriving) {
    arriving = [];
    // Every day hears of the answer at once; the next one brings something else.
    queueMicrotask(() => {
      arriving = undefined;
    });
  }
  arriving.push(reward);
  return arriving;
}

/** The first day that bears its stamp shows them all. */
function showRewards(rewards: Reward[]) {
  if (rewards.length > 0) openWindow("reward_show_window", { rewards: { ...rewards.splice(0) } });
}

/** A day of the newcomer's sign-in. */
@component("seven_sign_in_item")
export class SevenSignInItem extends DayPresent {
  private present: Present | undefined = undefined;
  private state = RewardStatus.UnDone;
  private isListening = false;
  private rewards: Reward[] = [];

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
    if (!this.present) return;
    const { rewardType, itemID, gloopID, count } = this.present;
    const item = rewardType ? gloopItem(gloopID) : itemID;
    this.rewards = addReward({ 0: item, 1: count, 2: rewardType });
    this.playStamp(() => showRewards(this.rewards));
  }

  /** Whoever closes the window before the stamp falls sees his presents all the same. */
  override onDisable() {
    super.onDisable();
    showRewards(this.rewards);
  }
}
