import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { getRelicImagePath } from "./relic_info";

/** Heading for a type of relics in the collection. */
@component("remains_illustration_title")
export class RemainsIllustrationTitle extends BaseComponent {
  @ncg("icon:spr") icon: Sprite;
  @ncg("name:lab") nameLabel: Label;

  initData(type: number) {
    this.initParse();
    GF.setTexture(this.icon, getRelicImagePath(type));
    this.nameLabel.text = (Const.RemainsType as Record<number, string>)[type];
  }
}
