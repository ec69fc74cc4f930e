import { randomInt } from "node:crypto";

/** Leaves out characters that look alike, such as 0 and O, and vowels, so that no words appear. */
const CHARACTERS = "23456789CDFGHJKMNPQRTVWXY";

/** Number of characters in each group. Together they have 69 random bits. */
const GROUPS = [5, 5, 5];

/** Returns a new random code, such as "K7MRP-9XW4T-DHJ3N". */
export const createSignInCode = () =>
  GROUPS.map((length) =>
    Array.from({ length }, () => CHARACTERS[randomInt(CHARACTERS.length)]).join(""),
  ).join("-");

/** Returns the code's characters only, because players may type it in lower case, or without its hyphens. */
export const normalizeSignInCode = (code: string) => code.toUpperCase().replace(/[^A-Z\d]/g, "");
