import { MessageResponse } from "./message_response";

/** Receives the whole command: its name, then its arguments. */
export type CommandHandler = (command: unknown[]) => unknown;

/** Commands by name. Screens use them to start and stop fights; the others are for developers. */
export const ClientCommand = {
  _console_cmds: {} as Record<string, CommandHandler>,
  _console_cmds_lowercase: {} as Record<string, CommandHandler>,
  /** Functions that add the commands of each file, run in this order when the game boots. */
  _registrations: [] as (() => void)[],

  /** Adds a command that sends a request. The callback for its response is `on_<name>`. */
  register(name: string, messageId: number, handler: CommandHandler) {
    ClientCommand._console_cmds[name] = handler;
    if (messageId > 0) MessageResponse.setCommondResponse(messageId, `on_${name}`);
  },

  /** Adds all commands and makes their names case-insensitive. */
  cmd_register() {
    for (const enter of ClientCommand._registrations) enter();
    for (const [name, handler] of Object.entries(ClientCommand._console_cmds))
      ClientCommand._console_cmds_lowercase[name.toLowerCase()] = handler;
  },
};
