import { Component, type ComponentClass, component, getComponentName } from "../component";
import { Node, NodeEvent } from "../node";
import type { TouchEvent } from "../touch";
import { TranslatedText, translator } from "../translator";
import { callHandler } from "./button";
import { Graphics } from "./graphics";
import { type AlignX, Label, type TextStyle, textStyle } from "./label";
import { layOutRichText, type RichPart } from "./rich_layout";
import { parseMarkup, type RichLink } from "./rich_markup";
import { Sprite } from "./sprite";

const HOLDER_NODE = "rich-parts";
const ALIGNMENT_SHARES = { left: 0, center: 0.5, right: 1 };

/**
 * A text with several styles, images and links; see `parseMarkup` for the tags. Its node takes the size of
 * the text. A link calls its handler, a method of a component on the same node, with the touch and the link's
 * `param`.
 */
@component("RichText")
export class RichText extends Component {
  // Copy `wording`, the text before its translation. It must come after `notI18n$`, which says whether to
  // translate it.
  static override readonly values = ["notI18n$", "style", "alignX", "maxWidth", "lineHeight", "wording"];

  /** Whether the text is drawn unchanged, without translating it. */
  notI18n$ = false;
  private readonly content = new TranslatedText();
  private _style = textStyle({});
  private _alignX: AlignX = "left";
  private _maxWidth = 0;
  private _lineHeight = 0;
  private needsLayout = true;
  private holder: Node | undefined = undefined;
  private readonly labels: Label[] = [];
  private readonly sprites: Sprite[] = [];
  private underlines: Graphics | undefined = undefined;

  /** The text as it is drawn. Setting it translates it first, unless `notI18n$` is set. */
  get text(): string {
    return this.content.drawnText;
  }

  set text(value: string | number) {
    if (this.content.set(value, this.notI18n$)) this.requestLayout();
  }

  /** The text as it was set, before its translation. */
  get wording(): string {
    return this.content.wording;
  }

  set wording(value: string | number) {
    this.text = value;
  }

  /** Updates the translation, because the language may have changed since the text was set. */
  translateAgain() {
    this.text = this.wording;
  }

  /** Default style. Tags in the text override parts of it. */
  get style() {
    return this._style;
  }

  set style(value: TextStyle) {
    this._style = value;
    this.requestLayout();
  }

  /** Alignment of lines that are shorter than the longest one. */
  get alignX() {
    return this._alignX;
  }

  set alignX(value: AlignX) {
    this._alignX = value;
    this.requestLayout();
  }

  /** Maximum width of a line. Longer lines are broken. With 0, lines only break at newlines. */
  get maxWidth() {
    return this._maxWidth;
  }

  set maxWidth(value: number) {
    if (value === this._maxWidth) return;
    this._maxWidth = value;
    this.requestLayout();
  }

  /** 0 adapts to the letters of each line. */
  get lineHeight() {
    return this._lineHeight;
  }

  set lineHeight(value: number) {
    this._lineHeight = value;
    this.requestLayout();
  }

  override onLoad() {
    this.translateAgain();
    translator.onTextLoaded(this);
  }

  override onEnable() {
    this.measure();
  }

  override onDestroy() {
    translator.onTextDestroyed(this);
  }

  /** Lays the text out now, so that the node's size can be read in the same frame. */
  measure() {
    if (!this.needsLayout) return;
    this.needsLayout = false;
    const lines = layOutRichText(
      parseMarkup(this.text),
      this._style,
      this._maxWidth || Number.POSITIVE_INFINITY,
      this._lineHeight,
    );
    const width = Math.max(...lines.map((line) => line.width));
    this.node.setSize(
      width,
      lines.reduce((sum, line) => sum + line.height, 0),
    );
    this.prepareParts();
    const { x, y, height } = this.node.box;
    let top = y + height;
    let labelCount = 0;
    let spriteCount = 0;
    for (const line of lines) {
      const left = x + (width - line.width) * ALIGNMENT_SHARES[this._alignX];
      const middleY = top - line.height / 2;
      for (const part of line.parts) {
        if (!part.piece.image && part.text.trim() === "" && !part.piece.look.underline) continue;
        const { size } = part.style;
        // Put letters of all sizes on the same baseline, a little below the middle.
        const y = part.piece.image ? middleY : middleY - (line.size - size) * 0.35;
        const node = part.piece.image
          ? this.showImage(part, spriteCount++)
          : this.showText(part, labelCount++);
        node.active = true;
        node.setPosition(left + part.x, y);
        this.setLink(node, part.piece.look.link);
        if (part.piece.look.underline) this.drawUnderline(part, left + part.x, y - size * 0.45);
      }
      top -= line.height;
    }
    // Hide labels and sprites that this text doesn't need, and keep them for a longer one.
    for (const label of this.labels.slice(labelCount)) label.node.active = false;
    for (const sprite of this.sprites.slice(spriteCount)) sprite.node.active = false;
  }

  private requestLayout() {
    this.needsLayout = true;
    if (this.node?.activeInHierarchy) this.measure();
  }

  private prepareParts() {
    this.underlines?.clear();
    if (this.holder) return;
    // Remove the labels and sprites that were copied from the original node.
    this.node.getChildByName(HOLDER_NODE)?.destroy();
    this.holder = this.node.addChild(new Node(HOLDER_NODE));
  }

  private createPart<T extends Component>(cls: ComponentClass<T>): T {
    const node = new Node("part");
    node.layer = this.node.layer;
    node.setAnchor(0, 0.5);
    const part = node.addComponent(cls);
    this.holder?.addChild(node);
    return part;
  }

  private showText({ text, style }: RichPart, index: number) {
    this.labels[index] ??= this.createPart(Label);
    const label = this.labels[index];
    // The whole text has already been translated.
    label.notI18n$ = true;
    label.style = style;
    label.text = text;
    return label.node;
  }

  private showImage({ piece, width, height }: RichPart, index: number) {
    this.sprites[index] ??= this.createPart(Sprite);
    const sprite = this.sprites[index];
    sprite.frame = piece.image?.path;
    sprite.node.setSize(width, height);
    return sprite.node;
  }

  private drawUnderline({ style, width }: RichPart, x: number, y: number) {
    this.underlines ??= this.createPart(Graphics);
    this.underlines.color = style.color;
    this.underlines.lineWidth = Math.max(1, style.size * 0.07);
    this.underlines.line(x, y, x + width, y);
  }

  private setLink(node: Node, link: RichLink | undefined) {
    node.offOwner(this);
    if (link) node.on(NodeEvent.touchEnd, (event: TouchEvent) => this.callLinkHandler(link, event), this);
  }

  private callLinkHandler({ handler, param }: RichLink, event: TouchEvent) {
    const owner = this.node.components.find((part) => handler in part);
    if (!owner) return;
    const name = getComponentName(owner.constructor as ComponentClass);
    callHandler({ target: this.node, component: name, handler, customEventData: param }, event);
  }
}
