import { game } from "#engine/game";
import { AssetsDownload } from "#scripts/client_core/assets/assets_download";
import { ConsoleTool } from "#scripts/client_core/debug/console_tool";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { hallScripts } from "#scripts/client_core/modules/chunks";
import { core } from "#scripts/client_core/modules/core_module";
import { BIEventType } from "#scripts/client_core/reports/ga_event";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { Log } from "#scripts/client_core/reports/log";
import { SceneManager } from "#scripts/client_core/screens/scene_manager";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import type { MaintenanceNotice as Maintenance } from "#scripts/client_core/settings/frame_config";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { leaveGame } from "./restart";
import { createMaintenanceNotice, type StopServerNotice, stopServerNotices } from "./stop_server_notices";

/** A notice from the operators. It always applies unless both times are set. */
interface GameNotice {
  startTime?: string;
  endTime?: string;
  content?: string;
}

/** Fields of a configuration that the launch checks. */
interface NoticeConfig {
  stopServer?: Maintenance;
  stopGame?: { title: string; desc: string };
  gameNotice?: GameNotice;
}

@regSysConfig("LoadtaskSNSLogin")
class NoticeSettings {
  gameNotice: GameNotice = { startTime: "2024-04-01 05:30:00", endTime: "2024-04-01 05:35:00", content: "" };
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends NoticeSettings {}
}

/** Whether a notice applies now. Its times are in the server's time zone. */
function isInEffect({ startTime, endTime }: GameNotice) {
  if (!startTime || !endTime) return true;
  const now = ServerTime.getServerTime();
  return now >= ServerTime.getTimeStampByDate(startTime) && now <= ServerTime.getTimeStampByDate(endTime);
}

/**
 * Controls the start of the game. Runs the load tasks, and opens the hall once they and the login to the game
 * server are complete. Uses `LoadManager` and `LoginManager` through `core`, because their files import this
 * one.
 */
export class LauncherClass {
  inSplitServer = false;
  /** Whether maintenance keeps this player out. */
  isServerDown = false;
  _replaceReconnect: boolean | undefined = undefined;
  /** Whether the address of the game server has been looked up. */
  serverSplited = false;
  private maintenance: StopServerNotice | undefined = undefined;
  /** Whether maintenance has closed this player's socket and paused the load tasks. */
  private isLaunchPaused = false;

  init() {
    this.log("============ Launcher init");
    this.inSplitServer = false;
    this.isServerDown = false;
    this.serverSplited = false;
    Notifier.listen(FrameEvent.SYS_UPDATE_CONFIG, this.onGetClientConfig, this);
    core.LoginManager.init();
    core.LoadManager.init();
  }

  /** Starts the load tasks. */
  start() {
    const { LoginManager, LoadManager } = core;
    if (this.inSplitServer) {
      LoginManager.sendSplitServer();
      LoadManager.createSplitTaskQueue();
    } else if (this._replaceReconnect) {
      LoginManager.sendSplitServer();
      LoadManager.createRepalceReconnetTaskQueue();
    } else {
      LoadManager.createLaunchTaskQueue();
    }
    LoadManager.start();
  }

  /**
   * Restores the connection. Called when the game returns from the background, and when maintenance is over.
   */
  connect() {
    core.LoginManager.connect();
  }

  // Entering the hall

  get launchComplete() {
    // Without load tasks, this is false, because there is no launch to complete.
    return core.LoginManager.completed && core.LoadManager.completed;
  }

  /** Opens the hall if the load tasks and the login are complete. Called when either is. */
  checkLaunchComplete() {
    this.log("checkLaunchComplete!");
    if (!this.launchComplete) return;
    GALog.stat(BIEventType.LoginSceneStartHall);
    this.enterHallScene();
  }

  enterHallScene() {
    const { HALL } = Const.SCENE_NAME;
    if (game.scene.name === HALL) return;
    // The hall continues the background download once it has started.
    AssetsDownload.asyncPause("runHallScene");
    hallScripts.whenLoaded(() => SceneManager.run(HALL));
    Notifier.trigger(FrameEvent.UP_INFO_TO_CHANNEL, "enterGame");
  }

  // Maintenance and notices

  onGetClientConfig(changed?: Record<string, unknown>) {
    const wasLaunchPaused = this.isLaunchPaused;
    if (changed) this.checkStopServer(SystemInfo);
    if (wasLaunchPaused && !this.isLaunchPaused) this.connect();
    if (SystemInfo.nativeOpenDebug) ConsoleTool.updateDebug(true);
  }

  /**
   * Checks whether maintenance keeps this player out, and shows its notice. Also shows the daily notice.
   * Without `config`, requests a new configuration, and runs again when it arrives.
   */
  checkStopServer(config?: NoticeConfig) {
    if (!config) {
      SystemInfo.getRemoteConfig(true);
      return;
    }
    this.onStopGame(config.stopGame);
    const { stopServer } = config;
    const isInMaintenance = stopServer && !core.Frame.IsWebTestPlatform() && isInEffect(stopServer);
    this.isServerDown = Boolean(isInMaintenance) && !this.isExempt(stopServer);
    if (this.isServerDown) this.startMaintenance(stopServer?.content);
    else this.endMaintenance();
  }

  /**
   * Shows the operators' notice. The launch continues when the player has closed it, or immediately if there
   * is none.
   */
  checkNotice(goOn: () => void, { gameNotice }: NoticeConfig = SystemInfo) {
    if (!gameNotice || !isInEffect(gameNotice)) goOn();
    else stopServerNotices.open({ title: "i18n_12198", content: gameNotice.content ?? "", callback: goOn });
  }

  /** Shows the operators' daily notice, unless it was already shown today on this device. */
  onStopGame(notice: NoticeConfig["stopGame"]) {
    if (!notice || !GF.isFirstLoginToday()) return;
    const content = `<color=#7A472A><size=28>${notice.desc}</size></color>`;
    stopServerNotices.open({ title: notice.title, content });
  }

  // Called by others, but without effect here

  initPool() {}

  initData() {}

  replaceReconnect() {}

  log(...args: unknown[]) {
    if (DEBUG_MODEL) Log.d("[Launcher]", ...args);
  }

  private isExempt({ isSuper, superUID = [] }: Partial<Maintenance> = {}) {
    const { userId } = core.UserInfo;
    return userId > 0 && (Boolean(isSuper) || [...SystemInfo.superUID, ...superUID].includes(userId));
  }

  private startMaintenance(content?: string) {
    // Only stop the launch for a known account. Before that, the notice is for everyone, and the launch
    // continues behind it.
    if (core.UserInfo.userId > 0) {
      core.TCP.stopCheckTimer();
      core.TCP.close();
      core.LoadManager.stop();
      core.LoginManager.withdrawQuestion();
      ViewFactory.closeAllWindow(["stop_server_window"]);
      this.isLaunchPaused = true;
    }
    this.maintenance = createMaintenanceNotice(content, this.onMaintenanceNoticeClosed);
    stopServerNotices.open(this.maintenance);
  }

  /**
   * Withdraws the maintenance notice and resumes the launch. Called when maintenance is over, or doesn't
   * affect this player.
   */
  private endMaintenance() {
    if (this.maintenance) stopServerNotices.withdraw(this.maintenance);
    this.maintenance = undefined;
    if (this.isLaunchPaused) core.LoadManager.resume();
    this.isLaunchPaused = false;
  }

  private readonly onMaintenanceNoticeClosed = () => {
    if (this.isServerDown) leaveGame();
  };
}

export const Launcher = new LauncherClass();
