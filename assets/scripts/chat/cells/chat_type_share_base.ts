import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { getFeature } from "#scripts/client_core/modules/business";
import { SystemLock } from "#scripts/game_data/systemLock";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { closeAllWindows, openNamedWindow } from "#scripts/global/windows/open_window";
import { readShare } from "#scripts/protocol/chat_contents";
import { ChatMgr } from "../gamedata_chat";
import { ChatTypeCardBase } from "./chat_type_card_base";

const TERRITORY_WINDOW = "territory_main_window";
const UNKNOWN_TEXT = "farm";

/** A feature that a player has shared, with a button that opens it. */
@component("chat_type_share_base")
export class ChatTypeShareBase extends ChatTypeCardBase {
  @ncg("content.goto") gotoNode: Node;
  @ncg({ path: "content.icon", type: "Sprite" }) shareIcon: Sprite;

  override setContent() {
    const { notice, itemId } = this;
    this.delContent(notice?.Desc ?? UNKNOWN_TEXT, false);
    this.showButton(
      this.gotoNode,
      notice !== undefined && SystemLock.isUnlock(notice.unlock),
      notice?.GotoWeb ?? "",
    );
    GF.setSpriteFrame(this.shareIcon, undefined);
    if (itemId) GF.setTexture(this.shareIcon, Const.ShareIcon + itemId);
  }

  private get itemId() {
    return readShare(this.data.commonPart?.content ?? "")?.shareItemId ?? "";
  }

  private get notice() {
    return this.itemId ? ChatMgr.getChatShareCfg(this.itemId) : undefined;
  }

  @ccg("content.goto")
  override onClickBut() {
    const { notice, userData } = this;
    if (!notice) return;
    if (notice.GotoWeb !== TERRITORY_WINDOW) {
      closeAllWindows();
      return openNamedWindow(notice.GotoWeb);
    }
    const territory = getFeature("TerritoryManager");
    if (!userData) return;
    if (!ChatMgr.isSelf(this.data.commonPart?.senderUserId))
      return territory.gotoOtherTerritory(this.senderId, false);
    closeAllWindows();
    territory.gotoMineTerritory();
  }
}

@component("chat_type_my_share")
export class ChatTypeMyShare extends ChatTypeShareBase {
  override isMe = true;
}

@component("chat_type_other_share")
export class ChatTypeOtherShare extends ChatTypeShareBase {}
