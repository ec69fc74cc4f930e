import { component } from "#engine/component";
import type { Prefab } from "#engine/prefab";
import { BattlepassBassCell } from "./battlepass_bass_cell";
import { BattlePassData, type RewardRowState } from "./battlepass_data";
import type { BattlepassRewardExtarPanel } from "./battlepass_reward_extar_panel";
import type { BattlepassRewardItemPanel } from "./battlepass_reward_item_panel";

/** List entry that stands for the extra reward after the last level. */
export const EXTRA_REWARD = "extra";

/** A row of the track: a level with two or three rewards, or the extra reward after the last level. */
@component("battlepass_reward_cell")
export class BattlepassRewardCell extends BattlepassBassCell {
  static override readonly values = ["extraPanel", "twoSlots", "threeSlots"];

  declare extraPanel: Prefab;
  declare twoSlots: Prefab;
  declare threeSlots: Prefab;

  override updateView(_index: number, entry: RewardRowState | typeof EXTRA_REWARD) {
    if (entry === EXTRA_REWARD) {
      this.showPanel<BattlepassRewardExtarPanel>(this.extraPanel, "battlepass_reward_extar_panel").refresh();
      return;
    }
    const prefab = BattlePassData.isSenorBattlePass() ? this.threeSlots : this.twoSlots;
    this.showPanel<BattlepassRewardItemPanel>(prefab, "battlepass_reward_item_panel").refresh(entry);
  }
}
