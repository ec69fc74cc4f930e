import { Engine } from "#scripts/client_core/modules/engine";
import { covertJson } from "#scripts/client_core/modules/table_json";
import { SystemInfo } from "#scripts/client_core/settings/system_info";

/** Tables on their way at a time: a request that waits for others could run out of time itself. */
const LANES = 6;

type Tables = Record<string, unknown>;

/**
 * Brings data tables from the operators' address in place of those that came with the game: the file of a table
 * lies at `downConfig` and its path. What has arrived stays cached.
 */
export const DownloadConfig = {
  /** `done` gets the rows by table name, `fail` the first thing that went wrong. */
  async startCheckConfig(
    paths: readonly string[],
    done: (tables: Tables) => void,
    fail: (error: unknown) => void,
  ) {
    const left = [...new Set(paths)];
    const tables: Tables = {};
    const lane = async () => {
      for (let path = left.shift(); path; path = left.shift()) {
        const text = await Engine.loadRemoteAsset(`${SystemInfo.downConfig}${path}.json`);
        tables[path.slice(path.lastIndexOf("/") + 1)] = covertJson(JSON.parse(text));
      }
    };
    try {
      await Promise.all(Array.from({ length: LANES }, lane));
    } catch (error) {
      left.length = 0;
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
