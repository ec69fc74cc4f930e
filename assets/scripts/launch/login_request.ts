import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import type { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { RequestFields } from "#scripts/protocol/message_fields";

const toNumber = (value: unknown) => Number(value) || 0;

const toText = (value: unknown) => (value === undefined || value === "undefined" ? "" : String(value ?? ""));

/** Returns the login data for the game server, including who invited the player. */
export function createLoginRequest(): RequestFields<typeof ClientProtocols.Login> {
  const user = core.UserInfo;
  const invitation = core.Share.wxQuery ?? {};
  return {
    UserId: user.userId,
    AccountName: user.snsId || core.Frame.SNSLoginCode,
    GameId: SystemInfo.gameId,
    ClientId: SystemInfo.clientId,
    ClientVersion: SystemInfo.version,
    AuthorCode: user.authorCode,
    InviterPlayerId: toNumber(invitation.shareRoleId),
    InviterAccountId: toNumber(invitation.sharerId),
    InviteShareId: toText(invitation.shareId),
    InviteFuncType: toText(invitation.funcType),
    OpenId: toText(user.snsOpenId),
  };
}
