import type { Prefab } from "#engine/prefab";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { Log } from "#scripts/client_core/reports/log";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { SimplePool } from "./simple_pool";

/** Pools of prefab instances, by name. */
class PoolManagerClass {
  private readonly pools = new Map<string, SimplePool>();

  /**
   * Returns the pool with this name, or creates it. A new pool is empty while the prefab is loading, then it
   * creates `size` nodes, and more when they are used up.
   */
  createPoolByName(name: string, path: string, size = 0) {
    const existing = this.pools.get(name);
    if (existing) return existing;
    let prefab: Prefab | undefined;
    const pool = new SimplePool(() => prefab && UIUtils.instantiate(prefab));
    this.pools.set(name, pool);
    AssetsLoader.loadPrefab(path, (error, loaded) => {
      if (!loaded) Log.w("PoolManager", "no prefab for the pool", name, error);
      if (this.pools.get(name) !== pool) return;
      prefab = loaded;
      pool.fill(size);
    });
    return pool;
  }

  delPoolByName(name: string) {
    this.pools.get(name)?.clear();
    this.pools.delete(name);
  }
}

export const PoolManager = new PoolManagerClass();
