import type { MessageInfo } from "#scripts/commons/chat/im_models";
import { AppConst } from "#scripts/protocol/app_const";
import { MessageType } from "#scripts/protocol/chat_codes";

/** How a message is shown. Each value has a cell of its own. */
export enum chatMsgKey {
  text_my = "text_my",
  text_other = "text_other",
  sys = "sys",
  charge_my = "charge_my",
  charge_other = "charge_other",
  share_my = "share_my",
  share_other = "share_other",
  bbqsos_my = "bbqsos_my",
  bbqsos_other = "bbqsos_other",
}

/** A message with the key of its cell. Without a key, it isn't shown. */
export interface StoredMessage extends MessageInfo {
  key?: chatMsgKey;
}

export const getMessageId = ({ serverPart }: MessageInfo) => Number(serverPart?.messageId ?? 0);

export function isMsgSupportMenu({ key, commonPart }: StoredMessage) {
  const isText = key === chatMsgKey.text_my || key === chatMsgKey.text_other;
  return isText && commonPart?.type !== MessageType.System;
}

/** Fights that leave room for the latest chat message. */
export const chatShowFightType: readonly number[] = [
  AppConst.MainFieldType,
  AppConst.DungeonTypeBossRush,
  AppConst.DungeonTypeCoin,
  AppConst.DungeonTypeRemains,
  AppConst.DungeonTypeLamp,
];

export const isShowChatMainFight = (fightType: number) => chatShowFightType.includes(fightType);
