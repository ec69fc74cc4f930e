import { clock } from "#engine/clock";
import { encodeImage } from "#scripts/entity/image_codec";
import { TerritorySubFuncType } from "#scripts/game_data/rules/territory_rules";
import { peopleOf, personOf } from "../inhabitants/people";
import { checkUnlocked } from "../land/territory_homes";
import type { Player } from "../player";
import { Code, Refusal, whole } from "../refusal";
import { type Crop, isSpecial, ripeAt } from "./farm_crops";
import { type Farm, farmOf } from "./farm_land";

export const imageOf = (farm: Farm) => encodeImage(farm.MsgWriteAll());

/**
 * Returns the crop that a message names, with both farms and their owners. If the crop is the player's own,
 * both farms are the same. Players who haven't unlocked theirs can't visit others, because a script's guests
 * would rob them, or feed its player's animal.
 */
export function visitCrop(player: Player, ownerId: unknown, cropUid: unknown) {
  checkUnlocked(player, TerritorySubFuncType.Farm);
  const { players, id } = player;
  const self = personOf(player);
  const owner = peopleOf(players).find(whole(ownerId));
  if (!owner) throw new Refusal(Code.InvalidPlayer);
  const farm = farmOf(players, owner);
  const own = owner.id === id ? farm : farmOf(players, self);
  return { self, owner, farm, own, crop: farm.Crops.get(whole(cropUid)) };
}

export type Visit = ReturnType<typeof visitCrop>;

/** Throws if the crop has changed since the player saw it, for example because it was harvested. */
export function foundCrop(crop: Crop | undefined, isMeant: (crop: Crop) => boolean): Crop {
  if (!crop || !isMeant(crop)) throw new Refusal(Code.LandHasChanged);
  return crop;
}

export const isRipe = (crop: Crop) => !isSpecial(crop) && ripeAt(crop) <= clock.now();
