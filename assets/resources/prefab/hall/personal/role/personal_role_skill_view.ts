import { stars } from "#kit/bars";
import { KIT_FOLDER, label, nineSlice, node, part, richText, sprite } from "#kit/build";
import { pressable, roundButton } from "#kit/buttons";
import { palette } from "#kit/palette";
import { inner } from "#kit/panels";
import { flat, outlined, textStyles } from "#kit/text";
import { scrollArea } from "#kit/windows";

export const SKILL_VIEW_SIZE = { width: 688, height: 200 };

/** Returns the position of a bonus that a level unlocks. There are three in a row. */
const getBonusPosition = (index: number) => ({ x: ((index % 3) - 1) * 90, y: index < 3 ? 68 : 0 });
const bonusIndexes = [0, 1, 2, 3, 4, 5];

const bonusIcon = (index: number) =>
  sprite(`skill${index}`, `${KIT_FOLDER}skill_ring`, { ...getBonusPosition(index), width: 50, height: 50 }, [
    sprite("icon", "images/hall/upgrade/attack", { width: 34, height: 34, y: 1 }),
    node("btn", { width: 84, height: 66, y: -8, components: [pressable()] }),
  ]);

const bonusLevelLabel = (index: number) => {
  const { x, y } = getBonusPosition(index);
  return node(`level${index}`, { x, y: y - 35, width: 88, height: 24 }, [
    label("level", "", flat(18, palette.quiet, 700), { width: 88, height: 24 }),
  ]);
};

const pageMark = (page: number) =>
  sprite(`${page}`, `${KIT_FOLDER}round_grey`, { width: 12, height: 12 }, [
    sprite("select", `${KIT_FOLDER}round_yellow`, { width: 16, height: 16 }),
  ]);

const DESCRIPTION_SIZE = { width: 258, height: 126 };

/** The skills of a gloop: on the left those for fights, on the right its bonuses for all gloops. */
export default () =>
  node("personal_role_skill_view", SKILL_VIEW_SIZE, [
    inner("inherent", { left: 0, width: 400, height: SKILL_VIEW_SIZE.height, tone: "sand" }, [
      sprite("bg", "images/item/skill_level_1", { x: -138, y: 26, width: 112, height: 112 }),
      sprite("icon", "images/skill/913001001", { x: -138, y: 27, width: 68, height: 68 }),
      sprite("lock", "images/icon/lock", { x: -102, y: -10, width: 42, height: 42 }),
      node("name", { x: 56, y: 74, width: 258, height: 36 }, [
        label("name:lab", "", "strong", { left: 0, width: 212 }),
        sprite("magnifier:but", "images/icon/search", {
          right: 0,
          width: 36,
          height: 36,
          components: [pressable()],
        }),
      ]),
      scrollArea(
        "ScrollView",
        { x: 56, y: -16, ...DESCRIPTION_SIZE, layout: part("Layout", { type: "column", fits: true }) },
        [richText("des:ric", outlined(21), { maxWidth: DESCRIPTION_SIZE.width - 6, lineHeight: 26 })],
      ),
      node(
        "skill_bar",
        { x: -138, y: -68, width: 90, height: 20, components: [part("Layout", { type: "row", spacing: 4 })] },
        [1, 2, 3, 4].map(pageMark),
      ),
      roundButton("left:but", "back", { x: -182, y: -68, width: 34 }),
      roundButton("right:but", "next", { x: -92, y: -68, width: 34 }),
    ]),
    node("own", { right: 0, width: 276, height: SKILL_VIEW_SIZE.height }, [
      ...bonusIndexes.map(bonusIcon),
      node("break", { y: -76, width: 276, height: 44 }, [
        stars("star", 3, { left: 6, size: 28 }),
        nineSlice("attr", `${KIT_FOLDER}pill`, { right: 0, width: 172, height: 40 }, [
          label("attr:lab", "i18n_87", textStyles.brightTiny, { left: 12, width: 82 }),
          label("value", "", textStyles.brightTiny, {
            right: 12,
            width: 72,
            align: "right",
            color: palette.brightGreen,
          }),
          node("btn", { width: 172, height: 40, components: [pressable()] }),
        ]),
      ]),
    ]),
    node("lbl", { right: 0, width: 276, height: SKILL_VIEW_SIZE.height }, bonusIndexes.map(bonusLevelLabel)),
  ]);
