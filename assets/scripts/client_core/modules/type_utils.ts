export class TypeUtilsAbility {
  isNumber(value: unknown): value is number {
    return typeof value === "number" && !Number.isNaN(value);
  }

  isString(value: unknown): value is string {
    return typeof value === "string";
  }

  isBoolean(value: unknown): value is boolean {
    return typeof value === "boolean";
  }

  isFunction(value: unknown): value is (...args: unknown[]) => unknown {
    return typeof value === "function";
  }

  isArray(value: unknown): value is unknown[] {
    return Array.isArray(value);
  }

  isObject(value: unknown): value is Record<string, unknown> {
    return typeof value === "object" && value !== null && !Array.isArray(value);
  }

  /**
   * Whether the value is a map of the player's record. Its class can't be imported here, so it is recognized
   * by its methods.
   */
  isGameObjectMap(value: unknown): value is { get(key: string | number): unknown; keys(): unknown } {
    return (
      this.isObject(value) && "_dirtys" in value && this.isFunction(value.get) && this.isFunction(value.keys)
    );
  }
}

export const TypeUtils = new TypeUtilsAbility();
