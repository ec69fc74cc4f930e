import { component } from "#engine/component";
import { scheduler } from "#engine/scheduler";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { RewardStatus } from "#scripts/global/facts/game_enums";
import { openWindow } from "#scripts/global/windows/open_window";
import { gloopItem } from "./day_present";
import { PresentsWindow } from "./presents_window";
import { SevenSignInItem } from "./seven_sign_in_item";
import { DAYS, SevenSinInData } from "./seven_sin_in_data";

const { CanRecevie } = RewardStatus;
/** Seconds after which the days bear their stamps. */
const STAMPED = 1.4;

/** The presents of a newcomer's first days, and what is worth coming back for. */
@component("seven_sign_in_window")
export class SevenSignInWindow extends PresentsWindow<SevenSignInItem> {
  static readonly resPath = "prefab/hall/seven_sign_in/seven_sign_in_window";

  @ncg("promise.text:lab") promise: Label;
  protected override readonly cell = SevenSignInItem;

  override onShow() {
    super.onShow();
    const days = SevenSinInData.getDayCount();
    const isLast = days >= DAYS;
    if (this.promise.node.parent) this.promise.node.parent.active = !isLast;
    this.promise.text = ConfigLoad.SevenDaysSignInConfigData.getField(days + 1, "ShowContent") ?? "";
  }

  protected override initCell(cell: SevenSignInItem, index: number) {
    cell.init(index, SevenSinInData.getDayState(index));
  }

  protected override hasPresents() {
    return SevenSinInData.isHaveCanReceives();
  }

  /** All that waited is shown together, behind the stamps, and also when the window is closed by then. */
  protected override async claim() {
    const days = Array.from({ length: DAYS }, (_, index) => index);
    const rewards = days.filter((day) => SevenSinInData.getDayState(day) === CanRecevie).map(rewardOn);
    const answer = await SevenSinInData.requestReward();
    const show = () => openWindow("reward_show_window", { rewards: { ...rewards } });
    if (answer?.Code === 0) scheduler.once(rewards, show, STAMPED);
  }
}

/** `day` counts from 0. */
function rewardOn(day: number): Record<number, number> {
  const {
    rewardType = 0,
    itemID = 0,
    gloopID = 0,
    count = 0,
  } = ConfigLoad.SevenDaysSignInConfigData.getOne(day + 1) ?? {};
  return { 0: rewardType ? gloopItem(gloopID) : itemID, 1: count, 2: rewardType };
}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    seven_sign_in_window: object;
  }
}
