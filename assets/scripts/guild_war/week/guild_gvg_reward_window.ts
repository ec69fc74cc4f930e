import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Toggle } from "#engine/widgets/toggle";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { ConfigLoad } from "#scripts/game_data/config_load";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import type { WarPrize } from "./guild_gvg_reward_cell";

enum Tab {
  Guild = 0,
  Personal = 1,
}

const PERSONAL_REWARD_TYPE = 2;
const TOGGLES_PATH = "bg.TOP.togglebg.toggleContainer";
const tabs = [Tab.Guild, Tab.Personal].map((tab) => ({
  node: `${TOGGLES_PATH}.toggle${tab}`,
  customEventData: tab,
}));

/** Prizes of the guild war by rank, for guilds and for players. */
@component("guild_gvg_reward_window")
export class GuildGvgRewardWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/guild/guild_gvg/guild_gvg_reward_window";

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg("bg") override windowNode: Node | undefined = undefined;
  @ncg({ path: `${TOGGLES_PATH}.toggle0`, type: "Toggle" }) guildToggle: Toggle;
  @ncg({ path: "bg.bg.common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg("bg.bg.guild") guildHeader: Node;
  @ncg({ path: "bg.bg.guild.label", type: "Label" }) warLabel: Label;
  @ncg("bg.bg.guild.sub") subArrow: Node;
  @ncg("bg.bg.guild.add") addArrow: Node;
  @ncg("bg.bg.personal") personalHeader: Node;
  @ncg("bg.lbl_title") title: Node;
  private showIndex = -1;
  /** Index of the war whose guild prizes are shown. The first wars have smaller prizes than later ones. */
  private warIdx = 0;

  override onShow() {
    this.guildToggle.setQuietly(true);
    this.showTab(Tab.Guild);
  }

  @ccg(tabs)
  onClickTab(_event: unknown, tab: Tab) {
    this.showTab(tab);
  }

  private showTab(tab: Tab) {
    if (tab === this.showIndex) return;
    this.showIndex = tab;
    const isGuild = tab === Tab.Guild;
    this.guildHeader.active = isGuild;
    this.title.active = isGuild;
    this.personalHeader.active = !isGuild;
    if (isGuild) this.showWar(this.warIdx);
    else this.showPersonal();
  }

  @ccg([
    { node: "bg.bg.guild.sub", customEventData: -1 },
    { node: "bg.bg.guild.add", customEventData: 1 },
  ])
  onClickArrow(_event: unknown, step: number) {
    this.showWar(this.warIdx + step);
  }

  private showWar(index: number) {
    const table = ConfigLoad.GVGAwardConfigData;
    const max = table.getWarCount() - 1;
    this.warIdx = Math.max(0, Math.min(max, index));
    this.subArrow.active = this.warIdx > 0;
    this.addArrow.active = this.warIdx < max;
    this.warLabel.text = `i18n_12382(${this.warIdx + 1})`;
    this.showPrizes(table.getGuildRewards(this.warIdx));
  }

  private showPersonal() {
    const rows = ConfigLoad.GVGAwardConfigData.getRewards(PERSONAL_REWARD_TYPE);
    this.showPrizes(rows?.filter(({ WarIdStart, WarIdEnd }) => WarIdStart <= 1 && 1 <= WarIdEnd));
  }

  private showPrizes(rows: TableRow<"GVGAwardConfigData">[] = []) {
    const prizes = rows.map((row): WarPrize => ({ ...row, isLast: row === rows.at(-1) }));
    this.list.createCellListByData(prizes);
  }

  @ccg("bg.close")
  onClickClose() {
    this.close();
  }
}
