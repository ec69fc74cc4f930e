import { Prefab } from "#engine/prefab";
import { label, node, part, richText, sliced } from "#kit/build";
import { outlined } from "#kit/text";
import { popUp, scrollArea } from "#kit/windows";

const ROW = { width: 592, height: 120 };
const WORDS = { x: 22 - ROW.width / 2, anchorX: 0 };

/** Its text stays below its upper edge, however high it gets. */
const step = node("wing_skill_help_item", ROW, [
  sliced("lit", "images/kit/fill_blue", ROW),
  sliced("dark", "images/kit/dark", ROW),
  node("words", ROW, [
    label("name:lab", "", outlined(25), {
      ...WORDS,
      top: 12,
      stays: true,
      width: 336,
      height: 34,
      align: "left",
    }),
    label("level:lab", "", outlined(20), {
      x: ROW.width / 2 - 117,
      top: 14,
      stays: true,
      width: 196,
      height: 30,
      align: "right",
    }),
    richText("des:ric", outlined(22), {
      ...WORDS,
      top: 52,
      stays: true,
      maxWidth: ROW.width - 44,
      lineHeight: 28,
    }),
  ]),
]);

const components = [part("wing_skill_help_window", { stepPrefab: new Prefab(step) })];

export default () =>
  popUp("wing_skill_help_window", "i18n_10423", { width: 656, height: 860, ribbon: "blue", components }, [
    scrollArea("list", {
      top: 64,
      width: ROW.width,
      height: 760,
      layout: part("Layout", { type: "column", spacing: 10, alignY: "top", fits: true }),
    }),
  ]);
