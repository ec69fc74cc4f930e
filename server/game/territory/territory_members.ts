import { GameEntity } from "#scripts/entity/game_entity";
import { BBQ_state, getBBQFightType } from "#scripts/game_data/rules/territory_rules";
import { encodeList } from "../encode_list";
import { specialCropOf } from "../farm/farm_land";
import { getLineup } from "../fights/lineups";
import { wingsOf } from "../growth/wings";
import { type Person, playerDirectory } from "../inhabitants/player_directory";
import type { Players } from "../players";
import { liegeOf } from "./territory_bonds";
import { deliveryTimes, grillOf, grillState } from "./territory_grills";
import { openedAt } from "./territory_homes";
import { landPlayerInfo } from "./territory_players";
import type { Grill } from "./territory_store";

/* Encodes camps for clients. */

type Member = InstanceType<typeof GameEntity.GameDomainMember>;
type Barbecue = InstanceType<typeof GameEntity.GameDomainBBQ>;

export function memberOf(players: Players, person: Person, Tribute = 0): Member {
  const liege = playerDirectory(players).find(liegeOf(players, person.id));
  const master = liege && landPlayerInfo(liege);
  const member = Object.assign(new GameEntity.GameDomainMember(), landPlayerInfo(person), {
    AccountId: person.summary.account,
    Progress: person.summary.stage,
    Tribute,
    CreateTime: openedAt(players, person),
    FarmCropId: specialCropOf(players, person),
    MasterPlayerUid: master?.PlayerUid ?? 0,
    MasterImageUrl: master?.ImageUrl ?? "",
    MasterGloopImage: master?.GloopImage ?? "",
    MasterUsingAvatar: master?.UsingAvatar ?? 0,
  });
  const grill = grillOf(players, person);
  fillBarbecue(
    member.BBQ,
    grill,
    grillState(players, person, grill),
    playerDirectory(players).find(grill.holder),
  );
  return member;
}

/** Fills in a barbecue, with the person shown at it and the line-up that defends it. */
export function fillBarbecue(info: Barbecue, grill: Grill, State: BBQ_state, person?: Person) {
  if (State === BBQ_state.uninit) return;
  if (State === BBQ_state.empty) {
    // Nobody is at a barbecue that was eaten. Show when fresh meat comes instead.
    Object.assign(info, { State, ClaimTime: deliveryTimes().next });
    return;
  }
  const { type: Type, from, until: ClaimTime } = grill;
  Object.assign(info, person && landPlayerInfo(person), {
    Type,
    State,
    CreateTime: from,
    OccupyTime: from,
    ClaimTime,
  });
  for (const [slot, id] of person ? getLineup(person.record, getBBQFightType(Type)).entries() : []) {
    const { WingGroupId, SeniorWingId } = wingsOf(person?.record as Person["record"], id);
    info.GloopIds.add(slot, id);
    info.WingGroupIds.add(slot, WingGroupId);
    info.SeniorWingIds.add(slot, SeniorWingId);
    info.FashionIds.add(slot, person?.record.GloopManager.get(id)?.FashionId ?? 0);
  }
}

export const memberList = (members: readonly Member[]) =>
  encodeList(members.map((member) => member.MsgWriteAll()));
