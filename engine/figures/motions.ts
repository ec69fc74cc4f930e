import type { EaseName } from "../easing";

/**
 * Offset of a part from its resting position. "Forward" is the direction in which the figure looks, so that
 * one table serves figures that look left and figures that look right.
 */
export interface Offset {
  /** Forward distance. */
  x?: number;
  /** Upward distance. */
  y?: number;
  /** Forward rotation in degrees. */
  lean?: number;
  /** Scale of the height. The width adapts, so that the volume stays the same. */
  stretch?: number;
  /** Scale of both width and height. */
  size?: number;
  /** Opacity from 0 to 1. */
  alpha?: number;
}

/** A keyframe, and the curve that leads to it. */
export type Key = readonly [seconds: number, offset: Offset, ease?: EaseName];

/** How an animation moves a figure. */
export interface Motion {
  /** Duration of one cycle. */
  seconds: number;
  /**
   * Keyframes by name of a part, or of a group of parts in `partGroups`. "all" only changes the opacity of the
   * whole figure.
   */
  moves?: Readonly<Record<string, readonly Key[]>>;
  /** Names of events, and when they occur. */
  events?: readonly (readonly [seconds: number, name: string])[];
  eyes?: string;
  mouth?: string;
  /** Duration of a white flash of the whole figure, in seconds. */
  flashSeconds?: number;
  /** Seconds until the stars appear above the figure's head. */
  secondsUntilStars?: number;
  /** Whether the figure travels, so that its wheels turn. */
  isMoving?: boolean;
}

/** Groups of parts that move alike. A part belongs to the first group whose pattern matches its name. */
export const partGroups: readonly (readonly [name: string, parts: RegExp])[] = [
  ["body", /^(body|fruit|base)(_\d+)?$/],
  ["back", /^(foot_back|leg_back|leg_[13]|wheel_back|claw_back)$/],
  ["front", /^(foot_front|leg_front|leg_[24]|claw_front)$/],
  ["hand", /^(hand|arm_front|held\w*)$/],
  ["head", /^(head(_\d+)?|crown|hat|cap|horns|antlers|stalks|ears|ear_\w+|umbrella|leaves_3)$/],
  ["shadow", /^shadow(_\d+)?$/],
];

const neutral: Offset = {};

const stand: Motion = {
  seconds: 1.2,
  moves: {
    body: [
      [0, neutral],
      [0.6, { stretch: 1.04 }],
      [1.2, neutral],
    ],
    hand: [
      [0, neutral],
      [0.6, { lean: -4 }],
      [1.2, neutral],
    ],
  },
};

/**
 * Keyframes for one foot of a walking figure, which moves back on the ground and forward through the air.
 * With a `phase` of 1, the foot moves half a cycle later.
 */
const createStepKeys = (phase: number): Key[] => {
  const behind: Offset = { x: -18, y: 5, lean: 40 };
  const ahead: Offset = { x: 18, y: 6, lean: -20 };
  const passing: Offset = { y: 14, lean: 10 };
  const cycle: Key[] = [
    [0, behind],
    [0.225, passing],
    [0.45, ahead],
    [0.675, neutral],
    [0.9, behind],
  ];
  return phase === 0
    ? cycle
    : [
        [0, ahead],
        [0.225, neutral],
        [0.45, behind],
        [0.675, passing],
        [0.9, ahead],
      ];
};

const run: Motion = {
  seconds: 0.9,
  isMoving: true,
  moves: {
    body: [
      [0, { lean: 8, stretch: 0.97 }],
      [0.225, { y: 10, lean: 6, stretch: 1.04 }, "sineOut"],
      [0.45, { lean: 8, stretch: 0.97 }, "sineIn"],
      [0.675, { y: 10, lean: 6, stretch: 1.04 }, "sineOut"],
      [0.9, { lean: 8, stretch: 0.97 }, "sineIn"],
    ],
    back: createStepKeys(0),
    front: createStepKeys(1),
    hand: [
      [0, { lean: 18 }],
      [0.45, { lean: -6 }],
      [0.9, { lean: 18 }],
    ],
    shadow: [
      [0, neutral],
      [0.225, { size: 0.86 }],
      [0.45, neutral],
      [0.675, { size: 0.86 }],
      [0.9, neutral],
    ],
  },
};

const attack: Motion = {
  seconds: 0.4,
  events: [[0.18, "hit"]],
  eyes: "fierce",
  mouth: "shout",
  moves: {
    body: [
      [0, neutral],
      [0.1, { x: -8, lean: -9, stretch: 1.05 }, "quadOut"],
      [0.18, { x: 16, y: 2, lean: 13, stretch: 0.95 }, "quadIn"],
      [0.25, { x: 14, y: 1, lean: 11, stretch: 0.97 }],
      [0.4, neutral],
    ],
    hand: [
      [0, neutral],
      [0.1, { x: -4, y: 16, lean: -46 }, "quadOut"],
      [0.18, { x: 12, y: 10, lean: 44 }, "quadIn"],
      [0.25, { x: 10, y: 8, lean: 50 }],
      [0.4, neutral],
    ],
    back: [
      [0.1, neutral],
      [0.18, { x: -14, lean: 8 }],
      [0.25, { x: -14, lean: 8 }],
      [0.4, neutral],
    ],
    front: [
      [0.1, { y: 4, lean: -12 }],
      [0.18, { x: 18 }],
      [0.25, { x: 18 }],
      [0.4, neutral],
    ],
  },
};

const hitted: Motion = {
  seconds: 0.3,
  flashSeconds: 0.06,
  eyes: "hurt",
  mouth: "ouch",
  moves: {
    body: [
      [0, neutral],
      [0.07, { x: -12, lean: -13, stretch: 0.92 }, "quadOut"],
      [0.14, { x: -11, lean: -12, stretch: 0.95 }],
      [0.3, neutral],
    ],
    hand: [
      [0, neutral],
      [0.07, { y: 20, lean: 14 }, "quadOut"],
      [0.3, neutral],
    ],
    front: [
      [0, neutral],
      [0.07, { x: 4, y: 5, lean: -20 }, "quadOut"],
      [0.3, neutral],
    ],
  },
};

const die: Motion = {
  seconds: 0.8,
  flashSeconds: 0.06,
  eyes: "out",
  mouth: "ouch",
  secondsUntilStars: 0.22,
  moves: {
    body: [
      [0, neutral],
      [0.12, { x: -6, y: 16, lean: -10, stretch: 1.08 }, "quadOut"],
      [0.26, { x: -6, stretch: 0.58 }, "quadIn"],
      [0.36, { x: -6, stretch: 0.72 }],
      [0.5, { x: -6, stretch: 0.66 }],
    ],
    hand: [
      [0.12, { y: 20, lean: -20 }],
      [0.3, { y: -10, lean: 58 }, "quadIn"],
    ],
    back: [
      [0.12, neutral],
      [0.26, { x: -20, lean: 10 }],
    ],
    front: [
      [0.12, neutral],
      [0.26, { x: 16, lean: -10 }],
    ],
    shadow: [
      [0.12, { size: 0.9 }],
      [0.26, { size: 1.2 }],
    ],
    all: [
      [0.5, neutral],
      [0.8, { alpha: 0 }],
    ],
  },
};

/** A figure that stays knocked out, sitting under circling stars. */
const dizzy: Motion = {
  seconds: 2,
  eyes: "out",
  mouth: "ouch",
  // The stars are already circling at the start.
  secondsUntilStars: -1,
  moves: {
    body: [
      [0, { stretch: 0.94, lean: -5 }],
      [1, { stretch: 0.98, lean: 5 }],
      [2, { stretch: 0.94, lean: -5 }],
    ],
    hand: [[0, { y: -10, lean: 40 }]],
  },
};

const win: Motion = {
  seconds: 0.7,
  eyes: "blink",
  mouth: "shout",
  moves: {
    body: [
      [0, { stretch: 0.93 }],
      [0.1, { stretch: 0.93 }],
      [0.32, { y: 24, stretch: 1.05 }, "quadOut"],
      [0.54, { y: 0, stretch: 0.98 }, "quadIn"],
      [0.7, { stretch: 0.93 }],
    ],
    back: [
      [0.1, neutral],
      [0.32, { x: -4, y: 20, lean: 14 }, "quadOut"],
      [0.54, neutral, "quadIn"],
    ],
    front: [
      [0.1, neutral],
      [0.32, { x: 4, y: 20, lean: -14 }, "quadOut"],
      [0.54, neutral, "quadIn"],
    ],
    hand: [
      [0, { y: 14, lean: -20 }],
      [0.35, { y: 26, lean: -44 }],
      [0.7, { y: 14, lean: -20 }],
    ],
    shadow: [
      [0.1, neutral],
      [0.32, { size: 0.78 }],
      [0.54, neutral],
    ],
  },
};

const fly: Motion = {
  seconds: 0.8,
  mouth: "shout",
  moves: {
    body: [
      [0, { y: 26, lean: 10 }],
      [0.4, { y: 34, lean: 6, stretch: 1.03 }],
      [0.8, { y: 26, lean: 10 }],
    ],
    back: [
      [0, { x: -12, y: 26, lean: 36 }],
      [0.4, { x: -10, y: 32, lean: 24 }],
      [0.8, { x: -12, y: 26, lean: 36 }],
    ],
    front: [
      [0, { x: -8, y: 25, lean: 22 }],
      [0.4, { x: -6, y: 33, lean: 34 }],
      [0.8, { x: -8, y: 25, lean: 22 }],
    ],
    shadow: [[0, { size: 0.7 }]],
  },
};

/** A leap with a "hit" event, for any one-off animation that has no motion of its own. */
const leap: Motion = {
  seconds: 0.6,
  events: [[0.3, "hit"]],
  mouth: "shout",
  moves: {
    body: [
      [0, neutral],
      [0.12, { stretch: 0.9 }, "quadOut"],
      [0.26, { y: 16, lean: 6, stretch: 1.06 }, "quadOut"],
      [0.4, { lean: 4, stretch: 0.92 }, "quadIn"],
      [0.6, neutral],
    ],
    back: [
      [0.12, neutral],
      [0.26, { y: 13, lean: 12 }, "quadOut"],
      [0.4, neutral, "quadIn"],
    ],
    front: [
      [0.12, neutral],
      [0.26, { y: 13, lean: -12 }, "quadOut"],
      [0.4, neutral, "quadIn"],
    ],
    hand: [
      [0, neutral],
      [0.2, { y: 16, lean: -40 }],
      [0.32, { x: 8, y: 4, lean: 34 }, "quadIn"],
      [0.6, neutral],
    ],
  },
};

const tiptoe: Motion = { ...run, mouth: undefined, eyes: "fierce" };

const water: Motion = {
  seconds: 1.6,
  moves: {
    body: [
      [0, neutral],
      [0.3, { lean: 8 }],
      [1.3, { lean: 8, stretch: 1.02 }],
      [1.6, neutral],
    ],
    hand: [
      [0, neutral],
      [0.3, { y: 8, lean: 26 }],
      [0.6, { y: 6, lean: 34 }],
      [0.9, { y: 8, lean: 24 }],
      [1.2, { y: 6, lean: 34 }],
      [1.6, neutral],
    ],
  },
};

const spray: Motion = {
  seconds: 0.9,
  eyes: "fierce",
  moves: {
    body: [
      [0, { lean: 3 }],
      [0.15, { x: -3, lean: -2 }],
      [0.3, { lean: 4 }],
      [0.45, { x: -3, lean: -2 }],
      [0.9, { lean: 3 }],
    ],
    hand: [
      [0, { lean: 6 }],
      [0.15, { x: 5, lean: -4 }],
      [0.3, { lean: 6 }],
      [0.45, { x: 5, lean: -4 }],
      [0.9, { lean: 6 }],
    ],
  },
};

/** No animation, for images whose parts only have idle motions, such as banners, wings and lights. */
const still: Motion = { seconds: 2 };

/**
 * Scale of the veil that darkens the screen behind a hatching egg. It is painted small, but has to cover even
 * the widest screen.
 */
const VEIL_SCALE: Offset = { size: 5 };

/** An egg that shakes, opens and lets its light out. */
const hatch: Motion = {
  seconds: 2.7,
  moves: {
    veil: [
      [0, { ...VEIL_SCALE, alpha: 0 }],
      [0.25, VEIL_SCALE],
      [2.4, VEIL_SCALE],
      [2.7, { ...VEIL_SCALE, alpha: 0 }],
    ],
    rays: [[0, { size: 2 }]],
    rays_front: [[0, { size: 2 }]],
    egg_top: [
      [0, { size: 0 }],
      [0.3, neutral, "backOut"],
      ...shake(0.6, 1.7),
      [1.95, { x: 60, y: 120, lean: 70 }, "quadOut"],
      [2.2, { x: 110, y: 40, lean: 130, alpha: 0 }, "quadIn"],
    ],
    egg_bottom: [
      [0, { size: 0 }],
      [0.3, neutral, "backOut"],
      ...shake(0.6, 1.7),
      [2.1, neutral],
      [2.4, { alpha: 0 }],
    ],
    burst: [
      [1.68, { size: 0.2, alpha: 0 }],
      [1.76, { size: 0.9 }, "quadOut"],
      [2.1, { size: 1.5, alpha: 0 }, "quadOut"],
    ],
    hero_light: [
      [1.7, { size: 0.3, alpha: 0 }],
      [2, neutral, "backOut"],
      [2.4, { size: 1.04 }],
      [2.7, { size: 1.15, alpha: 0 }],
    ],
  },
};

/** A machine whose crank turns until a ball drops out of it. */
const dispense: Motion = {
  seconds: 1,
  moves: {
    body: [[0, neutral], ...shake(0.1, 0.6, 0.25), [0.68, { stretch: 0.97 }], [0.85, neutral, "backOut"]],
    crank: [
      [0, neutral],
      [0.6, { lean: 720 }, "quadInOut"],
      [1, { lean: 720 }],
    ],
    ball: [
      [0, neutral],
      [0.12, { alpha: 0 }],
      [0.5, { y: 20, size: 0.5, alpha: 0 }],
      [0.54, { y: 18, size: 0.6 }],
      [0.68, neutral, "quadIn"],
      [0.78, { y: 6 }, "quadOut"],
      [0.88, neutral, "quadIn"],
    ],
  },
};

function shake(from: number, to: number, strength = 1): Key[] {
  const keys: Key[] = [];
  const count = 12;
  for (let i = 0; i <= count; i++) {
    const angle = i === count ? 0 : (i % 2 ? strength : -strength) * (2 + i * 0.5);
    keys.push([from + ((to - from) * i) / count, { lean: angle }]);
  }
  return keys;
}

/** Motions by animation name. The first matching pattern counts. */
const namedMotions: readonly (readonly [RegExp, Motion])[] = [
  [/^(stand|idle)/, stand],
  [/^(run|walk|move)/, run],
  [/^attack/, attack],
  [/^(hitted|hurt)/, hitted],
  [/^(die|dead)/, die],
  [/^dizzy/, dizzy],
  [/^(win|victory|cheer)/, win],
  [/^(fly|jump)/, fly],
  // Stealing from, watering and spraying a farm.
  [/^toucai/, tiptoe],
  [/^jiaoshui/, water],
  [/^dayao/, spray],
  // The banner of `TenThousandDrawWindow` plays these two animations while it stands still. While it turns,
  // it plays others, which have the default motion.
  [/^UI_fx[13]$/, stand],
  [/^(animation|loop|kong|\d+$)/, stand],
];

/**
 * Returns the motion for an animation name. Every name has one, because code may wait for the animation's
 * end.
 */
export function getMotion(name: string, parts: readonly { id: string }[] = []): Motion {
  const has = (id: string) => parts.some((part) => part.id === id);
  if (has("crank") && /^hitted/.test(name)) return dispense;
  if (parts.length > 0 && !has("body")) {
    if (has("egg_top")) return hatch;
    if (/^(animation|stand|loop)/.test(name)) return still;
  }
  return namedMotions.find(([pattern]) => pattern.test(name))?.[1] ?? leap;
}
