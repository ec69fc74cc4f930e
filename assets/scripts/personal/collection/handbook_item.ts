import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { GF } from "#scripts/global/definitions/global_functions";
import { type CollectionUnit, GameDataHandbook } from "./gamedata_handbook";

/** An item of a unit in the book, with its level and the level that the unit's next level requires. */
@component("handbook_item")
export class HandbookItem extends BaseComponent {
  @ncg({ path: "quality", type: "Sprite" }) quality: Sprite;
  @ncg({ path: "icon", type: "Sprite" }) icon: Sprite;
  @ncg("level:lab") level: Label;
  private itemId = 0;

  initData(itemId: number, unit: CollectionUnit, _canUpLevel: number) {
    this.itemId = itemId;
    const { Level = 0, LevelNeed = unit.levelStep } =
      GameDataHandbook.getBagInfo(unit.ID)?.UnitItems.get(itemId) ?? {};
    GF.setTexture(this.quality, GameDataGoods.getItemQualityPath(itemId));
    GF.setTexture(this.icon, GameDataGoods.getItemIconPath(itemId));
    this.level.text = `i18n_941(${Level}/${LevelNeed})`;
    for (const picture of [this.quality, this.icon]) picture.gray = Level === 0;
  }

  @ccg("btn")
  onClickItem() {
    GF.showItemTips(this.itemId, this.node);
  }
}
