const SECRET_FIELDS = new Set(["AuthorCode", "AccountName", "OpenId", "Token"]);
/** Fields that contain the player's record, and with it the account's token. */
const RECORD_FIELDS = new Set(["GamePlayer", "Buff"]);

/**
 * Returns the fields of a message as they may be logged. For a list, `names` contains the names of its
 * values.
 */
export function toLoggable(fields: object, names: readonly string[] = []): object {
  if (Array.isArray(fields)) return fields.map((value, index) => hideSecrets(names[index], value));
  return Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, hideSecrets(name, value)]));
}

function hideSecrets(name: string | undefined, value: unknown) {
  if (value === undefined || value === null) return value;
  if (value instanceof Uint8Array) return `${value.length} bytes`;
  if (name && SECRET_FIELDS.has(name)) return "***";
  if (name && RECORD_FIELDS.has(name)) return `${Object.keys(value).length} slots`;
  return value;
}
