import { type ComponentName, component } from "#engine/component";
import type { Node } from "#engine/node";
import type { ScrollView } from "#engine/widgets/scroll_view";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import type { BaseComponent } from "#scripts/client_core/screens/base_component";
import GameView from "#scripts/client_core/screens/game_view";
import { showBadges } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { GameDataSubscribe } from "#scripts/commons/events/gamedata_subscribe";
import { MineTool, ORE_ID } from "#scripts/game_data/rules/mine_rules";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";

const ROWS_PATH = "scroll_view.view.content.item.funcs";

/**
 * Places on the page, each with the component that shows its state and the ID of the item that is spent
 * there.
 */
const placeComponents: [place: string, component: ComponentName, itemId?: number][] = [
  ["research", "homeland_item_view", ORE_ID],
  ["mine", "homeland_item_view", MineTool.Pickaxe],
  ["guild", "guild_entrance"],
  ["territory", "territory_entrance"],
];

/** The homeland page, which leads to the laboratory, the mine, the guild and the camp. */
@component("homeland_view")
export class HomelandView extends GameView {
  static readonly resPath = "prefab/hall/homeland/homeland_view";

  @ncg({ path: "scroll_view", type: "ScrollView" }) scrollView: ScrollView;
  @ncg(ROWS_PATH) rows: Node;
  @ncg(`${ROWS_PATH}.research.btn`) researchButton: Node;
  @ncg(`${ROWS_PATH}.research.btn.redpoint`) researchBadge: Node;
  @ncg(`${ROWS_PATH}.mine.btn`) mineButton: Node;
  @ncg(`${ROWS_PATH}.guild.open.redpoint`) guildBadge: Node;
  @ncg(`${ROWS_PATH}.territory.open.redpoint`) territoryBadge: Node;

  override onLoad() {
    super.onLoad();
    for (const [nodePath, name, itemId] of placeComponents) {
      const node = this.rows.getChildByName(nodePath) as Node;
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

  /** Scrolls to the middle of the landscape, whose size is known by now. */
  override start() {
    super.start();
    this.scrollView.scrollToFraction({ y: 0.5 });
  }

  override onShow() {
    this.showUnlocks();
  }

  private showUnlocks() {
    this.showPlace(this.researchButton, SystemTargetType.RESEARCH);
    this.showPlace(this.mineButton, SystemTargetType.MINE);
  }

  /** Shows a place's button and its number of items, unless the place is locked. */
  private showPlace(button: Node, lock: string) {
    const isUnlocked = SystemLock.isUnlock(lock);
    for (const node of button.parent?.children ?? []) node.active = isUnlocked;
  }

  private showResearchBadge() {
    this.researchBadge.active = getFeature("gamedata_research").isRed();
  }

  @ccg(`${ROWS_PATH}.research.btn`)
  onClickResearchBtn() {
    openWindow("research_main_window");
    if (getFeature("gamedata_research").isResearching()) GameDataSubscribe.subReserch();
  }

  /** Opens the mine. Requests its data first, because the window needs it. */
  @ccg(`${ROWS_PATH}.mine.btn`)
  async onClickMineBtn() {
    const response = await sendRequestOnce("MineOpen");
    if (response && !response.Code) openWindow("mine_main_window");
  }
}
