import { ref } from "#engine/prefab";
import { countdown } from "#kit/bars";
import { label, type NodeOptions, nineSlice, node, part, sprite } from "#kit/build";
import { button, pressable } from "#kit/buttons";
import { palette } from "#kit/palette";
import { inner } from "#kit/panels";
import { outlined } from "#kit/text";
import { table } from "#kit/windows";

const WIDTH = 640;
const HEIGHT = 890;
const HEADER_HEIGHT = 186;
const LIST_SIZE = { width: WIDTH - 16, height: HEIGHT - HEADER_HEIGHT - 12 };
const CELL_SIZE = { width: LIST_SIZE.width, height: 132 };
const SLOT_WIDTH = 108;
/** Center of the column with free rewards. */
const FREE_X = -216;
/** Center of the track between both columns. */
const TRACK_X = -92;
/** Center of the column with the pass's rewards. */
const PREMIUM_X = 138;

const rewardSlot = (index: number, x: number) =>
  node(`reward${index}`, { x, width: SLOT_WIDTH, height: SLOT_WIDTH }, [
    sprite("glow", "images/common/glow", { width: SLOT_WIDTH * 1.35, height: SLOT_WIDTH * 1.35 }),
    nineSlice("bg:spr", "images/kit/button_grey", { width: SLOT_WIDTH, height: SLOT_WIDTH }),
    sprite("itemIcon:spr", "", { y: 6, width: 74, height: 74 }),
    label("count:lab", "", "brightTiny", { y: -38, width: SLOT_WIDTH - 12, height: 26 }),
    sprite("claimed", "images/kit/check", { width: 60, height: 60 }),
    sprite("lock", "images/icon/lock", { x: 38, y: 38, width: 38, height: 38 }),
    node("click:but", { width: SLOT_WIDTH, height: SLOT_WIDTH, components: [pressable()] }),
  ]);

const itemComponent = part("week_battle_pass_item", {
  bgGod: "images/kit/button_yellow",
  bgGray: "images/kit/button_grey",
  bgBlue: "images/kit/button_blue",
  bgRed: "images/kit/button_purple",
});

/**
 * A step's section of the track. It has no ends, so that all sections form a single track. Fills from the
 * top.
 */
const track = (() => {
  const strip = (name: string, width: number, color: string, options: NodeOptions = {}) =>
    sprite(name, "images/kit/white", { width, height: CELL_SIZE.height, color, ...options });
  const filling = strip("filling", 16, palette.green, { y: CELL_SIZE.height / 2, anchorY: 1 });
  const components = [part("ProgressBar", { bar: ref("filling", "Sprite"), upright: true })];
  return node("ProgressBar:pro", { x: TRACK_X, width: 28, height: CELL_SIZE.height, components }, [
    strip("rim", 28, palette.ink),
    strip("trough", 16, palette.wood),
    filling,
  ]);
})();

const cell = node("week_battle_pass_item", { ...CELL_SIZE, components: [itemComponent] }, [
  track,
  sprite("lv_bg", "images/kit/round_blue", { x: TRACK_X, width: 62, height: 62 }, [
    label("count:lab", "", outlined(26), { y: 3, width: 50, height: 34 }),
  ]),
  rewardSlot(0, FREE_X),
  rewardSlot(1, PREMIUM_X - SLOT_WIDTH / 2 - 16),
  rewardSlot(2, PREMIUM_X + SLOT_WIDTH / 2 + 16),
]);

const BUY_BUTTON = { width: 236, height: 104 };
const buyTexts = [
  label("text:lab", "i18n_9000239", outlined(34), { y: 18, width: BUY_BUTTON.width - 36, height: 44 }),
  label("price:lab", "", outlined(28), { y: -22, width: BUY_BUTTON.width - 36, height: 38 }),
];

const columnTitle = (name: string, text: string, color: string, options: NodeOptions & { width: number }) =>
  nineSlice(name, `images/kit/ribbon_${color}`, { top: 126, height: 54, ...options }, [
    label("text:lab", text, "brightSmall", { y: 4, width: options.width - 76, height: 32 }),
  ]);

export default () =>
  node("week_battle_pass_view", { width: WIDTH, height: HEIGHT }, [
    label("title:lab", "i18n_9000236", "heading", { left: 12, top: 6, width: 330, height: 40 }),
    label("task_received_num:lab", "", "strong", { left: 12, top: 50, width: 330, height: 34 }),
    label("refresh_title:lab", "i18n_9000238", "quiet", { left: 12, top: 86, width: 140 }),
    countdown("refresh", "", { left: 152, top: 82, width: 190 }),
    button("buyPass:but", "orange", "", { right: 8, top: 10, ...BUY_BUTTON, extra: buyTexts }),
    inner("board", { bottom: 0, width: WIDTH, height: LIST_SIZE.height + 12 }),
    columnTitle("free", "i18n_8000726", "blue", { x: FREE_X, width: 170 }),
    columnTitle("premium", "i18n_8000727", "purple", { x: PREMIUM_X, width: 300 }),
    sprite("lock", "images/icon/lock", { x: PREMIUM_X + 96, top: 122, width: 48, height: 48 }),
    table("common_table_view", cell, { bottom: 6, ...LIST_SIZE, values: { vertical: true, spacing: 0 } }),
  ]);
