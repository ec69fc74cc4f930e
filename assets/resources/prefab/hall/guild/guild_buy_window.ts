import { exchangeWindow } from "../../common/common_exchange_window";

export default () => exchangeWindow("guild_buy_window");
