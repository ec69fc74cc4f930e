import { resolveObjectURL } from "node:buffer";
import { afterEach, expect, it, vi } from "vitest";
import { WebSpeaker } from "#engine/audio";
import { installFakeClock } from "#engine/clock";
import { downloadQueue } from "#engine/download_queue";

afterEach(() => vi.unstubAllGlobals());

it("reuses audio elements, because one that a touch has started may play again without a touch", async () => {
  let touch = () => {};
  let touched = false;
  const events: number[] = [];
  const pieces: string[] = [];
  // An audio element as on phones: once a touch has started it, it may later start by itself.
  class Element {
    src = "";
    volume = 1;
    onended = () => {};
    private allowed = false;
    async play() {
      this.allowed ||= touched;
      if (!this.allowed) throw Object.assign(new Error(), { name: "NotAllowedError" });
      events.push(this.volume);
      pieces.push(this.src);
    }
    pause() {}
  }
  vi.stubGlobal("Audio", Element);
  vi.stubGlobal(
    "AudioContext",
    class {
      state = "running";
    },
  );
  vi.stubGlobal("window", { addEventListener: (_event: string, listener: () => void) => (touch = listener) });
  vi.spyOn(downloadQueue, "prefetch").mockResolvedValue();
  const settle = () => new Promise(setImmediate);
  const speaker = new WebSpeaker(async (path) => ({
    path,
    address: path,
    loadBytes: async () => new ArrayBuffer(),
  }));
  const ends = vi.fn();

  const hall = speaker.play("hall", true, 0.5, ends);
  await settle();
  expect(events).toEqual([]);
  touched = true;
  touch();
  touched = false;
  await settle();
  hall.stop();
  const lateSound = speaker.play("late", true, 0.2, ends);
  lateSound.stop();
  const boss = speaker.play("boss", false, 1, ends);
  await settle();
  expect(events).toEqual([0.5, 1]);
  const isKept = pieces.map((piece) => resolveObjectURL(piece) !== undefined);
  expect(isKept, "only stopped sounds are released").toEqual([false, true]);

  // After it was stopped or replaced, music can't start again.
  hall.volume = 0;
  hall.resume();
  boss.pause();
  touch();
  await settle();
  expect(events).toHaveLength(2);
  expect(ends).not.toHaveBeenCalled();
});

it("drops short clips that load too late, for example after a lost connection", async () => {
  const time = installFakeClock();
  let events = 0;
  let faded = 0;
  const silent = { connect: (next: unknown) => next, gain: { setTargetAtTime: () => faded++ } };
  vi.stubGlobal(
    "AudioContext",
    class {
      state = "running";
      decodeAudioData = async (bytes: ArrayBuffer) => bytes;
      createGain = () => silent;
      createBufferSource = () => ({ ...silent, start: () => events++ });
    },
  );
  vi.stubGlobal("window", { addEventListener() {} });
  let finishLoading = (_bytes: ArrayBuffer) => {};
  const bytes = new Promise<ArrayBuffer>((resolve) => (finishLoading = resolve));
  const speaker = new WebSpeaker(async (path) => ({ path, address: path, loadBytes: () => bytes }));
  for (let second = 0; second < 20; second++) {
    speaker.playOnce("chime", 1);
    time.advance(990);
  }
  finishLoading(new ArrayBuffer());
  await new Promise(setImmediate);
  expect(events).toBe(1);
  speaker.playOnce("chime", 1);
  await new Promise(setImmediate);
  expect([events, faded], "the sound restarts").toEqual([2, 1]);
  time.restore();
});
