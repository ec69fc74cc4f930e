import { component } from "#engine/component";
import { type PowerChange, PowerChangeWindow } from "./power_change";

/** Brief notice of a change in fighting power. Large increases have a window of their own. */
@component("fp_change_window")
export class FpChangeWindow extends PowerChangeWindow {
  static readonly resPath = "prefab/hall/fp_change_window";

  protected override readonly staySeconds = 1;
}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    fp_change_window: PowerChange;
  }
}
