import { label, node } from "#kit/build";
import { button } from "#kit/buttons";
import { inner } from "#kit/panels";
import { textStyles } from "#kit/text";
import { popUp } from "#kit/windows";
import { prizes } from "./parts";

export default () =>
  popUp("draw_ad_window", "i18n_134", { width: 600, height: 760, ribbon: "blue", hideClose: true }, [
    label("text", "i18n_546", "text", { top: 64, width: 520, height: 76 }),
    inner("board", { y: 40, width: 520, height: 330, tone: "sky" }, []),
    prizes("altar", 200, { x: -110, y: 62 }),
    label("pool:lab", "", "heading", { x: 120, y: 130, width: 220, height: 40 }),
    label("count:lab", "X11", textStyles.title, { x: 120, y: 60, width: 220, height: 60 }),
    label("next:lab", "", "strong", { x: 120, y: -4, width: 240, height: 34 }),
    label("most:lab", "", "quiet", { x: 120, y: -44, width: 240, height: 32 }),
    label("hint", "i18n_547", "quiet", { y: -96, width: 480, height: 40 }),
    node("jump", { y: -180, width: 520, height: 100 }),
    button("cancel:but", "red", "i18n_136", { x: -138, bottom: 32 }),
    button("draw:but", "green", "i18n_272", { x: 138, bottom: 32, pays: true }),
  ]);
