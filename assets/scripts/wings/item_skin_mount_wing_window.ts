import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { getFeature } from "#scripts/client_core/modules/business";
import { Log } from "#scripts/client_core/reports/log";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { type DressedGloop, RoleWingMountComp } from "#scripts/commons/heroes/role_wing_mount_comp";
import { MountItemType } from "#scripts/commons/stars/mount_facts";
import { GameDataManager } from "#scripts/commons/start/gamedata_manager";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { FIRST_GLOOP_ID } from "#scripts/game_data/rules/first_gloop";
import { ItemType } from "#scripts/game_data/tables/item_config_data";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { GameDataWing } from "./gamedata_wing";

/** Scale of the gloop without wings or a mount, which need space beside it. */
const NORMAL_SCALE = 2.4;
const SCALE_WITH_WINGS = 1.8;
const SCALE_ON_MOUNT = 1.7;
/** Height of the panel if it shows a skill below the gloop. */
const HEIGHT_WITH_SKILL = 1000;
const HEIGHT_WITHOUT_SKILL = 740;

/** Shows a costume, wings or a mount on a gloop. */
@component("item_skin_mount_wing_window")
export class ItemSkinMountWingWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/common/item_skin_mount_wing_window";

  override mask = 204;
  itemId = 0;

  @ncg({ path: "root.role_wing_mount_skin", comp: RoleWingMountComp, type: RoleWingMountComp })
  gloop: RoleWingMountComp;
  @ncg("panel") panel: Node;
  @ncg("ui.name:lab") nameLabel: Label;
  @ncg("ui.skillbg") skill: Node;
  @ncg({ path: "ui.skillbg.content.bg", type: "Sprite" }) skillFrame: Sprite;
  @ncg({ path: "ui.skillbg.content.icon", type: "Sprite" }) skillIcon: Sprite;
  @ncg("ui.skillbg.content.name.name:lab") skillNameLabel: Label;
  @ncg("ui.skillbg.content.ScrollView.view.content.des:lab") skillDescriptionLabel: Label;

  override onShow({ itemId }: { itemId?: number } = {}) {
    if (!itemId) {
      Log.e("[item_skin_mount_wing_window]", "there is no item to show");
      this.close();
      return;
    }
    this.itemId = itemId;
    this.initView();
  }

  private initView() {
    const { itemId } = this;
    this.gloop.node.active = false;
    this.updateSkillInfo();
    this.nameLabel.text = GameDataGoods.getItemConfig(itemId)?.name ?? "";
    const type = GameDataManager.getItemType(itemId);
    if (type === ItemType.Fashion) this.dress({ fashion: itemId }, NORMAL_SCALE);
    if (type === ItemType.Wing) this.dress({ WingGroupId: itemId }, SCALE_WITH_WINGS);
    if (type === ItemType.SeniorWing) {
      const star = GameDataWing.getSeniorCfgByGroupId(itemId, 1);
      this.dress({ WingGroupId: itemId, SeniorWingId: star?.ID }, SCALE_WITH_WINGS);
      this.updateSkillInfo(star?.Skill);
    }
    if (type === ItemType.Mount) {
      this.dress({ mountId: itemId }, SCALE_ON_MOUNT);
      this.updateSkillInfo(ConfigLoad.SeniorMountConfigData.getSkinMountSkillId(itemId));
    }
  }

  private dress(appearance: DressedGloop, scale: number) {
    this.gloop.node.scale = scale;
    this.gloop.node.active = true;
    this.gloop.setComp({ roleId: FIRST_GLOOP_ID, ...appearance });
  }

  private updateSkillInfo(skillId = 0, level = 1) {
    const skill = ConfigLoad.SkillData.getDataById(skillId);
    this.skill.active = skill !== undefined;
    this.panel.height = skill ? HEIGHT_WITH_SKILL : HEIGHT_WITHOUT_SKILL;
    if (!skill) return;
    GF.setTexture(this.skillIcon, GameDataConst.SkillIconPath + skillId);
    GF.setTexture(this.skillFrame, GameDataConst.SkillLevelPath + level);
    this.skillNameLabel.text = skill.SkillName;
    this.skillDescriptionLabel.text = skill.SkillInfo;
  }

  @ccg("ui.skillbg.content.name.magnifier:but")
  onClickMagnifierBtn() {
    const { itemId } = this;
    if (GameDataManager.getItemType(itemId) === ItemType.SeniorWing)
      openWindow("wing_senior_skill_preview_window", { groupId: itemId, preview: true });
    else if (getFeature("GameDataMount").getMountType(itemId) === MountItemType.Senior)
      openWindow("mount_senior_skill_preview_window", { mountId: itemId, mountStar: 0, preview: true });
  }

  @ccg("ui.close:but")
  onBtnClose() {
    this.close();
  }
}
