/** Address of an image that the game itself provides: its number. */
const OWN_IMAGE = /^\d{1,10}$/;

/**
 * Returns an image's address if it is safe for others, otherwise an empty string. All clients that show the
 * player load the image, so a server of the player's choice would learn their IP addresses.
 */
export const getSafeImage = (address: string) => (OWN_IMAGE.test(address) ? address : "");
