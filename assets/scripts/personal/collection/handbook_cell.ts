import { type ComponentName, component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { RichText } from "#engine/widgets/rich_text";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { SystemLock } from "#scripts/game_data/systemLock";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { withOutline } from "#scripts/global/definitions/with_outline";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { type CollectionUnit, GameDataHandbook } from "./gamedata_handbook";
import type { HandbookItem } from "./handbook_item";
import "./handbook_item";

/** A unit of the collection book: its items, its bonus, and the button that raises it. */
@component("handbook_cell")
export class HandbookCell extends BaseView {
  static override readonly values = [...BaseView.values, "item_prefab"];

  @ncg("content") contentNode: Node;
  @ncg("lock") lockNode: Node;
  @ncg("lock.lock_icon") lockIcon: Node;
  @ncg("lock.unlock:lab") unlockL: Label;
  @ncg({ path: "btn_enhance", type: "Button" }) btnEnhance: Button;
  @ncg("btn_enhance.title:lab") enhanceLab: Label;
  @ncg("btn_enhance.redpoint") redPoint: Node;
  @ncg("up_arrow") upNode: Node;
  @ncg("name:lab") nameLab: Label;
  @ncg({ path: "add_content.des:lab", type: "RichText" }) addLab: RichText;
  /** Prefab of an item of the unit, set by the prefab of the page. */
  declare item_prefab: Prefab;
  data: CollectionUnit | undefined = undefined;
  /** Number of levels that the button adds now. */
  canUpLevel = 0;
  scroll: CommonTableView | undefined = undefined;
  protected readonly itemName: ComponentName = "handbook_item";

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_HANDBOOK, this.redraw, this);
  }

  override onEnable() {
    super.onEnable();
    this.redraw();
  }

  updateView(_index: number, data: CollectionUnit, scroll: CommonTableView) {
    this.data = data;
    this.scroll = scroll;
    this.redraw();
  }

  @ccg("btn_enhance")
  onClickUp() {
    if (!this.data || this.canUpLevel < 1) return;
    GameDataHandbook.upgradeItem(this.data.ID);
    // Don't limit how often the sound plays, so that two quick taps make two sounds.
    AudioHelper.playEffect(Const.Music.Intensify, 1, false);
  }

  private redraw() {
    const { data } = this;
    if (!data || !this.node.activeInHierarchy) return;
    const isOpen = !data.Unlock || SystemLock.isUnlock(data.Unlock);
    const isComplete = GameDataHandbook.isItemUnlock(data.ID);
    const level = GameDataHandbook.getBagInfo(data.ID)?.UnitLevel || 0;
    this.canUpLevel = isOpen && isComplete ? GameDataHandbook.canUpItem(data.ID) : 0;

    this.unlockL.text = isOpen ? "" : SystemLock.getDesc(data.Unlock);
    this.lockIcon.active = !isOpen;
    this.lockNode.active = !isOpen || !isComplete;
    const isMaxLevel = level >= data.maxLevel;
    this.nameLab.text = `${data.unitName} i18n_748(${level})${isMaxLevel ? "(i18n_8000744)" : ""}`;
    this.showItems(data);
    this.showBonus(data.ID, level);
    this.showButton(isMaxLevel);
  }

  private showItems(data: CollectionUnit) {
    const { children } = this.contentNode;
    for (const unusedNode of children.slice(data.unitItems.length)) unusedNode.active = false;
    for (const [index, item] of data.unitItems.entries()) {
      const node = children[index] ?? this.contentNode.addChild(GF.instantiate(this.item_prefab));
      node.active = true;
      const itemView = GF.addScriptComponent(node, this.itemName) as HandbookItem;
      itemView.initData(item, data, this.canUpLevel);
    }
  }

  private showBonus(id: number, level: number) {
    const gain = this.canUpLevel > 0 ? GameDataHandbook.dealAddNum(id, this.canUpLevel) : "";
    const currentBonus = `<color=#ffffff>${GameDataHandbook.getAddByID(id, level)}</color>`;
    this.addLab.text = withOutline(gain ? `${currentBonus} <color=#00ff00>${gain}</color>` : currentBonus);
  }

  private showButton(isMaxLevel: boolean) {
    const isReady = this.canUpLevel > 0;
    this.btnEnhance.node.active = !isMaxLevel;
    this.upNode.active = !isMaxLevel && isReady;
    this.redPoint.active = isReady;
    GF.setNodeGray(this.btnEnhance.node, !isReady);
    GF.setNodeGray(this.enhanceLab.node, !isReady);
  }
}
