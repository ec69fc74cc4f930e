import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import type { NotifierCenter } from "#scripts/client_core/events/notifier";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GF } from "#scripts/global/definitions/global_functions";
import { fightPace } from "./fight_pace";
import { FightPoolComp, PoolCompState } from "./fight_pool_comp";
import type { FightRoleModel } from "./fight_role_model";
import { GlobalData } from "./global_data";
import { RoleEvent } from "./role_events";
import { TrailingBar } from "./trailing_bar";

const BAR_LENGTH = 76;
/** Total width of the frame on both sides. */
const FRAME_WIDTH = 4;
/** Distance from the top of a figure that has no position of its own for the bar. */
const BAR_DISTANCE = 42;

/** The figure that the bar is attached to. Its height is 0 until it has loaded. */
interface ShieldOwner {
  node: Node;
  data?: FightRoleModel;
  width: number;
  height: number;
  isActiveState: boolean;
}

/** Shows how much damage a role's shield can still absorb. */
@component("FightDmgHandlerBarComp")
export class FightDmgHandlerBarComp extends FightPoolComp {
  @ncg({ path: "progressBar", type: "ProgressBar" }) progressBar: ProgressBar;
  @ncg("progressBar.bar") fillNode: Node;
  @ncg("progressBar.bar_bg") trailNode: Node;
  private shield: TrailingBar;
  private role: ShieldOwner | undefined = undefined;
  private roleNotifier: NotifierCenter | undefined = undefined;
  private offset = { x: 0, y: 0 };

  override onLoad() {
    super.onLoad();
    this.reset();
    this.updateSize();
  }

  get totalLength() {
    return this.progressBar.totalLength;
  }

  set totalLength(length: number) {
    this.progressBar.totalLength = length;
    for (const node of [this.fillNode, this.trailNode]) {
      node.width = length;
      node.setPosition(-length / 2, 0);
    }
    this.shield.updateTrail();
  }

  setRoleComp(role: ShieldOwner) {
    this.initParse();
    this.roleNotifier?.ignoreScope(this);
    this.role = role;
    this.roleNotifier = role.data?.notifier;
    this.roleNotifier?.listen(RoleEvent.RoleDmgHandler, this.onShield, this);
    this.roleNotifier?.listen(RoleEvent.RoleCompLoaded, this.onFigureLoaded, this);
    this.updatePos();
    this.updateSize();
  }

  show() {
    this.state = PoolCompState.Active;
    this.setVisible(true);
  }

  hide() {
    this.state = PoolCompState.Idle;
    this.setVisible(false);
    this.pool?.recycleComp(this);
  }

  reset() {
    this.roleNotifier?.ignoreScope(this);
    this.roleNotifier = undefined;
    this.role = undefined;
    this.shield ??= new TrailingBar(this.progressBar, this.trailNode);
    this.totalLength = BAR_LENGTH;
    this.shield.set(1, 0);
    this.node.opacity = 0;
  }

  setProgress([value, maximum]: readonly [value: number, maximum: number]) {
    const fraction = maximum > 0 ? Math.max(0, Math.min(1, value / maximum)) : 0;
    this.shield.set(fraction, fraction < this.shield.value ? undefined : 0);
  }

  /**
   * Fits the bar's length to the figure's width, but only while the figure has no height. A `FightRoleComp`
   * gets both at the same time, so its bar keeps the default length.
   */
  updateSize() {
    if (!this.role || this.role.height) return;
    this.totalLength = Math.max(BAR_LENGTH, Math.floor(0.7 * this.role.width));
    this.progressBar.node.width = this.totalLength + FRAME_WIDTH;
  }

  updatePos() {
    const { hpbarPosX = 0, hpbarPosY = 0 } = this.role?.data?.skinConfig ?? {};
    this.offset = { x: hpbarPosX, y: hpbarPosY || (this.role?.height ?? 0) + BAR_DISTANCE };
  }

  override update(seconds: number) {
    if (!GlobalData.FightCameraVisibility || !this.isActiveState) return;
    const { role, offset } = this;
    this.node.opacity = role?.isActiveState ? 255 : 0;
    if (!role?.isActiveState) return;
    if (role.height) this.node.setPosition(role.node.x + offset.x, role.node.y + offset.y);
    if (!fightPace.isPaused) this.shield.shrinkTrail(seconds * fightPace.scale);
  }

  override onDestroy() {
    super.onDestroy();
    this.roleNotifier?.ignoreScope(this);
  }

  private onShield({ dmg = 0, maxDmg = 0 }: { dmg?: number; maxDmg?: number }) {
    if (this.role?.data) this.setProgress([dmg, maxDmg]);
  }

  private onFigureLoaded() {
    this.updateSize();
    if (this.role?.height) this.updatePos();
  }

  private setVisible(visible: boolean) {
    GF.setNodeVisible(this.node, visible, SystemInfo.fightHpBarNodePoolSimple > 0);
  }
}
