import type { NodeData } from "#engine/prefab";
import { label, node, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { dressedGloop } from "#kit/figures";
import { inner, row } from "#kit/panels";
import { rowBackgrounds } from "#kit/rows";
import { outlined, textStyles } from "#kit/text";
import { popUp, table } from "#kit/windows";

const WIDTH = 684;
const HEIGHT = 1140;
const INNER_WIDTH = WIDTH - 48;
const ROW_SIZE = { width: INNER_WIDTH - 12, height: 100 };
const PODIUM_HEIGHT = 376;
const COLUMN_WIDTH = INNER_WIDTH / 3;
const CREAM_IMAGE = "images/item/item_11022045";
const LIST_AREA = { top: 70 + PODIUM_HEIGHT + 10, height: 456 };

/** Steps of the podium, with the first rank in the middle. */
const podiumSteps = [
  { index: 1, x: 0, height: 124 },
  { index: 2, x: -COLUMN_WIDTH, height: 98 },
  { index: 3, x: COLUMN_WIDTH, height: 78 },
];

const score = (x: number, width: number) => [
  sprite("cream", CREAM_IMAGE, { x, width: 38, height: 38 }),
  label("score:lab", "", outlined(24), { x: x + 24, anchorX: 0, width, height: 34, align: "left" }),
];

const podiumStep = ({ index, x, height }: (typeof podiumSteps)[number]): NodeData => {
  const groundY = height - PODIUM_HEIGHT / 2;
  return node(`place${index}`, { x, width: COLUMN_WIDTH, height: PODIUM_HEIGHT }, [
    row("step", { y: groundY - height / 2 - 8, width: COLUMN_WIDTH - 10, height: height + 16 }),
    sprite("medal", `images/icon/rank_${index}`, {
      x: 30 - COLUMN_WIDTH / 2,
      y: groundY - 2,
      width: 54,
      height: 54,
    }),
    node("rolebase", { y: groundY + 6, scale: 0.62 }, [dressedGloop("role")]),
    sprite("none", "images/icon/question", { y: groundY + 56, width: 84, height: 84, opacity: 130 }),
    sprite("title:spr", "", { y: groundY + 238, width: 130, height: 33 }),
    node("head", { y: groundY + 194, width: 62, height: 62 }),
    label("name:lab", "", outlined(20), { x: 12, y: groundY - 24, width: COLUMN_WIDTH - 50, height: 28 }),
    label("score:lab", "", textStyles.gold, { y: groundY - 54, width: COLUMN_WIDTH - 40, height: 30 }),
  ]);
};

const guestRow = () =>
  node("party_rank_item", ROW_SIZE, [
    ...rowBackgrounds(ROW_SIZE),
    label("rank:lab", "", textStyles.heading, { x: -262, width: 80, height: 42 }),
    node("head", { x: -176, width: 80, height: 80 }),
    sprite("title:spr", "", { x: -116, y: 28, anchorX: 0, width: 130, height: 33 }),
    label("name:lab", "", "strong", { left: 200, y: -8, width: 240, height: 34 }),
    ...score(172, 104),
  ]);

const ownRow = inner("own", { bottom: 112, ...ROW_SIZE, tone: "leaf" }, [
  label("place", "i18n_11552", textStyles.label, { x: -258, y: 30, width: 96, height: 26 }),
  label("rank:lab", "", outlined(28), { x: -258, y: -14, width: 92, height: 56 }),
  node("head", { x: -164, width: 80, height: 80 }),
  sprite("title:spr", "", { x: -116, y: 30, anchorX: 0, width: 130, height: 33 }),
  label("name:lab", "", textStyles.strong, { left: 200, y: -8, width: 240, height: 34 }),
  ...score(172, 104),
]);

export default () =>
  popUp("party_rank_window", "i18n_12502", { width: WIDTH, height: HEIGHT, ribbon: "purple" }, [
    inner(
      "podium",
      { top: 56, width: INNER_WIDTH, height: PODIUM_HEIGHT, tone: "violet" },
      podiumSteps.map(podiumStep),
    ),
    inner("ground", { top: LIST_AREA.top, width: INNER_WIDTH, height: LIST_AREA.height }),
    label("none", "i18n_498", textStyles.quiet, { top: LIST_AREA.top + 190, width: 300, height: 40 }),
    table("list", guestRow, {
      top: LIST_AREA.top + 6,
      width: INNER_WIDTH,
      height: LIST_AREA.height - 12,
      values: { spacing: 6 },
    }),
    ownRow,
    label("needed:lab", "", textStyles.text, { x: -110, bottom: 40, width: 360, height: 40 }),
    button("reward", "green", "i18n_376", { x: 192, bottom: 24, width: 240, height: 76 }),
  ]);
