import { GameEntity } from "#scripts/entity/game_entity";
import { getFightingPower } from "#scripts/game_data/rules/fighting_power";
import { encodeList } from "../encode_list";
import type { Handlers } from "../handler";
import { getPlayerDirectory, isInhabitant, type Person } from "../inhabitants/player_directory";
import { getAvatarFields, type PlayerSummary } from "../inhabitants/player_summary";
import type { Player } from "../player";
import type { ListEntry, Players } from "../players";

/** Maximum length of the list. Players below that still get their own rank. */
const MAX_RANKING_LENGTH = 200;
/**
 * Number of inhabitants in the ranking. It is limited, because the server has to generate a whole record for
 * each.
 */
export const RANKED_INHABITANT_COUNT = 100;

/** Returns the name of the list with a server's players, by progress on the main line. */
const getProgressListName = (server: number) => `road ${server}`;

export const entries = (_player: Player, { server, stage, power }: PlayerSummary): ListEntry[] => [
  { list: getProgressListName(server), score: stage, tie: power },
];

function toEntry({ id, summary }: Person) {
  const { gloop, fashion, wing, seniorWing } = summary.leader;
  return Object.assign(new GameEntity.ProgressRankInfo(), {
    Uid: id,
    Progress: summary.stage,
    FightProp: Math.round(summary.power),
    Name: summary.name,
    BlopId: gloop,
    ...getAvatarFields(summary),
    UsingTitle: summary.title,
    UsingFashion: fashion,
    UsingWing: wing,
    UsingSeniorWing: seniorWing,
    UsingMount: summary.mount,
  });
}

/**
 * Sorts by stage, the farthest first, and then by power, because many players are stuck at the same last
 * stage.
 */
const compareProgress = (a: Person, b: Person) => b.summary.stage - a.summary.stage || b.power - a.power;

/**
 * Returns how many people are ahead of a player outside the list. `inhabitants` must be sorted by power, the
 * strongest first.
 */
function countPeopleAhead({ record, players }: Player, inhabitants: readonly Person[]) {
  const { MaxProgress: stage, ServerId } = record;
  const power = getFightingPower(record);
  const isAhead = ({ summary, power: other }: Person) =>
    summary.stage > stage || (summary.stage === stage && other > power);
  const inhabitantsAhead = inhabitants.slice(0, RANKED_INHABITANT_COUNT).filter(isAhead).length;
  // Compare with the power of all other inhabitants, because their progress would require a record for each.
  const inhabitantCount =
    inhabitantsAhead < RANKED_INHABITANT_COUNT
      ? inhabitantsAhead
      : Math.max(inhabitantsAhead, inhabitants.filter((inhabitant) => inhabitant.power > power).length);
  return players.countBefore(getProgressListName(ServerId), stage, power) + inhabitantCount;
}

export const prepare = (players: Players) => getPlayerDirectory(players).prepare();

export const handlers: Handlers = {
  Get_progress_rank(player) {
    const { id, record, players } = player;
    const people = getPlayerDirectory(players);
    const progressList = getProgressListName(record.ServerId);
    const real = people.getListedPeople(progressList, MAX_RANKING_LENGTH).map(({ person }) => person);
    const inhabitants = [...people.getInhabitants()].sort((a, b) => b.power - a.power);
    const ranked = [...real, ...inhabitants.slice(0, RANKED_INHABITANT_COUNT)].sort(compareProgress);
    // Cut the list after its last inhabitant. Below that, inhabitants would be missing between the players.
    const listedPeople = ranked.slice(0, 1 + ranked.findLastIndex((person) => isInhabitant(person.id)));
    const rank = listedPeople.findIndex((person) => person.id === id) + 1;
    return {
      RankInfo: encodeList(
        listedPeople.slice(0, MAX_RANKING_LENGTH).map((person) => toEntry(person).MsgWriteAll()),
      ),
      RankIndex: rank || 1 + countPeopleAhead(player, inhabitants),
    };
  },
};
