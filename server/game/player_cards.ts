import { encodeImage } from "#scripts/entity/image_codec";
import type { Handlers } from "./handler";
import { peopleOf } from "./inhabitants/people";
import { cardOf } from "./inhabitants/player_card";
import { Code, Refusal, whole } from "./refusal";

export const handlers: Handlers = {
  DisplayCardInfo({ players }, { TargetUid }) {
    const people = peopleOf(players);
    const person = people.find(whole(TargetUid));
    if (!person) throw new Refusal(Code.InvalidPlayer);
    return { Data: encodeImage(cardOf(person, people.guild(person.guildId)).MsgWriteAll()) };
  },
};
