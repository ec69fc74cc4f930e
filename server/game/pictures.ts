/** An address that the game itself assigns: the number of one of its pictures. */
const OWN_PICTURE = /^\d{1,10}$/;

/**
 * Returns a picture's address if others may load it, otherwise an empty string. All clients that show the
 * player load the picture, so an address of the player's choice would reveal them to its owner.
 */
export const safePicture = (address: string) => (OWN_PICTURE.test(address) ? address : "");
