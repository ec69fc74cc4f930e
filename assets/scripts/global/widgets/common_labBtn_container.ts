import { component } from "#engine/component";
import { type Node, NodeEvent } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { GF } from "#scripts/global/definitions/global_functions";

export interface TextButton {
  /** Fills the button. `index` is its position in the list. */
  initHandler(button: Node, index: number): void;
  touchHandler(button: Node, index: number): void;
}

/** A column of text buttons to choose from. The screen that shows it also has to hide it. */
@component("common_labBtn_container")
export class CommonLabBtnContainer extends BaseView {
  static readonly resPath = "prefab/common/common_labBtn_container";

  @ncg("item") template: Node;

  initView({ list }: { list: readonly TextButton[] }) {
    this.initParse();
    const { children } = this.node;
    // Add missing buttons as copies of the first one.
    while (children.length < list.length) this.node.addChild(GF.instantiate(this.template));
    for (const [index, button] of [...children].entries()) {
      const entry = list[index];
      button.active = entry !== undefined;
      button.offOwner(this);
      if (!entry) continue;
      entry.initHandler(button, index);
      button.on(NodeEvent.touchEnd, () => entry.touchHandler(button, index), this);
    }
  }
}
