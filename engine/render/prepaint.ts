import { prepaintQueue, SpriteFrame } from "../sprite_frame";
import { density } from "./density";
import { getFigureSheet } from "./figure_sheet";
import { painterContext } from "./painter_context";
import { loadArtwork } from "./picture_artwork";

/** Paints the next `count` images and figures from the queue for later screens. */
export function prepaintNextAssets(count: number) {
  const { paintings } = painterContext;
  for (const next of prepaintQueue.splice(0, count)) {
    if (next instanceof SpriteFrame) {
      paintings.paintAhead(next.path, density.pixelsPerUnit, () => loadArtwork(next, false));
      continue;
    }
    const { key, sheet } = getFigureSheet(next);
    paintings.paintAhead(key, density.pixelsPerUnit, async () => sheet.createArtwork(false));
  }
}
