import { pack, unpack } from "./message_pack";

/** Name and appearance of a player in the chat. Sent as bytes, which the chat server doesn't read. */
export interface ChatProfile {
  userName: string;
  playerId: number;
  /** Avatar: the ID of a gloop, or a URL. */
  userPic: string;
  guildName: string;
  // Decorations
  userHeadFrame: number;
  title: number;
  bubble: number;
  /** Fighting power. */
  fp: number;
}

export const packProfile = (profile: ChatProfile): Uint8Array => pack(profile).slice();

const toText = (value: unknown) => (typeof value === "string" ? value : "");
/** Converts a value to a number, because other clients may send an ID as a string. */
const toNumber = (value: unknown) => Number(typeof value === "string" ? value || 0 : (value ?? 0)) || 0;

/**
 * Returns the name or URL of an image, otherwise "". A path isn't accepted, because it could lead to any
 * file.
 */
const toImageName = (value: unknown) => {
  const name = typeof value === "number" ? String(value) : toText(value);
  return /^\w+$/.test(name) || /^https?:\/\//.test(name) ? name : "";
};

/** Returns undefined if the bytes aren't a profile, since another player has written them. */
export function readProfile(bytes: Uint8Array | undefined): ChatProfile | undefined {
  if (!bytes?.length) return undefined;
  try {
    const fields = unpack(bytes) as { [Key in keyof ChatProfile]?: unknown };
    if (typeof fields !== "object" || fields === null) return undefined;
    return {
      userName: toText(fields.userName),
      playerId: toNumber(fields.playerId),
      userPic: toImageName(fields.userPic),
      guildName: toText(fields.guildName),
      userHeadFrame: toNumber(fields.userHeadFrame),
      title: toNumber(fields.title),
      bubble: toNumber(fields.bubble),
      fp: toNumber(fields.fp),
    };
  } catch {
    return undefined;
  }
}
