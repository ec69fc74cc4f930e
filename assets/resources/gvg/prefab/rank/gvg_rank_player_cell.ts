import { label, node, sprite } from "#kit/build";
import { iconWithNumber, rowBackgrounds } from "#kit/rows";
import { textStyles } from "#kit/text";

export const ROW_SIZE = { width: 600, height: 104 };
const ROW_LEFT = -ROW_SIZE.width / 2;

/** The background and the rank, which are the same in all cells of the war's rankings. */
export const rankParts = () => [
  ...rowBackgrounds(ROW_SIZE),
  label("rank:lab", "", textStyles.heading, { x: ROW_LEFT + 44, width: 64, height: 40 }),
  sprite("medal:spr", "", { x: ROW_LEFT + 44, width: 66, height: 66 }),
  label("name:lab", "", "strong", { left: 178, y: 22, width: 216, height: 34 }),
  ...iconWithNumber("score:lab", "medal", textStyles.heading, { x: 122, width: 168, size: 44 }),
];

/** A player, with the numbers of teams and cities that they have defeated. */
export default () =>
  node("gvg_rank_player_cell", ROW_SIZE, [
    ...rankParts(),
    node("head", { x: ROW_LEFT + 126, width: 84, height: 84 }),
    ...iconWithNumber("players:lab", "line_up", "quiet", { x: ROW_LEFT + 178, y: -22, width: 100 }),
    ...iconWithNumber("cities:lab", "city", "quiet", { x: ROW_LEFT + 284, y: -22, width: 100 }),
  ]);
