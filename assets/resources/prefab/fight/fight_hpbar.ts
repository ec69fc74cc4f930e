import type { ComponentName } from "#engine/component";
import { ref } from "#engine/prefab";
import { label, nineSlice, node, part } from "#kit/build";
import { palette } from "#kit/palette";
import { textStyles } from "#kit/text";

export interface HpBarSize {
  width: number;
  height: number;
  /** Width of the border around the filling. */
  rim: number;
}

/**
 * A fighter's health bar. For the player's gloop in the main line, it also shows how many others wait for
 * their turn.
 */
export function hpBar(name: string, comp: ComponentName, { width, height, rim }: HpBarSize) {
  const length = width - 2 * rim;
  const filling = (part: string, frame: string, color?: string) =>
    nineSlice(part, frame, {
      x: -length / 2,
      anchorX: 0,
      width: length,
      height: height - 2 * rim + 1,
      color,
    });
  return node(name, { width, height, components: [part(comp)] }, [
    nineSlice(
      "hp:pro",
      "images/kit/hp_back",
      {
        width,
        height,
        components: [part("ProgressBar", { bar: ref("fill", "Sprite"), totalLength: length, progress: 1 })],
      },
      [filling("behind", "images/fight/hud/fill", palette.cream), filling("fill", "images/kit/hp_green")],
    ),
    label("waiting:lab", "", textStyles.brightTiny, { x: width / 2 + 16, width: 40, height: 24 }),
  ]);
}

export default () => hpBar("default_hpbar", "fight_hpbar_comp", { width: 72, height: 15, rim: 3.5 });
