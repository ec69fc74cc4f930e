import { Debug } from "#scripts/client_core/debug/debug";
import { CoreModuleGenerate } from "#scripts/client_core/modules/module_generate";

/** Returns a record about one part of the game, or undefined if there is nothing to report. */
type SnapshotProvider = () => unknown;

/** Collects information about what the game is busy with. */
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

  /** Returns the current snapshots, by name. */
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
