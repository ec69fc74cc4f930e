import { component } from "#engine/component";
import { ccg } from "#scripts/client_core/binding/node_decorator";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { emChatChannel } from "#scripts/commons/chat/im_models";
import { GF } from "#scripts/global/definitions/global_functions";

const { None, World, Guild } = emChatChannel;

const CLOSED_TEXTS: Partial<Record<emChatChannel, string>> = {
  [None]: "i18n_151",
  [World]: "i18n_11179",
  [Guild]: "i18n_149",
};

const callOptions = { success: () => GF.showTip("i18n_13175") };

/** Lets the player call their guild or the whole world for help against their liege. */
@component("terriory_chat_chanel_window")
export class TerritoryBattleReportWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/territory/terriory_chat_chanel_window";

  override mask = 204;
  override animType = AnimationType.Scale;

  @ccg("windowNode.layout.chanel0.btn_yellow")
  onClickGuild() {
    if (canCall(Guild)) getFeature("ChatMgr").sendToGuildBBQSOS(callOptions);
  }

  @ccg("windowNode.layout.chanel1.btn_yellow")
  onClickWorld() {
    if (canCall(World)) getFeature("ChatMgr").sendToWorldBBQSOS(callOptions);
  }

  @ccg("windowNode.btn_close")
  onClickClose() {
    this.close();
  }
}

/** Whether the player can call for help in this channel. If not, shows why. */
function canCall(channel: emChatChannel) {
  const findRefusal = () => {
    if (!getFeature("ChatMgr").canSpeakChannel(channel)) return CLOSED_TEXTS[channel];
    if (getFeature("ChatMgr").getTimeLimit(channel) > 0) return "i18n_1029";
    // This check shows the reason itself.
    if (getFeature("ChatMgr").checkChargeLock()) return "";
    return getFeature("ChatMgr").getCountLimit(channel) <= 0 ? "i18n_1173" : undefined;
  };
  const tip = findRefusal();
  if (tip) GF.showTip(tip);
  return tip === undefined;
}
