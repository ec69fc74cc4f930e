import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import "#scripts/client_core/time/time_scheduler";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { GuideUtils } from "#scripts/commons/guide/guide_utils";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { BannerListData } from "./banner_list_data";
import { BannerListItemCommon } from "./banner_list_item_common";

/** Lists running events, with one banner each. */
@component("banner_list_window")
export class BannerListWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/activity/banner_list/banner_list_window";

  override mask = 204;
  override displayType = DisplayType.MaskOpacity;

  @ncg("win_node") override windowNode: Node | undefined = undefined;
  @ncg({ path: "win_node.common_table_view", type: "common_table_view" }) list: CommonTableView;
  private tab = 0;

  override onLoad() {
    super.onLoad();
    const refresh = () => this.updateView(true);
    Notifier.listen(FrameEvent.TIME_HOURLY, refresh, this);
    Notifier.listen(GameEventType.ACTIVITY_OPEN_STATE_UPDATE, refresh, this);
    Notifier.listen(GameEventType.GUIDE_AUTO_SCROLL, this.onAutoScroll, this);
    registerGuideTargets(this, {
      activity: ({ id }: { id?: number }) => (id ? this.findItem(id)?.getGotoNode() : undefined),
    });
  }

  override onShow({ listType = 0 }: { listType?: number } = {}) {
    this.tab = listType;
    this.updateView();
  }

  @ccg("win_node.close:but")
  onClickClose() {
    this.close();
  }

  private updateView(keepsScrollPosition = false) {
    const entries = BannerListData.getValidActivitys(this.tab);
    if (entries.length === 0) return this.close();
    this.list.createCellListByData(BannerListData.getSoreList(entries), keepsScrollPosition);
  }

  private onAutoScroll({ name, id }: { name?: string; id?: number }) {
    if (name !== "banner_list_window" || !id) return;
    const entries = (this.list.getCellDatalist() ?? []) as readonly { ID: number }[];
    this.list.scrollToIndexItem(
      Math.max(
        0,
        entries.findIndex(({ ID }) => ID === id),
      ),
    );
  }

  private findItem(id: number) {
    const { content } = this.list;
    const getBanner = (node: Node) => node.getComponent(BannerListItemCommon);
    const found = content && GuideUtils.walkTwoLevel(content, (node) => getBanner(node)?.getId() === id);
    return found && getBanner(found);
  }
}
