import { type ComponentName, component } from "#engine/component";
import type { Node } from "#engine/node";
import type { TouchEvent } from "#engine/touch";
import type { Label } from "#engine/widgets/label";
import { Layout } from "#engine/widgets/layout";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BindType } from "#scripts/client_core/binding/obs_enum";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { ErrorModules } from "#scripts/client_core/reports/error_module";
import { Log } from "#scripts/client_core/reports/log";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { showBadge } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { ClubButton } from "#scripts/commons/windows/club_button";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { stretchPanel } from "#scripts/global/widgets/stretch_panel";
import { openWindow } from "#scripts/global/windows/open_window";
import { openCustomerService } from "#scripts/launch/set_up_service_window";
import { changeAccount, linkAccount } from "./change_account";
import { openAfterPress } from "./open_after_press";
import { getShownPlayerId, showIdentity } from "./player_identity";
import { openPrivacyDocument } from "./privacy_link";
import { type SettingName, settingSwitches } from "./setting_switches";
import { controlSwitches, getControlVisibility } from "./shown_controls";

const TOP_PATH = "windowNode.top_content";
const SWITCHES_PATH = "windowNode.btn_content";
const MENU_PATH = "windowNode.menu";

/** Number of taps on the error line that have no effect. The next one shows the errors. */
const IGNORED_ERROR_TAPS = 20;

/** All settings, and the buttons that lead to the account and to help. */
@component("set_up_window")
export class SetUpWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/set_up/set_up_window";

  override mask = 204;
  override displayType = DisplayType.FullCover;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg(TOP_PATH) identity: Node;
  @ncg(`${TOP_PATH}.redpoint`) redpoint: Node;
  @ncg(SWITCHES_PATH) rowList: Node;
  @ncg(MENU_PATH) menu: Node;
  @ncg(`${MENU_PATH}.community`) community: Node;
  @ncg(`${MENU_PATH}.change.channel`) channels: Node;
  @ncg("windowNode.version:lab") version: Label;
  @ncg("windowNode.error.count:lab") errorCountLabel: Label;
  private clubButton: ClubButton;
  private errorTaps = 0;

  override onLoad() {
    super.onLoad();
    showBadge(this.redpoint, RedDotKey.SetUpHead);
    this.clubButton = new ClubButton(this.community);
    Notifier.listen(GameEventType.UPDATE_USER_HEAD, this.onUserChanged, this);
    Notifier.listen(GameEventType.SETUP_SHOW_GAMECLUB, () => this.clubButton.show(), this);
    Notifier.listen(GameEventType.SETUP_HIDE_GAMECLUB, () => this.clubButton.hide(), this);
    Notifier.listen(GameEventType.VIP_STATE_CHANGE, this.showControls, this);
    Notifier.listen(GameEventType.GAME_DATA_PERSIST, this.showSwitches, this);
    // Update the controls, because the operators may change these settings while the window is open.
    for (const key of controlSwitches) this.bindData(SystemInfo, key, this.showControls, BindType.Retain);
    this.bindData(UserInfo, "snsId", this.showControls, BindType.Retain);
  }

  override onDestroy() {
    super.onDestroy();
    this.clubButton.destroy();
  }

  override onShow() {
    this.showSwitches();
    this.showIdentity();
    this.showControls();
    this.showChannel();
    this.showVersion();
    getFeature("gamedata_vip").reqVip();
  }

  override onShowFinish() {
    this.clubButton.show();
  }

  override onClose() {
    this.clubButton.hide();
  }

  // Visible controls

  private showSwitches() {
    for (const name of Object.keys(settingSwitches) as SettingName[]) this.showSwitch(name);
  }

  private showSwitch(name: SettingName) {
    const isOn = settingSwitches[name].isOn();
    const [off, on] = ["off", "on"].map((state) => this.rowList.find(`${name}.${state}`) as Node);
    on.active = isOn;
    off.active = !isOn;
  }

  private showIdentity() {
    showIdentity(this.identity, () => this.onClickHead());
  }

  private onUserChanged() {
    this.showIdentity();
    // The chat server keeps its own copy of the name and avatar.
    getFeature("ChatMgr").updateUserInfo();
  }

  private showControls() {
    const panel = this.windowNode as Node;
    for (const [path, isShown] of Object.entries(getControlVisibility()))
      (panel.find(path) as Node).active = Boolean(isShown);
    this.stretch(this.rowList, 2);
    this.stretch(this.menu, 4);
  }

  /** Fits the panel to the visible controls, so that hidden ones leave no gap. */
  private stretch(group: Node, columns: number) {
    const rows = Math.ceil(group.children.filter((control) => control.active).length / columns);
    const spacing = Number(group.getComponent(Layout)?.spacing);
    stretchPanel(this.windowNode as Node, group, rows * (group.children[0].height + spacing) - spacing);
  }

  private showChannel() {
    const { loginChannelTypeS: channel } = UserInfo;
    for (const icon of this.channels.children) icon.active = icon.name === channel;
    const isKnown = this.channels.children.some((icon) => icon.active);
    if (!isKnown) Log.e("set_up", "loginChannelTypeS is unenable : ", channel);
  }

  private showVersion() {
    this.version.text = `${SystemInfo.version}-${SystemInfo.svnVersion || 0}`;
    const count = ErrorModules.getErrorCount();
    this.errorCountLabel.text = count > 0 ? `error:${count}` : "";
  }

  // Click handlers

  @ccg(
    Object.keys(settingSwitches).flatMap((name) =>
      ["on", "off"].map((state) => ({ node: `${SWITCHES_PATH}.${name}.${state}`, customEventData: name })),
    ),
  )
  onClickSwitch(_touch: TouchEvent, name: SettingName) {
    settingSwitches[name].toggle();
    this.showSwitch(name);
  }

  private onClickHead() {
    if (SystemInfo.decorateOpen) openWindow("decorate_window");
  }

  @ccg(`${TOP_PATH}.rename`)
  onClickRename() {
    openWindow("change_name_window");
  }

  @ccg(`${TOP_PATH}.copy`)
  onClickCopy() {
    core.Device.setClipboardData({ data: String(getShownPlayerId()) });
  }

  @ccg([`${MENU_PATH}.service`, `${MENU_PATH}.oversea_service`])
  onClickService() {
    openCustomerService();
  }

  @ccg([
    { node: `${MENU_PATH}.notifications`, customEventData: "subscribe_window" },
    { node: `${MENU_PATH}.vip_service`, customEventData: "vip_window" },
    { node: `${MENU_PATH}.cdkey`, customEventData: "cd_key_window" },
    { node: `${MENU_PATH}.language`, customEventData: "choose_language_window" },
  ])
  onClickWindow(_touch: TouchEvent, name: ComponentName) {
    openWindow(name);
  }

  @ccg(`${MENU_PATH}.server`)
  onClickServer() {
    if (SystemInfo.multiServerOpen) openAfterPress("server_main_window");
    else GF.showTip("i18n_970");
  }

  @ccg(`${MENU_PATH}.bind`)
  onClickBind() {
    linkAccount();
  }

  @ccg(`${MENU_PATH}.change`)
  onClickChange() {
    changeAccount();
  }

  @ccg(`${MENU_PATH}.logout`)
  onClickLogout() {
    core.SDK.logoutAccount();
  }

  @ccg(`${MENU_PATH}.logoff`)
  onClickLogoff() {
    core.SDK.logoff();
  }

  @ccg(
    ["terms", "privacy", "children"].map((name, document) => ({
      node: `windowNode.privacy.${name}`,
      customEventData: document,
    })),
  )
  onClickPrivacy(_touch: TouchEvent, document: number) {
    openPrivacyDocument(document);
  }

  /** Shows the recorded errors after many taps, for people who help a player with a problem. */
  @ccg("windowNode.error")
  onClickErrors() {
    if (ErrorModules.getErrorCount() === 0 || ++this.errorTaps <= IGNORED_ERROR_TAPS) return;
    this.errorTaps = 0;
    openWindow("debug_error_window");
  }

  @ccg("windowNode.close")
  onClickClose() {
    this.close();
  }
}
