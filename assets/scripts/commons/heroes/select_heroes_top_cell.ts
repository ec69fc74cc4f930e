import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Skeleton } from "#engine/widgets/skeleton";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataRole } from "./gamedata_role";
import { fitFigure } from "./gloop_figure";

/** Maximum size of a gloop. A taller one would cover the slot above. */
const MAX_SIZE = { width: 200, height: 126 };
const MAX_SCALE = 0.78;

export interface LineupSlot {
  /** 0 for an empty slot. */
  gloopId: number;
  isCaptain?: boolean;
  isLocked?: boolean;
  clickcb?(): void;
}

/** A line-up slot with its gloop. */
@component("select_heroes_top_cell")
export class SelectHeroesTopCell extends BaseComponent {
  static readonly resPath: string = "prefab/hall/lineup/select_heroes_top_cell";

  @ncg("captain") captain: Node;
  @ncg("lock") lock: Node;
  @ncg("plus") plus: Node;
  @ncg("role:ske") role: Skeleton;
  @ncg("wing:ske") wing: Skeleton;
  private slot: LineupSlot | undefined = undefined;

  initData(slot: LineupSlot) {
    const { gloopId, isCaptain = false, isLocked = false } = slot;
    this.slot = slot;
    this.captain.active = isCaptain;
    this.lock.active = isLocked;
    this.plus.active = !gloopId && !isLocked;
    this.role.node.active = this.wing.node.active = gloopId > 0;
    if (!gloopId) return;
    fitFigure(this.role, GameDataRole.getSelfViewRoleId(gloopId), MAX_SIZE, MAX_SCALE);
    getFeature("GameDataWing").setWingSpine(this.wing, gloopId);
  }

  @ccg("")
  onClickSlot() {
    this.slot?.clickcb?.();
  }
}
