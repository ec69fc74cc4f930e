import { GameEntity } from "#scripts/entity/game_entity";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { getNowInSeconds } from "../days";
import type { Handlers } from "../handler";
import type { PlayerSummary } from "../inhabitants/player_summary";
import type { Player } from "../player";
import type { ListEntry } from "../players";
import { advanceQuests } from "../quest_progress";
import { Code, RequestError, requireInteger } from "../request_error";
import { getShownVipLevel } from "../shop/vip_level";
import { isUnlocked } from "../unlocks";

declare module "../player" {
  interface ServerState {
    /** The player who invited this one, and when the invitation was stored, in seconds. */
    invitedBy?: { id: number; at: number };
  }
}

/**
 * Data about an invited player for the inviter's list: when the invitation was stored, in seconds, and the
 * VIP level.
 */
interface Friend {
  at: number;
  vip: number;
}

/**
 * Maximum number of invited players shown: the latest ones, because any player can claim to have been
 * invited.
 */
const MAX_SHOWN_INVITES = 100;

const getInviteListName = (id: number) => `invited by ${id}`;

export const entries = ({ record, serverState }: Player): ListEntry[] =>
  serverState.invitedBy
    ? [
        {
          list: getInviteListName(serverState.invitedBy.id),
          score: serverState.invitedBy.at,
          about: { at: serverState.invitedBy.at, vip: getShownVipLevel(record) },
        },
      ]
    : [];

export const handlers: Handlers = {
  /** Stores who invited the player. Possible only once, and no two players can have invited each other. */
  Bind_Invite_Data(player, { BindPlayerUid }) {
    const { id, serverState, players, record } = player;
    if (!isUnlocked(record, "Cooperate")) throw new RequestError(Code.Locked);
    if (serverState.invitedBy) throw new RequestError(Code.AlreadyClaimed);
    const inviter = players.get(requireInteger(BindPlayerUid));
    if (!inviter || inviter === player || inviter.serverState.invitedBy?.id === id)
      throw new RequestError(Code.InvalidPlayer);
    serverState.invitedBy = { id: inviter.id, at: getNowInSeconds() };
    advanceQuests(inviter.record, "invite_friend");
  },

  Reftresh_Linkage_Card_Task: ({ serverState }) => ({ BindPlayerUid: serverState.invitedBy?.id ?? 0 }),

  Get_Invite_Friends({ id, players }) {
    const friends = players
      .getEntries<Friend>(getInviteListName(id), MAX_SHOWN_INVITES)
      .flatMap(({ id: friend, about }) => {
        const summary = players.getSummary(friend);
        return summary ? [[friend, encodeFriend(summary, about)]] : [];
      });
    return { Friends: Object.fromEntries(friends) };
  },
};

function encodeFriend(summary: PlayerSummary, { at, vip }: Friend) {
  const item = Object.assign(new GameEntity.InviteCardItem(), {
    RechargeReach: vip,
    ChapterReach: summary.stage,
    ImageUrl: summary.picture,
    ServerId: summary.server,
    Name: summary.name,
    GloopImage: Number(summary.gloopPicture) || 0,
    UsingAvatar: summary.frame,
    InviteTime: at,
  });
  return encodeSnapshot(item.MsgWriteAll());
}
