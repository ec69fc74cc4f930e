import { Prefab } from "#engine/prefab";
import { bar } from "#kit/bars";
import { DESIGN_SIZE, label, nineSlice, node, part, richText, skeleton, sprite } from "#kit/build";
import { button, roundButton } from "#kit/buttons";
import { palette } from "#kit/palette";
import { panel, plate, ribbon } from "#kit/panels";
import { outlined } from "#kit/text";
import { fillScreen, wallpaper } from "#kit/windows";
import box from "./dig_treasure_box";
import boxBg from "./dig_treasure_box_bg";
import gem from "./dig_treasure_gem";
import rewardCell from "./dig_treasure_reward_cell";
import rewardTips from "./dig_treasure_reward_tips";
import topGem from "./dig_treasure_top_gem";

const IMAGE_FOLDER = "images/hall/activity/dig_treasure/";

/** Position and size of the board with the blocks. */
const BOARD_AREA = { y: -186, width: 640, height: 640 };
/** Y position of the chest, which has the slots for treasures around it. */
const CHEST_Y = 262;
const blockGridLayout = part("Layout", { type: "grid", spacing: 0, alignX: "left", alignY: "top" });

/**
 * Position and width of the progress bar. Each chest is above the point of the bar at which it can be opened.
 */
const PROGRESS_BAR_AREA = { y: 474, width: 480 };

const sandBurst = node("burst", {
  components: [
    part("gravity_comp", {
      pictures: [`${IMAGE_FOLDER}sand_1`, `${IMAGE_FOLDER}sand_2`],
      flight: { speed: [140, 420], size: [12, 26], life: [0.35, 0.7], spread: 170 },
    }),
  ],
});

const prefabs = {
  tilePrefab: new Prefab(boxBg()),
  blockPrefab: new Prefab(box()),
  gemPrefab: new Prefab(gem()),
  burstPrefab: new Prefab(sandBurst),
  rewardPrefab: new Prefab(rewardCell()),
};

const chest = skeleton("ani:ske", "animation/dig_treasure/chest", { y: CHEST_Y - 66, animation: "loop" }, [
  button("top_reward_bg", "green", "i18n_201", { y: -26, width: 210, height: 76, active: false }),
]);

const bottom = node("bottom", { bottom: 0, pinned: true, width: 720, height: 120 }, [
  label("caption", "i18n_15917", outlined(21), { y: 40, width: 680, height: 30 }),
  roundButton("close", "back", { x: -308, y: -16 }),
  plate("Layout", { x: -186, y: -16, width: 152, height: 54 }, [richText("layer:ric", outlined(27))]),
  nineSlice("time", "images/kit/pill", { x: 16, y: -16, width: 236, height: 46 }, [
    label("txt:lab", "", outlined(20), { width: 214, height: 32 }),
  ]),
  button("shop", "orange", "i18n_388", {
    x: 244,
    y: -16,
    width: 196,
    height: 76,
    size: 27,
    icon: "images/icon/shop",
    pays: false,
  }),
]);

export default () =>
  node(
    "dig_treasure_window",
    { ...DESIGN_SIZE, components: [fillScreen(), part("dig_treasure_window", prefabs)] },
    [
      wallpaper("beach", `${IMAGE_FOLDER}beach`),
      bar("reward:pro", {
        ...PROGRESS_BAR_AREA,
        y: PROGRESS_BAR_AREA.y - 26,
        height: 26,
        color: "orange",
        progress: 0,
      }),
      node("reward_root", {
        ...PROGRESS_BAR_AREA,
        width: 600,
        height: 104,
        components: [part("Layout", { type: "row", spacing: 24 })],
      }),
      chest,
      node(
        "gem_bg",
        { y: CHEST_Y, width: 440, height: 300 },
        Array.from({ length: 7 }, (_, i) => topGem(`gem_${i + 1}`)),
      ),
      panel("box_bg", { ...BOARD_AREA, width: 672, height: 672 }),
      node("box_bg_root", { ...BOARD_AREA, components: [blockGridLayout] }),
      node("gem_root", BOARD_AREA),
      node("box_root", { ...BOARD_AREA, components: [blockGridLayout] }),
      node("ani_root", BOARD_AREA, [
        skeleton("dig:ske", "animation/dig_treasure/shovel", { active: false }),
        rewardTips(),
      ]),
      node("gem_ani_root", BOARD_AREA),
      plate("level_cleared", { y: BOARD_AREA.y, width: 480, height: 110, active: false }, [
        label("text", "i18n_15939", outlined(50, palette.brightYellow), { width: 440, height: 70 }),
      ]),
      ribbon("title", "i18n_15938", { top: 18, pinned: true, width: 360, color: "orange" }),
      nineSlice("item", "images/kit/pill", { x: -262, top: 34, pinned: true, width: 150, height: 46 }, [
        sprite("spr_item", "", { left: -8, width: 56, height: 56 }),
        label("num:lab", "0", outlined(24), { x: 18, width: 88, height: 36 }),
      ]),
      roundButton("help_btn", "info", { x: 308, top: 24, pinned: true }),
      bottom,
    ],
  );
