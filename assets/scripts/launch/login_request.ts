import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import type { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { RequestFields } from "#scripts/protocol/message_fields";

const numberOf = (value: unknown) => Number(value) || 0;

const textOf = (value: unknown) => (value === undefined || value === "undefined" ? "" : String(value ?? ""));

/** Returns the login data for the game server, including who invited the player. */
export function loginRequest(): RequestFields<typeof ClientProtocols.Login> {
  const user = core.UserInfo;
  const invitation = core.Share.wxQuery ?? {};
  return {
    UserId: user.userId,
    AccountName: user.snsId || core.Frame.SNSLoginCode,
    GameId: SystemInfo.gameId,
    ClientId: SystemInfo.clientId,
    ClientVersion: SystemInfo.version,
    AuthorCode: user.authorCode,
    InviterPlayerId: numberOf(invitation.shareRoleId),
    InviterAccountId: numberOf(invitation.sharerId),
    InviteShareId: textOf(invitation.shareId),
    InviteFuncType: textOf(invitation.funcType),
    OpenId: textOf(user.snsOpenId),
  };
}
