import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { EventName } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import GameView from "#scripts/client_core/screens/game_view";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { showBadges } from "#scripts/commons/badges/badges";
import { showItems } from "#scripts/commons/goods/show_items";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { openWindow } from "#scripts/global/windows/open_window";
import type { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import type { WornGoods } from "./worn_goods";
import type { WornSlot } from "./worn_slot";

const ITEMS_PER_ROW = 5;
/** Seconds until the list is filled, so that the tutorial can find its target in it. */
const FILL_SECONDS = 1;

/** A tab of the personal screen, with slots above and all items for them below. */
export abstract class WornTab extends GameView {
  protected abstract readonly goods: WornGoods;
  protected abstract readonly choosingEvent: EventName<[choosing: boolean]>;
  protected abstract readonly badgeKeys: { enhance: string; wearBest: string };
  abstract list: CommonTableView;
  abstract slots: WornSlot[];
  abstract selectItem: Node;
  abstract cancelButton: Node;
  abstract enhanceButton: Button;
  abstract enhanceBadge: Node;
  abstract wearBestButton: Button;
  abstract wearBestBadge: Node;
  abstract bonusLabel: Label;
  /** Whether the player is choosing a slot for an item. The item is then shown in place of the list. */
  protected isChoosing = false;
  /** Whether the player has requested an upgrade of all items. */
  private isBulk = false;

  override onLoad() {
    super.onLoad();
    const { enhance, wearBest } = this.badgeKeys;
    showBadges({ [enhance]: this.enhanceBadge, [wearBest]: this.wearBestBadge });
    Notifier.listen(this.choosingEvent, this.showChoosing, this);
    Notifier.listen(GameEventType.GAME_DATA_GOODS, this.refresh, this);
    // Refresh when something is unlocked, because the fight continues behind this page and may unlock slots.
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.refresh, this);
    this.list.createCellListByData(GF.getTableViewList(this.goods.allIds, ITEMS_PER_ROW));
  }

  override onEnable() {
    super.onEnable();
    this.isBulk = false;
    this.goods.stopChoosing();
    this.refresh();
    this.scheduleOnce(() => Notifier.trigger(GameEventType.GUIDE_TRY_START), FILL_SECONDS);
  }

  protected enhanceAll() {
    this.isBulk = true;
    this.goods.upgradeItem(0);
  }

  /** Called for all responses with new levels, no matter which screen has requested them. */
  protected onUpgraded(response: ResponseFields<typeof ClientProtocols.SkillUpgrade>) {
    if (!response.Update || (SystemInfo.checkEnhanceAll && !this.isBulk)) return;
    this.isBulk = false;
    openWindow("items_upgrade_window", response);
  }

  protected updateWearBestButton() {
    this.wearBestButton.node.active = !this.isChoosing;
    this.wearBestButton.interactable = this.goods.canOneKeyWear();
  }

  private showChoosing(isChoosing: boolean) {
    this.isChoosing = isChoosing;
    this.selectItem.active = isChoosing;
    this.cancelButton.active = isChoosing;
    this.enhanceButton.node.active = !isChoosing;
    this.list.node.active = !isChoosing;
    for (const slot of this.slots) slot.setChoosing(isChoosing);
    this.updateWearBestButton();
    if (!isChoosing) return;
    showItems(this.selectItem, { item: this.goods.selectID ?? 0, count: 0 }, { noClick: true });
  }

  private refresh() {
    const { goods } = this;
    if (!this.node.activeInHierarchy) return;
    for (const [index, slot] of this.slots.entries())
      slot.initData(index + 1, goods.worn.get(index + 1) || null);
    this.bonusLabel.text = `i18n_933(${Util.formatNumber(100 * goods.getAllOwnAdd())})`;
    this.enhanceButton.interactable = goods.isBagUpgradeGoods();
    this.updateWearBestButton();
  }
}
