import {
  CARD_JOKER_1,
  CARD_JOKER_2,
  CARD_SPECAIL,
  type CardRow,
  CardTables,
  type ShownCard,
} from "./card_tables";

export const CARD_PICTURES = "images/hall/activity/linkage_card/";
const FRONT_PICTURES = `${CARD_PICTURES}card_front/`;

export const BLACK = "#000000";
export const RED = "#e53d19";
const RED_SUITS = [1, 3];

const jokers: Record<number, string | undefined> = {
  [CARD_JOKER_1]: `${FRONT_PICTURES}joker1`,
  [CARD_JOKER_2]: `${FRONT_PICTURES}joker2`,
};

export const suitPicture = ({ Color }: CardRow) => `${FRONT_PICTURES}card_color_flag${Color}`;
export const suitColor = ({ Color }: CardRow) => (RED_SUITS.includes(Color) ? RED : BLACK);

/** Returns the image on a card without a suit. */
export function emblemOf({ Value, Version }: ShownCard) {
  if (Value !== CARD_SPECAIL) return jokers[Value];
  return `${FRONT_PICTURES}${CardTables.getCardVerCfg(Version)?.SpecialName}`;
}
