import { game } from "./game";
import type { Rect } from "./geometry";

export interface WebPageOptions {
  address: string;
  /** Current position in the scene. */
  readonly box: Rect;
  /** Called with the messages that the page posts to the game. */
  onMessage(message: unknown): void;
}

export interface OpenWebPage {
  close(): void;
}

/** Shows web pages over the game. Tests replace this function. */
export const webPages = {
  open(options: WebPageOptions): OpenWebPage {
    return globalThis.document ? openFrame(options) : { close() {} };
  },
};

function openFrame(options: WebPageOptions): OpenWebPage {
  const frame = document.createElement("iframe");
  // Sandbox the page, so that it works but can't navigate away from the game. Don't send it the game's
  // address either.
  frame.setAttribute("sandbox", "allow-scripts allow-forms allow-same-origin");
  frame.referrerPolicy = "no-referrer";
  frame.src = options.address;
  Object.assign(frame.style, { position: "fixed", border: "0", borderRadius: "16px", background: "#fff" });
  const updatePosition = () => positionOver(frame, options.box);
  const onMessage = ({ source, data }: MessageEvent) => {
    if (source === frame.contentWindow) options.onMessage(data);
  };
  window.addEventListener("message", onMessage);
  document.body.append(frame);
  updatePosition();
  const stopUpdating = game.onFrameEnd(updatePosition);
  return {
    close() {
      window.removeEventListener("message", onMessage);
      stopUpdating();
      frame.remove();
    },
  };
}

/**
 * Positions the frame over `box`. Measures from the bottom of the page, because the scene begins below the
 * phone's notch.
 */
function positionOver(frame: HTMLElement, box: Rect) {
  const scale = window.innerWidth / game.visibleSize.width;
  Object.assign(frame.style, {
    left: `${(game.visibleSize.width / 2 + box.x) * scale}px`,
    bottom: `${(game.visibleSize.height / 2 + box.y) * scale}px`,
    width: `${box.width * scale}px`,
    height: `${box.height * scale}px`,
  });
}
