import { label, node, part, SCREEN, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { palette } from "#kit/palette";
import { sheet } from "#kit/panels";
import { outlined } from "#kit/text";
import { fillScreen } from "#kit/windows";
import rankCell, { ROW } from "./run_championship_rank_cell";

/** Height of the visible race, with the shelf of its skills. */
const FIGHT = 574;
const BOARD = SCREEN.height - FIGHT;
const FIRST = 128;

const runner = (_: unknown, i: number) => {
  const top = FIRST + i * (ROW.height + 6);
  return {
    ...rankCell(),
    name: `runner${i + 1}`,
    y: BOARD / 2 - top - ROW.height / 2,
    components: [part("Align", { top })],
  };
};

export default () =>
  node("run_championship_fight_view", { ...SCREEN, components: [fillScreen()] }, [
    sheet("board", { left: 0, right: 0, top: FIGHT, components: [part("InputBlocker")] }, [
      sprite("flag", "images/icon/race", { x: -150, top: 20, stays: true, width: 96, height: 96 }),
      label("way:lab", "0M", outlined(64, palette.brightYellow), {
        x: 46,
        top: 24,
        stays: true,
        width: 300,
        height: 88,
      }),
      ...Array.from({ length: 4 }, runner),
      button("leave:but", "red", "i18n_31580013", { bottom: 28, stays: true, width: 300, height: 92 }),
    ]),
  ]);
