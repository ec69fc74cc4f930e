import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { GAEvent, GAPropValue } from "#scripts/client_core/reports/ga_event";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import type { StoreProduct } from "./account_operations";
import { callHost } from "./and_bridge";
import { AndRealName, isZero } from "./and_real_name";
import { readPrice } from "./store_price";
import { UserInfo } from "./user_info";

const PRODUCTS_KEY = "allProductDetail";

/** A product as offered by the store of the player's country. */
interface ProductDetail {
  ourProductId: string;
  price: string;
}

const refuse = (content: string) =>
  core.UIUtils.msgBox({ title: "提示", content, btns: [{ content: "确 认" }] });

function loadStoredProducts(): ProductDetail[] | undefined {
  try {
    const list = JSON.parse(core.Storage.getItem(PRODUCTS_KEY, ""));
    return Array.isArray(list) ? list : undefined;
  } catch {
    return undefined;
  }
}

/** Purchases in the phone's store. The game server is notified of them separately, and delivers the items. */
export abstract class AndPayment extends AndRealName {
  private _localProductDetail: ProductDetail[] | undefined;

  override createOrder(product: StoreProduct, extra?: { extraProdId?: string }) {
    if (SystemInfo.surveySwitch) {
      if (this.limitCharge) return void refuse(this.limitChargeStr);
      if (this.isBeyondLimit(product)) return void refuse("您的充值超过了限额");
    }
    if (this.getPayingState()) return;
    this.changePayingState();
    const { productId } = product;
    const price = String(SystemInfo.useUSDollar ? product.us_price : product.price);
    const name = core.I18N.getCfgString(product.displayName).trimEnd();
    callHost("getPayReq", productId, price, name, 1, extra?.extraProdId, `roleId:${UserInfo.roleId ?? ""}`);
    GALog.ga(GAEvent.c_gift, { productId, name, stage: GAPropValue.start });
  }

  /** Lets the player choose how to pay. Called if the store offers several ways. */
  onSelectPayType(types: Record<string, string>) {
    Log.d("支付类型===>", JSON.stringify(types));
    Notifier.trigger(FrameEvent.VIEW_EVENT, { action: "show", name: "native_select_pay", param: types });
  }

  override setPayType(type: string) {
    Log.d("选择支付类型===>", type);
    callHost("setPayType", type);
  }

  override onPayResponse({ errCode, errStr }: { errCode: number | string; errStr?: string }) {
    // Logged as an error, because only errors are printed outside debug mode.
    Log.e("onPayResult", "payInfo", errCode);
    if (!isZero(errCode)) return this.onPayFail(errStr);
    try {
      this.onPaySuccess(errStr);
    } catch (error) {
      Log.e("pay", "onPayResult() getError e=", error);
      this.onPayFail(errStr);
    }
  }

  override onPaySuccess(text?: string) {
    this.endPayment(text);
  }

  override onPayFail(text?: string) {
    this.endPayment(text);
  }

  override queryProductsDetail() {
    Log.d("queryProductsDetail");
    if (this._localProductDetail) return;
    Log.d("call queryProductsDetail");
    callHost("queryAllProductDetail");
  }

  override onQueryAllProductDetails(list?: ProductDetail[]) {
    if (list?.length) core.Storage.setItem(PRODUCTS_KEY, JSON.stringify(list));
    // Without a response from the store, show the prices of the last session.
    this._localProductDetail = list?.length ? list : loadStoredProducts();
  }

  override getProductDetailByProductId(id: string) {
    const detail = this._localProductDetail?.find(({ ourProductId }) => ourProductId === id);
    // The store may list a product without a price.
    return detail?.price ? readPrice(detail.price) : undefined;
  }

  postPurchaseEvent({ prodPrice, prodId }: { prodPrice: string; prodId: string }) {
    callHost("postPurchaseEvent", prodPrice, prodId, "", "1", "", "android");
  }

  private isBeyondLimit({ price }: StoreProduct) {
    // Round to whole cents, because 1.1 * 100 is slightly more than 110.
    const cents = Math.round(100 * Number(price));
    const { pay_limit = cents, remaining_charge = cents } = this.surveyInfo ?? {};
    return cents > pay_limit || cents > remaining_charge;
  }

  private endPayment(text?: string) {
    this.payingState = 0;
    if (text) core.UIUtils.showTip(text);
  }
}
