import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { FarmLog } from "#scripts/game_data/rules/farm_rules";
import { GF } from "#scripts/global/definitions/global_functions";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { setNameText } from "#scripts/global/widgets/name_text";
import { getCareTexts } from "./care_texts";
import type { CropLog } from "./farm_events";
import { GameDataFarm } from "./gamedata_farm";

/** Log types of events that no player causes. */
const naturalEvents: readonly number[] = [FarmLog.Ripe, FarmLog.NeedsCare, FarmLog.Neglected];

/** Title and image by log type. All other types are about care. */
const labelsByLogType: Partial<Record<number, { title: string; picture: string }>> = {
  [FarmLog.Planted]: { title: "i18n_31830005", picture: "images/icon/seeds" },
  [FarmLog.Harvested]: { title: "i18n_13393", picture: "images/icon/harvest" },
  [FarmLog.Ripe]: { title: "i18n_31830015", picture: "images/icon/harvest" },
  [FarmLog.WasRobbed]: { title: "i18n_31830001", picture: "images/icon/steal" },
  [FarmLog.ThiefDrivenByOther]: { title: "i18n_13402", picture: "images/icon/weapon" },
};

function getLabels({ LogType, EventId }: CropLog) {
  const { title, wanted, missed, picture } = getCareTexts(GameDataFarm.getEventInfo(EventId)?.type ?? 0);
  if (LogType === FarmLog.NeedsCare) return { title: wanted, picture };
  if (LogType === FarmLog.Neglected) return { title: missed, picture };
  return labelsByLogType[LogType] ?? { title, picture };
}

/** An entry in a crop's log. */
@component("territory_farm_crops_details_item")
export class TerritoryFarmCropsDetailsItem extends CommonTableCell {
  @ncg({ path: "icon", type: "Sprite" }) icon: Sprite;
  @ncg({ path: "what", type: "Label" }) whatLabel: Label;
  @ncg({ path: "who", type: "Label" }) whoLabel: Label;
  @ncg({ path: "time", type: "Label" }) time: Label;

  override updateView(_index: number, log: CropLog) {
    const { title, picture } = getLabels(log);
    GF.setTexture(this.icon, picture);
    this.whatLabel.text = title;
    this.whoLabel.node.active = !naturalEvents.includes(log.LogType);
    setNameText(this.whoLabel, log.OperatePlayerNick);
    this.time.text = GameDataFarm.getTimeStr(log.OperateTime);
  }
}
