import type { Asset } from "#engine/assets/assets";
import { Figure } from "#engine/figures/figure";
import { game } from "#engine/game";
import { Node } from "#engine/node";
import { Prefab } from "#engine/prefab";
import { Skeleton } from "#engine/widgets/skeleton";
import { AssetsDownload } from "#scripts/client_core/assets/assets_download";
import { AssetsLoader, type LoadItem } from "#scripts/client_core/assets/assets_loader";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { LoadtaskBase } from "./loadtask_base";
import { PlayerAssetsKey, PlayerAssetsTypes } from "./player_assets";

/** Key that pauses the background download, so that it doesn't compete with the figures. */
const PAUSE_KEY = "spineloading";

@regSysConfig("LoadtaskResLoading")
class SkeletonCacheSettings {
  /** Whether the figures of the player's fights are drawn before the first fight. */
  SpineCache = 1;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends SkeletonCacheSettings {}
}

/**
 * Prepares the figures that appeared in the player's earlier fights. Drawing the parts of a figure is slow,
 * but all figures with the same data share the result, so one invisible figure does it for all later ones.
 */
export class LoadtaskSpineLoading extends LoadtaskBase {
  override _TAG = "LoadtaskSpineLoading";
  override _gaTag = "spine_loading";
  override timeout = 30;
  private hiddenFigures: Node | undefined = undefined;

  override onStart() {
    super.onStart();
    const items = SystemInfo.SpineCache ? readRecordedAssets() : [];
    if (items.length === 0) {
      this.loadPoolRes();
      return;
    }
    this.print("预加载SpineCache");
    AssetsDownload.asyncPause(PAUSE_KEY);
    this.hiddenFigures = new Node("spineCache");
    this.hiddenFigures.opacity = 0;
    (UIUtils.getCanvas() ?? game.scene).addChild(this.hiddenFigures);
    const done = this.safeCall(this.loadPoolRes);
    AssetsLoader.loads(items, done, (_done, asset, { path }, error) => {
      if (error) Log.w(this._TAG, path, error);
      else this.drawHiddenFigure(asset);
    });
  }

  /** Completes the task when everything has loaded or the time is up. */
  loadPoolRes() {
    if (this.handleSucced) return;
    this.handleSucced = true;
    this.onSuccess();
  }

  override onSuccess() {
    AssetsDownload.asyncContinue(PAUSE_KEY);
    super.onSuccess();
  }

  override onTimeout() {
    super.onTimeout();
    this.loadPoolRes();
  }

  private drawHiddenFigure(asset?: Asset) {
    // Stop if the node was removed together with the login scene.
    if (!this.hiddenFigures?.isValid) return;
    const path = asset instanceof Prefab ? findFigurePath(asset) : asset instanceof Figure && asset.path;
    if (path) this.hiddenFigures.addChild(new Node(path)).addComponent(Skeleton, { path });
  }
}

/**
 * Returns the assets that earlier fights have stored on this device; empty if the stored data is unreadable.
 */
function readRecordedAssets(): LoadItem[] {
  try {
    const usesByType: Record<string, object | undefined> = JSON.parse(
      core.Storage.getItem(PlayerAssetsKey, "{}"),
    );
    return Object.entries(PlayerAssetsTypes).flatMap(([name, type]) =>
      Object.keys(usesByType[name] ?? {}).map((path) => ({ path, type })),
    );
  } catch {
    return [];
  }
}

/** Returns the path of the first figure in a prefab. */
function findFigurePath(prefab: Prefab) {
  const node = UIUtils.instantiate(prefab);
  const path = node.getComponentInChildren(Skeleton)?.path;
  node.destroy();
  return path;
}
