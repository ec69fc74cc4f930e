import { reportException } from "#scripts/client_core/events/notifier";

export enum RedDotState {
  None = 0,
  /** Something can be done or collected now. */
  Red = 1,
  /** Something can be earned by watching a video ad. */
  Video = 2,
}

/** Result of a badge check. null and undefined mean that the badge is off. */
export type RedDotResult = RedDotState | boolean | null | undefined;

export type RedDotCallback = (key: string, state: RedDotState) => void;

export enum RedDotNodeType {
  Normal = 0,
  Root = 1,
}

/** A node of the badge tree. It is lit if it or one of its children has something to show. */
export class RedDotNode {
  nodeType = RedDotNodeType.Normal;
  parentNode: RedDotNode | undefined = undefined;
  readonly children: RedDotNode[] = [];
  callBack: RedDotCallback | undefined = undefined;
  /** `this` in `callBack`. */
  instance: object | undefined = undefined;
  private ownState = RedDotState.None;
  private shownState = RedDotState.None;

  constructor(readonly name: string) {}

  get redState(): RedDotState {
    return this.shownState;
  }

  set redState(state: RedDotResult) {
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
      // Catch errors, because an error in one screen must not stop the update of the parent badges.
      reportException("RedDot", `updating the badge ${this.name} failed:`, error);
    }
  }

  private update() {
    const states = [this.ownState, ...this.children.map((child) => child.shownState)];
    // `Red` takes precedence over `Video`, because it needs no ad.
    const shown = states.includes(RedDotState.Red) ? RedDotState.Red : Math.max(...states);
    if (shown === this.shownState) return;
    this.shownState = shown;
    this.updateStateCallback();
    this.parentNode?.update();
  }
}
