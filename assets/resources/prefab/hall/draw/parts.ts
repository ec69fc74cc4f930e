import type { ComponentName } from "#engine/component";
import type { NodeData } from "#engine/prefab";
import { bar } from "#kit/bars";
import { label, type NodeOptions, node, part, sprite } from "#kit/build";
import { type ButtonOptions, button, roundButton } from "#kit/buttons";
import { badge, plate } from "#kit/panels";
import { textStyles } from "#kit/text";

export const POOL_NAMES = ["equip", "skill", "partner"];

/** A prize on its altar. The component "draw_altar" animates the nodes "light", "prize" and "flash". */
export function altar(name: string, pool: string, options: NodeOptions = {}): NodeData {
  return node(name, { width: 420, height: 400, ...options }, [
    node("light", {}, [sprite("rays", "images/kit/rays", { y: 46, width: 460, height: 460, opacity: 150 })]),
    sprite("altar", `images/hall/draw/altar_${pool}`, { y: -108, width: 420, height: 190 }),
    node("prize", { width: 260, height: 230 }, [
      sprite("picture", `images/hall/draw/prize_${pool}`, { y: 44, width: 260, height: 230 }),
    ]),
    sprite("flash", "images/common/glow", { y: 44, width: 300, height: 300, active: false }),
  ]);
}

/** The prizes of all pools at the same position. A screen hides all but one. */
export function prizes(name: string, size: number, options: NodeOptions = {}): NodeData {
  return node(
    name,
    { width: size, height: size, ...options },
    POOL_NAMES.map((pool) =>
      sprite(pool, `images/hall/draw/prize_${pool}`, { width: size, height: size * 0.885 }),
    ),
  );
}

const DRAW_BUTTON_SIZE = { width: 214, height: 104 };
const placeholderCost = { icon: "images/item/item_11011001", text: "500" };

/** A button for a draw with a price, for "draw_button" to fill. */
export function drawButton(name: string, component: ComponentName, options: NodeOptions = {}): NodeData {
  return button(name, "orange", "i18n_535", {
    ...DRAW_BUTTON_SIZE,
    size: 30,
    cost: placeholderCost,
    ...options,
    components: [{ type: component }, ...(options.components ?? [])],
  });
}

/** A button for a draw in return for an ad, with the time until the next one. */
export function adButton(name: string, options: ButtonOptions = {}): NodeData {
  return button(name, "blue", "", {
    ...DRAW_BUTTON_SIZE,
    pays: true,
    ...options,
    extra: [
      node("normal", DRAW_BUTTON_SIZE, [
        sprite("video", "images/icon/ads", { x: -76, y: 0, width: 50, height: 50 }),
        label("count", "i18n_535", "smallButton", { x: 18, y: 16, width: 132, height: 36 }),
        label("left", "3/3", "brightSmall", { x: 18, y: -20, width: 132, height: 28 }),
      ]),
      node("cooling", { ...DRAW_BUTTON_SIZE, active: false }, [
        sprite("clock", "images/icon/clock", { x: -60, width: 46, height: 46 }),
        label("time", "", "smallButton", { x: 22, width: 120, height: 38 }),
      ]),
    ],
  });
}

export function freeButton(name: string, options: NodeOptions = {}): NodeData {
  return button(name, "green", "i18n_535", {
    ...DRAW_BUTTON_SIZE,
    size: 30,
    ...options,
    extra: [label("left", "1/1", "brightSmall", { y: -30, width: 160, height: 26 })],
  });
}

const BADGE_OPTIONS = {
  x: DRAW_BUTTON_SIZE.width / 2 - 12,
  y: DRAW_BUTTON_SIZE.height / 2 - 10,
  width: 34,
  height: 34,
  active: false,
};

/** All draw buttons of a pool, and the lock over them. */
export function drawButtons(buttonComponent: ComponentName, width: number): NodeData[] {
  const step = DRAW_BUTTON_SIZE.width + 12;
  return [
    adButton("ad", {
      x: -step,
      fixed: [badge("red", { ...BADGE_OPTIONS, components: [part("red_dot_comp")] })],
    }),
    freeButton("free", { x: -step, active: false }),
    drawButton("min", buttonComponent, {}),
    drawButton("max", buttonComponent, { x: step }),
    plate(
      "lock",
      { width, height: DRAW_BUTTON_SIZE.height + 20, active: false, components: [{ type: "Button" }] },
      [
        sprite("icon", "images/icon/lock", { x: -width / 2 + 60, width: 56, height: 56 }),
        label("text:lab", "", "bright", { x: 34, width: width - 150, height: 60 }),
      ],
    ),
  ];
}

/** A pool's level, the progress to the next one, and a button that shows the odds. */
export function poolLevel(name: string, options: NodeOptions = {}): NodeData {
  return node(name, { width: 520, height: 48, ...options }, [
    label("level:lab", "", textStyles.bright, { x: -196, width: 120, height: 36 }),
    bar("exp", { x: 26, width: 310, height: 38, color: "blue", text: "" }),
    roundButton("info", "info", { x: 222, width: 46 }),
  ]);
}
