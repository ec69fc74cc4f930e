import { label, node } from "#kit/build";
import { button } from "#kit/buttons";
import { skyBackdrop } from "../linkage86/parts";
import { CARD_SIZE, cardFace } from "./linkage_card_cell_item";
import { cardWindow } from "./parts";

const SIZE = { width: 560, height: 740 };
const CARD_SCALE = 1.45;
const SKY_SIZE = { width: SIZE.width - 56, height: CARD_SIZE.height * CARD_SCALE + 50 };

/** The background of a single card, as large as the panel allows. */
export const cardBackground = () => skyBackdrop("sky", { top: 58, rise: 70, ...SKY_SIZE });

export const framedCard = () =>
  node("sharebount", { top: 58 + (SKY_SIZE.height - CARD_SIZE.height) / 2, ...CARD_SIZE }, [
    cardFace({ scale: CARD_SCALE }),
  ]);

export default () =>
  cardWindow("linkage_card_details_window", SIZE, [
    cardBackground(),
    framedCard(),
    label("des:lab", "", "text", { bottom: 136, width: SIZE.width - 80, height: 76, lineHeight: 34 }),
    button("btn_giveAway", "orange", "i18n_11462", { bottom: 34, width: 280 }),
  ]);
