import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { showGoods } from "./goods_cell";
import type { WornGoods } from "./worn_goods";

/** An item in the list of its kind, with its copies and whether it is worn. */
export abstract class WornItem extends BaseComponent {
  protected abstract readonly goods: WornGoods;

  @ncg("tile.icon") holder: Node;
  @ncg("tile.worn") worn: Node;
  @ncg({ path: "copies", type: "ProgressBar" }) copies: ProgressBar;
  @ncg("copies.text:lab") copiesLabel: Label;
  @ncg("raise") raise: Node;
  @ncg("btn_equip") wearButton: Node;
  @ncg({ path: "btn_equip", type: "Button" }) button: Button;
  @ncg("btn_equip.up") putOn: Node;
  @ncg("btn_equip.down") takeOff: Node;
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
    const ownedGoods = goods.getBagInfoById(itemId);
    const { Level = 1, Count = 0 } = ownedGoods ?? {};
    const needed = goods.getUpgradeByLevel(itemId, Level);
    showGoods(this.holder, itemId, ownedGoods);
    this.copies.node.active = ownedGoods !== undefined;
    this.copies.progress = Count / needed;
    this.copiesLabel.text = `${Count}/${needed}`;
    this.raise.active = goods.isGoodsCanUpgrade(ownedGoods);
    this.worn.active = goods.isBattleById(itemId);
    this.wearButton.active = ownedGoods !== undefined;
    this.button.actionKey = this.worn.active;
    this.putOn.active = !this.worn.active;
    this.takeOff.active = this.worn.active;
  }
}
