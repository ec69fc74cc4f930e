import { reportException } from "#scripts/client_core/events/notifier";

export enum RedDotState {
  None = 0,
  /** Something can be done or collected now. */
  Red = 1,
  /** Something can be had for watching a video. */
  Video = 2,
}

/** Features answer with a state, with yes or no, or with nothing, which is a no. */
export type RedDotAnswer = RedDotState | boolean | null | undefined;

export type RedDotCallback = (key: string, state: RedDotState) => void;

export enum RedDotNodeType {
  Normal = 0,
  Root = 1,
}

/** One place for a badge. It is lit by its own state and by those below it. */
export class RedDotNode {
  nodeType = RedDotNodeType.Normal;
  parentNode: RedDotNode | undefined = undefined;
  readonly children: RedDotNode[] = [];
  callBack: RedDotCallback | undefined = undefined;
  /** What `callBack` is called on. */
  instance: object | undefined = undefined;
  private ownState = RedDotState.None;
  private shownState = RedDotState.None;

  constructor(readonly name: string) {}

  get redState(): RedDotState {
    return this.shownState;
  }

  set redState(state: RedDotAnswer) {
    this.ownState = Number(state ?? RedDotState.None);
    this.update();
  }

  addChild(node: RedDotNode) {
    this.children.push(node);
  }

  updateStateCallback() {
    try {
      this.callBack?.call(this.instance, this.name, this.shownState);
    } catch (error) {
      // One broken screen must not leave the badges above it dark.
      reportException("RedDot", `the badge ${this.name} failed:`, error);
    }
  }

  private update() {
    const states = [this.ownState, ...this.children.map((child) => child.shownState)];
    // What can be had at once goes before what costs a video.
    const shown = states.includes(RedDotState.Red) ? RedDotState.Red : Math.max(...states);
    if (shown === this.shownState) return;
    this.shownState = shown;
    this.updateStateCallback();
    this.parentNode?.update();
  }
}
