import { component } from "#engine/component";
import type { SpriteFrame } from "#engine/sprite_frame";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseView } from "#scripts/client_core/screens/base_view";

/** Background of a number on the board. */
@component("bingo_grid_item")
export class BingoGridItem extends BaseView {
  static override readonly values = ["darkSpr", "lightSpr"];

  @ncg({ path: "bg", type: "Sprite" }) background: Sprite;
  darkSpr: SpriteFrame | string = "";
  lightSpr: SpriteFrame | string = "";

  setLit(isLit: boolean) {
    this.background.frame = isLit ? this.lightSpr : this.darkSpr;
  }
}
