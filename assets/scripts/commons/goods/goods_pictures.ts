import type { Sprite } from "#engine/widgets/sprite";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { GF } from "#scripts/global/facts/global_functions";

const shown = new WeakMap<Sprite, number>();

/** Draws an item: the tile of its quality, and its picture on it. */
export function showPictures(tile: Sprite, icon: Sprite, itemId: number) {
  // The picture of another item must not pass for this one until that has loaded.
  if (shown.get(icon) !== itemId) GF.setSpriteFrame(icon, undefined);
  shown.set(icon, itemId);
  GF.setTexture(tile, GameDataGoods.getItemQualityPath(itemId));
  GF.setTexture(icon, GameDataGoods.getItemIconPath(itemId));
}
