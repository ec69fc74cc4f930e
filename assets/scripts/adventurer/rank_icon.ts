import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { GF } from "#scripts/global/definitions/global_functions";

const NOT_RANKED_TEXT = "i18n_876";
const RANK_BACKGROUND_IMAGE = "images/kit/inner";
const MEDAL_COUNT = 3;

/**
 * Shows a medal for one of the first three ranks, otherwise a rank or a range of ranks. A negative rank is
 * shown as "not ranked".
 */
export function showRankRange(label: Label, medal: Sprite, first: number, last = first) {
  const hasMedal = first === last && first >= 1 && first <= MEDAL_COUNT;
  medal.node.active = hasMedal;
  if (hasMedal) GF.setTexture(medal, `images/icon/rank_${first}`);
  if (first < 0) label.text = NOT_RANKED_TEXT;
  else if (hasMedal) label.text = "";
  else label.text = first === last ? first : `${first}-${last}`;
}

/**
 * Shows a player's rank: a medal, or a number on a background image. A negative rank is shown as "not
 * ranked".
 */
export function showRank(label: Label, icon: Sprite, rank: number) {
  showRankRange(label, icon, rank);
  if (rank <= MEDAL_COUNT) return;
  icon.node.active = true;
  GF.setTexture(icon, RANK_BACKGROUND_IMAGE);
}

/** Background image of a row. The player's own row stands out. */
export const getRowImage = (isOwn: boolean) => (isOwn ? "images/kit/inner_leaf" : "images/kit/row");
