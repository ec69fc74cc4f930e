import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { assets } from "#engine/assets/assets";
import type { Files } from "#engine/assets/files";
import { setSpeaker } from "#engine/audio";
import { game } from "#engine/game";
import { AudioHelperClass } from "#scripts/client_core/assets/audio_helper";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { StateEnum } from "#scripts/client_core/modules/enums";
import { Log } from "#scripts/client_core/reports/log";
import { openEmptyScene, play } from "./test_scene";

const names = ["hall", "boss", "coin", "coin_1"];
const sounds = Object.fromEntries(names.map((name) => [`sounds/${name}`, `${name}.mp3`]));

let events: string[];
let storedValues: Map<string, string>;
let audio: AudioHelperClass;

beforeEach(() => {
  // The music of the previous test ends with its scene.
  openEmptyScene();
  events = [];
  storedValues = new Map();
  const files: Files = {
    readText: async () => "",
    readBytes: async () => new ArrayBuffer(0),
    getAddress: (file) => file,
  };
  assets.initialize({ packs: [], sounds, fonts: [] }, files);
  const getName = (clip: unknown) => (clip as { path: string }).path.slice(7);
  setSpeaker({
    play(clip, loop, volume) {
      const name = getName(clip);
      events.push(`${name}${loop ? " loops" : ""}`);
      return {
        volume,
        pause: () => events.push(`${name} pauses`),
        resume: () => events.push(`${name} resumes`),
        stop: () => events.push(`${name} stops`),
      };
    },
    playOnce: (clip) => events.push(`${getName(clip)}!`),
  });
  const storage = {
    getItem: (key: string, unset: unknown) => storedValues.get(key) ?? unset,
    setItem: (key: string, value: unknown) => storedValues.set(key, String(value)),
  };
  vi.spyOn(core, "getModule").mockImplementation(((name: string) =>
    name === "Storage" ? storage : undefined) as typeof core.getModule);
  audio = new AudioHelperClass();
  audio.onModuleInitEnd();
});

afterEach(() => {
  Notifier.ignoreScope(audio);
  game.removePersistentNode(game.persistentNodes[0]);
  setSpeaker();
  vi.restoreAllMocks();
});

describe("music", () => {
  it("plays the clip that was requested last, however late the clips arrive", async () => {
    audio.playMusic("sounds/hall");
    audio.playMusic("");
    audio.playMusic("sounds/boss", false);
    await play(0.1);
    expect(events).toEqual(["boss"]);
  });

  it("remembers the clip while music is off, until the player turns it on again", async () => {
    audio.updateMusicSetting();
    expect(audio.musicState).toEqual(StateEnum.Off);
    expect(audio.getMusicSetting()).toEqual(StateEnum.Off);
    expect(storedValues.get("sound")).toBe("0");
    audio.playMusic("sounds/hall");
    audio.resumeMusic();
    await play(0.1);
    expect(events).toEqual([]);
    audio.updateMusicSetting(StateEnum.On);
    audio.resumeMusic(0.5);
    await play(0.1);
    expect(events).toEqual(["hall loops"]);
    expect(audio.bgAudioSource?.volume).toBe(0.5);
  });

  it("pauses in the background, even if its clip arrives there", async () => {
    audio.playMusic("sounds/hall");
    Notifier.trigger(FrameEvent.FRAME_ON_HIDE);
    await play(0.1);
    expect(events).toEqual([]);
    Notifier.trigger(FrameEvent.FRAME_ON_SHOW, { query: {} });
    await play(0.1);
    Notifier.trigger(FrameEvent.FRAME_ON_HIDE);
    Notifier.trigger(FrameEvent.FRAME_ON_SHOW);
    expect(events).toEqual(["hall loops", "hall pauses", "hall stops", "hall loops"]);
  });

  it("ends with its scene, and plays again once the next scene has an audio source", async () => {
    audio.playMusic("sounds/hall");
    await play(0.1);
    openEmptyScene();
    audio.playMusic("sounds/boss");
    await play(0.1);
    expect(events).toEqual(["hall loops", "hall stops"]);
    audio.initBg();
    audio.playMusic("sounds/boss");
    expect(events.at(-1)).toBe("boss loops");
  });
});

describe("effects", () => {
  it("play once within a moment, or also in a second version if repeats are allowed", async () => {
    for (const _ of [1, 2, 3]) audio.playEffect("sounds/coin");
    await play(0.15);
    expect(events).toEqual(["coin!"]);
    for (const _ of [1, 2, 3]) audio.playEffect("sounds/coin", 1, false);
    await play(0.15);
    expect(events).toEqual(["coin!", "coin!", "coin_1!"]);
  });

  it("are muted for a while, or until the player turns them on", async () => {
    audio.stopAllEffects();
    audio.playEffect("sounds/coin");
    audio.resumeAllEffects();
    audio.playEffect("sounds/boss");
    audio.updateEffSetting(7 as StateEnum);
    audio.playEffect("sounds/hall");
    await play(0.15);
    expect(events).toEqual(["boss!"]);
    expect(storedValues.get("effect")).toBe("0");
    audio.updateEffSetting();
    expect(audio.getEffSetting()).toBe(StateEnum.On);
  });

  it("that can't be loaded are requested again the next time", async () => {
    const error = vi.spyOn(Log, "e").mockReturnValue();
    audio.preLoads(["sounds/nothing", "sounds/coin"]);
    await play(0.1);
    expect(error).toHaveBeenCalledTimes(1);
    expect([...audio.cachedAudioClipMap.keys()]).toEqual(["sounds/coin"]);
    audio.playEffect("sounds/nothing");
    await play(0.1);
    expect(error).toHaveBeenCalledTimes(2);
  });
});
