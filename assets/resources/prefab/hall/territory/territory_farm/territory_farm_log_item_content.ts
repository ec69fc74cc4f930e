import { label, node, richText, sprite } from "#kit/build";
import { button, roundButton } from "#kit/buttons";
import { row } from "#kit/panels";
import { outlined } from "#kit/text";

const SIZE = { width: 610, height: 140 };
const TEXT_WIDTH = 340;

/** An entry in the farm's log. */
export default () =>
  row("territory_farm_log_item_content", SIZE, [
    node("head", { left: 6, width: 96, height: 96, scale: 0.86 }, [
      node("icon", { width: 92, height: 92 }),
      node("icon_other_m", { x: 38, y: -34, width: 46, height: 46, active: false }, [
        sprite("disc", "images/kit/round_purple", { width: 50, height: 50 }),
        node("mask", { width: 46, height: 46 }, [node("m_icon", { width: 46, height: 46 })]),
      ]),
    ]),
    label("name", "", "label", { left: 115, top: 8, width: TEXT_WIDTH, height: 28 }),
    richText("des", outlined(23), {
      x: -20 - TEXT_WIDTH / 2,
      y: -16,
      anchorX: 0,
      anchorY: 0.5,
      maxWidth: TEXT_WIDTH,
      lineHeight: 27,
    }),
    node("right", { right: 8, width: 150, height: 130 }, [
      label("time", "", "label", { top: 8, width: 144, height: 26, align: "right" }),
      button("thank", "green", "i18n_13411", { y: -18, width: 144, height: 62, size: 25 }),
      roundButton("goto", "next", { y: -18, width: 62 }),
    ]),
  ]);
