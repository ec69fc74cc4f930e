import { easings } from "../easing";
import type { Figure } from "./figure";
import { findIdleMotion, type IdleMotion } from "./idle_motions";
import { type Key, type Motion, type Offset, partGroups } from "./motions";
import type { PlayingAnimation } from "./playing_animation";

// Positions of a part's values in an array of offsets.
const X = 0;
const Y = 1;
const LEAN = 2;
const STRETCH = 3;
const SIZE = 4;
const ALPHA = 5;
const VALUES_PER_PART = 6;
const NEUTRAL_VALUES = [0, 0, 0, 1, 1, 1];
/** Number of values per matrix: a, b, c, d, tx, ty. */
export const VALUES_PER_MATRIX = 6;
/** Body height of most gloops. The movements of larger figures are scaled up, those of smaller ones down. */
const GLOOP_HEIGHT = 125;
/**
 * Share of a motion's offsets by which legs are shifted. The offsets are made for feet, whereas legs are
 * attached to the body, and mostly rotate.
 */
const LEG_SLIDE_SHARE = 0.2;
/** Delay, in seconds, with which the head follows when the body leans. */
const HEAD_DELAY_SECONDS = 0.05;
const BLINK_INTERVAL_SECONDS = 3;
const BLINK_SECONDS = 0.12;

export interface Star {
  x: number;
  y: number;
  size: number;
}

/** Moves the parts of a figure according to its animations. The renderer only reads the results. */
export class Rig {
  /** Matrix of each part (a, b, c, d, tx, ty), with y pointing up. */
  readonly transforms: Float32Array;
  /** Opacity of each part; 0 if it is invisible. */
  readonly alphas: Float32Array;
  /** Whether the figure is all white, which it is for a moment when hit. */
  isWhite = false;
  readonly stars: Star[] = [];
  /** Scale of this figure's movements, by its height: 1 for most gloops. */
  readonly moveScale: number;
  private readonly offsets: Float32Array;
  private readonly previousOffsets: Float32Array;
  private readonly lowerOffsets: Float32Array;
  private readonly groupNames: (string | undefined)[];
  private readonly idleMotions: (IdleMotion | undefined)[];
  /** Factor for the movement of each part. */
  private readonly moveFactors: number[];
  private readonly expressions = new Set<string>();
  private readonly animationsWithOwnParts = new Set<string>();
  private readonly keysByMotion = new WeakMap<Motion, (readonly Key[] | undefined)[]>();

  constructor(readonly figure: Figure) {
    const { parts } = figure;
    this.transforms = new Float32Array(parts.length * VALUES_PER_MATRIX);
    this.alphas = new Float32Array(parts.length);
    this.offsets = new Float32Array(parts.length * VALUES_PER_PART);
    this.previousOffsets = new Float32Array(parts.length * VALUES_PER_PART);
    this.lowerOffsets = new Float32Array(parts.length * VALUES_PER_PART);
    this.moveScale = Math.max(
      0.6,
      Math.min(3, (figure.findPart("body")?.box?.height ?? 0) / GLOOP_HEIGHT || 1),
    );
    this.idleMotions = parts.map(findIdleMotion);
    this.moveFactors = parts.map(({ id }) => this.moveScale * (id.startsWith("leg_") ? LEG_SLIDE_SHARE : 1));
    const matchedGroups = parts.map(({ id }) => partGroups.find(([, pattern]) => pattern.test(id))?.[0]);
    // Leave out parts that are attached to another part of the same group, because they already move with it.
    this.groupNames = matchedGroups.map((group, i) => {
      for (let up = parts[i].parent; up >= 0; up = parts[up].parent)
        if (matchedGroups[up] === group) return undefined;
      return group;
    });
    for (const { face, animation } of parts) {
      if (face) this.expressions.add(`${face.kind} ${face.expression}`);
      for (const name of animation ?? []) this.animationsWithOwnParts.add(name);
    }
  }

  /** Positions all parts. The first track moves the whole figure, later ones override single parts. */
  pose(tracks: readonly (PlayingAnimation | undefined)[], seconds: number) {
    const { offsets } = this;
    for (let i = 0; i < offsets.length; i++) offsets[i] = NEUTRAL_VALUES[i % VALUES_PER_PART];
    for (const playing of tracks) if (playing) this.addAnimation(playing, offsets);
    const main = tracks[0];
    this.addIdleMotions(seconds, main?.motion.isMoving ?? false);
    this.updateVisibleParts(tracks, seconds);
    this.composeTransforms();
    this.isWhite = tracks.some(
      (playing) => playing !== undefined && playing.time < (playing.motion.flashSeconds ?? 0),
    );
    this.layOutStars(main);
  }

  private addAnimation(playing: PlayingAnimation, into: Float32Array) {
    const { previous, blendSeconds, time } = playing;
    if (!previous || time >= blendSeconds) return this.writeOffsets(playing, into);
    const { previousOffsets, lowerOffsets } = this;
    lowerOffsets.set(into);
    this.writeOffsets(previous, into);
    previousOffsets.set(into);
    into.set(lowerOffsets);
    this.writeOffsets(playing, into);
    const progress = time / blendSeconds;
    for (let i = 0; i < into.length; i++)
      into[i] = previousOffsets[i] + (into[i] - previousOffsets[i]) * progress;
  }

  private writeOffsets({ motion, cycleTime, loop }: PlayingAnimation, into: Float32Array) {
    const keys = this.getKeys(motion);
    const all = motion.moves?.all;
    const body = motion.moves?.body;
    for (let i = 0; i < keys.length; i++) {
      const partKeys = keys[i];
      if (partKeys) sample(partKeys, cycleTime, into, i * VALUES_PER_PART);
      if (body && this.groupNames[i] === "head") {
        const delayedTime = cycleTime - HEAD_DELAY_SECONDS;
        into[i * VALUES_PER_PART + LEAN] +=
          sampleLean(body, delayedTime < 0 ? (loop ? delayedTime + motion.seconds : 0) : delayedTime) -
          sampleLean(body, cycleTime);
      }
      if (all && this.figure.parts[i].parent < 0) {
        sample(all, cycleTime, scratch, 0);
        into[i * VALUES_PER_PART + ALPHA] *= scratch[ALPHA];
      }
    }
  }

  private getKeys(motion: Motion) {
    let keys = this.keysByMotion.get(motion);
    if (!keys) {
      const moves = motion.moves ?? {};
      keys = this.figure.parts.map(({ id }, i) => moves[id] ?? moves[this.groupNames[i] ?? ""]);
      this.keysByMotion.set(motion, keys);
    }
    return keys;
  }

  private addIdleMotions(seconds: number, isMoving: boolean) {
    const { parts } = this.figure;
    for (let i = 0; i < parts.length; i++) {
      const idleMotion = this.idleMotions[i];
      if (!idleMotion || (idleMotion.onlyWhileMoving && !isMoving)) continue;
      const at = i * VALUES_PER_PART;
      // Shift the phase, so that neighboring parts of one kind don't move in sync. Parts that sway or spin
      // stay in sync, such as a pair of wings.
      const phase = (seconds / idleMotion.seconds + i * 0.37) * 2 * Math.PI;
      const wave = Math.sin(phase);
      const { offsets } = this;
      const side = parts[i].joint.x < 0 ? -1 : 1;
      const { amount } = idleMotion;
      if (idleMotion.kind === "sway")
        offsets[at + LEAN] += Math.sin(phase - i * 0.37 * 2 * Math.PI) * amount * side;
      else if (idleMotion.kind === "spin")
        offsets[at + LEAN] -= ((seconds / idleMotion.seconds) % 1) * amount;
      else if (idleMotion.kind === "float") offsets[at + X] += wave * amount;
      else if (idleMotion.kind === "drift") {
        offsets[at + Y] += wave * amount;
        offsets[at + LEAN] += Math.cos(phase) * amount;
      } else if (idleMotion.kind === "twinkle") offsets[at + SIZE] *= 1 - amount * (0.5 + 0.5 * wave);
      else if (idleMotion.kind === "rise") offsets[at + Y] += (0.5 + 0.5 * wave) * amount;
      else if (idleMotion.kind === "whirl") offsets[at + STRETCH] *= Math.max(0.15, Math.abs(wave));
      else offsets[at + STRETCH] *= 1 + amount * wave;
    }
  }

  /** Selects the visible facial expressions, and the parts that belong to the current animation. */
  private updateVisibleParts(tracks: readonly (PlayingAnimation | undefined)[], seconds: number) {
    const { parts, animations } = this.figure;
    const name = tracks[0]?.name ?? "";
    const shownAnimation = this.animationsWithOwnParts.has(name) ? name : (animations[0] ?? "");
    const expressiveTrack = tracks.find(
      (playing) => playing && !playing.isDone && (playing.motion.eyes || playing.motion.mouth),
    );
    const faceTrack = expressiveTrack ?? tracks[0];
    const isBlinking = seconds % BLINK_INTERVAL_SECONDS > BLINK_INTERVAL_SECONDS - BLINK_SECONDS;
    const eyes = this.getAvailableExpression("eyes", faceTrack?.motion.eyes ?? (isBlinking ? "blink" : ""));
    const mouth = this.getAvailableExpression("mouth", faceTrack?.motion.mouth ?? "");
    for (let i = 0; i < parts.length; i++) {
      const { face, animation, hidden, id } = parts[i];
      const isVisible =
        (!animation || animation.includes(shownAnimation)) &&
        (!face || face.expression === (face.kind === "eyes" ? eyes : mouth)) &&
        (!hidden || tracks.some((playing) => playing?.motion.moves?.[id]));
      this.alphas[i] = isVisible ? 1 : 0;
    }
  }

  private getAvailableExpression(kind: string, expression: string) {
    return this.expressions.has(`${kind} ${expression}`) ? expression : "";
  }

  private composeTransforms() {
    const { parts, parentFirstOrder, facing } = this.figure;
    const { offsets, transforms, alphas, moveFactors } = this;
    for (const i of parentFirstOrder) {
      const { joint, parent } = parts[i];
      const at = i * VALUES_PER_PART;
      const scaleY = offsets[at + STRETCH] * offsets[at + SIZE];
      const scaleX = offsets[at + SIZE] / Math.sqrt(offsets[at + STRETCH]);
      const radians = (-offsets[at + LEAN] * facing * Math.PI) / 180;
      const cos = Math.cos(radians);
      const sin = Math.sin(radians);
      const a = cos * scaleX;
      const b = sin * scaleX;
      const c = -sin * scaleY;
      const d = cos * scaleY;
      const tx = joint.x + offsets[at + X] * facing * moveFactors[i] - a * joint.x - c * joint.y;
      const ty = joint.y + offsets[at + Y] * moveFactors[i] - b * joint.x - d * joint.y;
      const to = i * VALUES_PER_MATRIX;
      alphas[i] *= Math.max(0, Math.min(1, offsets[at + ALPHA]));
      if (parent < 0) {
        transforms[to] = a;
        transforms[to + 1] = b;
        transforms[to + 2] = c;
        transforms[to + 3] = d;
        transforms[to + 4] = tx;
        transforms[to + 5] = ty;
        continue;
      }
      const up = parent * VALUES_PER_MATRIX;
      const pa = transforms[up];
      const pb = transforms[up + 1];
      const pc = transforms[up + 2];
      const pd = transforms[up + 3];
      transforms[to] = pa * a + pc * b;
      transforms[to + 1] = pb * a + pd * b;
      transforms[to + 2] = pa * c + pc * d;
      transforms[to + 3] = pb * c + pd * d;
      transforms[to + 4] = pa * tx + pc * ty + transforms[up + 4];
      transforms[to + 5] = pb * tx + pd * ty + transforms[up + 5];
      // Transparency also applies to attached parts. Being hidden doesn't, because a face may be attached to
      // a hidden part.
      alphas[i] *= Math.max(0, Math.min(1, offsets[parent * VALUES_PER_PART + ALPHA]));
    }
  }

  private layOutStars(main: PlayingAnimation | undefined) {
    this.stars.length = 0;
    const start = main?.motion.secondsUntilStars;
    if (!main || start === undefined || main.time < start) return;
    const passedSeconds = main.time - start;
    const grown = easings.backOut(Math.min(1, passedSeconds / 0.18));
    for (let i = -1; i <= 1; i++) {
      const sway = Math.sin((passedSeconds * 2 + i * 0.3) * Math.PI) * 4;
      this.stars.push({
        x: (i * 32 * grown + sway) * this.moveScale,
        y: (70 + (i === 0 ? 72 : 60) * grown) * this.moveScale,
        size: grown * this.moveScale,
      });
    }
  }
}

const scratch = new Float32Array(VALUES_PER_PART);

function sample(keys: readonly Key[], moment: number, into: Float32Array, at: number) {
  let nextIndex = 0;
  while (nextIndex < keys.length && keys[nextIndex][0] <= moment) nextIndex++;
  if (nextIndex === 0 || nextIndex === keys.length) {
    const {
      x = 0,
      y = 0,
      lean = 0,
      stretch = 1,
      size = 1,
      alpha = 1,
    }: Offset = keys[Math.max(0, nextIndex - 1)][1];
    into[at + X] = x;
    into[at + Y] = y;
    into[at + LEAN] = lean;
    into[at + STRETCH] = stretch;
    into[at + SIZE] = size;
    into[at + ALPHA] = alpha;
    return;
  }
  const [start, from] = keys[nextIndex - 1];
  const [end, to, ease = "sineInOut"] = keys[nextIndex];
  const progress = easings[ease]((moment - start) / (end - start));
  const interpolate = (a: number, b: number) => a + (b - a) * progress;
  into[at + X] = interpolate(from.x ?? 0, to.x ?? 0);
  into[at + Y] = interpolate(from.y ?? 0, to.y ?? 0);
  into[at + LEAN] = interpolate(from.lean ?? 0, to.lean ?? 0);
  into[at + STRETCH] = interpolate(from.stretch ?? 1, to.stretch ?? 1);
  into[at + SIZE] = interpolate(from.size ?? 1, to.size ?? 1);
  into[at + ALPHA] = interpolate(from.alpha ?? 1, to.alpha ?? 1);
}

function sampleLean(keys: readonly Key[], moment: number) {
  sample(keys, moment, scratch, 0);
  return scratch[LEAN];
}
