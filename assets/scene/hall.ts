import { node, part, sprite } from "#kit/build";
import { fillScreen } from "#kit/windows";
import { FIGHT_LAYER } from "#scripts/fight/fight_layer";
import { bottomBar, currencies, topBar } from "./hall_parts/bars";

const root = (name: string) => node(name, { width: 720, height: 1280, components: [fillScreen()] });

/** The scene that the player lives in: the hall with its bars, and the roots in which pages and windows open. */
export default () =>
  node("Canvas", { width: 720, height: 1280, components: [part("Canvas")] }, [
    sprite("bg", "images/background/hall", {
      width: 720,
      height: 1280,
      components: [part("Align", { cover: true })],
    }),
    root("main"),
    topBar(),
    root("guide_main"),
    root("view"),
    currencies(),
    bottomBar(),
    root("window"),
    node("fly_anim", { width: 720, height: 1280 }),
    root("guide_force"),
    root("screen_view"),
    node("Camera", { components: [part("Camera", { mask: FIGHT_LAYER })] }),
    node("CameraUI", { components: [part("Camera", { mask: ~FIGHT_LAYER })] }),
  ]);
