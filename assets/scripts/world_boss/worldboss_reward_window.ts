import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Toggle } from "#engine/widgets/toggle";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { RankReward } from "#scripts/commons/rewards/arena_reward_item";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PopUp } from "#scripts/global/windows/pop_up";
import GameDataWorldBoss from "./gamedata_worldboss";

const KINDS = ["player", "guild"] as const;
const TOGGLE_PATH = "window.tabs.Toggle";

interface RewardOpening {
  /** 0 for players, 1 for guilds. */
  page: number;
}

/** Rewards by rank. They are paid when the next boss appears. */
@component("worldboss_reward_window")
export class WorldbossRewardWindow extends PopUp {
  static readonly resPath = "prefab/hall/worldboss/worldboss_reward_window";

  @ncg("window.boss:lab") bossNameLabel: Label;
  @ncg({ list: `${TOGGLE_PATH}[1-2]`, type: "Toggle" }) toggles: Toggle[];
  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;

  private page = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.WORLDBOSS_CHANGE, () => this.onShow({ page: this.page }), this);
  }

  override onShow({ page }: RewardOpening = { page: 0 }) {
    this.bossNameLabel.text = GameDataWorldBoss.getCurBossName();
    this.toggles[page]?.setQuietly(true);
    this.showPage(page);
  }

  @ccg([
    { node: `${TOGGLE_PATH}1`, customEventData: 0 },
    { node: `${TOGGLE_PATH}2`, customEventData: 1 },
  ])
  onClickTab(_event: unknown, page: number) {
    this.showPage(page);
  }

  private showPage(page: number) {
    this.page = page;
    const kind = KINDS[page] ?? "player";
    const field = GameDataWorldBoss.getCurBossFieldId();
    const ownRank =
      kind === "guild" ? GameDataWorldBoss.getSelfGuildRankData() : GameDataWorldBoss.getSelfPlayerRankData();
    const ownMin = ownRank?.idx ? GameDataWorldBoss.getRewardByIdx(kind, field, ownRank.idx)?.min : undefined;
    const rewards = GameDataWorldBoss.getRewards(kind, field).map(({ min, max, reward }): RankReward => {
      const last = max === Number.MAX_VALUE ? undefined : max;
      return { first: min, last, rewards: reward.split(","), isOwn: min === ownMin };
    });
    this.list.clearCellList();
    this.list.createCellListByData(rewards);
    const ownIndex = rewards.findIndex(({ isOwn }) => isOwn);
    if (ownIndex > 0) this.list.scrollToIndexItem(ownIndex);
  }
}
