import { ref } from "#engine/prefab";
import { stars } from "#kit/bars";
import { label, nineSlice, node, part, sprite } from "#kit/build";
import { textStyles } from "#kit/text";

/** A thin progress bar that fills from the left. */
const thinBar = (name: string, color: "blue" | "yellow", y: number, width: number) =>
  nineSlice(
    name,
    "images/kit/hp_back",
    {
      x: width / 2 - 71,
      y,
      width,
      height: 17,
      components: [part("ProgressBar", { bar: ref("value", "Sprite"), totalLength: width - 8, progress: 0 })],
    },
    [
      nineSlice("value", `images/kit/hp_${color}`, {
        x: 4 - width / 2,
        anchorX: 0,
        width: width - 8,
        height: 9,
      }),
    ],
  );

/**
 * A gloop in the list beside a duel. `bar` shows the cooldown of its skill, `bar3` its total of damage and
 * healing.
 */
export default () =>
  node("pvp_bar", { width: 330, height: 92, components: [part("PvpBar")] }, [
    nineSlice("board", "images/kit/dark", { width: 330, height: 92 }),
    nineSlice("tile", "images/kit/slot", { x: -120, y: 2, width: 78, height: 78 }),
    sprite("icon", "", { x: -120, y: 4, width: 66, height: 66 }),
    sprite("quality", "", { x: -140, y: 30, width: 50, height: 30 }),
    sprite("dead", "images/icon/boss", { x: -120, y: 4, width: 60, height: 60, active: false }),
    label("name", "", textStyles.brightTiny, { left: 94, y: 27, width: 226, height: 28 }),
    thinBar("bar", "blue", 3, 226),
    thinBar("bar3", "yellow", -17, 160),
    label("effect", "0", textStyles.brightTiny, { x: 126, y: -18, width: 60, height: 26, align: "right" }),
    stars("personal_role_star", 3, { x: -120, y: -32, size: 24 }),
  ]);
