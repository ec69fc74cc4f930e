import type { Asset } from "#engine/assets/assets";
import type { FontAsset } from "#engine/assets/kinds";
import type { Component } from "#engine/component";
import { Figure } from "#engine/figures/figure";
import type { Node } from "#engine/node";
import { pendingLoads } from "#engine/pending_loads";
import { SpriteFrame } from "#engine/sprite_frame";
import { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import { Sprite } from "#engine/widgets/sprite";
import { AssetKeeper } from "#scripts/client_core/assets/asset_keeper";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";

declare module "#engine/widgets/label" {
  interface Label {
    /**
     * Font of the text. It has no effect, because all texts use the same font family. Only kept so that it
     * can be read.
     */
    font?: FontAsset;
  }
}

/** Path that was last requested for each component. */
const requestedPaths = new WeakMap<Component, string>();

function startRequest(target: Component, path: string) {
  requestedPaths.set(target, path);
  pendingLoads.add(target, target.node);
}

/** Ignores everything that is still loading for a component. */
function cancelRequest(target: Component) {
  requestedPaths.delete(target);
  pendingLoads.remove(target);
}

/** Counts the use of the asset that a component now shows. Assets of its own prefab need no count. */
function trackAsset(target: Component, asset: Asset | undefined) {
  const keeper = asset ? AssetKeeper.getOrAdd(target.node) : target.node.getComponent(AssetKeeper);
  keeper?.recordShownAsset(target, asset);
}

type SpriteDone = (error: "error" | undefined, sprite: Sprite) => void;
type SpineDone = (error: unknown, data?: Figure, isAccepted?: boolean) => void;

/** Methods that show images, figures and fonts by path. `isDynamic` means that the asset's use is counted. */
export class UIAssetsAbility {
  setSpriteFrame(sprite: Sprite, frame: SpriteFrame | undefined, isDynamic = false) {
    cancelRequest(sprite);
    if (sprite.frame === frame) return;
    sprite.frame = frame;
    trackAsset(sprite, isDynamic ? frame : undefined);
  }

  /** Shows an image. The last request wins, whichever image loads first, unless `accept` decides. */
  setTexture(
    target: Sprite | Node | undefined,
    image: SpriteFrame | string | undefined,
    done?: SpriteDone,
    accept?: (error: unknown, path: string) => boolean,
  ) {
    const sprite = target instanceof Sprite ? target : target?.getComponent(Sprite);
    if (!sprite?.isValid || !image) {
      Log.w("GF.setTexture error : invalid sprite or img ! ", image);
      return;
    }
    if (image instanceof SpriteFrame) {
      this.setSpriteFrame(sprite, image);
      return;
    }
    startRequest(sprite, image);
    AssetsLoader.loadSpriteFrame(image, (error, frame) => {
      if (requestedPaths.get(sprite) === image) pendingLoads.remove(sprite);
      if (error) {
        Log.w("GF.setTexture error :  load error ! ", image);
        done?.("error", sprite);
      } else if (sprite.isValid && frame) {
        const isWanted = accept ? accept(error, image) : requestedPaths.get(sprite) === image;
        if (isWanted) this.setSpriteFrame(sprite, frame, true);
        done?.(undefined, sprite);
      } else {
        Log.d("GF.setTexture error : invalid sprite  ! ", image);
        done?.("error", sprite);
      }
    });
  }

  setSpineData(skeleton: Skeleton, data: Figure | undefined, isDynamic = false) {
    cancelRequest(skeleton);
    if (skeleton.data === data) return;
    skeleton.data = data;
    trackAsset(skeleton, isDynamic ? data : undefined);
  }

  /** Shows a figure. With `report`, a figure that can't be loaded is sent to the error log. */
  setSpine(
    skeleton: Skeleton | undefined,
    figure: Figure | string | undefined,
    done?: SpineDone,
    accept?: (data: Figure) => boolean,
    report = false,
  ) {
    if (!skeleton || !figure) return;
    if (figure instanceof Figure) {
      const isAccepted = !accept || accept(figure);
      if (isAccepted) this.setSpineData(skeleton, figure);
      done?.(undefined, figure, isAccepted);
      return;
    }
    startRequest(skeleton, figure);
    AssetsLoader.loadSkeleton(figure, (error, data) => {
      if (requestedPaths.get(skeleton) === figure) pendingLoads.remove(skeleton);
      let isAccepted = false;
      if (error || !data || !skeleton.isValid) {
        Log.d("GF.setSpine : err ->", figure);
        if (error && report) reportMissingFigure(figure, error);
      } else {
        isAccepted = accept ? accept(data) : requestedPaths.get(skeleton) === figure;
        if (isAccepted) this.setSpineData(skeleton, data, true);
      }
      done?.(error, data, isAccepted);
    });
  }

  setFont(label: Label, font: FontAsset | undefined, isDynamic = false) {
    if (label.font === font) return;
    label.font = font;
    trackAsset(label, isDynamic ? font : undefined);
  }

  setLableFont(label: Label | undefined, path: string, done?: (error: unknown, font?: FontAsset) => void) {
    if (!(label instanceof Label) || !path) return;
    AssetsLoader.loadBitmapFont(path, (error, font) => {
      if (error) Log.d("GF.setLableFont : err -->", path);
      else if (!label.isValid) Log.d("GF.setLableFont : cancel -->", path);
      else this.setFont(label, font, true);
      done?.(error, font);
    });
  }
}

function reportMissingFigure(path: string, error: unknown) {
  const errMsg = error instanceof Error ? error.message : error;
  core.getModule("GALog")?.uploadLogTimely(`error_res:${JSON.stringify({ path, errMsg })}`, "err_fight_res");
}
