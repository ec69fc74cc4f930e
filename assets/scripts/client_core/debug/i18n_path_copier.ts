import { type Node, NodeEvent } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { core } from "#scripts/client_core/modules/core_module";
import { BaseComponent } from "#scripts/client_core/screens/base_component";

/**
 * Returns the path of a node for testers, starting with its screen's prefab. Empty outside of screens and on
 * the debug tools themselves.
 */
function getScreenPath(node: Node): string {
  const names: string[] = [];
  for (let current: Node | undefined = node; current; current = current.parent) {
    names.unshift(current.name);
    const screens = current.components.filter((part) => part instanceof BaseComponent);
    if (screens.some(({ className }) => className.startsWith("debug_"))) return "";
    const prefab = screens.find(({ resPath }) => resPath)?.resPath;
    if (prefab) return `【${prefab}】${names.join(".")}`;
  }
  return "";
}

/** Copies the path of a label to the clipboard when it is touched. */
export function copyPathOnTouch(label: Label) {
  label.node.on(NodeEvent.touchEnd, () => {
    const success = () => core.UIUtils.showTip(`复制成功${label.text}`);
    core.Device.setClipboardData({ data: getScreenPath(label.node), success });
  });
}
