import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { EditBox } from "#engine/widgets/edit_box";
import type { Label } from "#engine/widgets/label";
import type { ToggleContainer } from "#engine/widgets/toggle_container";
import type { NodeConfig } from "#scripts/client_core/binding/node_config";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { core } from "#scripts/client_core/modules/core_module";
import { PlatformEnum } from "#scripts/client_core/modules/enums";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import "#scripts/client_core/settings/remote_config";
import { AnimationType, UIZorderType } from "#scripts/client_core/screens/ui_enum";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import {
  createServerFieldEvents,
  restoreAccount,
  SERVER_KEY,
  storeAccount,
  toServerUrl,
} from "./test_server";

const USER_KEY = "LOCAL_SNS_LOGIN_SUPER_ID";

/** How the tester logs in. */
enum Mode {
  Usual = 0,
  /** The tester enters any user ID and the testers' password. */
  Pass = 1,
  /** The tester enters any user ID. No account service is used. */
  Account = 2,
}

/**
 * Names of the remote configurations that testers can choose. "" stands for the one that fits the game's
 * version.
 */
const CONFIG_ROUTES = ["", "v.online", "v.test", "v.sim", "v.review"];

const devices = [
  { platform: "android", system: "android 10.10" },
  { platform: "iOS", system: "iOS 10.10" },
];

const isWebTest = () => $platform === PlatformEnum.WebTest;

/** Lets testers choose a server and an account before the game requests its configuration. */
@component("debug_server_window")
export class DebugServerWindow extends BaseWindow {
  static readonly resPath = "debug/debug_server_window";
  static readonly nodeConfig: NodeConfig = { editEvents: createServerFieldEvents("window.usual.server:edi") };

  override mask = 204;
  override animType = AnimationType.ScreenBottomInto;
  override zOrder = UIZorderType.Top;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg({ path: "window.modes", type: "ToggleContainer" }) modes: ToggleContainer;
  @ncg({ path: "window.servers", type: "ToggleContainer" }) servers: ToggleContainer;
  @ncg({ list: "window.servers.Toggle[1-4].text:lab" }) serverLabels: Label[];
  @ncg({ path: "window.systems", type: "ToggleContainer" }) systems: ToggleContainer;
  @ncg("window.clients") clients: Node;
  @ncg("window.codes") codes: Node;
  @ncg("window.usual") usualFields: Node;
  @ncg("window.usual.server:edi") serverField: EditBox;
  @ncg("window.usual.id:edi") idField: EditBox;
  @ncg("window.pass") passFields: Node;
  @ncg("window.pass.user:edi") userField: EditBox;
  @ncg("window.pass.password:edi") passwordField: EditBox;
  @ncg("window.login:but.face.version:lab") version: Label;
  private urls: string[] = [];
  private ownServer = "";

  override onShow() {
    const { Storage } = core;
    this.idField.text = restoreAccount();
    if (core.Frame.IsQQPlatform()) this.idField.hint = "自定义platform:id";
    this.userField.text = Storage.getItem(USER_KEY, "");
    this.serverField.text = Storage.getItem(SERVER_KEY, "");
    this.ownServer = toServerUrl(this.serverField.text);
    this.version.text = SystemInfo.getVersionInfo();
    this.codes.active = false;
    this.clients.active = isWebTest();
    this.modes.toggles[this.mode].setQuietly(true);
    this.showMode();
  }

  // Choices

  @ccg([0, 1, 2].map((mode) => ({ node: `window.modes.Toggle${mode + 1}`, customEventData: mode })))
  onClickMode(_touch: unknown, mode: Mode) {
    SystemInfo.isSuperLogin = mode === Mode.Pass;
    SystemInfo.isAccountLogin = mode === Mode.Account;
    this.showMode();
  }

  @ccg([0, 1, 2, 3].map((index) => ({ node: `window.servers.Toggle${index + 1}`, customEventData: index })))
  onClickServer(_touch: unknown, index: number) {
    SystemInfo.loginUrl = this.urls[index];
  }

  @ccg(
    CONFIG_ROUTES.map((route, index) => ({
      node: `window.routes.Toggle${index + 1}`,
      customEventData: route,
    })),
  )
  onClickRoute(_touch: unknown, route: string) {
    SystemInfo.setForceRouteConfig(route);
  }

  @ccg([0, 1].map((index) => ({ node: `window.codes.Toggle${index + 1}`, customEventData: index === 1 })))
  onClickCode(_touch: unknown, isTyped: boolean) {
    core.Frame.SNSLoginCodeDebug = isTyped;
  }

  @ccg(
    devices.map((device, index) => ({ node: `window.systems.Toggle${index + 1}`, customEventData: device })),
  )
  onClickSystem(_touch: unknown, device: (typeof devices)[number]) {
    if (isWebTest()) Object.assign(core.Device.testSystemInfo ?? {}, device);
  }

  /** Puts the typed server first in the list of servers. */
  onServerTyped() {
    core.Storage.setItemToLocalStorage(SERVER_KEY, this.serverField.text);
    this.ownServer = toServerUrl(this.serverField.text);
    this.urls[0] = this.ownServer;
    this.serverLabels[0].text = this.ownServer;
    if (this.servers.index === 0) SystemInfo.loginUrl = this.ownServer;
  }

  @ccg("window.usual.reset:but")
  onClickReset() {
    this.serverField.text = "";
    this.onServerTyped();
  }

  @ccg("window.login:but")
  onClickLogin() {
    if (this.mode === Mode.Usual) {
      SystemInfo.loginUrl = this.urls[Math.max(0, this.servers.index)];
      storeAccount(this.idField.text);
    } else this.readPassword();
    this.close();
  }

  private get mode() {
    if (SystemInfo.isAccountLogin) return Mode.Account;
    return SystemInfo.isSuperLogin ? Mode.Pass : Mode.Usual;
  }

  private showMode() {
    const { mode } = this;
    const { loginFZ, loginTs, loginOnline, debugLiveAccountUrl: live } = SystemInfo;
    this.urls =
      mode === Mode.Pass ? [loginOnline, live, live, live] : [this.ownServer, loginFZ, loginTs, loginOnline];
    for (const [index, url] of this.urls.entries()) this.serverLabels[index].text = url;
    if (DEBUG_MODEL) SystemInfo.loginUrl = this.urls[0];
    const chosen = this.urls.findIndex((url) => url.includes(SystemInfo.loginUrl));
    this.servers.toggles[Math.max(0, chosen)].setQuietly(true);
    this.usualFields.active = mode === Mode.Usual;
    this.passFields.active = mode !== Mode.Usual;
    this.passwordField.hint = mode === Mode.Account ? "输入账号即可" : "密码";
    this.systems.node.active = isWebTest() || mode === Mode.Usual;
  }

  /** Stores the user ID for the next visit. The password is only kept in memory. */
  private readPassword() {
    const userId = this.userField.text;
    const password =
      this.mode === Mode.Pass ? this.passwordField.text : (SystemInfo.superLogin?.password ?? "");
    SystemInfo.superLogin = { userId, password };
    core.Storage.setItem(USER_KEY, userId);
  }
}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    debug_server_window: { closeCallback(): void };
  }
}
