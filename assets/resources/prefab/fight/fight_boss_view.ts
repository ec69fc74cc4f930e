import { ref } from "#engine/prefab";
import { label, nineSlice, node, part, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { palette } from "#kit/palette";
import { ribbon } from "#kit/panels";
import { outlined } from "#kit/text";

const HUD = "images/fight/hud/";
const BAR_SIZE = { width: 290, height: 32 };
const FILL_WIDTH = BAR_SIZE.width - 12;

const filling = (name: string, color: string) =>
  nineSlice(name, `${HUD}fill`, { x: -FILL_WIDTH / 2, anchorX: 0, width: FILL_WIDTH, height: 18, color });

/** The HUD for the stage's boss, above the fight. */
export default () =>
  node("fight_boss_view", { width: 600, height: 80, components: [part("FightBossView")] }, [
    node("panel", { width: 400, height: 64 }, [
      nineSlice(
        "hp:pro",
        `${HUD}trough`,
        {
          x: 24,
          ...BAR_SIZE,
          components: [
            part("ProgressBar", { bar: ref("value", "Sprite"), totalLength: FILL_WIDTH, progress: 1 }),
          ],
        },
        [filling("behind", palette.cream), filling("value", palette.red)],
      ),
      label("left:lab", "100%", outlined(22), { x: 24, width: 200, height: 30 }),
      nineSlice("frame", "images/kit/frame_yellow", { x: -150, width: 74, height: 74 }, [
        node(
          "window",
          { y: 1, width: 50, height: 48, components: [part("Mask", { shape: "rounded", radius: 10 })] },
          [sprite("head:spr", "images/fight/head/21003001", { y: -1, width: 62, height: 62 })],
        ),
      ]),
    ]),
    // The warning is in the same place as the health bar, which appears after it. Further down, it would
    // cover the fighters' heads.
    ribbon("warning", "i18n_31050001", { width: 420, height: 80 }),
    // The button that calls the boss is next to the stage's progress bar, at whose end the boss waits.
    button("call:but", "orange", "i18n_513", { x: 103, y: 73, width: 146, height: 72, size: 26 }),
  ]);
