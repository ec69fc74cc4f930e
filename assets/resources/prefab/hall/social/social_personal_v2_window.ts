import { type NodeData, Prefab } from "#engine/prefab";
import { stars } from "#kit/bars";
import { DESIGN_SIZE, label, nineSlice, node, part, sprite } from "#kit/build";
import { button, pressable, roundButton } from "#kit/buttons";
import { dressedGloop } from "#kit/figures";
import { inner, panel, ribbon } from "#kit/panels";
import { friendsMenu, profileHeader, properties, visitButtons } from "./card_parts";

const PANEL_SIZE = { width: 688, height: 1150 };
const INNER_WIDTH = 632;
const GLOOP_AREA_SIZE = { width: INNER_WIDTH, height: 430 };
const BOARD_SIZE = { width: INNER_WIDTH, height: 296 };

/** A slot, whose icon is visible while it is empty. */
const slotNode = (name: string, icon: string, x: number, y: number, children: NodeData[]) =>
  node(name, { x, y, width: 96, height: 96 }, [
    nineSlice("slot", "images/kit/slot", { width: 96, height: 96 }),
    sprite("sign", `images/icon/${icon}`, { width: 54, height: 54, opacity: 150 }),
    ...children,
  ]);

const itemSize = { width: 92, height: 92 };
const wing = sprite("quality", "", { ...itemSize, active: false }, [
  sprite("icon", "", { width: 74, height: 74 }),
]);

/** The player's leading gloop, with its equipment on both sides. */
const hero = node(
  "top",
  { top: 0, ...GLOOP_AREA_SIZE, components: [part("social_personal_role_equip_view")] },
  [
    inner("sky", { ...GLOOP_AREA_SIZE, tone: "sky" }),
    node("role", { width: 330, height: GLOOP_AREA_SIZE.height, components: [pressable(1)] }, [
      node("role_model", { y: -150 }, [dressedGloop("role")]),
      sprite("quality", "", { x: -128, y: 176, scale: 0.8 }),
      label("name:lab", "", "bright", { y: 184, width: 210, height: 36 }),
      label("level:lab", "", "brightSmall", { y: 152, width: 210, height: 30 }),
      stars("star", 3, { y: -184, size: 34 }),
    ]),
    node("equip", GLOOP_AREA_SIZE, [
      slotNode("weapon", "weapon", -248, 116, [node("icon", itemSize)]),
      slotNode("armor", "armor", -248, 0, [node("icon", itemSize)]),
      slotNode("mount", "mounts", -248, -116, [node("mount_item", { ...itemSize, scale: 0.8 })]),
      slotNode("artifact", "rings", 248, 55, [node("artifact_item", itemSize)]),
      slotNode("wing", "wings", 248, -55, [wing]),
    ]),
  ],
);

const blop = node("social_personal_blop_Item", { width: 68, height: 68 }, [
  nineSlice("hero_bg", "images/kit/slot", { width: 68, height: 68 }, [
    sprite("icon", "", { width: 56, height: 56, y: 2 }),
  ]),
]);

const line = (name: string, title: string, y: number): NodeData =>
  node(name, { y, width: BOARD_SIZE.width - 24, height: 80 }, [
    label("title:lab", title, "strong", { left: 12, width: 146, height: 40 }),
    node("Layout", {
      right: 0,
      width: 440,
      height: 76,
      components: [part("Layout", { alignX: "left", spacing: 6, countsScale: true })],
    }),
  ]);

const collection = part("social_personal_blop_pet_skill_view", { pfbBlopItem: new Prefab(blop) });

const center = node(
  "center",
  { top: 254, width: INNER_WIDTH, height: GLOOP_AREA_SIZE.height + BOARD_SIZE.height + 12 },
  [
    hero,
    node("btm", { bottom: 0, ...BOARD_SIZE }, [
      inner("board", BOARD_SIZE),
      node("blop_pet_skill", { ...BOARD_SIZE, components: [collection] }, [
        line("gloop", "i18n_28", 92),
        line("pet", "i18n_351", 0),
        line("skill", "i18n_29", -92),
      ]),
      properties("prop", { ...BOARD_SIZE, active: false }),
      button("change:but", "blue", "i18n_13845", { right: 12, top: -54, width: 140, height: 60 }),
    ]),
  ],
);

const bottomButtons = node("btm", { bottom: 40, width: INNER_WIDTH, height: 112 }, [
  friendsMenu({ left: 0 }),
  visitButtons({ right: 0 }),
  roundButton("close:but", "close", { x: PANEL_SIZE.width / 2 - 22, y: PANEL_SIZE.height - 118 }),
]);

export default () =>
  node("social_personal_v2_window", DESIGN_SIZE, [
    panel("windowNode", PANEL_SIZE, [
      profileHeader("top", { top: 58 }),
      center,
      bottomButtons,
      ribbon("ribbon", "i18n_354", { width: 420, y: PANEL_SIZE.height / 2 + 2, color: "blue" }),
    ]),
  ]);
