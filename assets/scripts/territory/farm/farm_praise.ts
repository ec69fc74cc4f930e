import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { tween, tweens } from "#engine/tween";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GF } from "#scripts/global/definitions/global_functions";
import type { Spin } from "./gamedata_farm";
import { TerritoryFarmHistoryItem } from "./territory_farm_history_item";

const LINE_HEIGHT = 40;
const VISIBLE_LINES = 3;

/** Messages about lucky spins of an animal's wheel. They scroll if there are many. */
@component("farm_praise")
export class FarmPraise extends BaseComponent {
  static override readonly values = ["history_item"];

  history_item: Prefab;
  @ncg("lines") lines: Node;
  @ncg("empty") empty: Node;
  private messages: Node[] = [];

  show(spins: readonly Spin[]) {
    this.initParse();
    tweens.stopTarget(this.lines);
    this.lines.y = 0;
    this.lines.destroyAllChildren();
    this.empty.active = spins.length === 0;
    this.messages = spins.map((spin) => {
      const node = this.lines.addChild(GF.instantiate(this.history_item));
      GF.addScriptComponent<TerritoryFarmHistoryItem>(node, TerritoryFarmHistoryItem).initData(spin);
      return node;
    });
    this.positionMessages();
    if (spins.length > VISIBLE_LINES) this.startScrolling();
  }

  private positionMessages() {
    for (const [index, line] of this.messages.entries()) line.setPosition(0, LINE_HEIGHT * (1 - index));
  }

  private startScrolling() {
    const step = tween(this.lines)
      .to(1, { y: LINE_HEIGHT })
      .call(() => {
        this.messages.push(...this.messages.splice(0, 1));
        this.positionMessages();
      })
      .set({ y: 0 });
    tween(this.lines).forever(step).start();
  }
}
