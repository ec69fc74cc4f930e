import { tabStorage } from "#engine/storage";
import type { EditBox } from "#engine/widgets/edit_box";
import { UserInfo } from "#scripts/client_core/phone/user_info";

/*
 * Keeps unsent text when the game reloads the page, for example for a new version. The same player finds it
 * again, once, when they return to the same place. Don't use this for passwords.
 */

const STORAGE_KEY = "drafts";

/** Drafts that haven't been filled in yet, by player and place. */
const savedDrafts = takeSavedDrafts();
/** Edit boxes that may contain a draft, with their place and original text. */
const boxes = new Map<EditBox, { draftKey: string; initialText: string }>();

function takeSavedDrafts(): Record<string, string> {
  const savedText = tabStorage.get(STORAGE_KEY);
  tabStorage.remove(STORAGE_KEY);
  try {
    return JSON.parse(savedText ?? "{}");
  } catch {
    // Another page of the same host has used the key.
    return {};
  }
}

const getDraftKey = (name: string) => `${UserInfo.userId} ${name}`;

/**
 * Fills in the draft of an edit box, if there is one. From then on, `saveDrafts` stores the box's text if it
 * differs from `initialText`.
 */
export function resumeDraft(box: EditBox, name: string, initialText = "") {
  for (const other of boxes.keys()) if (!other.isValid) boxes.delete(other);
  const draftKey = getDraftKey(name);
  boxes.set(box, { draftKey, initialText });
  if (draftKey in savedDrafts) box.text = savedDrafts[draftKey];
  delete savedDrafts[draftKey];
}

/**
 * Keeps a text as a draft. For a text that was refused after the player had closed the window with its edit
 * box.
 */
export function keepDraft(name: string, text: string) {
  savedDrafts[getDraftKey(name)] = text;
}

/** Stores the drafts for the page after the reload. */
export function saveDrafts() {
  for (const [box, { draftKey, initialText }] of boxes)
    if (box.enabledInHierarchy && box.text !== initialText) savedDrafts[draftKey] = box.text;
  tabStorage.set(STORAGE_KEY, JSON.stringify(savedDrafts));
}
