import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GameDataGVG } from "../gamedata_gvg";

/** Countdown of a phase's last seconds, in large digits. */
@component("gvg_time_node_tip")
export class GvgTimeNodeTip extends BaseComponent {
  @ncg("panel") panel: Node;
  @ncg("panel.number:lab") number: Label;
  private shownSeconds = 0;

  override onLoad() {
    super.onLoad();
    this.panel.active = false;
    Notifier.listen(GameEventType.GVG_ACT_TIME_TEN_TIP, this.updateCountdown, this);
    Notifier.listen(GameEventType.GVG_ACT_TIME_UPDATE, this.hide, this);
  }

  /** Updates the countdown. Called in every frame while it runs. */
  private updateCountdown() {
    const { endTs = 0 } = GameDataGVG.convertTimeNode2ActTime(GameDataGVG.GvgTimeNodeType) ?? {};
    const secondsLeft = endTs - ServerTime.getServerTime();
    if (secondsLeft === this.shownSeconds || secondsLeft <= 0) return;
    this.shownSeconds = secondsLeft;
    this.panel.active = true;
    this.number.text = secondsLeft;
    const { node } = this.number;
    tweens.stopTarget(node);
    node.scale = 1.6;
    tween(node).to(0.25, { scale: 1 }, { easing: "backOut" }).start();
    // Hide the panel if no further second follows, because the server may end the phase early.
    this.scheduleOnce(this.hide, 1.5);
  }

  private hide() {
    this.shownSeconds = 0;
    this.panel.active = false;
  }
}
