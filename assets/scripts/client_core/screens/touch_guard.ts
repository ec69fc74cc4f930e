import { clock } from "#engine/clock";
import { type Node, NodeEvent } from "#engine/node";
import { scheduler } from "#engine/scheduler";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";

/** Seconds that keep two taps apart. */
const INTERVAL = 0.3;

@regSysConfig("_NodeParser")
class TouchSettings {
  /** 0 turns the guard off. */
  touchInterval = 1;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends TouchSettings {}
}

interface Guarded {
  interval: number;
  /** When the last touch ended. */
  touchTime?: number;
}

/**
 * Holds back whoever taps a button again and again: two taps in quick succession make it rest for a moment. The
 * second one still counts, so what costs something must guard itself.
 */
class TouchGuard {
  private readonly guarded = new WeakMap<Node, Guarded>();

  guard(node: Node, interval = INTERVAL) {
    // One guard for each node, whoever binds it: a second one would take the first one's tap for another.
    if (!SystemInfo.touchInterval || this.guarded.has(node)) return;
    const state: Guarded = { interval };
    this.guarded.set(node, state);
    node.on(NodeEvent.touchEnd, () => this.onTouchEnd(node, state));
  }

  private onTouchEnd(node: Node, state: Guarded) {
    const now = clock.steady();
    const before = state.touchTime;
    state.touchTime = now;
    if (before === undefined || now - before > state.interval * 1000) return;
    node.touchPaused = true;
    scheduler.once(
      node,
      () => {
        node.touchPaused = false;
      },
      state.interval,
    );
  }
}

const touchGuard = new TouchGuard();

/** Keeps quick taps on a button or toggle apart. */
export function bindTouchControl(node: Node, interval?: number) {
  touchGuard.guard(node, interval);
}
