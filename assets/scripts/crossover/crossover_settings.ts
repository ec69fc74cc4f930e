import { regSysConfig } from "#scripts/client_core/settings/system_info";

@regSysConfig("GamedataLinkage86")
class CrossoverSettings {
  /** 0 hides the event's button in the hall, and its figures on other screens. */
  linkage86 = 1;
  /** 1 if the game is for players overseas, who meet on web pages, not in the platform's own club. */
  linkageHW86 = 1;
  /** 1 if cards can't be given away. */
  closeLinkShare = 0;
  /** Above 0, the hall's menu has a button for the cards. */
  collectCard = 0;
  /** The game's community page, if the tables name none. Without an address there is no link. */
  communityPage = "";
  /** Address of the image for a card that is sent as a message. */
  cardShareImage = "https://gloops.example/linkage_card_back.png";
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends CrossoverSettings {}
}
