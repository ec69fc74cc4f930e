import type { Node } from "#engine/node";
import type { Skeleton } from "#engine/widgets/skeleton";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { BattlePassData } from "./battlepass_data";

/** Plays an animation of the season's theme, or calls `onMissing` if the theme doesn't have it. */
export function playThemeAnimation(holder: Node, name: string, onMissing?: () => void) {
  AssetsLoader.loadPrefab(BattlePassData.getThemePath(name), (_error, prefab) => {
    if (!holder.isValid) return;
    if (!prefab) return onMissing?.();
    holder.destroyAllChildren();
    const animation = UIUtils.instantiate(prefab);
    animation.setPosition(0, 0);
    holder.addChild(animation);
    animation.getComponentInChildren<Skeleton>("Skeleton")?.play("animation", { loop: true });
  });
}
