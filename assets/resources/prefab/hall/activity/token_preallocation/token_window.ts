import { Prefab } from "#engine/prefab";
import { bar, countdown, counter } from "#kit/bars";
import { DESIGN_SIZE, label, node, part, skeleton, sprite } from "#kit/build";
import { button, pressable } from "#kit/buttons";
import { BACKDROP_OPACITY, palette } from "#kit/palette";
import { blocker, panel } from "#kit/panels";
import { page, tabs } from "#kit/windows";
import tokenCell from "./token_cell";

const CHEST_PATH = "animation/token_event/token_chest";
const TOKEN_COIN_ID = 11011007;
/** Larger than the design size, so that the backdrop also covers taller screens. */
const BACKDROP_SIZE = { width: 1440, height: 2560 };
const PACKS_SIZE = { width: 680, height: 230 };
const BUTTON_SIZE = { width: 300, height: 86 };

/**
 * The player's coins, inside a button that opens the shop. The button is a node of its own, because a tap on
 * a counter's own button explains the item instead.
 */
const coinCounter = node("token:but", { x: 250, y: 488, width: 176, height: 46, components: [pressable()] }, [
  counter("count", { itemId: TOKEN_COIN_ID, width: 176, hasPlus: true }),
]);

const packs = panel("packs", { y: -392, ...PACKS_SIZE }, [
  tabs("toggles", ["i18n_15538", "i18n_15539"], { y: PACKS_SIZE.height / 2 + 26, tabWidth: 230 }),
  node("rewards", { left: 50, width: 112, height: 112 }),
  label("amount:lab", "", "heading", { left: 176, width: 150, height: 44 }),
  button("buy:but", "orange", "$49.99", { right: 40, width: 290, height: 108 }),
]);

/**
 * Overlay in which a chest drops after the player has bought the larger pack. It is in front of everything
 * else.
 */
const giftOverlay = node("gift", { ...DESIGN_SIZE, active: false }, [
  blocker("blocker", BACKDROP_SIZE),
  sprite("veil", "images/kit/white", {
    ...BACKDROP_SIZE,
    color: palette.backdrop,
    opacity: BACKDROP_OPACITY,
  }),
  skeleton("chest", CHEST_PATH),
]);

export default () =>
  page(
    "token_window",
    "i18n_15533",
    {
      background: "images/background/shop",
      ribbon: "orange",
      helpName: "help:but",
      above: [giftOverlay],
      components: [part("token_window", { cellPrefab: new Prefab(tokenCell()) })],
    },
    [
      // The chest is behind the counters, because its rays reach that far.
      skeleton("figure", CHEST_PATH, { y: 342, scale: 0.5, animation: "loop" }),
      countdown("time", "", { x: -190, y: 488, width: 300, height: 46 }),
      coinCounter,
      bar("progress", { y: 222, width: 640, height: 48, color: "yellow", text: "" }),
      node("grades", {
        y: -8,
        width: 680,
        height: 372,
        components: [part("Layout", { type: "grid", columns: 3, spacing: [18, 12] })],
      }),
      packs,
      node("celebration", { y: -568, width: 680, height: BUTTON_SIZE.height }, [
        button("enter:but", "green", "i18n_26000046", { x: -166, ...BUTTON_SIZE }),
        button("exchange:but", "blue", "i18n_31070001", { x: 166, ...BUTTON_SIZE }),
      ]),
    ],
  );
