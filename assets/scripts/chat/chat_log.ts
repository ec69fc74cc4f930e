import { Log } from "#scripts/client_core/reports/log";

const TAG = "GameDataChat";

export const ChatLog = {
  log: (...parts: unknown[]) => Log.d(TAG, ...parts),
  error: (...parts: unknown[]) => Log.e(TAG, ...parts),
};
