import { label, node, part, skeleton, sprite } from "#kit/build";
import { rowLayout } from "#kit/buttons";
import { palette } from "#kit/palette";
import { outlined, textStyles } from "#kit/text";

const debris = (name: string, imageName: string) =>
  node(name, {
    components: [
      part("gravity_comp", {
        pictures: [`images/hall/mine/${imageName}`],
        flight: { size: [12, 32], speed: [140, 460], life: [0.5, 0.9], spread: 170, gravity: 1300 },
      }),
    ],
  });

export const soilDebris = debris("soil_disp", "tile_soil");
export const stoneDebris = debris("stone_disp", "tile_stone");

export const rewardTip = node(
  "mine_reward_tips",
  { width: 200, height: 60, components: [part("mine_reward_tips")] },
  [
    node("line", { width: 200, height: 56, components: [rowLayout(4)] }, [
      sprite("icon:spr", "", { width: 52, height: 52 }),
      label("count:lab", "", outlined(36)),
    ]),
    label("bonus:lab", "", { ...textStyles.bright, color: palette.brightGreen }, { y: 40 }),
  ],
);

export const flyAnimation = node("fly", { components: [part("fly_anim")] });

export const explosion = skeleton("boom", "animation/mine/boom");
