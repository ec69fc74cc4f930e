import { label, node, sprite } from "#kit/build";
import { iconWithNumber, rowBackgrounds } from "#kit/rows";
import { outlined, textStyles } from "#kit/text";

export const ROW_SIZE = { width: 688, height: 98 };
const LEFT_EDGE = -ROW_SIZE.width / 2;
const AMOUNT_OPTIONS = { x: -60, anchorX: 0, width: 166, align: "left" } as const;

/** The damage that a player or a guild has dealt to the boss, at the right end of the row. */
export const damage = () =>
  node("damageNode", { x: 224, width: 220, height: 50 }, [
    sprite("icon", "images/icon/boss", { x: -88, width: 44, height: 44 }),
    label("caption", "i18n_11739", "label", { ...AMOUNT_OPTIONS, y: 22, height: 24 }),
    label("damage:lab", "", outlined(28), { ...AMOUNT_OPTIONS, y: -10, height: 40 }),
  ]);

/** A player in the ranking. */
export default () =>
  node(
    "worldboss_rank_player_item",
    ROW_SIZE,
    [
      ...rowBackgrounds(ROW_SIZE),
      label("rank:lab", "", textStyles.heading, { x: LEFT_EDGE + 52, width: 90, height: 40 }),
      node("head", { x: LEFT_EDGE + 142, width: 80, height: 80 }),
      sprite("title:spr", "", { x: LEFT_EDGE + 190, y: 32, anchorX: 0, width: 130, height: 32 }),
      label("name:lab", "", "strong", { left: 194, y: 18, width: 250, height: 34 }),
      node(
        "fbNd",
        { x: LEFT_EDGE + 194, y: -24, width: 0, height: 0 },
        iconWithNumber("fb:lab", "weapon", "quiet", { x: 0, width: 220 }),
      ),
    ].concat(damage()),
  );
