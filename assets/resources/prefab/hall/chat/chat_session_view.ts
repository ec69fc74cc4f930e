import { label, node } from "#kit/build";
import { fill, table } from "#kit/windows";
import { emptyChatNotice, LIST, messageList } from "./message_list";
import { action, personRow, session } from "./people";

const HEADER_HEIGHT = 52;
const whole = { ...LIST, components: [fill()] };

/** The private conversations, the open one, and the friends with whom another one can be started. */
export default () =>
  node("chat_session_view", whole, [
    table("sessions", session, whole),
    table("friends", personRow("friend_item", LIST.width - 8, [action("chat", "chat", "green")]), whole),
    node("talk", { ...LIST, active: false, components: [fill()] }, [
      label("with:lab", "", "strong", { top: 4, pinned: true, width: LIST.width - 40, height: 40 }),
      node(
        "room",
        {
          left: 0,
          right: 0,
          top: HEADER_HEIGHT,
          bottom: 0,
          pinned: true,
          width: LIST.width,
          height: LIST.height - HEADER_HEIGHT,
        },
        [messageList("list")],
      ),
    ]),
    emptyChatNotice("i18n_31500002"),
  ]);
