import { label, nineSlice, node, sprite } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { rowBackgrounds } from "#kit/rows";
import { textStyles } from "#kit/text";
import { damage, ROW_SIZE } from "./worldboss_rank_list_item";

const LEFT_EDGE = -ROW_SIZE.width / 2;

/** A guild in the ranking. */
export default () =>
  node("worldboss_rank_guild_item", ROW_SIZE, [
    ...rowBackgrounds(ROW_SIZE),
    label("rank:lab", "", textStyles.heading, { x: LEFT_EDGE + 52, width: 90, height: 40 }),
    node("icon", { x: LEFT_EDGE + 142, width: 80, height: 80 }, [
      sprite("icon:spr", "", { y: 4, width: 76, height: 76 }),
      nineSlice("head_level", "images/kit/level_tag", { y: -32, width: 56, height: 28 }, [
        label("g_level:lab", "", textStyles.brightTiny, { width: 50, height: 24 }),
      ]),
    ]),
    label("g_name:lab", "", "strong", { left: 194, y: 18, width: 250, height: 34 }),
    label("id:lab", "", "quiet", { left: 194, y: -20, width: 200, height: 30 }),
    node("fpNode", { width: 0, height: 0, active: false }),
    { ...damage(), x: 176 },
    roundButton("btn_detail", "info", { x: 304, width: 56 }),
    label("none", "i18n_149", "quiet", { width: 500, height: 40 }),
  ]);
