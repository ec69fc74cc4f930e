import type { NodeData } from "#engine/prefab";
import { DESIGN_SIZE, label, node, part, sprite } from "#kit/build";
import { type ButtonColor, pressable, roundButton } from "#kit/buttons";
import { badge, panel, ribbon } from "#kit/panels";

const WIDTH = 520;
const HEIGHT = 444;
const CELL_SIZE = { width: 148, height: 140 };

/** One of the menu's six entries: an icon on a disc, with its name below. */
function entry(name: string, icon: string, text: string, color: ButtonColor): NodeData {
  return node(name, { ...CELL_SIZE, components: [pressable()] }, [
    sprite("disc", `images/kit/round_${color}`, { y: 16, width: 88, height: 88 }),
    sprite("icon:spr", `images/icon/${icon}`, { y: 20, width: 76, height: 76 }),
    label("name:lab", text, "strong", { y: -69, width: CELL_SIZE.width - 4, height: 68, alignY: "top" }),
    badge("redpoint", { x: 34, y: 50, width: 36, height: 36, active: false }),
  ]);
}

export default () =>
  node("hall_menu_window", DESIGN_SIZE, [
    panel("windowNode", { width: WIDTH, height: HEIGHT }, [
      node("content", { width: WIDTH, height: HEIGHT }, [
        node(
          "btn",
          {
            y: -8,
            width: WIDTH - 56,
            height: 300,
            components: [part("Layout", { type: "row", spacing: [8, 12], wraps: true })],
          },
          [
            entry("setting", "settings", "i18n_164", "blue"),
            entry("mail", "mail", "i18n_244", "orange"),
            entry("ranking", "ranking", "i18n_9933", "yellow"),
            entry("friends", "friends", "i18n_12019", "green"),
            entry("card", "collection", "i18n_12209", "purple"),
            entry("power", "power_saving", "i18n_472", "green"),
          ],
        ),
        node("menu", { y: HEIGHT / 2, width: WIDTH, height: 80 }, [
          ribbon("ribbon", "i18n_471", { width: 320, color: "blue" }),
          roundButton("close", "close", { x: WIDTH / 2 - 22, y: -24 }),
        ]),
      ]),
    ]),
  ]);
