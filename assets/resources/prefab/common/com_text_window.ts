import { scrollingText } from "#kit/scrolling_text";
import { popUp } from "#kit/windows";

const WIDTH = 656;
const HEIGHT = 760;

export default () =>
  popUp("com_text_window", "i18n_370", { width: WIDTH, height: HEIGHT }, [
    scrollingText("board", "", { top: 68, width: WIDTH - 56, height: HEIGHT - 96 }),
  ]);
