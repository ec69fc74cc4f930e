import { scheduler } from "#engine/scheduler";
import { FrameEvent } from "#scripts/client_core/events/event";
import { core } from "#scripts/client_core/modules/core_module";
import { ConfigObject, type ConfigUpdateType } from "#scripts/client_core/settings/config_object";
import { LINEUP_DUELS } from "./fight_kinds";
import "#scripts/client_core/phone/frame_device";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { currentFight } from "./current_fight";
import { fightPresets } from "./fight_presets";
import { GlobalData } from "./global_data";

export enum FightEffectLevel {
  /** No automatic level is in effect. */
  Default = -1,
  Low = 0,
  Mid = 1,
  High = 2,
}

const TAG = "[FightDeviceAdapter]";

/** Frame times above which graphics are simplified: about 24 and 28 frames per second. */
const DEFAULT_AUTO_LEVELS: readonly (readonly [seconds: number, level: FightEffectLevel])[] = [
  [0.04167, FightEffectLevel.Low],
  [0.035714, FightEffectLevel.Mid],
];

const FRAME_RATE_SETTINGS = [
  "spineFrameRate",
  "spineFrameRateIOS",
  "spineFrameRateAndHigh",
  "spineFrameRateAndLow",
];

/** Settings of one level. The remote configuration can override each of them. */
class FightConfig extends ConfigObject {
  constructor(key: string, level: number) {
    super();
    this.initConfig({
      [key]: Object.fromEntries(Object.entries(fightPresets).map(([name, values]) => [name, values[level]])),
    });
  }

  get values() {
    return this as unknown as Record<string, unknown>;
  }

  override onConfigUpdate(changed: ConfigUpdateType) {
    super.onConfigUpdate(changed);
    if (!core.Engine.isIOS()) return;
    for (const name of ["$shakeMaxCount", "$faceMaxCount"])
      if (changed.includes(name)) this.values[name] = Number(this.values[name]) / 2;
  }
}

class FightDeviceAdapterClass {
  readonly lowConfig = new FightConfig("FightLowConfig", FightEffectLevel.Low);
  readonly midConfig = new FightConfig("FightMidConfig", FightEffectLevel.Mid);
  readonly highConfig = new FightConfig("FightHighConfig", FightEffectLevel.High);
  readonly levelConfigs = [this.lowConfig, this.midConfig, this.highConfig];
  level = FightEffectLevel.High;
  autoLevel = FightEffectLevel.Default;
  curLevel = FightEffectLevel.Default;
  checkFrameCount = 15;
  private autoCount = 0;

  constructor() {
    for (const event of [
      FrameEvent.SYS_START_BOOT,
      FrameEvent.ON_SYSTEMINFO_UPDATE,
      FrameEvent.SYS_UPDATE_CONFIG,
    ])
      Notifier.listen(event, () => this.updateLevel(), this);
    scheduler.schedule(this, (seconds) => this.adjustAutoLevel(seconds));
  }

  get curConfig() {
    return this.levelConfigs[this.level];
  }

  /** Returns a setting of the current level. `isAutomatic`: whether an automatically lowered level applies. */
  getConfig(name: string, isAutomatic = false): unknown {
    const isLowered = isAutomatic && this.autoLevel >= FightEffectLevel.Low && this.autoLevel < this.level;
    // Always use the lowest level in duels.
    const isPlain = LINEUP_DUELS.includes(currentFight.type);
    this.curLevel = isPlain ? FightEffectLevel.Low : isLowered ? this.autoLevel : this.level;
    const { values } = this.levelConfigs[this.curLevel];
    if (DEBUG_MODEL && !(name in values)) Log.e(TAG, "key is undefined", this.curLevel, name);
    return values[name];
  }

  getNumber(name: string) {
    return Number(this.getConfig(name, true)) || 0;
  }

  isOn(name: string) {
    return !!this.getConfig(name, true);
  }

  setConfig(key: string, value: unknown) {
    this.curConfig.values[`$${key}`] = value;
  }

  useConfig(level: FightEffectLevel) {
    return this.levelConfigs[level];
  }

  updateLevel() {
    const { Device } = core;
    if (!Device) return;
    this.level = Device.highBenchMarkLevel()
      ? FightEffectLevel.High
      : Device.midBenchMarkLevel()
        ? FightEffectLevel.Mid
        : FightEffectLevel.Low;
    const info = SystemInfo as unknown as Record<string, unknown>;
    for (const name of FRAME_RATE_SETTINGS) info[name] = this.curConfig.values[`$${name}`];
  }

  dump(level: FightEffectLevel) {
    const plain = Object.entries(this.levelConfigs[level].values).filter(
      ([, value]) => typeof value === "number" || typeof value === "boolean",
    );
    return JSON.stringify(Object.fromEntries(plain), null, "\t");
  }

  /**
   * Checks every few frames how long the last one took. Simplifies the graphics in one go if it was slow, and
   * restores them level by level.
   */
  private adjustAutoLevel(seconds: number) {
    const isSeen = GlobalData.FightCamera && GlobalData.FightCameraVisibility;
    if (!SystemInfo.fightAutoAdapter || !isSeen || this.level <= FightEffectLevel.Low) return;
    if (this.autoCount > 0) {
      this.autoCount--;
      return;
    }
    const steps = SystemInfo.fightAutoLevels ?? DEFAULT_AUTO_LEVELS;
    if (steps.length === 0) return;
    this.autoCount = this.checkFrameCount;
    for (const [i, [limit, level]] of steps.entries()) {
      if (seconds > limit) {
        if (this.autoLevel !== level) Log.d(TAG, "降级", seconds, level);
        this.autoLevel = level;
        return;
      }
      if (this.autoLevel !== level) continue;
      const next = steps[i + 1]?.[1];
      this.autoLevel = next ?? FightEffectLevel.Default;
      Log.d(TAG, next === undefined ? "恢复" : "升级", seconds, this.autoLevel);
      return;
    }
  }
}

export const FDAdapter = new FightDeviceAdapterClass();
