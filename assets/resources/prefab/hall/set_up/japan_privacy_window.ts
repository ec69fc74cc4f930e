import { scrollingText } from "#kit/scrolling_text";
import { popUp, tabs } from "#kit/windows";

const WIDTH = 672;
const HEIGHT = 860;
const PAGE_AREA = { y: -52, width: WIDTH - 56, height: HEIGHT - 172 };

export default () =>
  popUp("japan_privacy_window", "i18n_8001847", { width: WIDTH, height: HEIGHT, ribbon: "blue" }, [
    tabs("tabs", ["i18n_8001849", "i18n_8001851"], { top: 62, tabWidth: 260 }),
    scrollingText("page1", "i18n_8001848", PAGE_AREA),
    scrollingText("page2", "i18n_8001850", { ...PAGE_AREA, active: false }),
  ]);
