import "#scripts/client_core/modules/js_extents";

/** A key, the values behind it in parentheses, and a ":" that ends it where a digit or a key follows. */
export const KEYS = /i18n_\d+(?:\([^)]*\))?:?/g;

const PARTS = /^(i18n_\d+)(?:\(([^)]*)\))?/;

/** Takes a piece that `KEYS` found apart. Values are as they stand, blanks included. */
export function readKey(piece: string) {
  const [, key, list] = PARTS.exec(piece) ?? [];
  return { key, values: list === undefined ? [] : list.split(",") };
}

/** Puts values at the places of a text: "{0}", "{1}" by number, or each "%s" in turn. */
export function fillPlaces(text: string, values: string[]) {
  if (values.length > 0 && /\{\d+\}/.test(text)) return text.vk_format(...values);
  const rest = [...values];
  return text.replace(/%s/g, (place) => rest.shift() ?? place);
}

/** Turns the signs of the tables into what they stand for. */
export function unescapeText(text: string) {
  const plain = /`[^`]*`/.test(text) ? text.replaceAll("`", "") : text;
  return plain.replaceAll("\\n", "\n").replaceAll("\\b", " ").replaceAll("\\t", "\t");
}
