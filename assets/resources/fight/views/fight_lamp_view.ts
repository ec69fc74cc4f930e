import { ref } from "#engine/prefab";
import { DESIGN_SIZE, label, nineSlice, node, part, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { palette } from "#kit/palette";
import { outlined } from "#kit/text";
import { fillScreen } from "#kit/windows";

const HUD_FOLDER = "images/fight/hud/";
const BAR_SIZE = { width: 420, height: 36 };
const FILL_WIDTH = BAR_SIZE.width - 12;

/**
 * HUD for the fight with the boss of the lamp dungeon. The fight is visible above the page with the dungeons.
 */
export default () =>
  node("fight_lamp_view", { ...DESIGN_SIZE, components: [fillScreen()] }, [
    nineSlice(
      "lamp_bar",
      `${HUD_FOLDER}trough`,
      {
        top: 152,
        pinned: true,
        ...BAR_SIZE,
        components: [
          part("ProgressBar", { bar: ref("value", "Sprite"), totalLength: FILL_WIDTH, progress: 1 }),
        ],
      },
      [
        nineSlice("value", `${HUD_FOLDER}fill`, {
          x: -FILL_WIDTH / 2,
          anchorX: 0,
          width: FILL_WIDTH,
          height: 22,
          color: palette.red,
        }),
        label("health:lab", "", outlined(24), { x: 14, width: 320, height: 32 }),
        sprite("tag", "images/kit/level_tag", { x: -BAR_SIZE.width / 2, width: 74, height: 62 }, [
          label("level:lab", "0", outlined(28), { width: 64, height: 38 }),
        ]),
      ],
    ),
    button("skip:but", "orange", "i18n_1", { bottom: 30, pinned: true, width: 280, height: 92 }),
  ]);
