/*
 * Builds the race screen: the fight board carries a distance label, four runner rows and a button
 * to leave. The rows reuse the ranking cell under new names, `runner1` to `runner4`.
 */
import { DESIGN_SIZE, label, node, part, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { FIGHT_HEIGHT, fightBoard } from "#kit/fight_board";
import { palette } from "#kit/palette";
import { outlined } from "#kit/text";
import { fillScreen } from "#kit/windows";
import rankCell, { ROW_SIZE } from "./run_championship_rank_cell";

/**
 * Height that the fight leaves free, needed to turn a distance from the board's top into a y.
 */
const BOARD_HEIGHT = DESIGN_SIZE.height - FIGHT_HEIGHT;
const FIRST_ROW_TOP = 128;

const runner = (_: unknown, i: number) => {
  // The second runner gets 128 + 104 = 232. The same distance goes into `y`, measured from the
  // center, and into `Align`, so the two must agree.
  const top = FIRST_ROW_TOP + i * (ROW_SIZE.height + 6);
  return {
    ...rankCell(),
    name: `runner${i + 1}`,
    y: BOARD_HEIGHT / 2 - top - ROW_SIZE.height / 2,
    components: [part("Align", { top })],
  };
};

export default () =>
  node("run_championship_fight_view", { ...DESIGN_SIZE, components: [fillScreen()] }, [
    fightBoard(FIGHT_HEIGHT, [
      sprite("flag", "images/icon/race", { x: -150, top: 20, pinned: true, width: 96, height: 96 }),
      label("way:lab", "0M", outlined(64, palette.brightYellow), {
        x: 46,
        top: 24,
        pinned: true,
        width: 300,
        height: 88,
      }),
      ...Array.from({ length: 4 }, runner),
      button("leave:but", "red", "i18n_31580013", { bottom: 28, pinned: true, width: 300, height: 92 }),
    ]),
  ]);
