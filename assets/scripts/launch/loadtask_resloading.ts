import { assets } from "#engine/assets/assets";
import type { Prefab } from "#engine/prefab";
import { PersistentType } from "#scripts/client_core/assets/asset_holds";
import { AssetsDownload } from "#scripts/client_core/assets/assets_download";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { BIEventType } from "#scripts/client_core/reports/ga_event";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { Log } from "#scripts/client_core/reports/log";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { getPlayerRecord } from "#scripts/game_data/own_record";
import { Launcher } from "./launcher";
import { LoadtaskBase, type LoadtaskOptions } from "./loadtask_base";

/** Key that pauses the background download, so that it doesn't compete with the screens. */
const PAUSE_KEY = "resloading";
const PERSONAL_PREFABS = "prefab/hall/personal/";

@regSysConfig("LoadtaskResLoading")
class PreloadSettings {
  /** Players whose furthest stage is below this one are new. */
  newUserProgress = 220101015;
  newUserResList = [
    "prefab/hall/hall_main_view",
    "prefab/hall/hall_upgrade_item",
    "prefab/guide/guide_view",
    "prefab/hall/personal/role/personal_role_view",
  ];
  oldUserResList = [
    "prefab/common/mask",
    "prefab/hall/common/msg_box_window",
    "prefab/hall/hall_main_view",
    "prefab/hall/shop/shop_view",
    "prefab/hall/homeland/homeland_view",
    "prefab/hall/dungeon/dungeon_view",
    "prefab/hall/partner/partner_view",
    "prefab/hall/personal/personal_view",
    "prefab/hall/mine/mine_main_window",
    "prefab/hall/draw/draw_view",
    "prefab/hall/personal/role/personal_role_view",
  ];
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends PreloadSettings {}
}

/** Screens that the player's progress unlocks, with the required stage. */
const progressScreens = [
  { stage: 220102105, path: `${PERSONAL_PREFABS}skill/personal_skill_view` },
  { stage: 220107045, path: `${PERSONAL_PREFABS}remains/personal_remains_view` },
  { stage: 220110055, path: `${PERSONAL_PREFABS}contract/personal_contract_view` },
];
/** Screen for talents, which are unlocked by the depth of the mine, or by a second gloop. */
const masteryScreen = { depth: 180, gloops: 2, path: `${PERSONAL_PREFABS}mastery/personal_mastery_view` };

/** Loads the hall's screens that the player will open first. Created once the player's record has loaded. */
export class LoadtaskResLoading extends LoadtaskBase {
  override _TAG = "LoadtaskResLoading";
  override _gaTag = "res_loading";
  override timeout = 20;
  private readonly resList: string[];

  constructor(options?: LoadtaskOptions) {
    super(options);
    this._tips = AssetsDownload.needAsyncDownload()
      ? ["i18n_12083", "i18n_12084", "i18n_12085"]
      : ["i18n_12086", "i18n_12087", "i18n_12088"];
    const isNew = (getPlayerRecord().MaxProgress ?? 0) < SystemInfo.newUserProgress;
    this.resList = isNew
      ? [...SystemInfo.newUserResList]
      : [...SystemInfo.oldUserResList, ...this.unlockSystemPrefab()];
  }

  pushRes(paths: string[]) {
    this.resList.push(...paths);
  }

  override onStart() {
    super.onStart();
    this.print("预加载场景");
    this.print("i18n_12087");
    AssetsDownload.asyncPause(PAUSE_KEY);
    // Load the hall's scene in advance. Nothing waits for this, because entering the hall loads the scene if
    // it is missing.
    assets.load("hall", "scene").then(
      (scene) => assets.paintAhead(scene),
      () => {},
    );
    const totalCount = this.resList.length;
    let filesLeft = totalCount;
    if (totalCount === 0) this.loadPoolRes();
    for (const res of this.resList) {
      const complete = this.safeCall((error?: Error, prefab?: Prefab) => {
        if (prefab) assets.paintAhead(prefab);
        else Log.w(this._TAG, res, error);
        this.print(`i18n_12087(${Math.floor(((totalCount - filesLeft) / totalCount) * 100)}%)`);
        if (--filesLeft === 0) this.loadPoolRes();
      });
      AssetsLoader.loadPrefab({ res, pType: PersistentType.PLAYER, complete });
    }
  }

  /** Completes the task when everything has loaded or the time is up. */
  loadPoolRes() {
    if (this.handleSucced) return;
    this.handleSucced = true;
    Launcher.initPool();
    this.onSuccess();
  }

  override onSuccess() {
    AssetsDownload.asyncContinue(PAUSE_KEY);
    GALog.stat(BIEventType.LoginSceneLoadingDone);
    super.onSuccess();
  }

  /** Completes the task. Everything else continues to load in the background. */
  override onTimeout() {
    super.onTimeout();
    this.loadPoolRes();
  }

  private unlockSystemPrefab() {
    const player = getPlayerRecord();
    const progress = player?.MaxProgress ?? 0;
    const paths = progressScreens.filter(({ stage }) => progress >= stage).map(({ path }) => path);
    const depth = player?.MineManager?.Deep ?? 0;
    const gloops = player?.GloopManager.values().filter((gloop) => gloop?.ID) ?? [];
    const { depth: requiredDepth, gloops: requiredGloops, path } = masteryScreen;
    if (depth >= requiredDepth || gloops.length >= requiredGloops) paths.push(path);
    return paths;
  }
}
