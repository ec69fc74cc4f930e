import type { StoredMessage } from "./chat_kinds";
import type { ChatScrollView } from "./chat_scroll_view";
import type { ChatChange } from "./chat_store";
import { ChatMgr } from "./gamedata_chat";

/** Duration of the scroll to a new message, in seconds. */
const SCROLL_SECONDS = 0.25;
/** Maximum number of messages in the list, far above what a channel keeps. With more, the list is rebuilt. */
const MAX_MESSAGES = 300;

/** Adds new messages to a list. While the player reads further up, it shows a hint instead of scrolling. */
export function updateTalkList(
  list: ChatScrollView,
  { isHistory, data }: ChatChange,
  messages: readonly StoredMessage[],
) {
  if (isHistory) showHistory(list, messages);
  else showNew(list, data, messages);
}

function showNew(list: ChatScrollView, data: StoredMessage[], messages: readonly StoredMessage[]) {
  const isOwn = data.some(({ commonPart }) => ChatMgr.isSelf(commonPart?.senderUserId));
  if (isOwn) list.hideMenu();
  // Don't scroll while a menu is open next to a message, or while the player is dragging the list.
  const isBusy = list.isPopMenuShowing() || list.scrView.isTouched;
  const follows = isOwn || (list.isScrollEnd() && !isBusy);
  if (list.getItems().length + data.length > MAX_MESSAGES) return list.setData(messages);
  list.appendData(data);
  if (follows) list.scrollToEnd(SCROLL_SECONDS);
  else list.showScrollToEnd(true);
}

/** Inserts older messages above, and missed ones below. In any other case, the list is replaced. */
function showHistory(list: ChatScrollView, messages: readonly StoredMessage[]) {
  const shown = list.getItems().map((item) => ChatMgr.getMessageId(item.data));
  const stored = messages.filter(({ key }) => key);
  const ids = stored.map(ChatMgr.getMessageId);
  const end = ids.indexOf(shown[shown.length - 1]) + 1;
  const begin = Math.max(0, end - shown.length);
  const common = ids.slice(begin, end);
  const isKnown = end > 0 && common.every((id, index) => id === shown[shown.length - common.length + index]);
  if (!isKnown) return list.setData(messages);
  list.insertData(0, stored.slice(0, begin));
  if (end < stored.length) showNew(list, stored.slice(end), messages);
}
