import { component } from "#engine/component";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { MountSpine } from "#scripts/commons/heroes/mount_spine";
import { GF } from "#scripts/global/definitions/global_functions";
import { GameDataMount } from "./gamedata_mount";

/** A mount's scale and position on its pedestal, chosen so that the highest antlers end below the stars. */
export const PEDESTAL_POSITION = { scale: 1.02, y: -116 };

/** Opacity of a mount that the player doesn't own. */
const LOCKED_OPACITY = 110;

/** A mount's figure on the pages of the mount window. With `isOwned` false, it is translucent. */
@component("mount_page_item")
export class MountPageItem extends BaseComponent {
  show(mountId: number, isOwned = true) {
    this.node.opacity = isOwned ? 255 : LOCKED_OPACITY;
    GF.addScriptComponent(this.node, MountSpine).setSpineRes(GameDataMount.getSpineInfo(mountId));
  }
}
