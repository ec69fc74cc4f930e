import { label, node } from "#kit/build";
import { button } from "#kit/buttons";
import { tickBox } from "#kit/toggles";
import { popUp } from "#kit/windows";

const WIDTH = 620;
const HEIGHT = 372;

export default () =>
  popUp("msg_box_window", "i18n_3", { width: WIDTH, height: HEIGHT, hideClose: true }, [
    node("content", { top: 66, width: WIDTH - 100, height: 150 }, [
      label("text:lab", "", "text", { width: WIDTH - 100, lineHeight: 38 }),
    ]),
    node("check", { bottom: 138, width: WIDTH - 100, height: 70, active: false }, [
      tickBox("tick:tog", { left: 60, width: 52 }),
      label("more:lab", "i18n_13457", "quiet", { left: 128, width: 340, height: 60 }),
    ]),
    button("left:but", "blue", "i18n_136", { x: -138, bottom: 32, width: 252, height: 92 }),
    button("right:but", "green", "i18n_176", { x: 138, bottom: 32, width: 252, height: 92 }),
    button("sure:but", "red", "i18n_176", { x: 138, bottom: 32, width: 252, height: 92, active: false }),
  ]);
