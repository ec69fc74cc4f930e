import { game } from "#engine/game";
import { core } from "./core_module";

/** What the framework asks of the engine and of the system below it. */
class EngineClass {
  /** While on, assets load at once instead of a few a frame: nobody sees the frames behind a loading bar. */
  loadRelaxImd = false;
  /** Frames per second that the browser's frame callback may run. */
  frameRate = 60;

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
    this.frameRate = rate;
  }
}

export const Engine = new EngineClass();

core.setModule("Engine", Engine);

declare module "./core_module" {
  interface CoreServices {
    Engine: EngineClass;
  }
}
