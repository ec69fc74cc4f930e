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
    /** Farms on which something was done, by their owner, as they were at a time in milliseconds. */
    farms: { image: Uint8Array; at: number };
  }
}

/** As somebody's farm was when it was kept. */
function storedFarm(players: Players, id: number) {
  const stored = players.shared.shelf("farms").look(id);
  const farm: Farm = new GameEntity.GameDomainFarm();
  if (stored) farm.MsgReadFromBuffer(stored.image);
  return { farm, at: stored?.at };
}

/** Somebody's farm as it stands now. Whoever changes it keeps it. */
export function farmOf(players: Players, owner: Person): Farm {
  const { farm, at } = storedFarm(players, owner.id);
  farm.PlayerId = owner.id;
  const now = clock.now();
  if (!owner.player) growNewCrops(farm, now);
  // An inhabitant's crops have lived through their time, seen or not.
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

/** What others did to a crop that still grows there stays. */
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

/** Everybody may turn each wheel anew, help and steal. */
function beginDay({ Crops, HelpCrop, StealCrop }: Farm) {
  HelpCrop.HelpCount = 0;
  // Whoever is at work gets away when he would have, though he is fast again: the robbed farm expects him until then.
  const { FarmStealTimeConfigData } = tables;
  StealCrop.StealStartTime +=
    stealTime(FarmStealTimeConfigData, StealCrop.StealCount) - stealTime(FarmStealTimeConfigData, 0);
  StealCrop.StealCount = 0;
  for (const { PlayerWateringRecords } of Crops.values()) PlayerWateringRecords.clear();
}

export const farmImage = (players: Players, owner: Person) =>
  encodeImage(farmOf(players, owner).MsgWriteAll());

/** The animal that lists of neighbours show, 0 for none. */
export function specialCropOf(players: Players, { id }: Person) {
  if (isInhabitant(id)) return animalOfInhabitant(id);
  // It stays until its owner does something: nobody has to be loaded to see what has happened since.
  return storedFarm(players, id).farm.Crops.values().find(isSpecial)?.CropId ?? 0;
}

/** What waits for the owner there. */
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
