import type { NodeData } from "#engine/prefab";
import { ref } from "#engine/prefab";
import { DESIGN_SIZE, label, nineSlice, node, part, sprite } from "#kit/build";
import { pressable, roundButton, rowLayout } from "#kit/buttons";
import { palette } from "#kit/palette";
import { badge, panel } from "#kit/panels";
import { fan, PAGE_SIZE, pipFigure, suits } from "./parts";

const WIDTH = 704;
const HEIGHT = 934;
const TAB_HEIGHT = 84;

/**
 * Titles and widths of the tabs. The longest title takes two lines, and still needs more space than the
 * others.
 */
const tabs = [
  { title: "i18n_1201", width: 104 },
  { title: "i18n_1202", width: 106 },
  { title: "i18n_11452", width: 104 },
  { title: "i18n_11453", width: 106 },
  { title: "i18n_1203", width: 142 },
  { title: "i18n_1204", width: 106 },
];

const tab = ({ title, width }: (typeof tabs)[number], index: number): NodeData => {
  const size = { width, height: TAB_HEIGHT };
  const textOptions = { width: width - 16, height: 54, lineHeight: 25 };
  return nineSlice(
    `Toggle${index + 1}`,
    "images/kit/tab_off",
    { ...size, components: [part("Toggle", { mark: ref("checked"), isChecked: index === 1 })] },
    [
      label("off:lab", title, "label", { y: -8, ...textOptions, color: palette.text }),
      nineSlice("checked", "images/kit/tab_on", size, [
        label("on:lab", title, "label", { y: -6, ...textOptions, color: palette.text }),
      ]),
      badge("redpoint", { x: width / 2 - 18, y: 26, width: 34, height: 34, active: false }),
    ],
  );
};

const time = nineSlice("layout", "images/kit/pill", { left: 26, bottom: 30, width: 424, height: 56 }, [
  sprite("clock", "images/icon/clock", { left: 2, width: 48, height: 48 }),
  node("layout", { x: 22, width: 370, height: 40, components: [rowLayout(4)] }, [
    label("before:lab", "i18n_1199", "brightTiny", { width: 116, align: "right" }),
    label("lefttime:lab", "", "gold", { width: 142 }),
    label("after:lab", "i18n_1200", "brightTiny", { width: 104, align: "left" }),
  ]),
]);

/** The event's window. Some visitors look over the upper edge of its panel. */
export default () =>
  node("linkage86_window", DESIGN_SIZE, [
    node("bg", { y: -70, width: WIDTH, height: HEIGHT }, [
      fan(["11041019", "11061026", "11041020", "11061001", "11041018"], {
        x: 40,
        y: HEIGHT / 2 + 110,
        cardWidth: 104,
      }),
      pipFigure({ x: -236, y: HEIGHT / 2 + 62, scale: 0.98 }),
      panel("bg", { width: WIDTH, height: HEIGHT }, [
        roundButton("btn_close", "close", { x: WIDTH / 2 - 34, y: HEIGHT / 2 + 104 }),
      ]),
      node(
        "top_bg",
        {
          y: HEIGHT / 2 + 26,
          width: WIDTH - 36,
          height: TAB_HEIGHT,
          components: [part("ToggleContainer"), part("Layout", { type: "row" })],
        },
        tabs.map(tab),
      ),
      node("content", { top: 24, ...PAGE_SIZE }),
      suits({ right: 34, bottom: 33 }),
      time,
      nineSlice(
        "btn_gameClub",
        "images/kit/button_blue",
        { right: 26, bottom: 26, width: 214, height: 68, components: [pressable(0.96)] },
        [
          sprite("icon", "images/icon/community", { left: 12, y: 4, width: 46, height: 46 }),
          badge("redpoint", { right: -6, top: -8, width: 34, height: 34, active: false }),
        ],
      ),
      label("btn_name", "i18n_215", "bright", { right: 38, bottom: 43, width: 132, height: 38 }),
    ]),
  ]);
