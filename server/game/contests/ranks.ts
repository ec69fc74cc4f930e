import { GameEntity } from "#scripts/entity/game_entity";
import { fightingPower } from "#scripts/game_data/rules/fighting_power";
import type { Handlers } from "../handler";
import { type Face, headOf } from "../inhabitants/faces";
import { isInhabitant, type Person, peopleOf } from "../inhabitants/people";
import { listImage } from "../list_image";
import type { Player } from "../player";
import type { ListEntry, Players } from "../players";

/** The list ends with them; those behind still know their own place. */
const LONGEST = 200;
/** So many of those who are made up are in it: each costs a whole record. */
export const MADE_UP = 100;

/** The players of a server, by how far they are on the main line. */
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

/** Many wait before the last stage: the strongest is first. */
const byProgress = (a: Person, b: Person) => b.face.stage - a.face.stage || b.power - a.power;

/** How many are further than a player whom the list does not show. The inhabitants come with the strongest first. */
function countBefore({ record, players }: Player, inhabitants: readonly Person[]) {
  const { MaxProgress: stage, ServerId } = record;
  const power = fightingPower(record);
  const isFurther = ({ face, power: other }: Person) =>
    face.stage > stage || (face.stage === stage && other > power);
  const further = inhabitants.slice(0, MADE_UP).filter(isFurther).length;
  // How far the rest have come would cost a record each; how strong they are tells nearly as much.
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
    // Behind the last inhabitant who is shown stand others who are not.
    const shown = ranked.slice(0, 1 + ranked.findLastIndex((person) => isInhabitant(person.id)));
    const place = shown.findIndex((person) => person.id === id) + 1;
    return {
      RankInfo: listImage(shown.slice(0, LONGEST).map((person) => entryOf(person).MsgWriteAll())),
      RankIndex: place || 1 + countBefore(player, others),
    };
  },
};
