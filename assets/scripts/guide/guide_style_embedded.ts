import { component } from "#engine/component";
import { Node } from "#engine/node";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { GuideEntity } from "./guide_entity";
import { keepOnScreen } from "./guide_style_base";
import { GuideTargetHandler } from "./guide_target_handler";

/** A pointer inside the target itself, so that opening pages cover it and lists move it along. */
@component("guide_style_embedded")
export class GuideStyleEmbedded extends BaseComponent {
  private guideEntity: GuideEntity | undefined = undefined;

  updateUI(entity: GuideEntity) {
    this.guideEntity = entity;
    const target = GuideTargetHandler.getTarget(entity.target);
    if (!(target instanceof Node)) {
      getFeature("GuideManager").interruptGuide();
      return;
    }
    this.node.moveToParent(target);
    this.node.setPosition(
      (0.5 - target.anchorX) * target.width,
      (0.5 - target.anchorY) * target.height + entity.handOffsetY,
    );
    keepOnScreen(this.node);
  }

  /** Moves the pointer if the target has changed, as it can when a page opens or closes. */
  override update(_seconds: number) {
    const target = GuideTargetHandler.getTarget(this.guideEntity?.target);
    if (this.guideEntity && target instanceof Node && target !== this.node.parent)
      this.updateUI(this.guideEntity);
  }

  clear() {
    this.guideEntity = undefined;
    this.node.active = false;
  }
}
