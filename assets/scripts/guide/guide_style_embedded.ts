import { component } from "#engine/component";
import { Node } from "#engine/node";
import { neighbour } from "#scripts/client_core/modules/business";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { GuideEntity } from "./guide_entity";
import { GuideTargetHandler } from "./guide_target_handler";

/** A hand that lies on the target itself: pages that open cover it, lists carry it along. */
@component("guide_style_embedded")
export class GuideStyleEmbedded extends BaseComponent {
  updateUI(entity: GuideEntity) {
    const target = GuideTargetHandler.getTarget(entity.target);
    if (!(target instanceof Node)) {
      neighbour("GuideManager").interruptGuide();
      return;
    }
    this.node.moveTo(target);
    this.node.setPosition(
      (0.5 - target.anchorX) * target.width,
      (0.5 - target.anchorY) * target.height + entity.handOffsetY,
    );
  }

  clear() {
    this.node.active = false;
  }
}
