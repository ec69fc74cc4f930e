import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { screenReveal } from "#engine/screen_reveal";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { Util } from "#scripts/global/definitions/util";
import { setNameText } from "#scripts/global/widgets/name_text";
import { drawAvatar } from "./territory_avatars";
import type { Member } from "./territory_lands";

type Person = Pick<Member, "PlayerUid" | "Name" | "Fp" | "GloopImage" | "ImageUrl" | "UsingAvatar">;

/** The owner of a camp, and the owner's liege. */
@component("territory_people")
export class TerritoryPeople extends BaseComponent {
  @ncg("top.icon") avatar: Node;
  @ncg({ path: "top.g_name:lab", type: "Label" }) nameLabel: Label;
  @ncg({ path: "top.fp:lab", type: "Label" }) powerLabel: Label;
  @ncg("liege_banner") banner: Node;
  @ncg("liege_icon:spr") liegeIcon: Sprite;
  @ncg("btn_liege") liegeButton: Node;
  @ncg("liege") liegeNode: Node;

  showOwner(owner: Person) {
    setNameText(this.nameLabel, owner.Name);
    this.powerLabel.text = Util.formatNumber(owner.Fp);
    drawAvatar(this.avatar, owner);
  }

  showLiege(liege: Member, isOpen: boolean) {
    const icon = this.liegeIcon.node;
    for (const node of [this.banner, icon, this.liegeNode, this.liegeButton]) node.active = isOpen;
    screenReveal.hidePartUntilLoaded(icon);
    if (liege.PlayerUid) drawAvatar(icon, liege, { scale: 0.9, isCard: false });
    // Remove the avatar of the previous camp's liege.
    else icon.destroyAllChildren();
  }
}
