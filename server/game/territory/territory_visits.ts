import { clock } from "#engine/clock";
import { TIME_ONE_DAY_SEC, TIME_ONE_HOUR_MSEC } from "#scripts/client_core/time/time_const";
import {
  BBQ_state,
  DomainDataUpdateType,
  DomainReportType,
  getBBQFightType,
} from "#scripts/game_data/rules/territory_rules";
import { AppConst } from "#scripts/protocol/app_const";
import { getNowInSeconds } from "../days";
import { fightDuel } from "../fights/arranged_fights";
import { getPlayerDirectory, isInhabitant, type Person, toPerson } from "../inhabitants/player_directory";
import { createSeededRandom, pickRandomWith, type RandomSource } from "../inhabitants/seeded_random";
import type { Player } from "../player";
import { pickByWeight } from "../random";
import { assignLiege, getLiegeId, getVassals, readBonds } from "./territory_bonds";
import { getGrill, getGrillState, getOwnBarbecueState, takeGrill } from "./territory_grills";
import { editHome, getOpenParts, readHome } from "./territory_homes";
import { addReport, notifyTerritory } from "./territory_news";

/*
 * Visits of inhabitants to the players' camps, even while the players are away, so that something has
 * happened when they return. A player can make up for each visit with one fight.
 */

/** Length of a time span in milliseconds. There is one visit in each span. */
const VISIT_PERIOD_MS = 4 * TIME_ONE_HOUR_MSEC;
/** Maximum number of visits after a long absence. Older ones are dropped. */
const MAX_VISITS = 3;
/**
 * Seconds for which inhabitants don't attack a new player, and for which an inhabitant stays a vassal before
 * leaving.
 */
const PROTECTION_SECONDS = 3 * TIME_ONE_DAY_SEC;
/** Number of inhabitants from which the visitor is chosen. */
const VISITOR_CANDIDATES = 8;

/** Purposes of a visit, with their probabilities. Some visitors find nothing to do. */
const visitPlans: readonly [likely: number, call: (player: Player, visitor: Person, at: number) => void][] = [
  [0.5, occupyGrill],
  [0.2, robBarbecue],
  [0.15, conquerPlayer],
  [0.15, leaveLiege],
];

export function receiveVisitors(player: Player) {
  const { players, id } = player;
  const now = clock.now();
  const visitedUntil = readHome(players, id)?.visitedUntil;
  if (visitedUntil === undefined) {
    editHome(player);
    return;
  }
  const firstPeriod = Math.max(
    Math.floor(visitedUntil / VISIT_PERIOD_MS),
    Math.floor(now / VISIT_PERIOD_MS) - MAX_VISITS + 1,
  );
  for (let period = firstPeriod; period * VISIT_PERIOD_MS <= now; period++) {
    const random = createSeededRandom("caller", id, period);
    const at = (period + random()) * VISIT_PERIOD_MS;
    if (at <= visitedUntil || at > now) continue;
    editHome(player).visitedUntil = at;
    // Stop after one visit: it may lead to a fight, which takes some time. The next check handles the next
    // visit.
    visit(player, random, at);
    return;
  }
}

function visit(player: Player, random: RandomSource, at: number) {
  const people = getPlayerDirectory(player.players);
  const { power } = toPerson(player);
  const visitor = pickRandomWith(random, people.selectInhabitantsNear(power, VISITOR_CANDIDATES, at));
  const [, act] = pickByWeight(visitPlans, ([likely]) => likely, random);
  act(player, visitor, at);
}

const isPastProtection = ({ players, id }: Player) =>
  getNowInSeconds() - (readHome(players, id)?.opened ?? getNowInSeconds()) > PROTECTION_SECONDS;

function occupyGrill(player: Player, visitor: Person) {
  const { players } = player;
  const owner = toPerson(player);
  if (getGrillState(players, owner, getGrill(players, owner)) !== BBQ_state.unoccupied) return;
  takeGrill(players, owner, visitor);
  notifyTerritory(player, [DomainDataUpdateType.BBQ]);
}

function robBarbecue(player: Player, visitor: Person, at: number) {
  const { players, id, record } = player;
  const barbecue = Object.values(readHome(players, id)?.stakes ?? {}).find(
    (each) => getOwnBarbecueState(each) === BBQ_state.occupied,
  );
  const owner = barbecue && getPlayerDirectory(players).find(barbecue.owner);
  if (!owner || !isPastProtection(player)) return;
  const lineupKind = getBBQFightType(barbecue.type);
  const fight = fightDuel(AppConst.DomainFight, visitor.record, record, { lineupKind });
  if (fight.isWon) takeGrill(players, owner, visitor);
  const { BBQRobbed, BBQDefended } = DomainReportType;
  addReport(player, fight.isWon ? BBQRobbed : BBQDefended, visitor.id, { at, fight });
}

function conquerPlayer(player: Player, visitor: Person, at: number) {
  const { players, id, record } = player;
  const self = toPerson(player);
  if (!isPastProtection(player) || !getOpenParts(self)[2] || getLiegeId(players, id)) return;
  const fight = fightDuel(AppConst.DomainFight, visitor.record, record);
  if (fight.isWon) assignLiege(players, self, visitor.id);
  const { Conquered, Repelled } = DomainReportType;
  addReport(player, fight.isWon ? Conquered : Repelled, visitor.id, { at, fight });
}

/** Frees an inhabitant who has been the player's vassal for some days. */
function leaveLiege(player: Player, _visitor: Person, at: number) {
  const bonds = readBonds(player.players);
  const vassal = getVassals(player.players, player.id).find(
    (each) => isInhabitant(each.id) && getNowInSeconds() - bonds[each.id].since > PROTECTION_SECONDS,
  );
  if (!vassal) return;
  assignLiege(player.players, vassal, 0);
  addReport(player, DomainReportType.VassalLost, vassal.id, { at });
}
