import { component } from "#engine/component";
import { Node } from "#engine/node";
import { Skeleton } from "#engine/widgets/skeleton";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { FightEventType } from "#scripts/fight/fight_events";
import { toFightLayer } from "#scripts/fight/fight_layer";

/** The gloop that every player begins with. */
const FIGURE = "animation/gloop/dollop";
/** Units a second, and how far below the middle of the strip the path lies. */
const SPEED = 260;
const GROUND = -158;
const SIZE = 1.1;

/** A gloop runs through the meadow until the first fight is there. */
@component("running_gloop")
export class RunningGloop extends BaseComponent {
  @ncg("bg_view") background: Node;
  @ncg("mask") cover: Node;
  private gloop: Node | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(FightEventType.ADD_PLAYER, this.giveWay, this, true);
    const gloop = new Node("gloop");
    gloop.y = GROUND;
    gloop.scale = SIZE;
    gloop.addComponent(Skeleton, { path: FIGURE, animation: "run" });
    this.gloop = this.background.addChild(toFightLayer(gloop));
    this.cover.opacity = 0;
    Notifier.trigger(FightEventType.Notice_setBgSkin, "grass");
    Notifier.trigger(FightEventType.Notice_startMoveBg, SPEED);
  }

  private giveWay() {
    this.gloop?.destroy();
    Notifier.trigger(FightEventType.Notice_stopMoveBg);
  }
}
