import { core } from "#scripts/client_core/modules/core_module";
import { toTwoDigits } from "#scripts/client_core/modules/two_digits";

const AFTERNOON_KEY = "i18n_8001812";
const MORNING_KEY = "i18n_8001811";

/**
 * Formats a date with a pattern such as "YYYY-MM-DD hh:mm:ss". "tt" is replaced with AM or PM, and switches
 * to the 12-hour clock. If that clock is used without "tt", AM or PM is appended.
 */
export function formatDate(format: string, date: Date, use24Hours = true): string {
  const uses12Hours = format.includes("tt") || !use24Hours;
  const hour = uses12Hours ? date.getHours() % 12 || 12 : date.getHours();
  const year = String(date.getFullYear());
  // Each token is replaced once, in this order, because long tokens begin with short ones.
  const tokens: [token: string, value: string][] = [
    ["YYYY", year],
    ["YY", year.slice(-2)],
    ["MM", toTwoDigits(date.getMonth() + 1)],
    ["DD", toTwoDigits(date.getDate())],
    ["hh", toTwoDigits(hour)],
    ["mm", toTwoDigits(date.getMinutes())],
    ["ss", toTwoDigits(date.getSeconds())],
    ["SS", String(date.getMilliseconds())],
    ["M", String(date.getMonth() + 1)],
    ["D", String(date.getDate())],
    ["h", String(hour)],
    ["m", String(date.getMinutes())],
    ["s", String(date.getSeconds())],
  ];
  let text = uses12Hours && !format.includes("tt") ? `${format}tt` : format;
  for (const [token, value] of tokens) text = text.replace(token, value);
  if (!uses12Hours) return text;
  // Insert AM or PM last, because it may contain the letters of other tokens.
  const period = core.I18N.getCfgString(date.getHours() < 12 ? MORNING_KEY : AFTERNOON_KEY);
  return text.replace("tt", () => period);
}
