import { MessageResponse } from "./message_response";

/** Gets the whole command: its name and what was written behind it. */
export type CommandHandler = (command: unknown[]) => unknown;

/** Commands by name. Screens start and stop fights with them, developers everything else. */
export const ClientCommand = {
  _console_cmds: {} as Record<string, CommandHandler>,
  _console_cmds_lowercase: {} as Record<string, CommandHandler>,
  /** What the commands' files enter once the game boots, in this order. */
  _registrations: [] as (() => void)[],

  /** A command that asks the server: its answer is known by the command's name. */
  register(name: string, messageId: number, handler: CommandHandler) {
    ClientCommand._console_cmds[name] = handler;
    if (messageId > 0) MessageResponse.setCommondResponse(messageId, `on_${name}`);
  },

  /** Makes the commands findable, in any case. */
  cmd_register() {
    for (const enter of ClientCommand._registrations) enter();
    for (const [name, handler] of Object.entries(ClientCommand._console_cmds))
      ClientCommand._console_cmds_lowercase[name.toLowerCase()] = handler;
  },
};
