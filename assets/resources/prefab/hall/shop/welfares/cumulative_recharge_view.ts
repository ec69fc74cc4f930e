import { node, part } from "#kit/build";
import { ribbon } from "#kit/panels";
import { fill, table } from "#kit/windows";
import { giftCell } from "./gift_cell";
import { freeGift, helpButton, PAGE } from "./parts";

export default () =>
  node(
    "cumulative_recharge_view",
    { ...PAGE, anchorY: 1, components: [part("cumulative_recharge_view"), fill()] },
    [
      ribbon("banner", "i18n_287", { top: 0, x: -16, width: 600, height: 76, color: "orange", size: 26 }),
      helpButton({ right: 0, top: 6 }),
      freeGift({ top: 92 }),
      table("list", giftCell, {
        top: 254,
        width: PAGE.width,
        height: PAGE.height - 254,
        components: [part("Align", { top: 254, bottom: 0 })],
        values: { spacing: 8 },
      }),
    ],
  );
