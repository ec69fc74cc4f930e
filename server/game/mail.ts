import { clock } from "#engine/clock";
import { TIME_ONE_MIN_MSEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
import type { ItemCount } from "#scripts/game_data/tables/items";
import { createStack, give, type Rewards, sumItems, sumRewards } from "./bag";
import type { Handlers } from "./handler";
import { parseItemPairs } from "./items";
import type { Player } from "./player";
import { Code, RequestError, requireInteger } from "./request_error";
import { tables, unlockRules } from "./tables";
import { isUnlocked } from "./unlocks";

type Mail = InstanceType<typeof GameEntity.GameMail>;

export const WELCOME_MAIL_ID = 1;
/** IDs of mails that are sent once, when their unlock rule is met. The rule for mail 101 is "Mail101". */
const UNLOCKED_MAIL_IDS = Object.keys(unlockRules.getAll()).flatMap((key) =>
  key.startsWith("Mail") ? Number(key.slice("Mail".length)) : [],
);

/** Sends a mail from the mail table, with the table's rewards and those in `extraItems`. */
export function sendMail(
  { record, isOnline }: Player,
  mailId: number,
  extraItems: readonly ItemCount[] = [],
) {
  const row = tables.MailConfigData.getOne(mailId);
  if (!row) throw new Error(`MailConfigData has no mail ${mailId}`);
  const mail = new GameEntity.GameMail();
  const { MailMgr } = record;
  MailMgr.counter += 1;
  mail.MailID = MailMgr.counter;
  mail.MailDes = row.des;
  mail.Model = row.ADSModel;
  mail.Source = "SystemMail";
  mail.ConfId = mailId;
  mail.Readable = Number(row.ADSModel === 0);
  for (const [id, count] of Object.entries(sumItems([...parseItemPairs(row.rewards), ...extraItems]))) {
    if (count > 0) mail.MailRewards.add(Number(id), createStack(Number(id), count));
  }
  if (isOnline) startExpiry(mail);
  MailMgr.Mails.add(mail.MailID, mail);
}

/** Starts the time until a mail expires. For a player who is away, it starts at their return. */
function startExpiry(mail: Mail) {
  const minutes = tables.MailConfigData.getField(mail.ConfId, "validTime") ?? 0;
  mail.ExpireTime = clock.now() + minutes * TIME_ONE_MIN_MSEC;
}

const isExpired = ({ ExpireTime }: Mail) => ExpireTime > 0 && ExpireTime <= clock.now();

export function settle(player: Player) {
  const { record } = player;
  const { SystemMailState: sent, Mails } = record.MailMgr;
  for (const mailRow of UNLOCKED_MAIL_IDS) {
    if (sent.get(mailRow) || !isUnlocked(record, `Mail${mailRow}`)) continue;
    sent.add(mailRow, 1);
    sendMail(player, mailRow);
  }
  for (const mail of Mails.values()) {
    if (!mail.ExpireTime) startExpiry(mail);
    if (!isExpired(mail)) continue;
    // Pay a mail's unclaimed rewards before removing it, except those that require an ad.
    claimRewards(record, mail, 0);
    Mails.remove(mail.MailID);
  }
}

/** Claims the rewards attached to a mail. `placement` is the ad placement, or 0 without an ad. */
export function claimMail(record: GamePlayer, mailId: number, placement = 0): Rewards {
  const mail = requireMail(record, mailId);
  if (isExpired(mail)) throw new RequestError(Code.NotServed);
  // Refuse an ad if there is nothing to claim, because it must not count as watched.
  if (placement && (mail.GetState || mail.Model !== placement)) throw new RequestError(Code.AlreadyClaimed);
  return claimRewards(record, mail, placement);
}

/**
 * Claims a mail's rewards. Returns none for mails without rewards or with claimed ones, because clients
 * request those, too.
 */
function claimRewards(record: GamePlayer, mail: Mail, placement: number): Rewards {
  mail.IsSee = 1;
  if (mail.GetState || mail.Model !== placement || mail.MailRewards.keys().length === 0) return {};
  mail.GetState = 1;
  return give(
    record,
    mail.MailRewards.values().map(({ ItemId, Count }) => ({ itemId: ItemId, count: Count })),
  );
}

function requireMail(record: GamePlayer, mailId: number) {
  const mail = record.MailMgr.Mails.get(mailId);
  if (!mail) throw new RequestError(Code.NotServed);
  return mail;
}

export const handlers: Handlers = {
  /** Claims the rewards of a mail, or for ID 0 of all mails that don't require an ad. */
  Get_Mail_Rewards({ record }, fields) {
    const MailId = requireInteger(fields.MailId);
    if (MailId) return { MailId, Rewards: claimMail(record, MailId) };
    const mails = record.MailMgr.Mails.values().filter((mail) => !isExpired(mail) && !mail.Model);
    return { MailId, Rewards: sumRewards(mails.map((mail) => claimRewards(record, mail, 0))) };
  },

  See_Mail({ record }, { MailId }) {
    requireMail(record, requireInteger(MailId)).IsSee = 1;
  },

  /** Deletes a mail. It is no error if the mail has already expired. */
  Del_Mail({ record }, { MailId }) {
    record.MailMgr.Mails.remove(requireInteger(MailId));
  },
};
