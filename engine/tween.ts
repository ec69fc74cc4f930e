import { type EaseName, easings } from "./easing";
import { reportError, scheduler } from "./scheduler";

type Ease = EaseName | ((progress: number) => number);

export interface TweenOptions {
  easing?: Ease;
  /** Called with the eased progress while the step runs. */
  onUpdate?: (progress: number) => void;
}

/**
 * A step of a tween. `run` returns the seconds that are left over, or undefined while the step is still
 * running.
 */
interface Step {
  begin?(): void;
  run(seconds: number): number | undefined;
}

type Values<T> = { [K in keyof T]?: T[K] | ((progress: number, from: T[K]) => T[K]) };

/**
 * A chain of animation steps for any object, which ends when its target is destroyed. Example:
 * `tween(node).to(0.3, { y: 20 }, { easing: "backOut" }).call(f).start()`
 */
export class Tween<T extends object = object> {
  tag: string | number | undefined = undefined;
  private readonly steps: Step[] = [];
  private stepIndex = 0;
  private hasBegunStep = false;
  private rewindCount = 0;
  /** The tween that plays this one as a step. */
  private parent: Tween | undefined = undefined;
  isRunning = false;

  constructor(readonly target: T) {}

  /** Animates properties to these values. Instead of a value, a function can compute it from the progress. */
  to(seconds: number, values: Values<T>, options: TweenOptions = {}) {
    return this.animate(seconds, values, options, false);
  }

  /** Animates properties by these amounts, starting from their current values. */
  by(seconds: number, values: Values<T>, options: TweenOptions = {}) {
    return this.animate(seconds, values, options, true);
  }

  set(values: Partial<T>) {
    return this.call(() => Object.assign(this.target, values));
  }

  delay(seconds: number) {
    return this.add(createTimedStep(seconds, () => {}));
  }

  call(callback: () => void) {
    return this.add({
      run(seconds) {
        callback();
        return seconds;
      },
    });
  }

  show() {
    return this.call(() => Object.assign(this.target, { active: true }));
  }

  hide() {
    return this.call(() => Object.assign(this.target, { active: false }));
  }

  /** Plays other tweens one after the other, as one step. */
  sequence(...parts: Tween[]) {
    return this.repeat(1, createSequence(parts));
  }

  /** Plays other tweens at the same time, as one step that lasts as long as the longest. */
  parallel(...parts: Tween[]) {
    let runningParts: Tween[] = [];
    this.setParent(parts);
    return this.add({
      begin() {
        runningParts = [...parts];
        for (const part of parts) part.rewind();
      },
      run(seconds) {
        let minRemainingSeconds = seconds;
        runningParts = runningParts.filter((part) => {
          const left = part.advance(seconds);
          if (left !== undefined) minRemainingSeconds = Math.min(minRemainingSeconds, left);
          return left === undefined;
        });
        return runningParts.length > 0 ? undefined : minRemainingSeconds;
      },
    });
  }

  repeat(times: number, part: Tween) {
    let round = 0;
    this.setParent([part]);
    return this.add({
      begin() {
        round = 0;
        part.rewind();
      },
      run(seconds) {
        let remainingSeconds = seconds;
        while (round < times) {
          const left = part.advance(remainingSeconds);
          if (left === undefined) return undefined;
          round++;
          part.rewind();
          // Stop for this frame, because a part without duration would otherwise loop forever.
          if (times === Number.POSITIVE_INFINITY && left === remainingSeconds) return undefined;
          remainingSeconds = left;
        }
        return remainingSeconds;
      },
    });
  }

  forever(part: Tween) {
    return this.repeat(Number.POSITIVE_INFINITY, part);
  }

  withTag(tag: string | number) {
    this.tag = tag;
    return this;
  }

  start() {
    this.rewind();
    tweens.add(this as unknown as Tween);
    return this;
  }

  stop() {
    tweens.remove(this as unknown as Tween);
    return this;
  }

  /** @internal */
  rewind() {
    this.rewindCount++;
    this.stepIndex = 0;
    this.hasBegunStep = false;
  }

  /** @internal Returns the seconds left over after the last step; undefined while a step is still running. */
  advance(seconds: number): number | undefined {
    const { rewindCount } = this;
    let remainingSeconds = seconds;
    while (this.stepIndex < this.steps.length) {
      const step = this.steps[this.stepIndex];
      if (!this.hasBegunStep) {
        this.hasBegunStep = true;
        step.begin?.();
      }
      const left = step.run(remainingSeconds);
      // Stop if the step has stopped or restarted the tween, or destroyed its target.
      if (left === undefined || rewindCount !== this.rewindCount || !this.isAlive) return undefined;
      remainingSeconds = left;
      this.stepIndex++;
      this.hasBegunStep = false;
    }
    return remainingSeconds;
  }

  private get isAlive(): boolean {
    return this.parent ? this.parent.isAlive : this.isRunning && !isDestroyed(this.target);
  }

  private setParent(parts: Tween[]) {
    for (const part of parts) part.parent = this as unknown as Tween;
  }

  private add(step: Step) {
    this.steps.push(step);
    return this;
  }

  private animate(
    seconds: number,
    values: Values<T>,
    { easing, onUpdate }: TweenOptions,
    isRelative: boolean,
  ) {
    const target = this.target as Record<string, unknown>;
    const ease = typeof easing === "function" ? easing : easings[easing ?? "linear"];
    const names = Object.keys(values);
    let from: unknown[] = [];
    const step = createTimedStep(seconds, (progress) => {
      const eased = ease(progress);
      for (let i = 0; i < names.length; i++) {
        const goal = (values as Record<string, unknown>)[names[i]];
        const start = from[i];
        if (typeof goal === "function") target[names[i]] = goal(eased, start);
        else if (isBlendable(goal, start)) target[names[i]] = blend(start, goal, eased, isRelative);
        else if (progress === 1) target[names[i]] = goal;
      }
      onUpdate?.(eased);
    });
    return this.add({
      begin() {
        step.begin?.();
        from = names.map((name) => target[name]);
      },
      run: step.run,
    });
  }
}

function isDestroyed(target: object) {
  return (target as { isValid?: boolean }).isValid === false;
}

type Amount = number | Record<string, number>;

/** Whether a value can be animated: a number, or an object of numbers, such as a position or a size. */
function isBlendable(goal: unknown, start: unknown): goal is Amount {
  if (typeof goal !== typeof start || goal === null || start === null) return false;
  if (typeof goal === "number") return true;
  return typeof goal === "object" && Object.values(goal as object).every((part) => typeof part === "number");
}

function blend(start: unknown, goal: Amount, eased: number, isRelative: boolean): Amount {
  if (typeof goal === "number") {
    const from = start as number;
    if (isRelative) return from + goal * eased;
    // Return the exact goal at the end, in spite of rounding errors.
    return eased === 1 ? goal : from + (goal - from) * eased;
  }
  const parts = { ...(start as Record<string, number>) };
  for (const name in goal) parts[name] = blend(parts[name], goal[name], eased, isRelative) as number;
  return parts;
}

function createSequence(parts: Tween[]) {
  const all = new Tween({});
  for (const part of parts) all.parallel(part);
  return all;
}

function createTimedStep(length: number, onProgress: (progress: number) => void): Step {
  let passedSeconds = 0;
  return {
    begin() {
      passedSeconds = 0;
    },
    run(seconds) {
      passedSeconds += seconds;
      // Tolerate the rounding errors of many short frames, so that they don't cost an extra frame.
      const done = passedSeconds >= length - 1e-9;
      onProgress(done ? 1 : passedSeconds / length);
      return done ? Math.max(0, passedSeconds - length) : undefined;
    },
  };
}

/** All running tweens. */
class Tweens {
  private runningTweens: Tween[] = [];
  private readonly pausedTargets = new WeakSet<object>();

  get size() {
    return this.runningTweens.length;
  }

  add(tween: Tween) {
    if (tween.isRunning) return;
    tween.isRunning = true;
    this.runningTweens.push(tween);
  }

  remove(tween: Tween) {
    tween.isRunning = false;
    this.runningTweens = this.runningTweens.filter((other) => other !== tween);
  }

  /** Pauses or resumes all tweens of a target, including any that start while it is paused. */
  setPaused(target: object, on: boolean) {
    if (on) this.pausedTargets.add(target);
    else this.pausedTargets.delete(target);
  }

  stopTarget(target: object) {
    for (const tween of this.runningTweens) if (tween.target === target) tween.isRunning = false;
    this.runningTweens = this.runningTweens.filter((tween) => tween.isRunning);
  }

  hasTag(tag: string | number, target: object) {
    return this.runningTweens.some(
      (tween) => tween.isRunning && tween.tag === tag && tween.target === target,
    );
  }

  stopTag(tag: string | number, target?: object) {
    for (const tween of this.runningTweens)
      if (tween.tag === tag && (!target || tween.target === target)) tween.isRunning = false;
    this.runningTweens = this.runningTweens.filter((tween) => tween.isRunning);
  }

  step(seconds: number) {
    if (scheduler.paused || this.runningTweens.length === 0) return;
    const runningTweens = this.runningTweens;
    // Skip tweens that are started during this loop. They begin in the next frame.
    const count = runningTweens.length;
    for (let i = 0; i < count; i++) {
      const tween = runningTweens[i];
      if (!tween.isRunning || this.pausedTargets.has(tween.target)) continue;
      try {
        if (isDestroyed(tween.target) || tween.advance(seconds) !== undefined) tween.isRunning = false;
      } catch (error) {
        tween.isRunning = false;
        reportError(error);
      }
    }
    this.runningTweens = this.runningTweens.filter((tween) => tween.isRunning);
  }
}

export const tweens = new Tweens();

export function tween<T extends object>(target: T): Tween<T> {
  return new Tween(target);
}
