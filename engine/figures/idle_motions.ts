import type { Part } from "./figure";

/** A motion that a part makes all the time, in addition to the figure's animation. */
export interface IdleMotion {
  kind: "sway" | "spin" | "float" | "drift" | "twinkle" | "flicker" | "breathe" | "whirl" | "rise";
  /** Size of the motion: in degrees, in design units or as a share, depending on the kind. */
  amount: number;
  /** Duration of one cycle. */
  seconds: number;
  /** Whether the motion only runs while the figure travels. */
  onlyWhileMoving?: boolean;
}

const idleMotions: readonly (readonly [RegExp, IdleMotion])[] = [
  [/^tail/, { kind: "sway", amount: 6, seconds: 1.1 }],
  [/^(wing|pair|flipper)_/, { kind: "sway", amount: 7, seconds: 0.9 }],
  [/^(ears?|stalks|antlers|feathers|mane|scarf|cape)\b/, { kind: "sway", amount: 2.5, seconds: 1.7 }],
  [/^propeller/, { kind: "whirl", amount: 1, seconds: 0.22 }],
  [/^wheel/, { kind: "spin", amount: -360, seconds: 0.7, onlyWhileMoving: true }],
  [/^rays_front/, { kind: "spin", amount: -360, seconds: 50 }],
  [/^rays/, { kind: "spin", amount: 360, seconds: 40 }],
  [/^whirl/, { kind: "spin", amount: 360, seconds: 2 }],
  [/^(sparkles?|mote)(_|$)/, { kind: "twinkle", amount: 0.55, seconds: 1.5 }],
  [/^star_/, { kind: "drift", amount: 8, seconds: 2.6 }],
  [/^feather_/, { kind: "drift", amount: 14, seconds: 3.4 }],
  [/^clouds?(_|$)/, { kind: "float", amount: 7, seconds: 5 }],
  [/^(hero(_\d)?|guest_\w+)$/, { kind: "breathe", amount: 0.04, seconds: 1.3 }],
  [/^(gem_\w+|shield|artifact)$/, { kind: "drift", amount: 6, seconds: 2.4 }],
  [/^hammer$/, { kind: "sway", amount: 12, seconds: 1 }],
  [/^(flames?|fuse|coals|exhaust|eruption)(_|$)/, { kind: "flicker", amount: 0.1, seconds: 0.34 }],
  [/^(glow|halo|light|beams?|ring)(_|$)/, { kind: "breathe", amount: 0.05, seconds: 1.8 }],
  [/^(steam|smoke|puff|note|bubble|spores|sparks)(_|$)/, { kind: "rise", amount: 6, seconds: 1.6 }],
  [/^cloth_/, { kind: "sway", amount: 1.5, seconds: 3.2 }],
];

export function findIdleMotion({ id }: Part): IdleMotion | undefined {
  return idleMotions.find(([pattern]) => pattern.test(id))?.[1];
}
