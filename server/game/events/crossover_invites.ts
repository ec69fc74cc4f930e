import { GameEntity } from "#scripts/entity/game_entity";
import { encodeImage } from "#scripts/entity/image_codec";
import { seconds } from "../days";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { happened } from "../quest_book";
import { Code, Refusal, whole } from "../refusal";
import { vipLevelOf } from "../shop/vip_level";

declare module "../player" {
  interface Notes {
    /** Who brought the player into the game, and since when that is known, in seconds. */
    invitedBy?: { id: number; at: number };
  }
}

export const handlers: Handlers = {
  /** Once for ever, and nobody can have brought the one who brought him. */
  Bind_Invite_Data(player, { BindPlayerUid }) {
    const { id, notes, players } = player;
    if (notes.invitedBy) throw new Refusal(Code.AlreadyClaimed);
    const inviter = players.get(whole(BindPlayerUid));
    if (!inviter || inviter === player || inviter.notes.invitedBy?.id === id)
      throw new Refusal(Code.InvalidPlayer);
    notes.invitedBy = { id: inviter.id, at: seconds() };
    happened(inviter.record, "invite_friend");
  },

  Reftresh_Linkage_Card_Task: ({ notes }) => ({ BindPlayerUid: notes.invitedBy?.id ?? 0 }),

  Get_Invite_Friends({ id, players }) {
    const friends = players.all().filter(({ notes }) => notes.invitedBy?.id === id);
    return { Friends: Object.fromEntries(friends.map((friend) => [friend.id, friendImage(friend)])) };
  },
};

function friendImage(friend: Player) {
  const { record, notes } = friend;
  const item = Object.assign(new GameEntity.InviteCardItem(), {
    RechargeReach: vipLevelOf(record).Level,
    ChapterReach: record.MaxProgress,
    ImageUrl: record.StringPropMgr.image_url,
    ServerId: record.ServerId,
    Name: record.StringPropMgr.nick,
    GloopImage: Number(record.StringPropMgr.gloop_image) || 0,
    UsingAvatar: record.DecorateManager.UsingAvatar,
    InviteTime: notes.invitedBy?.at ?? 0,
  });
  return encodeImage(item.MsgWriteAll());
}
