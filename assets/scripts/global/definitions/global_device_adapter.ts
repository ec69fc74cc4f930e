import { FrameEvent } from "#scripts/client_core/events/event";
import { core } from "#scripts/client_core/modules/core_module";
import "#scripts/client_core/phone/frame_device";
import { Notifier } from "#scripts/client_core/events/notifier";

/** Settings for slow, average and fast devices. */
const levels = [
  { $gravityBoneRatio: 0, $spineInListViewPlay: false },
  { $gravityBoneRatio: 0.5, $spineInListViewPlay: true },
  { $gravityBoneRatio: 1, $spineInListViewPlay: true },
];

type Settings = (typeof levels)[number];

/** Adapts the effects of screens to the speed of the device. */
class GlobalDeviceAdapterClass {
  private settings: Settings = levels[2];

  constructor() {
    Notifier.listen(FrameEvent.SYS_BOOT_SUCCESS, this.updateLevel, this);
    Notifier.listen(FrameEvent.ON_SYSTEMINFO_UPDATE, () => this.updateLevel(), this);
    Notifier.listen(FrameEvent.SYS_UPDATE_CONFIG, () => this.updateLevel(), this);
  }

  getConfig<Name extends keyof Settings>(name: Name): Settings[Name] {
    return this.settings[name];
  }

  updateLevel() {
    const { Device } = core;
    this.settings = levels[Device.highBenchMarkLevel() ? 2 : Device.midBenchMarkLevel() ? 1 : 0];
  }
}

export const GlobalDeviceAdapter = new GlobalDeviceAdapterClass();
