import { label, node, part, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { plate } from "#kit/panels";
import { outlined } from "#kit/text";

const SIZE = { width: 688, height: 42 };
/**
 * Size of the message, which is already shortened. The text may still shrink, because Chinese characters are
 * wider.
 */
const TEXT_OPTIONS = { width: 470, height: 38, align: "left" } as const;

/** A line with the newest chat message. A tap opens the chat. */
export default () =>
  node("chat_entrance_view", { ...SIZE, components: [pressable(0.98)] }, [
    plate("bg", { ...SIZE }),
    sprite("icon", "images/icon/chat", { left: 6, width: 40, height: 40 }),
    node(
      "layout",
      { left: 52, width: 600, height: 36, components: [part("Layout", { alignX: "left", spacing: 4 })] },
      [label("channel:lab", "", "gold"), label("content:lab", "", outlined(28), TEXT_OPTIONS)],
    ),
  ]);
