import { label, node } from "#kit/build";
import { button } from "#kit/buttons";
import { stage } from "../linkage86/parts";
import { CARD, cardFace } from "./linkage_card_cell_item";
import { cardWindow } from "./parts";

const SIZE = { width: 560, height: 740 };
const SCALE = 1.45;
const SKY = { width: SIZE.width - 56, height: CARD.height * SCALE + 50 };

/** The background of a single card, as large as the panel allows. */
export const showcase = () => stage("sky", { top: 58, rise: 70, ...SKY });

export const framedCard = () =>
  node("sharebount", { top: 58 + (SKY.height - CARD.height) / 2, ...CARD }, [cardFace({ scale: SCALE })]);

export default () =>
  cardWindow("linkage_card_details_window", SIZE, [
    showcase(),
    framedCard(),
    label("des:lab", "", "text", { bottom: 136, width: SIZE.width - 80, height: 76, lineHeight: 34 }),
    button("btn_giveAway", "orange", "i18n_11462", { bottom: 34, width: 280 }),
  ]);
