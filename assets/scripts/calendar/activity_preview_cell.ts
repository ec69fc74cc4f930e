import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { parseItems } from "#scripts/game_data/tables/items";
import { ActivityTimeState, RewardStatus } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { ClaimState } from "#scripts/global/items/reward_base";
import { parseReward } from "#scripts/global/items/reward_entry";
import { RewardItem } from "#scripts/global/items/reward_item";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { ActivityPreviewData } from "./activity_preview_data";
import type { ActivityPreviewCellData } from "./activity_preview_entry";

const IMAGE_FOLDER = "images/hall/activity/activity_preview/";
/** Scale of a gift with one item. Up to four fit at half the size. */
const ITEM_SCALE = 0.84;

/** An item of a daily gift. A tap claims the gift if it is available. */
@component("activity_preview_reward")
export class ActivityPreviewReward extends RewardItem {
  entry: ActivityPreviewCellData | undefined = undefined;

  override onClickIntroduce() {
    if (this.entry?.getRewardState() === RewardStatus.CanRecevie)
      ActivityPreviewData.requestReward(this.entry.id);
    else super.onClickIntroduce();
  }
}

/** An event of the calendar. */
@component("activity_preview_cell")
export class ActivityPreviewCell extends CommonTableCell {
  @ncg("node_notopen") notOpenMark: Node;
  @ncg("bg_cell_underway") waiting: Node;
  @ncg("node_underway") underway: Node;
  @ncg("node_time.time:lab") timeLabel: Label;
  @ncg("icon:spr") icon: Sprite;
  @ncg("node_layout.name:lab") nameLabel: Label;
  @ncg("node_layout.info:lab") infoLabel: Label;
  @ncg("reward") reward: Node;
  @ncg({ list: "reward.content.item[1-4]", comp: ActivityPreviewReward, type: ActivityPreviewReward })
  giftCells: ActivityPreviewReward[];
  @ncg("reward.redpoint") redpoint: Node;
  @ncg("node_time_end") over: Node;
  @ncg("node_unLock") locked: Node;
  @ncg({ path: "node_unLock.text:lab", type: "Label" }) lockText: Label;
  private entry: ActivityPreviewCellData | undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.ACTIVITY_PREVIEW_STATE_CHANGE, this.redraw, this);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.redraw, this);
  }

  override updateView(_index: number, entry: ActivityPreviewCellData) {
    this.entry = entry;
    const { Name, Content, IconCDN } = entry.row;
    this.nameLabel.text = Name;
    this.infoLabel.text = Content;
    this.timeLabel.text = entry.getTimeText();
    GF.setTexture(this.icon, IconCDN ? `${IMAGE_FOLDER}${IconCDN}` : undefined);
    this.redraw();
  }

  private redraw() {
    const { entry } = this;
    if (!entry) return;
    const { state } = entry;
    const isComing = state === ActivityTimeState.notstart;
    this.underway.active = state === ActivityTimeState.running;
    this.locked.active = this.underway.active && !entry.isUnlocked();
    this.lockText.text = entry.getUnlockText();
    this.notOpenMark.active = isComing;
    this.waiting.active = isComing;
    this.over.active = state === ActivityTimeState.ended;
    this.reward.active = Boolean(entry.row.DailyReward);
    const status = entry.getRewardState();
    this.showGift(entry, status === RewardStatus.HasRecevie ? ClaimState.Received : ClaimState.Normal);
    this.redpoint.active = status === RewardStatus.CanRecevie;
  }

  private showGift(entry: ActivityPreviewCellData, state: ClaimState) {
    const items = parseItems(entry.row.DailyReward);
    const scale = items.length > 1 ? ITEM_SCALE / 2 : ITEM_SCALE;
    const isGray = entry.state === ActivityTimeState.notstart;
    for (const [i, cell] of this.giftCells.entries()) {
      cell.node.active = i < items.length;
      cell.entry = entry;
      if (items[i]) cell.init({ data: parseReward(items[i]), state, isGray, scale });
    }
  }
}
