import { component } from "#engine/component";
import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GuideFinishEvent } from "#scripts/commons/guide/guide_def";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { GuideEntity } from "./guide_entity";

/** Shows nothing and waits for any touch. */
@component("guide_style_blank")
export class GuideStyleBlank extends BaseComponent {
  private guideEntity: GuideEntity | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GUIDE_TOUCH_END, this.onTouched, this);
  }

  updateUI(entity: GuideEntity) {
    this.guideEntity = entity;
  }

  clear() {
    this.guideEntity = undefined;
  }

  private onTouched() {
    if (this.guideEntity && this.node.activeInHierarchy) scheduler.once(this, this.notifyTouched);
  }

  private notifyTouched() {
    if (this.guideEntity) getFeature("GuideManager").sendFinishEvent(GuideFinishEvent.click_guide);
  }
}
