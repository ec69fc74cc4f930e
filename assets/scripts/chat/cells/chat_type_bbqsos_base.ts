import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { readCallForHelp } from "#scripts/protocol/chat_contents";
import { ChatTypeCardBase } from "./chat_type_card_base";

/** A player's call for help at their barbecue. The text is part of the prefab. */
@component("chat_type_bbqsos_base")
export class ChatTypeBBQSosBase extends ChatTypeCardBase {
  @ncg("content.gotoHelp") gotoHelpNode: Node;
  @ncg({ path: "content.icon", type: "Sprite" }) productIcon: Sprite;

  override setContent() {
    this.gotoHelpNode.active = this.caller !== undefined;
    this.adjustHeight();
    this.addExtraH();
  }

  private get caller() {
    return readCallForHelp(this.data.commonPart?.content ?? "")?.playerUid;
  }

  @ccg("content.gotoHelp")
  override onClickBut() {
    const { caller } = this;
    if (caller) Notifier.trigger(GameEventType.TERRITORY_CHAT_SOS_JUMP, { PlayerId: caller, callback() {} });
  }
}

@component("chat_type_my_bbqsos")
export class ChatTypeMyBBQSos extends ChatTypeBBQSosBase {}

@component("chat_type_other_bbqsos")
export class ChatTypeOtherBBQSos extends ChatTypeBBQSosBase {}
