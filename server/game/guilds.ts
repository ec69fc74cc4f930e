import type { Handlers } from "./handler";
import { Code, Refusal } from "./refusal";

export const handlers: Handlers = {
  GuildMainInfo() {
    throw new Refusal(Code.NoGuild);
  },
};
