import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { qualityColors } from "#kit/palette";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GameDataWing } from "./gamedata_wing";
import { PersonalWingItemBase } from "./personal_wing_item_base";

/** Heading above the wings of one quality, with their number. */
@component("personal_wing_quality_item")
export class PersonalWingQualityItem extends PersonalWingItemBase<number> {
  @ncg({ path: "bg", type: "Sprite" }) background: Sprite;
  @ncg("name:lab") nameLabel: Label;

  protected show(quality: number) {
    const ownedCount = GameDataWing.getOwnCntByQuality(quality);
    const all = GameDataWing.getCntByQuality(quality);
    this.background.color = qualityColors[quality];
    this.nameLabel.text = `${GameDataConst.QualityColor[quality]?.name} (${ownedCount}/${all})`;
  }
}
