import type { Sprite } from "#engine/widgets/sprite";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { GF } from "#scripts/global/definitions/global_functions";

const shownItemIds = new WeakMap<Sprite, number>();

/** Shows an item's image on the tile of its quality. */
export function showItemImages(tile: Sprite, icon: Sprite, itemId: number) {
  // Clear the image of the previous item, so that it isn't shown while the new one loads.
  if (shownItemIds.get(icon) !== itemId) GF.setSpriteFrame(icon, undefined);
  shownItemIds.set(icon, itemId);
  GF.setTexture(tile, GameDataGoods.getItemQualityPath(itemId));
  GF.setTexture(icon, GameDataGoods.getItemIconPath(itemId));
}
