import { BitmapText, Container, Sprite as PixiSprite, Texture, WebGLRenderer } from "pixi.js";
import { WebFiles } from "#engine/assets/files";
import { game } from "#engine/game";
import { Node } from "#engine/node";
import { startRenderer } from "#engine/render/renderer";
import { getFrame } from "#engine/sprite_frame";
import { Label, textStyle } from "#engine/widgets/label";
import { Sprite } from "#engine/widgets/sprite";
import { openResources } from "../../../assets/resources/bundle";

/**
 * Number of groups. Each is a node with four empty ones, six images and four texts, which makes 1,500 nodes.
 */
const GROUP_COUNT = 100;
const EMPTY_COUNT = 4;
const IMAGE_IDS = ["11011001", "11011002", "11011003", "11011004", "11011007", "11011001"];
const TEXTS = ["Gloop", "Lv. 12", "1,250", "Claim"];
const CONTENT_SIZE = 24;
/** One in this many nodes moves. */
const MOVING_INTERVAL = 20;

const ROUND_COUNT = 9;
const FRAME_COUNT = 20;
/** Frames until every image has been painted. */
const WARM_UP_FRAMES = 120;

const getPosition = (group: number, index: number) => ({
  x: (group % 10) * 70 - 330 + (index % 4) * 16,
  y: Math.floor(group / 10) * 120 - 560 + Math.floor(index / 4) * 30,
});

interface MovableObject {
  x: number;
}

interface TestScene {
  moving: readonly MovableObject[];
  draw(): void;
}

/** Adds a canvas in a container of the window's size. */
function addCanvas() {
  const box = document.body.appendChild(document.createElement("div"));
  Object.assign(box.style, { width: `${innerWidth}px`, height: `${innerHeight}px` });
  return box.appendChild(document.createElement("canvas"));
}

const selectMoving = <T>(all: readonly T[]) => all.filter((_, i) => i % MOVING_INTERVAL === 0);

async function buildWithEngine(): Promise<TestScene> {
  const canvas = addCanvas();
  await Promise.all([startRenderer(canvas, { runsGame: false }), openResources(new WebFiles("resources/"))]);
  const screen = new Node("screen");
  const all: Node[] = [];
  const style = textStyle({ size: CONTENT_SIZE, color: "#ffffff", outline: "#4a2718", outlineWidth: 4 });
  for (let group = 0; group < GROUP_COUNT; group++) {
    const parent = new Node("group");
    const add = (index: number) => {
      const node = new Node("piece");
      const { x, y } = getPosition(group, index);
      node.setPosition(x, -y);
      parent.addChild(node);
      all.push(node);
      return node;
    };
    for (let i = 0; i < EMPTY_COUNT; i++) add(i);
    IMAGE_IDS.forEach((item, i) => {
      const node = add(i);
      node.setSize(CONTENT_SIZE, CONTENT_SIZE);
      node.addComponent(Sprite, { frame: getFrame(`images/item/item_${item}`) });
    });
    TEXTS.forEach((text, i) => void add(i).addComponent(Label, { text, style }));
    screen.addChild(parent);
  }
  game.runScene(screen);
  return { moving: selectMoving(all), draw: () => game.step(1 / 60) };
}

/** Builds the content of `buildWithEngine` from the drawing library's own objects, for comparison. */
async function buildWithLibrary(): Promise<TestScene> {
  const canvas = addCanvas();
  const renderer = new WebGLRenderer();
  await renderer.init({ canvas, width: innerWidth, height: innerHeight, antialias: true });
  const textures = IMAGE_IDS.map((_, i) => {
    const image = new OffscreenCanvas(64, 64);
    const pen = image.getContext("2d") as OffscreenCanvasRenderingContext2D;
    pen.fillStyle = `hsl(${i * 60} 80% 60%)`;
    pen.arc(32, 32, 30, 0, 7);
    pen.fill();
    return Texture.from(image);
  });
  const screen = new Container();
  screen.position.set(innerWidth / 2, innerHeight / 2);
  screen.scale.set(innerWidth / 720);
  const all: Container[] = [];
  const style = { fontSize: CONTENT_SIZE, fill: "#ffffff", stroke: { color: "#4a2718", width: 4 } };
  for (let group = 0; group < GROUP_COUNT; group++) {
    const parent = new Container();
    const add = (index: number, view: Container) => {
      view.position.copyFrom(getPosition(group, index));
      parent.addChild(view);
      all.push(view);
    };
    for (let i = 0; i < EMPTY_COUNT; i++) add(i, new Container());
    textures.forEach((texture, i) => {
      add(i, new PixiSprite({ texture, width: CONTENT_SIZE, height: CONTENT_SIZE, anchor: 0.5 }));
    });
    TEXTS.forEach((text, i) => {
      add(i, new BitmapText({ text, style, anchor: 0.5 }));
    });
    screen.addChild(parent);
  }
  return { moving: selectMoving(all), draw: () => renderer.render(screen) };
}

const waitForNextFrame = () => new Promise(requestAnimationFrame);

/** Returns the milliseconds of the page's own work. The graphics process does its part between the frames. */
async function measureWork({ moving, draw }: TestScene, moves: boolean) {
  let milliseconds = 0;
  for (let frame = 0; frame < FRAME_COUNT; frame++) {
    const start = performance.now();
    if (moves) for (const object of moving) object.x += frame % 2 ? 1 : -1;
    draw();
    milliseconds += performance.now() - start;
    await waitForNextFrame();
  }
  return milliseconds;
}

const getMedian = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1];

/** Returns the ratio between the game's work and that of the bare library: with moving nodes, and without. */
export async function compareFrames() {
  const game = await buildWithEngine();
  const library = await buildWithLibrary();
  for (let i = 0; i < WARM_UP_FRAMES; i++) {
    game.draw();
    library.draw();
    await waitForNextFrame();
  }
  const measureRatio = async (moves: boolean) => {
    const found: number[] = [];
    for (let round = 0; round < ROUND_COUNT; round++)
      found.push((await measureWork(game, moves)) / (await measureWork(library, moves)));
    return getMedian(found);
  };
  return { moving: await measureRatio(true), still: await measureRatio(false) };
}
