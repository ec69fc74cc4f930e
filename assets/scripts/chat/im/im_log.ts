import { Log } from "#scripts/client_core/reports/log";

const TAG = "mini chat sdk";

/** The developers' lines of the chat. Never the signed address: whoever reads it can sign in with it. */
export const IMLog = {
  log: (...parts: unknown[]) => Log.d(TAG, ...parts),
  error: (...parts: unknown[]) => Log.e(TAG, ...parts),
};
