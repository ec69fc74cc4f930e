import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { ScrollView } from "#engine/widgets/scroll_view";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { type DebugEntry, DebugList } from "#scripts/client_core/debug/debug_list";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { PopUp } from "#scripts/global/windows/pop_up";
import "./debug_events";
import { DebugItem, getTitle } from "./debug_item";

/** Distance from one line of the menu to the next. */
const LINE_STEP = 60;
const FIRST_LINE_TOP = 25;

interface MenuPage {
  title: string;
  list: DebugEntry[];
}

function getDeviceText() {
  const { cdnRoot, clientId, version, loginUrl, webSocketUrl, svnVersion } = SystemInfo;
  return [
    `userId: ${UserInfo.userId}`,
    `cdnRoot:${cdnRoot}`,
    `clientId: ${clientId}`,
    `version: ${version}`,
    `loginUrl: ${loginUrl}`,
    `webSocket: ${webSocketUrl}`,
    `framerate: ${core.Device.getDesignFrameRate() || 60}`,
    `设备性能等级: ${UserInfo.benchmarkLevel}`,
    `snsAppVer: ${UserInfo.snsAppVer}`,
    `model: ${UserInfo.model}`,
    `system: ${UserInfo.system}`,
    `svnVersion: ${svnVersion}`,
  ].join("\n\n");
}

/** The testers' menu on the left, and the results of its entries on the right. */
@component("debug_window")
export class DebugWindow extends PopUp {
  static readonly resPath = "debug/debug_window";

  override animType = AnimationType.ScreenBottomInto;

  @ncg("window.menu:scroll") menu: ScrollView;
  @ncg("window.menu:scroll.view.content") rowList: Node;
  @ncg("window.menu:scroll.view.content.item") template: Node;
  @ncg("window.display:scroll") display: ScrollView;
  @ncg("window.display:scroll.view.text:lab") text: Label;
  private path: MenuPage[] = [];
  private items: DebugItem[] = [];

  override onLoad() {
    super.onLoad();
    this.text.notI18n$ = true;
    this.template.active = false;
    Notifier.listen(FrameEvent.UPDATE_DEBUG_WINDOW_RIGHT, this.showText, this);
  }

  override onEnable() {
    super.onEnable();
    this.showText(getDeviceText());
    this.path = [{ title: "主菜单", list: DebugList }];
    this.showPage();
  }

  @ccg("window.copy:but")
  onClickCopy() {
    core.Device.setClipboardData({ data: this.text.text, success: () => UIUtils.showTip("复制成功") });
  }

  private showText(text: string) {
    this.text.text = text;
    this.display.scrollToTop();
  }

  private showPage() {
    const { list } = this.path[this.path.length - 1];
    const entries = this.path.length > 1 ? [this.createBackEntry(), ...list] : list;
    for (const item of this.items) item.node.active = false;
    for (const [index, entry] of entries.entries()) {
      this.items[index] ??= this.createItem();
      this.items[index].node.active = true;
      this.items[index].showEntry(entry, index, -FIRST_LINE_TOP - index * LINE_STEP);
    }
    this.rowList.height = entries.length * LINE_STEP;
    this.menu.scrollToTop();
  }

  private createBackEntry(): DebugEntry {
    const title = `【返回】${this.path.map((level) => `/${level.title}`).join("")}`;
    const callfunc = () => {
      this.path.pop();
      this.showPage();
    };
    return { title, callfunc };
  }

  private createItem() {
    const item = UIUtils.addScriptComponent(UIUtils.instantiate(this.template), DebugItem);
    this.rowList.addChild(item.node);
    item.onTap(this.run, this);
    return item;
  }

  private run(entry: DebugEntry, item: DebugItem) {
    if (entry.callfunc) {
      const result = entry.callfunc(item);
      if (typeof result === "string") this.showText(result);
    } else if (entry.list) {
      this.path.push({ title: getTitle(entry), list: entry.list });
      this.showPage();
    }
  }
}
