import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { HIDDEN_VERSION } from "#scripts/game_data/rules/crossover_rules";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";

/** Cards that were sent and received, latest first. */
@component("linkage_card_record_window")
export class LinkageCardRecordWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/activity/linkage_card/linkage_card_record_window";

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg({ path: "windowNode.common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg("windowNode.none") none: Node;

  override onLoad() {
    super.onLoad();
    const records = [...(GameDataPlayer.getGamePlayer().LinkageCardMgr?.Records.values() ?? [])]
      .filter(({ Ver }) => Ver !== HIDDEN_VERSION)
      .sort((a, b) => b.RecordTime - a.RecordTime);
    this.none.active = records.length === 0;
    this.list.createCellListByData(records);
  }

  @ccg("windowNode.btn_close")
  onClickClose() {
    this.close();
  }
}

export { LinkageCardRecordWindow as default };
