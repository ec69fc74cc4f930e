import { core } from "#scripts/client_core/core_module";

/*
 * The two halves of the launch. Both call the launcher, so it finds them by the names that they register on `core`
 * under.
 */

/** The login at the game server. */
interface GameLogin {
  completed: boolean;
  init(): void;
  connect(): void;
  sendSplitServer(): void;
}

/** The tasks between the login scene and the hall. */
interface LoadQueue {
  completed: boolean;
  init(): void;
  createLaunchTaskQueue(): void;
  createSplitTaskQueue(): void;
  createRepalceReconnetTaskQueue(): void;
  start(): void;
  stop(): void;
  resume(): void;
  reset(): void;
}

const half = <Half>(name: string) => core.getModule(name) as Half | undefined;

export const gameLogin = () => half<GameLogin>("LoginManager");
export const loadQueue = () => half<LoadQueue>("LoadManager");
