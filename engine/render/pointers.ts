import { clock } from "../clock";
import { game } from "../game";
import { screenReveal } from "../screen_reveal";
import { touches } from "../touch";

/** Pixels per step of the mouse wheel, by the event's `deltaMode`: pixel, line, page. */
const PIXELS_PER_STEP = [1, 20, 400];
/** First of the buttons at a mouse's side, which navigate back and forward. */
const SIDE_BUTTON = 3;
/**
 * Maximum number of milliseconds by which a long frame delays a touch. If an event seems older, the browser
 * uses another clock for it.
 */
const MAX_EVENT_DELAY_MS = 2000;

/** Passes touches and the mouse to the game, in scene coordinates. */
export function listenToPointers(canvas: HTMLCanvasElement, signal: AbortSignal) {
  canvas.style.touchAction = "none";
  const getScale = () => game.visibleSize.width / canvas.getBoundingClientRect().width;
  const toGamePoint = ({ clientX, clientY }: MouseEvent) => {
    const page = canvas.getBoundingClientRect();
    return [
      (clientX - page.left - page.width / 2) * getScale(),
      (page.top + page.height / 2 - clientY) * getScale(),
    ] as const;
  };
  const on = (
    name: "pointerdown" | "pointermove" | "pointerup" | "pointercancel",
    act: (event: PointerEvent) => void,
  ) => canvas.addEventListener(name, act, { signal });
  on("pointerdown", (event) => {
    if (event.pointerType === "mouse" && event.button !== 0) return;
    // Ignore touches on a screen that isn't visible yet.
    if (screenReveal.isHidingScreen) return;
    // Keep receiving a touch that leaves the canvas.
    canvas.setPointerCapture(event.pointerId);
    const now = clock.steady();
    const hasSameClock = now - event.timeStamp < MAX_EVENT_DELAY_MS;
    touches.start(event.pointerId, ...toGamePoint(event), hasSameClock ? event.timeStamp : now);
  });
  on("pointermove", (event) => touches.move(event.pointerId, ...toGamePoint(event)));
  on("pointerup", (event) => {
    touches.end(event.pointerId, ...toGamePoint(event));
    // Add a history entry, which absorbs the first back navigation that can't be prevented. There is already
    // a state if an entry was added before, or if the player has quit the game.
    if (history.state === null) history.pushState(true, "");
  });
  on("pointercancel", (event) => touches.cancel(event.pointerId));
  const onWheel = (event: WheelEvent) => {
    // Let the browser zoom the page while Ctrl is pressed.
    if (event.ctrlKey) return;
    const step = PIXELS_PER_STEP[event.deltaMode] * getScale();
    touches.wheel(...toGamePoint(event), event.deltaX * step, -event.deltaY * step);
  };
  canvas.addEventListener("wheel", onWheel, { signal, passive: true });
  canvas.addEventListener("contextmenu", (event) => event.preventDefault(), { signal });
  preventNavigation(signal);
  // Cancel all touches, because a window without focus isn't notified when they end.
  window.addEventListener("blur", () => touches.cancelAll(), { signal });
}

/**
 * Prevents the browser from going back a page when the player swipes over a list or presses a side button of
 * the mouse.
 */
function preventNavigation(signal: AbortSignal) {
  const onWheel = (event: WheelEvent) => {
    const { localName } = event.target as Element;
    const scrollsText = localName === "textarea" && Math.abs(event.deltaY) > Math.abs(event.deltaX);
    // Let the browser zoom the page while Ctrl is pressed.
    if (!event.ctrlKey && !scrollsText) event.preventDefault();
  };
  const onMouseUp = (event: MouseEvent) => event.button >= SIDE_BUTTON && event.preventDefault();
  window.addEventListener("wheel", onWheel, { signal, passive: false });
  window.addEventListener("mouseup", onMouseUp, { signal });
}
