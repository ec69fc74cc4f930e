import type { StoredMessage } from "./chat_kinds";
import type { ChatScrollView } from "./chat_scroll_view";
import type { ChatChange } from "./chat_store";
import { ChatMgr } from "./gamedata_chat";

/** Seconds in which the list follows a new message. */
const FOLLOW = 0.25;
/** Far above what a channel keeps: beyond it the list begins anew. */
const MOST = 300;

/** Lets a list follow what is said. Whoever reads further up is not torn away, but sees that there is something new. */
export function followTalk(
  list: ChatScrollView,
  { isHistory, data }: ChatChange,
  messages: readonly StoredMessage[],
) {
  if (isHistory) return showHistory(list, messages);
  const isOwn = data.some(({ commonPart }) => ChatMgr.isSelf(commonPart?.senderUserId));
  if (isOwn) list.hideMenu();
  // The message beside a menu stays there.
  const follows = isOwn || (list.isScrollEnd() && !list.isPopMenuShowing());
  if (list.getItems().length + data.length > MOST) return list.setData(messages);
  list.appendData(data);
  if (follows) list.scrollToEnd(FOLLOW);
  else list.showScrollToEnd(true);
}

/** Older messages go above those that are there; anything else is a new list. */
function showHistory(list: ChatScrollView, messages: readonly StoredMessage[]) {
  const shown = list.getItems().map((item) => ChatMgr.getMessageId(item.data));
  const ids = messages.filter(({ key }) => key).map(ChatMgr.getMessageId);
  const older = ids.length - shown.length;
  const isLonger = shown.length > 0 && older >= 0 && shown.every((id, place) => id === ids[older + place]);
  if (!isLonger) return list.setData(messages);
  const first = messages.findIndex((message) => ChatMgr.getMessageId(message) === shown[0]);
  list.insertData(0, messages.slice(0, first));
}
