import { KIT_FOLDER, label, nineSlice, node, part, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { palette } from "#kit/palette";
import { outlined } from "#kit/text";

const HEIGHT = 122;
/** Color over locked rewards, light enough for players to see what they are missing. */
const LOCK_OVERLAY_COLOR = `${palette.white}59`;

/** A reward of one of the pass's tracks, on the track's background and as wide as the track. */
export const rewardSlot = (width: number) => {
  const size = { width, height: HEIGHT };
  return node(
    "battlepass_reward_item",
    {
      ...size,
      components: [
        part("battlepass_reward_item", {
          bgGod: `${KIT_FOLDER}inner_sand`,
          bgGray: `${KIT_FOLDER}inner_grey`,
          bgBlue: `${KIT_FOLDER}inner_sky`,
          bgRed: `${KIT_FOLDER}inner_rose`,
        }),
      ],
    },
    [
      nineSlice("bg:spr", `${KIT_FOLDER}inner_grey`, size),
      node("glow", { y: 6, width: 66, height: 66 }),
      sprite("itemIcon:spr", "", { y: 8, width: 84, height: 84 }),
      label("count:lab", "", outlined(24), { right: 12, bottom: 6, width: width - 24, align: "right" }),
      nineSlice("claimed", `${KIT_FOLDER}dark`, { ...size, opacity: 200, active: false }, [
        sprite("check", `${KIT_FOLDER}check`, { width: 62, height: 62 }),
      ]),
      nineSlice("lock", `${KIT_FOLDER}dark`, { ...size, color: LOCK_OVERLAY_COLOR, active: false }, [
        sprite("sign", "images/icon/lock", { x: width / 2 - 22, y: HEIGHT / 2 - 22, width: 40, height: 40 }),
      ]),
      node("click:but", { ...size, components: [pressable()] }),
    ],
  );
};

export default () => rewardSlot(180);
