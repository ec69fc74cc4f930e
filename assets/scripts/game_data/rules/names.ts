/** Invisible characters. Some join several emoji to one, so they may occur between visible ones. */
const INVISIBLE_CHARACTERS = /[\p{White_Space}\p{Default_Ignorable_Code_Point}\p{Cc}\p{Cf}\u2800]/gu;

/** Returns the visible part of a name. */
export const getVisiblePart = (name: string) => name.replace(INVISIBLE_CHARACTERS, "");
