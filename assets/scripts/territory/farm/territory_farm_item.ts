import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { TerritoryManager } from "../gamedata_territory";
import { getOwnId } from "../territory_lands";
import { getCareTexts } from "./care_texts";

/** What the player is doing on a farm, their own or another one, with the time left. */
@component("territory_farm_item")
export class TerritoryFarmItem extends BaseComponent {
  @ncg("icon:spr") icon: Sprite;
  @ncg("name:lab") nameLabel: Label;
  @ncg("time:lab") timeLabel: Label;
  /** Time at which the task ends, in milliseconds. */
  private end = 0;
  private masterId = 0;

  initEvent(
    { type, runTime }: Pick<TableRow<"FarmCropEventConfigData">, "type" | "runTime">,
    start: number,
    masterId: number,
  ) {
    const { inProgress, picture } = getCareTexts(type);
    this.startCountdown(picture, inProgress, start + 1000 * runTime, masterId);
  }

  initSteal(end: number, masterId: number) {
    this.startCountdown("images/icon/steal", "i18n_31830002", end, masterId);
  }

  @ccg("")
  onClick() {
    if (this.masterId !== getOwnId()) TerritoryManager.gotoOtherTerritory(this.masterId);
  }

  private startCountdown(iconPath: string, text: string, end: number, masterId: number) {
    this.initParse();
    this.end = end;
    this.masterId = masterId;
    GF.setTexture(this.icon, iconPath);
    this.nameLabel.text = text;
    this.stopTimer(this.tick);
    this.setTimer(1, this.tick);
  }

  private tick() {
    const msLeft = this.end - ServerTime.getServerTimeMS();
    this.timeLabel.text = msLeft > 0 ? TimeUtils.getFormatTime(msLeft / 1000) : "i18n_997";
    if (msLeft > 0) return;
    this.stopTimer(this.tick);
    // Make the server report what can be claimed.
    Notifier.trigger(GameEventType.TERRITORY_FARM_RED_UPDATE);
  }
}
