import { clock } from "#engine/clock";
import { TIME_ONE_DAY_SEC, TIME_ONE_HOUR_MSEC } from "#scripts/client_core/time/time_const";
import {
  BBQ_state,
  DomainDataUpdateType,
  DomainReportType,
  getBBQFightType,
} from "#scripts/game_data/rules/territory_rules";
import { AppConst } from "#scripts/protocol/app_const";
import { seconds } from "../days";
import { fightDuel } from "../fights/arranged_fights";
import { isInhabitant, type Person, personOf, playerDirectory } from "../inhabitants/player_directory";
import { pickRandomWith, type RandomSource, seededRandom } from "../inhabitants/seeded_random";
import type { Player } from "../player";
import { pickByWeight } from "../random";
import { assignLiege, liegeOf, readBonds, vassalsOf } from "./territory_bonds";
import { grillOf, grillState, ownBarbecueState, takeGrill } from "./territory_grills";
import { editHome, openParts, readHome } from "./territory_homes";
import { notifyTerritory, reportTo } from "./territory_news";

/*
 * Visits of inhabitants to the players' camps, even while the players are away, so that something has
 * happened when they return. A player can make up for each visit with one fight.
 */

/** Length of a time span in milliseconds. There is one visit in each span. */
const SPAN_MS = 4 * TIME_ONE_HOUR_MSEC;
/** Maximum number of visits after a long absence. Older ones are dropped. */
const MAX_VISITS = 3;
/** Seconds for which inhabitants take nothing from a new player, and for which a vassal stays at least. */
const PROTECTION_SECONDS = 3 * TIME_ONE_DAY_SEC;
/** The visitor is chosen from this many inhabitants. */
const CALLER_COUNT = 8;

/** Purposes of a visit, with their probabilities. Some visitors find nothing to do. */
const plans: readonly [likely: number, call: (player: Player, caller: Person, at: number) => void][] = [
  [0.5, sitAtGrill],
  [0.2, robBarbecue],
  [0.15, conquerPlayer],
  [0.15, leaveLiege],
];

export function receiveVisitors(player: Player) {
  const { players, id } = player;
  const now = clock.now();
  const last = readHome(players, id)?.visitedUntil;
  if (last === undefined) {
    editHome(player);
    return;
  }
  const first = Math.max(Math.floor(last / SPAN_MS), Math.floor(now / SPAN_MS) - MAX_VISITS + 1);
  for (let period = first; period * SPAN_MS <= now; period++) {
    const random = seededRandom("caller", id, period);
    const at = (period + random()) * SPAN_MS;
    if (at <= last || at > now) continue;
    editHome(player).visitedUntil = at;
    // Stop after one visit: it may lead to a fight, which takes some time. The next check handles the next
    // visit.
    visit(player, random, at);
    return;
  }
}

function visit(player: Player, random: RandomSource, at: number) {
  const people = playerDirectory(player.players);
  const { power } = personOf(player);
  const caller = pickRandomWith(random, people.around(power, CALLER_COUNT, at));
  const [, act] = pickByWeight(plans, ([likely]) => likely, random);
  act(player, caller, at);
}

const isSettled = ({ players, id }: Player) =>
  seconds() - (readHome(players, id)?.opened ?? seconds()) > PROTECTION_SECONDS;

function sitAtGrill(player: Player, caller: Person) {
  const { players } = player;
  const owner = personOf(player);
  if (grillState(players, owner, grillOf(players, owner)) !== BBQ_state.unoccupied) return;
  takeGrill(players, owner, caller);
  notifyTerritory(player, [DomainDataUpdateType.BBQ]);
}

function robBarbecue(player: Player, caller: Person, at: number) {
  const { players, id, record } = player;
  const barbecue = Object.values(readHome(players, id)?.stakes ?? {}).find(
    (each) => ownBarbecueState(each) === BBQ_state.occupied,
  );
  const owner = barbecue && playerDirectory(players).find(barbecue.owner);
  if (!owner || !isSettled(player)) return;
  const lineups = getBBQFightType(barbecue.type);
  const fight = fightDuel(AppConst.DomainFight, caller.record, record, { lineups });
  if (fight.isWon) takeGrill(players, owner, caller);
  const { BBQRobbed, BBQDefended } = DomainReportType;
  reportTo(player, fight.isWon ? BBQRobbed : BBQDefended, caller.id, { at, fight });
}

function conquerPlayer(player: Player, caller: Person, at: number) {
  const { players, id, record } = player;
  const self = personOf(player);
  if (!isSettled(player) || !openParts(self)[2] || liegeOf(players, id)) return;
  const fight = fightDuel(AppConst.DomainFight, caller.record, record);
  if (fight.isWon) assignLiege(players, self, caller.id);
  const { Conquered, Repelled } = DomainReportType;
  reportTo(player, fight.isWon ? Conquered : Repelled, caller.id, { at, fight });
}

/** Frees an inhabitant who has been the player's vassal for some days. */
function leaveLiege(player: Player, _caller: Person, at: number) {
  const bonds = readBonds(player.players);
  const vassal = vassalsOf(player.players, player.id).find(
    (each) => isInhabitant(each.id) && seconds() - bonds[each.id].since > PROTECTION_SECONDS,
  );
  if (!vassal) return;
  assignLiege(player.players, vassal, 0);
  reportTo(player, DomainReportType.VassalLost, vassal.id, { at });
}
