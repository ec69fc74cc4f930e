import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { I18N } from "#scripts/client_core/texts/i18n";
import { fillPlaceholders } from "#scripts/client_core/texts/i18n_text";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { Timestamp } from "#scripts/client_core/time/time_type";
import type { GameLinkageCardRecordItem } from "#scripts/entity/social_records";
import { CardMove } from "#scripts/game_data/rules/crossover_rules";
import { GF } from "#scripts/global/definitions/global_functions";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { getNameForSentence } from "#scripts/global/widgets/name_text";
import { BLACK_SUIT_COLOR, findEmblemImage, getSuitColor, getSuitImage, RED_SUIT_COLOR } from "./card_images";
import { CARD_JOKER_1, CARD_SPECAIL, CardTables, type ShownCard } from "./card_tables";

const RECEIVED_TEXT = "i18n_11469";
const SENT_TEXT = "i18n_11470";
const SERVER_TEXT = "i18n_13249";

/** A card that was sent or received, with the time and the other player. */
@component("linkage_card_record_cell")
export class LinkageCardRecordCell extends CommonTableCell {
  @ncg("time:lab") time: Label;
  @ncg("Layout0.txt1:lab") kind: Label;
  @ncg({ path: "Layout0.flag", type: "Sprite" }) flag: Sprite;
  @ncg("Layout0.txt2:lab") cardNameLabel: Label;

  override updateView(_index: number, record: GameLinkageCardRecordItem) {
    const time = Timestamp.createWithMS(record.RecordTime);
    this.time.text = ServerTime.formatTime("YYYY-MM-DD hh:mm:ss", time);
    this.kind.notI18n$ = true;
    this.kind.text = describeCardMove(record);
    const card = CardTables.getCardConfigById(record.CardId);
    if (card) this.showCard(CardTables.getShownCard(card));
  }

  private showCard(card: ShownCard) {
    GF.setTexture(this.flag, findEmblemImage(card) ?? getSuitImage(card));
    this.cardNameLabel.text =
      card.Value === CARD_SPECAIL ? "i18n_24000063" : CardTables.getCardName(card.Value);
    this.cardNameLabel.color = getCardColor(card);
  }
}

function getCardColor(card: ShownCard) {
  if (card.Value === CARD_JOKER_1) return BLACK_SUIT_COLOR;
  return card.Value > CARD_JOKER_1 ? RED_SUIT_COLOR : getSuitColor(card);
}

/**
 * Says whether the card was sent or received, and names the other player. The name is inserted exactly as it
 * was typed, including special characters.
 */
function describeCardMove({ RecordType, TargetServerId, TargetPlayerName }: GameLinkageCardRecordItem) {
  const sentence = I18N.getCfgString(RecordType === CardMove.Received ? RECEIVED_TEXT : SENT_TEXT);
  const server = I18N.getCfgString(`${TargetServerId}${SERVER_TEXT}`);
  return fillPlaceholders(sentence, [server, getNameForSentence(TargetPlayerName)]);
}

export { LinkageCardRecordCell as default };
