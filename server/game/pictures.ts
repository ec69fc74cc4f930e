/** Address of an image that the game itself provides: its number. */
const OWN_PICTURE = /^\d{1,10}$/;

/**
 * Returns an image's address if it is safe for others, otherwise an empty string. All clients that show the
 * player load the image, so a server of the player's choice would learn their IP addresses.
 */
export const safePicture = (address: string) => (OWN_PICTURE.test(address) ? address : "");
