import { label, node, part, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { inner, panel, plate, ribbon } from "#kit/panels";
import { outlined } from "#kit/text";
import { seasonPage } from "./season_page";

const UNIT_SIZE = { width: 120, height: 112 };

/** One unit of the remaining time. */
const timeUnit = (name: string, text: string) =>
  inner(name, { ...UNIT_SIZE, tone: "violet" }, [
    label("value:lab", "0", outlined(48), { y: 14, width: 110, height: 58 }),
    label("unit:lab", text, "quiet", { y: -36, width: 110, height: 30 }),
  ]);

const champion = node("champion", { y: 250, width: 600, height: 390 }, [
  sprite("rays", "images/kit/rays", { width: 420, height: 420 }),
  sprite("glow", "images/common/glow", { width: 320, height: 320, opacity: 160 }),
  sprite("crown", "images/icon/crown", { y: 118, width: 110, height: 110 }),
  sprite("nobody", "images/icon/adventurer", { y: -8, width: 140, height: 140 }),
  node("head", { y: -8, width: 130, height: 130 }),
  ribbon("ribbon", "i18n_13947", { y: -108, width: 480, height: 72, color: "orange", size: 30 }),
  plate("plate", { y: -170, width: 360, height: 48 }),
  label("name:lab", "", "bright", { y: -170, width: 340, height: 40 }),
]);

const countdown = panel("countdown", { y: -62, width: 660, height: 226 }, [
  label("title:lab", "i18n_13949", "heading", { top: 14, width: 600, height: 42 }),
  ...[
    timeUnit("days", "i18n_31780003"),
    timeUnit("hours", "i18n_31780004"),
    timeUnit("minutes", "i18n_31780005"),
    timeUnit("seconds", "i18n_31780006"),
  ].map((data, index) => ({ ...data, x: (index - 1.5) * (UNIT_SIZE.width + 18), y: -1 })),
  label("hint:lab", "i18n_13950", "quiet", { bottom: 22, width: 600, height: 28 }),
]);

const preview = panel("preview", { y: -290, width: 660, height: 210 }, [
  label("title:lab", "i18n_13953", "heading", { top: 22, width: 600, height: 42 }),
  node("items", {
    y: -24,
    width: 600,
    height: 116,
    components: [part("Layout", { type: "row", spacing: 18 })],
  }),
]);

export default () =>
  seasonPage("ultimate_adventurer_warm_up", [
    champion,
    countdown,
    preview,
    node("doors", { y: -452, width: 660, height: 84 }, [
      button("ranking:but", "blue", "i18n_423", { x: -166, width: 310 }),
      button("reward:but", "green", "i18n_676", { x: 166, width: 310 }),
    ]),
    button("exchange:but", "orange", "i18n_483", {
      y: -556,
      width: 420,
      height: 88,
      size: 28,
      lines: 2,
      pays: false,
    }),
  ]);
