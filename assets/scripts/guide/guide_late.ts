import { neighbour } from "#scripts/client_core/business";

interface Manager {
  sendFinishEvent(event: string): void;
  interruptGuide(): void;
  skipGudie(): void;
  isGuiding(): boolean;
}

/** The manager makes the view, and the view tells the manager. */
export const guideManager = () => neighbour<Manager>("GuideManager");

/** Whoever is led by the hand is not greeted with offers. */
export const isGuiding = () => guideManager()?.isGuiding() ?? false;
