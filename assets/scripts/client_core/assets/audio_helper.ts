import type { AudioClip } from "#engine/assets/kinds";
import { game } from "#engine/game";
import { Node } from "#engine/node";
import { AudioSource } from "#engine/widgets/audio_source";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { StateEnum } from "#scripts/client_core/modules/enums";
import { CoreModuleGenerate } from "#scripts/client_core/modules/module_generate";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { AssetsLoader } from "./assets_loader";

/** Storage key of the player's music setting. */
const MUSIC_KEY = "sound";
/** Storage key of the player's setting for sound effects. */
const EFFECTS_KEY = "effect";
/** Minimum number of seconds before the same effect is played again. */
const REPEAT_WINDOW_SECONDS = 0.1;

/** Plays music and sound effects. */
export class AudioHelperClass extends CoreModuleGenerate("AudioHelper") {
  effAudioSource: AudioSource | undefined = undefined;
  bgAudioSource: AudioSource | undefined = undefined;
  cachedAudioClipMap = new Map<string, AudioClip>();
  effectState = StateEnum.On;
  musicState = StateEnum.On;
  lastMusicPath = "";
  private lastMusicLoops = true;
  private paused = false;
  /** Effects played within the last `REPEAT_WINDOW_SECONDS`. */
  private readonly _cacheList = new Set<string>();

  override onModuleInitEnd() {
    super.onModuleInitEnd();
    this.initEff();
    this.initBg();
    Notifier.listen(FrameEvent.FRAME_ON_SHOW, this.onForeground, this);
    Notifier.listen(FrameEvent.FRAME_ON_HIDE, this.pauseMusic, this);
  }

  /** Creates the audio source for effects, which is kept across scenes. */
  initEff() {
    if (this.effAudioSource) return;
    const node = new Node("audio_effect");
    game.addPersistentNode(node);
    this.effAudioSource = node.addComponent(AudioSource);
    this.effectState = this.getEffSetting();
  }

  /**
   * Creates the audio source for music. It belongs to its scene, so each scene with music calls this first.
   */
  initBg() {
    this.bgAudioSource?.node.destroy();
    const node = new Node("audio_bg");
    node.opacity = 0;
    (UIUtils.getCanvas() ?? game.scene).addChild(node);
    this.bgAudioSource = node.addComponent(AudioSource);
    this.musicState = this.getMusicSetting();
  }

  // Music

  playMusic(path: string, loop = true) {
    if (!path) return;
    this.lastMusicPath = path;
    this.lastMusicLoops = loop;
    if (this.musicState !== StateEnum.On) return;
    this.paused = false;
    this.bgAudioSource?.stop();
    this.loadClip(path, (clip) => {
      const isWanted = this.lastMusicPath === path && this.musicState === StateEnum.On && !this.paused;
      if (!isWanted || !this.bgAudioSource?.isValid) return;
      this.bgAudioSource.clip = clip;
      this.bgAudioSource.loop = loop;
      this.bgAudioSource.play();
    });
  }

  pauseMusic() {
    this.paused = true;
    this.bgAudioSource?.pause();
  }

  pauseMusicURL() {
    this.pauseMusic();
  }

  /** Restarts the last music from the beginning. */
  resumeMusic(volume?: number) {
    if (this.musicState !== StateEnum.On) return;
    if (volume !== undefined) {
      for (const source of [this.bgAudioSource, this.effAudioSource]) if (source) source.volume = volume;
    }
    this.playMusic(this.lastMusicPath, this.lastMusicLoops);
  }

  resumeMusicURL(volume?: number) {
    this.resumeMusic(volume);
  }

  private onForeground() {
    this.resumeMusic();
  }

  // Effects

  /**
   * Plays an effect. A repetition within `REPEAT_WINDOW_SECONDS` is dropped, or without `dropRepeats`
   * replaced by the variant `<path>_1`.
   */
  playEffect(path: string, volume = 1, dropRepeats = true) {
    if (this._cacheList.has(path)) {
      if (!dropRepeats) this.playEffect(`${path}_1`, volume);
      return;
    }
    this._cacheList.add(path);
    this.effAudioSource?.scheduleOnce(() => this._cacheList.delete(path), REPEAT_WINDOW_SECONDS);
    if (this.effectState !== StateEnum.On) return;
    this.loadClip(path, (clip) => {
      if (this.effAudioSource) this.effAudioSource.volume = 1;
      this.effAudioSource?.playOneShot(clip, volume);
    });
  }

  stopAllEffects() {
    this.effectState = StateEnum.Off;
  }

  resumeAllEffects() {
    this.effectState = this.getEffSetting();
  }

  // Clips

  preLoad(path: string) {
    this.loadClip(path);
  }

  preLoads(paths: string[]) {
    for (const path of paths) this.preLoad(path);
  }

  private loadClip(path: string, use?: (clip: AudioClip) => void) {
    const existing = this.cachedAudioClipMap.get(path);
    if (existing) {
      use?.(existing);
      return;
    }
    AssetsLoader.loadAudioClip(path, (error, clip) => {
      if (!clip) {
        this.logE(error?.message);
        return;
      }
      this.cachedAudioClipMap.set(path, clip);
      use?.(clip);
    });
  }

  // Player settings

  getMusicSetting() {
    return readSwitch(MUSIC_KEY);
  }

  getEffSetting() {
    return readSwitch(EFFECTS_KEY);
  }

  /** Stores the setting for music. Without a value, toggles it. */
  updateMusicSetting(state = getOppositeState(this.getMusicSetting())) {
    this.musicState = storeSwitch(MUSIC_KEY, state);
  }

  updateEffSetting(state = getOppositeState(this.getEffSetting())) {
    this.effectState = storeSwitch(EFFECTS_KEY, state);
  }
}

const getOppositeState = (state: StateEnum) => (state === StateEnum.On ? StateEnum.Off : StateEnum.On);

function readSwitch(key: string): StateEnum {
  return Number(core.getModule("Storage", false)?.getItem(key, StateEnum.On, true) ?? StateEnum.On);
}

function storeSwitch(key: string, state: StateEnum) {
  const stored = state === StateEnum.On ? StateEnum.On : StateEnum.Off;
  core.getModule("Storage", false)?.setItem(key, stored, true);
  return stored;
}

export const AudioHelper = AudioHelperClass.initInstance(AudioHelperClass);

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    AudioHelper: AudioHelperClass;
  }
}
