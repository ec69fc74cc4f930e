import { Prefab } from "#engine/prefab";
import { part } from "#kit/build";
import { button } from "#kit/buttons";
import { inner } from "#kit/panels";
import { popUp } from "#kit/windows";
import { choice, choiceList, LIST } from "./choices";

const HEIGHT = 420;

const window = popUp(
  "select_reward_window",
  "i18n_399",
  { width: 640, height: HEIGHT, panelName: "windowNode", closeless: true },
  [
    inner("board", { ...LIST, top: 74 }),
    { ...choiceList("ScrollView"), y: HEIGHT / 2 - 74 - LIST.height / 2 },
    button("cancel_btn", "blue", "i18n_136", { x: -138, bottom: 34, width: 252, height: 92 }),
    button("sure_btn", "green", "i18n_27", { x: 138, bottom: 34, width: 252, height: 92 }),
    button("close_btn", "blue", "i18n_699", { bottom: 34, width: 252, height: 92 }),
  ],
);

export default () => ({
  ...window,
  components: [part("select_reward_window", { preItem: new Prefab(choice("select_reward_item")) })],
});
