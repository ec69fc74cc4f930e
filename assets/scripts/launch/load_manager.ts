import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Launcher } from "./launcher";
import { LoadtaskConfigdata } from "./loadtask_configdata";
import { LoadtaskGetServerURL } from "./loadtask_getServerUrl";
import { LoadtaskLocalConfig } from "./loadtask_local_config";
import { LoadtaskManager, type TaskFactory } from "./loadtask_manager";
import { LoadtaskResLoading } from "./loadtask_resloading";
import { LoadtaskSDKLogin } from "./loadtask_sdklogin";
import { LoadtaskSNSLogin } from "./loadtask_snslogin";
import { LoadtaskSpineLoading } from "./loadtask_spineloading";
import { LoadtaskTCPConnect } from "./loadtask_tcpconnect";
import { preloadDialogs } from "./preload_dialogs";
import { taskQuestion } from "./task_question";

// The values of `progressRate` add up to less than 100, so that the bar is full when the last task ends, not
// when it starts.
const createConfigurationTask = () => new LoadtaskConfigdata({ progressTime: 0.5, progressRate: 5 });
const createTablesTask = () => new LoadtaskLocalConfig({ progressTime: 1.5, progressRate: 30 });
const createSocialLoginTask = () => new LoadtaskSNSLogin({ progressTime: 0.2, progressRate: 3 });
const createAccountLoginTask = () => new LoadtaskSDKLogin({ progressTime: 1, progressRate: 12 });
const createServerLookupTask = () =>
  new LoadtaskGetServerURL({ progressTime: 0.5, progressRate: 8, retryTimes: 2 });
const createGameLoginTask = () => new LoadtaskTCPConnect({ progressTime: 1, progressRate: 15 });
const createPrefabsTask = () => new LoadtaskResLoading({ progressTime: 1.5, progressRate: 20 });
const createSkeletonsTask = () => new LoadtaskSpineLoading({ progressTime: 0.5, progressRate: 4 });

/** The tables load before the game login, because code that reads the player's record then needs them. */
const LAUNCH_TASKS = [
  createConfigurationTask,
  createTablesTask,
  createSocialLoginTask,
  createAccountLoginTask,
  createServerLookupTask,
  createGameLoginTask,
  createPrefabsTask,
  createSkeletonsTask,
];

/** Load tasks for a player who is already signed in and switches to another game server. */
const SERVER_CHANGE_TASKS = [
  createTablesTask,
  createServerLookupTask,
  createGameLoginTask,
  createPrefabsTask,
  createSkeletonsTask,
];

/** Load tasks for a connection that replaces another one. Everything else has already loaded. */
const NEW_CONNECTION_TASKS = [createGameLoginTask, createPrefabsTask];

/** Queue of load tasks between the login scene and the hall. */
class LoadManagerClass {
  /** Whether the queue has finished its last task. */
  completed = false;
  private queue: LoadtaskManager | undefined = undefined;

  init() {
    this.reset();
  }

  createLaunchTaskQueue() {
    this.create(LAUNCH_TASKS);
  }

  createSplitTaskQueue() {
    this.create(SERVER_CHANGE_TASKS);
  }

  createRepalceReconnetTaskQueue() {
    this.create(NEW_CONNECTION_TASKS);
  }

  start() {
    preloadDialogs();
    this.queue?.start();
  }

  /** Prevents further tasks from starting until `resume`. */
  stop() {
    this.queue?.pause();
  }

  resume() {
    this.queue?.resume();
  }

  reset() {
    taskQuestion.withdraw();
    this.queue?.drop();
    this.queue = undefined;
    this.completed = false;
  }

  private create(tasks: readonly TaskFactory[]) {
    this.reset();
    this.queue = new LoadtaskManager(tasks, () => this.onComplete());
  }

  private onComplete() {
    this.completed = true;
    Notifier.trigger(FrameEvent.ON_LOADTASK_END);
    Launcher.checkLaunchComplete();
  }
}

export const LoadManager = new LoadManagerClass();

core.setModule("LoadManager", LoadManager);

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    LoadManager: LoadManagerClass;
  }
}
