import { lateUpdateComponents, startComponents, updateComponents } from "./component";
import { changedNodes, Node } from "./node";
import { reportError, scheduler } from "./scheduler";
import { tweens } from "./tween";
import { endFrameVisibility } from "./visibility";

/** Called at the end of every frame, in order of registration: layout first, then the renderer. */
type FrameEndCallback = (seconds: number) => void;

/**
 * The running game: one scene, and the nodes kept across scenes. Time only passes when `step` is called, by
 * the browser's frame callback or by a test.
 */
class Game {
  /**
   * Size of the screen for which the game is designed, in design units. The renderer scales it so that all of
   * it stays visible.
   */
  readonly designSize = { width: 720, height: 1280 };
  /** Visible part of the scene, in design units: at least the design size. */
  readonly visibleSize = { width: 720, height: 1280 };
  readonly persistentNodes: Node[] = [];
  scene = new Node("empty");
  frameCount = 0;
  private readonly frameEndCallbacks = new Set<FrameEndCallback>();

  constructor() {
    this.scene._isSceneRoot = true;
    this.scene.updateActiveInHierarchy();
  }

  /** Replaces the running scene. Only persistent nodes survive the change. */
  runScene(scene: Node) {
    const before = this.scene;
    before._isSceneRoot = false;
    before.destroy();
    this.scene = scene;
    scene._isSceneRoot = true;
    scene.updateActiveInHierarchy();
  }

  /** Takes a node out of its scene, so that it stays above all later scenes. */
  addPersistentNode(node: Node) {
    if (this.persistentNodes.includes(node)) return;
    node.removeFromParent();
    this.persistentNodes.push(node);
    node._isSceneRoot = true;
    node.updateActiveInHierarchy();
  }

  removePersistentNode(node: Node) {
    const index = this.persistentNodes.indexOf(node);
    if (index < 0) return;
    this.persistentNodes.splice(index, 1);
    node._isSceneRoot = false;
    node.destroy();
  }

  /** Registers work for the end of each frame. Returns a function that removes it. */
  onFrameEnd(callback: FrameEndCallback) {
    this.frameEndCallbacks.add(callback);
    return () => this.frameEndCallbacks.delete(callback);
  }

  /** Runs one frame: timers, tweens, components, then the work registered for its end. */
  step(seconds: number) {
    this.frameCount++;
    if (this.persistentNodes.some((node) => !node.isValid))
      this.persistentNodes.splice(
        0,
        this.persistentNodes.length,
        ...this.persistentNodes.filter((node) => node.isValid),
      );
    scheduler.step(seconds);
    startComponents();
    tweens.step(seconds);
    updateComponents(seconds);
    lateUpdateComponents(seconds);
    for (const callback of this.frameEndCallbacks) {
      try {
        callback(seconds);
      } catch (error) {
        reportError(error);
      }
    }
    // Clear the list of changes. The renderer has read them by now, and without a renderer nothing needs
    // them.
    for (const node of changedNodes) node._dirty = 0;
    changedNodes.length = 0;
    endFrameVisibility();
  }

  /** Adapts to a new visible area, after the window was resized or the phone turned. */
  resize(width: number, height: number) {
    if (width === this.visibleSize.width && height === this.visibleSize.height) return;
    this.visibleSize.width = width;
    this.visibleSize.height = height;
    this.scene.emit("view-changed", this.visibleSize);
    for (const node of this.persistentNodes) node.emit("view-changed", this.visibleSize);
  }
}

export const game = new Game();
