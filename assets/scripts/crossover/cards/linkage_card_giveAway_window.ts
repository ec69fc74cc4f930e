import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { ShareConfig } from "#scripts/client_core/phone/share_config";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { CardTables } from "./card_tables";
import { CardWindow } from "./card_window";
import { CARD_SHARE } from "./gamedata_linkage_card";

export interface CardGift {
  cardId: number;
  /** The first player who sends this code to the server gets the card. */
  cardCdKey: string;
  /** Title of the message. Undefined on platforms that can't share. */
  title?: string;
  /** Address of the message's image. */
  image?: string;
}

/** Gives a card away, as a message on the platform or as a code to copy. */
@component("linkage_card_giveAway_window")
export class LinkageCardGiveAwayWindow extends CardWindow {
  static readonly resPath = "prefab/hall/activity/linkage_card/linkage_card_giveAway_window";

  @ncg("windowNode.code.code:lab") code: Label;
  private gift: CardGift;

  override onShow(gift: CardGift) {
    this.gift = gift;
    this.cardItem.isCanTouch = false;
    this.showCard(gift.cardId);
    this.code.notI18n$ = true;
    this.code.text = gift.cardCdKey;
    Notifier.listen(GameEventType.LINKAGE_CARD_UPDATE, this.onCardsChanged, this);
  }

  @ccg(["windowNode.btn_giveAway", "windowNode.code.copy_btn"])
  onClickGiveAway() {
    const { cardCdKey, title, image = "" } = this.gift;
    // Messages from the phone's app can't contain the code, so copy it instead.
    if (title === undefined || core.Frame.IsNativePlatform()) {
      core.Device.setClipboardData({ data: cardCdKey });
      return;
    }
    const shareKey = new ShareConfig(CARD_SHARE, { shareContent: title, sharePicUrl: image });
    core.Share.start({ shareKey, shareInfo: { extra: cardCdKey } });
  }

  /** Closes the window once the code was used. */
  private onCardsChanged() {
    const { cardId, cardCdKey } = this.gift;
    if (CardTables.getCardDataById(cardId)?.CDK !== cardCdKey) this.close();
  }
}
