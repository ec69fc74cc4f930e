import { ref } from "#engine/prefab";
import { DESIGN_SIZE, label, nineSlice, node, part, sprite } from "#kit/build";
import { palette } from "#kit/palette";
import { outlined, textStyles } from "#kit/text";
import { fillScreen } from "#kit/windows";

const TRACK_SIZE = { width: 560, height: 100 };
const KNOB_WIDTH = 88;

const sleeper = node("sleeper", { y: -40, width: 240, height: 240 }, [
  sprite("moon", "images/common/glow", { y: 10, width: 420, height: 420, opacity: 70 }),
  sprite("gloop", "images/settings/sleeper", { y: -99, anchorY: 0, width: 200, height: 198 }),
  label("z1", "z", outlined(34), { x: 92, y: 56 }),
  label("z2", "z", outlined(46), { x: 122, y: 94 }),
  label("z3", "Z", outlined(60), { x: 160, y: 142 }),
]);

/**
 * The slider that closes this screen. Its knob's path is shorter than the track, so that the knob stays
 * inside.
 */
const slider = nineSlice("track", "images/kit/bar", { bottom: 150, ...TRACK_SIZE }, [
  label("hint:lab", "i18n_126", textStyles.brightSmall, { x: 44, width: TRACK_SIZE.width - 140, height: 60 }),
  node(
    "slider",
    {
      width: TRACK_SIZE.width - KNOB_WIDTH - 12,
      height: TRACK_SIZE.height,
      components: [part("Slider", { handle: ref("knob") })],
    },
    [
      sprite("knob", "images/kit/round_green", { width: KNOB_WIDTH, height: KNOB_WIDTH }, [
        sprite("arrow", "images/icon/unlock", { y: 2, width: 62, height: 62 }),
      ]),
    ],
  ),
]);

/** A dark and mostly motionless screen, which saves power. */
export default () =>
  node("power_saving_window", { ...DESIGN_SIZE, components: [fillScreen()] }, [
    sprite("night", "images/kit/white", {
      ...DESIGN_SIZE,
      color: palette.backdrop,
      components: [fillScreen()],
    }),
    label("time", "00:00", outlined(120), { y: 330 }),
    node("power", { y: 230, width: 200, height: 50, components: [part("Layout", { spacing: 8 })] }, [
      sprite("icon", "images/icon/power_saving", { width: 46, height: 46 }),
      label("battery", "100%", "bright"),
    ]),
    sleeper,
    label("fighting:lab", "i18n_127", "bright", { y: -210 }),
    slider,
  ]);
