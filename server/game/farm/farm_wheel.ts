import { clock } from "#engine/clock";
import type { GamePlayer } from "#scripts/entity/game_player";
import { FARMTYPE, FarmSetting, PARTY_PART_ID } from "#scripts/game_data/rules/farm_rules";
import { DomainDataUpdateType } from "#scripts/game_data/rules/territory_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { give, pay } from "../bag";
import { findRunningPart } from "../celebration/celebration";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { Code, RequestError, requireInteger } from "../request_error";
import { getSetting, tables } from "../tables";
import { notifyTerritory } from "../territory/territory_news";
import { type Crop, getFullExperience, isSpecial } from "./farm_crops";
import { saveFarm } from "./farm_land";
import { decodeSpins, spin } from "./farm_spins";
import { encodeFarmSnapshot, loadVisit, requireCrop } from "./farm_visits";

/** Ad placement that counts how many times the player has shared their farm. */
export const FARM_SHARE_AD_ID = 177;

const getStages = ({ CropId }: Crop) => tables.FarmGrowConfigData.getCfgByFruitID(CropId) ?? [];

function getStageRewards(record: GamePlayer, { rewards, noActRewards }: TableRow<"FarmGrowConfigData">) {
  return parseItems(findRunningPart(record, PARTY_PART_ID) ? rewards : noActRewards);
}

/** Returns the player's relation to the owner of a farm. */
function getRelation({ players, id }: Player, owner: number) {
  if (owner === id) return FARMTYPE.Self;
  const friends = players.shared.getCollection("chatMembers").read(id)?.friends ?? [];
  return friends.includes(owner) ? FARMTYPE.Friends : FARMTYPE.Other;
}

/**
 * Whether the player may spin this animal's wheel again today. Never for a fully grown animal. Owners have
 * the most spins, friends more than others, and sharing their own farm brings players some more.
 */
function canSpin(player: Player, crop: Crop, owner: number) {
  const { record, id } = player;
  const hasShared = (record.ADSManager.ADSInfos.get(FARM_SHARE_AD_ID)?.DayTimes ?? 0) > 0;
  const maxSpins =
    tables.FarmSpclCropConfigData.getTurningTimes(crop.CropId, getRelation(player, owner), hasShared) ?? 0;
  return decodeSpins(crop, id).Details.size < maxSpins && crop.Exp < getFullExperience(crop.CropId);
}

export function onNewDay({ record }: Player) {
  record.DomainMgr.DayCropWateringCount = 0;
}

export const handlers: Handlers = {
  DomainFarmCropWatering(player, { TargetUid, TargetCropUid }) {
    const { record, players } = player;
    const { self, owner, farm, crop } = loadVisit(player, TargetUid, TargetCropUid);
    const animal = requireCrop(crop, isSpecial);
    if (!canSpin(player, animal, owner.id)) throw new RequestError(Code.LandHasChanged);
    const { DomainMgr } = record;
    if (DomainMgr.DayCropWateringCount >= getSetting(FarmSetting.MaxSpinsPerDay))
      throw new RequestError(Code.SpunEnough);

    pay(record, parseItems(tables.FarmSpclCropConfigData.getField(animal.CropId, "turnCost") ?? ""));
    DomainMgr.DayCropWateringCount++;
    const { RecordId, sector } = spin(animal, self, clock.now());
    saveFarm(players, farm);
    if (owner.player && owner.id !== self.id) notifyTerritory(owner.player, [DomainDataUpdateType.FarmCrop]);
    const Rewards = give(record, parseItems(sector.rewards));
    return { FarmData: encodeFarmSnapshot(farm), RecordId, RewardId: sector.ID, Rewards };
  },

  DomainFarmCropGetStageReward(player, { CropUid, Stage }) {
    const { ownFarm, crop } = loadVisit(player, player.id, CropUid);
    const animal = requireCrop(crop, isSpecial);
    const stage = getStages(animal).find(({ level, ripe }) => level === requireInteger(Stage) && !ripe);
    if (!stage || stage.level < 2 || stage.experience > animal.Exp)
      throw new RequestError(Code.IllegalParameter);
    if (animal.StageRewardRecords.get(stage.level)) throw new RequestError(Code.AlreadyClaimed);
    animal.StageRewardRecords.add(stage.level, 1);
    saveFarm(player.players, ownFarm);
    return {
      FarmData: encodeFarmSnapshot(ownFarm),
      Rewards: give(player.record, getStageRewards(player.record, stage)),
    };
  },

  /**
   * Harvests a fully grown animal. Unclaimed rewards for earlier stages of growth are added to the last one.
   */
  DomainFarmCropHarvest(player, { CropUid }) {
    const { ownFarm, crop } = loadVisit(player, player.id, CropUid);
    // Show no error for a second tap: only the owner can harvest the animal, so it was the first tap that
    // did.
    if (!crop) throw new RequestError(Code.NotServed);
    const animal = requireCrop(crop, (each) => isSpecial(each) && each.Exp >= getFullExperience(each.CropId));
    const unclaimedStages = getStages(animal).filter(({ level }) => !animal.StageRewardRecords.get(level));
    ownFarm.Crops.remove(animal.CropUid);
    saveFarm(player.players, ownFarm);
    const items = unclaimedStages.flatMap((stage) => getStageRewards(player.record, stage));
    return { FarmData: encodeFarmSnapshot(ownFarm), Rewards: give(player.record, items) };
  },
};
