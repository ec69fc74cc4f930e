import protobuf, { type Long } from "protobufjs/light";
import { chatSchema, foreignMessages } from "./chat_schema";

export type { Long };

type Schema = typeof chatSchema;
export type ChatMessageName = keyof Schema;

interface Scalars {
  string: string;
  bytes: Uint8Array;
  bool: boolean;
  int32: number;
  int64: Long;
  uint64: Long;
}

type ElementValue<Kind> = Kind extends keyof Scalars
  ? Scalars[Kind]
  : Kind extends ChatMessageName
    ? ChatMessage<Kind>
    : never;

type Field<Kind> = Kind extends `${infer Element}[]`
  ? ElementValue<Element>[]
  : Kind extends `map<${string},${infer Element}>`
    ? Record<string, ElementValue<Element>>
    : Kind extends ChatMessageName
      ? ChatMessage<Kind> | null
      : ElementValue<Kind>;

/** A received message. Fields that weren't sent are empty; a missing nested message is null. */
export type ChatMessage<Name extends ChatMessageName> = {
  -readonly [Key in keyof Schema[Name]]: Field<Schema[Name][Key]>;
};

type Loose<Value> = Value extends Long
  ? Long | number
  : Value extends Uint8Array
    ? Value
    : Value extends (infer Element)[]
      ? readonly Loose<Element>[]
      : Value extends object
        ? { [Key in keyof Value]?: Loose<Value[Key]> }
        : Value;

/** A message to send. Fields may be missing, and 64-bit numbers may be plain numbers. */
export type ChatFields<Name extends ChatMessageName> = {
  [Key in keyof Schema[Name]]?: Loose<Field<Schema[Name][Key]>>;
};

/** Name of the response to a request: it ends with "Ret" instead of "Req". */
export type ChatResponse<Name extends ChatMessageName> = Name extends `${infer Stem}Req`
  ? `${Stem}Ret` extends ChatMessageName
    ? `${Stem}Ret`
    : never
  : never;

export type ChatRequestName = {
  [Name in ChatMessageName]: ChatResponse<Name> extends never ? never : Name;
}[ChatMessageName];

function createField(name: string, id: number, kind: string) {
  const [, key, element] = /^map<(\w+),(\w+)>$/.exec(kind) ?? [];
  if (key) return new protobuf.MapField(name, id, key, element);
  return kind.endsWith("[]")
    ? new protobuf.Field(name, id, kind.slice(0, -2), "repeated")
    : new protobuf.Field(name, id, kind);
}

const root = new protobuf.Root();
const schema = root.define("protobuf");
for (const [name, fields] of Object.entries(chatSchema)) {
  const type = new protobuf.Type(name);
  for (const [index, [field, kind]] of Object.entries(fields).entries())
    type.add(createField(field, index + 1, kind));
  schema.add(type);
}
for (const name of foreignMessages) schema.add(new protobuf.Type(name));

export const isChatMessage = (name: string) => schema.get(name) instanceof protobuf.Type;

export const encodeChat = <Name extends ChatMessageName>(name: Name, fields: ChatFields<Name>): Uint8Array =>
  schema.lookupType(name).encode(fields).finish();

/** Decodes a message. Throws if the bytes aren't a message of this name. */
export const decodeChat = <Name extends ChatMessageName>(name: Name, bytes: Uint8Array) =>
  schema.lookupType(name).decode(bytes) as unknown as ChatMessage<Name>;

/** Returns a message as its receiver will read it. */
export const toReceived = <Name extends ChatMessageName>(name: Name, draft: ChatFields<Name>) =>
  decodeChat(name, encodeChat(name, draft));

export const encodeChatFrame = <Name extends ChatMessageName>(
  msgId: Name,
  fields: ChatFields<Name>,
  reqId: Long | number,
) => encodeChat("NetMsg", { msgId, msgData: encodeChat(msgId, fields), reqId });

export const toLong = (value: Long | number | string): Long => protobuf.util.LongBits.from(value).toLong();
