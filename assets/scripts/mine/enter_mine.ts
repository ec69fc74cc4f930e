import { openWindow } from "#scripts/global/windows/open_window";
import { askOnce } from "#scripts/protocol/ask_once";

/** The mine has to be there before its window shows it. False when nobody lets the player in. */
export async function enterMine() {
  const answer = await askOnce("MineOpen");
  if (!answer || answer.Code) return false;
  openWindow("mine_main_window");
  return true;
}
