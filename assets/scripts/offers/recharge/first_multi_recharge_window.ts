import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GAEvent } from "#scripts/client_core/reports/ga_event";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { gamedata_first_multi_recharge } from "#scripts/commons/shop/gamedata_first_multi_recharge";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { claim } from "#scripts/game_data/claim";
import type { Purchase } from "#scripts/global/definitions/event_payloads";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { BreatheAnim } from "#scripts/global/widgets/breathe_anim";
import { addRays } from "#scripts/global/widgets/rays";
import { FirstMultiRechargeItem } from "./first_multi_recharge_item";
import { getLimitText } from "./limit_text";

const Tiers = gamedata_first_multi_recharge;

const getButtonImages = (color: string) => {
  const up = `images/kit/button_${color}`;
  return { up, down: `${up}_down` };
};
const buttonImages = { buy: getButtonImages("orange"), claim: getButtonImages("green") };

/** The first recharge in three tiers, with a tab for each. */
@component("first_multi_recharge_window")
export class FirstMultiRechargeWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/first_recharge/first_multi_recharge_window";

  override mask = 204;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg({ list: "windowNode.multi_tog.tog[1-3]", type: "Node" }) tabs: Node[];
  @ncg({ list: "windowNode.show.ui_shouchong[0-3]", type: "Node" }) tierImages: Node[];
  @ncg("windowNode.rebate") rebate: Node;
  @ncg("windowNode.limit:lab") limit: Label;
  @ncg("windowNode.buy:but") button: Button;
  @ncg("windowNode.buy:but.face.label:lab") buttonText: Label;
  @ncg({
    path: "windowNode.first_multi_recharge_item",
    comp: FirstMultiRechargeItem,
    type: FirstMultiRechargeItem,
  })
  dayRewards: FirstMultiRechargeItem;
  private selectedTier = 0;
  private openCount = 0;

  override onLoad() {
    super.onLoad();
    for (const [index, image] of this.tierImages.entries())
      if (index > 0 || !SystemInfo.firstShowPNG) animateImage(image);
    this.selectFirstTab();
    this.redraw();
    Notifier.listen(GameEventType.RECHARGE_SUCCESS, this.onPurchase, this);
    Notifier.listen(GameEventType.MULTI_REWARDS_CHANGE, this.refresh, this);
  }

  override onShow() {
    GALog.ga(GAEvent.c_first_multi_recharge, { count: this.openCount++ });
    // The open tab counts as visited without a tap.
    Tiers.markVisited(this.productId);
  }

  @ccg([
    { node: "windowNode.multi_tog.tog1", customEventData: 0 },
    { node: "windowNode.multi_tog.tog2", customEventData: 1 },
    { node: "windowNode.multi_tog.tog3", customEventData: 2 },
  ])
  onClickTab(_event: unknown, tier: number) {
    this.selectedTier = tier;
    // Marking the tab as visited also redraws the window.
    Tiers.markVisited(this.products[tier]);
  }

  @ccg("windowNode.buy:but")
  onClickBuy() {
    const product = ShopData.getProductInfo(this.productId);
    if (product && ShopData.canBuyProduct(this.productId)) GF.gamePay(product);
    else void claim("Get_All_Muilt_Recharge_Rewards");
  }

  @ccg("windowNode.close:but")
  onClickClose() {
    this.close();
  }

  private get products() {
    return Tiers.getMultiFirRechargeProducts();
  }

  private get productId() {
    return this.products[this.selectedTier] ?? "";
  }

  /**
   * Shows a tab for each tier that has something left to buy or to claim. Selects the lowest of these tiers,
   * or the one that a victory has unlocked last.
   */
  private selectFirstTab() {
    for (const [tier, productId] of [...this.products.entries()].reverse()) {
      if (!Tiers.getReceiveDays(productId)) continue;
      this.tabs[tier].active = Tiers.CanGet(productId) || ShopData.canBuyProduct(productId);
      if (this.tabs[tier].active) this.selectedTier = tier;
    }
    if (Tiers.index > 0 && this.tabs[Tiers.index]?.active) this.selectedTier = Tiers.index;
  }

  private onPurchase(purchase: Purchase) {
    // No message is needed, because the button now claims the rewards instead of selling them.
    if (this.isShow && purchase.ProductId === this.productId) purchase.show = () => {};
    this.refresh();
  }

  /** Redraws the window. A tab with nothing left stays visible until the window closes. */
  private refresh() {
    for (const [tier, productId] of this.products.entries())
      if (Tiers.getReceiveDays(productId) && Tiers.CanGet(productId)) this.tabs[tier].active = true;
    this.redraw();
  }

  private redraw() {
    const { products, productId } = this;
    for (const [tier, tab] of this.tabs.entries()) {
      const id = products[tier] ?? "";
      (tab.getChildByName("mark") as Node).active = tier === this.selectedTier;
      (tab.getChildByName("redpoint") as Node).active = Tiers.isTabRed(id);
    }
    const effect = Tiers.getMultiCfgByPid(productId)?.Effect;
    for (const image of this.tierImages) image.active = image.name === effect;
    this.dayRewards.updateView(productId);
    this.showButton();
  }

  private showButton() {
    const product = ShopData.getProductInfo(this.productId);
    if (!product) return;
    const canBuy = ShopData.canBuyProduct(this.productId);
    const isDone = !canBuy && !this.products.some((id) => Tiers.togCanGet(id));
    const claimText = isDone ? "i18n_210" : "i18n_1174";
    this.buttonText.text = canBuy ? ` i18n_11921\n${ShopData.getProductShowPrice(product)}` : claimText;
    this.limit.text = getLimitText(product);
    for (const node of [this.rebate, this.limit.node]) node.opacity = canBuy ? 255 : 0;
    const images = canBuy ? buttonImages.buy : buttonImages.claim;
    this.button.looks = images;
    GF.setTexture(this.button.node, images.up);
    GF.setNodeGray(this.button.node, isDone, true);
  }
}

function animateImage(image: Node) {
  addRays(image);
  GF.addScriptComponent(image.getChildByName("picture") as Node, BreatheAnim).play();
}
