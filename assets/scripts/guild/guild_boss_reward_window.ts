import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { showItems } from "#scripts/commons/goods/show_items";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PopUp } from "#scripts/global/windows/pop_up";

interface RewardRow {
  title: string;
  items: readonly string[];
}

/** A row of rewards for a guild boss, with a title that says what they are for. */
@component("guild_boss_reward_cell")
export class GuildBossRewardCell extends CommonTableCell {
  @ncg("title:lab") title: Label;
  @ncg("items") items: Node;

  override updateView(_index: number, { title, items }: RewardRow) {
    this.title.text = title;
    showItems(this.items, items, { scale: 0.7 });
  }
}

/** Rewards of a guild boss: for taking part, for the last hit, and by rank. */
@component("guild_boss_reward_window")
export class GuildBossRewardWindow extends PopUp {
  static readonly resPath = "prefab/hall/guild/guild_boss/guild_boss_reward_window";

  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;

  override onShow({ bossId }: { bossId: number }) {
    this.list.createCellListByData(getRewardRows(bossId));
  }
}

/** Returns a boss's rewards. Entries of `RankReward` have the form "first;last;item:count". */
function getRewardRows(bossId: number): RewardRow[] {
  const row = ConfigLoad.GuildBossConfigData.getOne(bossId);
  if (!row) return [];
  const ranks = row.RankReward.map((entry) => {
    const [first, last, items] = entry.split(";");
    return { title: `i18n_776(${first === last ? first : `${first}-${last}`})`, items: [items] };
  });
  return [
    { title: "i18n_31710034", items: row.ChallengeReward },
    { title: "i18n_31710035", items: row.KillReward },
    ...ranks,
  ];
}
