import { component } from "#engine/component";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { formatCostumeBonuses } from "#scripts/commons/goods/bonus_texts";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { fitFigure } from "#scripts/commons/heroes/gloop_figure";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { parseItems } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { openWindow } from "#scripts/global/windows/open_window";
import { sendRequest } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";

export interface FashionEntry {
  row: TableRow<"FashionConfigData">;
  gloopId: number;
}

enum FashionState {
  Missing = "i18n_73",
  Unlockable = "i18n_18",
  Owned = "i18n_63",
  Worn = "i18n_832",
}

/** Space for the figure in the tile. */
const FIGURE_SIZE = { width: 124, height: 108 };
const MAX_SCALE = 0.62;

const NO_GLOOP_TEXT = "i18n_1084";
const SOURCES_TEXT = "i18n_31060018";

/** A costume: its appearance, its bonus, and the button that unlocks it, puts it on or takes it off. */
@component("personal_role_fashion_item")
export class PersonalRoleFashionItem extends CommonTableCell {
  @ncg("quality:spr") quality: Sprite;
  @ncg("role:ske") role: Skeleton;
  @ncg("name:lab") nameLabel: Label;
  @ncg("bonus:lab") bonusLabel: Label;
  @ncg("wear:but") button: Button;
  @ncg("wear:but.face.label:lab") buttonLabel: Label;
  private entry: FashionEntry;

  override updateView(_index: number, entry: FashionEntry) {
    const { row } = entry;
    const hasChanged = this.entry?.row !== row;
    this.entry = entry;
    this.showState();
    if (!hasChanged) return;
    this.nameLabel.text = row.FashionName;
    this.bonusLabel.text = formatCostumeBonuses(row.OwnAttributes, "\n");
    GF.setTexture(this.quality, GameDataConst.ItemQualityPath + row.Quality);
    fitFigure(this.role, row.RoleID, FIGURE_SIZE, MAX_SCALE);
  }

  private get state() {
    const { row, gloopId } = this.entry;
    if (GameDataRole.getRoleOwnDataById(gloopId)?.FashionId === row.ID) return FashionState.Worn;
    if (GameDataPlayer.getGamePlayer().FashionMgr.Fashions.get(row.ID)) return FashionState.Owned;
    return GameDataRole.isFashionIdxUnlock(row) ? FashionState.Unlockable : FashionState.Missing;
  }

  private showState() {
    this.buttonLabel.text = this.state;
    this.button.actionKey = this.state;
    GF.setNodeGray(this.button.node, this.state === FashionState.Missing, true);
  }

  @ccg("wear:but")
  onClickWear() {
    const { row, gloopId } = this.entry;
    const request = { FashionId: row.ID, GloopId: gloopId };
    switch (this.state) {
      case FashionState.Missing:
        return GF.showObtainWay(parseItems(row.UnlockID)[0].itemId, SOURCES_TEXT);
      case FashionState.Unlockable:
        return void this.unlock(row);
      case FashionState.Worn:
        return void sendRequest("FashionUnwear", request);
      default:
        if (!GameDataRole.getRoleOwnDataById(gloopId)) return GF.showTip(NO_GLOOP_TEXT);
        return void sendRequest("FashionWear", request);
    }
  }

  private async unlock(row: FashionEntry["row"]) {
    const response = await sendRequestOnce("FashionUnlock", { FashionId: row.ID });
    if (response?.Code !== 0) return;
    Notifier.trigger(GameEventType.ROLE_FASHION_UNLOCK);
    openWindow("personal_role_fashion_pop_window", row);
  }

  @ccg("show")
  onClickShow() {
    openWindow("personal_role_fashion_info_window", this.entry.row);
  }
}
