import { label, type NodeOptions, node, part } from "#kit/build";
import { button } from "#kit/buttons";
import { type InnerTone, inner } from "#kit/panels";
import { textStyles } from "#kit/text";
import { dungeonEntrance, level, tickets, WINDOW_SIZE } from "../dungeon/dungeon_detail_window";

const FIELD = { width: 268, height: 172 };

/** The rewards of a victory. The items are put into "icon". */
const rewards = (name: string, text: string, tone: InnerTone, options: NodeOptions) =>
  node(name, { ...FIELD, ...options }, [
    inner("field", { ...FIELD, tone }),
    label("text", text, textStyles.quiet, { y: 60, width: 250, height: 32 }),
    node("icon", {
      y: -18,
      width: 256,
      height: 100,
      components: [part("Layout", { type: "row", spacing: 8, countsScale: true })],
    }),
  ]);

export default () =>
  dungeonEntrance(
    "mount_detail_window",
    node("c_content", WINDOW_SIZE, [
      level,
      rewards("type_layout", "i18n_11849", "plain", { x: -140, y: -66 }),
      rewards("type_layout-001", "i18n_11850", "peach", { x: 140, y: -66 }),
      { ...tickets, x: -140 },
      button("troop", "purple", "i18n_4", {
        x: 140,
        y: -192,
        width: 220,
        height: 72,
        icon: "images/icon/line_up",
      }),
    ]),
  );
