import type { Component, ComponentName } from "#engine/component";
import type { Node } from "#engine/node";
import { reportException } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { preloadScreen } from "#scripts/client_core/screens/preload_screen";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";

export interface Entrance extends Component {
  /** Window that the icon opens, if it is always the same one. It is preloaded. */
  readonly opens?: ComponentName;
  init(): void;
}

type EntranceEntry = [path: string, component: ComponentName];

const FIRST_RECHARGE_PATH = "top.:wid.first_recharge";

/** Icons that open the features, with their nodes in the main view, in the order of their start. */
const entrances: EntranceEntry[] = [
  ["fly_box_item", "fly_box_item"],
  ["top.:wid.free_ad", "free_ad_entrance"],
  ["left.linkage86", "linkage86_entrance"],
  ["right2.tt_sidebar", "sidebar_entrance"],
  ["right2.seven_sin", "SevenSignOnEntrance"],
  ["right2.questionnaire", "QuestionnaireEntrance"],
  ["top.blessing_buff", "blessing_buff_entrance"],
  ["top.:wid.auto_blessing", "auto_blessing_entrance"],
  ["main_task.task", "main_task"],
  ["right.daily_task", "daily_task_entrance"],
  ["top.:wid.idle_reward", "idle_reward_entrance"],
  ["left.battlepass", "battlepass_entrance"],
  ["right.banner_list", "banner_list_entrance"],
  ["right.banner_list2", "banner_list_entrance"],
  ["left.time_limit", "TimeLimitEntrance"],
  [FIRST_RECHARGE_PATH, "FirstRechargeEntrance"],
  ["right2.gvgEntrance", "GvgEntrance"],
  ["right2.newVerEntrance", "NewVersionEntrance"],
];

/** Icons that are started after the first-purchase offer. */
const lateEntrances: EntranceEntry[] = [
  ["left.welfare_shop", "welfares_entrance"],
  ["right2.ten_thousand_draw_entrance", "TenThousandDrawEntrance"],
];

/** Starts the icons of all features. Returns their components by node path. */
export function startEntrances(view: Node) {
  const startedEntrances = new Map<string, Entrance>();
  const start = ([path, name]: EntranceEntry) => {
    const node = UIUtils.getNodeByPath(path, view);
    if (!node) return;
    node.active = true;
    const entrance = UIUtils.addScriptComponent<Entrance>(node, name);
    startedEntrances.set(path, entrance);
    runSafely(path, () => entrance.init());
    if (entrance.opens && node.active) preloadScreen(entrance.opens);
  };
  entrances.forEach(start);
  const offer = startedEntrances.get(FIRST_RECHARGE_PATH);
  if (offer) runSafely(FIRST_RECHARGE_PATH, () => getFeature("gamedata_first_recharge").init(offer));
  lateEntrances.forEach(start);
  return startedEntrances;
}

/** Catches errors, so that a broken icon doesn't prevent the others from starting. */
function runSafely(path: string, work: () => void) {
  try {
    work();
  } catch (error) {
    reportException("[HallMainView]", path, error);
  }
}
