import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { CommonCountdown } from "#scripts/global/widgets/common_countdown";
import { PersonalRemains } from "./personal_remains";
import { getRelicImagePath } from "./relic_info";

/** Counts down to the day on which a type of relics unlocks. */
@component("personal_remains_open_time_item")
export class PersonalRemainsOpenTimeItem extends BaseComponent {
  @ncg("icon:spr") icon: Sprite;
  @ncg("overlay") overlay: Node;
  @ncg("overlay.time:lab") time: Label;

  initData(type: number) {
    this.initParse();
    GF.setTexture(this.icon, getRelicImagePath(type));
    this.overlay.active = PersonalRemains.getLeftOpenTime(type) > 0;
    if (!this.overlay.active) return;
    const countdown = GF.addScriptComponent(this.node, CommonCountdown);
    countdown.init(PersonalRemains.getOpenTime(type), (secondsLeft) => this.updateRefreshTime(secondsLeft));
  }

  updateRefreshTime(secondsLeft: number) {
    this.time.text = TimeUtils.getFormatTime5(Math.max(0, secondsLeft));
    if (secondsLeft > 0) return;
    this.overlay.active = false;
    // The type has been unlocked, so update the whole view.
    Notifier.trigger(GameEventType.GAME_DATA_REMAINS);
    RedDotSystem.getInstance().checkRemains();
  }
}
