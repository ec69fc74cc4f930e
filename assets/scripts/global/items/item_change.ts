/**
 * Whether a change in the bag may affect an item. `changed` is the ID of the changed item, or 0 if one was
 * removed.
 */
export const mayAffectItem = (changed: number, itemId: number | undefined) => !changed || changed === itemId;
