import { assets } from "#engine/assets/assets";
import type { AssetType } from "#engine/assets/resource_index";
import { frameRate } from "#engine/frame_rate";
import { game } from "#engine/game";
import { core } from "./core_module";

/** Functions of the engine and the system that the framework uses. */
class EngineClass {
  /**
   * While true, assets load immediately instead of a few per frame, because nobody sees the frames behind a
   * loading bar.
   */
  loadRelaxImd = false;

  /** Returns the key for settings that differ by operating system. Desktop browsers use those for Android. */
  getOS() {
    return /iPhone|iPad|iPod/.test(globalThis.navigator?.userAgent ?? "") ? "iOS" : "Android";
  }

  isIOS() {
    return this.getOS() === "iOS";
  }

  getScene() {
    return game.scene;
  }

  setFrameRate(rate: number) {
    frameRate.limit = rate;
  }

  /** Requests garbage collection if the platform supports it. Browsers free memory by themselves. */
  garbageCollect() {
    (globalThis as { gc?(): void }).gc?.();
  }

  /** Downloads an asset ahead of its use. */
  preloadAsset(path: string, type?: AssetType) {
    return assets.preload(path, type);
  }

  preloadRemoteAsset(address: string, complete?: (error?: Error) => void, { picture = false } = {}) {
    const file: Promise<unknown> = picture
      ? assets.remote.loadFrame(address)
      : assets.remote.loadText(address);
    file.then(
      () => complete?.(),
      (error) => complete?.(error),
    );
  }

  /** Returns the text of the file at a remote URL. */
  loadRemoteAsset(address: string) {
    return assets.remote.loadText(address);
  }

  /** Removes cached files that came from remote URLs. Files that came with the game stay. */
  clearCacheAssets() {
    assets.remote.clear();
  }

  getCacheAssetsCount() {
    return assets.loadedIds.length + assets.remote.fileCount;
  }
}

export const Engine = new EngineClass();

core.setModule("Engine", Engine);

declare module "./core_module" {
  interface CoreServices {
    Engine: EngineClass;
  }
}
