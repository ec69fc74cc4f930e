import { clock } from "#engine/clock";
import { type Node, NodeEvent } from "#engine/node";
import { scheduler } from "#engine/scheduler";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";

/** Two taps within this many seconds are too quick. The button is then paused for the same time. */
const INTERVAL_SECONDS = 0.3;

@regSysConfig("_NodeParser")
class TouchSettings {
  /** Whether buttons are protected from quick repeated taps. 0 turns this off. */
  touchInterval = 1;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends TouchSettings {}
}

interface GuardState {
  interval: number;
  /** Monotonic time when the last touch ended, in milliseconds. */
  touchTime?: number;
}

/**
 * Protects buttons from repeated taps: after two taps in quick succession, a button ignores touches for a
 * moment. The second tap still counts, so an action with a price needs its own protection.
 */
class TouchGuard {
  private readonly guarded = new WeakMap<Node, GuardState>();

  guard(node: Node, interval = INTERVAL_SECONDS) {
    // Only add one guard per node. A second one would mistake the first one's tap for another.
    if (!SystemInfo.touchInterval || this.guarded.has(node)) return;
    const state: GuardState = { interval };
    this.guarded.set(node, state);
    node.on(NodeEvent.touchEnd, () => this.onTouchEnd(node, state));
  }

  private onTouchEnd(node: Node, state: GuardState) {
    const now = clock.steady();
    const before = state.touchTime;
    state.touchTime = now;
    if (before === undefined || now - before > state.interval * 1000) return;
    node.isTouchPaused = true;
    scheduler.once(
      node,
      () => {
        node.isTouchPaused = false;
      },
      state.interval,
    );
  }
}

const touchGuard = new TouchGuard();

/** Protects a button or toggle from quick repeated taps. */
export function bindTouchControl(node: Node, interval?: number) {
  touchGuard.guard(node, interval);
}
