import { clock } from "#engine/clock";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import {
  ErrandState,
  FarmLog,
  FarmSetting,
  findHelpObstacle,
  getFarmLevel,
  getHarvest,
  PLOT_IDS,
  SeedType,
  SPECIAL_PLOT_ID,
} from "#scripts/game_data/rules/farm_rules";
import { DomainDataUpdateType, TerritorySubFuncType } from "#scripts/game_data/rules/territory_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import { countItem, give, pay } from "../bag";
import { encodeList } from "../encode_list";
import type { Handlers } from "../handler";
import { toPerson } from "../inhabitants/player_directory";
import type { Player } from "../player";
import { Code, RequestError, requireInteger } from "../request_error";
import { getSetting, tables } from "../tables";
import { requireUnlocked } from "../territory/territory_homes";
import { notifyTerritory } from "../territory/territory_news";
import { createCrop, findPendingCare, getCropRow, getEventRow } from "./farm_crops";
import { loadFarm, saveFarm } from "./farm_land";
import { beginCare } from "./farm_life";
import { writeLog } from "./farm_logs";
import { endTheft, steal } from "./farm_thieves";
import { encodeFarmSnapshot, isRipe, loadVisit, requireCrop, type Visit } from "./farm_visits";

const HARVEST_COIN_ID = 11022037;

function harvest(player: Player, { self, ownFarm, crop }: Visit) {
  const ripeCrop = requireCrop(crop, isRipe);
  endTheft(player.players, ripeCrop, self, self);
  ownFarm.Crops.remove(ripeCrop.CropUid);
  writeLog(player.players, ownFarm, {
    type: FarmLog.Harvested,
    at: clock.now(),
    crop: ripeCrop,
    actor: self,
    master: self,
  });
  saveFarm(player.players, ownFarm);
  return {
    FarmData: encodeFarmSnapshot(ownFarm),
    Rewards: give(player.record, getHarvest(tables, ripeCrop)),
  };
}

/** Updates the farm, so that a connected player is notified of ripe crops and of other players' actions. */
export function settle(player: Player) {
  const { players, id } = player;
  if (players.shared.getCollection("farms").read(id)) loadFarm(players, toPerson(player));
}

export const handlers: Handlers = {
  DomainFarmCropPlant(player, { CropSeedId, PlotId }) {
    const { players, record } = player;
    const plot = requireInteger(PlotId);
    const seed = tables.FarmSeedConfigData.getOne(requireInteger(CropSeedId));
    const isAnimal = plot === SPECIAL_PLOT_ID;
    const isValidPlot = isAnimal || PLOT_IDS.includes(plot);
    if (!seed || !isValidPlot || seed.type !== (isAnimal ? SeedType.Special : SeedType.Common))
      throw new RequestError(Code.IllegalParameter);
    requireUnlocked(player, isAnimal ? TerritorySubFuncType.Farm : TerritorySubFuncType.FramCrop);
    const experience = countItem(record, getSetting(FarmSetting.ExperienceItem));
    if (getFarmLevel(tables.FarmLevelConfigData, experience).curLv < seed.farmLevel)
      throw new RequestError(Code.Locked);
    const self = toPerson(player);
    const farm = loadFarm(players, self);
    if (farm.Crops.values().some(({ PlotId }) => PlotId === plot))
      throw new RequestError(Code.LandHasChanged);

    pay(record, [{ itemId: seed.ID, count: 1 }]);
    farm.CropUid++;
    const crop = createCrop(seed, farm.CropUid, plot, clock.now());
    farm.Crops.add(crop.CropUid, crop);
    if (!isAnimal)
      writeLog(players, farm, { type: FarmLog.Planted, at: crop.PlatTime, crop, actor: self, master: self });
    saveFarm(players, farm);
    return { FarmData: encodeFarmSnapshot(farm) };
  },

  /** Starts to water a crop or to rid it of pests, on any farm. */
  DomainFarmCropDealEvent(player, { CropUid, TarPlayerId }) {
    const { self, owner, farm, ownFarm, crop } = loadVisit(player, TarPlayerId, CropUid);
    const now = clock.now();
    const event = crop && findPendingCare(crop, now);
    if (!event) throw new RequestError(Code.LandHasChanged);
    if (findHelpObstacle(tables.GlobalConfigData, ownFarm.HelpCrop)) throw new RequestError(Code.Wait);
    beginCare(event, self, now);
    const errand = { HelpEventId: event.EventId, HelpStartTime: now, MasterId: owner.id };
    Object.assign(ownFarm.HelpCrop, errand, { HelpState: ErrandState.UnderWay });
    for (const changed of new Set([farm, ownFarm])) saveFarm(player.players, changed);
    if (owner.player && owner.id !== self.id) notifyTerritory(owner.player, [DomainDataUpdateType.FarmCrop]);
    return { FarmData: encodeFarmSnapshot(ownFarm), Crop: encodeSnapshot(crop.MsgWriteAll()) };
  },

  DomainFarmCropHelpEventTake(player) {
    const { players, record } = player;
    const farm = loadFarm(players, toPerson(player));
    // Show no error, because clients request this reward by themselves, sometimes twice.
    if (farm.HelpCrop.HelpState !== ErrandState.Done) throw new RequestError(Code.NotServed);
    const rewards = parseItems(getEventRow(farm.HelpCrop.HelpEventId)?.helpRewards ?? []);
    farm.HelpCrop.HelpState = ErrandState.None;
    saveFarm(players, farm);
    return { FarmData: encodeFarmSnapshot(farm), Rewards: give(record, rewards) };
  },

  /** Harvests the player's own crop, or starts to steal another player's. */
  DomainFarmCropTake(player, { CropUid, TarPlayerId }) {
    const visit = loadVisit(player, TarPlayerId, CropUid);
    return visit.ownFarm === visit.farm ? harvest(player, visit) : steal(player, visit);
  },

  DomainFarmCropThank(player, { LogId }) {
    const { players } = player;
    const farm = loadFarm(players, toPerson(player));
    const logId = requireInteger(LogId);
    const thanked = farm.LogMgr.values().filter(
      (log) =>
        (!logId || log.LogId === logId) &&
        !log.ThankState &&
        (log.LogType === FarmLog.CaredByOther || log.LogType === FarmLog.ThiefDrivenByOther),
    );
    for (const log of thanked) log.ThankState = 1;
    if (thanked.length > 0) saveFarm(players, farm);
    return { CropLogs: encodeList(thanked.map(({ LogId }) => LogId)) };
  },

  /** Returns a crop with its log, or an empty response if the crop no longer exists. */
  DomainFarmCropRecord(player, { CropUid, TarPlayerId }) {
    const { farm, crop } = loadVisit(player, TarPlayerId, CropUid);
    if (!crop) return {};
    const logs = farm.LogMgr.values().filter((log) => log.CropUid === crop.CropUid);
    const Logs = encodeSnapshot(Object.fromEntries(logs.map((log) => [log.LogId, log.MsgWriteAll()])));
    return { Logs, Crop: encodeSnapshot(crop.MsgWriteAll()) };
  },

  DomainFarmCropExchange({ record }, { ItemId, ItemCount }) {
    const itemId = requireInteger(ItemId);
    const count = requireInteger(ItemCount);
    const price = getCropRow(itemId)?.price;
    if (!price || !count) throw new RequestError(Code.IllegalParameter);
    pay(record, [{ itemId, count }]);
    return { Rewards: give(record, [{ itemId: HARVEST_COIN_ID, count: price * count }]) };
  },
};
