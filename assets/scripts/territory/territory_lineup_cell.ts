import { component } from "#engine/component";
import { Notifier } from "#scripts/client_core/events/notifier";
import { SelectHeroesItem } from "#scripts/commons/heroes/select_heroes_item";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { TerritoryManager } from "./gamedata_territory";

/** A gloop that can be added to the line-up. */
@component("territory_lineup_hero_item")
export class TerritoryLineupHeroItem extends SelectHeroesItem {
  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.TERRITORY_SElECT_HERO_UPDATE, this.markIfChosen, this);
  }

  protected override isInLineup() {
    return TerritoryManager.selectList.includes(this.roleId);
  }
}

/** A row of gloops that can be added to the line-up. */
@component("territory_lineup_cell")
export class TerritoryLineupCell extends CommonTableCell {
  override readonly item_name = "territory_lineup_hero_item";
}
