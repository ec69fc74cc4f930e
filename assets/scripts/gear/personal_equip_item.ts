import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import type { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GameDataEquip } from "./gamedata_equip";
import { showItemWithLevel } from "./goods_cell";

export type EquipKind = keyof typeof Const.EquipType;

export interface EquipEntry {
  ID: number;
  type: EquipKind;
  /** Whether the details of this item are shown. */
  select: boolean;
  equip: boolean;
}

/** A weapon or a piece of armor in its list. */
@component("personal_equip_item")
export class PersonalEquipItem extends BaseView {
  static readonly resPath = "prefab/hall/personal/role/personal_equip_item";

  @ncg("item") holder: Node;
  @ncg("select") selection: Node;
  @ncg("redpoint") redpoint: Node;
  private itemId = 0;
  private kind: EquipKind = "weapon";

  override onLoad() {
    super.onLoad();
    this.selection.active = false;
    Notifier.listen(GameEventType.SELECT_EQUIP_ITEM, this.onSelected, this);
    Notifier.listen(GameEventType.GAME_DATA_GOODS, this.refresh, this);
  }

  initData({ ID, type, select }: EquipEntry) {
    this.itemId = ID;
    this.kind = type;
    this.selection.active = false;
    if (select) this.onClickSelect();
    this.refresh();
  }

  getItemID() {
    return this.itemId;
  }

  @ccg("btn")
  onClickSelect() {
    if (!this.selection.active) Notifier.trigger(GameEventType.SELECT_EQUIP_ITEM, this.itemId);
  }

  private onSelected(itemId: number) {
    this.selection.active = itemId === this.itemId;
  }

  private refresh() {
    if (!this.itemId) return;
    showItemWithLevel(this.holder, this.itemId, GameDataEquip.getBagInfoById(this.itemId), "goods_item");
    this.redpoint.active = this.isBetter;
  }

  /** Whether this is the player's best weapon or armor, and better than the one they wear. */
  private get isBetter() {
    const isWeapon = this.kind === "weapon";
    const badge = isWeapon ? RedDotKey.WeaponBatter : RedDotKey.ArmorBatter;
    const best = isWeapon ? GameDataEquip.getMaxWeapon() : GameDataEquip.getMaxArmor();
    return Boolean(RedDotSystem.getInstance().getRedDot(badge)) && best === this.itemId;
  }
}
