import { ConfigLoad } from "#scripts/game_data/config_load";

type Notice = ReturnType<typeof ConfigLoad.ChatNoticeConfigData.getAll>[number];

const find = (isMeant: (notice: Notice) => boolean) =>
  Object.values(ConfigLoad.ChatNoticeConfigData.getAll()).find(isMeant);

/** How the chat announces a purchase; undefined for products that it doesn't announce. */
export const getChatProductCfg = (productId: string) => find((notice) => notice.productId === productId);

export const getChatShareCfg = (shareItemId: string) => find((notice) => notice.shareData === shareItemId);
