import { label, type NodeOptions, node, skeleton, sprite } from "#kit/build";
import { button, goButton, pressable } from "#kit/buttons";
import { popUp } from "#kit/windows";

const WIDTH = 620;
const HEIGHT = 440;
const PART_SIZE = { width: WIDTH - 60, height: 210 };

const fan = skeleton("fan", "animation/gloop/dollop", {
  x: 0,
  y: HEIGHT / 2 - 16,
  scale: 1.2,
  animation: "stand",
});

const star = (number: number) =>
  sprite(`star${number}`, "images/icon/star_empty", {
    x: (number - 3) * 104,
    width: 96,
    height: 96,
    components: [pressable()],
  });

const textLine = (text: string, options: NodeOptions) =>
  label("text:lab", text, "text", { width: PART_SIZE.width - 40, height: 84, lineHeight: 36, ...options });

export default () =>
  popUp("native_mark_window2", "", { width: WIDTH, height: HEIGHT, behind: [fan] }, [
    node("stars", { top: 62, width: 520, height: 96 }, [1, 2, 3, 4, 5].map(star)),
    node("prompt", { bottom: 22, ...PART_SIZE }, [
      label("title:lab", "i18n_12450", "heading", { width: 500, height: 84 }),
    ]),
    node("store", { bottom: 22, ...PART_SIZE, active: false }, [
      textLine("i18n_12451", { top: 4 }),
      button("later:but", "blue", "i18n_12452", { x: -138, bottom: 8, width: 252, height: 92 }),
      goButton("go:but", { x: 138, bottom: 8, width: 252, height: 92 }),
    ]),
    node("service", { bottom: 22, ...PART_SIZE, active: false }, [
      textLine("i18n_12453", { top: 4 }),
      button("help:but", "blue", "i18n_12454", { bottom: 8, width: 300, height: 92 }),
    ]),
  ]);
