import { component } from "#engine/component";
import { Notifier } from "#scripts/client_core/events/notifier";
import { RewardStatus } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { DayPresent } from "./day_present";
import { SevenDaysLoginData } from "./seven_days_login_data";

/** A day of the seven-day login. */
@component("seven_days_login_item")
export class SevenDaysLoginItem extends DayPresent {
  private index = 0;
  private state = RewardStatus.UnDone;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.SevenDaysLoginRewardRecordChange, this.onRecordChange, this);
  }

  init(index: number) {
    this.index = index;
    this.state = SevenDaysLoginData.getDayState(index);
    this.showDay(index, SevenDaysLoginData.getConfigByDay(index), this.state);
  }

  /** Stamps the day if its present has just been claimed, and ignores other changes in the record. */
  private onRecordChange() {
    const state = SevenDaysLoginData.getDayState(this.index);
    const isTaken = this.state === RewardStatus.CanRecevie && state === RewardStatus.HasRecevie;
    if (!isTaken) return;
    this.state = state;
    this.stamp.active = true;
    this.playStamp();
  }
}
