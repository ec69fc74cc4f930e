import { assets } from "#engine/assets/assets";
import type { AssetType } from "#engine/assets/resource_index";
import { frameRate } from "#engine/frame_rate";
import { game } from "#engine/game";
import { core } from "./core_module";

/** What the framework asks of the engine and of the system below it. */
class EngineClass {
  /** While on, assets load at once instead of a few a frame: nobody sees the frames behind a loading bar. */
  loadRelaxImd = false;

  /** The key of settings that differ by operating system. A desktop browser plays the Android edition. */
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

  /** Browsers free memory by themselves; some hosts can be asked for it. */
  garbageCollect() {
    (globalThis as { gc?(): void }).gc?.();
  }

  /** Fetches what a later load will need. */
  preloadAsset(path: string, type?: AssetType) {
    return assets.preload(path, type);
  }

  preloadRemoteAsset(address: string, complete?: (error?: Error) => void, { picture = false } = {}) {
    const file: Promise<unknown> = picture ? assets.remote.picture(address) : assets.remote.text(address);
    file.then(
      () => complete?.(),
      (error) => complete?.(error),
    );
  }

  /** The text of a file from another address. */
  loadRemoteAsset(address: string) {
    return assets.remote.text(address);
  }

  /** Forgets the files from other addresses; what came with the game stays. */
  clearCacheAssets() {
    assets.remote.clear();
  }

  getCacheAssetsCount() {
    return assets.count + assets.remote.count;
  }
}

export const Engine = new EngineClass();

core.setModule("Engine", Engine);

declare module "./core_module" {
  interface CoreServices {
    Engine: EngineClass;
  }
}
