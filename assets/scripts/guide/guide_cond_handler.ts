import type { GuideCondition, GuideRow } from "#scripts/commons/guide/guide_def";
import { GuideUtils } from "#scripts/commons/guide/guide_utils";
import { conditions } from "./guide_conditions";

type Check = (condition: GuideCondition) => unknown;

const registeredChecks = new Map<string, Check>();

export const GuideCondHandler = {
  /** Returns whether a condition is met. Checks that a screen has registered override the built-in ones. */
  check(name: string, params: GuideCondition) {
    return Boolean((registeredChecks.get(name) ?? conditions.get(name))?.(params));
  },

  registerCondHandler(name: string, check: Check, owner?: object) {
    registeredChecks.set(name, check.bind(owner));
  },

  /** Whether all start conditions are met. Of the conditions in an inner list, one is enough. */
  canStart({ ID, startConds }: GuideRow) {
    return startConds.every((group) => {
      const isMet = [group].flat().some((condition) => {
        const result = GuideCondHandler.check(condition.type, condition);
        GuideUtils.logGuide("check cond", ID, condition, result);
        return result;
      });
      if (!isMet) GuideUtils.logGuide("check cond failed", ID);
      return isMet;
    });
  },

  /** Whether the step can end without the player, because one of its `autoFinishConds` is met. */
  isDone({ ID, autoFinishConds }: GuideRow) {
    return autoFinishConds.some((condition) => {
      const result = GuideCondHandler.check(condition.type, condition);
      GuideUtils.logGuide("auto finish check", ID, condition, result);
      return result;
    });
  },
};
