type Curve = (t: number) => number;

const out =
  (curve: Curve): Curve =>
  (t) =>
    1 - curve(1 - t);
const inOut =
  (curve: Curve): Curve =>
  (t) =>
    t < 0.5 ? curve(2 * t) / 2 : 1 - curve(2 - 2 * t) / 2;
const power =
  (n: number): Curve =>
  (t) =>
    t ** n;

const sine: Curve = (t) => 1 - Math.cos((t * Math.PI) / 2);
const expo: Curve = (t) => (t === 0 ? 0 : 2 ** (10 * (t - 1)));
const circ: Curve = (t) => 1 - Math.sqrt(1 - t * t);
const back: Curve = (t) => t * t * (2.70158 * t - 1.70158);
const elastic: Curve = (t) =>
  t === 0 || t === 1 ? t : -(2 ** (10 * (t - 1))) * Math.sin(((t - 1.075) * 2 * Math.PI) / 0.3);
const bounceOut: Curve = (t) => {
  if (t < 1 / 2.75) return 7.5625 * t * t;
  if (t < 2 / 2.75) return 7.5625 * (t - 1.5 / 2.75) ** 2 + 0.75;
  if (t < 2.5 / 2.75) return 7.5625 * (t - 2.25 / 2.75) ** 2 + 0.9375;
  return 7.5625 * (t - 2.625 / 2.75) ** 2 + 0.984375;
};
const bounce = out(bounceOut);

/** Easing curves by name. Each leads from 0 to 1. */
export const easings = {
  linear: ((t) => t) as Curve,
  quadIn: power(2),
  quadOut: out(power(2)),
  quadInOut: inOut(power(2)),
  cubicIn: power(3),
  cubicOut: out(power(3)),
  cubicInOut: inOut(power(3)),
  quartIn: power(4),
  quartOut: out(power(4)),
  quartInOut: inOut(power(4)),
  sineIn: sine,
  sineOut: out(sine),
  sineInOut: inOut(sine),
  expoIn: expo,
  expoOut: out(expo),
  expoInOut: inOut(expo),
  circIn: circ,
  circOut: out(circ),
  circInOut: inOut(circ),
  backIn: back,
  backOut: out(back),
  backInOut: inOut(back),
  elasticIn: elastic,
  elasticOut: out(elastic),
  elasticInOut: inOut(elastic),
  bounceIn: bounce,
  bounceOut,
  bounceInOut: inOut(bounce),
};

export type EaseName = keyof typeof easings;
