import {
  CARD_JOKER_1,
  CARD_JOKER_2,
  CARD_SPECAIL,
  type CardRow,
  CardTables,
  type ShownCard,
} from "./card_tables";

export const CARD_FOLDER = "images/hall/activity/linkage_card/";
const CARD_FRONT_FOLDER = `${CARD_FOLDER}card_front/`;

export const BLACK_SUIT_COLOR = "#000000";
export const RED_SUIT_COLOR = "#e53d19";
const RED_SUITS = [1, 3];

const jokerImages: Record<number, string | undefined> = {
  [CARD_JOKER_1]: `${CARD_FRONT_FOLDER}joker1`,
  [CARD_JOKER_2]: `${CARD_FRONT_FOLDER}joker2`,
};

export const getSuitImage = ({ Color }: CardRow) => `${CARD_FRONT_FOLDER}card_color_flag${Color}`;
export const getSuitColor = ({ Color }: CardRow) =>
  RED_SUITS.includes(Color) ? RED_SUIT_COLOR : BLACK_SUIT_COLOR;

/** Returns the image on the front of a card without a suit. Undefined for other cards. */
export function findEmblemImage({ Value, Version }: ShownCard) {
  if (Value !== CARD_SPECAIL) return jokerImages[Value];
  return `${CARD_FRONT_FOLDER}${CardTables.getCardVerCfg(Version)?.SpecialName}`;
}
