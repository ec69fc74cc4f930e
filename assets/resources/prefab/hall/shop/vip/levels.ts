import { type NodeData, ref } from "#engine/prefab";
import { bar } from "#kit/bars";
import { KIT_FOLDER, label, nineSlice, node, type Placement, part, sprite } from "#kit/build";
import { type ButtonColor, payable, pressable, roundButton } from "#kit/buttons";
import { palette } from "#kit/palette";
import { badge, card, type RibbonColor } from "#kit/panels";
import { LINE_SIZE } from "./shop_vip_add_item";

const GIFT_SIZE = { height: 84 };
const BUTTON_SIZE = { height: 82 };

/** A button whose texts and icons are its direct children, because the window finds them by their path. */
const wideButton = (name: string, color: ButtonColor, options: Placement, children: NodeData[]) =>
  nineSlice(
    name,
    `${KIT_FOLDER}button_${color}`,
    { ...BUTTON_SIZE, ...options, components: [color === "orange" ? payable(0.96) : pressable(0.96)] },
    children,
  );

const REWARDS_LAYOUT = { type: "row", spacing: 8, countsScale: true };

function topCard(width: number) {
  const dayButton = sprite(
    "btn_day",
    `${KIT_FOLDER}round_green`,
    { right: 24, y: 16, width: 86, height: 86, components: [pressable()] },
    [
      sprite("icon", "images/icon/gift", { width: 56, height: 56, y: 2 }),
      sprite("finished", `${KIT_FOLDER}check`, { width: 54, height: 54, active: false }),
      badge("red", { x: 34, y: 32, width: 34, height: 34, active: false }),
      label("exp:lab", "", "strong", { y: -60, width: 124, height: 32 }),
    ],
  );
  return card("top", { top: 0, width, height: 160 }, [
    sprite("rays", `${KIT_FOLDER}rays`, { left: 4, width: 152, height: 152, opacity: 130 }),
    sprite("level", "", { left: 12, width: 136, height: 106 }),
    label("current:lab", "", "heading", { left: 168, top: 26, width: 260, height: 40 }),
    bar("progress", {
      left: 166,
      bottom: 36,
      width: width - 394,
      height: 46,
      text: "",
      labelName: "exp:lab",
    }),
    roundButton("btn_add", "plus", { right: 162, bottom: 32, width: 54 }),
    dayButton,
  ]);
}

function grantsCard(width: number) {
  const arrow = (name: string, icon: "back" | "next", x: number) => roundButton(name, icon, { x, width: 60 });
  return card("center", { top: 172, width, height: 318 }, [
    node("line", { top: 12, pinned: true, width: width - 160, height: 54 }, [
      node(
        "layout",
        { width: width - 160, height: 54, components: [part("Layout", { type: "row", spacing: 10 })] },
        [
          label("privilege:lab", "", "heading", { height: 40 }),
          sprite("take", "images/icon/lock", { width: 44, height: 44, active: false }),
        ],
      ),
    ]),
    node("add_content", {
      top: 78,
      pinned: true,
      width: 2 * LINE_SIZE.width + 12,
      height: 4 * LINE_SIZE.height + 30,
      components: [
        part("Layout", { type: "row", spacing: [12, 8], wraps: true, alignX: "left", fits: true }),
      ],
    }),
    node("arrow", { top: 10, pinned: true, width, height: 60 }, [
      arrow("left", "back", 46 - width / 2),
      arrow("right", "next", width / 2 - 46),
    ]),
  ]);
}

function giftCard(
  name: string,
  options: Placement & { width: number },
  color: RibbonColor,
  children: NodeData[],
) {
  const { width } = options;
  const title = name === "daily" ? "des:lab" : "des2:lab";
  return card(name, { ...options, height: 304 }, [
    nineSlice("ribbon", `${KIT_FOLDER}ribbon_${color}`, { top: -8, width: width - 12, height: 62 }),
    label(title, "", "brightSmall", { top: 2, width: width - 126, height: 34 }),
    ...children,
  ]);
}

/** A list of gifts that scrolls, for levels whose gifts don't fit side by side. */
const scrollingGift = (size: { width: number; height: number }, top: number) =>
  node(
    "scrollView",
    {
      top,
      ...size,
      components: [part("ScrollView", { content: ref("view.layout"), horizontal: true, vertical: false })],
    },
    [
      node("view", { ...size, components: [part("Mask")] }, [
        node("layout", { ...size, components: [part("Layout", REWARDS_LAYOUT)] }),
      ]),
    ],
  );

/** Everything about a level: the player's experience, what the level grants, and its gifts. */
export function vipLevels(width: number, hasScrollingGifts: boolean): NodeData[] {
  const halfWidth = (width - 12) / 2;
  const gift = { width: halfWidth - 28, ...GIFT_SIZE };
  const button = { bottom: 18, width: halfWidth - 48 };
  const giftRow = (top: number) =>
    node("layout", { top, ...gift, components: [part("Layout", REWARDS_LAYOUT)] });
  return [
    topCard(width),
    grantsCard(width),
    node("bottom", { top: 502, width, height: 304 }, [
      giftCard("daily", { left: 0, width: halfWidth }, "green", [
        giftRow(86),
        wideButton("get_btn", "green", button, [
          label("get:lab", "", "button", { y: 4, width: halfWidth - 90, height: 44 }),
          badge("red", { x: halfWidth / 2 - 34, y: 32, width: 34, height: 34, active: false }),
        ]),
      ]),
      giftCard("limit", { right: 0, width: halfWidth }, "orange", [
        label("des1:lab", "", "label", { top: 60, width: halfWidth - 40, height: 26 }),
        hasScrollingGifts ? scrollingGift(gift, 92) : giftRow(92),
        wideButton("buy_btn", "orange", button, [
          node("buy", { y: 4, width: halfWidth - 60, height: 70 }, [
            sprite("icon", "", { x: -78, width: 50, height: 50 }),
            label("price:lab", "", "smallButton", { x: 20, y: -11, width: 130, height: 36 }),
            label("price0:lab", "", "brightTiny", { x: 20, y: 19, width: 96, height: 24 }),
            sprite("struck", `${KIT_FOLDER}white`, {
              x: 20,
              y: 19,
              width: 70,
              height: 3,
              color: palette.red,
            }),
          ]),
          node("sold_out", { y: 4, width: halfWidth - 60, height: 70, active: false }, [
            label("text:lab", "i18n_988", "smallButton", { width: halfWidth - 90, height: 40 }),
          ]),
        ]),
      ]),
    ]),
  ];
}
