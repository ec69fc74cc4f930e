import { component } from "#engine/component";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { ArenaEntry } from "#scripts/commons/fights/arena_lists";
import { requestLeader } from "#scripts/commons/fights/arena_players";
import { type DressedGloop, RoleWingMountComp } from "#scripts/commons/heroes/role_wing_mount_comp";

/** Scale of a gloop on a mount, because the two together are taller than a gloop alone. */
const SCALE_ON_MOUNT = 0.74;

/** Shows the first gloop of an arena player's line-up. */
@component("ArenaFigure")
export class ArenaFigure extends BaseComponent {
  @ncg({ path: "role", comp: RoleWingMountComp, type: RoleWingMountComp }) role: RoleWingMountComp;
  private shownId: number | undefined = undefined;

  async show(entry: ArenaEntry | undefined) {
    this.shownId = entry?.ID;
    this.node.active = entry !== undefined;
    if (!entry) return;
    const gloop = await requestLeader(entry);
    // Ignore the response if the figure shows another player by now.
    if (this.isAlive && this.shownId === entry.ID) this.draw(gloop);
  }

  draw(gloop: DressedGloop) {
    this.role.node.scale = gloop.mountId ? SCALE_ON_MOUNT : 1;
    this.role.setComp(gloop);
  }
}
