import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { showBadge } from "#scripts/commons/badges/badges";
import { type BannerEntry, callHandler } from "#scripts/commons/events/act_client_config";
import { ActivityTimeState, ActTimeType } from "#scripts/global/definitions/game_enums";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { openNamedWindow, openWindow } from "#scripts/global/windows/open_window";
import { sendMessage } from "#scripts/protocol/send_message";

const IMAGE_FOLDER = "images/hall/activity/bannerlist/";
/** Value of `Jump` for a banner that opens no window. */
const NO_WINDOW = "hide";
const ENTER_TEXT = "i18n_339";
const OFF_SEASON_TEXT = "i18n_760";

/** The banner of an event. */
@component("banner_list_item_common")
export class BannerListItemCommon extends BaseComponent {
  static readonly resPath = "prefab/hall/activity/banner_list/banner_item_common";

  @ncg("banner:spr") banner: Sprite;
  @ncg("bannerTitle:lab") title: Label;
  @ncg("bannerDes:lab") descriptionLabel: Label;
  @ncg("time") time: Node;
  @ncg("time.txt:lab") timeText: Label;
  @ncg({ path: "goto:but", type: "Node" }) gotoButton: Node;
  @ncg("goto:but.redpoint") redpoint: Node;
  @ncg("goto:but.face.txt:lab") gotoText: Label;
  @ncg({ path: "help:but", type: "Node" }) helpButton: Node;
  private entry: BannerEntry | undefined = undefined;

  override onLoad() {
    super.onLoad();
    this.schedule(this.showTime, 1);
  }

  /** Shows the banner of an event. Called by the cells of lists. */
  initData(entry: BannerEntry) {
    this.initItem(entry);
  }

  initItem(entry: BannerEntry) {
    this.entry = entry;
    this.helpButton.active = Boolean(getHelpTopic(entry));
    this.descriptionLabel.text = entry.getDescFun ? callHandler(entry.getDescFun) : entry.Content;
    this.gotoButton.active = entry.Jump !== NO_WINDOW;
    this.gotoText.text = entry.ButText || ENTER_TEXT;
    this.title.text = entry.Name;
    this.showImage(entry.BannerCDN);
    const { ID, red_dot_key, red_dot_key_cb } = entry;
    showBadge(this.redpoint, red_dot_key ?? (red_dot_key_cb && callHandler(red_dot_key_cb, ID)));
    this.showTime();
  }

  getId() {
    return this.entry?.ID;
  }

  getGotoNode() {
    return this.gotoButton;
  }

  @ccg("goto:but")
  onClickGoto() {
    const { entry } = this;
    if (!entry) return;
    sendMessage("Refresh_Activity_Data", { ActId: entry.ID });
    if (!entry.Jump || entry.Jump === NO_WINDOW) {
      if (entry.jump_cb) callHandler(entry.jump_cb, { cfg: entry });
      return;
    }
    // Stop if the event has ended since the list was created.
    if (!callHandler(entry.show_cb, entry.ID, entry)) return;
    openNamedWindow(entry.Jump, entry);
    ViewFactory.closeWindow("banner_list_window");
  }

  @ccg("help:but")
  onClickHelp() {
    openWindow("welfares_help_window", { title: "i18n_281", name: this.entry && getHelpTopic(this.entry) });
  }

  private showImage(address: string) {
    GF.setSpriteFrame(this.banner, undefined);
    // The table has the web address of an image, or the name of one in the game's folder.
    if (Util.isUrl(address)) void GF.loadImg(address, this.banner);
    else if (address) GF.setTexture(this.banner, IMAGE_FOLDER + address);
  }

  private showTime() {
    if (!this.entry) return;
    const { ID, time_cb, ButText } = this.entry;
    const time = time_cb && callHandler(time_cb, ID);
    const { leftTimeStr = "", state } = time?.getTimeCmpInfo() ?? {};
    // Hide the countdown of events that are always on.
    this.time.active = leftTimeStr !== "";
    if (!time) return;
    this.timeText.text = leftTimeStr;
    const isResting =
      time.timeType === ActTimeType.BEGIN_DURATION_LOOP && state === ActivityTimeState.looprest;
    this.gotoText.text = isResting ? OFF_SEASON_TEXT : ButText || ENTER_TEXT;
  }
}

/** Returns the event's help topic. The New Server Race has none. */
const getHelpTopic = (entry: BannerEntry) => ("HelpName" in entry ? entry.HelpName : "");
