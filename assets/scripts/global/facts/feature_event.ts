import { type EventName, FrameEvent } from "#scripts/client_core/events/event";

/** An event that a feature declares which loads later; nothing while the game lacks that feature. */
export const featureEvent = (name: string) =>
  (FrameEvent as unknown as Record<string, EventName | undefined>)[name];
