import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Skeleton } from "#engine/widgets/skeleton";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { neighbour } from "#scripts/client_core/modules/business";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataRole } from "./gamedata_role";
import { fitFigure } from "./gloop_figure";

/** Space above the feet. Anything higher covers the slot above. */
const ROOM = { width: 200, height: 126 };
const LARGEST = 0.78;

export interface LineupPlace {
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
  private place: LineupPlace | undefined = undefined;

  initData(place: LineupPlace) {
    const { gloopId, isCaptain = false, isLocked = false } = place;
    this.place = place;
    this.captain.active = isCaptain;
    this.lock.active = isLocked;
    this.plus.active = !gloopId && !isLocked;
    this.role.node.active = this.wing.node.active = gloopId > 0;
    if (!gloopId) return;
    fitFigure(this.role, GameDataRole.getSelfViewRoleId(gloopId), ROOM, LARGEST);
    neighbour("GameDataWing").setWingSpine(this.wing, gloopId);
  }

  @ccg("")
  onClickPlace() {
    this.place?.clickcb?.();
  }
}
