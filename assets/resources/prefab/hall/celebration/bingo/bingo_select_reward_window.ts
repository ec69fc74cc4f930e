import { Prefab } from "#engine/prefab";
import { label, part } from "#kit/build";
import { button } from "#kit/buttons";
import { inner } from "#kit/panels";
import { popUp } from "#kit/windows";
import { choice, choiceList, chosenName, LIST_SIZE } from "#prefab/common/select_reward/choices";

const HEIGHT = 520;
const BUTTON_AREA = { bottom: 34, width: 252, height: 92 };

const components = [
  part("bingo_select_reward_window", { preItem: new Prefab(choice("bingo_select_reward_item")) }),
];

export default () =>
  popUp(
    "bingo_select_reward_window",
    "i18n_399",
    { width: 640, height: HEIGHT, panelName: "windowNode", hideClose: true, components },
    [
      label("des", "i18n_400", "text", { top: 66, width: 560, height: 100 }),
      inner("board", { ...LIST_SIZE, top: 176 }),
      { ...choiceList("ScrollView"), y: HEIGHT / 2 - 176 - LIST_SIZE.height / 2 },
      chosenName(176),
      button("cancel_btn", "blue", "i18n_136", { x: -138, ...BUTTON_AREA }),
      button("sure_btn", "green", "i18n_27", { x: 138, ...BUTTON_AREA }),
    ],
  );
