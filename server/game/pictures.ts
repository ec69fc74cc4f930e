/** Addresses that the game itself gives: the number of one of its pictures. */
const OWN = /^\d{1,10}$/;

/**
 * What others may be shown as a player's picture. Everybody who sees his head asks for it, so an address that only the
 * player knows would tell him who looks.
 */
export const safePicture = (address: string) => (OWN.test(address) ? address : "");
