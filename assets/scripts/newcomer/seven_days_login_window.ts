import { component } from "#engine/component";
import { PresentsWindow } from "./presents_window";
import { SevenDaysLoginData } from "./seven_days_login_data";
import { SevenDaysLoginItem } from "./seven_days_login_item";

/** The presents of the seven-day login. */
@component("seven_days_login_window")
export class SevenSignInView extends PresentsWindow<SevenDaysLoginItem> {
  static readonly resPath = "prefab/hall/seven_days_login/seven_days_login_window";

  protected override readonly cellClass = SevenDaysLoginItem;

  protected override initCell(cell: SevenDaysLoginItem, index: number) {
    cell.init(index);
  }

  protected override hasPresents() {
    return SevenDaysLoginData.isHaveCanReceives();
  }

  protected override claim() {
    return SevenDaysLoginData.requestReward();
  }
}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    seven_days_login_window: object;
  }
}
