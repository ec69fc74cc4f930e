import { GameMap, GameObjectMap } from "./game_map";
import { GameObject, meta_get, meta_set } from "./game_object";
import { type FieldDeclaration, type FieldKind, getRecordClass } from "./record_class";
import type * as Records from "./record_classes";
import type { Snapshot, TrackedObject } from "./tracked_object";

export type RecordName = keyof typeof Records;
export type RecordOf<N> = N extends RecordName ? InstanceType<(typeof Records)[N]> : never;

interface Field {
  readonly type: string;
  readonly element?: string;
  readonly kind?: FieldKind;
}
interface PlainField<T> extends Field {
  readonly holds?: T;
}
interface NestedField<N> extends Field {
  readonly nested: N;
}
interface MapField<N> extends Field {
  readonly elements: N;
}

/** Type of a field's value. Refers to classes by name because importing them would be circular. */
type FieldValue<F> =
  F extends MapField<infer N>
    ? GameObjectMap<RecordOf<N>>
    : F extends NestedField<infer N>
      ? RecordOf<N>
      : F extends PlainField<infer T>
        ? T
        : never;

type Fields = Record<string, Field>;

// The server's types for plain values. They aren't enforced at run time: a "byte" may hold a Unix time.
export const int: PlainField<number> = { type: "int" };
export const uint: PlainField<number> = { type: "uint" };
export const bigint: PlainField<number> = { type: "bigint" };
export const long: PlainField<number> = { type: "long" };
export const byte: PlainField<number> = { type: "byte" };
export const short: PlainField<number> = { type: "short" };
export const double: PlainField<number> = { type: "double" };
export const number: PlainField<number> = { type: "number" };
export const string: PlainField<string> = { type: "string" };

/** Separately encoded MessagePack data, decoded by its reader when needed. */
export const bytes: PlainField<Uint8Array | undefined> = { type: "Uint8Array" };

/** A map of plain values. */
export const plainMap: PlainField<GameMap> = { type: "GameMap", kind: 0 };

/** A map of snapshots that aren't decoded. Read them into a record when needed. */
export const snapshotMap: PlainField<GameMap<Snapshot | Uint8Array>> = { type: "GameMap", kind: 0 };
export const mapOfMaps: PlainField<GameObjectMap<GameMap<unknown>>> = { type: "GameObjectMap", kind: 1 };

export function nested<N extends RecordName>(name: N): NestedField<N> {
  return { type: name, element: name, kind: 0, nested: name };
}

export function mapOf<N extends RecordName>(name: N): MapField<N> {
  return { type: name, element: name, kind: 1, elements: name };
}

let classesByName: Record<string, new () => GameObject> = {};

/** Sets the record classes by name. They are only looked up when a record that contains them is created. */
export function setRecordClasses(classes: Record<string, new () => GameObject>) {
  classesByName = classes;
}

function getRecordConstructor(name: string) {
  const found = classesByName[name];
  if (!found) throw new Error(`No record class ${name}: import the records through game_entity`);
  return found;
}

function createMember({ element, kind }: FieldDeclaration): TrackedObject {
  if (kind === 0) return element ? new (getRecordConstructor(element))() : new GameMap();
  return new GameObjectMap<TrackedObject>(element ? getRecordConstructor(element) : GameMap);
}

/** Declares the next slot of a class and adds an accessor for it. */
export function registerProp(
  className: string,
  owner: { prototype: GameObject },
  name: string,
  type: string,
  element: string | null = null,
  kind?: FieldKind,
) {
  const { fields } = getRecordClass(className);
  const slot = fields.length;
  const plainEmpty = type === "string" ? "" : 0;
  const empty = kind !== undefined || type === "Uint8Array" ? undefined : plainEmpty;
  fields.push({ _prop_name: name, slot, type, element, kind, empty });
  Object.defineProperty(owner.prototype, name, {
    get(this: GameObject) {
      return meta_get(this, slot);
    },
    set(this: GameObject, value: unknown) {
      meta_set(this, slot, value);
    },
  });
}

/**
 * Returns the base class for a record: `class GameMail extends record("GameMail", { MailID: number }) {}`.
 * Fields are stored by slot, in this order, so add new ones at the end and never remove any. They are
 * accessors of the class, so `{ ...mail }` contains none of them, whatever its type says.
 */
export function record<F extends Fields>(className: string, fields: F) {
  class Declared extends GameObject {
    constructor() {
      super(className);
      for (const field of memberFields) this.addObjectMember(field.slot, createMember(field));
    }
  }
  for (const [name, { type, element, kind }] of Object.entries(fields))
    registerProp(className, Declared, name, type, element, kind);
  const memberFields = getRecordClass(className).fields.filter((field) => field.kind !== undefined);
  return Declared as unknown as new () => GameObject & { [K in keyof F]: FieldValue<F[K]> };
}
