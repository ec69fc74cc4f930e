import { label, node, part } from "#kit/build";
import { button } from "#kit/buttons";
import { inner } from "#kit/panels";
import { popUp } from "#kit/windows";

const WIDTH = 620;
const BUTTON_SIZE = { width: 250, height: 104 };

export default () =>
  popUp("token_coin_pay_window", "", { width: WIDTH, height: 470, titleName: "title:lab" }, [
    label("question", "i18n_31120001", "text", { top: 66, width: WIDTH - 80, height: 40 }),
    inner("board", { top: 118, width: WIDTH - 64, height: 160 }, [
      node("goods", {
        width: WIDTH - 84,
        height: 112,
        components: [part("Layout", { type: "row", spacing: 14, shrinks: true, countsScale: true })],
      }),
    ]),
    node("buttons", { bottom: 38, width: WIDTH - 64, height: BUTTON_SIZE.height }, [
      button("cancel:but", "blue", "i18n_136", { left: 10, ...BUTTON_SIZE, size: 36 }),
      button("pay:but", "orange", "i18n_31120002", {
        right: 10,
        ...BUTTON_SIZE,
        size: 34,
        cost: { icon: "images/item/item_11011007", text: "" },
      }),
    ]),
  ]);
