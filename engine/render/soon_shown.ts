import { SpriteFrame, soonShown } from "../sprite_frame";
import { density } from "./density";
import { sheetOf } from "./figure_sheet";
import { pictureArtwork } from "./picture_artwork";
import { studio } from "./studio";

/** Paints the next of the images and figures that will be shown soon. */
export function prepareNext(count: number) {
  const { paintings } = studio;
  for (const next of soonShown.splice(0, count)) {
    if (next instanceof SpriteFrame) {
      paintings.prepare(next.path, density.zoom, () => pictureArtwork(next, false));
      continue;
    }
    const { key, sheet } = sheetOf(next);
    paintings.prepare(key, density.zoom, async () => sheet.artwork(false));
  }
}
