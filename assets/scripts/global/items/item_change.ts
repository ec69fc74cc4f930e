/** Whether a change of the bag may affect an item. `changed` is 0 if an item was removed from the bag. */
export const mayAffectItem = (changed: number, itemId: number | undefined) => !changed || changed === itemId;
