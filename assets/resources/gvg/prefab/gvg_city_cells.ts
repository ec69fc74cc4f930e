import { label, node, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { row } from "#kit/panels";
import { iconWithNumber } from "#kit/rows";
import { textStyles } from "#kit/text";

const MAP_FOLDER = "gvg/images/map/";
const PLAYER_CELL_SIZE = { width: 104, height: 122 };
const FIGHT_CELL_SIZE = { width: 264, height: 122 };
export const ROW_SIZE = { width: 596, height: 116 };
const ROW_LEFT = -ROW_SIZE.width / 2;

const avatarWithName = (name: string, nameLabel: string, x: number) => [
  node(name, { x, y: 14, width: 80, height: 80 }),
  label(nameLabel, "", "label", { x, y: -44, width: 102, height: 28 }),
];

const walls = (x: number) => sprite("walls", `${MAP_FOLDER}build_2`, { x, y: 12, width: 88, height: 88 });

export const playerCell = () =>
  node("gvg_city_details_player_cell1", PLAYER_CELL_SIZE, [
    ...avatarWithName("head", "name:lab", 0),
    sprite("banner:spr", `${MAP_FOLDER}banner_red`, { x: 38, y: 36, width: 32, height: 44 }),
  ]);

export const fightCell = () =>
  node("gvg_city_details_player_cell2", FIGHT_CELL_SIZE, [
    ...avatarWithName("head", "name:lab", -76),
    sprite("swords", `${MAP_FOLDER}crossed_swords`, { y: 14, width: 54, height: 49 }),
    walls(76),
    ...avatarWithName("head2", "name2:lab", 76),
  ]);

/** A row with a single army, which isn't fighting. */
export const marchCell = () =>
  node("gvg_city_march_cell_1", ROW_SIZE, [
    row("back", ROW_SIZE),
    node("head", { x: ROW_LEFT + 62, width: 88, height: 88 }),
    sprite("banner:spr", `${MAP_FOLDER}banner_red`, { x: ROW_LEFT + 106, y: 22, width: 34, height: 47 }),
    label("name:lab", "", "strong", { left: 134, y: 30, width: 230 }),
    label("guild:lab", "", "label", { left: 134, width: 230 }),
    ...iconWithNumber("power:lab", "weapon", textStyles.quiet, {
      x: ROW_LEFT + 134,
      y: -31,
      width: 130,
      size: 26,
    }),
    label("state:lab", "", "quiet", { right: 16, width: 190, height: 60, align: "right" }),
    button("btn_fight", "red", "i18n_11197", { right: 14, width: 170, height: 68, size: 27 }),
  ]);

/** Two armies fighting each other, or one attacking the city walls. */
export const marchFightCell = () =>
  node("gvg_city_march_cell_2", { ...ROW_SIZE, height: 136 }, [
    row("back", { ...ROW_SIZE, height: 136 }),
    ...avatarWithName("head", "name:lab", -160),
    sprite("swords", `${MAP_FOLDER}crossed_swords`, { y: 4, width: 84, height: 76 }),
    walls(160),
    ...avatarWithName("head2", "name2:lab", 160),
  ]);
