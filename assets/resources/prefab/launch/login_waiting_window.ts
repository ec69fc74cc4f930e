import { countdown } from "#kit/bars";
import { label, skeleton } from "#kit/build";
import { button } from "#kit/buttons";
import { inner } from "#kit/panels";
import { popUp } from "#kit/windows";

const WIDTH = 600;
const HEIGHT = 600;

/** The waiting gloops, the first one at the right. */
const waitingGloops = ["sir_rollo", "dollop", "wobbles"].map((gloop, index) =>
  skeleton(gloop, `animation/gloop/${gloop}`, {
    x: 156 - index * 168,
    y: -80,
    scale: 0.92,
    animation: "stand",
  }),
);

export default () =>
  popUp("login_waiting_window", "i18n_31030001", { width: WIDTH, height: HEIGHT, hideClose: true }, [
    inner("line", { top: 58, width: WIDTH - 56, height: 204, tone: "sky" }, waitingGloops),
    label("text:lab", "i18n_31030002", "text", { top: 280, width: WIDTH - 110, height: 84 }),
    countdown("wait", "00:10", { top: 384, width: 190, height: 46 }),
    button("leave:but", "blue", "i18n_31030003", { bottom: 30, width: 260 }),
  ]);
