import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Relax, type RelaxQueue } from "#scripts/client_core/modules/relax";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import type { SocialGloop } from "#scripts/commons/heroes/social_personal_role_item";
import type { DisplayCardInfo } from "#scripts/entity/player_card_records";
import type { GameGoods } from "#scripts/entity/roster_records";
import { type CardQuery, socialScene } from "#scripts/game_data/gamedata_social";
import { GF } from "#scripts/global/definitions/global_functions";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { AppConst } from "#scripts/protocol/app_const";
import { showCardItem } from "./card_items";
import { CardMount } from "./card_mount";
import { PlayerCardWindow } from "./player_card_window";
import type { SocialFriendsMenuView } from "./social_friends_menu";
import type { SocialPersonalPropView } from "./social_personal_prop_view";
import type { SocialPersonalTopInfoView } from "./social_personal_topInfo_view";

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    social_personal_window: CardQuery;
  }
}

/** Gloops per row. In a line-up, this many fight, and the others support them. */
const GLOOPS_PER_ROW = 3;
const MAX_GLOOPS = 8;

/** Fight type of the line-up to show, by scene. */
const lineupTypeByScene: Partial<Record<socialScene, number>> = {
  [socialScene.pvp]: AppConst.ArenaPVPType,
  [socialScene.worldboss]: AppConst.WorldBossType,
};

/** A row of gloops. */
@component("social_personal_role_cell")
export class SocialPersonalRoleCell extends CommonTableCell {
  override readonly item_name = "social_personal_role_item";
}

/** The older version of the player's card, which a setting enables. */
@component("social_personal_window")
export class SocialPersonalWindow extends PlayerCardWindow {
  static readonly resPath = "prefab/hall/social/social_personal_window";

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg({ path: "windowNode.info", type: "social_personal_topInfo_view" }) info: SocialPersonalTopInfoView;
  @ncg("windowNode.info.guild") guild: Node;
  @ncg("windowNode.goods") goods: Node;
  @ncg("windowNode.goods.equip.Layout") equip: Node;
  @ncg("windowNode.goods.partner.Layout") partner: Node;
  @ncg("windowNode.goods.skill.Layout") skill: Node;
  @ncg("windowNode.goods.mount") mount: Node;
  @ncg("windowNode.goods.mount.mount_item") mountHolder: Node;
  @ncg("windowNode.role") roles: Node;
  @ncg({ path: "windowNode.role.common_table_view", type: "common_table_view" }) roleList: CommonTableView;
  @ncg({ path: "windowNode.prop", type: "social_personal_prop_view" }) prop: SocialPersonalPropView;
  @ncg({ path: "windowNode.change:but", type: "Node" }) changeButton: Node;
  @ncg({ path: "windowNode.social_friends_menu", type: "social_friends_menu" })
  friendsMenu: SocialFriendsMenuView;
  @ncg("windowNode.menu.btn_territory") territoryButton: Node;
  @ncg("windowNode.menu.btn_occupy") occupyButton: Node;
  private hasRoles = false;
  private mountIcon: CardMount | undefined = undefined;
  private queue: RelaxQueue<{ parent: Node; item: GameGoods }> | undefined = undefined;

  override onDestroy() {
    super.onDestroy();
    this.queue?.destroy();
  }

  protected override clear() {
    const showsLineup = this.lineupType !== undefined;
    this.info.clear();
    this.prop.clear();
    this.queue?.clearTaskList();
    for (const layout of [this.equip, this.partner, this.skill]) RewardItemFactory.putFromParent(layout);
    this.guild.active = this.mount.active = false;
    this.hasRoles = false;
    this.roleList.createCellListByData([]);
    this.changeButton.active = showsLineup || !SystemInfo.closeSocialRole;
    this.roles.active = showsLineup;
    this.prop.node.active = !showsLineup;
  }

  protected override showCard(card: DisplayCardInfo) {
    this.info.initData(card, this.sceneId);
    this.guild.active = Boolean(card.GuildName);
    this.showItems(card);
    this.prop.initData(card, this.sceneId);
    if (this.roles.active) this.showRoles();
  }

  private get lineupType() {
    return lineupTypeByScene[this.sceneId ?? socialScene.none];
  }

  private showItems(card: DisplayCardInfo) {
    this.queue ??= Relax.getRelax(
      "doSocialComp",
      ({ parent, item }) => this.isAlive && showCardItem(parent, item, 0.7),
    );
    const { EquipInfo, PartnerInfo, SkillInfo } = card;
    for (const [parent, items] of [
      [this.equip, EquipInfo],
      [this.partner, PartnerInfo],
      [this.skill, SkillInfo],
    ] as const)
      for (const item of items.values()) this.queue.addTask({ parent, item });
    this.mount.active = Boolean(SystemInfo.Mount && card.MountId);
    this.mountIcon ??= new CardMount(this.mountHolder);
    this.mountIcon.show(card);
  }

  private showRoles() {
    if (!this.data || this.hasRoles) return;
    this.hasRoles = true;
    this.roleList.createCellListByData(
      this.lineupType ? this.getLineup(this.data) : getStrongestGloops(this.data),
    );
  }

  /** Returns the line-up in two rows: first the gloops that fight, then those that support them. */
  private getLineup({ LineupInfo, GloopInfo }: DisplayCardInfo): SocialGloop[][] {
    const ids = [...(LineupInfo.get(this.lineupType as number)?.GloopIds.values() ?? [])];
    const gloops = ids.flatMap((id, index): SocialGloop[] => {
      const gloop = GloopInfo.get(Number(id));
      return gloop ? [{ gloop, sceneId: this.sceneId, mainPos: index < GLOOPS_PER_ROW }] : [];
    });
    const rows = [gloops.filter(({ mainPos }) => mainPos), gloops.filter(({ mainPos }) => !mainPos)];
    return rows.filter((row) => row.length > 0);
  }

  @ccg("windowNode.change:but")
  onClickChange() {
    this.roles.active = !this.roles.active;
    this.prop.node.active = !this.roles.active;
    this.prop.updateView(this.prop.node.active);
    if (this.roles.active) this.showRoles();
  }

  @ccg("windowNode.menu.btn_territory")
  override onGoTerritoryClose() {
    super.onGoTerritoryClose();
  }

  @ccg("windowNode.close:but")
  override onClickClose() {
    super.onClickClose();
  }
}

const getStrongestGloops = ({ GloopInfo }: DisplayCardInfo) =>
  GF.getTableViewList(
    [...GloopInfo.values()].sort((a, b) => b.Level - a.Level).slice(0, MAX_GLOOPS),
    GLOOPS_PER_ROW,
  );
