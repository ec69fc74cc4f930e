import { DESIGN_SIZE, node, part } from "#kit/build";
import { fillScreen, wallpaper } from "#kit/windows";
import { FIGHT_LAYER } from "#scripts/fight/fight_layer";
import { bottomBar, currencies, topBar } from "./hall_parts/bars";

const root = (name: string) => node(name, { ...DESIGN_SIZE, components: [fillScreen()] });

/** The game's main scene: the hall with its bars, and the roots in which pages and windows open. */
export default () =>
  node("Canvas", { ...DESIGN_SIZE, components: [part("Canvas")] }, [
    wallpaper("bg", "images/background/hall"),
    root("main"),
    topBar(),
    root("guide_main"),
    root("view"),
    currencies(),
    bottomBar(),
    root("window"),
    node("fly_anim", DESIGN_SIZE),
    root("guide_force"),
    root("screen_view"),
    node("Camera", { components: [part("Camera", { mask: FIGHT_LAYER })] }),
    node("CameraUI", { components: [part("Camera", { mask: ~FIGHT_LAYER })] }),
  ]);
