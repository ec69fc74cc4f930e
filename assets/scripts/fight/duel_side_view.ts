import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { Util } from "#scripts/global/definitions/util";
import { setNameText } from "#scripts/global/widgets/name_text";
import type { DuelSide } from "./duel_sides";
import { PvpBar } from "./pvp_bar";
import { TrailingBar } from "./trailing_bar";

/** Speed at which lost health disappears from the bar, in bar lengths per second. */
const FALL_SPEED = 0.8;

/** One side of a duel: the player, the health of the current gloop, and statistics of each gloop. */
@component("DuelSideView")
export class DuelSideView extends BaseComponent {
  @ncg("name:lab") nameLabel: Label;
  @ncg("hp:pro") bar: ProgressBar;
  @ncg("hp:pro.behind") trailNode: Node;
  @ncg("left:lab") healthLabel: Label;
  @ncg("list.support") supportDivider: Node;
  @ncg({ list: "list.gloop[1-6]", type: PvpBar }) bars: PvpBar[];
  private health: TrailingBar;
  private side: DuelSide | undefined = undefined;

  show(side: DuelSide) {
    this.side = side;
    this.health = new TrailingBar(this.bar, this.trailNode);
    setNameText(this.nameLabel, side.name);
    this.health.set(1, 0);
    this.showHealth(side.hp, side.maxHp);
    for (const [i, bar] of this.bars.entries()) {
      const gloop = side.gloops[i];
      bar.node.active = gloop !== undefined;
      if (gloop) bar.init(gloop.id, gloop.info);
    }
    this.showHelpers(side);
  }

  override update(seconds: number) {
    if (this.side) this.health.shrinkTrail(FALL_SPEED * seconds);
  }

  showHealth(hp: number, maxHp: number) {
    this.health.set(maxHp > 0 ? Math.max(0, Math.min(1, hp / maxHp)) : 0);
    this.healthLabel.text = Util.formatNumber(Math.max(0, Math.ceil(hp)));
  }

  findBar(gloopId: number | undefined): PvpBar | undefined {
    const index = this.side?.gloops.findIndex(({ id }) => id === gloopId) ?? -1;
    return this.bars[index];
  }

  /** Returns the ID of the gloop that a unit in the replay represents. */
  getGloopId(unitId: number) {
    return this.side?.gloopIdByUnitId.get(unitId);
  }

  /** Shows the heading of the helpers above the first one. */
  private showHelpers({ gloops }: DuelSide) {
    const firstIndex = gloops.findIndex(({ isSupport }) => isSupport);
    this.supportDivider.active = firstIndex >= 0;
    if (firstIndex < 0) return;
    this.supportDivider.siblingIndex = -1;
    this.supportDivider.siblingIndex = this.bars[firstIndex].node.siblingIndex;
  }
}
