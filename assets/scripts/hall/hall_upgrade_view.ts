import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { HallUpgradeItem, type UpgradeData } from "./hall_upgrade_item";

/** Tells the guide to show an upward swipe, because the row isn't visible. */
const SCROLL_UP = 1;
/** Tells the guide to show a downward swipe, because the row isn't visible. */
const SCROLL_DOWN = 2;
/** Distance by which a row may extend beyond the list and still count as visible. */
const EDGE_TOLERANCE = 4;

/** Properties that can be upgraded with coins, in order. */
function getUpgradableProps(): UpgradeData[] {
  return Object.entries(GameDataConst.FightBaseProp)
    .filter(([, { show }]) => show)
    .sort(([, a], [, b]) => a.index - b.index)
    .map(([prop, { name, percent, res = "" }]) => ({ prop, name, percent, resPath: res }));
}

/** The list of upgrades below the battle. */
@component("hall_upgrade_view")
export class HallUpgradeView extends BaseComponent {
  @ncg("view") window: Node;
  @ncg("view.content") content: Node;
  @ncg("block") block: Node;
  private items: HallUpgradeItem[] = [];

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.FRAME_ON_HIDE, this.endHolds, this);
    registerGuideTargets(this, { upgrade_prop: ({ prop }) => this.getGuideTarget(prop) });
    this.block.active = false;
    this.loadItems();
  }

  /** Blocks touches while a page covers the list. */
  setBlock(isBlocked: boolean) {
    if (isBlocked) this.endHolds();
    this.block.active = isBlocked;
  }

  private endHolds() {
    for (const item of this.items) item.endHold();
  }

  private loadItems() {
    AssetsLoader.loadPrefab(
      HallUpgradeItem.resPath,
      this.safeCall((error, prefab) => {
        if (prefab) return this.createItems(prefab);
        Log.e(this._TAG, "loading the upgrades failed, retrying:", error);
        this.scheduleOnce(this.loadItems, 1);
      }),
    );
  }

  private createItems(prefab: Prefab) {
    this.items = getUpgradableProps().map((data, index) => {
      const node = this.content.addChild(GF.instantiate(prefab));
      const item = GF.addScriptComponent(node, HallUpgradeItem);
      item.updateView(index, data);
      return item;
    });
  }

  private getGuideTarget(prop: string) {
    const item = this.items.find((candidate) => candidate.getProp() === prop);
    if (!item) return undefined;
    const row = item.node.worldBox;
    const seen = this.window.worldBox;
    if (row.y < seen.y - EDGE_TOLERANCE) return SCROLL_UP;
    return row.y + row.height > seen.y + seen.height + EDGE_TOLERANCE ? SCROLL_DOWN : item.getBtnNode();
  }
}
