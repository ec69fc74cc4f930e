import { type NodeData, Prefab } from "#engine/prefab";
import { part } from "#kit/build";
import { button } from "#kit/buttons";
import { inner } from "#kit/panels";
import { popUp } from "#kit/windows";
import { choice, choiceList, chosenName, LIST_SIZE } from "./choices";

const HEIGHT = 420;

/**
 * A window in which the player selects one of several rewards. `extraHeight` adds space between the list and
 * the buttons, for the nodes in `extra`.
 */
export function selectWindow(
  name: "select_reward_window" | "open_boxes_window",
  extraHeight = 0,
  extra: NodeData[] = [],
) {
  const height = HEIGHT + extraHeight;
  const components = [part(name, { preItem: new Prefab(choice("select_reward_item")) })];
  return popUp(
    name,
    "i18n_399",
    { width: 640, height, panelName: "windowNode", hideClose: true, components },
    [
      inner("board", { ...LIST_SIZE, top: 74 }),
      { ...choiceList("ScrollView"), y: height / 2 - 74 - LIST_SIZE.height / 2 },
      chosenName(74),
      button("cancel_btn", "blue", "i18n_136", { x: -138, bottom: 34, width: 252, height: 92 }),
      // `pays` prevents accidental taps. Opening boxes can't be undone, and the window appears where the
      // player has just tapped.
      button("sure_btn", "green", "i18n_27", { x: 138, bottom: 34, width: 252, height: 92, pays: true }),
      button("close_btn", "blue", "i18n_699", { bottom: 34, width: 252, height: 92 }),
      ...extra,
    ],
  );
}

export default () => selectWindow("select_reward_window");
