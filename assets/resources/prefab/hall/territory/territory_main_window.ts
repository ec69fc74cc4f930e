import { type NodeData, ref } from "#engine/prefab";
import { bar, countdown, pill } from "#kit/bars";
import { DESIGN_SIZE, label, type NodeOptions, node, part, skeleton, sprite } from "#kit/build";
import { pressable, rowLayout } from "#kit/buttons";
import { badge, plate } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";
import { fill } from "#kit/windows";
import { ground, landPosition, spaceShares, wilds } from "./territory_ground";
import {
  BBQ_SLOT_SIZE,
  bbqSlot,
  buildingButton,
  ERRAND_SIZE,
  FARMER_PATH,
  farmErrand,
  lockedPart,
  neighborButton,
} from "./territory_parts";

const TERRITORY_FOLDER = "images/territory/";
const { cottage: COTTAGE_SHARE, fire: FIRE_SHARE, farm: FARM_SHARE, street: STREET_SHARE } = spaceShares;

const owner = node("top", { width: 720, height: 100, ...landPosition(54, 0) }, [
  plate("board", { left: 10, width: 348, height: 88 }, []),
  node("btn_datail", { left: 10, width: 348, height: 88, components: [pressable(0.98)] }),
  node("icon", { left: 16, width: 80, height: 80 }),
  label("g_name:lab", "", textStyles.bright, { left: 106, y: 17, width: 236, height: 34 }),
  sprite("power_icon", "images/icon/weapon", { left: 104, y: -20, width: 32, height: 32 }),
  label("fp:lab", "", textStyles.gold, { left: 140, y: -20, width: 200, height: 32 }),
  node("power", { right: 10, width: 200, height: 88 }, [
    pill("energy", "images/icon/meat", "", { y: 18, width: 190, height: 44 }),
    label("brawn:lab", "", textStyles.bright, { x: 16, y: 18, width: 124, height: 34 }),
    label("countdown:lab", "", textStyles.brightTiny, { x: 16, y: -20, width: 124, height: 26 }),
  ]),
]);

// The fire

/** Positions of the gloops that defend the barbecue. Those further back are drawn first. */
const DEFENDER_POSITIONS = [
  { x: -176, y: -64 },
  { x: 176, y: -64 },
  { x: -280, y: 0 },
  { x: 280, y: 0 },
  { x: -180, y: 66 },
  { x: 180, y: 66 },
];
const GLOOP_SCALE = 0.54;
const defenders = DEFENDER_POSITIONS.map((post, index) => ({ ...post, index: index + 1 }))
  .sort((a, b) => b.y - a.y)
  .flatMap(({ x, y, index }) => {
    const figure = (name: string, above = 0) => ({
      ...skeleton(`${name}${index}`, "", { x, y: y + above, active: false }),
      scaleX: x < 0 ? GLOOP_SCALE : -GLOOP_SCALE,
      scaleY: GLOOP_SCALE,
    });
    return [figure("wing", 40), figure("spine")];
  });

const barbecue = [
  sprite("fireplace", `${TERRITORY_FOLDER}fireplace`, {
    width: 680,
    height: 240,
    ...landPosition(545, FIRE_SHARE),
  }),
  node("spine_view", { width: 720, height: 240, ...landPosition(545, FIRE_SHARE) }, defenders),
  node(
    "bbq_spine:ske",
    { scale: 0.86, ...landPosition(592, FIRE_SHARE, part("Skeleton", { path: "animation/farm/barbecue" })) },
    [
      node("tip_qipaoRoot", { x: 78, y: 150, width: 84, height: 84 }, [
        sprite("bubble", "images/icon/chat", { width: 92, height: 92 }),
        sprite("icon", "images/icon/meat", { y: 6, width: 46, height: 46 }),
      ]),
    ],
  ),
  plate("bbq", { width: 250, height: 44, ...landPosition(632, FIRE_SHARE) }, [
    label("bbq_name:lab", "", textStyles.brightSmall, { width: 230, height: 34 }),
  ]),
  node("bbq_time", { width: 240, height: 64, active: false, ...landPosition(424, FIRE_SHARE) }, [
    label("title", "i18n_445", outlined(19), { top: 0, width: 240, height: 24 }),
    countdown("clock", "", { bottom: 0, width: 168 }),
    label("occupy:lab", "", textStyles.brightSmall, { x: 14, bottom: 3, width: 116, height: 32 }),
  ]),
  node("btn_bbq", { width: 216, height: 190, ...landPosition(530, FIRE_SHARE, part("Button")) }),
];

const BANNER_OPTIONS = { x: 292, width: 132, height: 148 };
/**
 * The liege's banner and avatar. The button is in front of them, because the avatar would take its touches.
 */
const liege = [
  node("liege_banner", { ...BANNER_OPTIONS, ...landPosition(272, COTTAGE_SHARE) }, [
    sprite("banner", `${TERRITORY_FOLDER}banner`),
    sprite("icon", "images/icon/liege", { y: 12, width: 76, height: 76 }),
  ]),
  node("liege_icon:spr", {
    x: BANNER_OPTIONS.x,
    width: 84,
    height: 84,
    ...landPosition(260, COTTAGE_SHARE, part("Sprite")),
  }),
  node("liege", { ...BANNER_OPTIONS, ...landPosition(272, COTTAGE_SHARE) }, [
    label("name:lab", "i18n_411", outlined(22), { bottom: -8, width: 130, height: 28 }),
    badge("redpoint", { right: 4, top: 0, width: 34, height: 34, active: false }),
  ]),
  node("btn_liege", {
    ...BANNER_OPTIONS,
    ...landPosition(272, COTTAGE_SHARE, part("Button", { pressScale: 0.94, face: ref("^liege_banner") })),
  }),
];

/** A row of cells that show what the player is doing in other camps or farms. */
const cellRow = (name: string, cells: number, cell: { width: number; height: number }) =>
  node(
    name,
    { width: (cell.width + 8) * cells - 8, height: cell.height },
    Array.from({ length: cells }, (_, index) =>
      node(`cell${index + 1}`, { left: (cell.width + 8) * index, ...cell }),
    ),
  );

const columnLayout = part("Layout", { type: "column", spacing: 6, alignX: "left", alignY: "top" });
const errands = node("state_layout", { width: 696, height: 150, ...landPosition(182, 0, columnLayout) }, [
  cellRow("bbq_view", 3, BBQ_SLOT_SIZE),
  cellRow("farm_view", 2, ERRAND_SIZE),
]);

// The farm

const PLOT_POSITIONS = [
  { x: 4, y: 78 },
  { x: 188, y: 78 },
  { x: 4, y: -78 },
  { x: 188, y: -78 },
];
const PEN_X = -234;
const GARDEN_X = 96;
const THIEVES_X = 326;
const FARM_SIZE = { width: 720, height: 340 };
const farmLayer = (name: string, children: NodeData[] = []) =>
  node(name, { ...FARM_SIZE, ...landPosition(820, FARM_SHARE) }, children);

/** A gloop that helps on the farm, or steals from it. It faces left, towards the crops. */
const worker = (name: string, options: NodeOptions) =>
  skeleton(name, FARMER_PATH, {
    width: 84,
    height: 96,
    anchorY: 0,
    scale: 0.42,
    scaleX: -0.42,
    active: false,
    ...options,
    components: [pressable()],
  });

const experienceBar = bar(
  ":pro",
  { x: PEN_X, width: 200, height: 36, color: "green", progress: 0, ...landPosition(964, FARM_SHARE) },
  [
    node("icon", { x: -96, width: 54, height: 54 }, [
      sprite("disc", "images/kit/round_green", { width: 54, height: 54 }),
      label("lv:lab", "1", outlined(26), { y: 2, width: 44, height: 34 }),
    ]),
    label("exp:lab", "", textStyles.brightTiny, { x: 16, width: 150, height: 28 }),
  ],
);

const farm = [
  farmLayer("func_bgs", [
    sprite("farm", `${TERRITORY_FOLDER}pen`, { x: PEN_X, width: 252, height: 336 }),
    sprite("farm_plant", `${TERRITORY_FOLDER}garden`, { x: GARDEN_X, width: 412, height: 336 }),
  ]),
  node("farm", { x: PEN_X, width: 230, height: 230, ...landPosition(826, FARM_SHARE) }),
  farmLayer("farm_plant", [
    ...PLOT_POSITIONS.map((position, plot) =>
      node(`plant${plot + 1}`, { ...position, width: 176, height: 150 }),
    ),
    node("clocks", FARM_SIZE),
    ...PLOT_POSITIONS.map(({ x, y }, plot) => worker(`farmer${plot + 1}:ske`, { x: x + 52, y: y - 40 })),
    ...PLOT_POSITIONS.map((_, plot) => worker(`thief_${plot + 1}`, { x: THIEVES_X, y: 150 })),
  ]),
  node("farm_title", { active: false }),
  experienceBar,
];

const locks = node("func_lock", { ...DESIGN_SIZE, components: [fill()] }, [
  lockedPart("bbq", "images/icon/barbecue", "i18n_444", landPosition(545, FIRE_SHARE)),
  lockedPart(
    "farm",
    "images/icon/farm",
    "i18n_13841",
    { x: PEN_X, ...landPosition(820, FARM_SHARE) },
    wilds.farm,
  ),
  lockedPart(
    "farm_plant",
    "images/icon/seeds",
    "i18n_21000023",
    { x: GARDEN_X + 40, ...landPosition(820, FARM_SHARE) },
    wilds.crops,
  ),
]);

// Buttons

const buttonRow = (name: string, buttons: NodeData[]) =>
  node(name, { width: 440, height: 120, active: false, components: [rowLayout(16)] }, buttons);

const buildingButtons = node("bottom_bg", { width: 720, height: 120, ...landPosition(1044, STREET_SHARE) }, [
  buttonRow("self", [
    buildingButton("btn_report", "board", "i18n_426"),
    buildingButton("btn_shop", "stall", "i18n_212"),
    buildingButton("btn_nei", "neighbours", "i18n_420"),
  ]),
  buttonRow("other", [
    buildingButton("btn_home", "home", "i18n_447"),
    buildingButton("btn_nei", "neighbours", "i18n_420"),
  ]),
]);

/** The neighboring camps, to which the street leads. */
const neighbors = node(
  "neighbor",
  { width: 720, height: 130, active: false, ...landPosition(1040, STREET_SHARE) },
  [
    node("change_view", { width: 720, height: 130 }, [
      neighborButton("left", -288),
      neighborButton("right", 288),
    ]),
  ],
);

/** A camp, the player's own or another one: its owner, the barbecue with its defenders, and the farm. */
export default () =>
  node("territory_main_window", { ...DESIGN_SIZE, components: [fill()] }, [
    node("bg_ske", { ...DESIGN_SIZE, components: [fill(), part("InputBlocker")] }, ground),
    node("self_view"),
    ...farm.slice(0, 1),
    ...barbecue,
    ...farm.slice(1),
    locks,
    errands,
    ...liege,
    owner,
    neighbors,
    buildingButtons,
    node("chat_entrance_view", { bottom: 0, pinned: true, width: 720, height: 46 }),
    skeleton("change:ske", "animation/farm/clouds", {
      y: -690,
      active: false,
      components: [part("Opacity")],
    }),
    bbqSlot,
    farmErrand,
  ]);
