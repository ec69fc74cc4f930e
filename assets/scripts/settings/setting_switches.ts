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
function createStoredSwitch(
  settingKey: string,
  defaultValue: 0 | 1,
  apply?: (value: number) => void,
): SettingSwitch {
  const getKey = () => settingKey + UserInfo.playerId;
  const read = () => Number(core.Storage.getItem(getKey(), defaultValue));
  return {
    isOn: () => read() === 1,
    toggle() {
      const value = 1 - read();
      core.Storage.setItem(getKey(), value);
      apply?.(value);
    },
  };
}

function getHighFrameRate() {
  return core.Frame.IsiOSPlatform() ? SystemInfo.iosHighFrameRate : SystemInfo.highFrameRate;
}

function getLowFrameRate() {
  return core.Frame.IsiOSPlatform() ? SystemInfo.iosLowFrameRate : SystemInfo.lowFrameRate;
}

const frameRate: SettingSwitch = {
  isOn: () => core.Device.getLocalFrameRate() === getHighFrameRate(),
  toggle() {
    const rate = frameRate.isOn() ? getLowFrameRate() : getHighFrameRate();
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
  shake: createStoredSwitch("shake_", 1, (value) => HallBgControl.updateShake(value)),
  power_saving: createStoredSwitch("power_saving_", 0, (value) =>
    PowerSavingControl.getInstance().updateSaving(value),
  ),
  individuation: createStoredSwitch("indivKey", 1),
  /** The server stores this setting, and notifies the window when it has changed. */
  vip: {
    isOn: () => getFeature("VipData").getShowVip(),
    toggle: () => getFeature("VipData").setVipShow(settingSwitches.vip.isOn() ? 1 : 0),
  },
} satisfies Record<string, SettingSwitch>;

export type SettingName = keyof typeof settingSwitches;
