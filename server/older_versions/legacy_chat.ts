/*
 * Spreads an older version's chat, which arrives as one object, over the value and collections of
 * the shared store. Members are stored before groups, because the group loop counts and edits
 * their memberships. The groups it drops then decide which channels are skipped.
 */
import {
  createMember,
  type Group,
  type Member,
  type Message,
  type Report,
  toMessageHead,
} from "#server/chat/chat_store";
import { MAX_GROUPS } from "#server/chat/groups";
import type { Players } from "#server/game/players";

/** Contents of the separate file in which older versions stored the chat. */
export interface LegacyChat {
  lastId: number;
  channels: Record<string, Message[]>;
  members: Record<number, Omit<Member, "asked" | "groups">>;
  groups: Record<string, Group>;
  reports: Report[];
}

/** Imports an older version's chat into the players' database. The caller commits. */
export function importLegacyChat(
  { lastId, channels, members, groups, reports }: LegacyChat,
  { shared }: Players,
) {
  Object.assign(
    shared.edit("chat", () => ({ lastId: 0, reports: 0 })),
    { lastId, reports: reports.length },
  );
  // With three reports, the keys are 0 to 2 and the count stored above is 3.
  for (const [index, report] of reports.entries()) shared.getCollection("chatReports").put(index, report);

  const memberStore = shared.getCollection("chatMembers");
  for (const [id, member] of Object.entries(members)) memberStore.put(id, { ...createMember(), ...member });
  // Derives `asked` as the reverse of `applies`: if member 7 holds an application from 3, then 7
  // is added to the list of 3.
  for (const [id, { applies }] of Object.entries(members))
    for (const { from } of applies) {
      const sender = memberStore.edit(from, createMember);
      sender.asked = [...sender.asked, Number(id)];
    }

  // Reads the memberships granted so far, so the groups that come first in the loop take the
  // places.
  const canJoinGroup = (id: number) => (memberStore.read(id)?.groups.length ?? 0) < MAX_GROUPS;
  const droppedGroups = new Set<string>();
  for (const [channelId, group] of Object.entries(groups)) {
    // Older versions didn't limit the number of groups per player, so drop those above the limit.
    if (!canJoinGroup(group.owner)) {
      droppedGroups.add(channelId);
      continue;
    }
    const remaining = group.members.filter(canJoinGroup);
    // Admins who lost their membership also lose their role, so each admin is still a member.
    const admins = group.admins.filter((id) => remaining.includes(id));
    shared.getCollection("chatGroups").put(channelId, { ...group, admins, members: remaining });
    for (const member of remaining.map((id) => memberStore.edit(id, createMember)))
      member.groups = [...member.groups, channelId];
  }

  for (const [channelId, messages] of Object.entries(channels)) {
    if (droppedGroups.has(channelId)) continue;
    shared.getCollection("chatChannels").put(channelId, messages.map(toMessageHead));
    for (const message of messages) shared.getCollection("chatMessages").put(message.id, message);
  }
}
