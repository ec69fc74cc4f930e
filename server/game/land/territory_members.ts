import { GameEntity } from "#scripts/entity/game_entity";
import { BBQ_state, bbqFightType } from "#scripts/game_data/rules/territory_rules";
import { specialCropOf } from "../farm/farm_land";
import { lineupOf } from "../fights/lineups";
import { wingsOf } from "../growth/wings";
import { type Person, peopleOf } from "../inhabitants/people";
import { listImage } from "../list_image";
import type { Players } from "../players";
import { liegeOf } from "./territory_bonds";
import type { Grill } from "./territory_book";
import { landFaceOf } from "./territory_faces";
import { deliveries, grillOf, grillState } from "./territory_grills";
import { openedAt } from "./territory_homes";

/* The lands as they are sent to clients. */

type Member = InstanceType<typeof GameEntity.GameDomainMember>;
type Barbecue = InstanceType<typeof GameEntity.GameDomainBBQ>;

export function memberOf(players: Players, person: Person, Tribute = 0): Member {
  const liege = peopleOf(players).find(liegeOf(players, person.id));
  const master = liege && landFaceOf(liege);
  const member = Object.assign(new GameEntity.GameDomainMember(), landFaceOf(person), {
    AccountId: person.face.account,
    Progress: person.face.stage,
    Tribute,
    CreateTime: openedAt(players, person),
    FarmCropId: specialCropOf(players, person),
    MasterPlayerUid: master?.PlayerUid ?? 0,
    MasterImageUrl: master?.ImageUrl ?? "",
    MasterGloopImage: master?.GloopImage ?? "",
    MasterUsingAvatar: master?.UsingAvatar ?? 0,
  });
  const grill = grillOf(players, person);
  fillBarbecue(member.BBQ, grill, grillState(players, person, grill), peopleOf(players).find(grill.holder));
  return member;
}

/** Includes the person who is shown at it, and the line-up that defends it. */
export function fillBarbecue(shown: Barbecue, grill: Grill, State: BBQ_state, person?: Person) {
  if (State === BBQ_state.uninit) return;
  if (State === BBQ_state.empty) {
    // The person who has eaten it is gone. What counts is when fresh meat comes.
    Object.assign(shown, { State, ClaimTime: deliveries().next });
    return;
  }
  const { type: Type, from, until: ClaimTime } = grill;
  Object.assign(shown, person && landFaceOf(person), {
    Type,
    State,
    CreateTime: from,
    OccupyTime: from,
    ClaimTime,
  });
  for (const [place, id] of person ? lineupOf(person.record, bbqFightType(Type)).entries() : []) {
    const { WingGroupId, SeniorWingId } = wingsOf(person?.record as Person["record"], id);
    shown.GloopIds.add(place, id);
    shown.WingGroupIds.add(place, WingGroupId);
    shown.SeniorWingIds.add(place, SeniorWingId);
    shown.FashionIds.add(place, person?.record.GloopManager.get(id)?.FashionId ?? 0);
  }
}

export const memberList = (members: readonly Member[]) =>
  listImage(members.map((member) => member.MsgWriteAll()));
