import type { ComponentClass } from "#engine/component";
import type { Node } from "#engine/node";
import { Label } from "#engine/widgets/label";
import { RichText } from "#engine/widgets/rich_text";
import { Debug } from "#scripts/client_core/debug/debug";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { CoreModuleGenerate } from "#scripts/client_core/modules/module_generate";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { getTextComponents } from "#scripts/client_core/texts/i18n_labels";
import "./debug_events";

type TextComponent = Label | RichText;

/** Tells testers on which screen a text is. */
class DebugTxtFinderClass extends CoreModuleGenerate("DebugTxtFinder") {
  constructor() {
    super();
    getTextComponents();
    Debug.regDebugList([{ title: "查找路径-文本", callfunc: () => this.askForText() }]);
  }

  search(text: unknown): string[] {
    if (typeof text !== "string") return [];
    if (text === "") {
      UIUtils.showTip("文本不合法...");
      return [];
    }
    const found: string[] = [];
    for (const [id, component] of getTextComponents()) {
      if (!component.isValid || !component.node?.isValid) getTextComponents().delete(id);
      else if (isShown(component) && component.text.includes(text))
        found.push(this.findBaseComp(component.node));
    }
    return found.filter(Boolean);
  }

  /**
   * Returns the path of a node, from the prefab that contains it. Returns "" for the testers' own screens.
   */
  findBaseComp(node: Node) {
    let path = node.name;
    for (let ancestor: Node | undefined = node; ancestor; ancestor = ancestor.parent) {
      const screens = ancestor.components.filter((part) => part instanceof BaseComponent);
      if (screens.some(({ className }) => className.startsWith("debug_"))) return "";
      const prefab = ancestor.components.map(getPrefabPath).find(Boolean);
      if (prefab) return `【${prefab}】${path}`;
      if (ancestor.parent) path = `${ancestor.parent.name}.${path}`;
    }
    return "";
  }

  private askForText() {
    const param = {
      title: "按文本查找组件位置，请输入文本内容",
      closeCallback: (text?: unknown) => this.show(text),
    };
    Notifier.trigger(FrameEvent.VIEW_EVENT, { action: "show", name: "debug_input_window", param });
  }

  private show(text: unknown) {
    const found = this.search(text);
    if (found.length > 0) Notifier.trigger(FrameEvent.UPDATE_DEBUG_WINDOW_RIGHT, found.join("\n\n"));
    else UIUtils.showTip("未找到匹配节点组件...");
  }
}

const isShown = (component: TextComponent) =>
  component.node.activeInHierarchy && (component instanceof Label || component instanceof RichText);

const getPrefabPath = (component: object) =>
  (component.constructor as ComponentClass & { resPath?: string }).resPath;

export const DebugTxtFinder = DebugTxtFinderClass.initInstance(DebugTxtFinderClass);

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    DebugTxtFinder: DebugTxtFinderClass;
  }
}
