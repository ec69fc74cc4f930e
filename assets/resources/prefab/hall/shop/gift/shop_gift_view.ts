import { type NodeData, Prefab } from "#engine/prefab";
import { label, type NodeOptions, node, part, sprite } from "#kit/build";
import { plate } from "#kit/panels";
import { scrollArea } from "#kit/windows";
import { banner, shopPage } from "../page";
import shopGiftItem from "./shop_gift_item";

const SCENE_SIZE = { width: 680, height: 420 };
/**
 * Length after which the moving background repeats. It contains each image a whole number of times, and
 * equals the distance that `empty_shop` moves it.
 */
const STRIP_LENGTH = 3636;
const SIGHT_IMAGES = ["images/event/lantern", "images/event/balloon", "images/farm/flower_pot"];
const IMAGE_STEP = STRIP_LENGTH / 12;

const sights = Array.from({ length: 15 }, (_, index): NodeData => {
  const size = { width: 96, height: 96 };
  return sprite(`sight${index}`, SIGHT_IMAGES[index % 3], {
    x: 640 - index * IMAGE_STEP,
    y: 20 + 50 * (index % 2),
    ...size,
  });
});

const empty = node(
  "empty",
  { y: -20, ...SCENE_SIZE, active: false, components: [part("empty_shop"), part("Mask")] },
  [
    node("strip", { width: STRIP_LENGTH, height: SCENE_SIZE.height }, sights),
    sprite("car", "images/icon/shop", { y: -40, width: 190, height: 190 }),
    plate("words", { bottom: 14, width: 600, height: 64 }, [
      label("text", "i18n_304 i18n_305", "bright", { width: 560, height: 40 }),
    ]),
  ],
);

/** The list of packs. It leaves space for the tags on the cards' corners. */
const giftList = (options: NodeOptions) =>
  scrollArea("list", {
    ...options,
    layout: part("Layout", { type: "column", spacing: 26, padding: [0, 30, 0, 20], fits: true }),
  });

export default () =>
  shopPage("shop_gift_view", banner("i18n_306"), { itemPre: new Prefab(shopGiftItem()) }, giftList, [empty]);
