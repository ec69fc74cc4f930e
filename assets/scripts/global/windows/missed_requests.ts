import type { ComponentName } from "#engine/component";
import type { Node } from "#engine/node";
import { FrameEvent, type ViewRequest } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { openNamedWindow } from "./open_window";

/**
 * A window that is still loading ignores further requests to open it. For windows where each request counts,
 * this class keeps the ignored requests until the window has opened.
 */
export class MissedRequests {
  /**
   * Parameters of the ignored requests, by the node that contains the window, so that they are removed with
   * it.
   */
  private readonly params = new WeakMap<Node, unknown[]>();

  constructor(private readonly name: ComponentName) {
    Notifier.listen(FrameEvent.VIEW_EVENT, this.onRequest, this);
  }

  /** Repeats all requests except the one that the window is showing. */
  repeat({ root, showParam }: BaseWindow) {
    const params = (root && this.params.get(root)) ?? [];
    if (root) this.params.delete(root);
    for (const param of params) if (param !== showParam) openNamedWindow(this.name, param);
  }

  private onRequest({ action, name, param }: ViewRequest) {
    if (action !== "show" || name !== this.name) return;
    const [root] = ViewFactory.findView(name);
    if (!root || root.getMainComp()) return;
    this.params.set(root, [...(this.params.get(root) ?? []), param]);
  }
}
