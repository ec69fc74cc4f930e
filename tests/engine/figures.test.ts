import { readdirSync, readFileSync } from "node:fs";
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from "vitest";
import { type Figure, parseFigure } from "#engine/figures/figure";
import { getMotion } from "#engine/figures/motions";
import { PlayingAnimation } from "#engine/figures/playing_animation";
import { Rig } from "#engine/figures/rig";
import { game } from "#engine/game";
import { Node } from "#engine/node";
import { pendingLoads } from "#engine/pending_loads";
import { pictureSource, setPictureSource } from "#engine/picture_source";
import { PLAIN_GLOOP_SVG } from "#engine/placeholders";
import { Skeleton } from "#engine/widgets/skeleton";

const folder = new URL("../../assets/resources/animation/", import.meta.url);

/** A figure that faces left, as monsters do, because its eyes are to the left of the body's center. */
const monster = `<svg viewBox="-50 -90 100 100" data-anchor="0,-10" data-animations="stand bite">
<g id="held" data-joint="-30,-40" data-parent="arm_front"><circle cx="-30" cy="-40" r="5"/></g>
<g id="arm_front" data-joint="-20,-40" data-parent="body"/>
<g id="body" data-joint="0,-10"><g clip-path="url(#c)"><path d="M-900-900h1800v1800h-1800z"/></g>
<clipPath id="c"><path d="m-40-80h80v70h-80z"/></clipPath></g>
<g id="eyes" data-joint="-10,-60" data-parent="body"><rect x="-14" y="-64" width="8" height="8" stroke="#000" stroke-width="2"/></g>
<g id="eyes_fierce" data-joint="-10,-60" data-parent="body" display="none"><path d="M-14-60a4 4 0 118 0"/></g>
<g id="bone" data-joint="0,0" data-animation="bite chew"><circle r="3"/></g>
</svg>`;

function createPose(figure: Figure, name: string, seconds: number, { loop = false } = {}) {
  const playing = new PlayingAnimation(name, getMotion(name, figure.parts), loop);
  playing.time = seconds;
  const rig = new Rig(figure);
  rig.pose([playing], 0);
  const getPart = (id: string) => {
    const index = figure.parts.findIndex((part) => part.id === id);
    const [a, b, c, d, tx, ty] = rig.transforms.subarray(index * 6, index * 6 + 6);
    const { x, y } = figure.parts[index].joint;
    return { x: a * x + c * y + tx, y: b * x + d * y + ty, seen: rig.alphas[index] };
  };
  return { rig, getPart };
}

describe("the file of a figure", () => {
  it("becomes parts and joints, with y upwards from the anchor", () => {
    const figure = parseFigure(monster, "animation/monster/it");
    expect(figure.facing).toBe(-1);
    expect(figure.animations).toEqual(["stand", "bite"]);
    expect(figure.findPart("body")).toMatchObject({
      joint: { x: 0, y: 0 },
      parent: -1,
      // The box is limited to the clip path, and not as large as the whole shape.
      box: { x: -40, y: 0, width: 80, height: 70 },
    });
    expect(figure.findPart("eyes")?.box).toEqual({ x: -15, y: 45, width: 10, height: 10 });
    expect(figure.parts[figure.findPart("held")?.parent ?? -1].id).toBe("arm_front");
    expect(figure.findPart("arm_front")?.box).toBeUndefined();
  });

  it("fails if it isn't an image", () => {
    expect(() => parseFigure("<html><body>404</body></html>")).toThrow("no <svg>");
  });
});

describe("poses", () => {
  it("of an attack move in the direction that the figure faces", () => {
    const rest = createPose(parseFigure(monster), "stand", 0).getPart("body").x;
    expect(createPose(parseFigure(monster), "attack", 0.18).getPart("body").x).toBeLessThan(rest - 8);
    expect(createPose(parseFigure(PLAIN_GLOOP_SVG), "attack", 0.18).getPart("body").x).toBeCloseTo(16, 0);
  });

  it("move attached parts along, and switch expressions and animation parts", () => {
    const figure = parseFigure(monster);
    const stand = createPose(figure, "stand", 0);
    const attack = createPose(figure, "attack", 0.18);
    expect(attack.getPart("held").x - stand.getPart("held").x).toBeLessThan(-8);
    expect(stand.getPart("eyes").seen).toBe(1);
    expect(stand.getPart("eyes_fierce").seen).toBe(0);
    expect(attack.getPart("eyes").seen).toBe(0);
    expect(attack.getPart("eyes_fierce").seen).toBe(1);
    const visibleParts = ["stand", "bite", "chew"].map(
      (name) => createPose(figure, name, 0).getPart("bone").seen,
    );
    expect(visibleParts).toEqual([0, 1, 1]);
  });

  it("of a hit are white for a moment, and those of a death show stars and fade", () => {
    const figure = parseFigure(PLAIN_GLOOP_SVG);
    expect(createPose(figure, "hitted", 0.05).rig.isWhite).toBe(true);
    expect(createPose(figure, "hitted", 0.07).rig.isWhite).toBe(false);
    const fallen = createPose(figure, "die", 0.5);
    expect(fallen.rig.stars).toHaveLength(3);
    expect(fallen.getPart("body").seen).toBe(1);
    expect(createPose(figure, "die", 0.8).getPart("body").seen).toBe(0);
  });

  it("exist for every figure in the game and every animation that it lists", () => {
    const files = readdirSync(folder, { recursive: true, encoding: "utf8" }).filter((file) =>
      file.endsWith(".svg"),
    );
    expect(files.length).toBeGreaterThan(200);
    for (const file of files) {
      const figure = parseFigure(readFileSync(new URL(file, folder), "utf8"), file);
      expect(figure.animations, file).not.toHaveLength(0);
      for (const name of figure.animations) {
        const { rig } = createPose(figure, name, 0.4, { loop: true });
        const visibleParts = figure.parts.filter(({ box }, index) => box && rig.alphas[index] > 0);
        expect(visibleParts, `${file} ${name}`).not.toHaveLength(0);
        expect(rig.transforms.every(Number.isFinite), `${file} ${name}`).toBe(true);
      }
    }
  });
});

describe("a skeleton", () => {
  let skeleton: Skeleton;
  let events: string[];
  /** Advances in steps as on a slow phone. The results must not depend on them. */
  const advance = (seconds: number, step = 0.05) => {
    for (let remaining = seconds; remaining > 1e-9; remaining -= step) game.step(Math.min(step, remaining));
  };

  beforeEach(() => {
    events = [];
    const node = new Node("gloop");
    skeleton = node.addComponent(Skeleton);
    skeleton.onComplete = ({ name }) => events.push(`${name} ends`);
    skeleton.onEvent = (event, { name }) => events.push(`${name} ${event}`);
    game.runScene(node);
    game.step(0);
  });

  afterEach(() => {
    game.runScene(new Node("empty"));
  });

  it.each([0.01, 0.05, 0.1])("reports hits and ends, in steps of %d s", (step) => {
    skeleton.play("attack");
    advance(0.17, step);
    expect(events).toEqual([]);
    advance(0.03, step);
    expect(events).toEqual(["attack hit"]);
    advance(0.21, step);
    expect(events).toEqual(["attack hit", "attack ends"]);
    advance(1, step);
    expect(events).toHaveLength(2);
  });

  it("counts as incomplete until its figure has loaded", async () => {
    skeleton.path = "animation/nobody";
    expect(pendingLoads.isComplete(skeleton.node)).toBe(false);
    // A figure that can't be loaded no longer counts as incomplete, so that it doesn't hold up its screen.
    const error = vi.spyOn(console, "error").mockReturnValue();
    await vi.waitFor(() => expect(error).toHaveBeenCalled());
    expect(pendingLoads.isComplete(skeleton.node)).toBe(true);
    error.mockRestore();
  });

  it("ends every animation, whatever its name", () => {
    for (const name of ["diaoluo", "skill", "Get", "zb2", "3"])
      skeleton.play(name).onComplete = () => events.push(name);
    advance(3);
    expect(events).toContain("3");
    skeleton.play("skill");
    advance(3);
    expect(events.slice(-2)).toEqual(["skill hit", "skill ends"]);
  });

  it("reports every round of a loop, and starts a queued animation after the round", () => {
    skeleton.play("stand", { loop: true });
    advance(2.5);
    expect(events).toEqual(["stand ends", "stand ends"]);
    skeleton.queue("hitted", { delay: 0.2 });
    skeleton.queue("stand", { loop: true });
    advance(1.2);
    expect(skeleton.animation).toBe("stand");
    advance(0.2);
    expect(skeleton.animation).toBe("hitted");
    advance(0.3);
    expect(skeleton.animation).toBe("stand");
    expect(events.filter((what) => what === "hitted ends")).toHaveLength(1);
  });

  it("doesn't report the end of a replaced animation, and plays what a listener requests", () => {
    const replaced = skeleton.play("attack");
    replaced.onComplete = () => events.push("wrong");
    advance(0.1);
    skeleton.play("hitted").onComplete = () => skeleton.play("run", { loop: true });
    advance(0.35);
    expect(skeleton.animation).toBe("run");
    expect(events).toEqual(["hitted ends"]);
  });

  it("follows its speed, and can be paused", () => {
    skeleton.speed = 2;
    skeleton.play("attack");
    advance(0.1);
    expect(events).toEqual(["attack hit"]);
    skeleton.paused = true;
    advance(5);
    expect(events).toEqual(["attack hit"]);
    skeleton.paused = false;
    advance(0.1);
    expect(events).toEqual(["attack hit", "attack ends"]);
  });

  it("plays while its figure is loading, and shows the one that was requested last", async () => {
    const responses = new Map<string, (figure: Figure) => void>();
    const cachedFigure = parseFigure(PLAIN_GLOOP_SVG, "at hand");
    const originalSource = pictureSource;
    onTestFinished(() => setPictureSource(originalSource));
    setPictureSource({
      loadSvg: async () => undefined,
      loadFigure: (path) => new Promise((resolve) => responses.set(path, resolve)),
      findLoadedFigure: (path) => (path === cachedFigure.path ? cachedFigure : undefined),
    });
    skeleton.path = "animation/monster/slow";
    skeleton.path = "animation/monster/quick";
    skeleton.play("attack");
    advance(0.4);
    expect(events).toEqual(["attack hit", "attack ends"]);
    responses.get("animation/monster/quick")?.(parseFigure(monster, "quick"));
    responses.get("animation/monster/slow")?.(parseFigure(PLAIN_GLOOP_SVG, "slow"));
    await Promise.resolve();
    await Promise.resolve();
    expect(skeleton.data?.path).toBe("quick");
    expect(skeleton.animations).toEqual(["stand", "bite"]);
    skeleton.path = "";
    expect(skeleton.data).toBeUndefined();
    expect(skeleton.animation).toBe("");
    skeleton.path = cachedFigure.path;
    expect(skeleton.data, "a loaded figure is shown immediately").toBe(cachedFigure);
  });
});
