import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { ButtonEventInterface, showRefusal } from "#scripts/game_data/button_event_behavior";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GF } from "#scripts/global/definitions/global_functions";
import { PopUp } from "#scripts/global/windows/pop_up";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { getBonusPercentage } from "../bonus_percentage";
import { blessings, findBlessing } from "./blessing_data";

interface WindowParams {
  /** ID of the ad placement. */
  funId: number;
  id: number;
}

/** Offers a blessing for watching an ad. */
@component("blessing_ad_window")
export class BlessingAdWindow extends PopUp {
  static readonly resPath = "prefab/hall/blessing/blessing_ad_window";

  @ncg("window.icon:spr") icon: Sprite;
  @ncg("window.title:lab") title: Label;
  @ncg("window.text:lab") text: Label;
  private placement = 0;

  override onShow({ funId, id }: WindowParams) {
    this.placement = funId;
    const row = ConfigLoad.BlessingConfigData.getOne(100 * id + (findBlessing(id)?.Level ?? 1));
    GF.setTexture(this.icon, blessings.find((blessing) => blessing.id === id)?.icon ?? "");
    this.title.text = row?.Name ?? "";
    this.text.text = `${row?.Description ?? ""} +${getBonusPercentage(row?.Attribute)}\ni18n_735(${row?.Duration ?? 0})`;
  }

  @ccg("window.ad:but")
  onClickAd() {
    return runExclusively(this, async () => {
      await ButtonEventInterface.btnClickEvent(this.placement).catch(showRefusal);
      if (this.isAlive) this.close();
    });
  }

  @ccg("window.cancel:but")
  onClickCancel() {
    this.close();
  }
}
