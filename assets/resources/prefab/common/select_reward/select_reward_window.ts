import { Prefab } from "#engine/prefab";
import { node, part, sliced } from "#kit/build";
import { button } from "#kit/buttons";
import { TILE } from "#kit/items";
import { inner } from "#kit/panels";
import { popUp, scrollArea } from "#kit/windows";

const WIDTH = 640;
const CELL = TILE + 16;
/** Four rewards fill it. */
const LIST = { width: 4 * CELL + 44, height: CELL + 28 };

const cell = node("select_reward_item", { width: CELL, height: CELL }, [
  node("reward", { width: TILE, height: TILE }),
  sliced("chosen", "images/kit/chosen", { width: CELL + 4, height: CELL + 4, active: false }),
]);

const rewards = scrollArea("ScrollView", { ...LIST, horizontal: true });
const content = rewards.children?.[0].children?.[0];
if (content) {
  content.components = [
    part("Layout", { type: "row", spacing: 8, padding: [10, 0, 10, 0], fits: true, alignX: "left" }),
  ];
}

const window = popUp(
  "select_reward_window",
  "i18n_399",
  { width: WIDTH, height: 420, panelName: "windowNode", closeless: true },
  [
    inner("board", { ...LIST, top: 74 }),
    { ...rewards, y: 420 / 2 - 74 - LIST.height / 2 },
    button("cancel_btn", "blue", "i18n_136", { x: -138, bottom: 34, width: 252, height: 92 }),
    button("sure_btn", "green", "i18n_27", { x: 138, bottom: 34, width: 252, height: 92 }),
    button("close_btn", "blue", "i18n_699", { bottom: 34, width: 252, height: 92 }),
  ],
);

export default () => ({
  ...window,
  components: [part("select_reward_window", { preItem: new Prefab(cell) })],
});
