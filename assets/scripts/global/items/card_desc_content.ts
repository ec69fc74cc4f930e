import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { RichText } from "#engine/widgets/rich_text";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GF } from "#scripts/global/definitions/global_functions";

/** The benefits of a card, one per line. */
@component("card_desc_content")
export class CardDescContent extends BaseComponent {
  @ncg("line") template: Node;

  showLines(lines: readonly string[]) {
    this.initParse();
    const { children } = this.node;
    while (children.length < lines.length) this.node.addChild(GF.instantiate(this.template));
    for (const [index, line] of children.entries()) {
      line.active = index < lines.length;
      const text = line.getComponent(RichText);
      if (text && line.active) text.text = lines[index];
    }
  }
}
