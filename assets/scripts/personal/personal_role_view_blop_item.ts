import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { type SocialGloop, SocialPersonalRoleItem } from "#scripts/commons/heroes/social_personal_role_item";

interface LineupEntry extends SocialGloop {
  ID: number;
  isCaptain: boolean;
}

/** A gloop of the main line-up. */
@component("personal_role_view_blop_item")
export class PersonalRoleViewBlopItem extends SocialPersonalRoleItem {
  static override readonly resPath = "prefab/hall/personal/role/personal_role_view_blop_item";

  @ncg("captain") captain: Node;

  override initData(entry: LineupEntry) {
    super.initData(entry);
    this.captain.active = entry.isCaptain;
  }
}
