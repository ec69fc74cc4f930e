import { ConfigLoad } from "#scripts/game_data/config_load";

type Notice = ReturnType<typeof ConfigLoad.ChatNoticeConfigData.getAll>[number];

const find = (isMeant: (notice: Notice) => boolean) =>
  Object.values(ConfigLoad.ChatNoticeConfigData.getAll()).find(isMeant);

/** What the chat says of a purchase; nothing of those that are nobody's business. */
export const getChatProductCfg = (productId: string) => find((notice) => notice.productId === productId);

export const getChatShareCfg = (shareItemId: string) => find((notice) => notice.shareData === shareItemId);
