import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { ToggleContainer } from "#engine/widgets/toggle_container";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType, DisplayType } from "#scripts/client_core/screens/ui_enum";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { DigTreasureData } from "./dig_treasure_data";
import { DigTreasureHelpCell } from "./dig_treasure_help_cell";

enum Page {
  Rewards = 0,
  Rules = 1,
}

/** The rewards of each layer, and the rules. */
@component("dig_treasure_help")
export class DigTreasureHelp extends BaseWindow {
  static readonly resPath = "prefab/hall/activity/dig_treasure/dig_treasure_help";
  static override readonly values = ["linePrefab"];

  override mask = 200;
  override animType = AnimationType.Scale;
  override displayType = DisplayType.FullCover;

  @ncg("bg") override windowNode: Node | undefined = undefined;
  @ncg({ path: "bg.toggleGroup", type: "ToggleContainer" }) toggles: ToggleContainer;
  @ncg({ path: "bg.reward_table_view", type: "common_table_view" }) rewards: CommonTableView;
  @ncg("bg.help_list") rules: Node;
  @ncg("bg.help_list.content") rowList: Node;
  declare linePrefab: Prefab;
  private page: Page | undefined = undefined;

  override onShow() {
    this.toggles.index = Page.Rewards;
    this.showPage(Page.Rewards);
  }

  @ccg(
    [Page.Rewards, Page.Rules].map((page) => ({
      node: `bg.toggleGroup.Toggle${page + 1}`,
      customEventData: page,
    })),
  )
  onClickPage(_touch: unknown, page: Page) {
    if (page !== this.page) this.showPage(page);
  }

  @ccg("bg.close")
  onClickClose() {
    this.close();
  }

  private showPage(page: Page) {
    this.page = page;
    this.rules.active = page === Page.Rules;
    this.rewards.node.active = page === Page.Rewards;
    if (page === Page.Rules) this.fillRules();
    else this.fillRewards();
  }

  private fillRewards() {
    if (this.rewards.cellDatalist?.length) return;
    const layers = DigTreasureData.TreasurePassRewardConfigData.getAll();
    this.rewards.createCellListByData(Object.values(layers).map(({ Reward }) => Reward));
  }

  private fillRules() {
    if (this.rowList.children.length > 0) return;
    for (const { desc } of ConfigLoad.HelpConfigData.getHelpList("Treasure")) {
      const node = this.rowList.addChild(GF.instantiate(this.linePrefab, "dig_treasure_help_cell"));
      node.getComponent(DigTreasureHelpCell)?.init(desc);
    }
  }
}
