/** Signs that nobody sees. Pictures of several people are held together by some, so they may stand among others. */
const INVISIBLE = /[\p{White_Space}\p{Default_Ignorable_Code_Point}\p{Cc}\p{Cf}\u2800]/gu;

/** What there is to see of a name. */
export const visiblePart = (name: string) => name.replace(INVISIBLE, "");
