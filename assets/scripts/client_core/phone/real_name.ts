/** Information from the account service about the player's real identity. Amounts are in cents. */
export interface RealNameInfo {
  user_id?: number | string;
  verified?: number | string | boolean;
  is_adult?: number | string | boolean;
  /** 0, as a number or a string, means no limit. */
  login_limited_code?: number | string;
  charge_limited_code?: number | string;
  pay_limit?: number;
  remaining_charge?: number;
}

/** Result of a check of the player's real name. The code is 0 if it succeeded. */
export interface RealNameResult {
  code: number | string;
  error?: string;
}

/** Reasons why a player may not play now, by `login_limited_code`. */
export const loginLimitTexts: Readonly<Record<string, string>> = {
  30003:
    "根据国家法律法规要求，游戏用户需使用有效身份证件进行实名认证，我们承诺严格保护您的信息安全，绝不泄露。",
  30004:
    "您目前为未成年人账号，已被纳入防沉迷系统。根据国家新闻出版署《关于进一步严格管理切实防止未成年人沉迷网络游戏的通知》，此时段本游戏将无法为未成年人用户提供任何形式的游戏服务。我们为未成年人在每周五、周六、周日和法定节假日每日20时至21时提供1小时网络游戏服务",
  30005:
    "您目前为未成年人账号，已被纳入防沉迷系统。根据国家新闻出版署《关于进一步严格管理切实防止未成年人沉迷网络游戏的通知》，我们采取更加严格的管理措施，暂时停止为未成年人提供网络游戏服务",
  30006:
    "尊敬的用户您好，您的实名信息正在认证中，暂时不能进入游戏。根据《关于进一步严格管理切实防止未成年人沉迷网络游戏的通知》等相关法律法规的规定，实名认证通过后才可以进入游戏。请您耐心等待",
};

/** Reasons why a player may not pay, by `charge_limited_code`. */
export const chargeLimitTexts: Readonly<Record<string, string>> = {
  30300:
    "根据国家法律法规要求，游戏用户需使用有效身份证件进行实名认证，我们承诺严格保护您的信息安全，绝不泄露。",
  30301:
    "您目前为未成年人账号，已被纳入防沉迷系统。根据国家新闻出版署《关于防止未成年人沉迷网络游戏的通知》，本游戏不为未满8周岁的用户提供游戏充值服务。",
  30302:
    "您目前为未成年人账号，已被纳入防沉迷系统。根据国家新闻出版署《关于防止未成年人沉迷网络游戏的通知》，您的本次充值金额超过单笔充值限额，无法完成充值。",
  30303:
    "您目前为未成年人账号，已被纳入防沉迷系统。根据国家新闻出版署《关于防止未成年人沉迷网络游戏的通知》，您的充值金额超过当月充值限额，无法继续充值。",
};

const DIGIT_WEIGHTS = [7, 9, 10, 5, 8, 4, 2, 1, 6, 3, 7, 9, 10, 5, 8, 4, 2];
/** Last character of an identity number, by the remainder of the weighted sum of the others. */
const CHECK_CHARACTERS = "10x98765432";

export function isIdentityNumber(number: string) {
  if (!/^\d{17}[\dxX]$/.test(number)) return false;
  const sum = DIGIT_WEIGHTS.reduce((sum, weight, index) => sum + weight * Number(number[index]), 0);
  return number[17].toLowerCase() === CHECK_CHARACTERS[sum % 11];
}
