import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import type { Toggle } from "#engine/widgets/toggle";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { getLeagueIconPath } from "#scripts/commons/fights/arena_players";
import type { RankReward } from "#scripts/commons/rewards/arena_reward_item";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PopUp } from "#scripts/global/windows/pop_up";
import GameDataPvpArena from "./gamedata_pvp_arena";

const arena = GameDataPvpArena.instance;

const REWARD_COLUMNS = ["dailyRewards", "weeklyRewards", "kingRewards"] as const;
const TOGGLE_PATH = "window.tabs.Toggle";

/** Rewards for each rank, in the player's league and in the others. */
@component("arena_pvp_reward_window")
export class ArenaPvpRewardWindow extends PopUp {
  static readonly resPath = "prefab/hall/arena/arena_pvp_reward_window";

  @ncg({ path: "window.league.icon", type: "Sprite" }) icon: Sprite;
  @ncg("window.league.name:lab") nameLabel: Label;
  @ncg("window.league.own") ownLeague: Node;
  @ncg("window.league.back:but") back: Button;
  @ncg("window.league.next:but") nextButton: Button;
  @ncg({ path: `${TOGGLE_PATH}1`, type: "Toggle" }) firstToggle: Toggle;
  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;
  @ncg("window.none") none: Node;
  /** Number of leagues by which the shown league is above the player's own. Negative if it is below. */
  private leagueOffset = 0;
  private tab: (typeof REWARD_COLUMNS)[number] = REWARD_COLUMNS[0];

  override onShow() {
    this.leagueOffset = 0;
    this.tab = REWARD_COLUMNS[0];
    this.firstToggle.setQuietly(true);
    this.refresh();
  }

  @ccg([
    { node: `${TOGGLE_PATH}1`, customEventData: 0 },
    { node: `${TOGGLE_PATH}2`, customEventData: 1 },
    { node: `${TOGGLE_PATH}3`, customEventData: 2 },
  ])
  onClickTab(_event: unknown, tab: number) {
    this.tab = REWARD_COLUMNS[tab];
    this.refresh();
  }

  @ccg([
    { node: "window.league.back:but", customEventData: -1 },
    { node: "window.league.next:but", customEventData: 1 },
  ])
  onClickLeague(_event: unknown, step: number) {
    this.leagueOffset += step;
    this.refresh();
  }

  private refresh() {
    const league = arena.getStageInfoByChange(this.leagueOffset);
    if (!league) return;
    GF.setTexture(this.icon, getLeagueIconPath(league.ID));
    this.nameLabel.text = league.name;
    this.ownLeague.active = this.leagueOffset === 0;
    this.back.node.active = arena.getStageInfoByChange(this.leagueOffset - 1) !== undefined;
    this.nextButton.node.active = arena.getStageInfoByChange(this.leagueOffset + 1) !== undefined;

    const ownRow = this.leagueOffset === 0 ? arena.getMyRewardInfo() : undefined;
    const rows = arena.getRewardInfoByStage(league.ID).filter((row) => row[this.tab].length > 0);
    const rewards = rows.map((row): RankReward => {
      const { rankStart: first, rankEnd: last } = row;
      return { first, last, rewards: row[this.tab], isOwn: row === ownRow };
    });
    this.none.active = rewards.length === 0;
    this.list.clearCellList();
    this.list.createCellListByData(rewards);
    const ownIndex = rewards.findIndex(({ isOwn }) => isOwn);
    if (ownIndex > 0) this.list.scrollToIndexItem(ownIndex);
  }
}
