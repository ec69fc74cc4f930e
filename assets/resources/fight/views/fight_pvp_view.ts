import { ref } from "#engine/prefab";
import { DESIGN_SIZE, label, nineSlice, node, part, sprite } from "#kit/build";
import { button, rowLayout } from "#kit/buttons";
import { fightBoard, WATCHED_FIGHT_HEIGHT } from "#kit/fight_board";
import { palette } from "#kit/palette";
import { plate } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";
import { fillScreen } from "#kit/windows";
import pvpBar from "#prefab/fight/pvp_bar";

const HUD_FOLDER = "images/fight/hud/";
const SIDE_WIDTH = 338;
const BAR_SIZE = { width: 290, height: 32 };
const FILL_WIDTH = BAR_SIZE.width - 12;

const barFill = (name: string, color: string) =>
  nineSlice(name, `${HUD_FOLDER}fill`, {
    x: -FILL_WIDTH / 2,
    anchorX: 0,
    width: FILL_WIDTH,
    height: 18,
    color,
  });

const listHeading = (name: string, text: string) =>
  label(name, text, textStyles.strong, { width: SIDE_WIDTH - 20, height: 30 });

const gloopBars = Array.from({ length: 6 }, (_, i) => ({ ...pvpBar(), name: `gloop${i + 1}` }));

interface Side {
  x: number;
  role: string;
  color: string;
}

/**
 * One side of the duel: name and health above the fight, gloops below it. The right health bar is mirrored.
 */
const side = (name: string, { x, role, color }: Side) => {
  const outerSign = Math.sign(x);
  return node(
    name,
    { x, top: 10, pinned: true, width: SIDE_WIDTH, height: 800, components: [part("DuelSideView")] },
    [
      plate("tag", { x: outerSign * 100, top: 0, width: 130, height: 32 }, [
        label("role", role, textStyles.brightTiny, { width: 114, height: 26 }),
      ]),
      label("name:lab", "", textStyles.bright, { x: outerSign * 16, top: 34, width: 296, height: 34 }),
      nineSlice(
        "hp:pro",
        `${HUD_FOLDER}trough`,
        {
          x: outerSign * 18,
          top: 70,
          ...BAR_SIZE,
          scaleX: -outerSign,
          components: [
            part("ProgressBar", { bar: ref("value", "Sprite"), totalLength: FILL_WIDTH, progress: 1 }),
          ],
        },
        [barFill("behind", palette.cream), barFill("value", color)],
      ),
      label("left:lab", "", outlined(22), { x: outerSign * 18, top: 71, width: 200, height: 30 }),
      node(
        "list",
        {
          top: WATCHED_FIGHT_HEIGHT + 14,
          width: SIDE_WIDTH,
          height: 660,
          components: [part("Layout", { type: "column", spacing: 3, alignY: "top" })],
        },
        [listHeading("main", "i18n_5"), ...gloopBars, listHeading("support", "i18n_405")],
      ),
    ],
  );
};

/** Screen for a fight between two players. The fight is visible in its upper half. */
export default () =>
  node("fight_pvp_view", { ...DESIGN_SIZE, components: [fillScreen()] }, [
    fightBoard(WATCHED_FIGHT_HEIGHT),
    side("own", { x: -176, role: "i18n_11199", color: palette.green }),
    side("other", { x: 176, role: "i18n_11200", color: palette.red }),
    node("versus", { top: 8, pinned: true, width: 120, height: 120 }, [
      label("versus", "i18n_11201", outlined(44, palette.brightYellow), { y: 26, width: 110, height: 56 }),
      node("line", { y: -62, width: 110, height: 30, components: [rowLayout(4)] }, [
        sprite("clock", "images/icon/clock", { width: 28, height: 28 }),
        label("time:lab", "", textStyles.brightSmall),
      ]),
    ]),
    node("sign", { top: 190, pinned: true, width: 400, height: 110, active: false }, [
      label("text:lab", "", outlined(72, palette.brightYellow), { width: 400, height: 100 }),
    ]),
    node("buttons", { bottom: 22, pinned: true, width: 500, height: 84, components: [rowLayout(20)] }, [
      button("pause:but", "blue", "i18n_758", { width: 230, height: 78 }),
      button("skip:but", "orange", "i18n_1", { width: 230, height: 78 }),
    ]),
  ]);
