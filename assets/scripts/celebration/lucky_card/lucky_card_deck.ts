import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GF } from "#scripts/global/definitions/global_functions";
import { LuckyCardData, LuckyCardType } from "./lucky_card_data";

const SELECTION_TAG = "deal";

/** Wraps a card type around, so that the first card follows the last one. */
export function wrapCardType(type: number) {
  const last = LuckyCardData.getCardTypeMaxIdx();
  if (type > last) return 1;
  return type < 1 ? last : type;
}

/** The cards on the page. Two cards are stacked, more of them form a circle. */
@component("lucky_card_deck")
export class LuckyCardDeck extends BaseComponent {
  @ncg("gold") gold: Node;
  @ncg("silver") silver: Node;
  @ncg("more") carousel: Node;
  /** The selected card, the next one and the previous one. */
  @ncg({ list: "more.[chosen,next,last]" }) circleCards: Node[];
  @ncg({ list: "more.marks.mark[1-4]" }) marks: Node[];
  private selectedCard: Node | undefined = undefined;

  show(selectedIndex: number) {
    const hasTwo = LuckyCardData.getCardTypeList().length === 2;
    this.carousel.active = !hasTwo;
    this.gold.active = hasTwo && selectedIndex === LuckyCardType.Gold;
    this.silver.active = hasTwo && selectedIndex !== LuckyCardType.Gold;
    if (hasTwo) this.showPageTwoCards(selectedIndex);
    else this.showPageMoreCards(selectedIndex);
  }

  private showPageTwoCards(selectedIndex: number) {
    const { Gold, Silver } = LuckyCardType;
    const [group, other] = selectedIndex === Gold ? [this.gold, Silver] : [this.silver, Gold];
    this.selectedCard = group.getChildByName("front");
    showBadge(this.selectedCard, selectedIndex);
    showBadge(group.getChildByName("back"), other);
  }

  private showPageMoreCards(selectedIndex: number) {
    this.selectedCard = this.circleCards[0];
    for (const [index, step] of [0, 1, -1].entries()) {
      const type = wrapCardType(selectedIndex + step);
      const card = this.circleCards[index];
      GF.setTexture(card.getComponent(Sprite), `images/hall/celebration/lucky_card/card_type_${type}`);
      showBadge(card, type);
    }
    for (const [index, mark] of this.marks.entries()) {
      const light = mark.getChildByName("light");
      if (light) light.active = index + 1 === selectedIndex;
    }
  }

  /** Animates the selected card as it comes to the top. */
  animateSelection() {
    const { selectedCard } = this;
    if (!selectedCard) return;
    tweens.stopTag(SELECTION_TAG, selectedCard);
    selectedCard.scale = 0.8;
    tween(selectedCard).withTag(SELECTION_TAG).to(0.22, { scale: 1 }, { easing: "backOut" }).start();
  }
}

function showBadge(card: Node | null | undefined, type: number) {
  const badge = card?.getChildByName("red");
  if (badge) badge.active = LuckyCardData.getCanReceiveCount(type) > 0;
}
