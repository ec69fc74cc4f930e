import { component } from "#engine/component";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { GemItem } from "#scripts/entity/mini_game_records";
import { GF } from "#scripts/global/definitions/global_functions";
import { getBlockCorner } from "./dig_positions";
import { DigTreasureData } from "./dig_treasure_data";

/** A treasure in the ground. */
@component("dig_treasure_gem")
export class DigTreasureGem extends BaseComponent {
  @ncg({ path: "", type: "Sprite" }) sprite: Sprite;

  init({ id, isRotate, GemPosInfo }: GemItem) {
    const { node } = this;
    node.active = true;
    const row = DigTreasureData.TreasureConfigData.getOne(id);
    if (!row) return;
    const [width, height] = row.Area.map((blocks) => blocks * DigTreasureData.sideLength);
    const { x, y } = getBlockCorner(Math.min(...GemPosInfo.keys().map(Number)));
    node.setSize(width, height);
    node.setPosition(x + width / 2, y - height / 2);
    node.angle = isRotate ? 180 : 0;
    GF.setTexture(this.sprite, DigTreasureData.resPath + row.TreasureIcon);
  }

  reset() {
    const { node } = this;
    node.active = false;
    node.angle = 0;
    node.scale = 1;
  }
}
