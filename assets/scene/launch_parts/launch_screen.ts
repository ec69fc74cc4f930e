import { type ComponentData, type NodeData, ref } from "#engine/prefab";
import { bar } from "#kit/bars";
import { DESIGN_SIZE, label, node, part, skeleton, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { featureButton } from "#kit/feature_buttons";
import { plate } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";
import { wallpaper } from "#kit/windows";

const BAR_SIZE = { width: 600, height: 50 };

/** An animated figure. Positions are relative to the center of the screen. */
function figure(name: string, path: string, x: number, y: number, scale: number, isMirrored = false) {
  const scaleX = isMirrored ? -scale : scale;
  return skeleton(name, `animation/${path}`, { x, y, scale, scaleX, animation: "stand" });
}

/** The name of the game, with two animated letters. */
const logo = () =>
  node("logo", { width: 720, height: 220 }, [
    sprite("letters", "images/login/lettering", { y: 328 }),
    figure("yellow", "login/yellow_o", -64, 272, 1.1),
    figure("green", "login/green_o", 56, 272, 1.1),
  ]);

const crowd = () =>
  node("crowd", {}, [
    figure("star", "gloop/mooncrumb", -254, -126, 0.92),
    figure("cook", "gloop/crouton", 278, -122, 0.92, true),
    figure("wizard", "gloop/fizzwick", -126, -164, 0.98),
    figure("captain", "gloop/captain_noodle", 170, -164, 0.98, true),
    figure("pepper", "gloop/pepperoo", -244, -282, 1.1),
    figure("knight", "gloop/sir_rollo", 232, -282, 1.1),
    node("role", { x: 2, y: -308 }, [figure("figure:ske", "gloop/dollop", 0, 0, 1.56)]),
    figure("bee", "login/bee", 176, 150, 1.1),
  ]);

/** The loading bar, with a small gloop that runs at its end. */
const loadingBar = () => {
  const action = part("progress_action", {
    probar: ref("", "ProgressBar"),
    totalLength: BAR_SIZE.width - 12,
    effectNode: ref("runner"),
  });
  return bar(
    "bar",
    { y: 91, ...BAR_SIZE, text: "0%", labelName: "percent:lab", progress: 0, components: [action] },
    [
      skeleton("runner", "animation/gloop/dollop", { y: 14, scale: 0.4, animation: "run" }),
      label("hint:lab", "", outlined(26), { y: -104, width: 640, height: 76 }),
    ],
  );
};

const bottom = (children: NodeData[]) =>
  node("bottom", { left: 0, right: 0, bottom: 0, pinned: true, width: 720, height: 320 }, [
    loadingBar(),
    label("tip:lab", "", textStyles.brightSmall, { y: 42, width: 640, height: 32 }),
    label("publication:lab", "", textStyles.brightTiny, { y: -104, width: 690, height: 50 }),
    node("privacy", { y: -60, width: 240, height: 36, active: false, components: [pressable()] }, [
      label("name:lab", "i18n_558", textStyles.brightSmall, { width: 240, height: 32 }),
    ]),
    label("version:lab", "", textStyles.brightTiny, { right: 16, bottom: 10 }),
    ...children,
  ]);

const top = () =>
  node(
    "top",
    { y: 580, width: 720, height: 120, components: [part("nodeWidgetTop", { left: 0, right: 0 })] },
    [
      plate("limit", { x: 0, y: 24, width: 250, height: 44, active: false, components: [pressable()] }, [
        label("name:lab", "i18n_370", textStyles.brightSmall, { width: 226, height: 32 }),
      ]),
      // These buttons have their own images, because the first scene doesn't wait for the file with the
      // game's icons.
      node("left", { left: 12, top: 12, width: 190, height: 90 }, [
        featureButton("set", "images/login/settings", "i18n_8000295", { x: -46, color: "yellow" }),
        featureButton("service", "images/login/help", "i18n_8000294", { x: 50 }),
      ]),
    ],
  );

/**
 * Background and logo, shared by the launch scene and the login scene. Each adds its `children` nodes at the
 * bottom.
 */
export const launchScreen = (component: ComponentData, children: NodeData[]) =>
  node("Canvas", { ...DESIGN_SIZE, components: [part("Canvas"), component] }, [
    wallpaper("login_bg", "images/login/login_bg"),
    logo(),
    crowd(),
    top(),
    bottom(children),
    node("window", { left: 0, right: 0, top: 0, bottom: 0, pinned: true }),
  ]);
