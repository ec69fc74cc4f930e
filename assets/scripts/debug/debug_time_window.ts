import { component } from "#engine/component";
import type { EditBox } from "#engine/widgets/edit_box";
import type { Label } from "#engine/widgets/label";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { LocalTime } from "#scripts/client_core/time/local_time";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { Timestamp } from "#scripts/client_core/time/time_type";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { PopUp } from "#scripts/global/windows/pop_up";

const DATE_FORMAT = "YYYY-MM-DD hh:mm:ss";
/** Larger numbers are times in milliseconds, not in seconds. */
const MAX_TIME_IN_SECONDS = 1e12;

/** The interface that both clocks of the game share. */
interface Clock {
  getTime(): Timestamp;
  formatTime(format: string): string;
  TimeZoneID: number;
}

const getClockText = (clock: Clock) =>
  [
    `当前时间戳：${clock.getTime().sec} 秒`,
    `当前日期：${clock.formatTime(DATE_FORMAT)}`,
    `当前时区：${clock.TimeZoneID}`,
  ].join("\n");

/** Returns NaN for an empty field, which `Number` would read as 0. */
const parseNumber = ({ text }: EditBox) => (text.trim() === "" ? Number.NaN : Number(text));

/** Shows the clocks of the device and of the server, and converts between times and dates. */
@component("debug_time_window")
export class DebugTimeWindow extends PopUp {
  static readonly resPath = "debug/debug_time_window";

  override mask = BACKDROP_OPACITY;
  override animType = AnimationType.None;

  @ncg("window.local:lab") local: Label;
  @ncg("window.server:lab") server: Label;
  @ncg("window.stamp:edi") stamp: EditBox;
  @ncg("window.stampZone:edi") stampZone: EditBox;
  @ncg("window.stampDate:lab") stampDateLabel: Label;
  @ncg("window.date:edi") date: EditBox;
  @ncg("window.dateZone:edi") dateZone: EditBox;
  @ncg("window.dateStamp:lab") dateStampLabel: Label;

  override onShow() {
    this.setTimer(1, this.showClocks);
    this.stamp.text = ServerTime.getServerTime();
    this.date.text = ServerTime.formatTime(DATE_FORMAT);
    this.stampZone.text = this.dateZone.text = String(ServerTime.TimeZoneID);
  }

  @ccg("window.toDate:but")
  onClickToDate() {
    const time = parseNumber(this.stamp);
    const zone = parseNumber(this.stampZone);
    if (Number.isNaN(time) || Number.isNaN(zone)) return;
    const instant = time > MAX_TIME_IN_SECONDS ? Timestamp.createWithMS(time) : Timestamp.createWithS(time);
    this.stampDateLabel.text = TimeUtils.formatDate(DATE_FORMAT, TimeUtils.getDate(instant, zone));
  }

  @ccg("window.toStamp:but")
  onClickToStamp() {
    const zone = parseNumber(this.dateZone);
    if (!Number.isNaN(zone))
      this.dateStampLabel.text = TimeUtils.getTimeStampByDateStr(this.date.text, zone).sec;
  }

  private showClocks() {
    this.local.text = getClockText(LocalTime);
    this.server.text = getClockText(ServerTime);
  }
}
