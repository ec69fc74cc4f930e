import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { EditBox } from "#engine/widgets/edit_box";
import type { Label } from "#engine/widgets/label";
import type { NodeConfig } from "#scripts/client_core/binding/node_config";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { core } from "#scripts/client_core/modules/core_module";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import {
  createServerFieldEvents,
  restoreAccount,
  SERVER_KEY,
  storeAccount,
  toServerUrl,
} from "./test_server";

/** A simple login window for testers. It only asks for an account and a server. */
@component("debug_account_window")
export class DebugAccountWindow extends BaseWindow {
  static readonly resPath = "debug/debug_account_window";
  static readonly nodeConfig: NodeConfig = { editEvents: createServerFieldEvents("window.server:edi") };

  override mask = 204;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg("window.id:edi") idField: EditBox;
  @ncg("window.server:edi") serverField: EditBox;
  @ncg("window.login:but.face.version:lab") version: Label;

  override onShow() {
    this.idField.text = restoreAccount();
    this.serverField.text = core.Storage.getItem(SERVER_KEY, "");
    this.version.text = SystemInfo.getVersionInfo();
  }

  onServerTyped() {
    core.Storage.setItemToLocalStorage(SERVER_KEY, this.serverField.text);
  }

  @ccg("window.reset:but")
  onClickReset() {
    this.serverField.text = "";
    this.onServerTyped();
  }

  @ccg("window.login:but")
  onClickLogin() {
    SystemInfo.loginUrl = toServerUrl(this.serverField.text);
    storeAccount(this.idField.text);
    this.close();
  }
}
