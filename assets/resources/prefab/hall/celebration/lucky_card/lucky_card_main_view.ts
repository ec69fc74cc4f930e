import type { ComponentData, NodeData } from "#engine/prefab";
import { label, nineSlice, node, part, sprite } from "#kit/build";
import { button, pressable, roundButton } from "#kit/buttons";
import { palette } from "#kit/palette";
import { badge, inner, panel } from "#kit/panels";
import { outlined } from "#kit/text";
import { scrollArea } from "#kit/windows";
import { MIN_PAGE_SIZE, partPage } from "../page_size";

const CARD_SIZE = { width: 260, height: 360 };
const BOARD_SIZE = { width: 712, height: 462 };
const STAGE_HEIGHT = MIN_PAGE_SIZE.height - BOARD_SIZE.height;
const TITLE_IMAGES = { gold: "images/kit/ribbon_orange", silver: "images/kit/ribbon_blue" };

type CardOptions = { x?: number; y?: number; angle?: number; scale?: number };

/** A card whose image depends on `type`. Without it, the page sets the image. */
const card = (
  name: string,
  type: number | undefined,
  options: CardOptions,
  components: ComponentData[] = [],
) =>
  sprite(
    name,
    type ? `images/hall/celebration/lucky_card/card_type_${type}` : "",
    { ...CARD_SIZE, ...options, components },
    [badge("red", { right: 2, top: 2, width: 52, height: 52, active: false })],
  );

/** One card on top of the other. A tap on the lower one brings it to the front. */
const cardPair = (name: string, front: number, back: number) =>
  node(name, {}, [
    card("back", back, { x: 118, y: 8, angle: -12, scale: 0.86 }, [pressable()]),
    card("front", front, { x: -30, angle: 3 }),
  ]);

const pageMark = (_: unknown, index: number) =>
  sprite(`mark${index + 1}`, "images/kit/round_grey", { width: 24, height: 24 }, [
    sprite("light", "images/kit/round_yellow", { width: 30, height: 30, active: false }),
  ]);

const circle = node("more", { active: false }, [
  card("last", undefined, { x: -176, scale: 0.7 }, [pressable()]),
  card("next", undefined, { x: 176, scale: 0.7 }, [pressable()]),
  card("chosen", undefined, { y: 10 }),
  node("marks", { y: -198, width: 200, height: 30, components: [part("Layout", { spacing: 12 })] }, [
    ...Array.from({ length: 4 }, pageMark),
  ]),
]);

/** Reward for the purchase itself, in addition to the daily ones. */
const purchaseBonus = node("special", { x: -272, y: -150, width: 160, height: 150 }, [
  sprite("glow", "images/common/glow", { y: 20, width: 130, height: 130 }),
  sprite("icon:spr", "", { y: 22, width: 84, height: 84 }),
  label("count:lab", "", outlined(28, palette.brightYellow), { y: -24, width: 156, height: 38 }),
  label("hint:lab", "i18n_382", "brightTiny", { y: -56, width: 160, height: 44, lineHeight: 21 }),
]);

const stage = node(
  "stage",
  { top: 0, bottom: BOARD_SIZE.height, pinned: true, width: 720, height: STAGE_HEIGHT },
  [
    sprite("balloon1", "images/event/balloon", { x: -276, y: 160, width: 92, height: 138, angle: 8 }),
    sprite("balloon2", "images/event/balloon", { x: 284, y: 160, width: 92, height: 138, angle: -8 }),
    node("deck", { y: 26 }, [cardPair("gold", 1, 2), cardPair("silver", 2, 1), circle]),
    purchaseBonus,
    roundButton("last", "back", { x: -310, y: 26 }),
    roundButton("next", "next", { x: 310, y: 26 }),
  ],
);

/** A day of the card: still to come, ready to claim, or claimed. */
const day = (_: unknown, index: number): NodeData =>
  sprite(`day${index + 1}`, "images/kit/slot", { width: 72, height: 72 }, [
    label("number", `${index + 1}`, outlined(30), { y: 2, width: 60, height: 42, opacity: 150 }),
    sprite("waiting", "images/icon/gift", { width: 58, height: 58, active: false }),
    sprite("taken", "images/kit/check", { width: 56, height: 56, active: false }),
  ]);

const REWARDS_SIZE = { width: 668, height: 124 };
const rewardsPosition = { top: 174 };
const BUTTON_AREA = { bottom: 22, height: 94 };

const board = panel("board", { ...BOARD_SIZE, bottom: 0, pinned: true }, [
  nineSlice("title_bg1", TITLE_IMAGES.gold, { y: BOARD_SIZE.height / 2 - 8, width: 560, height: 60 }),
  nineSlice("title_bg2", TITLE_IMAGES.gold, { y: BOARD_SIZE.height / 2 + 8, width: 430, height: 76 }),
  label("title:lab", "i18n_386", outlined(36), { y: BOARD_SIZE.height / 2 + 12, width: 310, height: 54 }),
  node(
    "claims",
    {
      left: 26,
      top: 46,
      width: 480,
      height: 40,
      components: [part("Layout", { spacing: 10, alignX: "left" })],
    },
    [label("text:lab", "i18n_385", "strong"), label("count:lab", "0", "gain")],
  ),
  label("received:lab", "0/7", "heading", { right: 26, top: 46, width: 130, height: 40, align: "right" }),
  node(
    "days",
    { top: 92, width: REWARDS_SIZE.width, height: 74, components: [part("Layout", { spacing: 26 })] },
    Array.from({ length: 7 }, day),
  ),
  inner("shelf", { ...rewardsPosition, ...REWARDS_SIZE, tone: "sand" }),
  node("row", {
    ...rewardsPosition,
    ...REWARDS_SIZE,
    components: [part("Layout", { spacing: 26, countsScale: true })],
  }),
  scrollArea("scroll", {
    ...rewardsPosition,
    width: REWARDS_SIZE.width - 16,
    height: REWARDS_SIZE.height,
    horizontal: true,
    layout: part("Layout", { spacing: 14, padding: 8, countsScale: true, fits: true, alignX: "left" }),
  }),
  label("buy_des:lab", "i18n_384", "quiet", { top: 304, width: 650, height: 32 }),
  label("claimed", "i18n_210", "gain", { top: 304, width: 650, height: 32 }),
  button("all", "blue", "i18n_383", { x: -202, width: 272, size: 28, ...BUTTON_AREA }),
  button("buy", "orange", "￥0", { x: 142, width: 392, ...BUTTON_AREA }),
  button("get", "green", "i18n_201", {
    x: 142,
    width: 392,
    ...BUTTON_AREA,
    extra: [badge("red", { x: 186, y: 38, active: false })],
  }),
]);

export default () =>
  partPage(
    "lucky_card_main_view",
    [stage, board],
    [part("lucky_card_main_view", { title_bg1: TITLE_IMAGES.gold, title_bg2: TITLE_IMAGES.silver })],
  );
