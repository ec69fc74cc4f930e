import { clock } from "#engine/clock";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { TerritorySubFuncType } from "#scripts/game_data/rules/territory_rules";
import { getPlayerDirectory, toPerson } from "../inhabitants/player_directory";
import type { Player } from "../player";
import { Code, RequestError, requireInteger } from "../request_error";
import { requireUnlocked } from "../territory/territory_homes";
import { type Crop, getRipeTime, isSpecial } from "./farm_crops";
import { type Farm, loadFarm } from "./farm_land";

export const encodeFarmSnapshot = (farm: Farm) => encodeSnapshot(farm.MsgWriteAll());

/**
 * Returns the crop with the ID from a request, with both farms and their owners. If the crop is the player's
 * own, both farms are the same. Players who haven't unlocked their farm can't visit others. Otherwise a
 * script could create guests who rob a farm or feed its animal.
 */
export function loadVisit(player: Player, ownerId: unknown, cropUid: unknown) {
  requireUnlocked(player, TerritorySubFuncType.Farm);
  const { players, id } = player;
  const self = toPerson(player);
  const owner = getPlayerDirectory(players).find(requireInteger(ownerId));
  if (!owner) throw new RequestError(Code.InvalidPlayer);
  const farm = loadFarm(players, owner);
  const ownFarm = owner.id === id ? farm : loadFarm(players, self);
  return { self, owner, farm, ownFarm, crop: farm.Crops.get(requireInteger(cropUid)) };
}

export type Visit = ReturnType<typeof loadVisit>;

/** Throws if the crop has changed since the player saw it, for example because it was harvested. */
export function requireCrop(crop: Crop | undefined, matches: (crop: Crop) => boolean): Crop {
  if (!crop || !matches(crop)) throw new RequestError(Code.LandHasChanged);
  return crop;
}

export const isRipe = (crop: Crop) => !isSpecial(crop) && getRipeTime(crop) <= clock.now();
