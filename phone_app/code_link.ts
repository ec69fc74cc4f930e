/**
 * Links that open a player on a new device: the game's address, "#" and the player's sign-in code. Browsers don't
 * send the part after "#", so no web server logs it.
 */
export const codeLink = {
  create: (address: string, code: string) => `${address}#${code}`,

  /** Returns the code of a link, or the text itself if it is only a code. */
  parse: (text: string) => text.split("#").at(-1) ?? "",

  /** Returns the code in the page's address, or undefined without "#". Browsers encode spaces in the code. */
  read: () => globalThis.location?.href.split("#")[1]?.replaceAll("%20", " "),

  /** Removes the code and the "#" from the page's address. */
  remove() {
    history.replaceState(history.state, "", location.pathname + location.search);
  },
};
