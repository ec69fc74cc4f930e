import { label, nineSlice, node, part } from "#kit/build";
import { button } from "#kit/buttons";
import { palette } from "#kit/palette";
import { inner } from "#kit/panels";
import { popUp } from "#kit/windows";

const WIDTH = 620;
const REWARDS_AREA = { top: 198, width: WIDTH - 56, height: 116 };

export default () =>
  popUp("daily_discount_window", "i18n_25000057", { width: WIDTH, height: 540, ribbon: "orange" }, [
    label("text:lab", "i18n_285", "text", { top: 64, width: WIDTH - 72, height: 76 }),
    label("daily:lab", "i18n_31210002", "strong", { top: 154, width: WIDTH - 72, height: 36 }),
    inner("shelf", { ...REWARDS_AREA, tone: "peach" }),
    node("rewards", {
      ...REWARDS_AREA,
      components: [part("Layout", { type: "row", spacing: 12, countsScale: true })],
    }),
    node("former", { bottom: 148, width: 200, height: 40 }, [
      label("price:lab", "", "strong", { width: 190, height: 36 }),
      nineSlice("line", "images/kit/white", { width: 110, height: 4, color: palette.text }),
    ]),
    button("buy:but", "orange", "$0.99", { bottom: 36, width: 300, height: 100 }),
  ]);
