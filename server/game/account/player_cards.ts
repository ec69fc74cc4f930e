import { encodeImage } from "#scripts/entity/image_codec";
import { lineupOf } from "../fights/lineups";
import { wingsOf } from "../growth/wings";
import { guildOf } from "../guild/guild_book";
import type { Handlers } from "../handler";
import { peopleOf } from "../inhabitants/people";
import { cardOf } from "../inhabitants/player_card";
import { Code, Refusal, whole } from "../refusal";

export const handlers: Handlers = {
  DisplayCardInfo({ players }, { TargetUid }) {
    const person = peopleOf(players).find(whole(TargetUid));
    if (!person) throw new Refusal(Code.InvalidPlayer);
    return { Data: encodeImage(cardOf(person, guildOf(players, person.id)).MsgWriteAll()) };
  },

  /** Returns the gloops by slot, with their wings and fashion. */
  GetBattleLineup({ players }, { PlayerUid, Type }) {
    const record = peopleOf(players).find(whole(PlayerUid))?.record;
    if (!record) throw new Refusal(Code.InvalidPlayer);
    const GloopIds = lineupOf(record, whole(Type));
    const wings = GloopIds.map((id) => wingsOf(record, id));
    return {
      GloopIds,
      WingGroupIds: wings.map(({ WingGroupId }) => WingGroupId),
      FashionIds: GloopIds.map((id) => record.GloopManager.get(id)?.FashionId ?? 0),
      SeniorWingIds: wings.map(({ SeniorWingId }) => SeniorWingId),
    };
  },
};
