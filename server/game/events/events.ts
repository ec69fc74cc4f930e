import type { Handlers } from "../handler";

export const handlers: Handlers = {
  /** The player enters an event. Its data are in his record already. */
  Refresh_Activity_Data() {},
};
