import { component } from "#engine/component";
import { openWindow } from "#scripts/global/windows/open_window";
import { ChatEntranceView } from "./chat_entrance_view";

/** The latest chat message above the map. The map stays visible behind the chat. */
@component("chat_gvg_entrance_view")
export class ChatGvgEntranceView extends ChatEntranceView {
  override onClick() {
    openWindow("chat_gvg_window", { channelType: this.channelType });
  }
}
