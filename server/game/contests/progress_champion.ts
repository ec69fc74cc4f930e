import { TIME_ONE_MIN_SEC } from "#scripts/client_core/time/time_const";
import type { GamePlayer } from "#scripts/entity/game_player";
import { fightingPower } from "#scripts/game_data/rules/fighting_power";
import { parseItems } from "#scripts/game_data/tables/items";
import { isAmong } from "#scripts/game_data/tables/places";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { AppConst } from "#scripts/protocol/app_const";
import { give } from "../bag";
import { seconds } from "../days";
import { eventTimes } from "../events/event_times";
import type { Handlers } from "../handler";
import { diceOf } from "../inhabitants/dice";
import { peopleOf } from "../inhabitants/people";
import { sendMail } from "../mail";
import type { Player } from "../player";
import { Code, Refusal } from "../refusal";
import { tables } from "../tables";
import { isUnlocked } from "../unlocks";
import { byScore, chooseGloop, placeIn, type Runner, runnersImage } from "./championship_league";

/** A player's round. Inhabitants who were about as strong when it began race with him. */
interface ProgressRound {
  group: number;
  round: number;
  division: number;
  rivals: number[];
  /** How many stages of the main line the player had passed. */
  begun: number;
  /** The furthest stage of the round, and since when, in seconds. */
  stage: number;
  at: number;
}

declare module "../player" {
  interface Notes {
    progress?: ProgressRound;
  }
}

const UNLOCK = "progressChampion";
/** Row of `GlobalConfigData`: whether the event is held at all. */
const SWITCH = 8000003;
const CLAIMED = 1;
/** Rivals begin up to so many stages before or behind the player. */
const SPREAD = 20;

const rounds = Object.values(tables.ProgressChampionConfigData.getAll()).sort((a, b) => a.ID - b.ID);
const divisions = tables.ProgressChampionSegmentConfigData;
const firstDivision = Math.min(...Object.keys(divisions.getAll()).map(Number));
const prizes = Object.values(tables.ProgressChampionRewardsConfigData.getAll()).sort((a, b) => a.ID - b.ID);
const mainLine = tables.FieldStateData.findConfigsByType(AppConst.MainFieldType).map(({ ID }) => ID);

type RoundRow = TableRow<"ProgressChampionConfigData">;

/** When a round begins and ends for the player. */
function timesOf(record: GamePlayer, row: RoundRow) {
  const { startTs: begin = 0, duration = 0 } = eventTimes(record, row);
  return { begin, end: begin + duration };
}

const roundRow = ({ group, round }: Pick<ProgressRound, "group" | "round">) =>
  rounds.find(({ ActGroup, ActRound }) => ActGroup === group && ActRound === round) as RoundRow;

/** The round that runs, or the pause after it. */
function currentRow(record: GamePlayer) {
  return rounds.find((row) => seconds() <= timesOf(record, row).end + row.RestTime * TIME_ONE_MIN_SEC);
}

export function settle(player: Player) {
  const { record, notes } = player;
  if (!tables.GlobalConfigData.getInt(SWITCH) || !isUnlocked(record, UNLOCK)) return;
  const row = currentRow(record);
  const own = notes.progress;
  if (own && (row?.ActGroup !== own.group || row.ActRound !== own.round)) payLeftover(player, own);
  if (row && (row.ActGroup !== own?.group || row.ActRound !== own.round)) begin(player, row);
  const now = notes.progress;
  if (!now || now.stage === record.MaxProgress || seconds() > timesOf(record, roundRow(now)).end) return;
  Object.assign(now, { stage: record.MaxProgress, at: seconds() });
}

function begin(player: Player, row: RoundRow) {
  const { record, notes, players } = player;
  const division = nextDivision(player);
  const rivals = peopleOf(players).around(
    fightingPower(record),
    divisions.getField(division, "RobotNum") ?? 0,
    `progress ${row.ID} ${player.id}`,
  );
  notes.progress = {
    group: row.ActGroup,
    round: row.ActRound,
    division,
    rivals: rivals.map(({ id }) => id),
    begun: mainLine.indexOf(record.MaxProgress),
    stage: record.MaxProgress,
    at: seconds(),
  };
  Object.assign(record.ProgressChampionMgr, {
    EventId: row.ActGroup,
    Version: row.ActRound,
    SegmentId: division,
    RewardStatus: 0,
  });
}

/** Whoever ends a round among the first goes up, whoever ends it among the last goes down. */
function nextDivision(player: Player) {
  const last = player.notes.progress;
  const row = last && divisions.getOne(last.division);
  if (!row) return firstDivision;
  const place = placeOf(player, last);
  const isIn = ([from = 1, to = 0]: readonly number[]) => from <= place && place <= to;
  const [below, above] = row.Dans;
  if (isIn(row.UpLevel)) return above;
  return isIn(row.DownLevel) ? below : row.ID;
}

function payLeftover(player: Player, own: ProgressRound) {
  const { ProgressChampionMgr } = player.record;
  if (ProgressChampionMgr.RewardStatus === CLAIMED) return;
  ProgressChampionMgr.RewardStatus = CLAIMED;
  sendMail(player, roundRow(own).MailID, prizeOf(player, own));
}

function prizeOf(player: Player, own: ProgressRound) {
  const place = placeOf(player, own);
  const row = prizes.find(({ DanId, Ranking }) => DanId === own.division && isAmong(Ranking, place));
  return row ? parseItems(row.Items) : [];
}

const placeOf = (player: Player, own: ProgressRound) => placeIn(standings(player, own), player.id);

/** Everybody in the round, the furthest first. */
function standings(player: Player, own: ProgressRound): Runner[] {
  const people = peopleOf(player.players);
  const times = timesOf(player.record, roundRow(own));
  const at = Math.min(seconds(), times.end);
  const others = own.rivals.map((id) => ({ person: people.find(id), ...rivalAt(own, id, times.begin, at) }));
  const self = { person: people.find(player.id), score: own.stage, scoredAt: own.at };
  return [self, ...others].filter((runner): runner is Runner => runner.person !== undefined).sort(byScore);
}

/** Rivals go on at the pace that the division's row gives them, each at his own. */
function rivalAt({ division, group, round, begun }: ProgressRound, id: number, from: number, at: number) {
  const row = divisions.getOne(division);
  if (!row) throw new Error(`There is no division ${division}.`);
  const dice = diceOf("progress", group, round, id);
  const start = begun + Math.round((2 * dice() - 1) * SPREAD);
  const pace = row.RobotStageBase + row.RobotStageFloat * dice();
  const step = (row.RobotStageAddTime * TIME_ONE_MIN_SEC) / pace;
  const steps = Math.floor(Math.max(0, at - from) / step);
  const place = Math.min(mainLine.length - 1, Math.max(0, start + steps));
  return { score: mainLine[place], scoredAt: Math.round(from + steps * step) };
}

function openRound({ notes }: Player) {
  if (!notes.progress) throw new Refusal(Code.Locked);
  return notes.progress;
}

export const handlers: Handlers = {
  ProgressChampionGetRankList(player) {
    const runners = standings(player, openRound(player));
    return { RankInfo: runnersImage(runners, ({ record }) => record.ProgressChampionMgr.BlopId) };
  },

  /** In the pause after a round. */
  ProgressChampionGetRewards(player) {
    const own = openRound(player);
    const { ProgressChampionMgr } = player.record;
    const { end } = timesOf(player.record, roundRow(own));
    const rest = roundRow(own).RestTime * TIME_ONE_MIN_SEC;
    if (seconds() < end || seconds() > end + rest) throw new Refusal(Code.IllegalParameter);
    if (ProgressChampionMgr.RewardStatus === CLAIMED) throw new Refusal(Code.AlreadyClaimed);
    ProgressChampionMgr.RewardStatus = CLAIMED;
    return { Rewards: give(player.record, prizeOf(player, own)) };
  },

  ProgressChampionSetBlopId({ record }, { BlopId }) {
    chooseGloop(record, record.ProgressChampionMgr, BlopId);
  },
};
