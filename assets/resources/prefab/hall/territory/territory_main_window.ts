import type { NodeData } from "#engine/prefab";
import { bar, countdown, pill } from "#kit/bars";
import { label, type NodeOptions, node, part, sprite } from "#kit/build";
import { inLine, pressable } from "#kit/buttons";
import { badge, inner, plate } from "#kit/panels";
import { outlined, texts } from "#kit/text";
import { bbqSlot, closedPart, door, FARMER, farmErrand, nextDoor } from "./territory_parts";

const SIZE = { width: 720, height: 1280 };
const atTop = (top: number) => [part("Align", { top })];
const atBottom = (bottom: number) => [part("Align", { bottom })];

/** The farm ends so far above the lower edge: doors and chat stand below it. */
const FARM = 134;
const FARM_SIZE = { width: 720, height: 380 };
const THIEVES_PATH = 288;

const owner = node("top", { y: 590, width: 720, height: 100, components: atTop(8) }, [
  plate("board", { left: 10, width: 348, height: 88 }, []),
  node("btn_datail", { left: 10, width: 348, height: 88, components: [pressable(0.98)] }),
  node("icon", { left: 16, width: 80, height: 80 }),
  label("g_name:lab", "", texts.bright, { left: 106, y: 17, width: 236, height: 34, align: "left" }),
  sprite("power_icon", "images/icon/weapon", { left: 104, y: -20, width: 32, height: 32 }),
  label("fp:lab", "", texts.gold, { left: 140, y: -20, width: 200, height: 32, align: "left" }),
  node("power", { right: 10, width: 200, height: 88 }, [
    pill("energy", "images/icon/meat", "", { y: 18, width: 190, height: 44 }),
    label("brawn:lab", "", texts.bright, { x: 16, y: 18, width: 124, height: 34 }),
    label("countdown:lab", "", texts.brightTiny, { x: 16, y: -20, width: 124, height: 26 }),
  ]),
]);

/** Where the gloops stand that defend the barbecue: three on each side of it. */
const POSTS = [-158, 158, -234, 234, -310, 310];
const defenders = POSTS.flatMap((x, place) => {
  const look = { x, y: place < 2 ? -6 : 12, scaleX: x < 0 ? 0.62 : -0.62, active: false };
  const figure = (name: string, y = 0) => {
    const data = node(`${name}${place + 1}`, { ...look, y: look.y + y, components: [part("Skeleton")] });
    return { ...data, scaleY: 0.62 };
  };
  return [figure("wing", 42), figure("spine")];
});

const grill = (name: string, options: NodeOptions, children: NodeData[] = []) =>
  node(name, { width: 720, height: 160, ...options }, children);

const barbecue = [
  grill("spine_view", { y: 40, components: atTop(462) }, defenders),
  node(
    "bbq_spine:ske",
    {
      y: 0,
      scale: 0.86,
      components: [part("Skeleton", { path: "animation/farm/barbecue" }), part("Align", { top: 584 })],
    },
    [
      node("tip_qipaoRoot", { x: 78, y: 150, width: 84, height: 84 }, [
        sprite("bubble", "images/icon/chat", { width: 92, height: 92 }),
        sprite("icon", "images/icon/meat", { y: 6, width: 46, height: 46 }),
      ]),
    ],
  ),
  plate("bbq", { y: -14, width: 250, height: 44, components: atTop(596) }, [
    label("bbq_name:lab", "", texts.brightSmall, { width: 230, height: 34 }),
  ]),
  node("bbq_time", { y: 190, width: 240, height: 64, active: false, components: atTop(360) }, [
    label("title", "i18n_445", outlined(19), { top: 0, width: 240, height: 24 }),
    countdown("clock", "", { bottom: 0, width: 168 }),
    label("occupy:lab", "", texts.brightSmall, { x: 14, bottom: 3, width: 116, height: 32 }),
  ]),
  node("btn_bbq", { y: 50, width: 216, height: 190, components: [part("Button"), ...atTop(420)] }),
];

const liege = [
  node("btn_liege", { x: 296, y: 440, width: 116, height: 120, components: [pressable(), ...atTop(112)] }, [
    sprite("disc", "images/kit/round_purple", { y: 10, width: 92, height: 92 }),
    sprite("icon", "images/icon/liege", { y: 14, width: 76, height: 76 }),
  ]),
  node("liege_icon:spr", {
    x: 296,
    y: 440,
    width: 84,
    height: 84,
    components: [part("Sprite"), ...atTop(120)],
  }),
  node("liege", { x: 296, y: 440, width: 116, height: 120, components: atTop(112) }, [
    label("name:lab", "i18n_411", outlined(20), { bottom: 0, width: 116, height: 26 }),
    badge("redpoint", { right: 8, top: 0, width: 34, height: 34, active: false }),
  ]),
];

/** What the player has under way elsewhere. */
const column = (name: string, x: number, cells: number) =>
  node(
    name,
    { x, top: 0, width: 212, height: 88 * cells },
    Array.from({ length: cells }, (_, cell) =>
      node(`cell${cell + 1}`, { top: 88 * cell, width: 212, height: 82 }),
    ),
  );

const errands = node("state_layout", { x: -244, y: 300, width: 212, height: 440, components: atTop(110) }, [
  column("bbq_view", 0, 3),
  // Beside the others: below them stand the defenders.
  column("farm_view", 222, 2),
]);

// The farm

const PLOTS = [
  { x: 20, y: 78 },
  { x: 206, y: 78 },
  { x: 20, y: -92 },
  { x: 206, y: -92 },
];
const inFarm = (name: string, children: NodeData[] = [], options: NodeOptions = {}) =>
  node(name, { y: -308, ...FARM_SIZE, components: atBottom(FARM), ...options }, children);

const worker = (name: string, place: NodeOptions) =>
  node(name, {
    width: 84,
    height: 96,
    anchorY: 0,
    active: false,
    ...place,
    components: [part("Skeleton", { path: FARMER }), pressable()],
  });

const experience = bar(":pro", {
  x: -212,
  y: -480,
  width: 210,
  height: 36,
  color: "green",
  progress: 0,
  components: atBottom(FARM + 14),
});

const farm = [
  inFarm("func_bgs", [
    inner("farm", { x: -224, width: 246, height: 320, tone: "leaf", opacity: 170 }),
    inner("farm_plant", { x: 118, width: 410, height: 356, tone: "sand", opacity: 150 }),
  ]),
  node("farm", { x: -224, y: -308, width: 230, height: 230, components: atBottom(FARM + 70) }),
  inFarm("farm_plant", [
    ...PLOTS.map((place, plot) => node(`plant${plot + 1}`, { ...place, width: 176, height: 150 })),
    ...PLOTS.map(({ x, y }, plot) => worker(`farmer${plot + 1}:ske`, { x: x + 52, y: y - 40, scale: 0.42 })),
    ...PLOTS.map((_, plot) => worker(`thief_${plot + 1}`, { x: THIEVES_PATH, y: 150, scale: 0.42 })),
  ]),
  node("farm_title", { active: false }),
  {
    ...experience,
    children: [
      ...(experience.children ?? []),
      node("icon", { x: -100, width: 54, height: 54 }, [
        sprite("disc", "images/kit/round_green", { width: 54, height: 54 }),
        label("lv:lab", "1", outlined(26), { y: 2, width: 44, height: 34 }),
      ]),
      label("exp:lab", "", texts.brightTiny, { x: 16, width: 160, height: 28 }),
    ],
  },
];

const locks = node(
  "func_lock",
  { ...SIZE, components: [part("Align", { left: 0, right: 0, top: 0, bottom: 0 })] },
  [
    closedPart("bbq", "images/icon/barbecue", "i18n_444", { y: 70, components: atTop(490) }),
    closedPart("farm", "images/icon/farm", "i18n_13841", {
      x: -224,
      y: -308,
      components: atBottom(FARM + 130),
    }),
    closedPart("farm_plant", "images/icon/seeds", "i18n_21000023", {
      x: 118,
      y: -308,
      components: atBottom(FARM + 130),
    }),
  ],
);

// Ways on

const ways = (name: string, doors: NodeData[]) =>
  node(name, { width: 720, height: 92, active: false, components: [inLine(24)] }, doors);

const doors = node("bottom_bg", { y: -540, width: 720, height: 92, components: atBottom(48) }, [
  ways("self", [
    door("btn_report", "battle_report", "i18n_426", { color: "orange" }),
    door("btn_shop", "shop", "i18n_212", { color: "green" }),
    door("btn_nei", "neighbors", "i18n_420"),
  ]),
  ways("other", [
    door("btn_home", "hall", "i18n_447", { color: "green" }),
    door("btn_nei", "neighbors", "i18n_420"),
  ]),
]);

const neighbours = node(
  "neighbor",
  { y: 250, width: 720, height: 130, active: false, components: atTop(300) },
  [node("change_view", { width: 720, height: 130 }, [nextDoor("left", -292), nextDoor("right", 292)])],
);

/** A land, the player's own or another one: whose it is, the barbecue and its defenders, the farm. */
export default () =>
  node(
    "territory_main_window",
    { ...SIZE, components: [part("Align", { left: 0, right: 0, top: 0, bottom: 0 })] },
    [
      sprite("bg_ske", "images/background/farm", {
        ...SIZE,
        components: [part("Align", { cover: true }), part("InputBlocker")],
      }),
      node("self_view"),
      ...farm.slice(0, 1),
      ...barbecue,
      ...farm.slice(1),
      locks,
      errands,
      ...liege,
      owner,
      neighbours,
      doors,
      node("chat_entrance_view", { width: 720, height: 46, components: atBottom(0) }),
      node("change:ske", {
        y: -690,
        active: false,
        components: [part("Skeleton", { path: "animation/farm/clouds" }), part("Opacity")],
      }),
      bbqSlot,
      farmErrand,
    ],
  );
