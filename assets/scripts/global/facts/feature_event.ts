import { type EventName, FrameEvent } from "#scripts/client_core/events/event";

/** An event that a feature declares which loads later: looked up when it is needed. */
export const featureEvent = (name: string) =>
  (FrameEvent as unknown as Record<string, EventName | undefined>)[name];
