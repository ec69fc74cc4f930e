import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { Label } from "#engine/widgets/label";
import type { RichText } from "#engine/widgets/rich_text";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { RewardStatus } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { withOutline } from "#scripts/global/definitions/with_outline";
import { ClaimState } from "#scripts/global/items/reward_base";
import { parseReward } from "#scripts/global/items/reward_entry";
import { RewardItem } from "#scripts/global/items/reward_item";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { LineupRecommend, parseGloops, type Recommendation } from "./lineup_recommend";
import { LineupRecommendItem } from "./lineup_recommend_item";

const COMPLETE_COLOR = "#39E005";
const INCOMPLETE_COLOR = "#F72025";

/** The reward for a team. A tap claims it once the team is complete. */
@component("lineup_recommend_reward")
export class LineupRecommendReward extends RewardItem {
  rowId = 0;

  override onClickIntroduce() {
    if (LineupRecommend.getRewardState(this.rowId) === RewardStatus.CanRecevie)
      LineupRecommend.requestReward(this.rowId);
    else super.onClickIntroduce();
  }
}

@component("lineup_recommend_cell")
export class LineupRecommendCell extends CommonTableCell {
  static override readonly values = ["pfbBlop"];

  @ncg({ path: "top.name", type: "Label" }) nameLabel: Label;
  @ncg({ path: "top.Layout.progress", type: "RichText" }) progress: RichText;
  @ncg({ path: "btm.des", type: "Label" }) descriptionLabel: Label;
  @ncg({
    path: "top.Layout.reward.content.reward_item",
    comp: LineupRecommendReward,
    type: LineupRecommendReward,
  })
  reward: LineupRecommendReward;
  @ncg("top.Layout.reward.redpoint") redpoint: Node;
  @ncg("content") content: Node;
  declare pfbBlop: Prefab;
  private row: Recommendation | undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.LINEUP_RECOMMEND_STATE_CHANGE, this.updateReward, this);
    Notifier.listen(GameEventType.GAME_DATA_ROLE, this.onRosterChanged, this);
  }

  override updateView(_index: number, row: Recommendation) {
    this.row = row;
    this.nameLabel.text = row.Name;
    this.descriptionLabel.text = row.Desc;
    this.reward.node.active = Boolean(row.Reward);
    this.reward.rowId = row.ID;
    this.updateOwnedGloops(row);
  }

  /**
   * Updates the team when the player gets a gloop. If `changedGloop` is set, only the level or experience of
   * that gloop has changed.
   */
  private onRosterChanged(changedGloop?: object) {
    if (this.row && !changedGloop) this.updateOwnedGloops(this.row);
  }

  private updateOwnedGloops(row: Recommendation) {
    this.showProgress(row);
    this.updateReward();
    this.showGloops(row);
  }

  private showProgress(row: Recommendation) {
    const totalCount = parseGloops(row).length;
    const ownedCount = LineupRecommend.getObtainBlopCount(row.ID);
    const [ownedColor, totalColor] =
      ownedCount >= totalCount ? [COMPLETE_COLOR, COMPLETE_COLOR] : [INCOMPLETE_COLOR, "#ffffff"];
    const count = `<color=${ownedColor}>${ownedCount}</color><color=${totalColor}>/${totalCount}</color>`;
    this.progress.text = withOutline(`i18n_8001844${count}`);
  }

  private updateReward() {
    const { row } = this;
    if (!row) return;
    const status = LineupRecommend.getRewardState(row.ID);
    const state = status === RewardStatus.HasRecevie ? ClaimState.Received : ClaimState.Normal;
    if (row.Reward) this.reward.init({ data: parseReward(row.Reward), state, isGray: false });
    this.redpoint.active = status === RewardStatus.CanRecevie;
  }

  private showGloops(row: Recommendation) {
    this.content.destroyAllChildren();
    for (const { gloopId, slot } of parseGloops(row)) {
      const node = this.content.addChild(UIUtils.instantiate(this.pfbBlop));
      node.addComponent(LineupRecommendItem).init(gloopId, slot);
    }
  }
}
