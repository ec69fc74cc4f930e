/** Minimum number of other players in a new group. */
export const MIN_GROUP_MEMBERS = 3;
