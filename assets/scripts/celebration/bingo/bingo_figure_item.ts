import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween } from "#engine/tween";
import { type Label, textStyle } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { BingoData } from "./bingo_data";

const LIT_COLORS = { color: "#ffffff", outline: "#d73eb0" } as const;
const NORMAL_COLORS = { color: "#857bf0", outline: "#4a4892" } as const;

/** A number on the board. */
@component("bingo_figure_item")
export class BingoFigureItem extends BaseView {
  static readonly resPath = "prefab/hall/celebration/bingo/bingo_figure_item";

  @ncg("num:lab") number: Label;
  @ncg("num_light") glow: Node;
  private index = 0;

  initData(value: number, index: number) {
    this.index = index;
    this.number.text = value;
    this.updateUI();
  }

  updateUI() {
    this.setUILight(BingoData.isGridLight(this.index + 1));
  }

  setUILight(isLit: boolean) {
    const { color, outline } = isLit ? LIT_COLORS : NORMAL_COLORS;
    this.number.color = color;
    this.number.style = textStyle({ outline }, this.number.style);
    this.glow.active = isLit;
  }

  /** Highlights a number that was just drawn. */
  bounce() {
    tween(this.node)
      .to(0.1, { scale: 1.45 }, { easing: "quadOut" })
      .to(0.18, { scale: 1 }, { easing: "backOut" })
      .start();
  }
}
