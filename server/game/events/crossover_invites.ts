import { GameEntity } from "#scripts/entity/game_entity";
import { encodeImage } from "#scripts/entity/image_codec";
import { seconds } from "../days";
import type { Handlers } from "../handler";
import type { Face } from "../inhabitants/faces";
import type { Player } from "../player";
import type { ListEntry } from "../players";
import { happened } from "../quest_book";
import { Code, Refusal, whole } from "../refusal";
import { vipLevelOf } from "../shop/vip_level";
import { isUnlocked } from "../unlocks";

declare module "../player" {
  interface Notes {
    /** The player who invited this one, and since when that is known, in seconds. */
    invitedBy?: { id: number; at: number };
  }
}

/** Data of an invited player that counts for the one who invited them. */
interface Friend {
  at: number;
  vip: number;
}

/** Maximum number of invited players shown, the latest ones: anybody can claim to have been invited. */
const MOST_SHOWN = 100;

const invitedBy = (id: number) => `invited by ${id}`;

export const entries = ({ record, notes }: Player): ListEntry[] =>
  notes.invitedBy
    ? [
        {
          list: invitedBy(notes.invitedBy.id),
          score: notes.invitedBy.at,
          about: { at: notes.invitedBy.at, vip: vipLevelOf(record).Level },
        },
      ]
    : [];

export const handlers: Handlers = {
  /** Possible only once, and no two players can have invited each other. */
  Bind_Invite_Data(player, { BindPlayerUid }) {
    const { id, notes, players, record } = player;
    if (!isUnlocked(record, "Cooperate")) throw new Refusal(Code.Locked);
    if (notes.invitedBy) throw new Refusal(Code.AlreadyClaimed);
    const inviter = players.get(whole(BindPlayerUid));
    if (!inviter || inviter === player || inviter.notes.invitedBy?.id === id)
      throw new Refusal(Code.InvalidPlayer);
    notes.invitedBy = { id: inviter.id, at: seconds() };
    happened(inviter.record, "invite_friend");
  },

  Reftresh_Linkage_Card_Task: ({ notes }) => ({ BindPlayerUid: notes.invitedBy?.id ?? 0 }),

  Get_Invite_Friends({ id, players }) {
    const friends = players.listed<Friend>(invitedBy(id), MOST_SHOWN).flatMap(({ id: friend, about }) => {
      const face = players.faceOf(friend);
      return face ? [[friend, friendImage(face, about)]] : [];
    });
    return { Friends: Object.fromEntries(friends) };
  },
};

function friendImage(face: Face, { at, vip }: Friend) {
  const item = Object.assign(new GameEntity.InviteCardItem(), {
    RechargeReach: vip,
    ChapterReach: face.stage,
    ImageUrl: face.picture,
    ServerId: face.server,
    Name: face.name,
    GloopImage: Number(face.gloopPicture) || 0,
    UsingAvatar: face.frame,
    InviteTime: at,
  });
  return encodeImage(item.MsgWriteAll());
}
