import { type NodeData, Prefab, ref } from "#engine/prefab";
import { countdown } from "#kit/bars";
import { label, nineSlice, node, part, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { featureButton } from "#kit/feature_buttons";
import { badge, card, inner, panel, plate } from "#kit/panels";
import { table } from "#kit/windows";
import { LIST_WIDTH } from "./rows";
import { seasonPage } from "./season_page";
import rankItem from "./ultimate_adventurer_rank_item";
import targetItem from "./ultimate_adventurer_target_item";

const WINDOW_NAME = "ultimate_adventurer_window";
const TAB_SIZE = { width: 164, height: 72 };

const season = node("season", { y: 362, width: 640, height: 230 }, [
  sprite("picture", "images/hall/activity/bannerlist/ultimateAdventurer", { width: 614, height: 230 }),
  plate("plate", { x: -154, y: 62, width: 280, height: 44 }),
  label("dates:lab", "", "brightTiny", { x: -154, y: 62, width: 260, height: 34 }),
  label("text:lab", "i18n_13957", "bright", { x: -154, y: 14, width: 260, height: 38 }),
  countdown("time", "", { x: -154, y: -34, width: 230, height: 46 }),
  label("hint:lab", "", "brightTiny", { x: -154, y: -84, width: 264, height: 50 }),
]);

const ownCard = card("own", { y: 176, width: 700, height: 118 }, [
  label("title:lab", "i18n_13952", "quiet", { left: 20, top: 10, width: 170, height: 32 }),
  sprite("icon:but", "images/item/item_11190112", {
    left: 16,
    bottom: 16,
    width: 54,
    height: 54,
    components: [pressable()],
  }),
  label("score:lab", "0", "heading", { left: 76, bottom: 22, width: 122, height: 42 }),
  inner("field", { x: -86, width: 116, height: 90 }),
  label("place:lab", "i18n_423", "label", { x: -86, y: 28, width: 106, height: 26 }),
  label("rank:lab", "", "heading", { x: -86, y: -14, width: 106, height: 56 }),
  label("best:lab", "i18n_13953", "quiet", { right: 20, top: 6, width: 340, height: 28 }),
  node("items", {
    right: 16,
    bottom: 10,
    width: 350,
    height: 76,
    components: [part("Layout", { type: "row", spacing: 10, countsScale: true })],
  }),
]);

const featureButtons = node(
  "doors",
  { y: 70, width: 700, height: 82, components: [part("Layout", { spacing: 50 })] },
  [
    featureButton("daily", "images/icon/daily", "i18n_13954", { color: "green", labelWidth: 124 }),
    featureButton("event", "images/icon/star", "i18n_31780007", { color: "yellow", labelWidth: 124 }),
    featureButton("ranking", "images/icon/ranking", "i18n_423", { color: "purple", labelWidth: 124 }),
    featureButton("shop", "images/icon/gift", "i18n_13955", { color: "red", labelWidth: 124 }),
    featureButton("exchange", "images/icon/exchange", "i18n_212", { color: "blue", labelWidth: 124 }),
  ],
);

const tab = (_: unknown, index: number): NodeData =>
  nineSlice(
    `Toggle${index + 1}`,
    "images/kit/button_blue",
    { ...TAB_SIZE, components: [part("Toggle", { mark: ref("checked"), pressScale: 0.96 })] },
    [
      label("off:lab", "", "bright", { y: 4, width: TAB_SIZE.width - 24, height: 44 }),
      nineSlice("checked", "images/kit/button_orange", TAB_SIZE, [
        label("on:lab", "", "bright", { y: 4, width: TAB_SIZE.width - 24, height: 44 }),
      ]),
      badge("redpoint", { x: 70, y: 28, width: 34, height: 34, active: false }),
    ],
  );

const tabs = node(
  "tabs",
  {
    y: -16,
    width: 690,
    height: TAB_SIZE.height,
    components: [part("ToggleContainer"), part("Layout", { type: "row", spacing: 8 })],
  },
  Array.from({ length: 4 }, tab),
);

const board = panel("board", { y: -344, width: 704, height: 572 }, [
  label("stage:lab", "", "heading", { left: 36, top: 24, width: 300, height: 42 }),
  label("state:lab", "", "strong", { right: 36, top: 24, width: 280, height: 40, align: "right" }),
  table("list", targetItem, {
    top: 74,
    width: LIST_WIDTH,
    height: 400,
    values: { spacing: 8, PaddingUp: 4, PaddingDown: 4 },
  }),
  node("empty", { width: 560, height: 240, active: false }, [
    sprite("picture", "images/icon/ranking", { y: 40, width: 120, height: 120 }),
    label("text:lab", "", "strong", { y: -70, width: 540, height: 80 }),
  ]),
  sprite("icon:but", "images/item/item_11190112", {
    left: 34,
    bottom: 30,
    width: 54,
    height: 54,
    components: [pressable()],
  }),
  label("way:lab", "", "quiet", { x: 30, bottom: 26, width: 560, height: 62 }),
]);

export default () =>
  seasonPage(
    WINDOW_NAME,
    [season, ownCard, featureButtons, tabs, board],
    [part(WINDOW_NAME, { targetPre: new Prefab(targetItem()), rankPre: new Prefab(rankItem()) })],
  );
