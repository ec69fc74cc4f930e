import type { Players } from "#server/game/players";
import { type Group, headOf, type Member, type Message, newMember, type Report } from "./chat_book";
import { MOST_GROUPS } from "./groups";

/** The chat's own file in older versions. */
export interface OldBook {
  lastId: number;
  channels: Record<string, Message[]>;
  members: Record<number, Omit<Member, "asked" | "groups">>;
  groups: Record<string, Group>;
  reports: Report[];
}

/** Imports it into the players' database. The caller commits. */
export function readOldChat({ lastId, channels, members, groups, reports }: OldBook, { shared }: Players) {
  Object.assign(
    shared.open("chat", () => ({ lastId: 0, reports: 0 })),
    { lastId, reports: reports.length },
  );
  for (const [place, report] of reports.entries()) shared.shelf("chatReports").put(place, report);

  const people = shared.shelf("chatMembers");
  for (const [id, member] of Object.entries(members)) people.put(id, { ...newMember(), ...member });
  for (const [id, { applies }] of Object.entries(members))
    for (const { from } of applies) {
      const asker = people.open(from, newMember);
      asker.asked = [...asker.asked, Number(id)];
    }

  const hasRoom = (id: number) => (people.look(id)?.groups.length ?? 0) < MOST_GROUPS;
  const gone = new Set<string>();
  for (const [channelId, group] of Object.entries(groups)) {
    // Some players were in any number of groups.
    if (!hasRoom(group.owner)) {
      gone.add(channelId);
      continue;
    }
    const inside = group.members.filter(hasRoom);
    const admins = group.admins.filter((id) => inside.includes(id));
    shared.shelf("chatGroups").put(channelId, { ...group, admins, members: inside });
    for (const member of inside.map((id) => people.open(id, newMember)))
      member.groups = [...member.groups, channelId];
  }

  for (const [channelId, messages] of Object.entries(channels)) {
    if (gone.has(channelId)) continue;
    shared.shelf("chatChannels").put(channelId, messages.map(headOf));
    for (const message of messages) shared.shelf("chatMessages").put(message.id, message);
  }
}
