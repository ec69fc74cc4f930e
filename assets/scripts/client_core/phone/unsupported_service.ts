import { Log } from "#scripts/client_core/reports/log";

type Operation<Answer> = (...args: unknown[]) => Answer;

/**
 * Returns the base class of a platform service, with the operations that our hosts don't offer. Those in
 * `names` are logged and return undefined, which callers take for "not supported". Those in `responses` always
 * return the given value.
 */
export function unsupportedService<Name extends string, Answers extends object = object>(
  tag: string,
  names: Name[],
  responses = {} as Answers,
) {
  class UnsupportedService {}
  const add = (name: string, value: Operation<unknown>) =>
    Object.defineProperty(UnsupportedService.prototype, name, { value, writable: true, configurable: true });
  for (const name of names) add(name, () => Log.ni(tag, name));
  for (const [name, answer] of Object.entries(responses)) add(name, () => answer);
  return UnsupportedService as new () => Record<Name, Operation<unknown>> & {
    [Key in keyof Answers]: Operation<Answers[Key]>;
  };
}
