import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { showItems } from "#scripts/commons/goods/show_items";
import { type Gift, isGiftLeft } from "#scripts/commons/shop/gifts";
import { GameDataExchange } from "#scripts/game_data/gamedata_exchange";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";

/** A gift that a page gives away every day. */
@component("free_gift")
export class FreeGift extends BaseComponent {
  @ncg("name:lab") nameLabel: Label;
  @ncg("rewards") rewards: Node;
  @ncg({ path: "claim:but", type: "Node" }) button: Node;
  @ncg("claim:but.face.label:lab") buttonText: Label;
  @ncg("claim:but.redpoint") redpoint: Node;
  private gift: Gift | null | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.EXCHANGE_ITEM_CHANGE, this.redraw, this);
  }

  showGift(gift: Gift | null | undefined) {
    this.node.active = Boolean(gift);
    if (gift && gift !== this.gift) {
      this.nameLabel.text = gift.name;
      showItems(this.rewards, gift.content);
    }
    this.gift = gift;
    this.redraw();
  }

  @ccg("claim:but")
  onClickClaim() {
    if (this.gift && isGiftLeft(this.gift)) void GameDataExchange.exchangeIem(this.gift.ID);
  }

  private redraw() {
    const isLeft = isGiftLeft(this.gift);
    this.buttonText.text = isLeft ? "i18n_201" : "i18n_210";
    this.redpoint.active = isLeft;
    GF.setNodeGray(this.button, !isLeft, true);
  }
}
