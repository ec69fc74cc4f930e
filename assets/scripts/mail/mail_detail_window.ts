import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { Label } from "#engine/widgets/label";
import type { RichText } from "#engine/widgets/rich_text";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import type { GameMail } from "#scripts/entity/mail_records";
import { claim } from "#scripts/game_data/claim";
import { ConfigLoad } from "#scripts/game_data/config_load";
import type { ItemStack } from "#scripts/game_data/item_stacks";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { withOutline } from "#scripts/global/definitions/with_outline";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { GameDataMail } from "./gamedata_mail";
import { MailDetailItem } from "./mail_detail_item";

/** Height of the text area, with rewards below it and without. */
const TEXT_HEIGHTS = { withRewards: 230, alone: 530 };

/** An opened mail. */
@component("mail_detail_window")
export class MailDetailWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/mail/mail_detail_window";
  static override readonly values = ["itemPre"];

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg("window.title_bg.title:lab") title: Label;
  @ncg("window.des_ScrollView") textArea: Node;
  @ncg("window.des_ScrollView.view") textView: Node;
  @ncg("window.des_ScrollView.view.content.des:ric") text: RichText;
  @ncg("window.reward") reward: Node;
  @ncg("window.reward.ScrollView.view.itemV") items: Node;
  @ncg("window.btn_rec") claimButton: Node;
  @ncg("window.btn_del") deleteButton: Node;
  declare itemPre: Prefab;
  private mail: GameMail;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.onLogin, this);
  }

  override onShow(mail: GameMail) {
    this.mail = mail;
    this.title.text = mail.MailDes;
    this.text.text = withOutline(getBody(mail));
    this.refresh();
  }

  @ccg("window.btn_rec")
  async onClickClaim() {
    const { mail } = this;
    if (!GameDataMail.getInstance().checkIsVaildById(mail.MailID)) {
      GF.showTip("i18n_926");
      this.close();
      return;
    }
    const response = await claim("Get_Mail_Rewards", { MailId: mail.MailID });
    if (!response || !this.isAlive) return;
    mail.GetState = 1;
    this.refresh();
  }

  @ccg("window.btn_del")
  async onClickDelete() {
    const response = await sendRequestOnce("Del_Mail", { MailId: this.mail.MailID });
    if (response && !response.Code && this.isAlive) this.close();
  }

  @ccg("window.btn_close")
  onClickClose() {
    this.close();
  }

  /** Redraws the mail after a login: its rewards may have been paid although the response was lost. */
  private onLogin() {
    if (!this.isShow) return;
    const mail = GameDataMail.getInstance().getMailInfoById(this.mail.MailID);
    if (mail) this.onShow(mail);
  }

  private refresh() {
    const rewards: ItemStack[] = [...this.mail.MailRewards.values()];
    const canClaim = !this.mail.GetState && rewards.length > 0;
    this.claimButton.active = canClaim;
    this.deleteButton.active = !canClaim;
    this.reward.active = rewards.length > 0;
    const height = rewards.length > 0 ? TEXT_HEIGHTS.withRewards : TEXT_HEIGHTS.alone;
    // Only the lower edges move, because the nodes are anchored at the top.
    for (const node of [this.textArea, this.textView]) node.height = height;
    // This request makes the server mark the mail as read.
    if (!canClaim) GameDataMail.getInstance().c2sGetMailRewardById(this.mail.MailID);
    this.showRewards(rewards, !canClaim);
  }

  private showRewards(rewards: readonly ItemStack[], isClaimed: boolean) {
    for (const [index, reward] of rewards.entries()) {
      const node = this.items.children[index] ?? this.items.addChild(UIUtils.instantiate(this.itemPre));
      node.active = true;
      (node.getComponent(MailDetailItem) ?? node.addComponent(MailDetailItem)).init(reward, isClaimed);
    }
    for (const spare of this.items.children.slice(rewards.length)) spare.active = false;
  }
}

function getBody({ Source, ConfId, Content }: GameMail) {
  if (Source === "SystemMail") return ConfigLoad.MailConfigData.getOne(ConfId)?.content ?? "";
  return Content.replaceAll("\\n", "\n");
}
