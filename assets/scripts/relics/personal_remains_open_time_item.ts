import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { BaseComponent } from "#scripts/client_core/base_component";
import { ncg } from "#scripts/client_core/node_decorator";
import { Notifier } from "#scripts/client_core/notifier";
import { TimeUtils } from "#scripts/client_core/time_utils";
import { CommonCountdown } from "#scripts/global/common_countdown";
import { GameEventType } from "#scripts/global/game_event";
import { GF } from "#scripts/global/global_functions";
import { RedDotSystem } from "#scripts/global/red_dot_system";
import { PersonalRemains } from "./personal_remains";
import { relicPicture } from "./relic_looks";

/** Counts down to the day on which a type opens. */
@component("personal_remains_open_time_item")
export class PersonalRemainsOpenTimeItem extends BaseComponent {
  @ncg("icon:spr") icon: Sprite;
  @ncg("overlay") overlay: Node;
  @ncg("overlay.time:lab") time: Label;

  initData(type: number) {
    this.initParse();
    GF.setTexture(this.icon, relicPicture(type));
    this.overlay.active = PersonalRemains.getLeftOpenTime(type) > 0;
    if (!this.overlay.active) return;
    const countdown = GF.addScriptComponent(this.node, CommonCountdown);
    countdown.init(PersonalRemains.getOpenTime(type), (left) => this.updateRefreshTime(left));
  }

  updateRefreshTime(left: number) {
    this.time.text = TimeUtils.getFormatTime5(Math.max(0, left));
    if (left > 0) return;
    this.overlay.active = false;
    // The type is open now: the whole view shows it.
    Notifier.trigger(GameEventType.GAME_DATA_REMAINS);
    RedDotSystem.getInstance().checkRemains();
  }
}
