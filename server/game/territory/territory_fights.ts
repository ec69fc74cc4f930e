import {
  BBQ_state,
  DomainReportType,
  getBBQFightType,
  TerritorySubFuncType,
} from "#scripts/game_data/rules/territory_rules";
import { AppConst } from "#scripts/protocol/app_const";
import { give } from "../bag";
import { type Duel, fightDuel } from "../fights/arranged_fights";
import type { Handlers } from "../handler";
import { getPlayerDirectory, type Person, toPerson } from "../inhabitants/player_directory";
import { GEM_ID } from "../items";
import type { Player } from "../player";
import { Code, RequestError, requireInteger } from "../request_error";
import { tables } from "../tables";
import { assignLiege, canTakeVassal, getLiegeId } from "./territory_bonds";
import { getGrill, getGrillState, getOwnBarbecueState, takeGrill } from "./territory_grills";
import { isProtected, payEnergy, readHome, requireUnlocked } from "./territory_homes";
import { addReport, notifyGrillOwner } from "./territory_news";

const { DomainFight } = AppConst;

const getVassalRow = () => tables.LandVassalConfigData.getOne(1);
const getBarbecueRow = () => tables.LandMeatConfigData.getOne(1);

/**
 * Returns the fields of the response to a fight. A defeat has an error code, but its response also contains a
 * replay.
 */
export const createFightResponse = ({ isWon, FightInfo, PlayerInfo, TargetInfo }: Duel) => ({
  Code: isWon ? Code.Ok : Code.FightLost,
  DownloadUrl: "",
  PlayerInfo,
  TargetInfo,
  FightInfo,
});

function requireOpponent({ players, id }: Player, value: unknown): Person {
  const person = getPlayerDirectory(players).find(requireInteger(value));
  if (!person) throw new RequestError(Code.LandHasChanged);
  if (person.id === id) throw new RequestError(Code.AgainstYourself);
  return person;
}

/**
 * Adds a report of the fight for the attacked player, of the type `won` if the attacker has won, otherwise
 * `lost`.
 */
function notifyOpponent(
  { player }: Person,
  attacker: Player,
  fight: Duel,
  won: DomainReportType,
  lost: DomainReportType,
) {
  if (player) addReport(player, fight.isWon ? won : lost, attacker.id, { fight });
}

/** Starts a fight to win or free a vassal, or for the player's own freedom. It costs energy. */
function startVassalFight(player: Player, target: Person, cost = getVassalRow()?.energyCost ?? 0) {
  payEnergy(player, cost);
  return fightDuel(DomainFight, player.record, target.record);
}

/** Takes a vassal by beating `target`: the vassal or their liege. Throws if that isn't possible now. */
function takeVassal(player: Player, vassal: Person, target: Person) {
  const { players, id } = player;
  if (vassal.id === getLiegeId(players, id)) throw new RequestError(Code.WrongLiege);
  if (isProtected(players, vassal)) throw new RequestError(Code.LandClosed);
  if (!canTakeVassal(players, id)) throw new RequestError(Code.VassalsFull);
  const fight = startVassalFight(player, target);
  if (fight.isWon) assignLiege(players, vassal, id);
  return fight;
}

export const handlers: Handlers = {
  DomainConquer(player, { PlayerUid }) {
    requireUnlocked(player, TerritorySubFuncType.Liege);
    const target = requireOpponent(player, PlayerUid);
    if (getLiegeId(player.players, target.id)) throw new RequestError(Code.HasLiege);
    const fight = takeVassal(player, target, target);
    notifyOpponent(target, player, fight, DomainReportType.Conquered, DomainReportType.Repelled);
    return createFightResponse(fight);
  },

  DomainConquerMaster(player, { PlayerUid, MasterUid }) {
    requireUnlocked(player, TerritorySubFuncType.Liege);
    const vassal = requireOpponent(player, PlayerUid);
    const liege = requireOpponent(player, MasterUid);
    if (getLiegeId(player.players, vassal.id) !== liege.id) throw new RequestError(Code.LandHasChanged);
    const fight = takeVassal(player, vassal, liege);
    notifyOpponent(liege, player, fight, DomainReportType.VassalLost, DomainReportType.Repelled);
    if (fight.isWon && vassal.player)
      addReport(vassal.player, DomainReportType.Conquered, player.id, { fight });
    return createFightResponse(fight);
  },

  DomainRevolt(player) {
    const { players, id } = player;
    const liege = getPlayerDirectory(players).find(getLiegeId(players, id));
    if (!liege) throw new RequestError(Code.NoLiege);
    const fight = startVassalFight(player, liege);
    if (fight.isWon) assignLiege(players, toPerson(player), 0);
    notifyOpponent(liege, player, fight, DomainReportType.VassalLost, DomainReportType.Repelled);
    return createFightResponse(fight);
  },

  DomainHelpRelease(player, { SlaveUid, SlaveMasterUid }) {
    requireUnlocked(player, TerritorySubFuncType.Liege);
    const vassal = requireOpponent(player, SlaveUid);
    const liege = requireOpponent(player, SlaveMasterUid);
    if (getLiegeId(player.players, vassal.id) !== liege.id) throw new RequestError(Code.LandHasChanged);
    const fight = startVassalFight(player, liege, getVassalRow()?.energyCostHelp);
    notifyOpponent(liege, player, fight, DomainReportType.VassalLost, DomainReportType.Repelled);
    if (!fight.isWon) return createFightResponse(fight);
    assignLiege(player.players, vassal, 0);
    if (vassal.player) addReport(vassal.player, DomainReportType.Rescued, player.id, { fight });
    return {
      ...createFightResponse(fight),
      Rewards: give(player.record, [{ itemId: GEM_ID, count: getVassalRow()?.helpReward ?? 0 }]),
    };
  },

  DomainBBQOccupy(player, { PlayerUid, Occupant }) {
    requireUnlocked(player, TerritorySubFuncType.BBQ);
    const { players, id, record } = player;
    const people = getPlayerDirectory(players);
    const owner = people.find(requireInteger(PlayerUid));
    const grill = owner && getGrill(players, owner);
    if (!grill) throw new RequestError(Code.LandHasChanged);
    const state = getGrillState(players, owner, grill);
    const isAvailable = state === BBQ_state.unoccupied || state === BBQ_state.occupied;
    if (!isAvailable || grill.holder !== requireInteger(Occupant ?? 0))
      throw new RequestError(Code.LandHasChanged);
    const ownBarbecue = readHome(players, id)?.stakes[grill.type];
    if (ownBarbecue && getOwnBarbecueState(ownBarbecue) !== BBQ_state.robbed)
      throw new RequestError(Code.SameBarbecue);

    const cost = getBarbecueRow()?.energyCost ?? 0;
    const holder = people.find(grill.holder);
    if (!holder) {
      payEnergy(player, cost);
      takeGrill(players, owner, toPerson(player));
      notifyGrillOwner(player, owner.id);
      return;
    }
    // Owners may always drive guests away from their own camp.
    if (owner.id !== id && isProtected(players, holder)) throw new RequestError(Code.LandClosed);
    payEnergy(player, cost);
    const fight = fightDuel(DomainFight, record, holder.record, { lineupKind: getBBQFightType(grill.type) });
    if (fight.isWon) {
      takeGrill(players, owner, toPerson(player));
      if (holder.id !== owner.id) notifyGrillOwner(player, owner.id);
    }
    notifyOpponent(holder, player, fight, DomainReportType.BBQRobbed, DomainReportType.BBQDefended);
    return createFightResponse(fight);
  },
};
