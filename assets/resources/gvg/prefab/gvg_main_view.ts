import type { NodeData } from "#engine/prefab";
import { pill } from "#kit/bars";
import { DESIGN_SIZE, label, type NodeOptions, nineSlice, node, part, sprite } from "#kit/build";
import { type ButtonColor, button, pressable, roundButton } from "#kit/buttons";
import { palette } from "#kit/palette";
import { card, plate } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";
import { fill } from "#kit/windows";

const ICON_FOLDER = "images/icon/";
const MAP_FOLDER = "gvg/images/map/";
const UI_FOLDER = "gvg/images/ui/";
/** Size of the minimap, in the proportions of the whole map. */
const MINI_MAP_SIZE = { width: 230, height: 193 };
const PADDING = 7;
const TOOL_SIZE = { width: 104, height: 94 };
const ROW_SIZE = { width: 230, height: 52 };
/** Position and size of the hints above the chat line. */
const HINT_BOX = { bottom: 62, width: 688, height: 92 };

const countdownPlate = plate("time_countdown", { y: 2, width: 320, height: 84 }, [
  label("timeName", "", textStyles.brightSmall, { x: -22, y: 20, width: 230, height: 28 }),
  label("time", "00:00:00", outlined(34, palette.brightYellow), { x: -22, y: -14, width: 220, height: 42 }),
  roundButton("tip", "info", { right: 8, width: 50 }),
]);

const counters = [
  ["images/item/item_11011001", "0"],
  [`${UI_FOLDER}gvg_energy_icon`, "100%"],
  ["images/item/item_11023001", "0"],
].map(([icon, text], index) =>
  pill(`node_item_${index}`, icon, text, {
    y: 52 - index * 52,
    width: 158,
    height: 44,
    components: [pressable(0.95)],
  }),
);

/** A round button on the map, with its name below. */
const tool = (name: string, icon: string, text: string, color: ButtonColor) =>
  node(name, { ...TOOL_SIZE, components: [pressable(0.92)] }, [
    sprite("disc", `images/kit/round_${color}`, { y: 10, width: 74, height: 74 }),
    sprite("icon:spr", icon, { y: 13, width: 54, height: 54 }),
    label("name:lab", text, outlined(20), { y: -33, width: TOOL_SIZE.width, height: 28 }),
  ]);

const column = (name: string, options: NodeOptions & { alignY?: string }, children: NodeData[]) => {
  const { alignY = "bottom", components = [], ...nodeOptions } = options;
  const layout = part("Layout", { type: "column", spacing: 8, alignY, alignX: "left" });
  return node(name, { ...nodeOptions, components: [layout, ...components] }, children);
};

/** A button that shows or hides the part below it. */
const switcher = (name: string, icon: string, isOpen: boolean) =>
  nineSlice(name, "images/kit/dark", { width: 92, height: 50, components: [pressable(0.94)] }, [
    sprite("icon", icon, { x: -18, width: 40, height: 40 }),
    sprite("arrow", `${ICON_FOLDER}arrow_right`, { x: 24, width: 30, height: 30, scaleX: isOpen ? -1 : 1 }),
  ]);

const miniMap = card(
  "minimap",
  {
    width: MINI_MAP_SIZE.width + 2 * PADDING,
    height: MINI_MAP_SIZE.height + 2 * PADDING,
    components: [part("gvg_minimap_comp")],
  },
  [
    node(
      "view",
      {
        ...MINI_MAP_SIZE,
        x: -MINI_MAP_SIZE.width / 2,
        y: -MINI_MAP_SIZE.height / 2,
        anchorX: 0,
        anchorY: 0,
        components: [part("Mask", { shape: "rounded", radius: 18 })],
      },
      [
        node("land", { components: [part("Graphics")] }),
        node("cities"),
        nineSlice("window", "images/kit/chosen", { anchorX: 0, anchorY: 0, width: 40, height: 70 }),
        sprite("self", `${ICON_FOLDER}pin`, { width: 34, height: 34, anchorY: 0 }),
      ],
    ),
  ],
);

const marchRow = (index: number) =>
  node(`row${index}`, { ...ROW_SIZE, components: [pressable(0.97)] }, [
    sprite("banner:spr", `${MAP_FOLDER}banner_blue`, { left: 8, width: 32, height: 44 }),
    label("name:lab", "", outlined(20), { left: 44, y: 11, width: 118 }),
    label("city:lab", "", outlined(18), { left: 44, y: -12, width: 118 }),
    label("time:lab", "", outlined(20), { right: 8, width: 60, align: "right" }),
  ]);

const marches = plate(
  "march",
  {
    width: ROW_SIZE.width,
    height: 70,
    active: false,
    components: [part("Layout", { type: "column", padding: 8, fits: true }), part("gvg_march_comp")],
  },
  [
    ...[1, 2, 3, 4, 5].map(marchRow),
    label("none", "i18n_31610016", "brightTiny", { width: ROW_SIZE.width - 20, height: 50 }),
  ],
);

const nextStep = node("next", { ...HINT_BOX, components: [part("gvg_next_step")] }, [
  card("panel", { width: HINT_BOX.width, height: HINT_BOX.height }, [
    sprite("icon:spr", `${ICON_FOLDER}march`, { left: 16, width: 62, height: 62 }),
    label("text:lab", "", "strong", {
      x: 88 - HINT_BOX.width / 2,
      anchorX: 0,
      width: 296,
      height: 66,
      overflow: "shrink",
      align: "left",
    }),
    label("time:lab", "", textStyles.heading, { right: 206, width: 84, height: 40, align: "right" }),
    button("btn", "green", "i18n_31610028", {
      right: 14,
      width: 184,
      height: 72,
      size: 27,
      cost: { icon: "images/item/item_11011001", text: "" },
    }),
  ]),
]);

const reviveHint = card("relive", { ...HINT_BOX, active: false }, [
  sprite("fire", `${MAP_FOLDER}camp_fire`, { left: 12, width: 98, height: 74 }),
  node("reliveTip", { x: -34, width: 330, height: 80 }, [
    label("cd", "", textStyles.heading, { y: 17, width: 330, height: 40 }),
    label("reliveTip", "", "quiet", { y: -20, width: 330, height: 32 }),
  ]),
  button("relive_btn", "orange", "i18n_31610015", {
    right: 14,
    width: 200,
    height: 72,
    size: 27,
    cost: { icon: "images/item/item_11023001", text: "" },
  }),
]);

const overlay = node(
  "FLY",
  { ...DESIGN_SIZE, components: [fill(), part("gvg_fly_tip_ctrl"), part("gvg_marquee_ctrl")] },
  [
    plate(
      "marquee",
      { left: 112, right: 184, top: 118, pinned: true, width: 424, height: 42, active: false },
      [
        node(
          "view",
          {
            left: 10,
            right: 10,
            top: 1,
            bottom: 1,
            pinned: true,
            width: 404,
            height: 40,
            components: [part("Mask")],
          },
          [label("text:lab", "", textStyles.brightSmall, { anchorX: 0 })],
        ),
      ],
    ),
    // The tip starts so low that it ends no higher than other tips after it has risen.
    node("tip", { y: -110, width: 640, height: 60, active: false }, [
      label("text:lab", "", outlined(40), { width: 640, height: 56 }),
    ]),
    node("gvg_timenode_tip", { y: 250, width: 240, height: 200, components: [part("gvg_time_node_tip")] }, [
      node("panel", { width: 240, height: 200, active: false }, [
        label("number:lab", "", outlined(130, palette.brightYellow), { width: 240, height: 170 }),
      ]),
    ]),
  ],
);

export default () =>
  node("gvg_main_view", { ...DESIGN_SIZE, components: [fill()] }, [
    sprite("alert", `${UI_FOLDER}alarm`, { ...DESIGN_SIZE, active: false, components: [fill()] }),
    node("TOP", { top: 0, pinned: true, width: 720, height: 130 }, [countdownPlate]),
    roundButton("btn_back", "back", { left: 14, top: 26, pinned: true, width: 72 }),
    node("RIGHT_0", { right: 4, top: 18, pinned: true, width: 170, height: 160 }, [
      node("info_view", { width: 170, height: 160 }, counters),
    ]),
    column("LEFT_0", { left: 10, top: 122, pinned: true, width: 240, height: 620, alignY: "top" }, [
      switcher("mini_map_ui", `${ICON_FOLDER}map`, true),
      miniMap,
      switcher("march_ui", `${ICON_FOLDER}march`, false),
      marches,
    ]),
    column("LEFT_1", { left: 6, bottom: 164, pinned: true, ...TOOL_SIZE, height: 200 }, [
      tool("btn_4", `${ICON_FOLDER}refresh`, "i18n_31610012", "purple"),
      tool("btn_5", `${ICON_FOLDER}target`, "i18n_31610013", "yellow"),
    ]),
    column("RIGHT_1", { right: 6, bottom: 164, pinned: true, ...TOOL_SIZE, height: 410 }, [
      tool("btn_1", `${ICON_FOLDER}battle_report`, "i18n_31610010", "orange"),
      tool("btn_2", `${ICON_FOLDER}ranking`, "i18n_9933", "purple"),
      tool("btn_3", `${ICON_FOLDER}help`, "i18n_31610011", "blue"),
      tool("btn_4", `${UI_FOLDER}narrow`, "i18n_9935", "green"),
    ]),
    node("BTM", { bottom: 0, pinned: true, width: 720, height: 220 }, [
      node("chat_gvg_entrance_view", { bottom: 10, width: 688, height: 42 }),
      nextStep,
      reviveHint,
      button("set_line_up", "green", "i18n_31610014", { bottom: 62, width: 420, height: 100, active: false }),
    ]),
    overlay,
  ]);
