import type { NodeData } from "#engine/prefab";
import { DESIGN_SIZE, label, node, part, sprite } from "#kit/build";
import { button, roundButton, rowLayout } from "#kit/buttons";
import { alignOnBoard, BOARD_HEIGHT, fightBoard, WATCHED_FIGHT_HEIGHT } from "#kit/fight_board";
import { palette } from "#kit/palette";
import { inner, plate, type RibbonColor, ribbon } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";
import { fillScreen } from "#kit/windows";
import card, { CARD_SIZE } from "#prefab/hall/activity/tiangong/tiangong_fight_role";

const WIDTH = 688;

/** Shows the level, its round, the time limit and the number of opponents. */
const signboard = (title: string) =>
  plate("sign", { top: 10, pinned: true, width: 440, height: 92 }, [
    node("name", { y: 19, width: 410, height: 34, components: [rowLayout(12)] }, [
      label("title", title, outlined(24, palette.brightYellow)),
      label("level:lab", "", textStyles.bright),
    ]),
    node("line", { y: -20, width: 410, height: 34, components: [rowLayout(8)] }, [
      ...[1, 2, 3].map((round) =>
        sprite(`round${round}`, "images/kit/round_yellow", { width: 26, height: 26 }),
      ),
      sprite("clock", "images/icon/clock", { width: 32, height: 32 }),
      label("time:lab", "00:00", textStyles.brightSmall),
      sprite("enemy", "images/icon/boss", { width: 32, height: 32 }),
      label("enemies:lab", "0", textStyles.brightSmall),
    ]),
  ]);

/** A part of the panel. On taller screens, the parts are further apart. */
const section = (name: string, top: number, height: number, children: NodeData[]) =>
  node(
    name,
    {
      y: BOARD_HEIGHT / 2 - top - height / 2,
      width: WIDTH,
      height,
      components: [alignOnBoard(top)],
    },
    children,
  );

const gloopCards = (name: string, top: number, text: string, color: "green" | "yellow") =>
  section(name, top, CARD_SIZE.height + 36, [
    label("text", text, textStyles.strong, { top: 0, width: 300, height: 32 }),
    ...[0, 1, 2].map((index) => ({
      ...card(color),
      name: `card${index + 1}`,
      x: (index - 1) * (CARD_SIZE.width + 8),
      y: -18,
    })),
  ]);

const resultRibbon = (name: string, text: string, color: RibbonColor) =>
  ribbon(name, text, {
    top: 108,
    pinned: true,
    width: 460,
    height: 100,
    size: 52,
    color,
    active: false,
  });

/** Screen for a fight in rounds. The fight is visible in its upper part. */
export const roundFightView = (name: string, title: string, bonus: NodeData[] = []) =>
  node(name, { ...DESIGN_SIZE, components: [fillScreen()] }, [
    signboard(title),
    fightBoard(WATCHED_FIGHT_HEIGHT, [
      gloopCards("main", 24, "i18n_5", "green"),
      gloopCards("aid", 216, "i18n_405", "yellow"),
      section("rewards", 416, 150, [
        inner("field", { width: WIDTH, height: 150 }),
        label("text", "i18n_11849", textStyles.quiet, { top: 8, width: 420, height: 30 }),
        node("items", {
          y: -16,
          width: 500,
          height: 96,
          components: [part("Layout", { type: "row", spacing: 14 })],
        }),
        ...bonus,
      ]),
      button("skip:but", "orange", "i18n_1", { bottom: 42, pinned: true, width: 280, height: 96 }),
    ]),
    resultRibbon("victory", "i18n_31460008", "green"),
    resultRibbon("defeat", "i18n_31340001", "blue"),
  ]);

export default () =>
  roundFightView("fight_west_journey_view", "i18n_5095", [
    roundButton("buff:but", "green", { x: 286, icon: "images/kit/up", active: false }),
  ]);
