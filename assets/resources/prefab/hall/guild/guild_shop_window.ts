import { type NodeData, ref } from "#engine/prefab";
import { countdown, pill } from "#kit/bars";
import { label, nineSlice, node, part, skeleton, sprite } from "#kit/build";
import { pressable, rowLayout } from "#kit/buttons";
import { TILE_SIZE } from "#kit/items";
import { inner, plate } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";
import { popUp, table } from "#kit/windows";

const PANEL_BOX = { width: 690, height: 1060, y: -40 };
const LIST_BOX = { top: 136, width: 640, height: 894 };
const ROW_SIZE = { width: LIST_BOX.width - 8, height: 296 };
const ITEM_SIZE = { width: 198, height: 250 };
const BUTTON_SIZE = { width: 178, height: 72 };
const BUTTON_IMAGE = "images/kit/button_orange";

/** A button that buys an item. The price in front of it moves down with it when it is pressed. */
const buyButton = (name: string) =>
  nineSlice("btn_buy", BUTTON_IMAGE, {
    bottom: 8,
    ...BUTTON_SIZE,
    components: [
      part("Button", {
        looks: { up: BUTTON_IMAGE, down: `${BUTTON_IMAGE}_down`, off: "images/kit/button_grey" },
        face: ref(`^${name}.price_bg`),
        pressDrop: 5,
      }),
    ],
  });

const shopItem = (name: string, x: number): NodeData =>
  inner(name, { x, y: 16, ...ITEM_SIZE, tone: "peach" }, [
    sprite("quality", "images/item/quality_1", {
      top: 14,
      ...TILE_SIZE,
      components: [pressable()],
    }),
    sprite("icon:spr", "", { top: 30, width: 74, height: 74 }),
    label("num:lab", "", outlined(24), { top: 92, width: 150, height: 32 }),
    node("quota_bg", { top: 132, width: 190, height: 30 }, [
      node("layout", { width: 190, height: 30, components: [rowLayout(6)] }, [
        label("limit", "i18n_644", textStyles.label),
        label("quota_num:lab", "", textStyles.label),
      ]),
    ]),
    buyButton(name),
    node("price_bg", { bottom: 16, width: BUTTON_SIZE.width - 16, height: 58, components: [rowLayout(4)] }, [
      sprite("cost:spr", "", { width: 46, height: 46 }),
      label("price:lab", "", outlined(28)),
    ]),
    label("sell_out", "i18n_988", outlined(26), {
      bottom: 24,
      width: BUTTON_SIZE.width - 20,
      height: 38,
      active: false,
    }),
    node("disc", { x: -66, top: -8, width: 90, height: 44, active: false }, [
      nineSlice("back", "images/kit/level_tag", { width: 90, height: 40 }),
      label("dis:lab", "", outlined(24), { width: 80, height: 34 }),
    ]),
  ]);

/** Three items on a wooden shelf. */
const shelf = node("guild_shop_cell", ROW_SIZE, [
  nineSlice("board", "images/kit/shelf", { bottom: 6, width: ROW_SIZE.width, height: 38 }),
  ...[-1, 0, 1].map((slot, index) => shopItem(`item${index + 1}`, slot * (ITEM_SIZE.width + 10))),
]);

const keeper = skeleton("keeper", "animation/gloop/quillo", {
  x: -214,
  y: PANEL_BOX.height / 2 + PANEL_BOX.y - 18,
  animation: "stand",
});

export default () =>
  popUp("guild_shop_window", "i18n_25000122", { ...PANEL_BOX, ribbon: "green", behind: [keeper] }, [
    plate("bar", { top: 62, width: LIST_BOX.width, height: 62 }),
    {
      ...pill("held", "", "", { x: -210, width: 190, components: [pressable()] }),
      y: PANEL_BOX.height / 2 - 93,
    },
    countdown("refresh", "", { x: 206, top: 74, width: 200 }),
    table("list", shelf, LIST_BOX),
  ]);
