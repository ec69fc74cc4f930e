import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import type { GameMail } from "#scripts/entity/mail_records";
import { register_handler } from "#scripts/entity/watchers";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { showRewards } from "#scripts/game_data/show_rewards";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { sendRequest } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";

/** How the rewards of a mail are claimed: 0 for a tap, otherwise the ID of the ad placement. */
export const REWARDTYPE = { NONE: 0, MAIL_REWARD_VEDIO: 171, MAIL_REWARD_SHARE: 172 } as const;

const isExpired = (mail: GameMail) => mail.ExpireTime <= ServerTime.getServerTimeMS();

/** Whether a mail was opened and has nothing left to claim. */
const isRead = (mail: GameMail) =>
  Boolean(mail.IsSee && (mail.GetState || mail.MailRewards.keys().length === 0));

/** The player's mail. The server sends, pays and deletes it, and then updates the player's record. */
export class GameDataMail {
  private static instance?: GameDataMail;

  static getInstance() {
    GameDataMail.instance ??= new GameDataMail();
    return GameDataMail.instance;
  }

  init() {
    register_handler("GameMailManager", "Mails", this.notify);
    for (const field of ["IsSee", "GetState"] as const) register_handler("GameMail", field, this.notify);
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.notify, this);
  }

  /**
   * Reports a change in the mail. Runs again when the next mail expires, because the server deletes expired
   * mail with a delay.
   */
  private readonly notify = () => {
    RedDotSystem.getInstance().checkMail();
    Notifier.trigger(GameEventType.MAIL_UPDATE);
    scheduler.unschedule(this, this.notify);
    const expireTimes = this.getMails().flatMap((mail) => (isExpired(mail) ? [] : mail.ExpireTime));
    if (expireTimes.length > 0)
      scheduler.once(this, this.notify, (Math.min(...expireTimes) - ServerTime.getServerTimeMS()) / 1000);
  };

  /**
   * Returns the IDs of mail that hasn't expired, newest first. Read mail without unclaimed rewards comes
   * last.
   */
  getVaildKeys() {
    return this.getMails()
      .filter((mail) => !isExpired(mail))
      .sort((a, b) => Number(isRead(a)) - Number(isRead(b)) || b.MailID - a.MailID)
      .map((mail) => mail.MailID);
  }

  getMailInfoById(id: number) {
    return GameDataPlayer.getGamePlayer().MailMgr.Mails.get(id);
  }

  checkIsVaildById(id: number) {
    const mail = this.getMailInfoById(id);
    return mail !== undefined && !isExpired(mail);
  }

  canGetNormalReward() {
    return this.getMails().some(
      (mail) => !mail.Model && !mail.GetState && mail.MailRewards.keys().length > 0 && !isExpired(mail),
    );
  }

  canDelete() {
    return this.getMails().some(isRead);
  }

  /** Claims a mail's rewards. They are shown in a window unless the open mailbox animates them. */
  async c2sGetMailRewardById(MailId: number) {
    const { Code, Rewards } = await sendRequest("Get_Mail_Rewards", { MailId });
    if (!Code && !Notifier.hasVisibleListener("Get_Mail_Rewards")) showRewards(Rewards);
  }

  /** Claims the rewards of all mail that needs no ad. The server takes mail ID 0 for this. */
  c2sGetAllMailReward() {
    return this.c2sGetMailRewardById(0);
  }

  /** Deletes read mail without unclaimed rewards. Mail that is read in the meantime stays. */
  c2sDelAllMailReward() {
    const readIds = this.getMails().flatMap((mail) => (isRead(mail) ? mail.MailID : []));
    return this.requestForEachMail("Del_Mail", ({ MailID }) => readIds.includes(MailID));
  }

  c2sReadAllMail() {
    return this.requestForEachMail("See_Mail", (mail) => !mail.IsSee);
  }

  /**
   * Sends a request for each matching mail. Each is checked again before its request, because it may have
   * been deleted.
   */
  private async requestForEachMail(message: "Del_Mail" | "See_Mail", isMatch: (mail: GameMail) => boolean) {
    for (const { MailID: MailId } of this.getMails()) {
      const mail = this.getMailInfoById(MailId);
      if (mail && isMatch(mail)) await sendRequestOnce(message, { MailId });
    }
  }

  private getMails(): GameMail[] {
    return [...(GameDataPlayer.getGamePlayer().MailMgr?.Mails.values() ?? [])];
  }
}

bus.setModule("gamedata_mail", GameDataMail);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_mail: typeof GameDataMail;
  }
}
