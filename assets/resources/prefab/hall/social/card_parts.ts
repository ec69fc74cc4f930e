import type { NodeData } from "#engine/prefab";
import { label, type NodeOptions, node, part, sprite } from "#kit/build";
import { button, pressable } from "#kit/buttons";
import { inner } from "#kit/panels";
import { table } from "#kit/windows";

const ICON_FOLDER = "images/icon/";
const INFO_SIZE = { width: 632, height: 184 };

/** A caption, followed by its value. */
const valueWithCaption = (
  name: string,
  caption: string,
  options: { left: number; y: number; width: number },
): NodeData =>
  node(name, { ...options, height: 30 }, [
    node(
      "layout",
      { width: options.width, height: 30, components: [part("Layout", { alignX: "left", spacing: 6 })] },
      [label("caption", caption, "label"), label(`${name}:lab`, "", "strong")],
    ),
  ]);

const power: NodeData = node("fp", { x: -28, y: -64, width: 250, height: 34 }, [
  node("layout", { width: 250, height: 34, components: [part("Layout", { alignX: "left", spacing: 6 })] }, [
    sprite("icon", `${ICON_FOLDER}weapon`, { width: 34, height: 34 }),
    label("fp:lab", "", "strong"),
  ]),
]);

/** A player's avatar, name and other data. */
export const profileHeader = (name: string, options: NodeOptions): NodeData =>
  node(name, { ...INFO_SIZE, ...options, components: [part("social_personal_topInfo_view")] }, [
    inner("board", INFO_SIZE),
    node("head", { left: 22, y: 12, width: 110, height: 110 }),
    sprite("vip_di", "", { x: -238, y: -66, width: 92, height: 34, active: false }, [
      label("level:lab", "", "brightTiny", { width: 84, height: 28 }),
    ]),
    node(
      "nameTitle",
      {
        left: 156,
        y: 62,
        width: 460,
        height: 40,
        components: [part("Layout", { alignX: "left", spacing: 12 })],
      },
      [label("name:lab", "", "heading"), sprite("title", "", { width: 130, height: 34, active: false })],
    ),
    node("guild", { left: 156, y: 22, width: 300, height: 36 }, [
      node("guildIcon", { left: 0, width: 36, height: 36 }, [sprite("icon", "", { width: 36, height: 36 })]),
      label("guild:lab", "", "quiet", { left: 44, width: 250, height: 32 }),
    ]),
    node("attrs", INFO_SIZE, [
      valueWithCaption("server", "i18n_358", { left: 163, y: -18, width: 170 }),
      valueWithCaption("mine", "i18n_360", { left: 312, y: -64, width: 312 }),
      valueWithCaption("area", "i18n_356", { left: 340, y: -18, width: 284 }),
      power,
    ]),
  ]);

/** A player's properties, with their levels. */
export function properties(name: string, options: NodeOptions & { width: number; height: number }): NodeData {
  const { width, height } = options;
  const cell = node("social_personal_prop_item", { width: width - 24, height: 44 }, [
    label("prop:lab", "i18n_17", "text", { left: 20, width: width / 2, height: 34 }),
    label("level:lab", "", "strong", { right: 90, width: 180, height: 34, align: "right" }),
  ]);
  return node(name, { ...options, components: [part("social_personal_prop_view")] }, [
    table("common_table_view", cell, { width: width - 16, height: height - 20 }),
  ]);
}

const menuButton = (name: string, icon: string, color: "red" | "green" | "blue", text: string): NodeData =>
  node(name, { width: 112, height: 108, components: [pressable()] }, [
    sprite("disc", `images/kit/round_${color}`, { top: 0, width: 72, height: 72 }, [
      sprite("icon", `${ICON_FOLDER}${icon}`, { width: 52, height: 52, y: 2 }),
    ]),
    label(`${name}:lab`, text, "label", { bottom: 2, width: 112, height: 28 }),
  ]);

/** Menu with the possible actions for another player. */
export const friendsMenu = (options: NodeOptions): NodeData =>
  node(
    "social_friends_menu",
    {
      width: 360,
      height: 112,
      active: false,
      components: [part("social_friends_menu"), part("Layout", { alignX: "left", spacing: 8 })],
      ...options,
    },
    [
      menuButton("chat", "chat", "green", "i18n_12033"),
      menuButton("add", "add_friend", "blue", "i18n_12039"),
      menuButton("black", "block", "red", "i18n_12036"),
      menuButton("report", "warning", "red", "i18n_12038"),
    ],
  );

export const visitButtons = (options: NodeOptions): NodeData =>
  node(
    "menu",
    {
      width: 264,
      height: 90,
      components: [part("Layout", { alignX: "right", spacing: 8 })],
      ...options,
    },
    [
      button("btn_territory", "green", "i18n_12034", { width: 264, height: 80, size: 28 }),
      button("btn_occupy", "orange", "i18n_12035", { width: 240, height: 80, size: 28, active: false }),
    ],
  );
