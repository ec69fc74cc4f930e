import { clock } from "./clock";
import { game } from "./game";

/** Seconds over which frames are counted. */
const MEASURED_SECONDS = 0.5;
const DRAW_CALLS = ["drawArrays", "drawElements", "drawArraysInstanced", "drawElementsInstanced"] as const;

/** Performance figures for testers. Nothing is measured before the first call of `startMeasuring`. */
export const frameStats = {
  /** Frames per second; 0 while unknown. */
  fps: 0,
  /** Draw calls of the last frame that was drawn. Frames in which nothing changed aren't drawn. */
  drawCalls: 0,

  startMeasuring() {
    if (isMeasuring) return;
    isMeasuring = true;
    startCountingDraws();
    game.onFrameEnd(endFrame);
  },

  /** Shows or hides the frame rate and the draw calls in a corner of the page. */
  show(visible: boolean) {
    if (visible) this.startMeasuring();
    if (visible === (overlay !== undefined)) return;
    overlay?.remove();
    overlay = visible ? createOverlay() : undefined;
  },
};

let isMeasuring = false;
let drawCount = 0;
let frameCount = 0;
let measuredSince: number | undefined;
let overlay: HTMLElement | undefined;

function createOverlay() {
  if (!globalThis.document) return undefined;
  const element = document.createElement("pre");
  element.style.cssText =
    "position:fixed;left:0;bottom:0;margin:0;padding:4px;background:#000a;color:#fff;pointer-events:none";
  document.body.append(element);
  return element;
}

function endFrame() {
  if (drawCount > 0) frameStats.drawCalls = drawCount;
  drawCount = 0;
  const now = clock.steady();
  measuredSince ??= now;
  frameCount++;
  const seconds = (now - measuredSince) / 1000;
  if (seconds < MEASURED_SECONDS) return;
  frameStats.fps = Math.round(frameCount / seconds);
  frameCount = 0;
  measuredSince = now;
  if (overlay) overlay.textContent = `${frameStats.fps} fps\n${frameStats.drawCalls} draw calls`;
}

/** Counts draw calls by wrapping the WebGL functions, because the drawing library doesn't report them. */
function startCountingDraws() {
  const prototype = globalThis.WebGL2RenderingContext?.prototype as unknown as
    | Record<string, unknown>
    | undefined;
  if (!prototype) return;
  for (const name of DRAW_CALLS) {
    const draw = prototype[name] as (...args: unknown[]) => void;
    prototype[name] = function (this: unknown, ...args: unknown[]) {
      drawCount++;
      draw.apply(this, args);
    };
  }
}
