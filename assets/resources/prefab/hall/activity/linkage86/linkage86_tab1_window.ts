import { label, nineSlice, node, part, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { card } from "#kit/panels";
import { fan, PAGE_SIZE, pipFigure, skyBackdrop } from "./parts";

const BANNER_HEIGHT = 440;
/** Size of the area with the chest and, beside it, the text about the club. */
const GIFT_SIZE = { width: 600, height: 210 };

export default () =>
  node("linkage86_tab1_window", PAGE_SIZE, [
    skyBackdrop("banner", { top: 0, width: PAGE_SIZE.width, height: BANNER_HEIGHT }, [
      fan(["11061002", "11041011", "11041020", "11061030", "11041003"], { y: 34, cardWidth: 142 }),
      pipFigure({ x: -20, y: -164, scale: 1.3 }),
      nineSlice("words", "images/kit/bubble", { x: 192, y: -96, width: 250, height: 92 }, [
        label("text:lab", "i18n_1191", "strong", { y: 4, width: 218, height: 64 }),
      ]),
      nineSlice("name", "images/kit/dark", { x: -20, y: -190, width: 120, height: 42 }, [
        label("text:lab", "i18n_1190", "bright", { width: 106, height: 34 }),
      ]),
    ]),
    card("share", { bottom: 0, width: PAGE_SIZE.width, height: PAGE_SIZE.height - BANNER_HEIGHT - 12 }, [
      label("hint:lab", "i18n_11468", "heading", { top: 18, width: PAGE_SIZE.width - 60, height: 44 }),
      node("gift", { bottom: 34, ...GIFT_SIZE, components: [part("Layout", { type: "row", spacing: 30 })] }, [
        sprite(
          "box",
          "images/event/chest_3_closed",
          { width: 210, height: GIFT_SIZE.height, components: [pressable()] },
          [sprite("done", "images/kit/check", { width: 92, height: 92, active: false })],
        ),
        node("club", { width: 340, height: GIFT_SIZE.height }, [
          label("where:lab", "i18n_1193", "strong", { top: 8, width: 340, height: 36 }),
          label("club:lab", "i18n_1194", "strong", { top: 50, width: 340, height: 36 }),
          label("code:lab", "i18n_1195", "text", { top: 92, width: 340, height: 100, lineHeight: 32 }),
        ]),
      ]),
    ]),
  ]);
