import { vk_format } from "./table_json";

declare global {
  interface String {
    /** Fills "{0}", "{1}" and so on with the values. */
    vk_format(...values: unknown[]): string;
    /** Cuts a text that is longer than the limit, in characters, and puts the tail behind it. */
    vk_cut(limit: number, tail?: string): string;
  }
}

const operations = {
  vk_format(this: string, ...values: unknown[]) {
    return vk_format(String(this), ...values);
  },
  vk_cut(this: string, limit: number, tail = "") {
    // Whole characters: half of a pair would show as a broken one.
    const characters = [...String(this)];
    return characters.length > limit ? characters.slice(0, limit).join("") + tail : String(this);
  },
};

for (const [name, value] of Object.entries(operations)) {
  Object.defineProperty(String.prototype, name, { value, writable: true, configurable: true });
}
