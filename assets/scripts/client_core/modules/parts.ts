/** Methods of a part that its owner offers as its own: all but `clear`, which only the owner calls. */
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
 * Gives a class the methods of its parts, so that callers needn't know how it is divided. `parts` maps each
 * field to the class of the part in it. The class also needs an interface of the same name that extends the
 * `Methods` of each part.
 */
export function delegateToParts<Whole extends object>(
  { prototype }: Class<Whole>,
  parts: { [Field in keyof Whole]?: Class<Whole[Field]> },
) {
  for (const [field, part] of Object.entries(parts as Record<string, Class<object>>)) {
    const members = Object.entries(Object.getOwnPropertyDescriptors(part.prototype));
    for (const [name, { value: method }] of members) {
      if (typeof method !== "function" || name === "constructor" || name === "clear") continue;
      if (name in prototype) throw new Error(`${field}.${name}: another member is already named ${name}`);
      const value = function (this: Members, ...args: unknown[]) {
        return this[field][name](...args);
      };
      Object.defineProperty(prototype, name, { value, configurable: true, writable: true });
    }
  }
}
