import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { showItems } from "#scripts/commons/goods/show_items";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { type JourneyLevel, TianGongRewardState } from "./tiangong_data";

const TILE_SCALE = 0.78;
const { recevie: passed, curShow: current, lock: ahead } = TianGongRewardState;

/** A floor of the journey: passed, next, or still to come. */
@component("tiangong_reward_cell")
export class TianGongRewardCell extends CommonTableCell {
  @ncg("board:spr") board: Sprite;
  @ncg("tag:spr") tag: Sprite;
  @ncg("tag:spr.name:lab") nameLabel: Label;
  @ncg("items") items: Node;
  @ncg("check") check: Node;
  @ncg("lock") lock: Node;
  @ncg("here") here: Node;
  @ncg("chosen") chosenMark: Node;

  override updateView(_index: number, { name, rewards, state }: JourneyLevel) {
    this.nameLabel.text = name;
    this.board.frame = state === passed ? "images/kit/row_done" : "images/kit/row";
    this.tag.frame = state === current ? "images/hall/dungeon/bg2" : "images/hall/dungeon/bg1";
    this.check.active = state === passed;
    this.lock.active = state === ahead;
    this.here.active = state === current;
    this.chosenMark.active = state === current;
    this.items.opacity = state === passed ? 140 : 255;
    showItems(this.items, rewards, { scale: TILE_SCALE });
  }
}
