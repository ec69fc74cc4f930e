import { type Agency, createAgency, getObservedValues, updateValue } from "./obs_agency";

type Fields = Record<string, unknown>;

const isObject = (value: unknown): value is Fields => typeof value === "object" && value !== null;

/** Returns the descriptor of a field, from the object itself or its prototype chain. */
export function findDescriptor(data: object, field: string) {
  for (let holder: object | null = data; holder; holder = Object.getPrototypeOf(holder)) {
    const descriptor = Object.getOwnPropertyDescriptor(holder, field);
    if (descriptor) return descriptor;
  }
  return undefined;
}

/** Replaces a field with an accessor, so that each write is noticed. */
function observeField(data: Fields, field: string): Agency {
  const existing = getObservedValues(data)[field];
  if (existing) return existing;
  const { get, set, enumerable = true } = findDescriptor(data, field) ?? {};
  const agency = createAgency(data, field, data[field]);
  Object.defineProperty(data, field, {
    enumerable,
    configurable: true,
    get: get ?? (() => agency.value),
    set(value) {
      set?.call(data, value);
      const current = get ? get.call(data) : value;
      if (current !== agency.value) updateValue(agency, field, current);
    },
  });
  return agency;
}

/** Observes every field along the path, since any object on it may be replaced. */
function observePath(data: Fields, path: string): Agency {
  const existing = getObservedValues(data)[path];
  if (existing) return existing;
  const names = path.split(".");
  const agency = createAgency(data, path, undefined);
  let links: Agency[] = [];
  const walk = () => {
    for (const link of links) link.notifier.ignoreScope(agency);
    links = [];
    let value: unknown = data;
    for (const name of names) {
      if (!isObject(value)) return undefined;
      const link = observeField(value, name);
      link.notifier.listen(name, onChange, agency);
      links.push(link);
      value = value[name];
    }
    return value;
  };
  const onChange = () => {
    const current = walk();
    if (current !== agency.value) updateValue(agency, path, current);
  };
  agency.value = walk();
  return agency;
}

/** Observes a field of a plain object, or a nested one with a path of names joined by ".". */
export function observeObject(data: object, path: string): Agency {
  return path.includes(".") ? observePath(data as Fields, path) : observeField(data as Fields, path);
}
