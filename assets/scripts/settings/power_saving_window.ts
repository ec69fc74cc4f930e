import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Slider } from "#engine/widgets/slider";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { formatDate } from "#scripts/client_core/time/date_format";
import { LocalTime } from "#scripts/client_core/time/local_time";
import { getBatteryLevel } from "./battery";
import { PowerSavingControl } from "./power_saving_control";

/** Minimum position at which the slider counts as moved to its end. */
const UNLOCK_PROGRESS = 0.9;
/** Maximum change in the slider's position per move. A larger one is a tap next to the knob. */
const MAX_SLIDE_PER_MOVE = 0.5;

/** A dark screen over the hall, with almost no movement. */
@component("power_saving_window")
export class PowerSavingWindow extends BaseWindow {
  static readonly resPath = "prefab/settings/power_saving_window";

  /** Full cover, so that the battle behind it isn't drawn. */
  override displayType = DisplayType.FullCover;

  @ncg({ path: "time", type: "Label" }) time: Label;
  @ncg("power") power: Node;
  @ncg({ path: "power.battery", type: "Label" }) batteryLabel: Label;
  @ncg({ list: "sleeper.z[1-3]", type: "Node" }) snores: Node[];
  @ncg("sleeper.gloop") gloop: Node;
  @ncg({ path: "track.slider", type: "Slider" }) slider: Slider;
  private refreshCount = 0;
  private progress = 0;

  override onLoad() {
    super.onLoad();
    this.slider.node.on("slide", this.onSlide, this);
    this.slider.node.on("slide-ended", this.onSlideEnded, this);
    this.setTimer(1, this.refresh);
  }

  /** Resets `isOpenWindow` here, because the hall may remove all windows without closing them. */
  override onDestroy() {
    super.onDestroy();
    PowerSavingControl.getInstance().isOpenWindow = false;
  }

  /** Updates the screen. Once per second is enough to show that the game is still running. */
  private refresh() {
    const phase = this.refreshCount++ % (this.snores.length + 1);
    for (const [index, snore] of this.snores.entries()) snore.active = index < phase;
    this.gloop.scaleY = phase % 2 ? 1.03 : 1;
    this.time.text = formatDate("hh:mm", LocalTime.getDate());
    const level = getBatteryLevel();
    this.power.active = level !== undefined;
    if (level !== undefined) this.batteryLabel.text = `${Math.round(level * 100)}%`;
  }

  private onSlide() {
    if (this.slider.progress - this.progress > MAX_SLIDE_PER_MOVE) this.slider.progress = this.progress;
    this.progress = this.slider.progress;
  }

  private onSlideEnded() {
    if (this.progress >= UNLOCK_PROGRESS) return this.close();
    this.slider.progress = this.progress = 0;
  }
}
