import { label, node } from "#kit/build";
import { fill, table } from "#kit/windows";
import { emptyChatNotice, LIST_SIZE, messageList } from "./message_list";
import { actionButton, personRow, sessionRow } from "./people";

const HEADER_HEIGHT = 52;
const listOptions = { ...LIST_SIZE, components: [fill()] };

/** The private conversations, the open one, and the friends with whom another one can be started. */
export default () =>
  node("chat_session_view", listOptions, [
    table("sessions", sessionRow, listOptions),
    table(
      "friends",
      personRow("friend_item", LIST_SIZE.width - 8, [actionButton("chat", "chat", "green")]),
      listOptions,
    ),
    node("talk", { ...LIST_SIZE, active: false, components: [fill()] }, [
      label("with:lab", "", "strong", { top: 4, pinned: true, width: LIST_SIZE.width - 40, height: 40 }),
      node(
        "room",
        {
          left: 0,
          right: 0,
          top: HEADER_HEIGHT,
          bottom: 0,
          pinned: true,
          width: LIST_SIZE.width,
          height: LIST_SIZE.height - HEADER_HEIGHT,
        },
        [messageList("list")],
      ),
    ]),
    emptyChatNotice("i18n_31500002"),
  ]);
