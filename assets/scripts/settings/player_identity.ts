import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { Util } from "#scripts/global/definitions/util";
import { CommonHead } from "#scripts/global/widgets/common_head";
import { setNameText } from "#scripts/global/widgets/name_text";

/** Channels in which players see their public ID, which may differ from their player ID. */
const PUBLIC_ID_CHANNELS = ["hwGoogle", "apple"];

/** Returns the ID by which the support team finds the player. */
export function getShownPlayerId() {
  return PUBLIC_ID_CHANNELS.includes(SystemInfo.channel ?? "") ? UserInfo.OxPlayerUid : UserInfo.playerId;
}

function getRegionText() {
  const city = core.SDK.ipLocInfo.city || core.I18N.getCfgString("i18n_968");
  // Insert the city here instead of as a text parameter, which would end at a comma in the city's name.
  return core.I18N.getCfgString("i18n_969").replace("%s", () => city);
}

/** Shows the player's name, ID and power, and their server and region. */
export function showIdentity(board: Node, clickHead: () => void) {
  const { ServerId, StringPropMgr } = GameDataPlayer.getGamePlayer();
  const texts = {
    "id:lab": getShownPlayerId() ?? "",
    "place.server:lab": `i18n_956(${ServerId})`,
    "place.region:lab": getRegionText(),
    "power:lab": Util.formatNumber(GameDataPlayer.getFP()),
  };
  for (const [path, text] of Object.entries(texts)) {
    const label = board.find(path)?.getComponent<Label>("Label");
    if (label) label.text = `${text}`;
  }
  const name = board.find("name:lab")?.getComponent<Label>("Label");
  if (name) setNameText(name, StringPropMgr.nick || UserInfo.userName);
  const parent = board.getChildByName("head") as Node;
  CommonHead.createHead({
    url: UserInfo.avatarUrl,
    urlFrame: Number(UserInfo.userHeadFrame) || undefined,
    parent,
    scale: parent.width / 100,
    clickCb: clickHead,
  });
}
