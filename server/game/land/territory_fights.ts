import {
  BBQ_state,
  bbqFightType,
  DomainReportType,
  TerritorySubFuncType,
} from "#scripts/game_data/rules/territory_rules";
import { AppConst } from "#scripts/protocol/app_const";
import { give } from "../bag";
import { type Duel, fightDuel } from "../fights/arranged_fights";
import type { Handlers } from "../handler";
import { type Person, peopleOf, personOf } from "../inhabitants/people";
import { GEM } from "../items";
import type { Player } from "../player";
import { Code, Refusal, whole } from "../refusal";
import { tables } from "../tables";
import { bind, hasRoom, liegeOf } from "./territory_bonds";
import { grillOf, grillState, stakeState, takeGrill } from "./territory_grills";
import { checkUnlocked, isProtected, payEnergy, seeHome } from "./territory_homes";
import { reportTo, tellOwner } from "./territory_news";

const { DomainFight } = AppConst;

const vassalRules = () => tables.LandVassalConfigData.getOne(1);
const barbecueRules = () => tables.LandMeatConfigData.getOne(1);

/** Fields of the response to a fight. A lost one has a code of its own, but also a report. */
export const answerOf = ({ isWon, FightInfo, PlayerInfo, TargetInfo }: Duel) => ({
  Code: isWon ? Code.Ok : Code.FightLost,
  DownloadUrl: "",
  ...{ PlayerInfo, TargetInfo, FightInfo },
});

function opponent({ players, id }: Player, claim: unknown): Person {
  const person = peopleOf(players).find(whole(claim));
  if (!person) throw new Refusal(Code.LandHasChanged);
  if (person.id === id) throw new Refusal(Code.AgainstYourself);
  return person;
}

/** Sends the attacked player a report of the fight. */
function tellOpponent(
  { player }: Person,
  by: Player,
  fight: Duel,
  won: DomainReportType,
  lost: DomainReportType,
) {
  if (player) reportTo(player, fight.isWon ? won : lost, by.id, { fight });
}

/** Fights for a vassal, or for the player's own freedom. */
function fightFor(player: Player, target: Person, cost = vassalRules()?.energyCost ?? 0) {
  payEnergy(player, cost);
  return fightDuel(DomainFight, player.record, target.record);
}

/** Takes a vassal by beating `target`: the vassal or their liege. Throws if that isn't possible now. */
function conquer(player: Player, vassal: Person, target: Person) {
  const { players, id } = player;
  if (vassal.id === liegeOf(players, id)) throw new Refusal(Code.WrongLiege);
  if (isProtected(players, vassal)) throw new Refusal(Code.LandClosed);
  if (!hasRoom(players, id)) throw new Refusal(Code.VassalsFull);
  const fight = fightFor(player, target);
  if (fight.isWon) bind(players, vassal, id);
  return fight;
}

export const handlers: Handlers = {
  DomainConquer(player, { PlayerUid }) {
    checkUnlocked(player, TerritorySubFuncType.Liege);
    const target = opponent(player, PlayerUid);
    if (liegeOf(player.players, target.id)) throw new Refusal(Code.HasLiege);
    const fight = conquer(player, target, target);
    tellOpponent(target, player, fight, DomainReportType.Conquered, DomainReportType.Repelled);
    return answerOf(fight);
  },

  DomainConquerMaster(player, { PlayerUid, MasterUid }) {
    checkUnlocked(player, TerritorySubFuncType.Liege);
    const vassal = opponent(player, PlayerUid);
    const liege = opponent(player, MasterUid);
    if (liegeOf(player.players, vassal.id) !== liege.id) throw new Refusal(Code.LandHasChanged);
    const fight = conquer(player, vassal, liege);
    tellOpponent(liege, player, fight, DomainReportType.VassalLost, DomainReportType.Repelled);
    if (fight.isWon && vassal.player)
      reportTo(vassal.player, DomainReportType.Conquered, player.id, { fight });
    return answerOf(fight);
  },

  DomainRevolt(player) {
    const { players, id } = player;
    const liege = peopleOf(players).find(liegeOf(players, id));
    if (!liege) throw new Refusal(Code.NoLiege);
    const fight = fightFor(player, liege);
    if (fight.isWon) bind(players, personOf(player), 0);
    tellOpponent(liege, player, fight, DomainReportType.VassalLost, DomainReportType.Repelled);
    return answerOf(fight);
  },

  DomainHelpRelease(player, { SlaveUid, SlaveMasterUid }) {
    checkUnlocked(player, TerritorySubFuncType.Liege);
    const vassal = opponent(player, SlaveUid);
    const liege = opponent(player, SlaveMasterUid);
    if (liegeOf(player.players, vassal.id) !== liege.id) throw new Refusal(Code.LandHasChanged);
    const fight = fightFor(player, liege, vassalRules()?.energyCostHelp);
    tellOpponent(liege, player, fight, DomainReportType.VassalLost, DomainReportType.Repelled);
    if (!fight.isWon) return answerOf(fight);
    bind(player.players, vassal, 0);
    if (vassal.player) reportTo(vassal.player, DomainReportType.Rescued, player.id, { fight });
    return {
      ...answerOf(fight),
      Rewards: give(player.record, [{ itemId: GEM, count: vassalRules()?.helpReward ?? 0 }]),
    };
  },

  DomainBBQOccupy(player, { PlayerUid, Occupant }) {
    checkUnlocked(player, TerritorySubFuncType.BBQ);
    const { players, id, record } = player;
    const people = peopleOf(players);
    const owner = people.find(whole(PlayerUid));
    const grill = owner && grillOf(players, owner);
    if (!grill) throw new Refusal(Code.LandHasChanged);
    const state = grillState(players, owner, grill);
    const isThere = state === BBQ_state.unoccupied || state === BBQ_state.occupied;
    if (!isThere || grill.holder !== whole(Occupant ?? 0)) throw new Refusal(Code.LandHasChanged);
    const held = seeHome(players, id)?.stakes[grill.type];
    if (held && stakeState(held) !== BBQ_state.robbed) throw new Refusal(Code.SameBarbecue);

    const cost = barbecueRules()?.energyCost ?? 0;
    const holder = people.find(grill.holder);
    if (!holder) {
      payEnergy(player, cost);
      takeGrill(players, owner, personOf(player));
      tellOwner(player, owner.id);
      return;
    }
    // Owners may always drive guests away from their own land.
    if (owner.id !== id && isProtected(players, holder)) throw new Refusal(Code.LandClosed);
    payEnergy(player, cost);
    const fight = fightDuel(DomainFight, record, holder.record, { lineups: bbqFightType(grill.type) });
    if (fight.isWon) {
      takeGrill(players, owner, personOf(player));
      if (holder.id !== owner.id) tellOwner(player, owner.id);
    }
    tellOpponent(holder, player, fight, DomainReportType.BBQRobbed, DomainReportType.BBQDefended);
    return answerOf(fight);
  },
};
