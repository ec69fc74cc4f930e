import { Prefab } from "#engine/prefab";
import { label, nineSlice, node, part, richText } from "#kit/build";
import { outlined } from "#kit/text";
import { popUp, scrollArea } from "#kit/windows";

const ROW_SIZE = { width: 592, height: 120 };
const TEXT_POSITION = { x: 22 - ROW_SIZE.width / 2, anchorX: 0 };

/**
 * A level of a skill that the wing gains. The row grows with its text, which is attached to the upper edge.
 */
const stepRow = node("wing_skill_help_item", ROW_SIZE, [
  nineSlice("lit", "images/kit/fill_blue", ROW_SIZE),
  nineSlice("dark", "images/kit/dark", ROW_SIZE),
  node("words", ROW_SIZE, [
    label("name:lab", "", outlined(25), {
      ...TEXT_POSITION,
      top: 12,
      pinned: true,
      width: 336,
      height: 34,
      align: "left",
    }),
    label("level:lab", "", outlined(20), {
      x: ROW_SIZE.width / 2 - 117,
      top: 14,
      pinned: true,
      width: 196,
      height: 30,
      align: "right",
    }),
    richText("des:ric", outlined(22), {
      ...TEXT_POSITION,
      top: 52,
      pinned: true,
      maxWidth: ROW_SIZE.width - 44,
      lineHeight: 28,
    }),
  ]),
]);

const components = [part("wing_skill_help_window", { stepPrefab: new Prefab(stepRow) })];

export default () =>
  popUp("wing_skill_help_window", "i18n_10423", { width: 656, height: 860, ribbon: "blue", components }, [
    scrollArea("list", {
      top: 64,
      width: ROW_SIZE.width,
      height: 760,
      layout: part("Layout", { type: "column", spacing: 10, alignY: "top", fits: true }),
    }),
  ]);
