import { core } from "#scripts/client_core/modules/core_module";
import { twoDigits } from "#scripts/client_core/modules/two_digits";

const AFTERNOON = "i18n_8001812";
const MORNING = "i18n_8001811";

/**
 * Fills a pattern such as "YYYY-MM-DD hh:mm:ss". "tt" stands for morning or afternoon and turns to the 12-hour
 * clock; without it, that clock puts the word behind.
 */
export function formatDate(format: string, date: Date, use24Hours = true): string {
  const hours12 = format.includes("tt") || !use24Hours;
  const hour = hours12 ? date.getHours() % 12 || 12 : date.getHours();
  const year = String(date.getFullYear());
  // In this order, each once: a long token goes before the short one that it begins with.
  const tokens: [token: string, value: string][] = [
    ["YYYY", year],
    ["YY", year.slice(-2)],
    ["MM", twoDigits(date.getMonth() + 1)],
    ["DD", twoDigits(date.getDate())],
    ["hh", twoDigits(hour)],
    ["mm", twoDigits(date.getMinutes())],
    ["ss", twoDigits(date.getSeconds())],
    ["SS", String(date.getMilliseconds())],
    ["M", String(date.getMonth() + 1)],
    ["D", String(date.getDate())],
    ["h", String(hour)],
    ["m", String(date.getMinutes())],
    ["s", String(date.getSeconds())],
  ];
  let text = hours12 && !format.includes("tt") ? `${format}tt` : format;
  for (const [token, value] of tokens) text = text.replace(token, value);
  if (!hours12) return text;
  // Last, since the word may hold any letter.
  const word = core.I18N.getCfgString(date.getHours() < 12 ? MORNING : AFTERNOON);
  return text.replace("tt", () => word);
}
