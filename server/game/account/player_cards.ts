import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { getLineup } from "../fights/lineups";
import { getShownWings } from "../growth/wings";
import { findGuildByMember } from "../guild/guild_store";
import type { Handlers } from "../handler";
import { createPlayerCard } from "../inhabitants/player_card";
import { getPlayerDirectory } from "../inhabitants/player_directory";
import { Code, RequestError, requireInteger } from "../request_error";

export const handlers: Handlers = {
  DisplayCardInfo({ players }, { TargetUid }) {
    const person = getPlayerDirectory(players).find(requireInteger(TargetUid));
    if (!person) throw new RequestError(Code.InvalidPlayer);
    return {
      Data: encodeSnapshot(createPlayerCard(person, findGuildByMember(players, person.id)).MsgWriteAll()),
    };
  },

  /** Returns the gloops of a line-up by slot, with their wings and costumes. */
  GetBattleLineup({ players }, { PlayerUid, Type }) {
    const record = getPlayerDirectory(players).find(requireInteger(PlayerUid))?.record;
    if (!record) throw new RequestError(Code.InvalidPlayer);
    const GloopIds = getLineup(record, requireInteger(Type));
    const wings = GloopIds.map((id) => getShownWings(record, id));
    return {
      GloopIds,
      WingGroupIds: wings.map(({ WingGroupId }) => WingGroupId),
      FashionIds: GloopIds.map((id) => record.GloopManager.get(id)?.FashionId ?? 0),
      SeniorWingIds: wings.map(({ SeniorWingId }) => SeniorWingId),
    };
  },
};
