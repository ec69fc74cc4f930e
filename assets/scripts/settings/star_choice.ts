import type { Sprite } from "#engine/widgets/sprite";
import { GF } from "#scripts/global/definitions/global_functions";

const FILLED_IMAGE = "images/icon/star";
const EMPTY_IMAGE = "images/icon/star_empty";

/** Fills the first `count` stars. */
export function showStars(stars: Sprite[], count: number) {
  for (const [index, star] of stars.entries())
    GF.setTexture(star, index < count ? FILLED_IMAGE : EMPTY_IMAGE);
}
