import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { showItems } from "#scripts/commons/goods/show_items";
import { claim } from "#scripts/game_data/claim";
import { parseItems } from "#scripts/game_data/tables/items";
import { Util } from "#scripts/global/definitions/util";
import { MineRegionRankData } from "./mine_region_rank_data";

interface Milestone {
  ID: number;
  Depth: number;
  Reward: string;
}

interface MilestoneProgress {
  cfgs: readonly Milestone[];
  /** `status` has the IDs of the milestones that were claimed. */
  data: { progress: number; status: readonly (number | string)[] };
}

/**
 * The first milestone (a number of dug blocks) whose reward wasn't claimed yet, with the progress towards it.
 * Once all were claimed, the last one.
 */
@component("mine_region_pro")
export class MineRegionPro extends BaseComponent {
  @ncg({ path: "bar", type: "ProgressBar" }) bar: ProgressBar;
  @ncg("bar.text:lab") text: Label;
  @ncg("reward") reward: Node;
  @ncg({ path: "claim:but", type: "Node" }) claimButton: Node;
  @ncg("done") done: Node;
  private shownMilestone: Milestone | undefined = undefined;

  initData({ cfgs, data: { progress, status } }: MilestoneProgress) {
    this.initParse();
    const claimed = new Set(status.map(Number));
    const nextMilestone = cfgs.find(({ ID }) => !claimed.has(ID));
    const shownMilestone = nextMilestone ?? cfgs.at(-1);
    this.done.active = nextMilestone === undefined;
    const isReached = nextMilestone !== undefined && progress >= nextMilestone.Depth;
    // After a run, the server mails the rewards instead.
    this.claimButton.active = isReached && MineRegionRankData.isActiviting();
    this.text.text = `${Util.formatNumber(progress, 100_000)}/${Util.formatNumber(shownMilestone?.Depth ?? 0, 100_000)}`;
    this.bar.progress = shownMilestone ? Math.min(1, progress / shownMilestone.Depth) : 0;
    if (shownMilestone === this.shownMilestone) return;
    this.shownMilestone = shownMilestone;
    showItems(this.reward, parseItems(shownMilestone?.Reward ?? "").slice(0, 1), { scale: 0.76 });
  }

  @ccg("claim:but")
  onClickClaim() {
    if (this.shownMilestone) void claim("Get_Rank_Mine_Reward", { ID: this.shownMilestone.ID });
  }
}
