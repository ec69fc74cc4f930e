import { I18N } from "./i18n";

/** Text key of the language's format for date and time: "MM/DD hh:mm". */
const DATE_TIME_FORMAT_KEY = "i18n_8001810";

/** Returns the format of a date without its year: "MM/DD", or "DD/MM" in languages that put the day first. */
export const getMonthDayFormat = (separator: string) =>
  (I18N.getCfgString(DATE_TIME_FORMAT_KEY).startsWith("DD") ? ["DD", "MM"] : ["MM", "DD"]).join(separator);
