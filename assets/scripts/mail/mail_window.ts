import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { setButtonReady } from "#scripts/global/widgets/button_look";
import { GameDataMail } from "./gamedata_mail";

@component("mail_window")
export class MailWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/mail/mail_window";

  override mask = 204;
  override displayType = DisplayType.FullCover;
  override autoRelease = false;

  @ncg("win_node") override windowNode: Node | undefined = undefined;
  @ncg({ path: "win_node.common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg("win_node.none") none: Node;
  @ncg({ path: "win_node.btn_get_all", type: "Button" }) claimAllButton: Button;
  @ncg({ path: "win_node.btn_del_all", type: "Button" }) deleteAllButton: Button;

  override onShow() {
    Notifier.listen(GameEventType.MAIL_UPDATE, this.updateList, this);
    this.updateList();
  }

  override onClose() {
    Notifier.ignore(GameEventType.MAIL_UPDATE, this.updateList, this);
    GameDataMail.getInstance().c2sReadAllMail();
  }

  private updateList() {
    const mails = GameDataMail.getInstance();
    const ids = mails.getVaildKeys();
    const canClaim = mails.canGetNormalReward();
    setButtonReady(this.claimAllButton, canClaim);
    // Ignore a quick second tap after everything was claimed.
    this.claimAllButton.actionKey = canClaim;
    setButtonReady(this.deleteAllButton, mails.canDelete(), "red");
    this.none.active = ids.length === 0;
    this.list.createCellListByData(ids, true);
  }

  @ccg("win_node.btn_get_all")
  onClickGetAll() {
    const mails = GameDataMail.getInstance();
    if (mails.canGetNormalReward()) mails.c2sGetAllMailReward();
    else GF.showTip("i18n_1002");
  }

  @ccg("win_node.btn_del_all")
  onClickDelAll() {
    GameDataMail.getInstance().c2sDelAllMailReward();
  }

  @ccg("win_node.close")
  onClickClose() {
    this.close();
  }
}
