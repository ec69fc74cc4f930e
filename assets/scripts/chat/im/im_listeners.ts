import type { MessageListener } from "#scripts/commons/chat/im_models";

/** Listeners for changes in the messages of a channel. */
export class IMListeners {
  private readonly messageListeners = new Map<string, MessageListener>();
  private lastKey = 0;

  addMessageChangeListener(listener: MessageListener) {
    const key = String(++this.lastKey);
    this.messageListeners.set(key, listener);
    return key;
  }

  removeMessageChangeListener(key: string) {
    this.messageListeners.delete(key);
  }

  onChatMessageChange(...change: Parameters<MessageListener>) {
    for (const listener of [...this.messageListeners.values()]) listener(...change);
  }

  clear() {
    this.messageListeners.clear();
  }
}
