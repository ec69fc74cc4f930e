import { type ComponentName, component } from "#engine/component";
import type { Node } from "#engine/node";
import type { ScrollView } from "#engine/widgets/scroll_view";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { neighbour } from "#scripts/client_core/modules/business";
import type { BaseComponent } from "#scripts/client_core/screens/base_component";
import GameView from "#scripts/client_core/screens/game_view";
import { showBadges } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { GameDataSubscribe } from "#scripts/commons/events/gamedata_subscribe";
import { MineTool, ORE } from "#scripts/game_data/rules/mine_rules";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/facts/game_event";
import { GF } from "#scripts/global/facts/global_functions";
import { SystemTargetType } from "#scripts/global/facts/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import { askOnce } from "#scripts/protocol/ask_once";

const PLACES = "scroll_view.view.content.item.funcs";

/**
 * Components that show the state of each place, and the item that is used there. Some of these features may
 * be missing.
 */
const residents: [place: string, component: ComponentName, itemId?: number][] = [
  ["research", "homeland_item_view", ORE],
  ["mine", "homeland_item_view", MineTool.Pickaxe],
  ["guild", "guild_entrance"],
  ["territory", "territory_entrance"],
];

/** Overview of the player's land: laboratory, mine, guild and territory. */
@component("homeland_view")
export class HomelandView extends GameView {
  static readonly resPath = "prefab/hall/homeland/homeland_view";

  @ncg({ path: "scroll_view", type: "ScrollView" }) scrollView: ScrollView;
  @ncg(PLACES) places: Node;
  @ncg(`${PLACES}.research.btn`) researchButton: Node;
  @ncg(`${PLACES}.research.btn.redpoint`) researchBadge: Node;
  @ncg(`${PLACES}.mine.btn`) mineButton: Node;
  @ncg(`${PLACES}.guild.open.redpoint`) guildBadge: Node;
  @ncg(`${PLACES}.territory.open.redpoint`) territoryBadge: Node;

  override onLoad() {
    super.onLoad();
    for (const [place, name, itemId] of residents) {
      const node = this.places.getChildByName(place) as Node;
      GF.addScriptComponent<BaseComponent>(node, name)._initParams({ itemId });
    }
    showBadges({
      [RedDotKey.Territory]: this.territoryBadge,
      [RedDotKey.Guild]: this.guildBadge,
    });
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.showUnlocks, this);
    Notifier.listen(GameEventType.RESEARCH_REDPOINT, this.showResearchBadge, this);
    Notifier.listen(GameEventType.OPEN_MINE_VIEW, this.onClickMineBtn, this);
    this.showResearchBadge();
  }

  /** Starts in the middle of the picture, which has reached its full size by now. */
  override start() {
    super.start();
    this.scrollView.scrollToShare({ y: 0.5 });
  }

  override onShow() {
    this.showUnlocks();
  }

  private showUnlocks() {
    this.researchButton.active = SystemLock.isUnlock(SystemTargetType.RESEARCH);
    this.mineButton.active = SystemLock.isUnlock(SystemTargetType.MINE);
  }

  private showResearchBadge() {
    this.researchBadge.active = neighbour("gamedata_research").isRed();
  }

  @ccg(`${PLACES}.research.btn`)
  onClickResearchBtn() {
    openWindow("research_main_window");
    if (neighbour("gamedata_research").isResearching()) GameDataSubscribe.subReserch();
  }

  /** The window needs the mine's data, so request it first. */
  @ccg(`${PLACES}.mine.btn`)
  async onClickMineBtn() {
    const answer = await askOnce("MineOpen");
    if (answer && !answer.Code) openWindow("mine_main_window");
  }
}
