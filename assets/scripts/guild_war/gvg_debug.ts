import { regDebugList } from "#scripts/client_core/debug/debug_list";
import { getFeature } from "#scripts/client_core/modules/business";
import { GF } from "#scripts/global/definitions/global_functions";
import { ClientMessageHandle } from "#scripts/protocol/client_message_handle";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { GameDataGVG } from "./gamedata_gvg";

/** Sends a war command, which the server ignores unless it was started for developers. */
function sendToWar(phase: string, tip: string) {
  ClientMessageHandle.sendTcp(ClientProtocols.ClientGM, ["war", phase]);
  GF.showTip(tip);
}

function toggleEndlessWar() {
  GameDataGVG.GVG_DEBUG_MODEL = !GameDataGVG.GVG_DEBUG_MODEL;
  GF.showTip(GameDataGVG.GVG_DEBUG_MODEL ? "GVG调试模式已开启" : "GVG调试模式已关闭");
}

regDebugList(
  [
    { title: "gvg 开启新战场", callfunc: () => sendToWar("preview", "已发送") },
    { title: "gvg 结算", callfunc: () => sendToWar("gvgend", "已发送 结算") },
    { title: "GVG调试模式", callfunc: toggleEndlessWar },
    { title: "检查订阅", callfunc: () => getFeature("GuildManager").checkGVGSubscribe() },
  ],
  "gvg",
);
