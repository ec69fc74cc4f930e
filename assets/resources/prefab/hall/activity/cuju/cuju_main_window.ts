import { Prefab } from "#engine/prefab";
import { bar, counter } from "#kit/bars";
import { DESIGN_SIZE, label, node, part, sprite } from "#kit/build";
import { button, pressable, roundButton } from "#kit/buttons";
import { itemCell } from "#kit/items";
import { badge, bottomSheet, plate, ribbon } from "#kit/panels";
import { outlined } from "#kit/text";
import { fill, fillScreen, wallpaper } from "#kit/windows";
import cujuBox from "./cuju_box";

const IMAGE_FOLDER = "images/hall/activity/cuju/";

/** Position and size of the grand prize above the doors, or of the button that chooses one. */
const PRIZE_AREA = { y: 406, width: 200, height: 210 };
const chooseButtonOptions = { bottom: 0, width: 216, height: 62, size: 23 };

const unselected = node("big_unselect", { ...PRIZE_AREA, components: [pressable()] }, [
  sprite("tile", "images/kit/slot_plus", {
    top: 16,
    width: 120,
    height: 124,
    components: [part("breathe_anim")],
  }),
  button("choose", "orange", "i18n_173", { ...chooseButtonOptions, pays: false }),
]);

const selected = node("big_select", { ...PRIZE_AREA, active: false }, [
  node("item", { top: 22, width: 112, height: 112 }),
  button("unget", "blue", "i18n_173", chooseButtonOptions),
  plate("get", { bottom: 6, width: 190, height: 48 }, [
    sprite("tick", "images/kit/check", { left: 6, width: 42, height: 42 }),
    label("text", "i18n_210", "bright", { x: 20, width: 130, height: 36 }),
  ]),
]);

const progress = node("progress_rewad", { bottom: 164, pinned: true, width: 680, height: 120 }, [
  bar("ProgressBar", { x: -66, width: 510, height: 52, color: "purple", text: "", labelName: "lab" }),
  sprite("box_effect", "images/common/glow", {
    x: 258,
    width: 200,
    height: 200,
    components: [part("glow_rotate_anim")],
  }),
  itemCell("cuju_reward_item", { x: 258, scale: 0.94, components: [part("cuju_reward_item")] }),
  sprite("received", "images/kit/check", { x: 258, width: 74, height: 74, active: false }),
  button("get", "green", "i18n_201", {
    x: 258,
    y: -50,
    width: 136,
    height: 62,
    size: 24,
    extra: [badge("redpoint", { x: 58, y: 24, width: 32, height: 32 })],
  }),
]);

export default () =>
  node(
    "cuju_main_window",
    {
      ...DESIGN_SIZE,
      components: [fillScreen(), part("cuju_main_window", { boxPrefab: new Prefab(cujuBox()) })],
    },
    [
      wallpaper("sky", `${IMAGE_FOLDER}sky`),
      node("winNode", { ...DESIGN_SIZE, components: [fill()] }, [
        sprite("castle", `${IMAGE_FOLDER}castle`, { y: -66, width: 720, height: 800 }),
        node("item_root", { y: -16, width: 560, height: 560 }),
        unselected,
        selected,
        plate("lab", { x: -238, y: 446, width: 190, height: 52 }, [
          label("level_lab", "", outlined(28), { width: 170, height: 40 }),
        ]),
        counter("itemCount", { itemId: 11022049, x: 240, y: 446, width: 176, components: [pressable()] }),
        bottomSheet("sheet", { left: 0, right: 0, height: 320 }),
        progress,
        button("shop", "orange", "i18n_175", {
          bottom: 34,
          pinned: true,
          width: 400,
          height: 100,
          size: 36,
          icon: "images/icon/shop",
          pays: false,
        }),
        ribbon("title", "i18n_1188", { top: 26, pinned: true, width: 470, color: "purple" }),
        roundButton("close", "back", { x: -304, top: 26, pinned: true }),
        roundButton("help_btn", "info", { x: 304, top: 26, pinned: true }),
        node("fireworks", { y: 200, components: [part("gravity_comp")] }),
      ]),
    ],
  );
