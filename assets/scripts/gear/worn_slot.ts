import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { showItemImages } from "#scripts/commons/goods/item_images";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import type { WornGoods } from "./worn_goods";

/** Message if no item is left for the slot. */
const NOTHING_LEFT_TEXT = "i18n_31090001";

const PULSE_TAG = "pulse";
/** Duration of half a pulse, in seconds. */
const HALF_PULSE_SECONDS = 0.45;
const MIN_OPACITY = 90;

/** A numbered slot with the item that the player wears in it. */
export abstract class WornSlot extends BaseComponent {
  protected abstract readonly goods: WornGoods;

  @ncg("empty") empty: Node;
  @ncg("filled") filledSlot: Node;
  @ncg("filled.quality:spr") quality: Sprite;
  @ncg("filled.icon:spr") icon: Sprite;
  @ncg("filled.level:lab") levelLabel: Label;
  @ncg("lock") lock: Node;
  @ncg("choose") highlight: Node;
  private slot = 0;
  private itemId = 0;

  initData(slot: number, itemId: number | null) {
    this.initParse();
    this.slot = slot;
    this.itemId = itemId ?? 0;
    const isOpen = this.goods.isSlotUnlock(slot);
    this.lock.active = !isOpen;
    this.empty.active = isOpen && !itemId;
    this.filledSlot.active = isOpen && Boolean(itemId);
    if (!itemId) return;
    showItemImages(this.quality, this.icon, itemId);
    this.levelLabel.text = this.goods.getBagInfoById(itemId)?.Level ?? 1;
  }

  /** Highlights the slot while the player has to choose one. */
  setChoosing(isChoosing: boolean) {
    const isOffered = isChoosing && !this.lock.active;
    this.highlight.active = isOffered;
    tweens.stopTag(PULSE_TAG, this.highlight);
    if (!isOffered) return;
    const pulse = tween(this.highlight)
      .to(HALF_PULSE_SECONDS, { opacity: MIN_OPACITY })
      .to(HALF_PULSE_SECONDS, { opacity: 255 });
    tween(this.highlight).withTag(PULSE_TAG).forever(pulse).start();
  }

  @ccg("btn_select")
  onClickSelect() {
    const { goods, slot, itemId } = this;
    if (this.lock.active) GF.showTip(goods.getLockDes(slot));
    else if (this.highlight.active) goods.wearSelectedItem(slot);
    else if (itemId) openWindow("items_detail_window", { item: itemId, showBtn: true });
    else if (!goods.wearBestItem(slot)) GF.showTip(NOTHING_LEFT_TEXT);
  }
}
