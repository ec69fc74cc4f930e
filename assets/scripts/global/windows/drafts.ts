import type { EditBox } from "#engine/widgets/edit_box";
import { UserInfo } from "#scripts/client_core/phone/user_info";

/*
 * Keeps unsent text when the page reloads for a new version of the game. The same player finds it again,
 * once, when they return to the same place. Don't use this for passwords.
 */

const KEY = "drafts";

/** Text that was typed before this page was loaded, by player and place. */
const waiting = takeWaiting();
/** Edit boxes that may contain a draft, with their place and original text. */
const boxes = new Map<EditBox, { place: string; given: string }>();

function takeWaiting(): Record<string, string> {
  try {
    const kept = sessionStorage.getItem(KEY);
    sessionStorage.removeItem(KEY);
    return JSON.parse(kept ?? "{}");
  } catch {
    return {};
  }
}

const placeOf = (name: string) => `${UserInfo.userId} ${name}`;

/** Registers a box that contains its original text, `given`, and fills in the draft if there is one. */
export function resumeDraft(box: EditBox, name: string, given = "") {
  for (const other of boxes.keys()) if (!other.isValid) boxes.delete(other);
  const place = placeOf(name);
  boxes.set(box, { place, given });
  if (place in waiting) box.text = waiting[place];
  delete waiting[place];
}

/** Keeps a text as a draft if it is refused after the player has left the place. */
export function returnDraft(name: string, words: string) {
  waiting[placeOf(name)] = words;
}

/** Stores the drafts for the page after the reload. */
export function keepDrafts() {
  for (const [box, { place, given }] of boxes)
    if (box.enabledInHierarchy && box.text !== given) waiting[place] = box.text;
  try {
    sessionStorage.setItem(KEY, JSON.stringify(waiting));
  } catch {
    // If the browser can't store anything, the page reloads without the drafts.
  }
}
