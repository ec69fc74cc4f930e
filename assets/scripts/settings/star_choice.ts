import type { Sprite } from "#engine/widgets/sprite";
import { GF } from "#scripts/global/facts/global_functions";

const FILLED = "images/icon/star";
const EMPTY = "images/icon/star_empty";

/** Fills the first `count` stars. */
export function showStars(stars: Sprite[], count: number) {
  for (const [place, star] of stars.entries()) GF.setTexture(star, place < count ? FILLED : EMPTY);
}
