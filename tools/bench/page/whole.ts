import type { game } from "#engine/game";
import type { Node } from "#engine/node";

/** What the renderer stores for a node. */
interface View {
  visible: boolean;
  painters: {
    awake: boolean;
    visual: { kind: string; node?: Node };
    painting?: { key: string; texture?: unknown };
  }[];
}

type Painter = View["painters"][number];

interface Frame {
  time: number;
  /** Names of all visible nodes. */
  names: Set<string>;
  /** Images and figures in the visible area that haven't been painted yet. */
  lacking: Painter[];
  /** Whether a part is invisible until it is complete. */
  waits: boolean;
}

interface Watched {
  game: typeof game;
  frames: Frame[];
  tapped: number;
}

/** Runs in the page. From now on, records what each drawn frame shows. */
export function watch() {
  const page = globalThis as unknown as Watched;
  const context = WebGL2RenderingContext.prototype;
  const { drawElements } = context;
  let isDrawn = false;
  context.drawElements = function (...args) {
    isDrawn = true;
    drawElements.apply(this, args);
  };
  page.frames = [];
  page.tapped = performance.now();
  addEventListener("pointerdown", () => {
    page.frames = [];
    page.tapped = performance.now();
  });
  /**
   * Whether a painter shows anything. Figures always do, but a sprite without a size, such as an empty bar,
   * doesn't.
   */
  const isSeen = ({ visual: { kind } }: Painter, size: number) =>
    kind === "skeleton" || (kind === "sprite" && size > 0);
  const look = (node: Node, frame: Frame) => {
    const view = node._picture as View | undefined;
    if (!view || !node.activeInHierarchy || node.opacity === 0) return;
    if (!view.visible) {
      frame.waits = true;
      return;
    }
    const { x, y, width, height } = node.worldBox;
    const { view: screen } = page.game;
    frame.names.add(node.name);
    const isInside =
      Math.abs(x + width / 2) < screen.width / 2 && Math.abs(y + height / 2) < screen.height / 2;
    if (isInside)
      for (const painter of view.painters)
        if (painter.awake && isSeen(painter, width * height) && !painter.painting?.texture)
          frame.lacking.push(painter);
    for (const child of node.children) look(child, frame);
  };
  page.game.onFrameEnd(() => {
    if (!isDrawn) return;
    isDrawn = false;
    const frame: Frame = { time: performance.now(), names: new Set(), lacking: [], waits: false };
    look(page.game.scene, frame);
    page.frames.push(frame);
  });
}

/**
 * Runs in the page. Returns how many frames lacked images that came later, which ones, and when the screen
 * was complete.
 */
export function judge(screen: string) {
  const { frames, tapped } = globalThis as unknown as Watched;
  const shown = frames.filter(({ names }) => names.has(screen));
  const late = shown.map(({ lacking }) =>
    lacking.flatMap(({ painting }) => (painting?.texture ? painting.key : [])),
  );
  const last = shown.findLastIndex(({ waits }, i) => waits || late[i].length > 0);
  const whole = shown[last + 1]?.time ?? Number.POSITIVE_INFINITY;
  return {
    frames: late.filter(({ length }) => length > 0).length,
    pictures: [...new Set(late.flat())],
    seconds: (whole - tapped) / 1000,
  };
}

/** Runs in the page. Closes the windows over the hall, and returns whether there were any. */
export function closeWindows() {
  const { game } = globalThis as unknown as Watched;
  let closed = false;
  const look = (node: Node) => {
    const { getMainComp } = node as Node & { getMainComp?(): { close(): void } | undefined };
    if (getMainComp && node.activeInHierarchy) {
      getMainComp.call(node)?.close();
      closed = true;
    } else for (const child of [...node.children]) look(child);
  };
  look(game.scene);
  return closed;
}
