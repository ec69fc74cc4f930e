import type { StoredMessage } from "./chat_kinds";
import type { ChatScrollView } from "./chat_scroll_view";
import type { ChatChange } from "./chat_store";
import { ChatMgr } from "./gamedata_chat";

/** Duration of the scroll to a new message, in seconds. */
const SCROLL_SECONDS = 0.25;
/** Maximum number of messages in the list, far above what a channel keeps. With more, the list is rebuilt. */
const MAX_MESSAGES = 300;

/**
 * Adds new or earlier messages to a list. Scrolls to new ones if they are the player's own, or if the list is
 * at its end. Otherwise, shows a hint that there are new messages.
 */
export function updateMessageList(
  list: ChatScrollView,
  { isHistory, data }: ChatChange,
  messages: readonly StoredMessage[],
) {
  if (isHistory) mergeHistory(list, messages);
  else addNewMessages(list, data, messages);
}

function addNewMessages(list: ChatScrollView, data: StoredMessage[], messages: readonly StoredMessage[]) {
  const isOwn = data.some(({ commonPart }) => ChatMgr.isSelf(commonPart?.senderUserId));
  if (isOwn) list.hideMenu();
  // Don't scroll while a menu is open next to a message, or while the player is dragging the list.
  const isBusy = list.isPopMenuShowing() || list.scrView.isTouched;
  const mustScroll = isOwn || (list.isScrollEnd() && !isBusy);
  if (list.getItems().length + data.length > MAX_MESSAGES) return list.setData(messages);
  list.appendData(data);
  if (mustScroll) list.scrollToEnd(SCROLL_SECONDS);
  else list.showScrollToEnd(true);
}

/** Inserts older messages above, and missed ones below. In any other case, the list is replaced. */
function mergeHistory(list: ChatScrollView, messages: readonly StoredMessage[]) {
  const shownIds = list.getItems().map((item) => ChatMgr.getMessageId(item.data));
  const storedMessages = messages.filter(({ key }) => key);
  const ids = storedMessages.map(ChatMgr.getMessageId);
  const end = ids.indexOf(shownIds[shownIds.length - 1]) + 1;
  const begin = Math.max(0, end - shownIds.length);
  const commonIds = ids.slice(begin, end);
  const isContinuous =
    end > 0 && commonIds.every((id, index) => id === shownIds[shownIds.length - commonIds.length + index]);
  if (!isContinuous) return list.setData(messages);
  list.insertData(0, storedMessages.slice(0, begin));
  if (end < storedMessages.length) addNewMessages(list, storedMessages.slice(end), messages);
}
