import { getFeature } from "#scripts/client_core/modules/business";
import type { GuideTargetResult, GuideTargetType } from "./guide_def";

// biome-ignore lint/suspicious/noExplicitAny: each target has its own parameters
type FindTarget = (target: any) => GuideTargetResult | null;

/** Registers a screen's targets for the tutorial, by name. */
export function registerGuideTargets(
  screen: object,
  targets: { [Name in keyof typeof GuideTargetType]?: FindTarget },
) {
  const guide = getFeature("GuideManager");
  for (const [name, find] of Object.entries(targets)) guide.registerTargetHandler(name, find, screen);
}
