import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { CARD_FOLDER, findEmblemImage, getSuitColor, getSuitImage } from "./card_images";
import { CardForm, CardTables, type ShownCard } from "./card_tables";
import type { DrawnCard } from "./gamedata_linkage_card";

const NOT_HELD_TEXT = "i18n_11457";

/** A card: its face if the player has it, otherwise its back. */
@component("linkage_card_cell_item")
export class LinkageCardCellItem extends BaseComponent {
  static readonly resPath = "prefab/hall/activity/linkage_card/linkage_card_cell_item";

  @ncg("card_front") front: Node;
  @ncg("card_back") back: Node;
  @ncg("card_back.back:spr") backImage: Sprite;
  @ncg("card_front.card:spr") faceImage: Sprite;
  @ncg("card_front.quality1") plainFrame: Node;
  @ncg("card_front.quality2") starFrame: Node;
  @ncg("card_front.top.num:lab") value: Label;
  @ncg("card_front.top.flag:spr") suit: Sprite;
  @ncg("card_front.top.joker:spr") emblem: Sprite;
  @ncg("card_front.btm.cnt:lab") count: Label;
  /**
   * Whether the card reacts to taps and to changes in the collection. False while it shows a draw or a gift.
   */
  isCanTouch = true;
  private card: ShownCard | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.LINKAGE_CARD_UPDATE, this.refresh, this);
  }

  /** Shows a card in the player's collection. */
  initData(card: ShownCard) {
    this.card = card;
    const ownedCard = CardTables.getCardDataById(card.ID);
    const isHeld = CardTables.debug || CardTables.isHeld(card.ID);
    this.flip(isHeld);
    this.drawBack(card);
    if (!isHeld) return;
    this.drawFace(card);
    // The number includes the copy that is reserved for a code.
    this.count.text = `x${(ownedCard?.Count ?? 0) + Number(Boolean(ownedCard?.CDK))}`;
    this.setCardQuality(ownedCard && ownedCard.Star > 0 ? CardForm.Starred : CardForm.Plain);
  }

  /** Shows a card that the player has just received. */
  showCardFront({ cardId, count, type }: DrawnCard) {
    const card = CardTables.getCardConfigById(cardId);
    if (!card) return;
    this.card = CardTables.getShownCard(card);
    this.flip(true);
    this.drawBack(this.card);
    this.drawFace(this.card);
    this.count.text = `x${count}`;
    this.setCardQuality(type);
  }

  private flip(isFaceUp: boolean) {
    this.front.active = isFaceUp;
    this.back.active = !isFaceUp;
  }

  setCardQuality(form: CardForm) {
    this.plainFrame.active = form === CardForm.Plain;
    this.starFrame.active = form === CardForm.Starred;
  }

  @ccg("")
  clickItem() {
    const { card } = this;
    if (!card || !this.isCanTouch) return;
    if (CardTables.isHeld(card.ID)) openWindow("linkage_card_details_window", { cardId: card.ID });
    else GF.showTip(NOT_HELD_TEXT);
  }

  private refresh() {
    if (this.card && this.isCanTouch) this.initData(this.card);
  }

  private drawBack({ Version }: ShownCard) {
    GF.setTexture(this.backImage, `${CARD_FOLDER}${CardTables.getCardVerCfg(Version)?.BackImage}`);
  }

  private drawFace(card: ShownCard) {
    const emblem = findEmblemImage(card);
    this.emblem.node.active = emblem !== undefined;
    this.suit.node.active = emblem === undefined;
    this.value.text = emblem ? "" : CardTables.getCardName(card.Value);
    this.value.color = getSuitColor(card);
    if (emblem) GF.setTexture(this.emblem, emblem);
    else GF.setTexture(this.suit, getSuitImage(card));
    GF.setTexture(this.faceImage, `images/linkage_card/${card.Image}`);
  }
}

export { LinkageCardCellItem as default };
