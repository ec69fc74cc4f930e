import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { showFigure } from "#scripts/commons/heroes/gloop_figure";
import { Const } from "#scripts/global/definitions/const2";

/** Seconds per rotation of the light. */
const SECONDS_PER_TURN = 24;

/** Base class for windows that celebrate a gloop in front of a rotating light. */
export abstract class GloopNewsWindow extends BaseWindow {
  /** Darker than other windows, because no panel separates the gloop and its name from the background. */
  override mask = 216;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg("window.light") light: Node;
  @ncg("window.role:ske") role: Skeleton;
  @ncg("window.name:lab") nameLabel: Label;

  protected showRole(viewRoleId: number, name = "") {
    AudioHelper.playEffect(Const.Music.Complete);
    this.nameLabel.text = name;
    showFigure(this.role, viewRoleId, () => this.playAttack());
    tweens.stopTarget(this.light);
    tween(this.light)
      .forever(tween(this.light).by(SECONDS_PER_TURN, { angle: -360 }))
      .start();
  }

  private playAttack() {
    this.role.play("attack");
    this.role.queue("stand", { loop: true });
  }

  @ccg("window.ok:but")
  onClickOk() {
    this.close();
  }
}
