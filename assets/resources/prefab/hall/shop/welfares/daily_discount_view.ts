import { countdown } from "#kit/bars";
import { label } from "#kit/build";
import { button } from "#kit/buttons";
import { card } from "#kit/panels";
import { giftCell } from "./gift_cell";
import { freeGift, helpButton, PAGE_SIZE, restOfPage, rewardRow, tallPage } from "./parts";

const BUNDLE_SIZE = { width: PAGE_SIZE.width, height: 250 };

const bundle = card("bundle", { top: 208, ...BUNDLE_SIZE }, [
  label("name:lab", "", "heading", { left: 26, top: 16, width: 400, height: 40 }),
  label("text:lab", "i18n_285", "quiet", { left: 26, top: 58, width: BUNDLE_SIZE.width - 52, height: 60 }),
  ...rewardRow({ left: 22, bottom: 14, width: 420, height: 116 }),
  button("buy:but", "orange", "$0.99", { right: 20, bottom: 28, width: 212, height: 88 }),
  button("claim:but", "green", "i18n_286", { right: 20, bottom: 28, width: 212, height: 88, size: 30 }),
]);

export default () =>
  tallPage("daily_discount_view", [
    countdown("countdown", "", { left: 8, top: 4, width: 190, height: 42 }),
    helpButton({ right: 6, top: 0 }),
    freeGift({ top: 52 }),
    bundle,
    restOfPage(giftCell, 464),
  ]);
