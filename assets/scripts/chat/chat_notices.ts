import { ConfigLoad } from "#scripts/game_data/config_load";

type Notice = ReturnType<typeof ConfigLoad.ChatNoticeConfigData.getAll>[number];

const findNotice = (matches: (notice: Notice) => boolean) =>
  Object.values(ConfigLoad.ChatNoticeConfigData.getAll()).find(matches);

/** How the chat announces a purchase; undefined for products that it doesn't announce. */
export const getChatProductCfg = (productId: string) =>
  findNotice((notice) => notice.productId === productId);

export const getChatShareCfg = (shareItemId: string) =>
  findNotice((notice) => notice.shareData === shareItemId);
