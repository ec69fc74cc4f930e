import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";

/** Offers to bind the account, because a paying player could lose purchases with a guest account. */
export function offerBinding() {
  GF.showModal({
    title: "i18n_3",
    content: "i18n_13427",
    confirmText: "i18n_176",
    showCancel: true,
    cancelText: "i18n_136",
    success: ({ cancel }: { cancel?: boolean }) => {
      if (!cancel)
        openWindow("account_channel_select_window", { ...getChannelOptions(), callback: bindAccount });
    },
  });
}

const getChannelOptions = () => ({
  view: " bind account ",
  title: "i18n_12183",
  channels: SystemInfo.bindChannels,
});

function bindAccount(channel: string) {
  core.SDK.bindAccount({ channel, success: () => GF.showTip("i18n_12192") });
}
