import type { EditBox } from "#engine/widgets/edit_box";
import { UserInfo } from "#scripts/client_core/phone/user_info";

/*
 * A new version of the game starts the page anew, also while the player is typing. What he has not sent by then is there
 * again when he comes back to the same place: once, and for nobody else who plays on this page. Passwords have no place.
 */

const KEY = "drafts";

/** What was typed before this page began, by player and place. */
const waiting = takeWaiting();
/** Where players may be typing, and what stood there before. */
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

/** For a box that has its first text, `given`, and is about to be typed into. */
export function resumeDraft(box: EditBox, name: string, given = "") {
  for (const other of boxes.keys()) if (!other.isValid) boxes.delete(other);
  const place = placeOf(name);
  boxes.set(box, { place, given });
  if (place in waiting) box.text = waiting[place];
  delete waiting[place];
}

/** What was refused after the player had left the place. */
export function returnDraft(name: string, words: string) {
  waiting[placeOf(name)] = words;
}

/** For the page that comes after this one. */
export function keepDrafts() {
  for (const [box, { place, given }] of boxes)
    if (box.enabledInHierarchy && box.text !== given) waiting[place] = box.text;
  try {
    sessionStorage.setItem(KEY, JSON.stringify(waiting));
  } catch {
    // A browser that stores nothing starts the page anew all the same.
  }
}
