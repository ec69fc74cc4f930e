import { clock } from "#engine/clock";
import { Errand, FarmLog, stealObstacle } from "#scripts/game_data/rules/farm_rules";
import { DomainDataUpdateType } from "#scripts/game_data/rules/territory_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import { AppConst } from "#scripts/protocol/app_const";
import { give } from "../bag";
import { fightDuel } from "../fights/arranged_fights";
import type { Handlers } from "../handler";
import { type Person, peopleOf, personOf } from "../inhabitants/people";
import { answerOf } from "../land/territory_fights";
import { payEnergy } from "../land/territory_homes";
import { tell } from "../land/territory_news";
import type { Player } from "../player";
import type { Players } from "../players";
import { Code, Refusal } from "../refusal";
import { tables } from "../tables";
import { type Crop, cropRow, eventRow } from "./farm_crops";
import { farmOf, keepFarm } from "./farm_land";
import { beginTheft } from "./farm_life";
import { writeLog } from "./farm_logs";
import { foundCrop, imageOf, isRipe, type Visit, visitCrop } from "./farm_visits";

/** Starts a theft. While it lasts, the owner may harvest, and others may drive the thief away. */
export function steal(player: Player, { self, owner, farm, own, crop }: Visit) {
  const ripe = foundCrop(crop, isRipe);
  const now = clock.now();
  const obstacle = stealObstacle(tables, own.StealCrop, ripe, now);
  if (obstacle === "otherThief") throw new Refusal(Code.OpponentBusy);
  if (obstacle) throw new Refusal(obstacle === "bare" ? Code.LandHasChanged : Code.Wait);
  beginTheft(ripe, self, own.StealCrop.StealCount, now);
  Object.assign(own.StealCrop, {
    ...{ StealState: Errand.UnderWay, StealStartTime: now, MasterId: owner.id },
    ...{ StealCropId: ripe.CropId, StealCropUId: ripe.CropUid },
  });
  for (const changed of [farm, own]) keepFarm(player.players, changed);
  if (owner.player) tell(owner.player, [DomainDataUpdateType.FarmCrop]);
  return { FarmData: imageOf(own), MasterFarmData: imageOf(farm) };
}

/** Ends the theft that is under way. The thief gets nothing. */
export function releaseThief(players: Players, crop: Crop, by: Person, owner: Person) {
  const { BeStealCropInfo } = crop;
  const thief = BeStealCropInfo.StealState
    ? peopleOf(players).find(BeStealCropInfo.StealPlayerId)
    : undefined;
  BeStealCropInfo.StealState = Errand.None;
  if (!thief?.player) return;
  const farm = farmOf(players, thief);
  farm.StealCrop.StealState = Errand.None;
  writeLog(players, farm, { type: FarmLog.DrivenAway, at: clock.now(), crop, by, master: owner });
  keepFarm(players, farm);
  tell(thief.player, [DomainDataUpdateType.FarmCrop]);
}

export const handlers: Handlers = {
  DomainFarmCropStealTake(player) {
    const { players, record } = player;
    const farm = farmOf(players, personOf(player));
    const { StealCrop } = farm;
    // As with help, clients request this by themselves.
    if (StealCrop.StealState !== Errand.Done) throw new Refusal(Code.NotServed);
    const [{ itemId }] = parseItems(cropRow(StealCrop.StealCropId)?.rRewards ?? []);
    StealCrop.StealState = Errand.None;
    keepFarm(players, farm);
    return { FarmData: imageOf(farm), Rewards: give(record, [{ itemId, count: 1 }]) };
  },

  /** Drives a thief away from another player's crop. It pays like any other pest. */
  DomainFarmCropHelpSteal(player, { CropUid, TarPlayerId }) {
    const { players, id, record } = player;
    const { self, owner, farm, own, crop } = visitCrop(player, TarPlayerId, CropUid);
    const watched = foundCrop(crop, ({ BeStealCropInfo }) => BeStealCropInfo.StealState === Errand.UnderWay);
    const thief = peopleOf(players).find(watched.BeStealCropInfo.StealPlayerId);
    if (!thief || thief.id === id || owner.id === id) throw new Refusal(Code.IllegalParameter);
    payEnergy(player, tables.LandMeatConfigData.getField(1, "energyCost") ?? 0);
    const fight = fightDuel(AppConst.FarmStealType, record, thief.record);
    if (!fight.isWon) return answerOf(fight);

    releaseThief(players, watched, self, owner);
    const log = { at: clock.now(), crop: watched, master: owner, StealNick: thief.name };
    writeLog(players, farm, { ...log, type: FarmLog.ThiefDrivenByOther, by: self });
    writeLog(players, own, { ...log, type: FarmLog.DroveThief, by: thief });
    for (const changed of [farm, own]) keepFarm(players, changed);
    if (owner.player) tell(owner.player, [DomainDataUpdateType.FarmCrop]);
    const pest = watched.CropEvents.values()
      .map(({ EventId }) => eventRow(EventId))
      .at(-1);
    return { ...answerOf(fight), Rewards: give(record, parseItems(pest?.helpRewards ?? [])) };
  },
};
