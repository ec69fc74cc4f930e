import { lateUpdateComponents, startComponents, updateComponents } from "./component";
import { changedNodes, Node } from "./node";
import { reportError, scheduler } from "./scheduler";
import { frameSeen } from "./sight";
import { tweens } from "./tween";

/** Called at the end of every frame, in this order: layout first, then the picture. */
type FrameEnd = (seconds: number) => void;

/**
 * The running game: one scene, the nodes kept across scenes, and time, which comes in from outside:
 * the browser's frame callback or a test calls `step`.
 */
class Game {
  /** Design size; the picture scales it so that all of it stays visible. */
  readonly design = { width: 720, height: 1280 };
  /** What of the scene is visible, in design units: at least the design size. */
  readonly view = { width: 720, height: 1280 };
  readonly kept: Node[] = [];
  scene = new Node("empty");
  frames = 0;
  private readonly frameEnds = new Set<FrameEnd>();

  constructor() {
    this.scene._isStage = true;
    this.scene.refreshLive();
  }

  /** Puts a scene in place of the running one; only kept nodes outlive the change. */
  run(scene: Node) {
    const before = this.scene;
    before._isStage = false;
    before.destroy();
    this.scene = scene;
    scene._isStage = true;
    scene.refreshLive();
  }

  /** Takes a node out of its scene, so that it stays over all scenes to come. */
  keep(node: Node) {
    if (this.kept.includes(node)) return;
    node.removeFromParent();
    this.kept.push(node);
    node._isStage = true;
    node.refreshLive();
  }

  release(node: Node) {
    const at = this.kept.indexOf(node);
    if (at < 0) return;
    this.kept.splice(at, 1);
    node._isStage = false;
    node.destroy();
  }

  /** Adds work for the end of each frame; answers how to end it. */
  onFrameEnd(work: FrameEnd) {
    this.frameEnds.add(work);
    return () => this.frameEnds.delete(work);
  }

  /** One frame: timers, tweens, components, then what was added for its end. */
  step(seconds: number) {
    this.frames++;
    if (this.kept.some((node) => !node.isValid))
      this.kept.splice(0, this.kept.length, ...this.kept.filter((node) => node.isValid));
    scheduler.step(seconds);
    startComponents();
    tweens.step(seconds);
    updateComponents(seconds);
    lateUpdateComponents(seconds);
    for (const work of this.frameEnds) {
      try {
        work(seconds);
      } catch (error) {
        reportError(error);
      }
    }
    // The picture took its part; without one nobody will.
    for (const node of changedNodes) node._dirty = 0;
    changedNodes.length = 0;
    frameSeen();
  }

  /** The visible area changed, with the window or by turning the phone. */
  resize(width: number, height: number) {
    if (width === this.view.width && height === this.view.height) return;
    this.view.width = width;
    this.view.height = height;
    this.scene.emit("view-changed", this.view);
    for (const node of this.kept) node.emit("view-changed", this.view);
  }
}

export const game = new Game();
