import { component } from "#engine/component";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { MountSpine } from "#scripts/commons/heroes/mount_spine";
import { GF } from "#scripts/global/facts/global_functions";
import { GameDataMount } from "./gamedata_mount";

/** On the drum of the stage; the highest antlers end below its stars. */
export const ON_STAGE = { scale: 1.02, y: -116 };

/** Out of reach, a mount is only a promise. */
const FAINT = 110;

/** A mount on its page. */
@component("mount_page_item")
export class MountPageItem extends BaseComponent {
  show(mountId: number, isOwned = true) {
    this.node.opacity = isOwned ? 255 : FAINT;
    GF.addScriptComponent(this.node, MountSpine).setSpineRes(GameDataMount.getSpineInfo(mountId));
  }
}
