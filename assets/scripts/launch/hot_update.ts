/** Brings the installed files up to date before the game goes on. A page always comes with the newest ones. */
export function startUpd(goOn: () => void) {
  goOn();
}
