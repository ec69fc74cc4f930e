/*
 * Builds the records that show camps to clients. createMember combines a person's summary, their
 * liege's avatar and the current grill in one record, and hands its BBQ part to fillBarbecue,
 * which writes into the object it is given and returns nothing. The grill's state decides how much
 * is written, from nothing at all to times and a line-up. encodeMembers then turns finished
 * members into one encoded list.
 */
import { GameEntity } from "#scripts/entity/game_entity";
import { BBQ_state, getBBQFightType } from "#scripts/game_data/rules/territory_rules";
import { encodeList } from "../encode_list";
import { getShownAnimalId } from "../farm/farm_land";
import { getLineup } from "../fights/lineups";
import { getShownWings } from "../growth/wings";
import { getPlayerDirectory, type Person } from "../inhabitants/player_directory";
import type { Players } from "../players";
import { getLiegeId } from "./territory_bonds";
import { getDeliveryTimes, getGrill, getGrillState } from "./territory_grills";
import { getOpenedTime } from "./territory_homes";
import { getLandPlayerInfo } from "./territory_players";
import type { Grill } from "./territory_store";

/* Encodes camps for clients. */

type Member = InstanceType<typeof GameEntity.GameDomainMember>;
type Barbecue = InstanceType<typeof GameEntity.GameDomainBBQ>;

export function createMember(players: Players, person: Person, Tribute = 0): Member {
  const liege = getPlayerDirectory(players).find(getLiegeId(players, person.id));
  const master = liege && getLandPlayerInfo(liege);
  const member = Object.assign(new GameEntity.GameDomainMember(), getLandPlayerInfo(person), {
    AccountId: person.summary.account,
    Progress: person.summary.stage,
    Tribute,
    CreateTime: getOpenedTime(players, person),
    FarmCropId: getShownAnimalId(players, person),
    MasterPlayerUid: master?.PlayerUid ?? 0,
    MasterImageUrl: master?.ImageUrl ?? "",
    MasterGloopImage: master?.GloopImage ?? "",
    MasterUsingAvatar: master?.UsingAvatar ?? 0,
  });
  // State, times and holder all derive from this one result, so they describe the same barbecue.
  const grill = getGrill(players, person);
  fillBarbecue(
    member.BBQ,
    grill,
    getGrillState(players, person, grill),
    getPlayerDirectory(players).find(grill.holder),
  );
  return member;
}

/** Fills in a barbecue, with the person shown at it and the line-up that defends it. */
export function fillBarbecue(info: Barbecue, grill: Grill, State: BBQ_state, person?: Person) {
  // Without a grill, the record keeps the values it was constructed with.
  if (State === BBQ_state.uninit) return;
  if (State === BBQ_state.empty) {
    // Nobody is at a barbecue that was eaten. Show when fresh meat comes instead.
    Object.assign(info, { State, ClaimTime: getDeliveryTimes().next });
    return;
  }
  // A free grill has `until` 0, so its ClaimTime is 0 too. For a taken one, it is the moment when
  // the barbecue is done.
  const { type: Type, from, until: ClaimTime } = grill;
  Object.assign(info, person && getLandPlayerInfo(person), {
    Type,
    State,
    CreateTime: from,
    OccupyTime: from,
    ClaimTime,
  });
  // The four lists share the slot as their key, so entries at the same slot describe the same
  // gloop. Without a person, the loop doesn't run and the lists stay untouched.
  for (const [slot, id] of person ? getLineup(person.record, getBBQFightType(Type)).entries() : []) {
    const { WingGroupId, SeniorWingId } = getShownWings(person?.record as Person["record"], id);
    info.GloopIds.add(slot, id);
    info.WingGroupIds.add(slot, WingGroupId);
    info.SeniorWingIds.add(slot, SeniorWingId);
    info.FashionIds.add(slot, person?.record.GloopManager.get(id)?.FashionId ?? 0);
  }
}

export const encodeMembers = (members: readonly Member[]) =>
  encodeList(members.map((member) => member.MsgWriteAll()));
