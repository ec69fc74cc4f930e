import { label, part } from "#kit/build";
import { popUp, scrollArea } from "#kit/windows";

const WIDTH = 688;
const HEIGHT = 1060;
const LIST_SIZE = { width: WIDTH - 56, height: HEIGHT - 110 };

const list = scrollArea(
  "list:scroll",
  { ...LIST_SIZE, bottom: 36, layout: part("Layout", { type: "column", spacing: 24, fits: true }) },
  [label("line", "", "quiet", { width: LIST_SIZE.width, align: "left", lineHeight: 28, overflow: "grow" })],
);

export default () =>
  popUp("debug_error_window", "异常信息", { width: WIDTH, height: HEIGHT }, [
    label("none", "没有异常", "heading"),
    list,
  ]);
