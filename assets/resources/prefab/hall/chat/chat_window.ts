import { chatWindow } from "./window_parts";

export default () =>
  chatWindow("chat_window", "i18n_137", [
    { name: "toggle_world", title: "i18n_140", page: "chat_world_view" },
    { name: "toggle_activity", title: "i18n_8001868", page: "chat_activity_view" },
    { name: "toggle_guild", title: "i18n_141", page: "chat_guild_view" },
    { name: "toggle_private", title: "i18n_12033", page: "chat_session_view" },
  ]);
