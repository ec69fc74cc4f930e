import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { type PassStep, WeekBattlePass } from "./week_battle_pass_manager";
import { WeekBattlePassSlot } from "./week_battle_pass_slot";

const getSlotOptions = (index: number) => ({
  path: `reward${index}`,
  comp: WeekBattlePassSlot,
  type: WeekBattlePassSlot,
});

/** A step of the week pass: its score on the track, the free reward, and the two that require the pass. */
@component("week_battle_pass_item")
export class WeekBattlePassItem extends CommonTableCell {
  static override readonly values = ["bgGod", "bgGray", "bgBlue", "bgRed"];

  /** Background of the second paid reward. */
  bgGod = "";
  /** Background of claimed rewards. */
  bgGray = "";
  /** Background of the free reward. */
  bgBlue = "";
  /** Background of the first paid reward. */
  bgRed = "";

  @ncg("lv_bg.count:lab") count: Label;
  @ncg({ path: "ProgressBar:pro", type: "ProgressBar" }) progress: ProgressBar;
  @ncg(getSlotOptions(0)) freeSlot: WeekBattlePassSlot;
  @ncg(getSlotOptions(1)) paidSlot1: WeekBattlePassSlot;
  @ncg(getSlotOptions(2)) paidSlot2: WeekBattlePassSlot;

  override updateView(_index: number, { ID, BpScore, FreeReward, Reward }: PassStep) {
    this.count.text = `${BpScore}`;
    this.progress.progress = WeekBattlePass.getProgress(ID);

    this.freeSlot.show({
      reward: FreeReward[0],
      status: WeekBattlePass.getFreeRewardStatus(ID),
      isLocked: false,
      background: this.bgBlue,
      claimedBackground: this.bgGray,
      claim: () => WeekBattlePass.requestClaimFreeReward(ID),
    });
    const paidState = {
      status: WeekBattlePass.getPayRewardStatus(ID),
      isLocked: !WeekBattlePass.isBuyAdvance(),
      claimedBackground: this.bgGray,
      claim: () => WeekBattlePass.requestClaimPayReward(ID),
    };
    this.paidSlot1.show({ ...paidState, reward: Reward[0], background: this.bgRed });
    this.paidSlot2.show({ ...paidState, reward: Reward[1], background: this.bgGod });
  }
}
