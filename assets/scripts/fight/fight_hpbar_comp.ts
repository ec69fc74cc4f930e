import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { fightPace } from "./fight_pace";
import { FightPoolComp, PoolCompState } from "./fight_pool_comp";
import type { FightRoleModel } from "./fight_role_model";
import { GlobalData } from "./global_data";
import { RoleEvent } from "./role_events";
import { TrailingBar } from "./trailing_bar";

/** Position of the bar, below the feet. */
const BAR_OFFSET_Y = -16;

/** The figure that the bar is attached to. */
export interface BarOwner {
  node: Node;
  data?: FightRoleModel;
  height: number;
  /** Height of a rider above the ground, 0 without a mount. */
  seatHeight: number;
}

/** A role's health bar, below its feet. */
@component("fight_hpbar_comp")
export class FightHpbarComp extends FightPoolComp {
  @ncg("hp:pro") bar: ProgressBar;
  @ncg({ path: "hp:pro.fill", type: "Sprite" }) fill: Sprite;
  @ncg("hp:pro.behind") trailNode: Node;
  @ncg("waiting:lab") waitingLabel: Label;
  protected owner: BarOwner | undefined = undefined;
  private role: FightRoleModel | undefined = undefined;
  private health: TrailingBar;

  setRoleComp(owner: BarOwner) {
    this.initParse();
    this.reset();
    const role = owner.data;
    this.owner = owner;
    this.role = role;
    this.health = new TrailingBar(this.bar, this.trailNode);
    this.health.set(1, 0);
    if (!role) return;
    role.notifier.listen(RoleEvent.RoleHp, this.showHealth, this);
    this.fill.frame = role.isEnmy() ? "images/kit/hp_red" : "images/kit/hp_green";
    this.waitingLabel.text = role.hpCount > 0 ? `+${role.hpCount}` : "";
    this.showHealth();
    this.health.set(this.health.value, 0);
    this.updatePosition();
  }

  show() {
    this.state = PoolCompState.Active;
  }

  hide() {
    this.state = PoolCompState.Idle;
    this.reset();
    this.pool?.recycleComp(this);
  }

  reset() {
    this.role?.notifier.ignoreScope(this);
    this.role = undefined;
    this.owner = undefined;
  }

  override lateUpdate(seconds: number) {
    if (!this.role || !GlobalData.FightCameraVisibility) return;
    this.updatePosition();
    if (!fightPace.isPaused) this.health.shrinkTrail(seconds * fightPace.scale);
  }

  override onDestroy() {
    super.onDestroy();
    this.reset();
  }

  /** Vertical distance from the figure's position. */
  protected get offsetY() {
    return BAR_OFFSET_Y - (this.owner?.seatHeight ?? 0);
  }

  private updatePosition() {
    const { owner, role } = this;
    if (!owner?.node.isValid) return;
    this.node.setPosition(owner.node.x + (role?.skinConfig?.hpbarPosX ?? 0), owner.node.y + this.offsetY);
  }

  private showHealth() {
    const [hp, maxHp] = this.role?.getHpProgress() ?? [0, 0];
    const fraction = maxHp > 0 ? Math.max(0, Math.min(1, hp / maxHp)) : 0;
    this.health.set(fraction);
    // Hide the full health bars of enemies, so that the damaged ones stand out in a crowd.
    this.node.opacity = fraction === 1 && this.role?.isEnmy() && this.hidesWhenFull ? 0 : 255;
  }

  protected get hidesWhenFull() {
    return true;
  }
}
