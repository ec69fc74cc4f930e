import { counter } from "#kit/bars";
import { label, node, richText, skeleton, sprite } from "#kit/build";
import { badgedButton, button, roundButton, rowLayout } from "#kit/buttons";
import { palette } from "#kit/palette";
import { bottomSheet } from "#kit/panels";
import { page, rays, wallpaper } from "#kit/windows";
import recorder from "#prefab/settings/byte_record_node";

const SHEET_HEIGHT = 330;
const BUTTON_OPTIONS = { width: 322, height: 116, bottom: 40, size: 34 };
const BUTTON_X = 169;

export default () =>
  page(
    "wing_draw_window",
    "i18n_10214",
    {
      background: "images/kit/white",
      ribbon: "purple",
    },
    [
      wallpaper("sky", "images/kit/white", { color: palette.blue }),
      rays(110),
      skeleton("egg:ske", "animation/wing/wing_draw/wing_draw", { y: -170, scale: 1.25, animation: "stand" }),
      counter("held", { x: 256, top: 127, pinned: true, width: 170 }),
      roundButton("help_btn", "info", { x: -304, top: 120, pinned: true, width: 60 }),
      { ...recorder(), name: "recorder", x: -304, y: 400 },
      bottomSheet("sheet", { left: 0, right: 0, height: SHEET_HEIGHT }, [
        richText("must:ric", "bright", { top: 26, anchorX: 0.5, maxWidth: 660, lineHeight: 34 }),
        node(
          "time_free",
          { x: -BUTTON_X, top: 88, width: BUTTON_OPTIONS.width, height: 36, components: [rowLayout(8)] },
          [sprite("clock", "images/icon/clock", { width: 32, height: 32 }), label("time:lab", "", "text")],
        ),
        badgedButton("btn_nor", "orange", "i18n_10425(1)", {
          ...BUTTON_OPTIONS,
          x: -BUTTON_X,
          cost: { icon: "", text: "x10" },
        }),
        button("btn_sen", "orange", "i18n_10425(5)", {
          ...BUTTON_OPTIONS,
          x: BUTTON_X,
          cost: { icon: "", text: "x50" },
        }),
      ]),
    ],
  );
