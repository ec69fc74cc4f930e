import { clock } from "../clock";
import { curtain } from "../curtain";
import { game } from "../game";
import { touches } from "../touch";

/** Pixels that browsers mean by a step of the wheel: a pixel, a line, a page. */
const STEPS = [1, 20, 400];
/** The first of those at the mouse's side, which lead back and forward. */
const SIDE_BUTTON = 3;
/** Milliseconds that a frame may hold up a finger. Beyond that, the browser reckons its events by another clock. */
const LATEST = 2000;

/** Brings fingers and the mouse to the game, in the coordinates of its scene. */
export function followPointers(canvas: HTMLCanvasElement, signal: AbortSignal) {
  canvas.style.touchAction = "none";
  const scale = () => game.view.width / canvas.getBoundingClientRect().width;
  const place = ({ clientX, clientY }: MouseEvent) => {
    const page = canvas.getBoundingClientRect();
    return [
      (clientX - page.left - page.width / 2) * scale(),
      (page.top + page.height / 2 - clientY) * scale(),
    ] as const;
  };
  const on = (
    name: "pointerdown" | "pointermove" | "pointerup" | "pointercancel",
    act: (event: PointerEvent) => void,
  ) => canvas.addEventListener(name, act, { signal });
  on("pointerdown", (event) => {
    if (event.pointerType === "mouse" && event.button !== 0) return;
    // Nobody means what he can't see yet.
    if (curtain.isDown) return;
    // A finger that leaves the picture still belongs to it.
    canvas.setPointerCapture(event.pointerId);
    const now = clock.steady();
    const isHeldUp = now - event.timeStamp < LATEST;
    touches.start(event.pointerId, ...place(event), isHeldUp ? event.timeStamp : now);
  });
  on("pointermove", (event) => touches.move(event.pointerId, ...place(event)));
  on("pointerup", (event) => {
    touches.end(event.pointerId, ...place(event));
    // Not every way back can be refused. The first one ends here, and the game goes on. A closed game has its own state.
    if (history.state === null) history.pushState(true, "");
  });
  on("pointercancel", (event) => touches.cancel(event.pointerId));
  const turn = (event: WheelEvent) => {
    // The browser zooms the page.
    if (event.ctrlKey) return;
    const step = STEPS[event.deltaMode] * scale();
    touches.wheel(...place(event), event.deltaX * step, -event.deltaY * step);
  };
  canvas.addEventListener("wheel", turn, { signal, passive: true });
  canvas.addEventListener("contextmenu", (event) => event.preventDefault(), { signal });
  stayOnPage(signal);
  // A lost window sends no end.
  window.addEventListener("blur", () => touches.cancelAll(), { signal });
}

/** Whoever swipes over a list, or grips his mouse, must not find himself on the page before. */
function stayOnPage(signal: AbortSignal) {
  const onWheel = (event: WheelEvent) => {
    const { localName } = event.target as Element;
    const rolls = localName === "textarea" && Math.abs(event.deltaY) > Math.abs(event.deltaX);
    // With this key the browser zooms the page.
    if (!event.ctrlKey && !rolls) event.preventDefault();
  };
  const onLift = (event: MouseEvent) => event.button >= SIDE_BUTTON && event.preventDefault();
  window.addEventListener("wheel", onWheel, { signal, passive: false });
  window.addEventListener("mouseup", onLift, { signal });
}
