import { pack, unpack } from "./message_pack";

/** Appearance of a message's author. Sent as bytes, which the chat server doesn't read. */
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

const text = (value: unknown) => (typeof value === "string" ? value : "");
/** Converts a value to a number, because other clients may send an ID as a string. */
const number = (value: unknown) => Number(typeof value === "string" ? value || 0 : (value ?? 0)) || 0;

/**
 * Returns the name or URL of an image, otherwise "". A path isn't accepted, because it could lead to any
 * file.
 */
const picture = (value: unknown) => {
  const name = typeof value === "number" ? String(value) : text(value);
  return /^\w+$/.test(name) || /^https?:\/\//.test(name) ? name : "";
};

/** Returns undefined if the bytes aren't a profile, since another player has written them. */
export function readProfile(bytes: Uint8Array | undefined): ChatProfile | undefined {
  if (!bytes?.length) return undefined;
  try {
    const claims = unpack(bytes) as { [Key in keyof ChatProfile]?: unknown };
    if (typeof claims !== "object" || claims === null) return undefined;
    return {
      userName: text(claims.userName),
      playerId: number(claims.playerId),
      userPic: picture(claims.userPic),
      guildName: text(claims.guildName),
      userHeadFrame: number(claims.userHeadFrame),
      title: number(claims.title),
      bubble: number(claims.bubble),
      fp: number(claims.fp),
    };
  } catch {
    return undefined;
  }
}
