import { node } from "#kit/build";
import { fill } from "#kit/windows";
import { emptyChatNotice, LIST_SIZE, messageList } from "./message_list";

/** The messages of one channel. */
export default () =>
  node("chat_view", { ...LIST_SIZE, components: [fill()] }, [
    messageList("list"),
    emptyChatNotice("i18n_31500001"),
  ]);
