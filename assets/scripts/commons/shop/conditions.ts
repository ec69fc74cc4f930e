/** Condition for an offer: a kind and a value. "1:220103105" means that the player has reached this stage. */
export interface Condition {
  kind: string;
  value: string;
}

/** Conditions joined by "|" (or) and "&" (and). */
export interface ConditionList {
  condList: Condition[];
  /** Operators between the conditions. */
  sgList: string[];
}

export function parseConditions(text: string): ConditionList {
  const condList = (text.match(/\d:\w+/g) ?? []).map((term) => {
    const [kind, value] = term.split(":");
    return { kind, value };
  });
  return { condList, sgList: text.match(/[|&]/g) ?? [] };
}

/** Evaluates the conditions from left to right; both operators have the same precedence. */
export function areMet({ condList, sgList }: ConditionList, isMet: (condition: Condition) => boolean) {
  return condList.map(isMet).reduce((met, next, index) => {
    return sgList[index - 1] === "&" ? met && next : met || next;
  });
}
