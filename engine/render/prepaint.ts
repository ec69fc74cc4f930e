import { prepaintQueue, SpriteFrame } from "../sprite_frame";
import { density } from "./density";
import { sheetOf } from "./figure_sheet";
import { painterContext } from "./painter_context";
import { pictureArtwork } from "./picture_artwork";

/** Paints the next `count` images and figures from the queue for later screens. */
export function prepaintNext(count: number) {
  const { paintings } = painterContext;
  for (const next of prepaintQueue.splice(0, count)) {
    if (next instanceof SpriteFrame) {
      paintings.prepare(next.path, density.zoom, () => pictureArtwork(next, false));
      continue;
    }
    const { key, sheet } = sheetOf(next);
    paintings.prepare(key, density.zoom, async () => sheet.artwork(false));
  }
}
