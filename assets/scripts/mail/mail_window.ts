import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType, DisplayType } from "#scripts/client_core/screens/ui_enum";
import { GameEventType } from "#scripts/global/facts/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { GameDataMail } from "./gamedata_mail";

/** The mailbox. */
@component("mail_window")
export class MailWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/mail/mail_window";

  override mask = 204;
  override displayType = DisplayType.FullCover;
  override animType = AnimationType.Scale;
  override autoRelease = false;

  @ncg("win_node") override windowNode: Node | undefined = undefined;
  @ncg({ path: "win_node.common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg("win_node.none") none: Node;

  override onShow() {
    Notifier.listen(GameEventType.MAIL_UPDATE, this.updateList, this);
    this.updateList();
  }

  override onClose() {
    Notifier.ignore(GameEventType.MAIL_UPDATE, this.updateList, this);
    GameDataMail.getInstance().c2sReadAllMail();
  }

  private updateList() {
    const ids = GameDataMail.getInstance().getVaildKeys();
    this.none.active = ids.length === 0;
    this.list.createCellListByData(ids, true);
  }

  @ccg("win_node.btn_get_all")
  onClickGetAll() {
    GameDataMail.getInstance().c2sGetAllMailReward();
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
