import { clock } from "#engine/clock";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GF } from "#scripts/global/definitions/global_functions";
import { confirmThen } from "#scripts/global/windows/confirm_then";
import { openWindow } from "#scripts/global/windows/open_window";

/** Links a guest's account to a way to sign in, so that it can be opened on another phone. */
export function linkAccount() {
  const callback = (channel: string) =>
    core.SDK.bindAccount({ channel, success: () => GF.showTip("i18n_12192") });
  openWindow("account_channel_select_window", {
    view: " 绑定账号 ",
    title: "i18n_12183",
    channels: SystemInfo.bindChannels,
    callback,
  });
}

/** Leaves this account. Guests are first asked whether to link it, because only this browser remembers them. */
export function changeAccount() {
  if (UserInfo.snsId) return confirmChange();
  const btns = [
    { content: "i18n_136", callback: confirmChange },
    { content: "i18n_176", callback: linkAccount },
  ];
  GF.msgBox({ title: "i18n_9801", content: "i18n_13972", btns });
}

function confirmChange() {
  confirmThen("i18n_12190", logOut, "i18n_12184");
}

/** Logs out. The login reads the stored account once, to offer a choice of accounts and a way back. */
function logOut() {
  const { channel } = SystemInfo;
  const account = { channel, time: clock.now(), token: UserInfo.token };
  core.Storage.setSecret(`changeAccount_${channel}_flag`, JSON.stringify(account));
  core.SDK.logoutAccount();
}
