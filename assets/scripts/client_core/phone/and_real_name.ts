import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { AndAccount } from "./and_account";
import { callHost } from "./and_bridge";
import {
  chargeLimitTexts,
  isIdentityNumber,
  loginLimitTexts,
  type RealNameInfo,
  type RealNameResult,
} from "./real_name";

const VERIFIED_KEY = "isUserVerified";
const ADULT_KEY = "isUserAdult";

/** Whether a code is 0, as a number or a string. False if there is no code. */
export const isZero = (code: number | string | undefined) => String(code) === "0";

const getStoredNumber = (key: string) => Number.parseInt(core.Storage.getItem(key, "0"), 10) || 0;

/**
 * Checks real names, and the limits for minors. With `surveySwitch` off, which is the default, no player is
 * asked or limited.
 */
export abstract class AndRealName extends AndAccount {
  surveyInfo: RealNameInfo | undefined;
  limitLogin: boolean | undefined;
  limitLoginStr = "";
  limitCharge: boolean | undefined;
  limitChargeStr = "";
  /** Whether the player is being asked for their real name. The window resets this when it closes. */
  _showAuthenticate = false;

  override onFreshSurveyInfo(info: RealNameInfo) {
    Log.d("onFreshSurveyInfo", info);
    this.surveyInfo = info?.user_id ? info : {};
    if (info?.user_id) {
      core.Storage.setItem(VERIFIED_KEY, Number(info.verified) ? 1 : 0);
      core.Storage.setItem(ADULT_KEY, Number(info.is_adult) ? 1 : 0);
    }
    this.checkLoginLimit();
    this.checkChargeLimit();
    Notifier.trigger(FrameEvent.ONFRESH_SURVEY_INFO, info);
    this.checkPlayer();
  }

  override checkLoginLimit() {
    if (!SystemInfo.surveySwitch) return;
    const code = this.surveyInfo?.login_limited_code;
    this.limitLogin = !isZero(code);
    this.limitLoginStr = loginLimitTexts[String(code)] ?? "";
  }

  override checkChargeLimit() {
    const code = this.surveyInfo?.charge_limited_code;
    this.limitCharge = !isZero(code);
    this.limitChargeStr = chargeLimitTexts[String(code)] ?? "";
  }

  override checkAuthenticationState() {
    if (!SystemInfo.surveySwitch) return true;
    return Boolean(Number(this.surveyInfo?.verified ?? getStoredNumber(VERIFIED_KEY)));
  }

  override isAdult() {
    return getStoredNumber(ADULT_KEY);
  }

  protected override checkPlayer() {
    this.checkSurveyInfo();
    this.checkForceLogout();
  }

  /**
   * Does nothing until both the login and the information about the player's identity have arrived, in either
   * order. Then asks for the real name if it isn't verified, otherwise finishes the login if the player may
   * play now.
   */
  private checkSurveyInfo() {
    if (!this.surveyInfo?.user_id || !this.loginData) return;
    if (!this.checkAuthenticationState()) this.showAuthenticateTip();
    else if (!this.limitLogin) this.checkSurveyFinished();
  }

  /**
   * If the player isn't allowed to play now, shows the reason. Logs out and closes the game once they have
   * confirmed it.
   */
  override checkForceLogout() {
    if (!SystemInfo.surveySwitch || !this.limitLoginStr || this._showAuthenticate) return;
    const callback = () => {
      this.logoutAccount();
      core.Device.exitGameProgram();
    };
    core.UIUtils.msgBox({
      title: "提示",
      content: this.limitLoginStr,
      btns: [{ content: "确 认", callback }],
    });
  }

  private showAuthenticateTip() {
    if (this._showAuthenticate) return;
    this._showAuthenticate = true;
    // A real name is required: a player who declines is asked again with the next update of the account.
    const decline = () => {
      this._showAuthenticate = false;
    };
    const param = {
      title: "i18n_3",
      content: "i18n_12688",
      showCancel: true,
      btns: [
        { content: "i18n_136", callback: decline },
        { content: "i18n_12687", callback: () => this.showAuthenticateWindow() },
      ],
    };
    Notifier.trigger(FrameEvent.VIEW_EVENT, { action: "show", name: "msg_box_window", param });
  }

  override showAuthenticateWindow() {
    Log.d("显示实名认证弹窗");
    Notifier.trigger(FrameEvent.VIEW_EVENT, { action: "hideAll" });
    const param = {
      isShowEdit: true,
      content: "根据国家法律法规要求，游戏用户需使用有效身份证件进行实名认证才能进行游戏",
      title: "实名认证",
    };
    Notifier.trigger(FrameEvent.VIEW_EVENT, { action: "show", name: "native_authenticate_window", param });
  }

  override checkAuthenticationID(number: string) {
    return isIdentityNumber(number);
  }

  override setRealNameAuthentication(number: string, name: string) {
    callHost("setRealNameAuthentication", number, name);
  }

  override onSurveyResult(result: RealNameResult) {
    if (isZero(result.code)) {
      Log.d("实名认证成功");
      Notifier.trigger(FrameEvent.NATIVE_AUTHENTICATE_SUCCESS, result);
      core.UIUtils.showTip("i18n_12685");
      return;
    }
    Log.d("实名认证失败：", result.error);
    Notifier.trigger(FrameEvent.NATIVE_AUTHENTICATE_FAIL, result);
    core.UIUtils.msgBox({ title: "i18n_3", content: "i18n_12686", btns: [{ content: "i18n_176" }] });
  }

  onResurveyResult(result: RealNameResult) {
    if (isZero(result.code)) {
      Log.d("重新实名认证成功");
      Notifier.trigger(FrameEvent.NATIVE_REAUTHENTICATE_SUCCESS, result);
      return;
    }
    Log.d("重新实名认证失败：", result.error);
    Notifier.trigger(FrameEvent.NATIVE_REAUTHENTICATE_FAIL, result);
  }
}
