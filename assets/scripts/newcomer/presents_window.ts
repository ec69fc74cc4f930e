import type { Component, ComponentKey } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { WELCOME_DAYS } from "#scripts/game_data/rules/new_player_rules";
import { GF } from "#scripts/global/definitions/global_functions";

/**
 * Seconds until the window can be closed, so that a tap doesn't close it by mistake while presents arrive.
 */
const MIN_OPEN_SECONDS = 1.5;

/** Seven days with a present each. Opening the window claims all presents that are available. */
export abstract class PresentsWindow<Cell extends Component> extends BaseWindow {
  static override readonly values = ["itemPre", "itemBigPre"];

  override displayType = DisplayType.FullCover;

  @ncg("item_cont") days: Node;
  declare itemPre: Prefab;
  declare itemBigPre: Prefab;
  private canClose = false;

  protected abstract readonly cellClass: ComponentKey<Cell>;
  protected abstract initCell(cell: Cell, index: number): void;
  protected abstract hasPresents(): boolean;
  protected abstract claim(): unknown;

  override onShow() {
    for (let index = 0; index < WELCOME_DAYS; index++) this.initCell(this.getOrCreateCell(index), index);
    const hasPresents = this.hasPresents();
    this.canClose = false;
    this.scheduleOnce(this.allowClosing, hasPresents ? MIN_OPEN_SECONDS : 0);
    if (hasPresents) this.claim();
  }

  @ccg("btn_close")
  onCloseClick() {
    if (this.canClose) this.close();
  }

  private allowClosing() {
    this.canClose = true;
  }

  private getOrCreateCell(index: number) {
    const prefab = index === WELCOME_DAYS - 1 ? this.itemBigPre : this.itemPre;
    const node = this.days.children[index] ?? this.days.addChild(GF.instantiate(prefab));
    return GF.addScriptComponent(node, this.cellClass);
  }
}
