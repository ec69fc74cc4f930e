import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { Opacity } from "#engine/widgets/opacity";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GF } from "#scripts/global/definitions/global_functions";
import { Linkage86Manager } from "./gamedata_linkage86";

/** Text key for the name of the first hiding place. The others have the next numbers. */
const FIRST_NAME_TEXT = 1163;
const OPACITIES = { found: 130, hidden: 255 };

/** A place where a visitor hides. */
@component("linkage86_tab4_item")
export class Linkage86Tab4Item extends BaseComponent {
  static override readonly values = ["pictures"];

  /** Images of the hiding places, by the number of the visitor. */
  pictures: string[] = [];
  @ncg("icon:spr") icon: Sprite;
  @ncg("fname:lab") nameLabel: Label;
  @ncg("received") found: Node;

  init(index: number, isClaimed: boolean) {
    const isFound = isClaimed || Linkage86Manager.isFound(index);
    GF.setTexture(this.icon, this.pictures[index]);
    this.nameLabel.text = `i18n_${FIRST_NAME_TEXT + index}`;
    this.found.active = isFound;
    const opacity = this.icon.getComponent(Opacity) ?? this.icon.node.addComponent(Opacity);
    opacity.opacity = isFound ? OPACITIES.found : OPACITIES.hidden;
  }
}
