import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ServerTime } from "#scripts/client_core/time/server_time";
import type { GameEntity } from "#scripts/entity/game_entity";
import { ButtonEventInterface, showRefusal } from "#scripts/game_data/button_event_behavior";
import { ConfigLoad } from "#scripts/game_data/config_load";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { formatLevel } from "#scripts/global/widgets/short_texts";
import { openWindow } from "#scripts/global/windows/open_window";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { sendRequest } from "#scripts/protocol/send_request";
import { getBonusPercentage } from "../bonus_percentage";
import {
  blessings,
  findBlessing,
  hasPermanentBlessings,
  isBlessingActive,
  isFreeToday,
} from "./blessing_data";

type Blessing = InstanceType<typeof GameEntity.GameBlessItem>;
type Row = TableRow<"BlessingConfigData">;

/** Seconds that the bar takes to fill up before the next level is shown. */
const FILL_SECONDS = 0.4;

const getRow = ({ ID, Level }: Pick<Blessing, "ID" | "Level">) =>
  ConfigLoad.BlessingConfigData.getOne(100 * ID + Level);
const formatProgress = (exp: number, needed: number) => (exp >= needed ? "max" : `${exp}/${needed}`);

/** One blessing: its effect, the time left, and the buttons to get it again. */
@component("blessing_item")
export class BlessingItem extends BaseComponent {
  @ncg("active_bg") activeBg: Node;
  @ncg("icon:spr") icon: Sprite;
  @ncg("title:lab") title: Label;
  @ncg("desc:lab") desc: Label;
  @ncg("bonus:lab") bonusLabel: Label;
  @ncg("duration:lab") duration: Label;
  @ncg("tag.level:lab") level: Label;
  @ncg({ path: "bar", type: "ProgressBar" }) bar: ProgressBar;
  @ncg("bar.exp:lab") exp: Label;
  @ncg("time") timeBox: Node;
  @ncg("time.time:lab") time: Label;
  @ncg({ path: "free:but", type: "Node" }) freeButton: Node;
  @ncg({ path: "ad:but", type: "Node" }) adButton: Node;
  @ncg("ad:but.face.video") video: Node;
  private placement = 0;
  private id = 0;
  /** Level shown in the cell. The bar is animated when the record has a higher one. */
  private shownLevel = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.BLESSING_BUFF_STATE, this.refreshUI, this);
    Notifier.listen(FrameEvent.TIME_HOURLY, this.refreshUI, this);
  }

  init(placement: number, { blessInfo, blessCfg }: { blessInfo: Blessing; blessCfg: Row }) {
    this.placement = placement;
    this.id = blessInfo.ID;
    this.shownLevel = blessInfo.Level;
    GF.setTexture(this.icon, blessings.find((blessing) => blessing.placement === placement)?.icon ?? "");
    this.video.active = !ButtonEventInterface.bActivitedFreeAD();
    this.title.text = blessCfg.Name;
    this.desc.text = blessCfg.Description;
    this.duration.text = `i18n_735(${Math.floor(blessCfg.Duration)})`;
    this.refreshUI();
  }

  refreshUI() {
    if (!this.id) return;
    if (hasPermanentBlessings()) return this.autoShow();
    this.showClaims();
    this.updateShowInfo();
    this.leftTimeUpdate();
  }

  updateShowInfo() {
    const blessing = findBlessing(this.id);
    const row = blessing && getRow(blessing);
    if (!row) return;
    this.bonusLabel.text = getBonusPercentage(row.Attribute);
    tweens.stopTarget(this.bar);
    const showState = () => {
      this.shownLevel = blessing.Level;
      this.level.text = formatLevel(blessing.Level);
      this.exp.text = formatProgress(blessing.Exp, row.Count);
      this.bar.progress = row.Count > 0 ? Math.min(1, blessing.Exp / row.Count) : 1;
    };
    if (blessing.Level <= this.shownLevel) return showState();
    const oldCount = getRow({ ID: this.id, Level: this.shownLevel })?.Count ?? 0;
    this.exp.text = oldCount > 0 ? `${oldCount}/${oldCount}` : "max";
    tween(this.bar).to(FILL_SECONDS, { progress: 1 }).call(showState).start();
  }

  /** Shows the layout for players with permanent blessings. */
  autoShow() {
    this.unschedule(this.leftTimeUpdate);
    this.timeBox.active = this.freeButton.active = this.adButton.active = false;
    this.activeBg.active = true;
    this.duration.text = "";
    this.updateShowInfo();
  }

  leftTimeUpdate() {
    this.unschedule(this.leftTimeUpdate);
    const secondsLeft = (findBlessing(this.id)?.ExpireTime ?? 0) - ServerTime.getServerTime();
    this.time.text = this.timeFormat(secondsLeft);
    if (secondsLeft > 0) return this.scheduleOnce(this.leftTimeUpdate, 1);
    // Update the buttons, because a new day may have begun while the blessing was active.
    this.showClaims();
  }

  timeFormat(seconds: number) {
    if (seconds <= 0) return "";
    return seconds >= 60 ? `i18n_735(${Math.floor(seconds / 60)})` : `i18n_746(${Math.floor(seconds)})`;
  }

  @ccg("free:but")
  onClickFreeBlessing() {
    void this.claim(() => sendRequest("ADSGetReward", { ADSType: this.placement, argument_1: 0 }));
  }

  @ccg("ad:but")
  onClickBlessing() {
    if (!ButtonEventInterface.bActivitedFreeAD())
      return openWindow("blessing_ad_window", { funId: this.placement, id: this.id });
    void this.claim(() => ButtonEventInterface.btnClickEvent(this.placement));
  }

  private showClaims() {
    const blessing = findBlessing(this.id);
    const isCurrent = isBlessingActive(this.id);
    // A blessing that was never claimed is free, too.
    const isFresh = blessing?.Level === 1 && blessing.Exp === 0;
    this.freeButton.active = !isCurrent && (isFresh || isFreeToday(this.id));
    this.adButton.active = !isCurrent && !this.freeButton.active;
    this.timeBox.active = this.activeBg.active = isCurrent;
  }

  /** Ignores a second tap, because the server would refuse it. */
  private claim(sendClaim: () => Promise<unknown>) {
    return runExclusively(this, sendClaim).catch(showRefusal);
  }
}
