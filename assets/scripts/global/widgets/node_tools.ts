import { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { Log } from "#scripts/client_core/reports/log";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { SystemInfo } from "#scripts/client_core/settings/system_info";

const TEMPLATES_NODE = "__assist_node";

export class NodeToolsAbility {
  destroyAllChildren(node: Node) {
    node.destroyAllChildren();
  }

  /** Sets the layer of a node and of everything below it. */
  setNodeLayer(node: Node, layer: number) {
    node.layer = layer;
    for (const child of node.children) this.setNodeLayer(child, layer);
  }

  /** Measures the text now, so that its size can be read. */
  labelUpdateRenderData(label: Label) {
    label.measure();
  }

  /** Moves nodes that serve as templates to a hidden child of `root`. */
  saveToRootWithItems(root: Node | undefined, ...items: (Node | undefined)[]) {
    const validItems = items.filter((item) => item?.isValid) as Node[];
    if (!root?.isValid || validItems.length === 0) return;
    const assistant = new Node(TEMPLATES_NODE);
    assistant.active = false;
    for (const item of validItems) assistant.addChild(item);
    root.addChild(assistant);
  }

  saveItemToRoot(item: Node | undefined, root: Node | undefined) {
    this.saveToRootWithItems(root, item);
  }

  /**
   * Changes the material of a sprite. Calls `done` with null, or with "error" if the material can't be loaded
   * or the sprite was destroyed in the meantime.
   */
  setMaterial(
    sprite: Sprite | undefined,
    path: string,
    done?: (error: "error" | null, sprite: Sprite) => void,
  ) {
    if (!sprite?.isValid || !path) {
      Log.d("GF.setTexture error : invalid sprite or img ! ", path);
      return;
    }
    AssetsLoader.loadMaterial(path, (error, material) => {
      if (error || !sprite.isValid) return done?.("error", sprite);
      Object.assign(sprite, { material });
      sprite.redraw();
      done?.(null, sprite);
    });
  }

  /** Lets the platform ask for the player's name and avatar when the node is first touched. */
  addAuthorizeComp(node: Node, options: object) {
    if (!SystemInfo.openAuthorize) return;
    const child = node.addChild(new Node("authorize"));
    child.layer = node.layer;
    child.setSize(node.width, node.height);
    const component = UIUtils.addScriptComponent(child, "common_authorize_comp") as unknown as {
      initComp(options: object): void;
    };
    component.initComp({ ...options, targetNode: node });
  }
}
