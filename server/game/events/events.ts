import type { Handlers } from "../handler";

export const handlers: Handlers = {
  /** Sent when the player opens an event. Its data is already in the record. */
  Refresh_Activity_Data() {},
};
