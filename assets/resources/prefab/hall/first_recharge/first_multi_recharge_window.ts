import { label, nineSlice, node, part, sprite } from "#kit/build";
import { button, pressable, rowLayout } from "#kit/buttons";
import { badge, inner, row } from "#kit/panels";
import { outlined } from "#kit/text";
import { popUp } from "#kit/windows";

const WIDTH = 676;
const INNER_WIDTH = WIDTH - 56;
const TAB_SIZE = { width: INNER_WIDTH / 3 - 6, height: 64 };
const IMAGE_BOX_SIZE = { width: INNER_WIDTH, height: 250 };
const DAY_SIZE = { width: INNER_WIDTH, height: 134 };
const GAP = 8;
const BUY_BUTTON_SIZE = { width: 340, height: 112 };

/** Images of the tiers, the cheapest first. */
const tierImages = ["gift_4", "gift_5", "gift_7", "gift_12"];

const tab = (title: string, index: number) =>
  row(`tog${index + 1}`, { ...TAB_SIZE, active: false, components: [pressable(0.96)] }, [
    nineSlice("mark", "images/kit/chosen", TAB_SIZE),
    label("text:lab", title, "strong", { width: TAB_SIZE.width - 28, height: 40 }),
    badge("redpoint", { right: -6, top: -10, width: 34, height: 34 }),
  ]);

const dayRow = (title: string, index: number) =>
  row(`bg_item${index}`, { ...DAY_SIZE, top: index * (DAY_SIZE.height + GAP) }, [
    nineSlice("mask", "images/kit/row_done", { ...DAY_SIZE, active: false }),
    label("title:lab", title, "strong", { left: 20, width: 128, height: 40 }),
    node("rewards", {
      left: 156,
      width: 300,
      height: 100,
      components: [part("Layout", { type: "row", spacing: 8, alignX: "left", countsScale: true })],
    }),
    sprite("received", "images/icon/check", { right: 44, width: 72, height: 72, active: false }),
    button("claim:but", "green", "i18n_201", { right: 14, width: 138, height: 72, size: 28, active: false }),
    badge("redpoint", { right: 6, top: 14, width: 34, height: 34, active: false }),
  ]);

export default () =>
  popUp(
    "first_multi_recharge_window",
    "i18n_31010006",
    { width: WIDTH, height: 984, panelName: "windowNode" },
    [
      node(
        "multi_tog",
        { top: 58, width: INNER_WIDTH, height: TAB_SIZE.height, components: [rowLayout(9)] },
        [...["i18n_25000070", "i18n_25000071", "i18n_25000072"].map(tab)],
      ),
      inner("show", { top: 132, ...IMAGE_BOX_SIZE, tone: "sky" }, [
        ...tierImages.map((picture, tier) =>
          node(`ui_shouchong${tier}`, { width: 142, height: 142, active: false }, [
            sprite("picture", `images/hall/shop/gift/${picture}`, { width: 210, height: 210 }),
          ]),
        ),
      ]),
      nineSlice("rebate", "images/kit/ribbon_red", { left: 18, top: 140, width: 216, height: 54 }, [
        label("text:lab", "i18n_457", "brightSmall", { y: 4, width: 144, height: 30 }),
      ]),
      node(
        "first_multi_recharge_item",
        { top: 392, width: INNER_WIDTH, height: 3 * (DAY_SIZE.height + GAP) - GAP },
        ["i18n_462", "i18n_463", "i18n_464"].map(dayRow),
      ),
      label("limit:lab", "", "quiet", { right: 32, bottom: 76, width: 130, height: 30 }),
      button("buy:but", "orange", "", {
        ...BUY_BUTTON_SIZE,
        bottom: 32,
        extra: [
          label("label:lab", "", outlined(32), {
            width: BUY_BUTTON_SIZE.width - 40,
            height: BUY_BUTTON_SIZE.height - 22,
          }),
        ],
      }),
    ],
  );
