import { DESIGN_SIZE, label, node } from "#kit/build";
import { button, pressable } from "#kit/buttons";
import { plate } from "#kit/panels";
import { outlined } from "#kit/text";
import { scrollArea } from "#kit/windows";

const HEIGHT = 1160;
const MENU = { width: 330, height: HEIGHT - 40 };
const TEXT = { width: 330, height: HEIGHT - 150 };

const item = node("item", { width: 300, height: 56, components: [pressable(0.97)] }, [
  label("title:lab", "", outlined(22), { width: 300, height: 56, align: "left" }),
]);

const menu = scrollArea("menu:scroll", { ...MENU, left: 14, top: 20 }, [item]);
const lines = menu.children?.[0].children?.[0];
// Anchor the menu at its left edge, because its lines are positioned from the upper left corner.
if (lines) Object.assign(lines, { anchorX: 0, x: -MENU.width / 2 });

const display = scrollArea("display:scroll", { ...TEXT, right: 14, top: 20 });
const view = display.children?.[0];
if (view) {
  view.children = [
    label("text:lab", "", outlined(20), {
      y: TEXT.height / 2,
      anchorY: 1,
      width: TEXT.width,
      align: "left",
      lineHeight: 28,
      overflow: "grow",
    }),
  ];
}
const scroll = display.components?.find(({ type }) => type === "ScrollView");
if (scroll) scroll.values = { ...scroll.values, content: { $ref: "view.text:lab" } };

export default () =>
  node("debug_window", DESIGN_SIZE, [
    plate("window", { width: 712, height: HEIGHT }, [
      menu,
      display,
      button("copy:but", "blue", "复制", { x: 98, bottom: 20, width: 150, height: 80 }),
      button("close:but", "red", "关闭", { x: 264, bottom: 20, width: 150, height: 80 }),
    ]),
  ]);
