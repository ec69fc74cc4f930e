import { Log } from "#scripts/client_core/reports/log";

const TAG = "mini chat sdk";

/** The chat's developer log. Never log the signed address, because it allows others to log in. */
export const IMLog = {
  log: (...parts: unknown[]) => Log.d(TAG, ...parts),
  error: (...parts: unknown[]) => Log.e(TAG, ...parts),
};
