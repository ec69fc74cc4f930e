import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { SpriteFrame } from "#engine/sprite_frame";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import { ShopData } from "#scripts/commons/shop/shop_data";
import type { ItemCount } from "#scripts/game_data/tables/items";
import type { Purchase } from "#scripts/global/definitions/event_payloads";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { ClaimState } from "#scripts/global/items/reward_base";
import { parseReward } from "#scripts/global/items/reward_entry";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { openWindow } from "#scripts/global/windows/open_window";
import { CelebrationViewBase } from "../celebration_view_base";
import { LuckyCardData, LuckyCardType } from "./lucky_card_data";
import { LuckyCardDeck, wrapCardType } from "./lucky_card_deck";

const CLOSED_TEXT = "i18n_12109";
/** Maximum number of rewards that fit without scrolling. */
const MAX_WITHOUT_SCROLLING = 4;

/** The cards that give daily rewards. The player can buy the top one, or claim its rewards. */
@component("lucky_card_main_view")
export class LuckyCardMainView extends CelebrationViewBase {
  static readonly resPath = "prefab/hall/celebration/lucky_card/lucky_card_main_view";
  static override readonly values = ["title_bg1", "title_bg2"];

  title_bg1: SpriteFrame | string = "";
  title_bg2: SpriteFrame | string = "";

  @ncg({ path: "stage.deck", comp: LuckyCardDeck, type: LuckyCardDeck }) deck: LuckyCardDeck;
  @ncg("stage.special") special: Node;
  @ncg("stage.special.icon:spr") specialIcon: Sprite;
  @ncg("stage.special.count:lab") specialCountLabel: Label;
  @ncg({ list: "board.title_bg[1-2]", type: "Sprite" }) titleBackgrounds: Sprite[];
  @ncg("board.title:lab") titleLabel: Label;
  @ncg("board.claims.count:lab") claimsLabel: Label;
  @ncg("board.received:lab") receivedLabel: Label;
  @ncg({ list: "board.days.day[1-7]" }) days: Node[];
  @ncg("board.row") row: Node;
  @ncg("board.scroll") scroll: Node;
  @ncg("board.scroll.view.content") scrollContent: Node;
  @ncg({ path: "board.buy_des:lab", type: "Node" }) buyHint: Node;
  @ncg("board.claimed") claimedHint: Node;
  @ncg({ path: "board.buy", type: "Node" }) buyButton: Node;
  @ncg("board.buy.face.label:lab") priceLabel: Label;
  @ncg({ path: "board.get", type: "Node" }) getButton: Node;
  @ncg("board.get.face.label:lab") claimLabel: Label;
  @ncg("board.get.face.red") getBadge: Node;
  private selectedType: number = LuckyCardType.Gold;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.LUCKY_DATA_CHANGE, this.updatePage, this);
    Notifier.listen(GameEventType.RECHARGE_SUCCESS, this.onBuySuccess, this);
  }

  override initComplete() {
    this.updatePage();
  }

  private get claimableCount() {
    return LuckyCardData.getCanReceiveCount(this.selectedType);
  }

  private get claimedCount() {
    return LuckyCardData.getReceiveCount(this.selectedType);
  }

  private get isBought() {
    return this.claimableCount + this.claimedCount > 0;
  }

  // Display

  private updatePage() {
    // Select the first card if the event has fewer types of cards than before.
    if (this.selectedType > LuckyCardData.getCardTypeMaxIdx()) this.selectedType = LuckyCardType.Gold;
    this.deck.show(this.selectedType);
    const background = this.selectedType === LuckyCardType.Silver ? this.title_bg2 : this.title_bg1;
    for (const sprite of this.titleBackgrounds) sprite.frame = background;
    this.showContent();
    this.updateButton();
  }

  private showContent() {
    const { selectedType, claimableCount, claimedCount, isBought } = this;
    const days = LuckyCardData.getConfigRewardsByType(selectedType);
    this.titleLabel.text = LuckyCardData.getProductInfo(selectedType)?.displayName ?? "";
    this.claimsLabel.text = claimableCount;
    this.receivedLabel.text = `${claimedCount}/${days.length}`;
    this.showDays(days.length);
    this.buyHint.active = !isBought;
    this.claimedHint.active = isBought && claimableCount <= 0;
    this.showSpecialReward();
    if (!isBought) return this.showRewards(this.getPreview(days));
    const today = Math.max(0, Math.min(claimedCount + claimableCount - 1, days.length - 1));
    const state = claimableCount > 0 ? ClaimState.Normal : ClaimState.Received;
    this.showRewards(sumItems(LuckyCardData.transformRewards(days[today]?.content ?? "")), state);
  }

  private showDays(count: number) {
    for (const [day, mark] of this.days.entries()) {
      mark.active = day < count;
      const isTaken = day < this.claimedCount;
      (mark.getChildByName("taken") as Node).active = isTaken;
      (mark.getChildByName("waiting") as Node).active =
        !isTaken && day < this.claimedCount + this.claimableCount;
    }
  }

  /** Shows the reward for the purchase itself, unless the player already has the card. */
  private showSpecialReward() {
    const bonus = LuckyCardData.getProductInfo(this.selectedType)?.content[1];
    this.special.active = bonus !== undefined && !this.isBought;
    if (!bonus) return;
    const { item, count } = parseReward(bonus);
    GF.setTexture(this.specialIcon, GF.getLocalItemPath(Number(item)));
    this.specialCountLabel.text = `${count}`;
  }

  /** Returns the total rewards of all days, best first. */
  private getPreview(days: readonly { content: string }[]) {
    const ranks = LuckyCardData.getOrderConfig(this.selectedType);
    const getRank = ({ itemId }: ItemCount) => ranks?.get(itemId) ?? Number.MAX_SAFE_INTEGER;
    const all = days.flatMap(({ content }) => LuckyCardData.transformRewards(content));
    return sumItems(all).sort((a, b) => getRank(a) - getRank(b));
  }

  private showRewards(rewards: readonly ItemCount[], state = ClaimState.Normal) {
    for (const holder of [this.row, this.scrollContent]) RewardItemFactory.putFromParent(holder, true);
    const needsScrolling = rewards.length > MAX_WITHOUT_SCROLLING;
    this.scroll.active = needsScrolling;
    this.row.active = !needsScrolling;
    const parent = needsScrolling ? this.scrollContent : this.row;
    RewardItemFactory.createItems(rewards, { parent, scale: 0.9, state });
  }

  private updateButton() {
    const { isBought, claimableCount } = this;
    const product = LuckyCardData.getProductInfo(this.selectedType);
    this.priceLabel.text = product ? ShopData.getProductShowPrice(product) : "";
    this.buyButton.active = !isBought;
    this.getButton.active = isBought;
    this.claimLabel.text = claimableCount > 1 ? "i18n_286" : "i18n_201";
    this.getBadge.active = claimableCount > 0;
    GF.setNodeGray(this.getButton, claimableCount <= 0, true);
  }

  // Buttons

  @ccg(["stage.next", "stage.deck.gold.back", "stage.deck.silver.back", "stage.deck.more.next"])
  onClickNext() {
    this.select(this.selectedType + 1);
  }

  @ccg(["stage.last", "stage.deck.more.last"])
  onClickLast() {
    this.select(this.selectedType - 1);
  }

  private select(type: number) {
    this.selectedType = wrapCardType(type);
    this.updatePage();
    this.deck.animateSelection();
  }

  @ccg("board.all")
  onClickAllReward() {
    openWindow("lucky_card_all_rewards_window", this.selectedType);
  }

  @ccg("board.buy")
  onClickBuy() {
    if (LuckyCardData.inOpenTime()) LuckyCardData.buyProduct(this.selectedType);
    else GF.showTip(CLOSED_TEXT);
  }

  @ccg("board.get")
  onClickGetBtn() {
    if (this.claimableCount <= 0) return Log.d(this._TAG, "no reward to claim on card", this.selectedType);
    if (!LuckyCardData.inOpenTime()) return GF.showTip(CLOSED_TEXT);
    void LuckyCardData.getRewards(this.selectedType);
  }

  private onBuySuccess({ ProductId }: Purchase) {
    if (ProductId === LuckyCardData.getProductInfo(this.selectedType)?.productId) this.updateButton();
  }
}

/** Returns the total count of each item, by ascending item ID. */
function sumItems(items: readonly ItemCount[]): ItemCount[] {
  const counts: Record<number, number> = {};
  for (const { itemId, count } of items) counts[itemId] = (counts[itemId] ?? 0) + count;
  return Object.entries(counts).map(([itemId, count]) => ({ itemId: Number(itemId), count }));
}
