import type { Node } from "#engine/node";
import type { DisplayCardInfo } from "#scripts/entity/player_card_records";
import { GameDataMount } from "#scripts/mounts/gamedata_mount";
import { MountItemType } from "#scripts/mounts/mount_facts";
import type { MountItem } from "#scripts/mounts/mount_item";
import { ViewSlot } from "#scripts/roster/view_slot";

/** The mount on a player's card. Only the senior ones have stars. */
export class CardMount {
  private readonly slot: ViewSlot<MountItem>;

  constructor(place: Node) {
    this.slot = new ViewSlot(place, "mount_item");
  }

  show({ MountId: itemId, MountStar: star }: Pick<DisplayCardInfo, "MountId" | "MountStar">) {
    if (!itemId) return this.slot.show();
    const isSenior = GameDataMount.getMountType(itemId) === MountItemType.Senior;
    this.slot.show((icon) => icon.initItem({ data: isSenior ? { itemId, star } : { itemId } }));
  }
}
