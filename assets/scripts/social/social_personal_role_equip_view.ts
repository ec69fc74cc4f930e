import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { PersonalRoleStar } from "#scripts/commons/heroes/personal_role_star";
import { RoleWingMountComp } from "#scripts/commons/heroes/role_wing_mount_comp";
import { ViewSlot } from "#scripts/commons/heroes/view_slot";
import type { DisplayCardInfo } from "#scripts/entity/player_card_records";
import type { GameGloop, GameGoods } from "#scripts/entity/roster_records";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import type { socialScene } from "#scripts/game_data/gamedata_social";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { AppConst } from "#scripts/protocol/app_const";
import { showCardItem } from "./card_items";
import { CardMount } from "./card_mount";

const ITEM_SCALE = 0.85;
const FIGURE_SCALES = { riding: 1.1, standing: 1.5 };
/** Height from the ground to the text above the gloop. */
const MAX_FIGURE_HEIGHT = 272;

interface ArtifactIcon {
  initData(worn: { artifactId: number; awakenId: number }): void;
}

/** The first gloop of a player's line-up, and the player's equipment. */
@component("social_personal_role_equip_view")
export class SocialPersonalRoleEquipView extends BaseComponent {
  @ncg("role.level:lab") level: Label;
  @ncg("role.name:lab") nameLabel: Label;
  @ncg({ path: "role.quality", type: "Sprite" }) quality: Sprite;
  @ncg({ path: "role.role_model.role", comp: RoleWingMountComp, type: RoleWingMountComp })
  role: RoleWingMountComp;
  @ncg({ path: "role.star", comp: PersonalRoleStar, type: PersonalRoleStar }) star: PersonalRoleStar;
  @ncg("equip.weapon.icon") weapon: Node;
  @ncg("equip.armor.icon") armor: Node;
  @ncg("equip.mount.mount_item") mount: Node;
  @ncg("equip.artifact") artifact: Node;
  @ncg("equip.artifact.artifact_item") artifactHolder: Node;
  @ncg("equip.wing") wing: Node;
  @ncg({ path: "equip.wing.quality", type: "Sprite" }) wingQuality: Sprite;
  @ncg({ path: "equip.wing.quality.icon", type: "Sprite" }) wingIcon: Sprite;
  private data: DisplayCardInfo | undefined = undefined;
  private artifactIcon: ViewSlot<ArtifactIcon> | undefined = undefined;
  private mountIcon: CardMount | undefined = undefined;

  initData(card: DisplayCardInfo, _scene?: socialScene) {
    this.data = card;
    this.updateView();
  }

  updateView() {
    if (!this.data) return;
    const gloop = this.leader;
    this.showGloop(gloop);
    this.showEquip();
    this.showMount(this.data);
    this.showArtifact(gloop);
    this.showWing(gloop);
  }

  /** Empties the view until the next card has loaded. */
  clear() {
    this.data = undefined;
    this.showGloop(undefined);
    for (const holder of [this.weapon, this.armor]) RewardItemFactory.putFromParent(holder);
    for (const holder of [this.mount, this.artifactHolder, this.wingQuality.node]) holder.active = false;
  }

  @ccg("role")
  onClickAction() {
    this.role.onClickAction();
  }

  private get leader(): GameGloop | undefined {
    const [first] = this.data?.LineupInfo.get(AppConst.MainFieldType)?.GloopIds.values() ?? [];
    return first ? this.data?.GloopInfo.get(Number(first)) : undefined;
  }

  private showGloop(gloop: GameGloop | undefined) {
    for (const { node } of [this.level, this.nameLabel, this.quality, this.star, this.role])
      node.active = gloop !== undefined;
    if (!gloop) return;
    const mountId = this.data?.MountId;
    this.level.text = `i18n_542 ${gloop.Level}`;
    this.nameLabel.text = GameDataRole.getRoleCfgDataById(gloop.ID)?.roleName ?? "";
    GF.setTexture(this.quality, GameDataConst.RoleQualityPath + GameDataRole.getQuality(gloop.ID));
    this.star.setStar(gloop.Star ?? 0);
    this.star.node.active = GameDataRole.isStarCapable(gloop.ID);
    this.role.node.scale = mountId ? FIGURE_SCALES.riding : FIGURE_SCALES.standing;
    const { ID: roleId, FashionId: fashion, WingGroupId, SeniorWingId } = gloop;
    this.role.setComp({
      roleId,
      fashion,
      mountId,
      WingGroupId,
      SeniorWingId,
      availableHeight: MAX_FIGURE_HEIGHT,
    });
  }

  private showEquip() {
    for (const holder of [this.weapon, this.armor]) RewardItemFactory.putFromParent(holder);
    const goods: GameGoods[] = [...(this.data?.EquipInfo.values() ?? [])];
    const isWeapon = ({ ID }: GameGoods) =>
      GameDataGoods.getItemConfig(ID)?.itemDetailType === Const.EquipType.weapon.type;
    const weapon = goods.findLast(isWeapon);
    const armor = goods.findLast((item) => !isWeapon(item));
    if (weapon) showCardItem(this.weapon, weapon, ITEM_SCALE);
    if (armor) showCardItem(this.armor, armor, ITEM_SCALE);
  }

  private showMount(card: DisplayCardInfo) {
    this.mountIcon ??= new CardMount(this.mount);
    this.mountIcon.show(card);
  }

  private showArtifact(gloop: GameGloop | undefined) {
    this.artifact.active = Boolean(SystemInfo.Artifact);
    this.artifactIcon ??= new ViewSlot(this.artifactHolder, "artifact_item");
    const { ArtifactId: artifactId = 0, AwakenArtifact: awakenId = 0 } = gloop ?? {};
    this.artifactIcon.show(artifactId ? (icon) => icon.initData({ artifactId, awakenId }) : undefined);
  }

  private showWing(gloop: GameGloop | undefined) {
    const { WingGroupId = 0, SeniorWingId = 0 } = gloop ?? {};
    this.wing.active = Boolean(SystemInfo.Wing);
    this.wingQuality.node.active = WingGroupId > 0;
    if (!WingGroupId) return;
    const seniorGroup = SeniorWingId
      ? getFeature("GameDataWing").getSeniorWingCfg(SeniorWingId)?.SeniorMountGroupId
      : 0;
    GF.setTexture(this.wingQuality, GameDataGoods.getItemQualityPath(seniorGroup || WingGroupId));
    GF.setTexture(this.wingIcon, GameDataGoods.getItemIconPath(seniorGroup || WingGroupId));
  }
}
