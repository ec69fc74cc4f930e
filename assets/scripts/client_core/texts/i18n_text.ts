import "#scripts/client_core/modules/js_extents";

/** A key, optional values in parentheses, and an optional ":", which marks the key's end and is never shown. */
export const TEXT_KEYS = /i18n_\d+(?:\([^)]*\))?:?/g;

const TEXT_PARTS = /^(i18n_\d+)(?:\(([^)]*)\))?/;

/** Splits a match of `TEXT_KEYS` into key and values. Spaces in the values are kept. */
export function readKey(piece: string) {
  const [, key, list] = TEXT_PARTS.exec(piece) ?? [];
  return { key, values: list === undefined ? [] : list.split(",") };
}

/** Inserts values into a text: at "{0}", "{1}" by number, or at each "%s" in turn. */
export function fillPlaceholders(text: string, values: string[]) {
  if (values.length > 0 && /\{\d+\}/.test(text)) return text.vk_format(...values);
  const rest = [...values];
  return text.replace(/%s/g, (placeholder) => rest.shift() ?? placeholder);
}

/** Replaces the escape sequences of the text tables, and removes the backticks around parts of a text. */
export function unescapeText(text: string) {
  const plain = /`[^`]*`/.test(text) ? text.replaceAll("`", "") : text;
  return plain.replaceAll("\\n", "\n").replaceAll("\\b", " ").replaceAll("\\t", "\t");
}
