import type { ComponentKey } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { scheduler } from "#engine/scheduler";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { screenScripts } from "#scripts/client_core/modules/chunks";
import { core } from "#scripts/client_core/modules/core_module";
import { Relax } from "#scripts/client_core/modules/relax";
import { mixins } from "#scripts/client_core/modules/ts_utils";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { UIAssetsAbility } from "./ui_assets";
import { UIMessagesAbility } from "./ui_messages";
import { UINodesAbility } from "./ui_nodes";

interface AddViewTask {
  resPath: string;
  parent: Node;
  key: ComponentKey;
  comName: string;
  params?: unknown;
  callback?: (node: Node) => void;
  failed?: () => void;
}

/** Helpers for all screens: for nodes, assets, messages to the player, and parts that load on demand. */
export class UIUtilsAbility extends mixins(UINodesAbility, UIAssetsAbility, UIMessagesAbility)(class {}) {
  /** Spreads the loading of screen parts over several frames. */
  static readonly PrefabLoadRelax = Relax.getRelax("ViewLoadPrefab", loadView, undefined, true);

  /**
   * Adds a part of a screen to a node as soon as the queue allows. Calls `failed` if its prefab can't be
   * loaded.
   */
  addView(
    key: ComponentKey,
    parent: Node,
    params?: unknown,
    callback?: (node: Node) => void,
    failed?: () => void,
  ) {
    const { viewClass, comName } = this.toNameClass(key);
    const resPath = viewClass?.resPath;
    if (!viewClass && screenScripts.isLoading)
      screenScripts.whenLoaded(() => this.addView(key, parent, params, callback, failed));
    else if (!resPath) Log.w("addView", comName, "has no prefab");
    else UIUtilsAbility.PrefabLoadRelax.addTask({ resPath, parent, key, comName, params, callback, failed });
  }
}

export const UIUtils = new UIUtilsAbility();

function loadView(task: AddViewTask) {
  if (!task.parent.isValid) return false;
  AssetsLoader.loadPrefab(task.resPath, (error, prefab) => {
    if (error || !prefab) {
      Log.w("addView", task.comName, "load error", error);
      task.failed?.();
    } else if (!SystemInfo.uiInstantiateNextFrame) placeView(task, prefab);
    // The parent owns the call, so it is dropped if the parent is removed.
    else scheduler.once(task.parent, () => placeView(task, prefab));
  });
  return true;
}

function placeView({ parent, key, params, callback }: AddViewTask, prefab: Prefab) {
  if (!parent.isValid) return;
  const node = UIUtils.instantiate(prefab);
  const view = UIUtils.addScriptComponent(node, key) as { init?(params: unknown): void };
  parent.addChild(node);
  if (params !== undefined) view.init?.(params);
  callback?.(node);
}

core.setModule("UIUtils", UIUtils);

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    UIUtils: UIUtilsAbility;
  }
}
