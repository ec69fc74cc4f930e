import { SystemInfo } from "#scripts/client_core/settings/system_info";

/**
 * Returns the response to a login with the testers' account, without sending a request. The game server is
 * the one on this machine, and the credentials are in `testAccount`.
 */
export const createTestLogin = () => ({
  code: 0,
  userId: Number.parseInt(String(SystemInfo.superLogin?.userId), 10),
  appId: 9999,
  purl: "",
  userName: "Tester",
  userEmail: "",
  isCreate: 0,
  userType: 4,
  snsId: "tester",
  mobile: "",
  changePwdCount: 0,
  log_report: 0,
  exception_report: 0,
  "360.vip": 0,
  connectTimeOut: 35,
  heartBeat: 6,
  tcpsrv: { ip: "127.0.0.1", port: 8080, wsport: 8081 },
  logclient: { logreporturl: "", loguploadurl: "" },
  channel_userInfo: { channel_purl: "", channel_userName: "" },
  role_user_type: "channel",
  partition: "",
  wxgame_session_key: "session_key",
  wxgame_openid: "tester",
  ...SystemInfo.testAccount,
});
