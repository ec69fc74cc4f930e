import { Prefab } from "#engine/prefab";
import { label, node, part, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { TILE_SIZE } from "#kit/items";
import { inner } from "#kit/panels";
import { textStyles } from "#kit/text";
import { popUp } from "#kit/windows";

const BOARD_SIZE = { width: 600, height: 280 };

const item = node("treasury_show_reward_item", TILE_SIZE, [
  sprite("flash", "images/kit/rays", { width: 170, height: 170, active: false }),
  node("reward", TILE_SIZE),
]);

const components = [part("treasury_show_reward_window", { itemPrefab: new Prefab(item) })];

export default () =>
  popUp(
    "treasury_show_reward_window",
    "i18n_11928",
    { width: 660, height: 530, ribbon: "purple", components },
    [
      label("text", "i18n_123", textStyles.heading, { top: 58, width: 560, height: 40 }),
      inner("board", { top: 106, ...BOARD_SIZE, tone: "violet" }),
      node("rewards", {
        top: 106,
        ...BOARD_SIZE,
        components: [part("Layout", { type: "row", wraps: true, spacing: [2, 18] })],
      }),
      button("ok", "green", "i18n_27", { bottom: 26, width: 280, height: 92 }),
    ],
  );
