import { game } from "../game";
import { touches } from "../touch";

/** Brings fingers and the mouse to the game, in the coordinates of its scene. */
export function followPointers(canvas: HTMLCanvasElement, signal: AbortSignal) {
  canvas.style.touchAction = "none";
  const place = ({ clientX, clientY }: PointerEvent) => {
    const page = canvas.getBoundingClientRect();
    const scale = game.view.width / page.width;
    return [
      (clientX - page.left - page.width / 2) * scale,
      (page.top + page.height / 2 - clientY) * scale,
    ] as const;
  };
  const on = (
    name: "pointerdown" | "pointermove" | "pointerup" | "pointercancel",
    act: (event: PointerEvent) => void,
  ) => canvas.addEventListener(name, act, { signal });
  on("pointerdown", (event) => {
    if (event.pointerType === "mouse" && event.button !== 0) return;
    // A finger that leaves the picture still belongs to it.
    canvas.setPointerCapture(event.pointerId);
    touches.start(event.pointerId, ...place(event));
  });
  on("pointermove", (event) => touches.move(event.pointerId, ...place(event)));
  on("pointerup", (event) => touches.end(event.pointerId, ...place(event)));
  on("pointercancel", (event) => touches.cancel(event.pointerId));
  canvas.addEventListener("contextmenu", (event) => event.preventDefault(), { signal });
  // A lost window sends no end.
  window.addEventListener("blur", () => touches.cancelAll(), { signal });
}
