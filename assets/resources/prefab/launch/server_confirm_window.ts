import { DESIGN_SIZE, label, node } from "#kit/build";
import { button } from "#kit/buttons";
import { blocker } from "#kit/panels";
import { popUp } from "#kit/windows";

const WIDTH = 620;
const HEIGHT = 340;

const behind = [blocker("block", { ...DESIGN_SIZE, active: false })];

export default () =>
  popUp("server_confirm_window", "i18n_346", { width: WIDTH, height: HEIGHT, hideClose: true, behind }, [
    node("content", { top: 66, width: WIDTH - 100, height: 110 }, [
      label("text:lab", "", "text", { width: WIDTH - 100, lineHeight: 38 }),
    ]),
    button("left:but", "blue", "i18n_136", { x: -138, bottom: 32, width: 252, height: 92 }),
    button("right:but", "green", "i18n_176", { x: 138, bottom: 32, width: 252, height: 92 }),
  ]);
