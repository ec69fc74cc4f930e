import { truncateText } from "#engine/truncate_text";
import { vk_format } from "./table_json";

declare global {
  interface String {
    /** Replaces "{0}", "{1}" and so on with the values. */
    vk_format(...values: unknown[]): string;
    /** Truncates the string to `limit` characters, and appends the tail if anything was cut. */
    vk_cut(limit: number, tail?: string): string;
  }
}

const operations = {
  vk_format(this: string, ...values: unknown[]) {
    return vk_format(String(this), ...values);
  },
  vk_cut(this: string, limit: number, tail = "") {
    const text = String(this);
    return [...text].length > limit ? truncateText(text, limit) + tail : text;
  },
};

for (const [name, value] of Object.entries(operations)) {
  Object.defineProperty(String.prototype, name, { value, writable: true, configurable: true });
}
