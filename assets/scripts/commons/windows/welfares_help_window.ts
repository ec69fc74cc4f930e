import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { Align } from "#engine/widgets/align";
import type { Layout } from "#engine/widgets/layout";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GF } from "#scripts/global/definitions/global_functions";
import { PopUp } from "#scripts/global/windows/pop_up";
import { GuildHelpItem } from "./guild_help_item";

/** Maximum height of the list. Longer lists scroll. */
const MAX_LIST_HEIGHT = 480;
/** Total distance between the list and the edges of the window. */
const PADDING = 160;

/** Explains a feature, by its name in the help table. */
@component("welfares_help_window")
export class WelfaresHelpWindow extends PopUp {
  static readonly resPath: string = "prefab/hall/shop/welfares/welfares_help_window";
  static override readonly values = ["itemPre"];

  @ncg("window.list") list: Node;
  @ncg("window.list.view") view: Node;
  @ncg("window.list.view.content") content: Node;
  declare itemPre: Prefab;

  /** Only windows that extend this one show a `title`. */
  override onShow({ name = "" }: { name?: string; title?: string } = {}) {
    const rows = ConfigLoad.HelpConfigData.getHelpList(name);
    if (rows.length === 0) {
      GF.showTip(`没有${name}对应的帮助`);
      return this.close();
    }
    const { children } = this.content;
    while (children.length < rows.length) this.content.addChild(GF.instantiate(this.itemPre));
    for (const [index, entry] of children.entries()) {
      entry.active = index < rows.length;
      if (entry.active) GF.addScriptComponent(entry, GuildHelpItem).init(rows[index].desc);
    }
    this.scheduleOnce(this.fit);
  }

  /** Fits the window to the height of the text, up to a maximum. */
  private fit() {
    for (const entry of this.content.children) updateLayout(entry);
    updateLayout(this.content);
    const { height } = this.content;
    if (!this.windowNode || height >= MAX_LIST_HEIGHT) return;
    this.list.height = height;
    this.windowNode.height = height + PADDING;
    for (const part of [...this.windowNode.children, this.view])
      part.getComponent<Align>("Align")?.updateAlignment();
  }
}

const updateLayout = (node: Node) => node.getComponent<Layout>("Layout")?.updateLayout();
