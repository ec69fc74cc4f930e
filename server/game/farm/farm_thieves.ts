import { clock } from "#engine/clock";
import { ErrandState, FarmLog, findStealObstacle } from "#scripts/game_data/rules/farm_rules";
import { DomainDataUpdateType } from "#scripts/game_data/rules/territory_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import { AppConst } from "#scripts/protocol/app_const";
import { give } from "../bag";
import { fightDuel } from "../fights/arranged_fights";
import type { Handlers } from "../handler";
import { getPlayerDirectory, type Person, toPerson } from "../inhabitants/player_directory";
import type { Player } from "../player";
import type { Players } from "../players";
import { Code, RequestError } from "../request_error";
import { tables } from "../tables";
import { createFightResponse } from "../territory/territory_fights";
import { payEnergy } from "../territory/territory_homes";
import { notifyTerritory } from "../territory/territory_news";
import { type Crop, getCropRow, getEventRow } from "./farm_crops";
import { loadFarm, saveFarm } from "./farm_land";
import { beginTheft } from "./farm_life";
import { writeLog } from "./farm_logs";
import { encodeFarmSnapshot, isRipe, loadVisit, requireCrop, type Visit } from "./farm_visits";

/** Starts a theft. Until it ends, the owner can harvest, and others can drive the thief away. */
export function steal(player: Player, { self, owner, farm, ownFarm, crop }: Visit) {
  const ripeCrop = requireCrop(crop, isRipe);
  const now = clock.now();
  const obstacle = findStealObstacle(tables, ownFarm.StealCrop, ripeCrop, now);
  if (obstacle === "otherThief") throw new RequestError(Code.OpponentBusy);
  if (obstacle) throw new RequestError(obstacle === "bare" ? Code.LandHasChanged : Code.Wait);
  beginTheft(ripeCrop, self, ownFarm.StealCrop.StealCount, now);
  Object.assign(ownFarm.StealCrop, {
    StealState: ErrandState.UnderWay,
    StealStartTime: now,
    MasterId: owner.id,
    StealCropId: ripeCrop.CropId,
    StealCropUId: ripeCrop.CropUid,
  });
  for (const changed of [farm, ownFarm]) saveFarm(player.players, changed);
  if (owner.player) notifyTerritory(owner.player, [DomainDataUpdateType.FarmCrop]);
  return { FarmData: encodeFarmSnapshot(ownFarm), MasterFarmData: encodeFarmSnapshot(farm) };
}

/** Ends the theft in progress, if there is one. The thief gets nothing. */
export function endTheft(players: Players, crop: Crop, guard: Person, owner: Person) {
  const { BeStealCropInfo } = crop;
  const thief = BeStealCropInfo.StealState
    ? getPlayerDirectory(players).find(BeStealCropInfo.StealPlayerId)
    : undefined;
  BeStealCropInfo.StealState = ErrandState.None;
  if (!thief?.player) return;
  const farm = loadFarm(players, thief);
  farm.StealCrop.StealState = ErrandState.None;
  writeLog(players, farm, { type: FarmLog.DrivenAway, at: clock.now(), crop, actor: guard, master: owner });
  saveFarm(players, farm);
  notifyTerritory(thief.player, [DomainDataUpdateType.FarmCrop]);
}

export const handlers: Handlers = {
  DomainFarmCropStealTake(player) {
    const { players, record } = player;
    const farm = loadFarm(players, toPerson(player));
    const { StealCrop } = farm;
    // Show no error, because clients request this by themselves.
    if (StealCrop.StealState !== ErrandState.Done) throw new RequestError(Code.NotServed);
    const [{ itemId }] = parseItems(getCropRow(StealCrop.StealCropId)?.rRewards ?? []);
    StealCrop.StealState = ErrandState.None;
    saveFarm(players, farm);
    return { FarmData: encodeFarmSnapshot(farm), Rewards: give(record, [{ itemId, count: 1 }]) };
  },

  /** Drives a thief away from another player's crop. The reward is the same as for removing pests. */
  DomainFarmCropHelpSteal(player, { CropUid, TarPlayerId }) {
    const { players, id, record } = player;
    const { self, owner, farm, ownFarm, crop } = loadVisit(player, TarPlayerId, CropUid);
    const robbedCrop = requireCrop(
      crop,
      ({ BeStealCropInfo }) => BeStealCropInfo.StealState === ErrandState.UnderWay,
    );
    const thief = getPlayerDirectory(players).find(robbedCrop.BeStealCropInfo.StealPlayerId);
    if (!thief || thief.id === id || owner.id === id) throw new RequestError(Code.IllegalParameter);
    payEnergy(player, tables.LandMeatConfigData.getField(1, "energyCost") ?? 0);
    const fight = fightDuel(AppConst.FarmStealType, record, thief.record);
    if (!fight.isWon) return createFightResponse(fight);

    endTheft(players, robbedCrop, self, owner);
    const log = { at: clock.now(), crop: robbedCrop, master: owner, StealNick: thief.name };
    writeLog(players, farm, { ...log, type: FarmLog.ThiefDrivenByOther, actor: self });
    writeLog(players, ownFarm, { ...log, type: FarmLog.DroveThief, actor: thief });
    for (const changed of [farm, ownFarm]) saveFarm(players, changed);
    if (owner.player) notifyTerritory(owner.player, [DomainDataUpdateType.FarmCrop]);
    const pest = robbedCrop.CropEvents.values()
      .map(({ EventId }) => getEventRow(EventId))
      .at(-1);
    return { ...createFightResponse(fight), Rewards: give(record, parseItems(pest?.helpRewards ?? [])) };
  },
};
