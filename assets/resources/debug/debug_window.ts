import { DESIGN_SIZE, label, node } from "#kit/build";
import { button, pressable } from "#kit/buttons";
import { plate } from "#kit/panels";
import { outlined } from "#kit/text";
import { scrollArea } from "#kit/windows";

const HEIGHT = 1160;
const MENU_SIZE = { width: 330, height: HEIGHT - 40 };
const TEXT_SIZE = { width: 330, height: HEIGHT - 150 };

const entryRow = node("item", { width: 300, height: 56, components: [pressable(0.97)] }, [
  label("title:lab", "", outlined(22), { width: 300, height: 56, align: "left" }),
]);

const menu = scrollArea("menu:scroll", { ...MENU_SIZE, left: 14, top: 20 }, [entryRow]);
const menuContent = menu.children?.[0].children?.[0];
// Anchor the menu at its left edge, because its lines are positioned from the upper left corner.
if (menuContent) Object.assign(menuContent, { anchorX: 0, x: -MENU_SIZE.width / 2 });

const textArea = scrollArea("display:scroll", { ...TEXT_SIZE, right: 14, top: 20 });
const textView = textArea.children?.[0];
if (textView) {
  textView.children = [
    label("text:lab", "", outlined(20), {
      y: TEXT_SIZE.height / 2,
      anchorY: 1,
      width: TEXT_SIZE.width,
      align: "left",
      lineHeight: 28,
      overflow: "grow",
    }),
  ];
}
const textScrollView = textArea.components?.find(({ type }) => type === "ScrollView");
if (textScrollView) textScrollView.values = { ...textScrollView.values, content: { $ref: "view.text:lab" } };

export default () =>
  node("debug_window", DESIGN_SIZE, [
    plate("window", { width: 712, height: HEIGHT }, [
      menu,
      textArea,
      button("copy:but", "blue", "复制", { x: 98, bottom: 20, width: 150, height: 80 }),
      button("close:but", "red", "关闭", { x: 264, bottom: 20, width: 150, height: 80 }),
    ]),
  ]);
