/**
 * Data managers of the celebration's parts, without the screens. Each registers itself in
 * `CelebrationViewConfig`.
 */
import "./celebration_acts_data";
import "./cele_shop_data";
import "./cele_task_data";
import "./bingo/bingo_data";
import "./party/party_data";
import "./treasury/treasury_data";
import "./lucky_card/lucky_card_data";
import "./cookie_factory/cookie_factory_data";
