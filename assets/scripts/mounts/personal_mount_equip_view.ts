import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { MountConst } from "#scripts/commons/stars/mount_facts";
import { StarBonus } from "#scripts/commons/stars/star_bonus";
import { getCurrentAndNextStar } from "#scripts/commons/stars/star_facts";
import { StarSkill } from "#scripts/commons/stars/star_skill";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { openWindow } from "#scripts/global/windows/open_window";
import { GameDataMount } from "./gamedata_mount";
import { PersonalMountEquipBattleItem } from "./personal_mount_equip_battle_item";
import { goToSource } from "./personal_mount_senior_view";

const MOUNTS_PER_ROW = 5;

/** Three slots for the skills of senior mounts, one for each type. */
@component("personal_mount_equip_view")
export class PersonalMountEquipView extends BaseView {
  static readonly resPath = "prefab/hall/mount/personal_mount_equip_view";

  @ncg({
    list: "battle_content.battle_item[1-3]",
    comp: PersonalMountEquipBattleItem,
    type: PersonalMountEquipBattleItem,
  })
  slots: PersonalMountEquipBattleItem[];
  @ncg({ path: "common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg({ path: "infoContent.skill", comp: StarSkill, type: StarSkill }) skill: StarSkill;
  @ncg({ path: "infoContent.attr0", comp: StarBonus, type: StarBonus }) bonus: StarBonus;
  @ncg("btn_equip") equipButton: Node;
  @ncg("btn_unequip") unequipButton: Node;
  @ncg("btn_get") getButton: Node;
  private type = 1;
  private mountId = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(FrameEvent.MOUNT_EQUIP_BATTLE_SELECT, this.onBattleSelect, this);
    Notifier.listen(FrameEvent.MOUNT_EQUIP_ITEM_SELECT, this.updateItemSelect, this);
    Notifier.listen(FrameEvent.MOUNT_EQUIP_BATTLE_UPDATE, this.updateEquipBtn, this);
  }

  override onEnable() {
    super.onEnable();
    const [first] = MountConst.skillType;
    for (const [index, slot] of this.slots.entries()) slot.initData(MountConst.skillType[index], first);
    this.onBattleSelect(first);
  }

  // Choosing

  private onBattleSelect(type: number) {
    this.type = type;
    const mounts = GameDataMount.getMountSeniorSortList().filter(
      (mountId) => GameDataMount.getMountEquipType(mountId) === type,
    );
    this.updateItemSelect(GameDataMount.getBattleSkillByType(type) || mounts[0] || 0);
    const entries = mounts.map((mountId) => ({ type, mountId }));
    this.list.clearCellList();
    this.list.createCellListByData(GF.getTableViewList(entries, MOUNTS_PER_ROW));
  }

  private updateItemSelect(mountId: number) {
    this.mountId = mountId;
    GameDataMount.equipSelectMountId = mountId;
    this.updateInfo();
    this.updateEquipBtn();
  }

  private get ownedMount() {
    return GameDataMount.MountMgr.MountSkins.get(this.mountId);
  }

  private updateInfo() {
    const rows = ConfigLoad.SeniorMountConfigData.getCfgByGroup(this.mountId) ?? [];
    const star = this.ownedMount?.Level ?? 0;
    for (const block of [this.skill, this.bonus]) block.node.active = this.mountId > 0;
    this.skill.show(rows, star);
    this.bonus.show(getCurrentAndNextStar(rows, star));
  }

  private updateEquipBtn() {
    const isOwned = this.ownedMount !== undefined && this.ownedMount !== null;
    const isWorn = this.mountId > 0 && GameDataMount.getBattleSkillByType(this.type) === this.mountId;
    this.getButton.active = !isOwned;
    this.equipButton.active = isOwned && !isWorn;
    this.unequipButton.active = isOwned && isWorn;
    GF.setNodeGray(this.equipButton, !GameDataMount.getBattleUnlockByType(this.type), true);
  }

  // Click handlers

  @ccg("btn_equip")
  onClickEquip() {
    const { type, mountId } = this;
    if (!GameDataMount.getBattleUnlockByType(type))
      return GF.showTip(GameDataMount.getBattleDesUnlockByType(type));
    void GameDataMount.equipMountSkill(mountId);
  }

  /** Empties the selected slot. */
  @ccg("btn_unequip")
  onClickUnEquip() {
    void GameDataMount.unEquipMountSkill(this.type);
  }

  @ccg("btn_get")
  onClickGet() {
    goToSource(this.mountId);
  }

  @ccg("infoContent.skill.name.magnifier:but")
  onClickMagnifierBtn() {
    const { mountId } = this;
    openWindow("mount_senior_skill_preview_window", { mountId, mountStar: this.ownedMount?.Level ?? 0 });
  }

  @ccg("btn_help")
  onClickHelp() {
    openWindow("welfares_help_window", { name: "MountSkillEquip" });
  }
}
