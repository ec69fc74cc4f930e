import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { showItemImages } from "#scripts/commons/goods/item_images";
import { GameDataManager } from "#scripts/commons/start/gamedata_manager";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";

export type Merger = readonly [itemId: number, next: number, count: number];

/**
 * An item at its highest level, the copies of it that are left, and the better item into which the other
 * copies were merged.
 */
@component("items_syn_item")
export class ItemsSynItem extends BaseComponent {
  @ncg({ list: "[from,into].quality:spr" }) qualities: Sprite[];
  @ncg({ list: "[from,into].icon:spr" }) icons: Sprite[];
  @ncg("into.count:lab") countLabel: Label;
  @ncg({ path: "copies", type: "ProgressBar" }) copiesBar: ProgressBar;
  @ncg("copies.text:lab") copiesLabel: Label;

  initData([itemId, nextId, count]: Merger) {
    this.initParse();
    for (const [index, id] of [itemId, nextId].entries())
      showItemImages(this.qualities[index], this.icons[index], id);
    this.countLabel.text = `x${count}`;
    const manager = GameDataManager.getGoodsTypeModel(itemId);
    const { Level = 1, Count = 0 } = manager?.getBagInfoById(itemId) ?? {};
    const needed = GameDataGoods.getUpgradeByLevel(itemId, Level);
    this.copiesBar.progress = Count / needed;
    this.copiesLabel.text = `${Count}/${needed}`;
  }
}
