import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import GameDataLinkageCard from "./gamedata_linkage_card";

/** All friends whom the player has invited. */
@component("linkage_card_friends_window")
export class LinkageCardFriendsWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/activity/linkage_card/linkage_card_friends_window";

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg({ path: "windowNode.common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg("windowNode.none") none: Node;

  override async onShow() {
    this.none.active = false;
    const friends = await GameDataLinkageCard.getInviteFriends();
    if (!this.isAlive) return;
    this.none.active = friends.length === 0;
    this.list.createCellListByData(friends);
  }

  @ccg("windowNode.btn_close")
  onClickClose() {
    this.close();
  }
}
