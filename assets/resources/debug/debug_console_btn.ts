import { label } from "#kit/build";
import { plate } from "#kit/panels";
import { outlined } from "#kit/text";

export default () =>
  plate("debug_console_btn", { width: 200, height: 60, anchorX: 0, anchorY: 1 }, [
    label("label", "", outlined(20), { anchorX: 0, anchorY: 1, align: "left" }),
  ]);
