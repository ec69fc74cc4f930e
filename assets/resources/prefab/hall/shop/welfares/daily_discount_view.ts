import { countdown } from "#kit/bars";
import { label, node, part } from "#kit/build";
import { button } from "#kit/buttons";
import { card } from "#kit/panels";
import { fill, table } from "#kit/windows";
import { giftCell } from "./gift_cell";
import { freeGift, helpButton, PAGE, shelf } from "./parts";

const BUNDLE = { width: PAGE.width, height: 250 };

const bundle = card("bundle", { top: 208, ...BUNDLE }, [
  label("name:lab", "", "heading", { left: 26, top: 16, width: 400, height: 40, align: "left" }),
  label("text:lab", "i18n_285", "quiet", {
    left: 26,
    top: 58,
    width: BUNDLE.width - 52,
    height: 60,
    align: "left",
  }),
  ...shelf({ left: 22, bottom: 14, width: 420, height: 116 }),
  button("buy:but", "orange", "$0.99", { right: 20, bottom: 28, width: 212, height: 88 }),
  button("claim:but", "green", "i18n_286", { right: 20, bottom: 28, width: 212, height: 88, size: 30 }),
]);

export default () =>
  node("daily_discount_view", { ...PAGE, anchorY: 1, components: [part("daily_discount_view"), fill()] }, [
    countdown("countdown", "", { left: 8, top: 4, width: 190, height: 42 }),
    helpButton({ right: 6, top: 0 }),
    freeGift({ top: 52 }),
    bundle,
    table("list", giftCell, {
      top: 464,
      width: PAGE.width,
      height: PAGE.height - 464,
      components: [part("Align", { top: 464, bottom: 0 })],
      values: { spacing: 8 },
    }),
  ]);
