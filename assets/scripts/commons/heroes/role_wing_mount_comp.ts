import { component } from "#engine/component";
import type { Skeleton } from "#engine/widgets/skeleton";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { neighbour } from "#scripts/client_core/modules/business";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GF } from "#scripts/global/facts/global_functions";
import { GameDataRole } from "./gamedata_role";
import { showFigure } from "./gloop_figure";
import { showMountHalf } from "./mount_spine";
import { PersonalRoleAction } from "./personal_role_action";

/** Whom to draw, and with what. */
export interface DressedGloop {
  roleId?: number;
  fashion?: number;
  mountId?: number;
  WingGroupId?: number;
  /** Drawn in the place of the wing that it grew out of. */
  SeniorWingId?: number;
}

/** A gloop as screens show it: with its wings, on its mount. A finger makes it react. */
@component("role_wing_mount_comp")
export class RoleWingMountComp extends BaseComponent {
  @ncg({ path: "wing", type: "Skeleton" }) wingSpine: Skeleton;
  @ncg({ path: "mount_back", type: "Skeleton" }) mountSpineBack: Skeleton;
  @ncg({ path: "ske", type: "Skeleton" }) roleSpine: Skeleton;
  @ncg({ path: "mount_front", type: "Skeleton" }) mountSpineFront: Skeleton;
  @ncg({ path: "", comp: PersonalRoleAction, type: PersonalRoleAction }) roleActionComp: PersonalRoleAction;

  setComp(gloop: DressedGloop) {
    const { WingGroupId, SeniorWingId = 0 } = gloop;
    this.clear();
    if (gloop.mountId) this.showMount(gloop.mountId);
    if (WingGroupId)
      neighbour("GameDataWing").setOhterPlayerWingSpine(this.wingSpine, WingGroupId, SeniorWingId);
    if (gloop.roleId) this.showGloop(gloop.roleId, gloop.fashion, !gloop.mountId);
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
    this.node.setPosition(0, 0);
  }

  private showMount(mountId: number) {
    const figure = neighbour("GameDataMount").getSpineInfo(mountId);
    if (!figure) return;
    // The rider is lifted, his mount stays on the ground.
    for (const { node } of [this.mountSpineFront, this.mountSpineBack]) node.y = -figure.offsetY;
    showMountHalf(this.mountSpineFront, figure.front);
    showMountHalf(this.mountSpineBack, figure.back);
    this.node.y = (figure.offsetY + (figure.uiOffsetXY?.y ?? 0)) * this.node.scaleY;
  }

  private showGloop(gloopId: number, fashion: number | undefined, standing: boolean) {
    showFigure(this.roleSpine, GameDataRole.getViewRoleId(gloopId, fashion), () => {
      this.roleSpine.enabled = true;
      this.roleSpine.play("stand", { loop: true });
    });
    this.roleActionComp.setRoleSpine(this.roleSpine, standing);
  }
}
