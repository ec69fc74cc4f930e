import { type ComponentName, component } from "#engine/component";
import { type Node, NodeEvent } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { getCaptureEvent, type TouchEvent } from "#engine/touch";
import type { ScrollView } from "#engine/widgets/scroll_view";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Log } from "#scripts/client_core/reports/log";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { emChatChannel } from "#scripts/commons/chat/im_models";
import { GF } from "#scripts/global/definitions/global_functions";
import type { ChatTypeBase } from "./cells/chaty_type_base";
import { chatMsgKey, type StoredMessage } from "./chat_kinds";
import type { ChatPopupMenu, MenuRecord } from "./chat_popup_menu";
import { ChatMgr } from "./gamedata_chat";

export enum ScrollState {
  default = 0,
  /** The first message is visible. */
  start = 1,
  end = 2,
}

export interface ChatItemRecord {
  x: number;
  /** Upper edge: 0 for the first message, negative for those below it. */
  y: number;
  width: number;
  height: number;
  data: StoredMessage;
  /** The message's cell. Only set while the message is visible, or next below the visible ones. */
  node?: Node;
}

const cellNameByKey: Record<chatMsgKey, ComponentName> = {
  [chatMsgKey.text_my]: "chat_type_my_speak",
  [chatMsgKey.text_other]: "chat_type_other_speak",
  [chatMsgKey.sys]: "chat_type_sys_speak",
  [chatMsgKey.charge_my]: "chat_type_my_charge",
  [chatMsgKey.charge_other]: "chat_type_other_charge",
  [chatMsgKey.share_my]: "chat_type_my_share",
  [chatMsgKey.share_other]: "chat_type_other_share",
  [chatMsgKey.bbqsos_my]: "chat_type_my_bbqsos",
  [chatMsgKey.bbqsos_other]: "chat_type_other_bbqsos",
};

const OFFSCREEN_X = -10_000;
/** The list counts as scrolled to the end while one of this many last messages is visible. */
const END_MESSAGE_COUNT = 2;
/** A message counts as visible if at least this height of it is below the upper edge. */
const TOLERANCE = 10;

const getBottom = ({ y, height }: ChatItemRecord) => y - height;

/**
 * A channel's messages, latest at the bottom. Each is measured when it is added, but only visible ones keep a
 * cell.
 */
@component("chat_scroll_view")
export class ChatScrollView extends BaseComponent {
  static override readonly values = ["dependsPfbsToThis"];

  /** Cell prefabs by message key. */
  dependsPfbsToThis: { key: string; prefabItem: Prefab }[] = [];
  @ncg({ path: "", type: "ScrollView" }) scrView: ScrollView;
  @ncg("view.content") content: Node;
  @ncg("new_msg") newMsgNode: Node;
  @ncg({ path: "chat_popup_menu_others", type: "chat_popup_menu_others" }) menuOthersNode: ChatPopupMenu;
  @ncg({ path: "chat_popup_menu_mine", type: "chat_popup_menu_mine" }) menuMineNode: ChatPopupMenu;
  channel: emChatChannel;
  gap_y = 0;
  start_index = -1;
  stop_index = -1;
  private items: ChatItemRecord[] = [];
  private nodePools = new Map<string, Node[]>();
  private _isScrollEnd = true;
  private _scrollStateListener: ((state: ScrollState) => void) | undefined = undefined;

  init(channel: emChatChannel) {
    this.channel = channel;
    this.node.on("scrolling", this.onScrolling, this);
    this.viewport.on(NodeEvent.size, this.onViewportResize, this);
    // Listen in the capture phase, so that the menu closes before the tapped message opens it again.
    this.node.on(getCaptureEvent(NodeEvent.touchEnd), this.onTouchEnd, this);
  }

  override onDisable() {
    super.onDisable();
    this.hideMenu();
  }

  override onDestroy() {
    super.onDestroy();
    this.clearData();
    this.node.offOwner(this);
  }

  private get viewport() {
    return this.content.parent as Node;
  }

  // Messages

  /** Replaces all messages and scrolls to the end. */
  setData(messages: readonly StoredMessage[]) {
    this.clearData();
    // Hide the menu, because its message may not exist any more.
    this.hideMenu();
    this.items = this.createItems(messages, undefined);
    this.updateLayout(0);
    this.jumpToEnd();
  }

  /** Inserts messages: older ones at index 0, or new ones at the end. */
  insertData(index: number, messages: readonly StoredMessage[], scrollsToEnd = false) {
    const { items } = this;
    if (messages.length === 0 || index < 0 || index > items.length) return;
    const addedItems = this.createItems(messages, index === items.length ? items.at(-1)?.data : undefined);
    const oldBottom = this.contentBottom;
    const oldFirstItem = index === 0 && addedItems.length > 0 ? items[0] : undefined;
    if (oldFirstItem) {
      // Rebuild the message after the new ones, because the time above it depends on the previous message.
      this.recycleItem(oldFirstItem);
      Object.assign(oldFirstItem, this.packItem(oldFirstItem.data, addedItems.at(-1)?.data));
    }
    items.splice(index, 0, ...addedItems);
    this.updateLayout(index);
    if (scrollsToEnd) this.jumpToEnd();
    else if (oldFirstItem) this.keepScrollOffset(oldBottom - this.contentBottom);
    else this.onScrolling();
  }

  appendData(messages: readonly StoredMessage[]) {
    this.insertData(this.items.length, messages);
  }

  clearData() {
    for (const item of this.items) this.recycleItem(item);
    for (const node of [...this.nodePools.values()].flat()) node.destroy();
    this.nodePools = new Map();
    this.items = [];
    this.start_index = this.stop_index = -1;
  }

  getItems() {
    return this.items;
  }

  private createItems(messages: readonly StoredMessage[], previous: StoredMessage | undefined) {
    let before = previous;
    return messages.flatMap((message) => {
      const item = this.packItem(message, before);
      if (!item) return [];
      before = message;
      return item;
    });
  }

  /** Builds a cell to measure it. Returns undefined for a message that has none. */
  private packItem(data: StoredMessage, before: StoredMessage | undefined): ChatItemRecord | undefined {
    const node = this.spawnNode(data, before);
    if (!node) return undefined;
    const item: ChatItemRecord = { x: 0, y: 0, width: node.width, height: node.height, data, node };
    this.recycleItem(item);
    return item;
  }

  private spawnNode(message: StoredMessage, before: StoredMessage | undefined) {
    const { key } = message;
    const prefab = key && this.dependsPfbsToThis.find((entry) => entry.key === key)?.prefabItem;
    if (!key || !prefab) return undefined;
    if (!cellNameByKey[key]) Log.e(this._TAG, "no cell class for", key);
    const node = this.nodePools.get(key)?.pop() ?? GF.instantiate(prefab);
    if (node.parent !== this.content) this.content.addChild(node);
    node.x = 0;
    GF.addScriptComponent<ChatTypeBase>(node, cellNameByKey[key]).initData(this.channel, before, message);
    return node;
  }

  private recycleItem(item: ChatItemRecord) {
    const { node, data } = item;
    item.node = undefined;
    if (!node?.isValid || !data.key) return;
    node.x = OFFSCREEN_X;
    this.nodePools.set(data.key, [...(this.nodePools.get(data.key) ?? []), node]);
  }

  // Layout

  private get contentBottom() {
    const last = this.items.at(-1);
    return last ? getBottom(last) : 0;
  }

  private updateLayout(index: number) {
    this.layoutItems(index);
    this.resizeContent();
    this.start_index = this.stop_index = -1;
  }

  private layoutItems(index: number) {
    for (let slot = index; slot < this.items.length; slot++) {
      const before = this.items[slot - 1];
      this.items[slot].y = before ? getBottom(before) - this.gap_y : 0;
    }
  }

  private resizeContent() {
    this.content.height = Math.max(this.viewport.height, -this.contentBottom);
  }

  /** Keeps visible messages in place after older ones were inserted above them. */
  private keepScrollOffset(added: number) {
    // Let a drag continue from the new position, but stop the mouse wheel, because its target has moved.
    if (this.scrView.isTouched) this.content.y += added;
    else this.scrView.scrollToOffset({ y: this.scrView.getScrollOffset().y + added });
    this.onScrolling();
  }

  private onViewportResize() {
    const wasAtEnd = this._isScrollEnd;
    this.resizeContent();
    this.start_index = this.stop_index = -1;
    if (wasAtEnd) this.jumpToEnd();
    // Update the visible messages a frame later, because the scroll view may move the messages after this
    // function.
    else this.scheduleOnce(this.onScrolling);
  }

  // Scrolling

  onScrolling() {
    const { items } = this;
    if (items.length === 0 || this.isPopMenuShowing()) return;
    const { height } = this.viewport;
    const top = Math.max(
      0,
      Math.min(this.scrView.getScrollOffset().y + TOLERANCE, this.content.height - height),
    );
    const firstIndex = items.findIndex((item) => getBottom(item) <= -top);
    const lastIndex = items.findLastIndex((item) => item.y >= -top - height);
    // Check both ends: with a tall message, one of them can stay the same while the other changes.
    if (firstIndex !== this.start_index || lastIndex !== this.stop_index) {
      this.start_index = firstIndex;
      this.stop_index = lastIndex;
      this.renderItems();
    }
    this._isScrollEnd = lastIndex >= items.length - END_MESSAGE_COUNT;
    if (this._isScrollEnd) this.showScrollToEnd(false);
    const { start, end, default: between } = ScrollState;
    this._scrollStateListener?.(firstIndex === 0 ? start : this._isScrollEnd ? end : between);
  }

  private renderItems() {
    const { items, start_index: first, stop_index: last } = this;
    for (const [index, item] of items.entries())
      if (index < first || index > last + 1) this.recycleItem(item);
    for (let index = Math.max(0, first); index <= last + 1 && index < items.length; index++) {
      const item = items[index];
      item.node ??= this.spawnNode(item.data, items[index - 1]?.data);
      item.node?.setPosition(item.x, item.y);
    }
  }

  private jumpToEnd() {
    this.scrView.scrollToBottom();
    this.onScrolling();
  }

  scrollToEnd(duration: unknown = 1) {
    this.scrView.scrollToBottom(typeof duration === "number" ? duration : 1);
  }

  isScrollEnd() {
    return this._isScrollEnd;
  }

  /** Shows the hint that there are new messages below. */
  showScrollToEnd(isShown: boolean) {
    this.newMsgNode.active = isShown;
  }

  setScrollStateListener(listener: (state: ScrollState) => void) {
    this._scrollStateListener = listener;
  }

  @ccg("new_msg")
  onClickMsg() {
    this.showScrollToEnd(false);
    this.scheduleOnce(() => this.scrollToEnd());
  }

  // Menu

  showMenu(record?: MenuRecord) {
    if (!record) return this.hideMenu();
    if (!ChatMgr.isMsgSupportMenu(record.message)) return;
    const [shownMenu, hidden] = record.isSelf
      ? [this.menuMineNode, this.menuOthersNode]
      : [this.menuOthersNode, this.menuMineNode];
    hidden.node.active = false;
    shownMenu.node.active = true;
    shownMenu.node.setPosition(
      record.x,
      Math.min(record.y, this.viewport.height / 2 - shownMenu.node.height),
    );
    shownMenu.initData(record);
    this.scrView.locked = true;
  }

  hideMenu() {
    if (!this.isPopMenuShowing()) return;
    this.menuMineNode.node.active = false;
    this.menuOthersNode.node.active = false;
    this.scrView.locked = false;
    // Draw the messages that arrived while the menu was open.
    this.onScrolling();
  }

  isPopMenuShowing() {
    return this.menuMineNode.node.active || this.menuOthersNode.node.active;
  }

  private onTouchEnd({ target }: TouchEvent) {
    // Ignore taps on the menu, because its buttons close it themselves.
    const isInMenu = [this.menuMineNode, this.menuOthersNode].some(
      ({ node }) => node === target || node.isAncestorOf(target),
    );
    if (!isInMenu) this.hideMenu();
  }
}
