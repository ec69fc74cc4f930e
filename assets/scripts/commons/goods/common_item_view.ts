import { component } from "#engine/component";
import type { TouchEvent } from "#engine/touch";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { GameDataManager } from "#scripts/commons/start/gamedata_manager";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { Const } from "#scripts/global/definitions/const2";
import { COIN_ID } from "#scripts/global/definitions/currencies";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { ABBREVIATE_FROM, Util } from "#scripts/global/definitions/util";

/** Shows how many of an item the player has. Screens bind it with `{ itemId }` as its parameters. */
@component("common_item_view")
export class CommonItemView extends BaseView {
  @ncg({ path: "num", type: "Label" }) lblNum: Label;
  @ncg({ path: "spr_item", type: "Sprite" }) sprItem: Sprite;
  itemId = 0;
  /** Whether to show the item's image. False if the prefab already shows one. */
  isUpdateItemIcon = true;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onCountChanged, this);
    Notifier.listen(GameEventType.GAME_DATA_COIN_PANEL_CHANGE, this.onCoinsChanged, this);
    // Show the item right away if the prefab names one.
    if (this.itemId) this.initParams(this);
  }

  override _initParams(params: Record<string, unknown>) {
    super._initParams(params);
    this.initParams(params as { itemId: number; isUpdateItemIcon?: boolean });
  }

  initParams({
    itemId,
    isUpdateItemIcon = this.isUpdateItemIcon,
  }: {
    itemId: number;
    isUpdateItemIcon?: boolean;
  }) {
    // Bind the nodes first, because screens may call this before `onLoad`.
    this.initParse();
    this.itemId = itemId;
    this.isUpdateItemIcon = isUpdateItemIcon;
    const isUsed = itemId !== Const.ITEMS.TokenCoin || Boolean(UserInfo.showTokenPay);
    const holder = this.sprItem.node.parent;
    if (holder) holder.active = isUsed;
    if (!isUsed) return;
    if (isUpdateItemIcon) GF.setTexture(this.sprItem, GF.getLocalItemPath(itemId));
    this.showCount();
  }

  getIconNode() {
    return this.sprItem.node;
  }

  getIconWorldPos() {
    return this.sprItem.node.worldPosition;
  }

  /** Shows the item's details. Buttons on the counter, such as a plus, handle their own taps. */
  onClickRootNode({ target }: TouchEvent) {
    if (target === this.node) GameDataManager.clickItemIntroduce(this.itemId, this.getIconNode());
  }

  private onCountChanged(change?: { itemId: number }) {
    if (!change || change.itemId === this.itemId) this.showCount();
  }

  /** Updates the coins, including those won and spent since the last update from the server. */
  private onCoinsChanged() {
    if (this.itemId === COIN_ID) this.showCount();
  }

  private showCount() {
    if (!this.itemId) return;
    const isCoin = this.itemId === COIN_ID;
    const count = isCoin ? GameDataPlayer.getCoinShowItemCount() : GameDataPlayer.getItemCount(this.itemId);
    this.lblNum.text = Util.formatNumber(count, ABBREVIATE_FROM);
  }
}
