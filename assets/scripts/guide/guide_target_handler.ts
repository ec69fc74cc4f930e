import { Node } from "#engine/node";
import type { GuideTarget, GuideTargetResult } from "#scripts/commons/guide/guide_def";

// biome-ignore lint/suspicious/noExplicitAny: each target has its own parameters
type Getter = (target: any) => GuideTargetResult | null;

interface Owner {
  isValid?: boolean;
}

const getters = new Map<string, { getter: Getter; owner: Owner }>();

/** Finds the targets of steps through the screens that have registered them. */
export const GuideTargetHandler = {
  register(type: string, getter: Getter, owner: Owner) {
    getters.set(type, { getter, owner });
  },

  /** Returns the target of a step. A node is only returned while it is visible. */
  getTarget(target?: GuideTarget): GuideTargetResult {
    const existing = getters.get(target?.type ?? "");
    if (!existing || existing.owner.isValid === false) return undefined;
    const found = existing.getter.call(existing.owner, target);
    if (!(found instanceof Node)) return found ?? undefined;
    return found.isValid && found.activeInHierarchy ? found : undefined;
  },
};
