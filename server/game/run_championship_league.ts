import type { GamePlayer } from "#scripts/entity/game_player";
import { isRunning } from "#scripts/game_data/rules/event_times";
import { AppConst } from "#scripts/protocol/app_const";
import { seconds } from "./days";
import { eventMoment } from "./event_times";
import { diceOf, shuffleWith } from "./inhabitants/dice";
import { type Person, peopleOf } from "./inhabitants/people";
import { lineupOf } from "./lineups";
import type { Player } from "./player";
import type { Players } from "./players";
import { tables } from "./tables";
import { wingsOf } from "./wings";

/*
 * The divisions of the run championship. In each of them some inhabitants run beside the players. How far they have
 * come is reckoned from the time, so nothing of them is stored.
 */

/** One player's season. */
export interface RunSeason {
  season: number;
  division: number;
  score: number;
  /** When the score changed last, in seconds. */
  scoredAt: number;
}

export interface Runner {
  person: Person;
  score: number;
  scoredAt: number;
}

const [event] = tables.ActivityConfigData.getCfgsByType("RunChampionships") ?? [];
const SEASON = 60 * event.RunTime;
const PERIOD = SEASON + 60 * event.RestTime;

/** Inhabitants run so often in a season; nobody waits at the start. */
const RUNS = 12;
/** The better half of a score is strength, the rest is the day. */
const STRENGTH = 0.6;

/** Where the championship stands; `season` is 0 before the first one. */
export function seasonNow(record: GamePlayer) {
  const moment = eventMoment(record, event);
  return { isOn: isRunning(moment), season: moment.loopNum, begin: moment.loopStart };
}

export function divisionRow(division: number) {
  const row = tables.ChampionSegmentConfigData.getOne(division);
  if (!row) throw new Error(`There is no division ${division}.`);
  return row;
}

/** Everybody in a division, the best first; once the season is over, as they stood at its end. */
export function standings(player: Player, { season, division }: Pick<RunSeason, "season" | "division">) {
  const { record, players } = player;
  const now = seasonNow(record);
  const begin = now.begin - (now.season - season) * PERIOD;
  const at = Math.min(seconds(), begin + SEASON);
  const runners = [
    ...playersIn(players, season, division),
    ...inhabitantsIn(players, division, season, begin, at),
  ];
  return runners.sort((a, b) => b.score - a.score || a.scoredAt - b.scoredAt);
}

function playersIn(players: Players, season: number, division: number): Runner[] {
  const people = peopleOf(players);
  return players.all().flatMap(({ id, notes }) => {
    const { now, past } = notes.runs ?? {};
    const own = [now, past].find((run) => run?.season === season && run.division === division);
    const person = own && people.find(id);
    return person ? [{ person, score: own.score, scoredAt: own.scoredAt }] : [];
  });
}

function inhabitantsIn(
  players: Players,
  division: number,
  season: number,
  begin: number,
  at: number,
): Runner[] {
  const { RobotNum, RobotScoreRandom } = divisionRow(division);
  const [low, high] = RobotScoreRandom;
  const all = peopleOf(players)
    .everybody()
    .filter(({ player }) => !player)
    .sort((a, b) => a.id - b.id);
  const chosen = shuffleWith(diceOf("run championship", season, division), all).slice(0, RobotNum);
  // Everybody grows, but the order among them stays.
  chosen.sort((a, b) => a.power - b.power);
  return chosen.map((person, place) => {
    const dice = diceOf("run", season, person.id);
    const strength = chosen.length > 1 ? place / (chosen.length - 1) : 1;
    const best = low + (high - low) * (STRENGTH * strength + (1 - STRENGTH) * dice());
    // Each has hours of his own.
    const done = ((at - begin) / SEASON) * (RUNS - 1) + dice();
    const runs = Math.min(RUNS, 1 + Math.floor(done));
    const scoredAt = Math.max(begin, Math.round(at - ((done % 1) * SEASON) / (RUNS - 1)));
    return { person, score: Math.round(best * (0.3 + (0.7 * runs) / RUNS)), scoredAt };
  });
}

/** The list as clients read it. */
export const runnerEntries = (runners: readonly Runner[]) =>
  Object.fromEntries(
    runners.map((runner, place) => [place + 1, entryOf(runner, runner.person.record.ChampionMgr.BlopId)]),
  );

/** `shown` is the gloop that the player has chosen for the podium, if any. */
export function entryOf({ person, score, scoredAt }: Runner, shown: number) {
  const { record } = person;
  const { StringPropMgr, DecorateManager, MountMgr, GloopManager, ServerId } = record;
  const gloop = shown || lineupOf(record, AppConst.MainFieldType).find(Boolean) || 0;
  const { WingGroupId, SeniorWingId } = wingsOf(record, gloop);
  return [
    score,
    scoredAt,
    person.id,
    StringPropMgr.image_url,
    person.name,
    gloop,
    ServerId,
    // Inhabitants are people, with cards of their own.
    0,
    StringPropMgr.gloop_image,
    DecorateManager.UsingAvatar,
    WingGroupId,
    GloopManager.get(gloop)?.FashionId ?? 0,
    MountMgr.BattleMountId,
    SeniorWingId,
  ];
}
