import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { MountConst } from "#scripts/commons/stars/mount_facts";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { GF } from "#scripts/global/definitions/global_functions";
import { GameDataMount } from "./gamedata_mount";

/** The slot for a senior mount with a certain type of skill. */
@component("personal_mount_equip_battle_item")
export class PersonalMountEquipBattleItem extends BaseComponent {
  @ncg({ path: "quality", type: "Sprite" }) quality: Sprite;
  @ncg({ path: "quality.icon", type: "Sprite" }) icon: Sprite;
  @ncg("quality.stars") stars: Node;
  @ncg({ path: "type", type: "Sprite" }) typeIcon: Sprite;
  @ncg("select") selection: Node;
  @ncg("lock") lock: Node;
  @ncg("sub") unequipButton: Node;
  @ncg("add") addIcon: Node;
  @ncg("redpoint") redpoint: Node;
  private type = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(FrameEvent.MOUNT_EQUIP_BATTLE_SELECT, this.updateSelection, this);
    Notifier.listen(
      FrameEvent.MOUNT_EQUIP_BATTLE_UPDATE,
      (type) => type === this.type && this.showEquipInfo(),
      this,
    );
  }

  initData(type: number, selected: number) {
    this.type = type;
    this.updateSelection(selected);
    this.lock.active = !GameDataMount.getBattleUnlockByType(type);
    GF.setTexture(this.typeIcon, MountConst.typePath + type);
    this.showEquipInfo();
  }

  private updateSelection(selected: number) {
    this.selection.active = selected === this.type;
  }

  private showEquipInfo() {
    const { type } = this;
    const mountId = GameDataMount.getBattleSkillByType(type);
    const isFilled = Boolean(mountId);
    for (const part of [this.quality.node, this.unequipButton]) part.active = isFilled;
    this.addIcon.active = !isFilled;
    this.redpoint.active =
      !isFilled &&
      GameDataMount.getBattleUnlockByType(type) &&
      Boolean(GameDataMount.getOwnTypeMount()[type]);
    if (!mountId) return;
    GF.setTexture(this.icon, GameDataGoods.getItemIconPath(mountId));
    GF.setTexture(this.quality, GameDataGoods.getItemQualityPath(mountId));
    const star = GameDataMount.MountMgr.MountSkins.get(mountId)?.Level ?? 1;
    for (const [index, starNode] of this.stars.children.entries()) starNode.active = index < star;
  }

  @ccg("btn")
  onClick() {
    Notifier.trigger(FrameEvent.MOUNT_EQUIP_BATTLE_SELECT, this.type);
  }

  @ccg("sub")
  onClickUnequip() {
    void GameDataMount.unEquipMountSkill(this.type);
  }
}
