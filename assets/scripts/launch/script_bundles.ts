import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { GALog } from "#scripts/client_core/reports/ga_log";

/**
 * Seconds before the list is loaded again after the first failure. The delay doubles with each further
 * failure.
 */
const FIRST_DELAY_SECONDS = 0.01;
/** Maximum number of seconds between two attempts. */
const MAX_DELAY_SECONDS = 5;

interface TimerOwner {
  scheduleOnce(callback: () => void, delay: number): void;
}

/** Loads the bundles that the operators added to the game, in order. All of them are required. */
export class ScriptBundles {
  private hasLoaded = false;
  private delaySeconds = FIRST_DELAY_SECONDS;
  private readonly reportedMessages = new Set<string>();

  constructor(private readonly owner: TimerOwner) {}

  initBundles(names: string[] | undefined, goOn: () => void) {
    if (names?.length) this.loadScriptBundle(0, names, goOn);
    else this.finish(goOn);
  }

  private loadScriptBundle(index: number, names: string[], goOn: () => void) {
    AssetsLoader.loadBundle(names[index], (error) => {
      if (error) this.scheduleRetry(error, names, goOn);
      else if (index + 1 < names.length) this.loadScriptBundle(index + 1, names, goOn);
      else this.finish(goOn);
    });
  }

  private finish(goOn: () => void) {
    if (this.hasLoaded) return;
    this.hasLoaded = true;
    goOn();
  }

  private scheduleRetry({ name, message, stack }: Error, names: string[], goOn: () => void) {
    const report = [name, message, stack].join("\n");
    if (!this.reportedMessages.has(message)) GALog.uploadLogTimely(report, "err_tcp");
    this.reportedMessages.add(message);
    this.owner.scheduleOnce(() => this.loadScriptBundle(0, names, goOn), this.delaySeconds);
    this.delaySeconds = Math.min(this.delaySeconds * 2, MAX_DELAY_SECONDS);
  }
}
