import type { game } from "#engine/game";
import type { Node } from "#engine/node";

/** What the renderer stores for a node. */
interface View {
  visible: boolean;
  painters: {
    isEnabled: boolean;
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
  missingImages: Painter[];
  /** Whether a part of the screen is still invisible, because it appears only when it is complete. */
  isIncomplete: boolean;
}

interface MeasuredPage {
  game: typeof game;
  frames: Frame[];
  tappedAt: number;
}

/** Runs in the page. From now on, records what each drawn frame shows. Each tap starts a new recording. */
export function recordFrames() {
  const page = globalThis as unknown as MeasuredPage;
  const context = WebGL2RenderingContext.prototype;
  const { drawElements } = context;
  let isDrawn = false;
  context.drawElements = function (...args) {
    isDrawn = true;
    drawElements.apply(this, args);
  };
  page.frames = [];
  page.tappedAt = performance.now();
  addEventListener("pointerdown", () => {
    page.frames = [];
    page.tappedAt = performance.now();
  });
  /**
   * Whether a painter shows anything. Figures always do, but a sprite without a size, such as an empty bar,
   * doesn't.
   */
  const showsImage = ({ visual: { kind } }: Painter, size: number) =>
    kind === "skeleton" || (kind === "sprite" && size > 0);
  const visit = (node: Node, frame: Frame) => {
    const view = node._view as View | undefined;
    if (!view || !node.activeInHierarchy || node.opacity === 0) return;
    if (!view.visible) {
      frame.isIncomplete = true;
      return;
    }
    const { x, y, width, height } = node.worldBox;
    const { visibleSize: screen } = page.game;
    frame.names.add(node.name);
    const isInside =
      Math.abs(x + width / 2) < screen.width / 2 && Math.abs(y + height / 2) < screen.height / 2;
    if (isInside)
      for (const painter of view.painters)
        if (painter.isEnabled && showsImage(painter, width * height) && !painter.painting?.texture)
          frame.missingImages.push(painter);
    for (const child of node.children) visit(child, frame);
  };
  page.game.onFrameEnd(() => {
    if (!isDrawn) return;
    isDrawn = false;
    const frame: Frame = {
      time: performance.now(),
      names: new Set(),
      missingImages: [],
      isIncomplete: false,
    };
    visit(page.game.scene, frame);
    page.frames.push(frame);
  });
}

/**
 * Runs in the page. Returns how many frames lacked images that came later, which ones, and when the screen
 * was complete.
 */
export function measureLoading(screen: string) {
  const { frames, tappedAt } = globalThis as unknown as MeasuredPage;
  const screenFrames = frames.filter(({ names }) => names.has(screen));
  const lateImages = screenFrames.map(({ missingImages }) =>
    missingImages.flatMap(({ painting }) => (painting?.texture ? painting.key : [])),
  );
  const last = screenFrames.findLastIndex(({ isIncomplete }, i) => isIncomplete || lateImages[i].length > 0);
  const completeAt = screenFrames[last + 1]?.time ?? Number.POSITIVE_INFINITY;
  return {
    frames: lateImages.filter(({ length }) => length > 0).length,
    lateImageKeys: [...new Set(lateImages.flat())],
    seconds: (completeAt - tappedAt) / 1000,
  };
}

/** Runs in the page. Closes the windows over the hall, and returns whether there were any. */
export function closeWindows() {
  const { game } = globalThis as unknown as MeasuredPage;
  let hasClosedWindow = false;
  const visit = (node: Node) => {
    const { getMainComp } = node as Node & { getMainComp?(): { close(): void } | undefined };
    if (getMainComp && node.activeInHierarchy) {
      getMainComp.call(node)?.close();
      hasClosedWindow = true;
    } else for (const child of [...node.children]) visit(child);
  };
  visit(game.scene);
  return hasClosedWindow;
}
