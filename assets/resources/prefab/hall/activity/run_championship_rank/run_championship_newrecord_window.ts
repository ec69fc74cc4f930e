/*
 * Builds the pop-up that ends a run, with a figure on a framed stage, the score and a confirm
 * button. The window's own title stays empty, because two ribbons, `record` and `over`, serve as
 * titles. They lie on the same spot and both start active.
 */
import { label, node, skeleton } from "#kit/build";
import { button } from "#kit/buttons";
import { palette } from "#kit/palette";
import { type RibbonColor, ribbon } from "#kit/panels";
import { framedScenery } from "#kit/scenery";
import { outlined } from "#kit/text";
import { popUp } from "#kit/windows";

const WIDTH = 620;
const HEIGHT = 640;
/**
 * Leaves 24 on each side of the window and ends at 352, above the text at 366.
 */
const STAGE_AREA = { width: 572, height: 290, top: 62 };

/**
 * Centers the ribbon at y 322, just 2 above the window's upper edge, so about half of it sticks
 * out.
 */
const resultRibbon = (name: string, text: string, color: RibbonColor) =>
  node(name, { y: HEIGHT / 2 + 2, width: 480, height: 92 }, [
    ribbon("ribbon", text, { width: 480, height: 92, size: 46, color }),
  ]);

export default () =>
  popUp("run_championship_newrecord_window", "", { width: WIDTH, height: HEIGHT }, [
    framedScenery(
      STAGE_AREA,
      [node("glow", { y: -10, width: 190, height: 190 }), skeleton("role", "", { y: -104 })],
      "grass",
    ),
    label("text", "i18n_31580010", "quiet", { top: 366, width: 540, height: 36 }),
    label("score:lab", "", outlined(72, palette.brightYellow), { top: 400, width: 540, height: 92 }),
    button("sure:but", "green", "i18n_27", { bottom: 36, width: 280, height: 96 }),
    resultRibbon("record", "i18n_31580008", "orange"),
    resultRibbon("over", "i18n_31580009", "blue"),
  ]);
