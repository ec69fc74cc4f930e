import { label, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { inner } from "#kit/panels";
import { outlined } from "#kit/text";
import { popUp } from "#kit/windows";

const WIDTH = 580;
const HEIGHT = 600;
const BOARD_SIZE = { width: WIDTH - 72, height: 124 };

const line = (name: string, text: string, top: number) => [
  label("text", text, "text", { left: 24, top, width: 300, height: 36 }),
  label(name, "", "strong", { right: 24, top, width: 140, height: 36, align: "right" }),
];

export default () =>
  popUp("vip_daily_exp_window", "i18n_8000338", { width: WIDTH, height: HEIGHT, ribbon: "purple" }, [
    sprite("rays", "images/kit/rays", { top: 46, width: 240, height: 240, opacity: 170 }),
    sprite("picture", "images/item/item_11190101", { top: 82, width: 148, height: 148 }),
    label("gained:lab", "", outlined(46), { top: 232, width: 300, height: 60 }),
    inner("board", { top: 310, ...BOARD_SIZE }, [
      ...line("days:lab", "i18n_31130004", 18),
      ...line("tomorrow:lab", "i18n_31130005", 68),
    ]),
    button("ok:but", "green", "i18n_27", { bottom: 36, width: 260, height: 88 }),
  ]);
