import { label, nineSlice, node, sprite } from "#kit/build";
import { textStyles } from "#kit/text";
import { ROW_SIZE, rankParts } from "./gvg_rank_player_cell";

const ROW_LEFT = -ROW_SIZE.width / 2;

export default () =>
  node("gvg_rank_guild_cell", ROW_SIZE, [
    ...rankParts(),
    sprite("icon:spr", "", { x: ROW_LEFT + 126, y: 4, width: 80, height: 80 }),
    nineSlice("tag", "images/kit/level_tag", { x: ROW_LEFT + 126, y: -34, width: 52, height: 28 }, [
      label("level:lab", "", textStyles.brightTiny, { width: 46, height: 24 }),
    ]),
    label("beaten", "i18n_31610006", "loss", { left: 178, y: -22, width: 200, height: 30 }),
  ]);
