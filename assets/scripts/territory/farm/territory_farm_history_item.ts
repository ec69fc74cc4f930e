import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { setNameText } from "#scripts/global/widgets/name_text";
import type { Spin } from "./gamedata_farm";

const MAX_NAME_LENGTH = 10;

/** Praises a lucky spin of the wheel. */
@component("territory_farm_history_item")
export class TerritoryFarmHistoryItem extends BaseComponent {
  @ncg({ path: "name", type: "Label" }) nameLabel: Label;
  @ncg({ path: "des", type: "Label" }) praiseLabel: Label;

  initData({ PlayerName, RewardId }: Spin) {
    this.initParse();
    setNameText(this.nameLabel, PlayerName.vk_cut(MAX_NAME_LENGTH, "..."));
    const { message = "", color } = ConfigLoad.FarmTurntableConfigData.getWheelByID(RewardId) ?? {};
    this.praiseLabel.text = message;
    if (color) this.praiseLabel.color = color;
  }
}

export { TerritoryFarmHistoryItem as default };
