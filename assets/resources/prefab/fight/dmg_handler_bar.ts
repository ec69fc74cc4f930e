import { ref } from "#engine/prefab";
import { nineSlice, node, part } from "#kit/build";
import { palette } from "#kit/palette";

const BAR_LENGTH = 76;

const filling = (name: string, color: string) =>
  nineSlice(name, "images/fight/hud/fill", {
    x: -BAR_LENGTH / 2,
    anchorX: 0,
    width: BAR_LENGTH,
    height: 7,
    color,
  });

/** Bar above a fighter that shows how much damage its shield can still absorb. */
export default () =>
  node("dmg_handler_bar", { width: BAR_LENGTH, height: 14, components: [part("FightDmgHandlerBarComp")] }, [
    nineSlice(
      "progressBar",
      "images/kit/hp_back",
      {
        width: BAR_LENGTH + 4,
        height: 13,
        components: [
          part("ProgressBar", { bar: ref("bar", "Sprite"), totalLength: BAR_LENGTH, progress: 1 }),
        ],
      },
      [filling("bar_bg", palette.cream), filling("bar", palette.blue)],
    ),
  ]);
