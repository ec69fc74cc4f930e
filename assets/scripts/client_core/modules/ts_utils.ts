// biome-ignore lint/suspicious/noExplicitAny: the constraint of every class
type Class<Instance = object> = abstract new (...args: any[]) => Instance;

type InstancesOf<Classes extends Class[]> = Classes extends [
  infer First extends Class,
  ...infer Rest extends Class[],
]
  ? InstanceType<First> & InstancesOf<Rest>
  : object;

/** The operations of a class with those that it inherits; its own come last. */
function operationsOf(prototype: object | null): PropertyDescriptorMap {
  if (prototype === null || prototype === Object.prototype) return {};
  const { constructor: _, ...own } = Object.getOwnPropertyDescriptors(prototype);
  return { ...operationsOf(Object.getPrototypeOf(prototype)), ...own };
}

export class TSUtilsAbility {
  /** Copies the operations of the abilities onto the class, in the order given: a later one wins. */
  applyMixins(target: Class, abilities: Class[]) {
    for (const ability of abilities) {
      Object.defineProperties(target.prototype, operationsOf(ability.prototype));
    }
  }

  /** The key of an entry in the player's cycle manager: the kind of cycle and the id of what is counted. */
  formatCycleKey(kind: number, id: number) {
    return `${kind}_${id}`;
  }
}

export const TSUtils = new TSUtilsAbility();

/**
 * Gives a class the operations of ability classes. As a decorator it changes the class; in an `extends`
 * clause the compiler knows the operations too, and the class can override them:
 *
 *     class Sound extends mixins(LogAbility, HandlerAbility)(class extends Base {}) {}
 */
export function mixins<Abilities extends Class[]>(...abilities: Abilities) {
  return <Target extends Class>(target: Target) => {
    TSUtils.applyMixins(target, abilities);
    return target as Target & Class<InstancesOf<Abilities>>;
  };
}
