import { Engine } from "#scripts/client_core/modules/engine";
import { covertJson } from "#scripts/client_core/modules/table_json";
import { SystemInfo } from "#scripts/client_core/settings/system_info";

/**
 * Number of tables that are downloaded at the same time. With more, a request could time out while it waits
 * for others.
 */
const MAX_PARALLEL_DOWNLOADS = 6;

type Tables = Record<string, unknown>;

/**
 * Downloads data tables from the operators' server to replace the built-in ones. The URL of a table is
 * `downConfig`, followed by its path and ".json". Downloaded tables are cached.
 */
export const DownloadConfig = {
  /** Calls `done` with the rows by table name, or `fail` with the first error. */
  async startCheckConfig(
    paths: readonly string[],
    done: (tables: Tables) => void,
    fail: (error: unknown) => void,
  ) {
    const remainingPaths = [...new Set(paths)];
    const tables: Tables = {};
    const downloadNextTables = async () => {
      for (let path = remainingPaths.shift(); path; path = remainingPaths.shift()) {
        const text = await Engine.loadRemoteAsset(`${SystemInfo.downConfig}${path}.json`);
        tables[path.slice(path.lastIndexOf("/") + 1)] = covertJson(JSON.parse(text));
      }
    };
    try {
      await Promise.all(Array.from({ length: MAX_PARALLEL_DOWNLOADS }, downloadNextTables));
    } catch (error) {
      remainingPaths.length = 0;
      fail(error);
      return;
    }
    done(tables);
  },

  clearAll(goOn: () => void) {
    Engine.clearCacheAssets();
    goOn();
  },
};
