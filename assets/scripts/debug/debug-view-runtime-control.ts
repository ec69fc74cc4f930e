import { Component, component } from "#engine/component";
import { Debug } from "#scripts/client_core/debug/debug";
import type { DebugEntry } from "#scripts/client_core/debug/debug_list";
import { ViewFactoryClass } from "#scripts/client_core/screens/view_factory";
import type { Screen } from "#scripts/client_core/screens/view_proxy";

/** Hides an open screen, so that testers can see what is below it, and shows it again. */
@component("debug-view-runtime-control")
export class DebugViewRuntimeControl extends Component {
  private opacity = 255;
  isHidden = false;

  toggle() {
    const { node } = this;
    if (!this.isHidden) this.opacity = node.opacity;
    node.opacity = this.isHidden ? this.opacity : 0;
    this.isHidden = !this.isHidden;
  }
}

const findControl = ({ node }: Screen) => node.getComponent(DebugViewRuntimeControl);

function createToggleEntry(screen: Screen): DebugEntry {
  return {
    title: () => `${findControl(screen)?.isHidden ? "显示" : "隐藏"}${screen.className}`,
    callfunc() {
      if (!screen.node?.isValid) return "界面已关闭";
      (findControl(screen) ?? screen.node.addComponent(DebugViewRuntimeControl)).toggle();
    },
  };
}

Debug.regDebugList([
  {
    title: "界面显隐",
    /** Entries that hide or show the currently open screens. */
    get list() {
      // Copy the list, because `getAllViews` may sort it.
      const factories = [...ViewFactoryClass.ViewFactorys];
      return factories.flatMap((factory) => factory.getAllViews(true)).map(createToggleEntry);
    },
  },
]);
