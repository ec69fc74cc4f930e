import { ref } from "#engine/prefab";
import { node, part } from "#kit/build";
import { button } from "#kit/buttons";
import { inner } from "#kit/panels";
import { texts } from "#kit/text";
import { popUp } from "#kit/windows";

const WIDTH = 656;
const HEIGHT = 720;
const TEXT = { width: WIDTH - 100, height: HEIGHT - 250 };

/** Who mends things looks over the board. */
const smith = node("smith", {
  x: -190,
  y: HEIGHT / 2 - 34,
  scale: 1.15,
  components: [part("Skeleton", { path: "animation/gloop/clangus", animation: "stand" })],
});

export default () =>
  popUp("stop_server_window", "i18n_12198", { width: WIDTH, height: HEIGHT, behind: [smith] }, [
    inner("board", { y: 34, width: WIDTH - 56, height: TEXT.height + 36 }, [
      node(
        "content:scroll",
        { ...TEXT, components: [part("ScrollView", { content: ref("view/text:ric") })] },
        [
          node("view", { ...TEXT, components: [part("Mask")] }, [
            node("text:ric", {
              y: TEXT.height / 2,
              anchorY: 1,
              components: [
                part("RichText", { style: texts.text, maxWidth: TEXT.width, lineHeight: 38, text: "" }),
              ],
            }),
          ]),
        ],
      ),
    ]),
    button("confirm:but", "green", "i18n_27", { bottom: 30, width: 300, height: 92 }),
  ]);
