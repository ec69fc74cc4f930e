import { bus } from "#scripts/client_core/business";

/** Looked up when it is needed: the guide loads beside the offers. */
export const isGuiding = () =>
  (bus.getModule("GuideManager" as string, false) as { isGuiding(): boolean } | undefined)?.isGuiding() ??
  false;
