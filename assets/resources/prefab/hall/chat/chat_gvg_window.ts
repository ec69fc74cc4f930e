import { type ChatTab, chatWindow } from "./window_parts";

const TABS: ChatTab[] = [
  { name: "toggle_world", title: "i18n_140", page: "chat_world_view" },
  { name: "toggle_guild", title: "i18n_141", page: "chat_guild_view" },
  { name: "toggle_private", title: "i18n_12033", page: "chat_session_view" },
];

/** The chat window on the guild-war map. Its tabs are hidden, so the pages use their space. */
export default () => chatWindow("chat_gvg_window", "i18n_10465", TABS, 62);
