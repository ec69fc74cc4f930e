import { WebGLRenderer } from "pixi.js";
import { curtain } from "../curtain";
import { frameRate } from "../frame_rate";
import { game } from "../game";
import { setTextInput } from "../widgets/text_input";
import { density } from "./density";
import { GlyphPages } from "./glyphs";
import { Mirror } from "./mirror";
import { Paintings } from "./paintings";
import { followPointers } from "./pointers";
import { prepareNext } from "./soon_shown";
import { releaseStills } from "./still_painter";
import { studio } from "./studio";
import { browserTextInput } from "./text_input";
import "./graphics_painter";
import "./label_painter";
import "./mask_painter";
import "./particles_painter";
import "./skeleton_painter";
import "./sprite_painter";

/** Finer than this nobody sees, and every step costs. */
const FINEST = 2;
/** After a pause of any length the game goes on with a step of this length. */
const LONGEST_STEP = 0.1;
/** Milliseconds without a change of the window after which everything is painted for its new size. */
const RESIZE_PAUSE = 150;

/** Pictures of screens to come that are prepared in a second, while there is nothing else to paint. */
const AHEAD = 180;

export interface Picture {
  /** How many pictures were drawn; a frame in which nothing changed draws none. */
  readonly drawn: number;
  /** Draws now what changed; so many seconds have passed. */
  draw(seconds?: number): void;
  stop(): void;
}

export interface PictureOptions {
  /** Shows behind everything: "#rrggbb". */
  background?: string;
  /** Runs the game with the screen; off for whoever steps it by hand. */
  run?: boolean;
}

/** Shows the game on a canvas that fills its parent, and brings it the fingers and the time. */
export async function startPicture(
  canvas: HTMLCanvasElement,
  { background = "#2b1510", run = true }: PictureOptions = {},
): Promise<Picture> {
  const renderer = new WebGLRenderer();
  const ratio = () => Math.min(window.devicePixelRatio || 1, FINEST);
  await renderer.init({
    canvas,
    background,
    // Where pixels are small, smoothed edges of shapes are not worth their price.
    antialias: ratio() < FINEST,
    autoDensity: true,
    resolution: ratio(),
    gcActive: false,
  });
  const mirror = new Mirror();
  studio.paintings = new Paintings(renderer);
  studio.glyphs = new GlyphPages();
  let drawn = 0;
  /** The canvas lost what it showed. */
  let isBlank = false;
  curtain.isHung = true;

  const draw = (seconds = 0) => {
    // Moved to a finer screen, a window keeps its size; only its pixels become more.
    if (ratio() !== renderer.resolution) fitWindow();
    studio.paintings.work(seconds);
    if (studio.paintings.isIdle || curtain.coversAll) prepareNext(Math.ceil(AHEAD * seconds));
    mirror.update();
    if (curtain.update(mirror.show)) mirror.update();
    if (!mirror.stale || (curtain.coversAll && !isBlank)) return;
    isBlank = false;
    mirror.stale = false;
    studio.glyphs.upload();
    renderer.render({ container: mirror.root });
    drawn++;
  };

  /** The whole design stays in sight; what the window has beyond it is shown as well. */
  const fitWindow = () => {
    const { clientWidth: width, clientHeight: height } = canvas.parentElement ?? canvas;
    if (width === 0 || height === 0) return;
    renderer.resize(width, height, ratio());
    isBlank = true;
    const scale = Math.min(width / game.design.width, height / game.design.height);
    mirror.root.position.set(width / 2, height / 2);
    mirror.root.scale.set(scale);
    mirror.stale = true;
    game.resize(width / scale, height / scale);
    clearTimeout(pause);
    if (drawn === 0) refine(scale * ratio());
    else pause = window.setTimeout(refine, RESIZE_PAUSE, scale * ratio());
  };
  let pause = 0;
  const refine = (zoom: number) => {
    if (zoom === density.zoom) return;
    density.zoom = zoom;
    repaintTexts();
  };
  const repaintTexts = () => {
    studio.glyphs.clear();
    mirror.redraw();
  };

  const ending = new AbortController();
  const { signal } = ending;
  const watch = new ResizeObserver(fitWindow);
  watch.observe(canvas.parentElement ?? canvas);
  fitWindow();
  const restore = () => {
    studio.paintings.forget();
    repaintTexts();
    releaseStills();
  };
  canvas.addEventListener("webglcontextrestored", restore, { signal });
  followPointers(canvas, signal);
  setTextInput(browserTextInput(canvas));
  const removeWork = game.onFrameEnd(draw);

  let last = performance.now();
  let due = last;
  let frame = 0;
  const tick = (now: number) => {
    frame = requestAnimationFrame(tick);
    // Screens don't hit their moments exactly.
    if (now < due - 4) return;
    due = Math.max(due + 1000 / frameRate.limit, now);
    const seconds = Math.min((now - last) / 1000, LONGEST_STEP);
    last = now;
    if (seconds > 0) game.step(seconds);
  };
  if (run) frame = requestAnimationFrame(tick);

  return {
    get drawn() {
      return drawn;
    },
    draw,
    stop() {
      cancelAnimationFrame(frame);
      clearTimeout(pause);
      curtain.isHung = false;
      removeWork();
      watch.disconnect();
      ending.abort();
      renderer.destroy();
    },
  };
}
