import type { Node } from "#engine/node";
import { getFeature } from "#scripts/client_core/modules/business";
import { ViewSlot } from "#scripts/commons/heroes/view_slot";
import { MountItemType } from "#scripts/commons/stars/mount_facts";
import type { MountItem } from "#scripts/commons/stars/mount_item";
import type { DisplayCardInfo } from "#scripts/entity/player_card_records";

/** The mount on a player's card. Only senior mounts have stars. */
export class CardMount {
  private readonly slot: ViewSlot<MountItem>;

  constructor(holder: Node) {
    this.slot = new ViewSlot(holder, "mount_item");
  }

  show({ MountId: itemId, MountStar: star }: Pick<DisplayCardInfo, "MountId" | "MountStar">) {
    if (!itemId) return this.slot.show();
    const isSenior = getFeature("GameDataMount").getMountType(itemId) === MountItemType.Senior;
    this.slot.show((icon) => icon.initItem({ data: isSenior ? { itemId, star } : { itemId } }));
  }
}
