import { Log } from "#scripts/client_core/reports/log";

type Operation<Result> = (...args: unknown[]) => Result;

/**
 * Returns a base class for a platform service, with the operations that the platform doesn't offer. Those in
 * `names` are logged and return undefined, which callers take for "not supported". Those in `results` always
 * return the given value.
 */
export function createUnsupportedService<Name extends string, Results extends object = object>(
  tag: string,
  names: Name[],
  results = {} as Results,
) {
  class UnsupportedService {}
  const add = (name: string, value: Operation<unknown>) =>
    Object.defineProperty(UnsupportedService.prototype, name, { value, writable: true, configurable: true });
  for (const name of names) add(name, () => Log.ni(tag, name));
  for (const [name, result] of Object.entries(results)) add(name, () => result);
  return UnsupportedService as new () => Record<Name, Operation<unknown>> & {
    [Key in keyof Results]: Operation<Results[Key]>;
  };
}
