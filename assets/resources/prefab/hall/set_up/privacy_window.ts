import { button } from "#kit/buttons";
import { scrollingText } from "#kit/scrolling_text";
import { popUp, tabs } from "#kit/windows";

const WIDTH = 672;
const HEIGHT = 900;

export default () =>
  popUp("privacy_window", "i18n_558", { width: WIDTH, height: HEIGHT }, [
    tabs("tabs", ["i18n_557", "i18n_558", "i18n_559"], { top: 66, tabWidth: 202, titleHeight: 60 }),
    scrollingText("board", "", { y: -16, width: WIDTH - 56, height: HEIGHT - 296 }),
    button("copy:but", "blue", "i18n_556", { bottom: 30, width: 330, height: 84 }),
  ]);
