import { component } from "#engine/component";
import type { Skeleton } from "#engine/widgets/skeleton";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GF } from "#scripts/global/definitions/global_functions";
import { GameDataRole } from "./gamedata_role";
import { measureFigure, showFigure } from "./gloop_figure";
import { showMountHalf } from "./mount_spine";
import { PersonalRoleAction } from "./personal_role_action";

/** A gloop to draw, with what it wears. */
export interface DressedGloop {
  roleId?: number;
  fashion?: number;
  mountId?: number;
  WingGroupId?: number;
  /** Senior wing, which is drawn in place of the wing that it was upgraded from. */
  SeniorWingId?: number;
  /** Height available above the ground. Taller gloops are scaled down. */
  availableHeight?: number;
}

/** A gloop as shown on screens, with its wings and its mount. It reacts to taps. */
@component("role_wing_mount_comp")
export class RoleWingMountComp extends BaseComponent {
  @ncg({ path: "wing", type: "Skeleton" }) wingSpine: Skeleton;
  @ncg({ path: "mount_back", type: "Skeleton" }) mountSpineBack: Skeleton;
  @ncg({ path: "ske", type: "Skeleton" }) roleSpine: Skeleton;
  @ncg({ path: "mount_front", type: "Skeleton" }) mountSpineFront: Skeleton;
  @ncg({ path: "", comp: PersonalRoleAction, type: PersonalRoleAction }) roleActionComp: PersonalRoleAction;

  /** Height by which the mount lifts its rider. */
  private lift = 0;

  setComp(gloop: DressedGloop) {
    const { WingGroupId, SeniorWingId = 0 } = gloop;
    this.clear();
    if (gloop.mountId) this.showMount(gloop.mountId);
    if (WingGroupId)
      getFeature("GameDataWing").setOhterPlayerWingSpine(this.wingSpine, WingGroupId, SeniorWingId);
    if (gloop.roleId) this.showGloop(gloop.roleId, gloop);
  }

  @ccg("")
  onClickAction() {
    this.roleActionComp.changeAction();
  }

  private clear() {
    for (const skeleton of [this.wingSpine, this.mountSpineBack, this.roleSpine, this.mountSpineFront]) {
      GF.setSpineData(skeleton, undefined);
      skeleton.enabled = false;
    }
    this.lift = 0;
    this.node.setPosition(0, 0);
  }

  private showMount(mountId: number) {
    const figure = getFeature("GameDataMount").getSpineInfo(mountId);
    if (!figure) return;
    // Only the rider is lifted; the mount stays on the ground.
    for (const { node } of [this.mountSpineFront, this.mountSpineBack]) node.y = -figure.offsetY;
    showMountHalf(this.mountSpineFront, figure.front);
    showMountHalf(this.mountSpineBack, figure.back);
    this.lift = figure.offsetY + (figure.uiOffsetXY?.y ?? 0);
    this.node.y = this.lift * this.node.scaleY;
  }

  private showGloop(gloopId: number, { fashion, mountId, availableHeight }: DressedGloop) {
    const { scale } = this.node;
    showFigure(this.roleSpine, GameDataRole.getViewRoleId(gloopId, fashion), () => {
      this.roleSpine.enabled = true;
      this.roleSpine.play("stand", { loop: true });
      if (availableHeight) this.fit(scale, availableHeight);
    });
    this.roleActionComp.setRoleSpine(this.roleSpine, !mountId);
  }

  private fit(maxScale: number, height: number) {
    const { node, lift } = this;
    node.scale = Math.min(maxScale, height / (lift + measureFigure(this.roleSpine).top));
    node.y = lift * node.scale;
  }
}
