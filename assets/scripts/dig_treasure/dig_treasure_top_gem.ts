import { component } from "#engine/component";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { GemItem } from "#scripts/entity/mini_game_records";
import { GF } from "#scripts/global/definitions/global_functions";
import { DigTreasureData } from "./dig_treasure_data";
import { BoxClick } from "./dig_treasure_settings";

/** Length of a treasure's longest side in its slot. */
const LONGEST_SIDE_LENGTH = 80;

/** A slot next to the chest. It shows a treasure of the layer once the player has found it. */
@component("dig_treasure_top_gem")
export class DigTreasureTopGem extends BaseComponent {
  @ncg("hole:spr") hole: Sprite;
  @ncg("gem:spr") gem: Sprite;

  init({ id, isRotate, GemPosInfo }: GemItem) {
    const row = DigTreasureData.TreasureConfigData.getOne(id);
    if (!row) return;
    this.node.angle = isRotate ? 180 : 0;
    const scale = LONGEST_SIDE_LENGTH / Math.max(...row.Area);
    const [width, height] = row.Area.map((blocks) => blocks * scale);
    for (const { node } of [this.hole, this.gem]) node.setSize(width, height);
    GF.setTexture(this.hole, DigTreasureData.resPath + row.SlotIcon);
    GF.setTexture(this.gem, DigTreasureData.resPath + row.TreasureInSlotIcon);
    this.setGemVisibility(!GemPosInfo.has(BoxClick.Normal));
  }

  setGemVisibility(isShown: boolean) {
    this.gem.node.active = isShown;
  }
}
