import { clock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { ErrandState, getTheftDuration } from "#scripts/game_data/rules/farm_rules";
import { DomainDataUpdateType } from "#scripts/game_data/rules/territory_rules";
import { getDayEnd } from "../days";
import { isInhabitant, type Person, toPerson } from "../inhabitants/player_directory";
import type { Player } from "../player";
import type { Players } from "../players";
import { tables } from "../tables";
import { notifyTerritory } from "../territory/territory_news";
import {
  createInhabitantCrops,
  findPendingCare,
  getInhabitantAnimalId,
  getRipeTime,
  isSpecial,
} from "./farm_crops";
import { simulateFarm } from "./farm_life";

export type Farm = InstanceType<typeof GameEntity.GameDomainFarm>;

declare module "../shared_store" {
  interface SharedCollections {
    /**
     * Snapshots of farms, by the owner's ID, with their time in milliseconds. Farms that nobody has changed
     * have none.
     */
    farms: { image: Uint8Array; at: number };
  }
}

/** Returns a farm as it was when it was last stored. */
function readStoredFarm(players: Players, id: number) {
  const stored = players.shared.getCollection("farms").read(id);
  const farm: Farm = new GameEntity.GameDomainFarm();
  if (stored) farm.MsgReadFromBuffer(stored.image);
  return { farm, at: stored?.at };
}

/** Returns a farm in its current state. Call `saveFarm` after changing it. */
export function loadFarm(players: Players, owner: Person): Farm {
  const { farm, at } = readStoredFarm(players, owner.id);
  farm.PlayerId = owner.id;
  const now = clock.now();
  if (!owner.player) replaceOldCrops(farm, now);
  // Without a snapshot, simulate everything that has happened to an inhabitant's crops since they were
  // planted.
  const from = at ?? (owner.player ? now : 0);
  if (from < getDayEnd() - TIME_ONE_DAY_MSEC) resetDailyLimits(farm);
  const news = simulateFarm({ players, owner, farm }, from, now);
  if (owner.player && news.length > 0) {
    saveFarm(players, farm);
    notifyTerritory(owner.player, [...new Set(news)]);
  }
  return farm;
}

export function saveFarm(players: Players, farm: Farm) {
  const image = encodeSnapshot(farm.MsgWriteAll());
  players.shared.getCollection("farms").put(farm.PlayerId, { image, at: clock.now() });
}

/**
 * Replaces an inhabitant's old crops with the current ones. Crops that are still on the farm keep the changes
 * that others have made.
 */
function replaceOldCrops(farm: Farm, now: number) {
  const crops = createInhabitantCrops(farm.PlayerId, now);
  for (const uid of farm.Crops.keys())
    if (!crops.some(({ CropUid }) => CropUid === Number(uid))) farm.Crops.remove(uid);
  for (const crop of crops) {
    const storedCrop = farm.Crops.get(crop.CropUid);
    if (storedCrop) storedCrop.Exp = Math.max(storedCrop.Exp, crop.Exp);
    else farm.Crops.add(crop.CropUid, crop);
  }
}

/** Resets the daily limits for spins, help and thefts. */
function resetDailyLimits({ Crops, HelpCrop, StealCrop }: Farm) {
  HelpCrop.HelpCount = 0;
  // Thefts are fast again from today. Shift the start of a theft in progress, so that it ends at the same
  // time as before.
  const { FarmStealTimeConfigData } = tables;
  StealCrop.StealStartTime +=
    getTheftDuration(FarmStealTimeConfigData, StealCrop.StealCount) -
    getTheftDuration(FarmStealTimeConfigData, 0);
  StealCrop.StealCount = 0;
  for (const { PlayerWateringRecords } of Crops.values()) PlayerWateringRecords.clear();
}

export const encodeFarm = (players: Players, owner: Person) =>
  encodeSnapshot(loadFarm(players, owner).MsgWriteAll());

/** Returns the animal that is shown for a farm in lists of neighbors, or 0. */
export function getShownAnimalId(players: Players, { id }: Person) {
  if (isInhabitant(id)) return getInhabitantAnimalId(id);
  // Read the farm's last snapshot, because an update would require loading its owner.
  return readStoredFarm(players, id).farm.Crops.values().find(isSpecial)?.CropId ?? 0;
}

/** Returns the most urgent notification for the owner about what they can do on the farm. */
export function getPendingFarmUpdate(player: Player): DomainDataUpdateType {
  const { Crops, HelpCrop, StealCrop } = loadFarm(player.players, toPerson(player));
  const onPlots = Crops.values().filter((crop) => !isSpecial(crop));
  const now = clock.now();
  if (HelpCrop.HelpState === ErrandState.Done) return DomainDataUpdateType.FarmEventTake;
  if (StealCrop.StealState === ErrandState.Done) return DomainDataUpdateType.FarmSteal;
  if (onPlots.some((crop) => getRipeTime(crop) <= now)) return DomainDataUpdateType.FarmCropHarvest;
  return onPlots.some((crop) => findPendingCare(crop, now))
    ? DomainDataUpdateType.FarmEventRefresh
    : DomainDataUpdateType.None;
}
