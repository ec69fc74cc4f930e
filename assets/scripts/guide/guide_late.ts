import { bus } from "#scripts/client_core/business";

interface Manager {
  sendFinishEvent(event: string): void;
  interruptGuide(): void;
  skipGudie(): void;
}

/** The manager makes the view, and the view tells the manager. */
export const guideManager = () => bus.getModule("GuideManager" as never, false) as Manager | undefined;
