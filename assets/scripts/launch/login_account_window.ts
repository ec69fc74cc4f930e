import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { TouchEvent } from "#engine/touch";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { core } from "#scripts/client_core/modules/core_module";
import type { LoginMethod } from "#scripts/client_core/phone/account_operations";
import { Log } from "#scripts/client_core/reports/log";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { PopUp } from "#scripts/global/windows/pop_up";

const CHANNELS = ["apple", "google", "facebook", "guest"];

interface LoginChoice {
  callback?: (method: LoginMethod) => void;
  /** The account that the player wants to leave, as JSON. */
  changeAccount?: string;
}

/** Returns the token of an account, or "" if the account is unreadable. */
function parseToken(account = "") {
  try {
    return String(JSON.parse(account)?.token || "");
  } catch {
    return "";
  }
}

/** Lets the player choose how to sign in. */
@component("login_account_window")
export class LoginAccountWindow extends PopUp {
  static readonly resPath = "prefab/hall/platform/native/login_account_window";

  override animType = AnimationType.None;

  @ncg({ path: "window.close:but", type: "Node" }) closeButton: Node;
  @ncg("window.channels") channels: Node;
  /** Token to sign the player in again if they decide to keep the old account. */
  private token = "";

  override onShow({ changeAccount }: LoginChoice = {}) {
    const { loginChannels = [], autoTokenLogin, channel } = SystemInfo;
    for (const node of this.channels.children) node.active = loginChannels.includes(node.name.split(":")[0]);
    this.token = parseToken(changeAccount);
    this.closeButton.active = Boolean(this.token && Number(autoTokenLogin)) && channel !== "apple";
  }

  @ccg(
    CHANNELS.map((customEventData) => ({ node: `window.channels.${customEventData}:but`, customEventData })),
  )
  onClickChannel(_touch: TouchEvent, channel: LoginMethod) {
    Log.d(this._TAG, "login by", channel);
    (this.showParam as LoginChoice).callback?.(channel);
    this.close();
  }

  override onClickClose() {
    if (this.token) core.SDK.changeAccountCancleLog(this.token);
    this.close();
  }
}
