import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { showItemWithLevel } from "./goods_cell";
import type { WornGoods } from "./worn_goods";

/** An item in the list of its kind, with its copies and whether it is worn. */
export abstract class WornItem extends BaseComponent {
  protected abstract readonly goods: WornGoods;

  @ncg("tile.icon") holder: Node;
  @ncg("tile.worn") worn: Node;
  @ncg({ path: "copies", type: "ProgressBar" }) copiesBar: ProgressBar;
  @ncg("copies.text:lab") copiesLabel: Label;
  @ncg("raise") upgradeIcon: Node;
  @ncg("btn_equip") wearButton: Node;
  @ncg({ path: "btn_equip", type: "Button" }) button: Button;
  @ncg("btn_equip.up") equipIcon: Node;
  @ncg("btn_equip.down") unequipIcon: Node;
  private itemId = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_GOODS, this.refresh, this);
  }

  override onEnable() {
    super.onEnable();
    this.refresh();
  }

  initData(itemId: number) {
    this.itemId = itemId;
    this.refresh();
  }

  getItemID() {
    return this.itemId;
  }

  @ccg("tile")
  onClickTile() {
    openWindow("items_detail_window", { item: this.itemId, showBtn: true });
  }

  @ccg("btn_equip")
  onClickWear() {
    if (this.worn.active) this.goods.unloadItem(this.itemId);
    else this.goods.selectItemEquip(this.itemId);
  }

  private refresh() {
    const { goods, itemId } = this;
    if (!itemId || !this.node.activeInHierarchy) return;
    const ownedItem = goods.getBagInfoById(itemId);
    const { Level = 1, Count = 0 } = ownedItem ?? {};
    const neededCount = goods.getUpgradeByLevel(itemId, Level);
    showItemWithLevel(this.holder, itemId, ownedItem);
    this.copiesBar.node.active = ownedItem !== undefined;
    this.copiesBar.progress = Count / neededCount;
    this.copiesLabel.text = `${Count}/${neededCount}`;
    this.upgradeIcon.active = goods.isGoodsCanUpgrade(ownedItem);
    this.worn.active = goods.isBattleById(itemId);
    this.wearButton.active = ownedItem !== undefined;
    this.button.actionKey = this.worn.active;
    this.equipIcon.active = !this.worn.active;
    this.unequipIcon.active = this.worn.active;
  }
}
