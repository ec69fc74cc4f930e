/*
 * Contents of the game's own chat messages: JSON with keys that all clients share. Another player's client
 * has written them, so each reader returns undefined for anything it can't use.
 */

export interface SharedItem {
  shareItemId: string;
  /** Type of the channel in which the item was shared. */
  shareChannelType: number;
}

export interface BoughtProduct {
  productId: string;
}

export interface CallForHelp {
  playerUid: number;
  content: string;
}

function parseObject(content: string): Record<string, unknown> {
  try {
    return Object(JSON.parse(content));
  } catch {
    return {};
  }
}

/**
 * Whether a value is a plain name. Images are looked up by these names, and a path could lead to any file.
 */
const isPlainName = (value: unknown): value is string => typeof value === "string" && /^\w+$/.test(value);

export function readShare(content: string): SharedItem | undefined {
  const { shareItemId, shareChannelType } = parseObject(content);
  return isPlainName(shareItemId)
    ? { shareItemId, shareChannelType: Number(shareChannelType) || 0 }
    : undefined;
}

export function readPurchase(content: string): BoughtProduct | undefined {
  const { productId } = parseObject(content);
  return isPlainName(productId) ? { productId } : undefined;
}

export function readCallForHelp(content: string): CallForHelp | undefined {
  const { playerUid, content: text } = parseObject(content);
  const uid = Number(playerUid);
  return Number.isSafeInteger(uid) && uid > 0 && typeof text === "string"
    ? { playerUid: uid, content: text }
    : undefined;
}
