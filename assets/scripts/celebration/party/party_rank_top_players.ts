import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { RoleWingMountComp } from "#scripts/commons/heroes/role_wing_mount_comp";
import { showTitle } from "#scripts/commons/ranks/player_title";
import { FIRST_GLOOP_ID } from "#scripts/game_data/rules/first_gloop";
import { Const } from "#scripts/global/definitions/const2";
import { setNameText } from "#scripts/global/widgets/name_text";
import { showGuestAvatar } from "./guest_avatar";
import type { PartyGuest } from "./party_data";

/** One of the top three guests, with avatar and title. */
@component("party_rank_top_players")
export class PartyRankTopPlayers extends BaseComponent {
  @ncg("head") head: Node;
  @ncg("name:lab") nameLabel: Label;
  @ncg("title:spr") title: Sprite;
  @ncg("score:lab") scoreLabel: Label;
  @ncg({ path: "rolebase.role", comp: RoleWingMountComp, type: RoleWingMountComp }) figure: RoleWingMountComp;
  @ncg("none") none: Node;

  initData(guest?: PartyGuest) {
    this.head.active = guest !== undefined;
    this.none.active = !guest;
    for (const { node } of [this.nameLabel, this.title, this.scoreLabel, this.figure])
      node.opacity = guest ? 255 : 0;
    if (!guest) return this.figure.setComp({});
    showGuestAvatar(this.head, guest, 0.62);
    setNameText(this.nameLabel, guest.Name, Const.NameLimitLength);
    this.scoreLabel.text = guest.Score;
    showTitle(this.title, guest.UsingTitle, this.node.width);
    const { BlopId, UsingFashion, MountId, WingGroupId, SeniorWingId } = guest;
    const appearance = { fashion: UsingFashion, mountId: MountId, WingGroupId, SeniorWingId };
    this.figure.setComp({ roleId: BlopId || FIRST_GLOOP_ID, ...appearance });
  }
}

export { PartyRankTopPlayers as default };
