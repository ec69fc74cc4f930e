import { component } from "#engine/component";
import { openWindow } from "#scripts/global/windows/open_window";
import { ChatEntranceView } from "./chat_entrance_view";

/** The latest chat message on the guild-war map. The chat opens on top of the map. */
@component("chat_gvg_entrance_view")
export class ChatGvgEntranceView extends ChatEntranceView {
  override onClick() {
    openWindow("chat_gvg_window", { channelType: this.channelType });
  }
}
