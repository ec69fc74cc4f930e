import { Prefab } from "#engine/prefab";
import { label, nineSlice, node, part, richText, sprite } from "#kit/build";
import { button, rowLayout } from "#kit/buttons";
import giftItem from "#prefab/common/gift_common_item";

export const CARD_SIZE = { width: 664, height: 304 };
const IMAGE_POSITION = { x: -190, y: -4 };

const createRewardPrefab = (scale: number) => new Prefab({ ...giftItem(), scaleX: scale, scaleY: scale });

const rewardRow = (name: string, x: number, width: number) =>
  node(name, {
    x,
    y: 54,
    width,
    height: 100,
    active: false,
    components: [part("Layout", { type: "row", spacing: 8, countsScale: true })],
  });

export default () =>
  node(
    "time_limit_item",
    {
      ...CARD_SIZE,
      components: [
        part("time_limit_item", { itemPre: createRewardPrefab(0.72), bItemPre: createRewardPrefab(0.84) }),
      ],
    },
    [
      sprite("bg:spr", "images/hall/time_limit/bg_1", CARD_SIZE),
      sprite("ani_light_star", "images/kit/rays", {
        ...IMAGE_POSITION,
        width: 250,
        height: 250,
        opacity: 120,
      }),
      node("glow", { ...IMAGE_POSITION, width: 280, height: 280 }, [
        sprite("light", "images/common/glow", { width: 280, height: 280 }),
      ]),
      sprite("spr_view:spr", "", { ...IMAGE_POSITION, width: 200, height: 200 }),
      sprite("debris:spr", "", { x: -110, y: -70, width: 84, height: 84, active: false }),
      node("title", { x: 128, y: 124, width: 400, height: 40 }, [richText("name:ric", "bright")]),
      rewardRow("small_item_view", 128, 360),
      rewardRow("two_item_view", 128, 320),
      rewardRow("big_item_view", 90, 460),
      nineSlice("rebates", "images/kit/ribbon_red", { x: -232, y: 120, width: 176, height: 50 }, [
        label(":lab", "", "brightSmall", { y: 4, width: 110, height: 34 }),
      ]),
      node("time", { x: 210, y: -15, width: 200, height: 32 }, [
        node("layout", { width: 200, height: 32, components: [rowLayout(6)] }, [
          sprite("clock", "images/icon/clock", { width: 28, height: 28 }),
          label("time:lab", "", "brightSmall"),
        ]),
      ]),
      button("btn_buy", "orange", "$0.99", {
        x: 210,
        y: -84,
        width: 200,
        height: 84,
        labelName: "price:lab",
      }),
      nineSlice("mask", "images/kit/dark", { ...CARD_SIZE, active: false }),
    ],
  );
