import { label, type NodeOptions, node, part, sprite } from "#kit/build";
import { plate } from "#kit/panels";
import { framedScenery } from "#kit/scenery";
import { outlined } from "#kit/text";

const MAP_FOLDER = "gvg/images/map/";

/** Shows the time until the next phase of the guild war, or until the end of the current one. */
export const timer = (options: NodeOptions & { width: number }) => {
  const size = { width: options.width - 30, height: 40 };
  return plate("timer", { height: 54, ...options }, [
    node("Layout", size, [label("time", "", outlined(26), size)]),
  ]);
};

/** The scene of the guild war, with two strongholds. */
export const battlefield = (size: { width: number; height: number; top: number }) =>
  framedScenery(
    size,
    [
      node(
        "teams",
        { ...size, top: undefined, components: [part("Mask", { shape: "rounded", radius: 22 })] },
        [
          sprite("ours", `${MAP_FOLDER}build_4`, { x: -200, y: 20, width: 160, height: 152 }),
          sprite("theirs", `${MAP_FOLDER}build_4`, { x: 200, y: 20, width: 160, height: 152, scaleX: -1 }),
          sprite("our_team", `${MAP_FOLDER}troop`, { x: -112, y: -48, width: 142, height: 84 }),
          sprite("their_team", `${MAP_FOLDER}troop`, { x: 112, y: -48, width: 142, height: 84, scaleX: -1 }),
          sprite("swords", `${MAP_FOLDER}crossed_swords`, { y: 4, width: 100, height: 90 }),
        ],
      ),
    ],
    "grass",
  );
