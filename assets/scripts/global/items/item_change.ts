/** Whether a change of the bag may concern an item: one that has left the bag is told of without its id. */
export const mayConcern = (changed: number, itemId: number | undefined) => !changed || changed === itemId;
