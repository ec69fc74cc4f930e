// biome-ignore lint/suspicious/noExplicitAny: constructors take any arguments
type Class<Instance = object> = abstract new (...args: any[]) => Instance;

type MixedInstance<Classes extends Class[]> = Classes extends [
  infer First extends Class,
  ...infer Rest extends Class[],
]
  ? InstanceType<First> & MixedInstance<Rest>
  : object;

/** Returns the methods and accessors of a class, including inherited ones that it doesn't override. */
function getMembers(prototype: object | null): PropertyDescriptorMap {
  if (prototype === null || prototype === Object.prototype) return {};
  const { constructor: _, ...own } = Object.getOwnPropertyDescriptors(prototype);
  return { ...getMembers(Object.getPrototypeOf(prototype)), ...own };
}

export class TSUtilsAbility {
  /** Copies the methods of the abilities to the class. Later abilities override earlier ones. */
  applyMixins(target: Class, abilities: Class[]) {
    for (const ability of abilities) {
      Object.defineProperties(target.prototype, getMembers(ability.prototype));
    }
  }

  /**
   * Returns the key of a counter in the player's `CycleManager`. `kind` says how often the counter restarts:
   * 1 is daily.
   */
  formatCycleKey(kind: number, id: number) {
    return `${kind}_${id}`;
  }
}

export const TSUtils = new TSUtilsAbility();

/**
 * Gives a class the methods of ability classes. Use it as a decorator, or in an `extends` clause, where the
 * compiler knows the methods too and the class can override them:
 *
 *     class Sound extends mixins(LogAbility, HandlerAbility)(class extends Base {}) {}
 */
export function mixins<Abilities extends Class[]>(...abilities: Abilities) {
  return <Target extends Class>(target: Target) => {
    TSUtils.applyMixins(target, abilities);
    return target as Target & Class<MixedInstance<Abilities>>;
  };
}
