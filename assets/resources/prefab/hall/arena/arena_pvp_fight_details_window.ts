/*
 * Builds the pop-up that compares both sides of a fight. Two equal panels stand side by side, with
 * six gloop rows in each, and a legend above explains the bars. The legend and the bars are both
 * made from the same list of statistics, so a color keeps its meaning and order in both places.
 */
import { bar } from "#kit/bars";
import { label, nineSlice, node, sprite } from "#kit/build";
import type { ButtonColor } from "#kit/buttons";
import { inner, row } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";
import { popUp } from "#kit/windows";

const WIDTH = 700;
const HEIGHT = 1010;
/**
 * The height is 1010 - 150 = 860, so a panel that starts at 112 ends at 972, 38 above the window's
 * lower edge. With centers at -164 and 164, the 320 wide panels leave a gap of 8.
 */
const SIDE_SIZE = { width: 320, height: HEIGHT - 150 };
const ROW_SIZE = { width: SIDE_SIZE.width - 12, height: 110 };

/** Statistics that are shown for each gloop: damage, damage taken and healing. */
const stats: { color: ButtonColor; text: string }[] = [
  { color: "red", text: "i18n_11739" },
  { color: "blue", text: "i18n_31460019" },
  { color: "green", text: "i18n_31460020" },
];

/**
 * The index starts at 0 but the node names start at 1. Rows are 118 apart: the first is at 122 and
 * the sixth at 712, ending at 822 within the panel's 860. Bars are 32 apart and 29 high, which
 * leaves 3 between them.
 */
const gloop = (index: number) =>
  node(`gloop${index + 1}`, { top: 122 + index * (ROW_SIZE.height + 8), ...ROW_SIZE }, [
    row("back", ROW_SIZE),
    sprite("icon", "", { left: 8, y: 6, width: 76, height: 76 }),
    sprite("quality", "", { left: 8, y: -34, width: 54, height: 32 }),
    label("support", "i18n_6", outlined(19), { left: 6, y: 40, width: 80, height: 24 }),
    ...stats.map(({ color }, i) =>
      bar(`bar${i + 1}:pro`, { x: 46, y: 32 - i * 32, width: 200, height: 29, color, text: "" }),
    ),
  ]);

/**
 * "won" and "lost" take the same place, so one of them has to be hidden for the other to be
 * readable.
 */
const side = (name: string, x: number, role: string) =>
  inner(name, { x, top: 112, ...SIDE_SIZE }, [
    node("head", { left: 12, top: 18, width: 86, height: 86 }),
    label("role", role, "label", { x: 44, top: 16, width: 190, height: 26 }),
    label("name:lab", "", textStyles.strong, { x: 44, top: 42, width: 190, height: 34 }),
    label("won", "i18n_31460008", "gain", { x: 44, top: 78, width: 190, height: 30 }),
    label("lost", "i18n_31340001", "loss", { x: 44, top: 78, width: 190, height: 30 }),
    ...Array.from({ length: 6 }, (_, i) => gloop(i)),
  ]);

/**
 * i - 1 centers exactly three entries, at -214, 0 and 214. A fourth statistic would need another
 * offset here, and more room for its bar in the gloop's row.
 */
const legend = stats.map(({ color, text }, i) =>
  node(`deed${i + 1}`, { x: (i - 1) * 214, top: 66, width: 206, height: 34 }, [
    nineSlice("colour", `images/kit/fill_${color}`, { left: 4, width: 30, height: 24 }),
    label("text", text, "quiet", { left: 42, width: 160, height: 32 }),
  ]),
);

export default () =>
  popUp("arena_pvp_fight_details_window", "i18n_524", { width: WIDTH, height: HEIGHT, ribbon: "blue" }, [
    ...legend,
    side("attack", -164, "i18n_11199"),
    side("defense", 164, "i18n_11200"),
  ]);
