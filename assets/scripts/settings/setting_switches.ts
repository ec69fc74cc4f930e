import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { getFeature } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { StateEnum } from "#scripts/client_core/modules/enums";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { HallBgControl } from "#scripts/fight/hall_bg_control";
import { PowerSavingControl } from "./power_saving_control";

interface SettingSwitch {
  isOn(): boolean;
  toggle(): void;
}

/** A switch that is stored on the device, separately for each player. */
function ownSwitch(settingKey: string, unset: 0 | 1, apply?: (value: number) => void): SettingSwitch {
  const key = () => settingKey + UserInfo.playerId;
  const read = () => Number(core.Storage.getItem(key(), unset));
  return {
    isOn: () => read() === 1,
    toggle() {
      const value = 1 - read();
      core.Storage.setItem(key(), value);
      apply?.(value);
    },
  };
}

function highRate() {
  return core.Frame.IsiOSPlatform() ? SystemInfo.iosHighFrameRate : SystemInfo.highFrameRate;
}

function lowRate() {
  return core.Frame.IsiOSPlatform() ? SystemInfo.iosLowFrameRate : SystemInfo.lowFrameRate;
}

const frameRate: SettingSwitch = {
  isOn: () => core.Device.getLocalFrameRate() === highRate(),
  toggle() {
    const rate = frameRate.isOn() ? lowRate() : highRate();
    core.Storage.setItem("localFrameRate", rate);
    core.Device.setFrameRate(rate);
  },
};

/** Switches in the settings window, by the names of their rows. */
export const settingSwitches = {
  sound: {
    isOn: () => AudioHelper.getMusicSetting() === StateEnum.On,
    toggle() {
      AudioHelper.updateMusicSetting();
      if (settingSwitches.sound.isOn()) AudioHelper.resumeMusic();
      else AudioHelper.pauseMusic();
    },
  },
  effect: {
    isOn: () => AudioHelper.getEffSetting() === StateEnum.On,
    toggle: () => AudioHelper.updateEffSetting(),
  },
  rate: frameRate,
  shake: ownSwitch("shake_", 1, (value) => HallBgControl.updateShake(value)),
  power_saving: ownSwitch("power_saving_", 0, (value) =>
    PowerSavingControl.getInstance().updateSaving(value),
  ),
  individuation: ownSwitch("indivKey", 1),
  /** Stored by the server, which notifies the window when it has changed. */
  vip: {
    isOn: () => getFeature("VipData").getShowVip(),
    toggle: () => getFeature("VipData").setVipShow(settingSwitches.vip.isOn() ? 1 : 0),
  },
} satisfies Record<string, SettingSwitch>;

export type SettingName = keyof typeof settingSwitches;
