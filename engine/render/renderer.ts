import { WebGLRenderer } from "pixi.js";
import { frameRate } from "../frame_rate";
import { game } from "../game";
import { screenReveal } from "../screen_reveal";
import { setTextInput } from "../widgets/text_input";
import { density } from "./density";
import { GlyphPages } from "./glyphs";
import { painterContext } from "./painter_context";
import { Paintings } from "./paintings";
import { listenToPointers } from "./pointers";
import { prepaintNextAssets } from "./prepaint";
import { unfreezeViews } from "./still_painter";
import { createBrowserTextInput } from "./text_input";
import { ViewTree } from "./view_tree";
import "./graphics_painter";
import "./label_painter";
import "./mask_painter";
import "./particles_painter";
import "./skeleton_painter";
import "./sprite_painter";

/** Maximum device pixel ratio. A higher one takes longer to draw, without a visible difference. */
const MAX_PIXEL_RATIO = 2;
/** Maximum length of a step in seconds, after a pause of any length. */
const MAX_STEP_SECONDS = 0.1;
/** Milliseconds after the last change in the window's size until everything is painted for the new size. */
const RESIZE_DELAY_MS = 150;

/**
 * Number of images per second that are prepared for later screens while there is nothing else to paint, or
 * while the display is frozen.
 */
const PREPAINTED_PER_SECOND = 180;

export interface Renderer {
  /** Number of frames that were drawn. Frames in which nothing has changed aren't drawn. */
  readonly drawnFrames: number;
  /** Draws the changes now. `seconds` have passed since the last call. */
  draw(seconds?: number): void;
  stop(): void;
}

export interface RendererOptions {
  /** Color behind everything: "#rrggbb". */
  background?: string;
  /** Whether the display drives the game. If false, the caller steps it. */
  runsGame?: boolean;
}

/** Renders the game on a canvas that fills its parent, and feeds it touches and frame times. */
export async function startRenderer(
  canvas: HTMLCanvasElement,
  { background = "#2b1510", runsGame = true }: RendererOptions = {},
): Promise<Renderer> {
  const renderer = new WebGLRenderer();
  const getPixelRatio = () => Math.min(window.devicePixelRatio || 1, MAX_PIXEL_RATIO);
  await renderer.init({
    canvas,
    background,
    // Don't smooth the edges of shapes on screens with small pixels, where it isn't worth the cost.
    antialias: getPixelRatio() < MAX_PIXEL_RATIO,
    autoDensity: true,
    resolution: getPixelRatio(),
    gcActive: false,
  });
  const viewTree = new ViewTree();
  painterContext.paintings = new Paintings(renderer);
  painterContext.glyphs = new GlyphPages();
  let drawnCount = 0;
  /** Whether the canvas has lost its content. */
  let isBlank = false;
  screenReveal.isEnabled = true;

  const draw = (seconds = 0) => {
    // Check the pixel ratio in each frame, because it changes without a resize when the window moves to
    // another screen.
    if (getPixelRatio() !== renderer.resolution) fitWindow();
    painterContext.paintings.paintForFrame(seconds);
    if (painterContext.paintings.isIdle || screenReveal.isDisplayFrozen)
      prepaintNextAssets(Math.ceil(PREPAINTED_PER_SECOND * seconds));
    viewTree.update();
    if (screenReveal.update(viewTree.setVisible)) viewTree.update();
    if (!viewTree.hasChanged || (screenReveal.isDisplayFrozen && !isBlank)) return;
    isBlank = false;
    viewTree.hasChanged = false;
    painterContext.glyphs.upload();
    renderer.render({ container: viewTree.root });
    drawnCount++;
  };

  /** Fits the whole design into the window, and extends the scene to fill the remaining space. */
  const fitWindow = () => {
    const { clientWidth: width, clientHeight: height } = canvas.parentElement ?? canvas;
    if (width === 0 || height === 0) return;
    renderer.resize(width, height, getPixelRatio());
    isBlank = true;
    const scale = Math.min(width / game.designSize.width, height / game.designSize.height);
    viewTree.root.position.set(width / 2, height / 2);
    viewTree.root.scale.set(scale);
    viewTree.hasChanged = true;
    game.resize(width / scale, height / scale);
    clearTimeout(refineTimer);
    if (drawnCount === 0) refine(scale * getPixelRatio());
    else refineTimer = window.setTimeout(refine, RESIZE_DELAY_MS, scale * getPixelRatio());
  };
  let refineTimer = 0;
  const refine = (zoom: number) => {
    if (zoom === density.pixelsPerUnit) return;
    density.pixelsPerUnit = zoom;
    repaintTexts();
  };
  const repaintTexts = () => {
    painterContext.glyphs.clear();
    viewTree.redraw();
  };

  const ending = new AbortController();
  const { signal } = ending;
  const resizeObserver = new ResizeObserver(fitWindow);
  resizeObserver.observe(canvas.parentElement ?? canvas);
  fitWindow();
  const restore = () => {
    painterContext.paintings.dropAll();
    repaintTexts();
    unfreezeViews();
  };
  canvas.addEventListener("webglcontextrestored", restore, { signal });
  listenToPointers(canvas, signal);
  setTextInput(createBrowserTextInput(canvas));
  const stopDrawing = game.onFrameEnd(draw);

  let lastTime = performance.now();
  let dueTime = lastTime;
  let frameRequestId = 0;
  const tick = (now: number) => {
    frameRequestId = requestAnimationFrame(tick);
    // Tolerate a few milliseconds, because screens don't keep their frame rate exactly.
    if (now < dueTime - 4) return;
    dueTime = Math.max(dueTime + 1000 / frameRate.limit, now);
    const seconds = Math.min((now - lastTime) / 1000, MAX_STEP_SECONDS);
    lastTime = now;
    if (seconds > 0) game.step(seconds);
  };
  if (runsGame) frameRequestId = requestAnimationFrame(tick);

  return {
    get drawnFrames() {
      return drawnCount;
    },
    draw,
    stop() {
      cancelAnimationFrame(frameRequestId);
      clearTimeout(refineTimer);
      screenReveal.isEnabled = false;
      stopDrawing();
      resizeObserver.disconnect();
      ending.abort();
      renderer.destroy();
    },
  };
}
