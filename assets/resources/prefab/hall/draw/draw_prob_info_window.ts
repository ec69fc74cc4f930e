import type { NodeData } from "#engine/prefab";
import { label, node, sprite } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { inner, row } from "#kit/panels";
import { popUp } from "#kit/windows";

const WIDTH = 600;
const QUALITY_TEXTS = ["i18n_100", "i18n_518", "i18n_537", "i18n_538", "i18n_539", "i18n_540", "i18n_541"];
const ROW_STEP = 68;

const qualityRow = (name: string, index: number): NodeData =>
  row(
    `row${index + 1}`,
    { y: ((QUALITY_TEXTS.length - 1) / 2 - index) * ROW_STEP, width: WIDTH - 92, height: 62 },
    [
      sprite("tile", `images/item/quality_${index + 1}`, { left: 12, width: 46, height: 46 }),
      label("name", name, "strong", { left: 79, width: 250, height: 36 }),
      label("chance:lab", "", "strong", { right: 24, width: 150, height: 36, align: "right" }),
    ],
  );

export default () =>
  popUp("draw_prob_info_window", "i18n_543", { width: WIDTH, height: 800, ribbon: "purple" }, [
    label("heading", "i18n_544", "quiet", { top: 58, width: WIDTH - 100, height: 34 }),
    roundButton("before:but", "back", { x: -170, top: 96, width: 58 }),
    label("level:lab", "", "heading", { top: 104, width: 240, height: 42 }),
    roundButton("after:but", "next", { x: 170, top: 96, width: 58 }),
    inner("frame", { bottom: 78, width: WIDTH - 60, height: ROW_STEP * QUALITY_TEXTS.length + 24 }),
    node(
      "board",
      { bottom: 90, width: WIDTH - 60, height: ROW_STEP * QUALITY_TEXTS.length },
      QUALITY_TEXTS.map(qualityRow),
    ),
    label("note", "i18n_545", "label", { bottom: 32, width: WIDTH - 100, height: 30 }),
  ]);
