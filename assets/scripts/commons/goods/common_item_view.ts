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
import { Const } from "#scripts/global/facts/const2";
import { GameEventType } from "#scripts/global/facts/game_event";
import { GF } from "#scripts/global/facts/global_functions";
import { Util } from "#scripts/global/facts/util";

/** Smaller counts are written out. */
const SHORTENED_FROM = 10_000;

const COIN = Const.ITEMS.item_11011002;

/** Tells how many of an item the player has. Screens bind it with `{ itemId }` as its parameters. */
@component("common_item_view")
export class CommonItemView extends BaseView {
  @ncg({ path: "num", type: "Label" }) lblNum: Label;
  @ncg({ path: "spr_item", type: "Sprite" }) sprItem: Sprite;
  itemId = 0;
  /** Off where the prefab has a picture of its own. */
  isUpdateItemIcon = true;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onCountChanged, this);
    Notifier.listen(GameEventType.GAME_DATA_COIN_PANEL_CHANGE, this.onCoinsChanged, this);
    // A prefab may have named the item already.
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
    // A screen may hand them over before this one has loaded.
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

  /** What stands on the counter, such as a plus, has a tap of its own. */
  onClickRootNode({ target }: TouchEvent) {
    if (target === this.node) GameDataManager.clickItemIntroduce(this.itemId, this.getIconNode());
  }

  private onCountChanged(change?: { itemId: number }) {
    if (!change || change.itemId === this.itemId) this.showCount();
  }

  /** The coins won and spent since the server last told of them. */
  private onCoinsChanged() {
    if (this.itemId === COIN) this.showCount();
  }

  private showCount() {
    if (!this.itemId) return;
    const isCoin = this.itemId === COIN;
    const count = isCoin ? GameDataPlayer.getCoinShowItemCount() : GameDataPlayer.getItemCount(this.itemId);
    this.lblNum.text = Util.formatNumber(count, SHORTENED_FROM);
  }
}
