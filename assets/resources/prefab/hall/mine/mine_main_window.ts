import { type NodeData, Prefab } from "#engine/prefab";
import { countdown, pill } from "#kit/bars";
import { DESIGN_SIZE, label, type NodeOptions, nineSlice, node, part, skeleton, sprite } from "#kit/build";
import { pressable, roundButton, rowLayout } from "#kit/buttons";
import { badge, blocker, bottomSheet, panel, ribbon } from "#kit/panels";
import { outlined } from "#kit/text";
import { fillScreen, wallpaper } from "#kit/windows";
import { mineTool } from "./mine_common_item_view";
import { explosion, flyAnimation, rewardTip, soilDebris, stoneDebris } from "./mine_effects";
import { selectFrame, soilBlock, stoneBlock } from "./mine_item";

/** Size of the grid: six blocks across, seven down. */
const MINE_SIZE = { width: 544, height: 634 };
const ZOOM = 1.15;
const MINE_Y = -14;
const FRAME_PADDING = 30;

/** Width of the background, enough for any screen. */
const BACKGROUND_WIDTH = 720 * 5;
const EARTH_HEIGHT = 488;
/** Height of the ground's surface above the center of the screen, before the player has dug. */
const GROUND_TOP = 356;

const earth = (name: string) =>
  sprite(name, "images/hall/mine/earth", {
    mode: "tiled",
    width: BACKGROUND_WIDTH,
    height: EARTH_HEIGHT,
    anchorY: 1 - GROUND_TOP / EARTH_HEIGHT,
  });

/** The sky, which is visible above the ground at the start. */
const sky = sprite("sky", "images/background/mine", {
  mode: "tiled",
  y: GROUND_TOP - 350,
  width: BACKGROUND_WIDTH,
  height: 1280,
});

const background = node("move_bg", {}, [
  sky,
  ...["1", "2", "3", "4", "5", "6", "7", "8", "9"].map(earth),
  sprite("grass", "images/hall/mine/tile_grass", {
    mode: "tiled",
    y: GROUND_TOP - 40,
    width: 94 * 41,
    height: 94,
  }),
]);

const layer = (name: string, children: NodeData[] = [], options: NodeOptions = {}) =>
  node(name, { anchorX: 0, anchorY: 1, ...options }, children);

const hiddenSkeleton = (name: string, path: string) => skeleton(name, path, { active: false });

const mask = layer(
  "mask",
  [
    layer("grids", [layer("shake", [layer("soil_bg"), layer("stone_bg"), layer("select")])], {
      width: MINE_SIZE.width,
      height: MINE_SIZE.height,
    }),
    layer("move_anim_down", [layer("boom")]),
    layer("move_anim_up", [
      layer("item_dig", [hiddenSkeleton("tiegao_dig_spine", "animation/mine/pickaxe")]),
    ]),
    layer("anim", [
      layer("item_dig", [
        hiddenSkeleton("zhayao_dig_spine", "animation/mine/dynamite"),
        node("zuantou_dig_node", { active: false }, [
          sprite("drill", "images/hall/mine/drill", { width: 120, height: 120, angle: -90 }),
        ]),
      ]),
      layer("item_disp"),
      layer("zhafei_xiaoren"),
    ]),
  ],
  { x: -MINE_SIZE.width / 2, y: MINE_SIZE.height / 2, ...MINE_SIZE, components: [part("Mask")] },
);

const mineArea = node(
  "mine_area",
  {
    y: MINE_Y,
    ...MINE_SIZE,
    scale: ZOOM,
    components: [
      part("mine_grid", {
        soilPrefab: new Prefab(soilBlock),
        stonePrefab: new Prefab(stoneBlock),
        selectPrefab: new Prefab(selectFrame),
      }),
    ],
  },
  [mask],
);

const frame = panel(
  "frame",
  {
    y: MINE_Y,
    width: MINE_SIZE.width * ZOOM + FRAME_PADDING,
    height: MINE_SIZE.height * ZOOM + FRAME_PADDING,
  },
  [
    sprite("dark", "images/hall/mine/tile_dark", {
      mode: "tiled",
      width: MINE_SIZE.width * ZOOM,
      height: MINE_SIZE.height * ZOOM,
    }),
  ],
);

/** A gloop that turns the gears. */
const worker = (name: string, gloop: string, options: NodeOptions) =>
  skeleton(name, `animation/gloop/${gloop}`, { ...options, animation: "loop" });

const counter = (name: string, itemId: number, options: NodeOptions) =>
  pill(name, `images/item/item_${itemId}`, "0", { iconName: "spr_item", labelName: "num", ...options });

/** Position of the counters below the upper edge of the screen. */
const COUNTER_POSITION = { top: 163, pinned: true };
const pickaxes = pill("item_tiegao_top", "images/item/item_11070001", "0", {
  x: -236,
  ...COUNTER_POSITION,
  width: 150,
  iconName: "icon:spr",
  labelName: "num:lab",
  components: [part("mine_item_tiegao_view"), part("mine_tiegao_recovery_comp"), pressable(0.96)],
});

const gear = (name: string, x: number) => sprite(name, "images/icon/settings", { x, width: 54, height: 54 });

const depth = node("depth", { y: 384, width: 210, height: 56 }, [
  gear("left_gear", -100),
  gear("right_gear", 100),
  nineSlice("board", "images/kit/button_orange", { width: 190, height: 60 }),
  label("text", "", outlined(32), { y: 4, width: 160, height: 42 }),
]);

const TOOL_POSITION = { bottom: 92, pinned: true };
const toolName = (name: string, text: string, x: number) =>
  label(name, text, "label", { x, bottom: 57, pinned: true, width: 150, height: 30 });

const items = node("item_node", { ...DESIGN_SIZE, components: [fillScreen()] }, [
  // Keep the counters on the left, because a visitor of the crossover event may hide on the right.
  node("top", { x: -134, top: 103, pinned: true, width: 438, height: 50 }, [
    node("layout", { width: 438, height: 50, components: [rowLayout(10)] }, [
      counter("node_item_coin", 11011002, { width: 146 }),
      counter("node_item_diamond", 11011001, { width: 146 }),
      counter("node_item_cookie", 11021011, { width: 126, active: false }),
    ]),
  ]),
  pickaxes,
  counter("item_huangjin_tiegao_top", 11070011, { x: 80, ...COUNTER_POSITION, width: 130 }),
  counter("item_lingshi", 11070004, { x: 240, ...COUNTER_POSITION, width: 160 }),
  toolName("pickaxe:lab", "i18n_21000119", -252),
  toolName("drill:lab", "i18n_21000121", -92),
  toolName("dynamite:lab", "i18n_21000123", 68),
  mineTool("item_tiegao_bottom", 11070001, { x: -252, ...TOOL_POSITION }),
  mineTool("item_zuantou", 11070002, { x: -92, ...TOOL_POSITION }),
  mineTool("item_zhayao", 11070003, { x: 68, ...TOOL_POSITION }),
]);

/** The button for research. It has the same tile as a tool, in the color of the laboratory. */
const research = node(
  "research_btn",
  { x: 240, bottom: 90, pinned: true, width: 140, height: 132, components: [pressable()] },
  [
    nineSlice("tile", "images/kit/button_purple", { width: 140, height: 132 }),
    sprite("flask", "images/icon/research", { y: 8, width: 92, height: 92 }),
    label("name:lab", "i18n_19", "label", { y: -84, width: 168, height: 30 }),
    badge("redpoint", { x: 62, y: 58, active: false }),
  ],
);

export default () =>
  node(
    "mine_main_window",
    {
      ...DESIGN_SIZE,
      components: [
        fillScreen(),
        part("mine_scenery"),
        part("mine_dig_effects", {
          soilDispPfb: new Prefab(soilDebris),
          stoneDispPfb: new Prefab(stoneDebris),
          rewardTipsPrefab: new Prefab(rewardTip),
          flyPrefab: new Prefab(flyAnimation),
          boomPrefab: new Prefab(explosion),
        }),
        part("mine_dig_show"),
        part("mine_digging"),
      ],
    },
    [
      wallpaper("far", "images/background/hall"),
      background,
      worker("worker_up", "sandrew", { x: -232, y: 362, scale: 0.36 }),
      worker("worker_down", "clangus", { x: 226, y: 362, scale: 0.36 }),
      frame,
      mineArea,
      depth,
      bottomSheet("board", { height: 236 }),
      ribbon("ribbon", "i18n_154", { top: 14, pinned: true, width: 380, height: 80, color: "orange" }),
      roundButton("close_btn", "back", { x: -304, top: 22, pinned: true }),
      roundButton("help_btn", "info", { x: 304, top: 22, pinned: true }),
      items,
      countdown("countdown", "", { x: -72, top: 167, pinned: true, width: 138, height: 38 }),
      research,
      node("left_corner", { x: -330, y: -600 }),
      node("reward_tips"),
      // Show flying items at half their normal size, because many fly at the same time.
      node("fly_anim", { scale: 0.5 }),
      blocker("touch_block", { ...DESIGN_SIZE, active: false }),
    ],
  );
