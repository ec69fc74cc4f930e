import { randomInt } from "node:crypto";

/** Characters of a code. Has none that look alike, such as 0 and O, and no vowels, so that no words appear. */
const CHARACTERS = "23456789CDFGHJKMNPQRTVWXY";

const createGroup = () => Array.from({ length: 5 }, () => CHARACTERS[randomInt(CHARACTERS.length)]).join("");

/** Returns a new code with 69 random bits, such as "K7MRP-9XW4T-DHJ3N". */
export const createSignInCode = () => [createGroup(), createGroup(), createGroup()].join("-");

/** Returns the code's characters only, because players may type it in lower case, or without its hyphens. */
export const normalizeSignInCode = (code: string) => code.toUpperCase().replace(/[^A-Z\d]/g, "");
