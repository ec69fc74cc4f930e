import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { I18N } from "#scripts/client_core/texts/i18n";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { SystemLock } from "#scripts/game_data/systemLock";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { openNamedWindow } from "#scripts/global/windows/open_window";
import { readPurchase } from "#scripts/protocol/chat_contents";
import { ChatMgr } from "../gamedata_chat";
import { ChatTypeCardBase } from "./chat_type_card_base";

const BOUGHT_TEXT = "i18n_845";
const ALREADY_BOUGHT_TEXT = "i18n_846";
const UNKNOWN_TEXT = "test config";

/** A player's purchase, announced in the chat. */
@component("chat_type_charge_base")
export class ChatTypeChargeBase extends ChatTypeCardBase {
  @ncg("content.buy") buyNode: Node;
  @ncg({ path: "content.icon", type: "Sprite" }) productIcon: Sprite;

  override setContent() {
    const { productId } = this;
    const row = this.notice;
    const name = I18N.getCfgString(ShopData.getProductInfo(productId)?.displayName ?? UNKNOWN_TEXT);
    const text = row ? I18N.getCfgString(row.Desc).replace("string", () => name) : "";
    this.delContent(text || (productId && I18N.getCfgString(BOUGHT_TEXT).replace("%s", () => name)), false);
    const isOnSale =
      row !== undefined && SystemLock.isUnlock(row.unlock) && ShopData.canBuyProduct(productId);
    this.showButton(this.buyNode, isOnSale, row?.GotoWeb ?? "");
    GF.setSpriteFrame(this.productIcon, undefined);
    if (productId) GF.setTexture(this.productIcon, Const.ProductIcon + productId);
  }

  private get productId() {
    return readPurchase(this.data.commonPart?.content ?? "")?.productId ?? "";
  }

  private get notice() {
    return this.productId ? ChatMgr.getChatProductCfg(this.productId) : undefined;
  }

  @ccg("content.buy")
  override onClickBut() {
    const { notice } = this;
    if (!notice) return;
    if (ShopData.canBuyProduct(this.productId))
      openNamedWindow(notice.GotoWeb, { jumpData: notice.jumpdata });
    else GF.showTip(ALREADY_BOUGHT_TEXT);
  }
}

@component("chat_type_my_charge")
export class ChatTypeMyCharge extends ChatTypeChargeBase {
  override isMe = true;
}

@component("chat_type_other_charge")
export class ChatTypeOtherCharge extends ChatTypeChargeBase {}
