import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { Label } from "#engine/widgets/label";
import type { RichText } from "#engine/widgets/rich_text";
import { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { type Product, ShopData } from "#scripts/commons/shop/shop_data";
import { ConfigLoad } from "#scripts/game_data/config_load";
import type { Purchase } from "#scripts/global/definitions/event_payloads";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { withOutline } from "#scripts/global/definitions/with_outline";
import { GiftCommonItem } from "#scripts/global/items/gift_common_item";
import { parseReward } from "#scripts/global/items/reward_entry";
import gamedata_time_limit, { type Offer } from "./gamedata_time_limit";
import { getGlowColor, getOfferImagePath, getOfferItemId, IMAGE_FOLDER, OfferKind } from "./offer_images";

/** Maximum number of rewards that leave room for the price beside them. */
const MAX_REWARDS_BESIDE_PRICE = 4;
const nodePositions = {
  few: { price: [210, -84], time: [210, -15] },
  many: { price: [0, -100], time: [0, -30] },
} as const;

function setPosition(node: Node, [x, y]: readonly [number, number]) {
  node.x = x;
  node.y = y;
}

/** One limited offer with the time left. */
@component("time_limit_item")
export class TimeLimitItem extends BaseComponent {
  static readonly resPath = "prefab/hall/time_limit/time_limit_item";
  static override readonly values = ["itemPre", "bItemPre"];

  @ncg("bg:spr") background: Sprite;
  @ncg("title.name:ric") nameText: RichText;
  @ncg("small_item_view") smallView: Node;
  @ncg("two_item_view") twoView: Node;
  @ncg("big_item_view") bigView: Node;
  @ncg("spr_view:spr") image: Sprite;
  @ncg("debris:spr") fragment: Sprite;
  @ncg("mask") mask: Node;
  @ncg("time") timeGroup: Node;
  @ncg("time.layout.time:lab") time: Label;
  @ncg("btn_buy") buyButton: Node;
  @ncg("btn_buy.face.price:lab") price: Label;
  @ncg("rebates") rebates: Node;
  @ncg("rebates.:lab") rebate: Label;
  @ncg("glow") glow: Node;
  @ncg("ani_light_star") rays: Node;
  declare itemPre: Prefab;
  declare bItemPre: Prefab;
  private product: Product | undefined = undefined;
  private endTime = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.RECHARGE_SUCCESS, this.onPurchase, this);
    this.schedule(this.updateTime, 1);
  }

  init({ ProductId, ExpireTime }: Offer) {
    const product = ShopData.getProductInfo(ProductId);
    this.endTime = ExpireTime;
    this.product = product;
    if (!product) return;
    GF.setTexture(this.background, IMAGE_FOLDER + product.pic);
    const { price, time } =
      product.content.length > MAX_REWARDS_BESIDE_PRICE ? nodePositions.many : nodePositions.few;
    setPosition(this.buyButton, price);
    setPosition(this.timeGroup, time);
    this.showName(product);
    this.showTime();
    this.rebates.active = Boolean(product.rebate);
    this.rebate.text = product.rebate.replace("\\n", "\n");
    this.showImage(product);
    this.showRewards(product.content);
    this.price.text = ShopData.getProductShowPrice(product);
  }

  showMask(isShown: boolean) {
    if (this.isAlive) this.mask.active = isShown;
  }

  close() {
    this.node.destroy();
  }

  @ccg("btn_buy")
  onClickBuy() {
    if (this.product) GF.gamePay(this.product);
  }

  private showName({ productId, displayName, cycle_count: maxCount }: Product) {
    const bought = maxCount > 1 ? `(${ShopData.getProductBuyCount(productId)}/${maxCount})` : "";
    this.nameText.text = withOutline(displayName + bought);
  }

  private showImage(product: Product) {
    const row = gamedata_time_limit.getLimitCfg(product.productId);
    const isFragments = !product.spineID && row?.type === OfferKind.Fragments;
    GF.setTexture(this.image, getOfferImagePath(product, row));
    this.rays.active = !product.spineID;
    this.glow.active = Boolean(product.spineID) || isFragments;
    for (const node of this.glow.children) {
      const sprite = node.getComponent(Sprite);
      if (sprite) sprite.color = getGlowColor(product);
    }
    this.fragment.node.active = isFragments;
    const gloop = isFragments && row && ConfigLoad.GloopHandBookData.getDataByItemId(getOfferItemId(row));
    if (gloop) GF.setTexture(this.fragment, GF.getLocalItemPath(gloop.fragmentID));
  }

  private showRewards(content: readonly string[]) {
    const { smallView, twoView, bigView } = this;
    const isFew = content.length < MAX_REWARDS_BESIDE_PRICE;
    const view = isFew ? twoView : content.length === MAX_REWARDS_BESIDE_PRICE ? smallView : bigView;
    for (const other of [smallView, twoView, bigView]) other.active = other === view;
    for (const [index, entry] of content.entries()) {
      const cell =
        view.children[index] ?? view.addChild(UIUtils.instantiate(isFew ? this.bItemPre : this.itemPre));
      cell.active = true;
      const { item, count = 1 } = parseReward(entry);
      (cell.getComponent(GiftCommonItem) ?? cell.addComponent(GiftCommonItem)).init(Number(item), count);
    }
    for (const spare of view.children.slice(content.length)) spare.active = false;
  }

  private showTime() {
    this.time.text = TimeUtils.getFormatTime5(ServerTime.getDisSeconds(this.endTime));
  }

  private updateTime() {
    if (!this.endTime) return;
    if (ServerTime.getDisSeconds(this.endTime) > 0) {
      this.showTime();
      return;
    }
    this.time.text = "";
    this.close();
  }

  private onPurchase({ ProductId }: Purchase) {
    if (ProductId === this.product?.productId) this.close();
  }
}
