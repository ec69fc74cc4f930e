import { Container, toImage } from "./container";
import { GameObject } from "./game_object";

/**
 * Drops the map entries and plain values that a whole image lacks, with marks, so that watchers hear of them. All
 * records and maps stay the objects they are, with whatever the run has attached to them. Read the image after.
 */
export function pruneTo(held: Container, image: unknown) {
  const sent = toImage(image);
  for (const key of held._heldKeys()) {
    const value = held._at(key);
    const stays = held instanceof GameObject && held._class.members[Number(key)];
    if (value instanceof Container && (stays || sent[key])) pruneTo(value, sent[key]);
    else if (sent[key] === undefined || sent[key] === null) held._unset(key);
  }
}
