import { GameEntity } from "#scripts/entity/game_entity";
import { fightingPower } from "#scripts/game_data/rules/fighting_power";
import type { Handlers } from "../handler";
import { type Face, headOf } from "../inhabitants/faces";
import { isInhabitant, type Person, peopleOf } from "../inhabitants/people";
import { listImage } from "../list_image";
import type { Player } from "../player";
import type { ListEntry, Players } from "../players";

/** Maximum length of the list. Players after that still get their own rank. */
const LONGEST = 200;
/** Number of inhabitants in the ranking. Each costs a whole record. */
export const MADE_UP = 100;

/** List of a server's players, by progress on the main line. */
const roadOf = (server: number) => `road ${server}`;

export const entries = (_player: Player, { server, stage, power }: Face): ListEntry[] => [
  { list: roadOf(server), score: stage, tie: power },
];

function entryOf({ id, face }: Person) {
  const { gloop, fashion, wing, seniorWing } = face.leader;
  return Object.assign(new GameEntity.ProgressRankInfo(), {
    Uid: id,
    Progress: face.stage,
    FightProp: Math.round(face.power),
    Name: face.name,
    BlopId: gloop,
    ...headOf(face),
    UsingTitle: face.title,
    UsingFashion: fashion,
    UsingWing: wing,
    UsingSeniorWing: seniorWing,
    UsingMount: face.mount,
  });
}

/** The farthest first. Many players wait before the last stage, where the strongest comes first. */
const byProgress = (a: Person, b: Person) => b.face.stage - a.face.stage || b.power - a.power;

/** Returns how many people are ahead of a player outside the list. `inhabitants` has the strongest first. */
function countBefore({ record, players }: Player, inhabitants: readonly Person[]) {
  const { MaxProgress: stage, ServerId } = record;
  const power = fightingPower(record);
  const isFurther = ({ face, power: other }: Person) =>
    face.stage > stage || (face.stage === stage && other > power);
  const further = inhabitants.slice(0, MADE_UP).filter(isFurther).length;
  // The progress of all others would cost a record each, and their strength is nearly as good.
  const madeUp =
    further < MADE_UP ? further : Math.max(further, inhabitants.filter((one) => one.power > power).length);
  return players.countBefore(roadOf(ServerId), stage, power) + madeUp;
}

export const prepare = (players: Players) => peopleOf(players).prepare();

export const handlers: Handlers = {
  Get_progress_rank(player) {
    const { id, record, players } = player;
    const people = peopleOf(players);
    const road = roadOf(record.ServerId);
    const real = people.listed(road, LONGEST).map(({ person }) => person);
    const others = [...people.madeUp()].sort((a, b) => b.power - a.power);
    const ranked = [...real, ...others.slice(0, MADE_UP)].sort(byProgress);
    // After the last inhabitant in the list, there would be others who aren't in it.
    const shown = ranked.slice(0, 1 + ranked.findLastIndex((person) => isInhabitant(person.id)));
    const place = shown.findIndex((person) => person.id === id) + 1;
    return {
      RankInfo: listImage(shown.slice(0, LONGEST).map((person) => entryOf(person).MsgWriteAll())),
      RankIndex: place || 1 + countBefore(player, others),
    };
  },
};
