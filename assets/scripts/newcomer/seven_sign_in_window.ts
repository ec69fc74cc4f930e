import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { WELCOME_DAYS } from "#scripts/game_data/rules/new_player_rules";
import { RewardStatus } from "#scripts/global/definitions/game_enums";
import { PresentsWindow } from "./presents_window";
import { SevenSignInItem, showRewardSoon } from "./seven_sign_in_item";
import { SevenSinInData } from "./seven_sin_in_data";

/** The presents for a new player's first days, and a preview of the next one. */
@component("seven_sign_in_window")
export class SevenSignInWindow extends PresentsWindow<SevenSignInItem> {
  static readonly resPath = "prefab/hall/seven_sign_in/seven_sign_in_window";

  @ncg("promise.text:lab") nextRewardText: Label;
  protected override readonly cellClass = SevenSignInItem;

  override onShow() {
    super.onShow();
    const days = SevenSinInData.getDayCount();
    const isLast = days >= WELCOME_DAYS;
    if (this.nextRewardText.node.parent) this.nextRewardText.node.parent.active = !isLast;
    this.nextRewardText.text = ConfigLoad.SevenDaysSignInConfigData.getField(days + 1, "ShowContent") ?? "";
  }

  protected override initCell(cell: SevenSignInItem, index: number) {
    cell.init(index, SevenSinInData.getDayState(index));
  }

  protected override hasPresents() {
    return SevenSinInData.isHaveCanReceives();
  }

  /**
   * Claims the presents. The cells show the rewards. If the window closes before the response arrives, this
   * method shows them.
   */
  protected override async claim() {
    const days = Array.from({ length: WELCOME_DAYS }, (_, index) => index);
    const claimableDays = days.filter((day) => SevenSinInData.getDayState(day) === RewardStatus.CanRecevie);
    const response = await SevenSinInData.requestReward();
    if (response?.Code === 0 && !this.isAlive) for (const day of claimableDays) showRewardSoon(day);
  }
}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    seven_sign_in_window: object;
  }
}
