import { label, nineSlice, node, sprite } from "#kit/build";
import { textStyles } from "#kit/text";
import { placeParts, ROW } from "./gvg_rank_player_cell";

const LEFT = -ROW.width / 2;

export default () =>
  node("gvg_rank_guild_cell", ROW, [
    ...placeParts(),
    sprite("icon:spr", "", { x: LEFT + 126, y: 4, width: 80, height: 80 }),
    nineSlice("tag", "images/kit/level_tag", { x: LEFT + 126, y: -34, width: 52, height: 28 }, [
      label("level:lab", "", textStyles.brightTiny, { width: 46, height: 24 }),
    ]),
    label("beaten", "i18n_31610006", "loss", { left: 178, y: -22, width: 200, height: 30 }),
  ]);
