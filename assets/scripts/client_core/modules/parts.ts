/** What a whole answers to for its part: all methods but `clear`, which is between the two of them. */
export type Methods<Part> = {
  [Name in keyof Part as Part[Name] extends (...args: never[]) => unknown
    ? Exclude<Name, "clear">
    : never]: Part[Name];
};

interface Class<Instance> {
  prototype: Instance;
}

type Members = Record<string, Record<string, (...args: unknown[]) => unknown>>;

/**
 * Lets a whole answer to the methods of its parts: others ask it, and need not know how it is divided. `parts` are their
 * classes, by the field that holds each. Beside the whole's class stands an interface of the same name, which extends
 * the `Methods` of each part.
 */
export function answerFor<Whole extends object>(
  { prototype }: Class<Whole>,
  parts: { [Field in keyof Whole]?: Class<Whole[Field]> },
) {
  for (const [field, part] of Object.entries(parts as Record<string, Class<object>>)) {
    const members = Object.entries(Object.getOwnPropertyDescriptors(part.prototype));
    for (const [name, { value: method }] of members) {
      if (typeof method !== "function" || name === "constructor" || name === "clear") continue;
      if (name in prototype) throw new Error(`${name} of ${field} is the name of something else as well`);
      const value = function (this: Members, ...details: unknown[]) {
        return this[field][name](...details);
      };
      Object.defineProperty(prototype, name, { value, configurable: true, writable: true });
    }
  }
}
