import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import type { DisplayCardInfo } from "#scripts/entity/player_card_records";
import type { CardQuery } from "#scripts/game_data/gamedata_social";
import { PlayerCardWindow } from "./player_card_window";
import type { SocialFriendsMenuView } from "./social_friends_menu";
import type { SocialPersonalBlopPetSkillView } from "./social_personal_blop_pet_skill_view";
import type { SocialPersonalPropView } from "./social_personal_prop_view";
import type { SocialPersonalRoleEquipView } from "./social_personal_role_equip_view";
import type { SocialPersonalTopInfoView } from "./social_personal_topInfo_view";

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    social_personal_v2_window: CardQuery;
  }
}

/** A player's card: profile, first gloop, equipment, line-up, and actions such as adding a friend. */
@component("social_personal_v2_window")
export class SocialPersonalV2Window extends PlayerCardWindow {
  static readonly resPath = "prefab/hall/social/social_personal_v2_window";

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg({ path: "windowNode.top", type: "social_personal_topInfo_view" }) top: SocialPersonalTopInfoView;
  @ncg({ path: "windowNode.center.top", type: "social_personal_role_equip_view" })
  role: SocialPersonalRoleEquipView;
  @ncg({ path: "windowNode.center.btm.prop", type: "social_personal_prop_view" })
  prop: SocialPersonalPropView;
  @ncg({ path: "windowNode.center.btm.blop_pet_skill", type: "social_personal_blop_pet_skill_view" })
  blopPetSkill: SocialPersonalBlopPetSkillView;
  @ncg({ path: "windowNode.btm.social_friends_menu", type: "social_friends_menu" })
  friendsMenu: SocialFriendsMenuView;
  @ncg("windowNode.btm.menu.btn_territory") territoryButton: Node;
  @ncg("windowNode.btm.menu.btn_occupy") occupyButton: Node;

  protected override clear() {
    for (const panel of [this.top, this.role, this.blopPetSkill, this.prop]) panel.clear();
    this.prop.node.active = false;
    this.blopPetSkill.node.active = true;
  }

  protected override showCard(card: DisplayCardInfo) {
    for (const panel of [this.top, this.role, this.prop, this.blopPetSkill])
      panel.initData(card, this.sceneId);
  }

  @ccg("windowNode.center.btm.change:but")
  onClickChange() {
    const { prop, blopPetSkill } = this;
    prop.node.active = !prop.node.active;
    blopPetSkill.node.active = !prop.node.active;
    for (const panel of [prop, blopPetSkill]) panel.updateView(panel.node.active);
  }

  @ccg("windowNode.btm.menu.btn_territory")
  override onGoTerritoryClose() {
    super.onGoTerritoryClose();
  }

  @ccg("windowNode.btm.close:but")
  override onClickClose() {
    super.onClickClose();
  }
}
