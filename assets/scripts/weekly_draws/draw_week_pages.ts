import type { ComponentName } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { ActivityTimeState } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { closeEventWindows } from "#scripts/global/windows/close_event_windows";
import { openWindow } from "#scripts/global/windows/open_window";
import { sendRequest } from "#scripts/protocol/send_request";
import type { DrawWeekActivity } from "./draw_week_data";

/** Base of both pages of a summon week: a list, and the time left. */
export abstract class DrawWeekPage extends BaseView {
  @ncg({ path: "list", type: "common_table_view" }) list: CommonTableView;
  @ncg("time") timeNode: Node;
  @ncg("time.time:lab") time: Label;

  protected abstract readonly event: DrawWeekActivity;
  /** End of the event in seconds of server time; 0 if it isn't running. */
  private end = 0;

  protected abstract getEntries(): unknown[];

  override start() {
    super.start();
    this.readEnd();
    this.setTimer(1, this.showTime);
    // Wait for the first frame, because the page has no size before that.
    this.scheduleOnce(this.refresh);
  }

  override onEnable() {
    super.onEnable();
    this.refresh();
  }

  protected refresh() {
    if (this.node.activeInHierarchy) this.list.createCellListByData(this.getEntries(), true);
  }

  /** Called when no time is left. */
  protected onEnd() {}

  /**
   * Reads the end only once, because `getActTimeData` may return the time of another run or variant later.
   */
  private readEnd() {
    const time = this.event.getActTimeData()?.getTimeCmpInfo();
    const isRunning = time?.state === ActivityTimeState.running;
    this.end = isRunning ? ServerTime.getServerTime() + time.leftTime : 0;
  }

  private showTime() {
    const secondsLeft = this.end - ServerTime.getServerTime();
    this.timeNode.active = secondsLeft > 0;
    if (secondsLeft > 0) this.time.text = TimeUtils.getFormatTime(secondsLeft);
    else if (this.end > 0) {
      this.end = 0;
      this.onEnd();
    }
  }
}

/** The tasks of the current round. */
export abstract class DrawWeekTaskPage extends DrawWeekPage {
  @ncg("round") round: Node;
  @ncg("round.count:lab") roundCountLabel: Label;
  @ncg({ path: "test:but", type: "Node" }) testButton: Node;

  protected abstract readonly mainWindow: ComponentName;
  /** Page of the shop that sells the summons. */
  protected abstract readonly shopPage: number;
  protected abstract readonly testType: string;

  override onLoad() {
    super.onLoad();
    this.testButton.active = DEBUG_MODEL;
    Notifier.listen(this.event.taskListEvent, this.refresh, this);
    Notifier.listen(GameEventType.TASK_GETREWARD_UPDATE, this.refresh, this);
  }

  @ccg("help:but")
  onClickHelp() {
    openWindow("welfares_help_window", { name: this.event.freepos });
  }

  @ccg("go:but")
  onClickGo() {
    ViewFactory.closeWindow(this.mainWindow);
    Jump.to(JumpTarget.ShopView, { pages: this.shopPage });
  }

  /** Lets testers make progress without a summon. */
  @ccg("test:but")
  onClickTest() {
    if (DEBUG_MODEL) void sendRequest("TaskTest", { typeId: this.testType });
  }

  protected override getEntries() {
    const rounds = this.event.getTaskMaxCount();
    this.round.active = rounds > 1;
    this.roundCountLabel.text = `${this.event.getShowCount() + 1}/${rounds}`;
    return this.event.getTasks();
  }

  /**
   * Closes the event's windows. If this was the variant for new players, `getActTimeData` switches to the
   * normal one.
   */
  protected override onEnd() {
    closeEventWindows(this.mainWindow);
    this.event.getActTimeData();
  }
}

/** The shop of a summon week. The free pack comes first; once claimed, it comes after what is for sale. */
export abstract class DrawWeekStorePage extends DrawWeekPage {
  override onLoad() {
    super.onLoad();
    Notifier.listen(this.event.storeListEvent, this.refresh, this);
    Notifier.listen(GameEventType.GAME_DATA_SHOP, this.refresh, this);
  }

  protected override getEntries() {
    const gift = this.event.getStoreFreeItem();
    const freeEntries = gift ? [{ free: true, cfg: gift }] : [];
    const isFreeLeft = this.event.isStoreFreeRed();
    const products = this.event.getProducts().map((cfg) => ({ free: false, cfg }));
    const isLeft = ({ cfg }: (typeof products)[number]) => ShopData.canBuyProduct(cfg.productId, true);
    return [
      ...(isFreeLeft ? freeEntries : []),
      ...products.filter(isLeft),
      ...(isFreeLeft ? [] : freeEntries),
      ...products.filter((entry) => !isLeft(entry)),
    ];
  }
}
