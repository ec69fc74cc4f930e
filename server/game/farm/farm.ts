import { clock } from "#engine/clock";
import { encodeImage } from "#scripts/entity/image_codec";
import {
  Errand,
  FarmLog,
  FarmSetting,
  farmLevelAt,
  harvestOf,
  helpObstacle,
  PLOTS,
  SeedType,
  SPECIAL_LAND,
} from "#scripts/game_data/rules/farm_rules";
import { DomainDataUpdateType, TerritorySubFuncType } from "#scripts/game_data/rules/territory_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import { countOf, give, pay } from "../bag";
import type { Handlers } from "../handler";
import { personOf } from "../inhabitants/people";
import { checkUnlocked } from "../land/territory_homes";
import { tell } from "../land/territory_news";
import { listImage } from "../list_image";
import type { Player } from "../player";
import { Code, Refusal, whole } from "../refusal";
import { setting, tables } from "../tables";
import { cropRow, eventRow, newCrop, wantedCare } from "./farm_crops";
import { farmOf, keepFarm } from "./farm_land";
import { beginCare } from "./farm_life";
import { writeLog } from "./farm_logs";
import { releaseThief, steal } from "./farm_thieves";
import { foundCrop, imageOf, isRipe, type Visit, visitCrop } from "./farm_visits";

const HARVEST_COIN = 11022037;

function harvest(player: Player, { self, own, crop }: Visit) {
  const ripe = foundCrop(crop, isRipe);
  releaseThief(player.players, ripe, self, self);
  own.Crops.remove(ripe.CropUid);
  writeLog(player.players, own, {
    type: FarmLog.Harvested,
    at: clock.now(),
    crop: ripe,
    by: self,
    master: self,
  });
  keepFarm(player.players, own);
  return { FarmData: imageOf(own), Rewards: give(player.record, harvestOf(tables, ripe)) };
}

/** Updates the farm, so that a player in the game is notified of what ripens and what others do. */
export function settle(player: Player) {
  const { players, id } = player;
  if (players.shared.shelf("farms").look(id)) farmOf(players, personOf(player));
}

export const handlers: Handlers = {
  DomainFarmCropPlant(player, { CropSeedId, PlotId }) {
    const { players, record } = player;
    const plot = whole(PlotId);
    const seed = tables.FarmSeedConfigData.getOne(whole(CropSeedId));
    const isAnimal = plot === SPECIAL_LAND;
    const isPlace = isAnimal || PLOTS.includes(plot);
    if (!seed || !isPlace || seed.type !== (isAnimal ? SeedType.Special : SeedType.Common))
      throw new Refusal(Code.IllegalParameter);
    checkUnlocked(player, isAnimal ? TerritorySubFuncType.Farm : TerritorySubFuncType.FramCrop);
    const experience = countOf(record, setting(FarmSetting.Experience));
    if (farmLevelAt(tables.FarmLevelConfigData, experience).curLv < seed.farmLevel)
      throw new Refusal(Code.Locked);
    const self = personOf(player);
    const farm = farmOf(players, self);
    if (farm.Crops.values().some(({ PlotId }) => PlotId === plot)) throw new Refusal(Code.LandHasChanged);

    pay(record, [{ itemId: seed.ID, count: 1 }]);
    farm.CropUid++;
    const crop = newCrop(seed, farm.CropUid, plot, clock.now());
    farm.Crops.add(crop.CropUid, crop);
    if (!isAnimal)
      writeLog(players, farm, { type: FarmLog.Planted, at: crop.PlatTime, crop, by: self, master: self });
    keepFarm(players, farm);
    return { FarmData: imageOf(farm) };
  },

  /** Waters a crop or rids it of pests, on any farm. */
  DomainFarmCropDealEvent(player, { CropUid, TarPlayerId }) {
    const { self, owner, farm, own, crop } = visitCrop(player, TarPlayerId, CropUid);
    const now = clock.now();
    const event = crop && wantedCare(crop, now);
    if (!event) throw new Refusal(Code.LandHasChanged);
    if (helpObstacle(tables.GlobalConfigData, own.HelpCrop)) throw new Refusal(Code.Wait);
    beginCare(event, self, now);
    const errand = { HelpEventId: event.EventId, HelpStartTime: now, MasterId: owner.id };
    Object.assign(own.HelpCrop, errand, { HelpState: Errand.UnderWay });
    for (const changed of new Set([farm, own])) keepFarm(player.players, changed);
    if (owner.player && owner.id !== self.id) tell(owner.player, [DomainDataUpdateType.FarmCrop]);
    return { FarmData: imageOf(own), Crop: encodeImage(crop.MsgWriteAll()) };
  },

  DomainFarmCropHelpEventTake(player) {
    const { players, record } = player;
    const farm = farmOf(players, personOf(player));
    // Clients request this by themselves, and twice if a visit reports it as well.
    if (farm.HelpCrop.HelpState !== Errand.Done) throw new Refusal(Code.NotServed);
    const rewards = parseItems(eventRow(farm.HelpCrop.HelpEventId)?.helpRewards ?? []);
    farm.HelpCrop.HelpState = Errand.None;
    keepFarm(players, farm);
    return { FarmData: imageOf(farm), Rewards: give(record, rewards) };
  },

  /** Harvests the player's own crop. Those of others are stolen, which takes some time. */
  DomainFarmCropTake(player, { CropUid, TarPlayerId }) {
    const visit = visitCrop(player, TarPlayerId, CropUid);
    return visit.own === visit.farm ? harvest(player, visit) : steal(player, visit);
  },

  DomainFarmCropThank(player, { LogId }) {
    const { players } = player;
    const farm = farmOf(players, personOf(player));
    const meant = whole(LogId);
    const thanked = farm.LogMgr.values().filter(
      (log) =>
        (!meant || log.LogId === meant) &&
        !log.ThankState &&
        (log.LogType === FarmLog.CaredByOther || log.LogType === FarmLog.ThiefDrivenByOther),
    );
    for (const log of thanked) log.ThankState = 1;
    if (thanked.length > 0) keepFarm(players, farm);
    return { CropLogs: listImage(thanked.map(({ LogId }) => LogId)) };
  },

  /** Leaves out a crop that no longer exists. */
  DomainFarmCropRecord(player, { CropUid, TarPlayerId }) {
    const { farm, crop } = visitCrop(player, TarPlayerId, CropUid);
    if (!crop) return {};
    const logs = farm.LogMgr.values().filter((log) => log.CropUid === crop.CropUid);
    const Logs = encodeImage(Object.fromEntries(logs.map((log) => [log.LogId, log.MsgWriteAll()])));
    return { Logs, Crop: encodeImage(crop.MsgWriteAll()) };
  },

  DomainFarmCropExchange({ record }, { ItemId, ItemCount }) {
    const [itemId, count] = [whole(ItemId), whole(ItemCount)];
    const price = cropRow(itemId)?.price;
    if (!price || !count) throw new Refusal(Code.IllegalParameter);
    pay(record, [{ itemId, count }]);
    return { Rewards: give(record, [{ itemId: HARVEST_COIN, count: price * count }]) };
  },
};
