import { GF } from "#scripts/global/definitions/global_functions";
import { CommonOpCode } from "#scripts/protocol/chat_codes";
import { IMErrorCode, type IMResponse } from "./im/im_response";

const DISCONNECTED_TEXT = "i18n_1031";

const textByErrorCode: Partial<Record<number, string>> = {
  [CommonOpCode.NotInChannel]: "i18n_1023",
  [CommonOpCode.Mute]: "i18n_1024",
  [CommonOpCode.PrivateChannelFail]: "i18n_1025",
  [CommonOpCode.ContentEmpty]: "i18n_1026",
  [CommonOpCode.ChannelNotExist]: "i18n_1027",
  [CommonOpCode.YiDunDetectSpam]: "i18n_1028",
  [CommonOpCode.ExceedRateLimit]: "i18n_1029",
  [CommonOpCode.BlockedByOther]: "i18n_1030",
  [CommonOpCode.NoChatRemaining]: "i18n_1173",
  [CommonOpCode.SelfFriendsExceeded]: "i18n_31500019",
  [CommonOpCode.OtherFriendsExceeded]: "i18n_31500020",
  [CommonOpCode.OtherHasRejectedApply]: "i18n_12212",
  [CommonOpCode.CommonStatusError]: "i18n_31500021",
  [CommonOpCode.ReportRepeat]: "i18n_12665",
  [CommonOpCode.NoReportRemaining]: "i18n_12669",
  [IMErrorCode.ChatSDK_Not_Connect]: DISCONNECTED_TEXT,
  [IMErrorCode.ChatSDK_Ws_Close]: DISCONNECTED_TEXT,
  [IMErrorCode.ChatSDK_Not_Init]: "i18n_8001154",
  [IMErrorCode.Chat_Invalid_Args]: "i18n_1078",
  [IMErrorCode.Chat_Invalid_Proto]: "i18n_8001156",
  [IMErrorCode.ChatLimit_Not_In_Alliance]: "i18n_12335",
  [IMErrorCode.ChatLimit_Param_Type_Error]: "i18n_12336",
  [IMErrorCode.ChatLimit_Param_Data_Error]: "i18n_12337",
  [IMErrorCode.ChatLimit_Level_Error]: "i18n_12331",
  [IMErrorCode.ChatLimit_Empty_Error]: "i18n_12332",
  [IMErrorCode.ChatLimit_Length_Error]: "i18n_12333",
  [IMErrorCode.ChatLimit_Frequency_Error]: "i18n_12334",
  [IMErrorCode.ChatLimit_NOHistory_Error]: "i18n_8001155",
};

/** Shows the player what went wrong. */
export function checkErrCode(error?: Partial<IMResponse>) {
  if (error) GF.showTip(textByErrorCode[error.errCode ?? 0] ?? (error.errMsg || DISCONNECTED_TEXT));
}
