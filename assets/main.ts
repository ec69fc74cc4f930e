import { assets } from "#engine/assets/assets";
import { WebFiles } from "#engine/assets/files";
import { setSpeaker, WebSpeaker } from "#engine/audio";
import { game } from "#engine/game";
import { instantiate, type NodeData } from "#engine/prefab";
import { startPicture } from "#engine/render/stage";
import "#engine/widgets/all";
import { textStyle } from "#engine/widgets/label";
import { openResources } from "./resources/bundle";

/** Shown until the game has a scene to begin with. */
const welcome: NodeData = {
  name: "Canvas",
  components: [{ type: "Sprite", values: { frame: "images/login/login_bg", ownSize: true } }],
  children: [
    {
      name: "title:lab",
      y: 380,
      components: [
        {
          type: "Label",
          values: {
            text: "Gloops",
            style: textStyle({
              size: 96,
              weight: 700,
              color: "#ffffff",
              outline: "#4a2718",
              outlineWidth: 8,
            }),
          },
        },
      ],
    },
  ],
};

/** For whoever builds a screen: the page shows just this prefab, or a scene with prefabs in it. */
async function showPrefab(path: string) {
  const [scenePath, ...prefabs] = path.startsWith("prefab") ? ["", path] : path.split(",");
  const scene = instantiate(
    scenePath ? await assets.load(scenePath, "scene") : { name: "Canvas", components: [{ type: "Canvas" }] },
  );
  for (const prefab of prefabs)
    (scene.getChildByName("main") ?? scene).addChild(instantiate(await assets.load(prefab, "prefab")));
  game.run(scene);
  Object.assign(globalThis, { shown: true });
}

const canvas = document.body.appendChild(document.createElement("canvas"));
await Promise.all([startPicture(canvas), openResources(new WebFiles("resources/"))]);
setSpeaker(new WebSpeaker((path) => assets.load(path, "audio")));
game.run(instantiate(welcome));
const shown = new URLSearchParams(location.search).get("show");
if (shown && import.meta.env.DEV) await showPrefab(shown);
// For the browser's console and the tests that play there.
Object.assign(globalThis, { game });
