import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { ButtonEventInterface, showRefusal } from "#scripts/game_data/button_event_behavior";
import { type ItemStack, parseItemStacks } from "#scripts/game_data/item_stacks";
import { showRewards } from "#scripts/game_data/show_rewards";
import { COIN_ID } from "#scripts/global/definitions/currencies";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { FlyAnimType } from "#scripts/global/widgets/fly_anim";
import { openWindow } from "#scripts/global/windows/open_window";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { messageManager } from "#scripts/protocol/message_manager";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { GameDataMail, REWARDTYPE } from "./gamedata_mail";

/** Counts at or above this number are abbreviated. */
const MIN_ABBREVIATED_COUNT = 100_000;
/** Number of icons that fly out of a claimed mail. */
const FLYING_ICON_COUNT = 2;

export function formatCount({ ItemId, Count }: ItemStack) {
  const count = Number(Count);
  return ItemId === COIN_ID || count >= MIN_ABBREVIATED_COUNT ? Util.formatNumber(count) : `${count}`;
}

/** A mail in the mailbox, with its first reward and its buttons. */
@component("mail_item")
export class MailItem extends CommonTableCell {
  @ncg("normal_bg") normalBg: Node;
  @ncg("normal_bg.get_reward") getReward: Node;
  @ncg("normal_bg.red_reward") readReward: Node;
  @ncg("vedio_bg") videoBg: Node;
  @ncg("vedio_bg.get_reward_ad") adButton: Node;
  @ncg("vedio_bg.get_reward_ad.face.title") adTitle: Node;
  @ncg("vedio_bg.get_reward_ad.face.video") adVideo: Node;
  @ncg("vedio_bg.get_reward_ad.face.share") adShare: Node;
  @ncg({ path: "desc", type: "Label" }) desc: Label;
  @ncg({ path: "time", type: "Label" }) time: Label;
  @ncg("new") newMark: Node;
  @ncg("item") item: Node;
  @ncg({ path: "item.icon", type: "Sprite" }) icon: Sprite;
  @ncg({ path: "item.num", type: "Label" }) num: Label;
  @ncg("item.mask") mask: Node;
  private mailId = 0;
  private shareId = "";
  private rewardType: number = REWARDTYPE.NONE;
  private rewardItemId = 0;

  override onLoad() {
    super.onLoad();
    messageManager.listen(ClientProtocols.Get_Mail_Rewards, this.onRewards, this);
    this.schedule(this.showTime, 1);
  }

  override updateView(_index: number, id: number) {
    const mail = GameDataMail.getInstance().getMailInfoById(id);
    if (!mail) return;
    this.mailId = id;
    this.shareId = mail.ShareId;
    this.rewardType = mail.Model || REWARDTYPE.NONE;
    this.desc.text = mail.MailDes;
    this.newMark.active = !mail.IsSee;
    this.showTime();
    this.showButtons(Boolean(mail.Readable));
    this.adButton.active = !mail.GetState;
    this.showReward([...mail.MailRewards.values()][0], Boolean(mail.GetState));
  }

  @ccg("normal_bg.get_reward")
  onClickGet() {
    GameDataMail.getInstance().c2sGetMailRewardById(this.mailId);
  }

  @ccg("normal_bg.red_reward")
  onClickRead() {
    const mail = GameDataMail.getInstance().getMailInfoById(this.mailId);
    if (mail) openWindow("mail_detail_window", mail);
    else GF.showTip("i18n_926");
  }

  @ccg("vedio_bg.get_reward_ad")
  async onClickAd() {
    const { mailId, rewardType } = this;
    // Don't let the player watch a video for a reward that was already claimed.
    if (GameDataMail.getInstance().getMailInfoById(mailId)?.GetState) return;
    try {
      // Use the mail's ID as the key, because the list reuses its cells for other mail.
      const response = await runExclusively(`mail ${mailId}`, async () =>
        ButtonEventInterface.btnClickEvent(rewardType, mailId, this.shareId),
      );
      if (!response) return;
      if (this.item.activeInHierarchy) this.animateReward(response.argument_1 ?? 0);
      else showRewards(response.Rewards);
    } catch (reason) {
      // Show no message for shares, because the player may have closed the share dialog.
      if (rewardType !== REWARDTYPE.MAIL_REWARD_SHARE) showRefusal(reason);
    }
  }

  private showTime() {
    const { ExpireTime = 0 } = GameDataMail.getInstance().getMailInfoById(this.mailId) ?? {};
    const secondsLeft = (ExpireTime - ServerTime.getServerTimeMS()) / TIME_ONE_SEC;
    this.time.text = `${TimeUtils.getFormatTime4(Math.max(0, secondsLeft))} i18n_927`;
  }

  private showButtons(isReadable: boolean) {
    const isNormal = this.rewardType === REWARDTYPE.NONE;
    this.normalBg.active = isNormal;
    this.videoBg.active = !isNormal;
    this.readReward.active = isReadable;
    this.getReward.active = !isReadable;
    const isVideo = this.rewardType === REWARDTYPE.MAIL_REWARD_VEDIO;
    const isFree = isVideo && Boolean(ButtonEventInterface.getBtnAdStatus(this.rewardType).freeTag);
    this.adVideo.active = isVideo && !isFree;
    this.adTitle.active = isFree;
    this.adShare.active = this.rewardType === REWARDTYPE.MAIL_REWARD_SHARE;
  }

  private showReward(reward: ItemStack | undefined, isClaimed: boolean) {
    this.item.active = reward !== undefined;
    this.rewardItemId = reward?.ItemId ?? 0;
    if (!reward) return;
    GF.setTexture(this.icon, GF.getLocalItemPath(reward.ItemId));
    this.num.text = formatCount(reward);
    this.mask.active = isClaimed;
  }

  private onRewards({ Code, MailId, Rewards }: ResponseFields<typeof ClientProtocols.Get_Mail_Rewards>) {
    // The response is also successful if there was nothing to claim, so check for rewards.
    if (!Code && parseItemStacks(Rewards).length > 0) this.animateReward(MailId ?? 0);
  }

  /** Animates the reward of a claimed mail. `mailId` 0 stands for all mail that needs no ad. */
  private animateReward(mailId: number) {
    const isConcerned = mailId === this.mailId || (mailId === 0 && this.rewardType === REWARDTYPE.NONE);
    if (!this.isAlive || !isConcerned || !this.item.activeInHierarchy || !this.rewardItemId) return;
    Notifier.trigger(GameEventType.FlyItem, {
      flyType: FlyAnimType.Small,
      itemId: this.rewardItemId,
      itemNum: FLYING_ICON_COUNT,
      startWorldPosOrNode: this.item,
    });
  }
}
