/** What is fought right now, for those who must not know the manager. */
export const currentFight = {
  type: undefined as number | undefined,
};
