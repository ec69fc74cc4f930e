import { cardPage, TOPS } from "./card_page";

export default () => cardPage("welfare_card", "images/icon/gift", [], TOPS.gift);
