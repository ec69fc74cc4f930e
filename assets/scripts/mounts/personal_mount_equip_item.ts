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

/** A mount that could fill a skill slot. */
@component("personal_mount_equip_item")
export class PersonalMountEquipItem extends BaseComponent {
  static readonly resPath = "prefab/hall/mount/personal_mount_equip_item";

  @ncg({ path: "quality", type: "Sprite" }) quality: Sprite;
  @ncg({ path: "icon", type: "Sprite" }) icon: Sprite;
  @ncg({ path: "type", type: "Sprite" }) typeIcon: Sprite;
  @ncg("stars") stars: Node;
  @ncg("select") selection: Node;
  @ncg("sub") unequipButton: Node;
  @ncg("add") equipButton: Node;
  @ncg("lock") lock: Node;
  private mountId = 0;
  private type = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(FrameEvent.MOUNT_EQUIP_ITEM_SELECT, this.updateSelection, this);
    Notifier.listen(FrameEvent.MOUNT_EQUIP_BATTLE_UPDATE, this.updateBattle, this);
  }

  initData({ mountId, type }: { mountId: number; type: number }) {
    this.mountId = mountId;
    this.type = type;
    this.updateSelection(GameDataMount.equipSelectMountId);
    GF.setTexture(this.icon, GameDataGoods.getItemIconPath(mountId));
    GF.setTexture(this.quality, GameDataGoods.getItemQualityPath(mountId));
    GF.setTexture(this.typeIcon, MountConst.typePath + type);
    const { star } = this;
    this.lock.active = star === 0;
    for (const [index, starNode] of this.stars.children.entries()) starNode.active = index < star;
    this.updateBattle();
  }

  private get star() {
    return GameDataMount.MountMgr.MountSkins.get(this.mountId)?.Level ?? 0;
  }

  private updateSelection(selected: number) {
    this.selection.active = selected === this.mountId;
  }

  private updateBattle() {
    const isWorn = GameDataMount.getBattleSkillByType(this.type) === this.mountId;
    this.unequipButton.active = this.star > 0 && isWorn;
    this.equipButton.active = this.star > 0 && !isWorn;
  }

  @ccg("btn")
  onClick() {
    Notifier.trigger(FrameEvent.MOUNT_EQUIP_ITEM_SELECT, this.mountId);
  }

  @ccg("add")
  onClickAdd() {
    void GameDataMount.equipMountSkill(this.mountId);
  }

  @ccg("sub")
  onClickUnequip() {
    void GameDataMount.unEquipMountSkill(this.type);
  }
}
