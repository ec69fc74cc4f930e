import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { EditBox } from "#engine/widgets/edit_box";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import type { AndSDK } from "#scripts/client_core/phone/and_sdk";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { GF } from "#scripts/global/definitions/global_functions";
import { PopUp } from "#scripts/global/windows/pop_up";

@regSysConfig("native_authenticate_window")
class AuthenticateSettings {
  /** Whether players may postpone entering their real name. */
  showAuthenticateClose: boolean | number | undefined = undefined;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends AuthenticateSettings {}
}

/** Asks for the player's real name where the law requires it. The account service checks the name. */
@component("native_authenticate_window")
export class NativeAuthenticateWindow extends PopUp {
  static readonly resPath = "prefab/hall/platform/native/native_authenticate_window";

  override animType = AnimationType.None;

  @ncg("window.explanation:lab") explanationLabel: Label;
  @ncg({ path: "window.name", type: "EditBox" }) nameBox: EditBox;
  @ncg({ path: "window.number", type: "EditBox" }) numberBox: EditBox;
  @ncg({ path: "window.close:but", type: "Node" }) closeButton: Node;

  override onLoad() {
    super.onLoad();
    // Only close the window, because the code that triggers this event also informs the player.
    Notifier.listen(FrameEvent.NATIVE_AUTHENTICATE_SUCCESS, () => this.close(), this);
  }

  override onShow({ content }: { content?: string } = {}) {
    for (const box of [this.nameBox, this.numberBox]) {
      box.notI18n$ = true;
      box.text = "";
    }
    if (content) this.explanationLabel.text = content;
    this.closeButton.active = Boolean(SystemInfo.showAuthenticateClose);
    (core.SDK as AndSDK)._showAuthenticate = true;
  }

  @ccg("window.verify:but")
  onClickVerify() {
    const number = this.numberBox.text;
    if (core.SDK.checkAuthenticationID(number)) core.SDK.setRealNameAuthentication(number, this.nameBox.text);
    else GF.msgBox({ title: "i18n_3", content: "i18n_12689", btns: [{ content: "i18n_176" }] });
  }

  override onClickClose() {
    Notifier.trigger(FrameEvent.SKIP_AUTHENTICATE, "");
    this.close();
  }

  override onClose() {
    (core.SDK as AndSDK)._showAuthenticate = false;
    core.Device.hideKeyboard();
  }
}
