import { counter } from "#kit/bars";
import { DESIGN_SIZE, nineSlice, node, part, skeleton, sprite } from "#kit/build";
import { pressable, roundButton } from "#kit/buttons";
import { badge, bottomSheet, ribbon } from "#kit/panels";
import { fill, fillScreen, pageTabs } from "#kit/windows";
import { PANEL_TOP } from "./page";

const IMAGE_FOLDER = "images/hall/activity/cookie_factory/";
/** Distance of the factory's floor from the upper edge. */
const FLOOR_TOP = 446;
const KITCHEN_WIDTH = 1080;
const FLOOR_COLOR = "#f2cfa8";

const pinToTop = (top: number, height: number) => ({ top, pinned: true, height });

/** A section of the kitchen. On wide screens, mirrored copies continue it on both sides. */
const kitchen = (side: number) =>
  sprite(`kitchen${side + 2}`, `${IMAGE_FOLDER}kitchen`, {
    x: side * KITCHEN_WIDTH,
    width: KITCHEN_WIDTH,
    scaleX: side === 0 ? 1 : -1,
    ...pinToTop(0, 560),
  });

const cookie = (_: unknown, index: number) =>
  sprite(`cookie${index + 1}`, "images/item/item_11021011", { width: 58, height: 58 });

/** The working factory. Cookies come out of it and move to the chest. */
const scene = node("scene", { width: 720, ...pinToTop(0, PANEL_TOP) }, [
  skeleton("chef", "animation/gloop/crouton", {
    x: 96,
    top: FLOOR_TOP - 22,
    width: 0,
    height: 0,
    animation: "stand",
  }),
  sprite("factory", `${IMAGE_FOLDER}factory`, {
    x: -180,
    y: PANEL_TOP / 2 - FLOOR_TOP,
    anchorY: 0,
    width: 374,
    height: 292,
  }),
  sprite("chest", "images/event/chest_2_open", { x: 294, top: FLOOR_TOP - 100, width: 130, height: 130 }),
  nineSlice("belt", `${IMAGE_FOLDER}belt`, { x: 64, top: FLOOR_TOP - 18, width: 380, height: 62 }),
  node(
    "cookies",
    { x: -118, y: PANEL_TOP / 2 - FLOOR_TOP + 38, components: [part("cookie_belt", { length: 416 })] },
    Array.from({ length: 5 }, cookie),
  ),
]);

const tabs = pageTabs(
  ["i18n_219", "i18n_220"],
  ["cookie_factory_exchange_view", "cookie_factory_store_view"],
  {
    ...pinToTop(PANEL_TOP - 72, 82),
    tabWidth: 330,
    spacing: 4,
    tabExtras: () => [badge("redpoint", { x: 145, y: 28, width: 36, height: 36, active: false })],
  },
);

const top = node("top", { width: 720, ...pinToTop(0, 120) }, [
  ribbon("ribbon", "i18n_26000041", { x: -30, width: 400 }),
  roundButton("back:but", "back", { x: -304 }),
  counter("cookies", { x: 262, width: 168, components: [pressable()] }),
]);

export default () =>
  node("cookie_factory_main_window", { ...DESIGN_SIZE, components: [fillScreen()] }, [
    sprite("floor", "images/kit/white", { ...DESIGN_SIZE, color: FLOOR_COLOR, components: [fill()] }),
    ...[-1, 0, 1].map(kitchen),
    scene,
    bottomSheet("sheet", { top: PANEL_TOP }),
    node("pages", { ...DESIGN_SIZE, components: [fill()] }),
    tabs,
    top,
  ]);
