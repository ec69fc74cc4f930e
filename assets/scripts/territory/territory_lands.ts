import { core } from "#scripts/client_core/modules/core_module";
import { GameEntity } from "#scripts/entity/game_entity";
import { GameObjectMap } from "#scripts/entity/game_map";
import type { SentSnapshot } from "#scripts/entity/tracked_object";
import type { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";

/** A player as the owner of a camp, with their barbecue, tribute and liege. */
export type Member = InstanceType<typeof GameEntity.GameDomainMember>;
export type BBQ = InstanceType<typeof GameEntity.GameDomainBBQ>;
export type OwnLand = ResponseFields<typeof ClientProtocols.DomainQueryMain>;
export type OtherLand = ResponseFields<typeof ClientProtocols.DomainQueryOther>;

/** Reads a member's record. The result has no player ID if the record is missing. */
export const decodeMember = (snapshot: SentSnapshot): Member => {
  const member = new GameEntity.GameDomainMember();
  if (snapshot) member.MsgReadFromBuffer(snapshot);
  return member;
};

/** Reads members, in the order in which the server sends them. */
export function decodeMembers(snapshot: SentSnapshot): Member[] {
  const members = new GameObjectMap<Member>(GameEntity.GameDomainMember);
  if (snapshot) members.MsgReadFromBuffer(snapshot);
  return [...members.values()];
}

/** Reads the barbecues that the player has occupied, by size. */
export function decodeBarbecues(snapshot: SentSnapshot) {
  const barbecues = new GameObjectMap<BBQ>(GameEntity.GameDomainBBQ);
  barbecues.MsgReadFromBuffer(snapshot);
  return barbecues;
}

export const getOwnId = () => core.UserInfo.playerId ?? 0;
