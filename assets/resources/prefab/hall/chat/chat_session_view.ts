import { label, node, part } from "#kit/build";
import { fillParent, LIST, messageList, silence } from "./message_list";
import { action, person, session, tallTable } from "./people";

const HEADER = 52;

/** The private conversations, the one that is open, and the friends to begin another one with. */
export default () =>
  node("chat_session_view", { ...LIST, components: [fillParent] }, [
    tallTable("sessions", session),
    tallTable("friends", person("friend_item", LIST.width - 8, [action("chat", "chat", "green")])),
    node("talk", { ...LIST, active: false, components: [fillParent] }, [
      label("with:lab", "", "strong", {
        width: LIST.width - 40,
        height: 40,
        components: [part("Align", { top: 4 })],
      }),
      node(
        "room",
        {
          width: LIST.width,
          height: LIST.height - HEADER,
          components: [part("Align", { left: 0, right: 0, top: HEADER, bottom: 0 })],
        },
        [messageList("list")],
      ),
    ]),
    silence("i18n_31500002"),
  ]);
