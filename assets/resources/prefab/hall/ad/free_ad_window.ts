import { label, sprite } from "#kit/build";
import { popUp } from "#kit/windows";
import { productCard } from "../shop/cards";

const CARD_OPTIONS = { width: 316, height: 272, indent: 0, isNarrow: true };
const BOTTOM_MARGIN = 40;

export default () =>
  popUp("free_ad_window", "i18n_31280002", { width: 706, height: 680, ribbon: "purple" }, [
    sprite("rays", "images/kit/rays", { y: 160, width: 280, height: 280, opacity: 170 }),
    sprite("picture", "images/icon/ad_free", { y: 160, width: 190, height: 190 }),
    label("hint", "i18n_31280001", "text", { y: 30, width: 560, height: 34 }),
    { ...productCard("card1", CARD_OPTIONS), x: -164, y: BOTTOM_MARGIN - 340 + CARD_OPTIONS.height / 2 },
    { ...productCard("card2", CARD_OPTIONS), x: 164, y: BOTTOM_MARGIN - 340 + CARD_OPTIONS.height / 2 },
  ]);
