import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";

interface LoadingOptions {
  text?: string;
  /** Seconds until the window becomes visible, so that a short wait shows nothing. */
  delay?: number;
  showWifi?: boolean;
  showText?: boolean;
  /** The same as `text`. Used by callers in the framework. */
  info?: string;
  /** Maximum number of seconds that the window stays open. Used by callers in the framework. */
  duration?: number;
  /** Opacity of the backdrop. */
  mask?: unknown;
}

const DEGREES_PER_SECOND = 160;

/** Asks the player to wait. Blocks all touches from the beginning, even before it is visible. */
@component("loading_window")
export class LoadingWindow extends BaseWindow {
  static readonly resPath = "prefab/common/loading_window";

  override hideTime = 0;

  @ncg("content") content: Node;
  @ncg("content.spinner") spinner: Node;
  @ncg("content.wifi") wifi: Node;
  @ncg("content.title:lab") title: Label;

  override onShow(options: LoadingOptions = {}) {
    const { text = options.info, delay = 0, showWifi = false, showText = true, duration, mask } = options;
    if (text) this.title.text = text;
    this.title.node.active = showText;
    this.wifi.active = showWifi;
    if (duration) this.hideTime = duration;
    if (typeof mask === "number") this.root?.setMaskOpacity(mask);
    if (delay <= 0) this.reveal();
    // Don't restart the delay. On a silent connection the window is shown again every second, and would never
    // become visible.
    else if (!this.isShow) this.scheduleOnce(this.reveal, delay);
  }

  override update(seconds: number) {
    this.spinner.angle -= DEGREES_PER_SECOND * seconds;
  }

  private reveal() {
    this.content.active = true;
  }
}
