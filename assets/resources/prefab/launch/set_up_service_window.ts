import { label, skeleton } from "#kit/build";
import { button, goButton } from "#kit/buttons";
import { inner } from "#kit/panels";
import { popUp } from "#kit/windows";

const WIDTH = 640;
const HEIGHT = 580;
const PART_SIZE = { width: WIDTH - 56, height: 216 };

const helper = skeleton("helper", "animation/gloop/nana_broth", {
  x: 196,
  y: HEIGHT / 2 - 14,
  scale: 1.1,
  scaleX: -1.1,
  animation: "stand",
});

const textLine = (text: string) =>
  label("text:lab", text, "text", { top: 22, width: PART_SIZE.width - 60, height: 76 });

export default () =>
  popUp("set_up_service_window", "i18n_590", { width: WIDTH, height: HEIGHT, behind: [helper] }, [
    inner("contact", { top: 78, ...PART_SIZE, tone: "sky" }, [
      textLine("i18n_591"),
      button("copy:but", "blue", "i18n_592", { bottom: 18, icon: "images/icon/copy" }),
    ]),
    inner("store", { bottom: 30, ...PART_SIZE }, [
      textLine("i18n_12488"),
      goButton("go:but", { bottom: 18 }),
    ]),
  ]);
