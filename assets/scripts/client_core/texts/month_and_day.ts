import { I18N } from "./i18n";

/** How the language writes a moment: "MM/DD hh:mm". */
const MOMENT = "i18n_8001810";

/** The pattern of a date without its year: "MM/DD", or "DD/MM" in a language that names the day first. */
export const monthAndDay = (mark: string) =>
  (I18N.getCfgString(MOMENT).startsWith("DD") ? ["DD", "MM"] : ["MM", "DD"]).join(mark);
