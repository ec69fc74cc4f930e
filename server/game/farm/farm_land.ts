import { clock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import { encodeImage } from "#scripts/entity/image_codec";
import { Errand, stealTime } from "#scripts/game_data/rules/farm_rules";
import { DomainDataUpdateType } from "#scripts/game_data/rules/territory_rules";
import { nextDay } from "../days";
import { isInhabitant, type Person, personOf } from "../inhabitants/people";
import { tell } from "../land/territory_news";
import type { Player } from "../player";
import type { Players } from "../players";
import { tables } from "../tables";
import { animalOfInhabitant, cropsOfInhabitant, isSpecial, ripeAt, wantedCare } from "./farm_crops";
import { passTime } from "./farm_life";

export type Farm = InstanceType<typeof GameEntity.GameDomainFarm>;

declare module "../shared_book" {
  interface SharedShelves {
    /** Farms on which something was done, by owner, as they were at a time in milliseconds. */
    farms: { image: Uint8Array; at: number };
  }
}

/** Returns a farm as it was when it was last stored. */
function storedFarm(players: Players, id: number) {
  const stored = players.shared.shelf("farms").look(id);
  const farm: Farm = new GameEntity.GameDomainFarm();
  if (stored) farm.MsgReadFromBuffer(stored.image);
  return { farm, at: stored?.at };
}

/** Returns a farm in its current state. Call `keepFarm` after changing it. */
export function farmOf(players: Players, owner: Person): Farm {
  const { farm, at } = storedFarm(players, owner.id);
  farm.PlayerId = owner.id;
  const now = clock.now();
  if (!owner.player) growNewCrops(farm, now);
  // An inhabitant's crops have lived through all of their time, even if nobody was looking.
  const from = at ?? (owner.player ? now : 0);
  if (from < nextDay() - TIME_ONE_DAY_MSEC) beginDay(farm);
  const news = passTime({ players, owner, farm }, from, now);
  if (owner.player && news.length > 0) {
    keepFarm(players, farm);
    tell(owner.player, [...new Set(news)]);
  }
  return farm;
}

export function keepFarm(players: Players, farm: Farm) {
  const image = encodeImage(farm.MsgWriteAll());
  players.shared.shelf("farms").put(farm.PlayerId, { image, at: clock.now() });
}

/** Updates an inhabitant's crops. What others did to a crop that is still growing stays. */
function growNewCrops(farm: Farm, now: number) {
  const crops = cropsOfInhabitant(farm.PlayerId, now);
  for (const uid of farm.Crops.keys())
    if (!crops.some(({ CropUid }) => CropUid === Number(uid))) farm.Crops.remove(uid);
  for (const crop of crops) {
    const known = farm.Crops.get(crop.CropUid);
    if (known) known.Exp = Math.max(known.Exp, crop.Exp);
    else farm.Crops.add(crop.CropUid, crop);
  }
}

/** Resets the daily limits for turning the wheels, helping and stealing. */
function beginDay({ Crops, HelpCrop, StealCrop }: Farm) {
  HelpCrop.HelpCount = 0;
  // Stealing is fast again, but the robbed farm expects a theft under way to end as before.
  const { FarmStealTimeConfigData } = tables;
  StealCrop.StealStartTime +=
    stealTime(FarmStealTimeConfigData, StealCrop.StealCount) - stealTime(FarmStealTimeConfigData, 0);
  StealCrop.StealCount = 0;
  for (const { PlayerWateringRecords } of Crops.values()) PlayerWateringRecords.clear();
}

export const farmImage = (players: Players, owner: Person) =>
  encodeImage(farmOf(players, owner).MsgWriteAll());

/** Returns the animal that lists of neighbors show, or 0. */
export function specialCropOf(players: Players, { id }: Person) {
  if (isInhabitant(id)) return animalOfInhabitant(id);
  // As of the owner's last action, so that nobody has to be loaded to see what has happened since.
  return storedFarm(players, id).farm.Crops.values().find(isSpecial)?.CropId ?? 0;
}

/** Returns what is waiting for the owner on the farm. */
export function farmNews(player: Player): DomainDataUpdateType {
  const { Crops, HelpCrop, StealCrop } = farmOf(player.players, personOf(player));
  const onPlots = Crops.values().filter((crop) => !isSpecial(crop));
  const now = clock.now();
  if (HelpCrop.HelpState === Errand.Done) return DomainDataUpdateType.FarmEventTake;
  if (StealCrop.StealState === Errand.Done) return DomainDataUpdateType.FarmSteal;
  if (onPlots.some((crop) => ripeAt(crop) <= now)) return DomainDataUpdateType.FarmCropHarvest;
  return onPlots.some((crop) => wantedCare(crop, now))
    ? DomainDataUpdateType.FarmEventRefresh
    : DomainDataUpdateType.None;
}
