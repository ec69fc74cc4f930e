import { label, type NodeOptions, node, part } from "#kit/build";
import { button } from "#kit/buttons";
import { type InnerTone, inner } from "#kit/panels";
import { textStyles } from "#kit/text";
import { dungeonWindow, levelSelector, ticketCount, WINDOW_SIZE } from "../dungeon/dungeon_detail_window";

const FIELD_SIZE = { width: 268, height: 172 };

/** The rewards for each victory, or those for the first one on a level. The items are put into "icon". */
const rewardField = (name: string, text: string, tone: InnerTone, options: NodeOptions) =>
  node(name, { ...FIELD_SIZE, ...options }, [
    inner("field", { ...FIELD_SIZE, tone }),
    label("text", text, textStyles.quiet, { y: 60, width: 250, height: 32 }),
    node("icon", {
      y: -18,
      width: 256,
      height: 100,
      components: [part("Layout", { type: "row", spacing: 8, countsScale: true })],
    }),
  ]);

export default () =>
  dungeonWindow(
    "mount_detail_window",
    node("c_content", WINDOW_SIZE, [
      levelSelector,
      rewardField("type_layout", "i18n_11849", "plain", { x: -140, y: -66 }),
      rewardField("type_layout-001", "i18n_11850", "peach", { x: 140, y: -66 }),
      { ...ticketCount, x: -140 },
      button("troop", "purple", "i18n_4", {
        x: 140,
        y: -192,
        width: 220,
        height: 72,
        icon: "images/icon/line_up",
      }),
    ]),
  );
