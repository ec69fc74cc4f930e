import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { showItemImages } from "#scripts/commons/goods/item_images";

export type LevelGain = readonly [itemId: number, before: number, now: number];

/** An item with its old and its new level. */
@component("items_upgrade_item")
export class ItemsUpgradeItem extends BaseComponent {
  @ncg("quality:spr") quality: Sprite;
  @ncg("icon:spr") icon: Sprite;
  @ncg("levels.level1:lab") oldLevelLabel: Label;
  @ncg("levels.level2:lab") newLevelLabel: Label;

  initData([itemId, before, now]: LevelGain) {
    this.initParse();
    showItemImages(this.quality, this.icon, itemId);
    this.oldLevelLabel.text = before;
    this.newLevelLabel.text = now;
  }
}
