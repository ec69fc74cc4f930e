import { I18N } from "#scripts/client_core/texts/i18n";

/** A time such as "29 Days 14 h", each unit in a line of its own: it has to be read in a narrow place. */
export const inTwoLines = (time: string) => I18N.getCfgString(time).replace(/(?<=\p{L})\s*(?=\d)/u, "\n");
