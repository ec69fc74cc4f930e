import { Debug } from "#scripts/client_core/debug/debug";
import { CoreModuleGenerate } from "#scripts/client_core/modules/module_generate";

/** Answers a record about one part of the game, or nothing when there is nothing to tell. */
type SnapshotProvider = () => unknown;

/** Knows whom to ask when somebody wants to see what the game is busy with. */
class PerformanceObserverClass extends CoreModuleGenerate("PerformanceObserver") {
  private readonly providers = new Map<string, SnapshotProvider>();

  override onModuleInitStart() {
    super.onModuleInitStart();
    const callfunc = () => JSON.stringify(this.getSnapshots(), undefined, 2);
    Debug.regDebugList([{ title: "性能快照", callfunc }]);
  }

  registSnapshot(name: string, provider: SnapshotProvider) {
    this.providers.set(name, provider);
  }

  /** What all of them have to tell at this moment, by name. */
  getSnapshots(): Record<string, unknown> {
    const snapshots = [...this.providers].map(([name, provider]) => [name, provider()]);
    return Object.fromEntries(
      snapshots.filter(([, snapshot]) => snapshot !== undefined && snapshot !== null),
    );
  }
}

export const PerformanceObserver = PerformanceObserverClass.initInstance(PerformanceObserverClass);

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    PerformanceObserver: PerformanceObserverClass;
  }
}
