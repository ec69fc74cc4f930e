import { ref } from "#engine/prefab";
import { node, part, sliced } from "#kit/build";
import { palette } from "#kit/palette";

const LENGTH = 76;

const filling = (name: string, color: string) =>
  sliced(name, "images/fight/hud/fill", { x: -LENGTH / 2, anchorX: 0, width: LENGTH, height: 7, color });

/** A fighter's shield, above its figure. */
export default () =>
  node("dmg_handler_bar", { width: LENGTH, height: 14, components: [part("FightDmgHandlerBarComp")] }, [
    sliced(
      "progressBar",
      "images/kit/hp_back",
      {
        width: LENGTH + 4,
        height: 13,
        components: [part("ProgressBar", { bar: ref("bar", "Sprite"), totalLength: LENGTH, progress: 1 })],
      },
      [filling("bar_bg", palette.cream), filling("bar", palette.blue)],
    ),
  ]);
