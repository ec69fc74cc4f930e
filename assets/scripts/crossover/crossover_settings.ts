import { regSysConfig } from "#scripts/client_core/settings/system_info";

@regSysConfig("GamedataLinkage86")
class CrossoverSettings {
  /** Off: the hall has no way in, and nobody hides on other screens. */
  linkage86 = 1;
  /** The edition for players overseas, who meet on web pages instead of in the platform's own club. */
  linkageHW86 = 1;
  /** On: cards can't be given away. */
  closeLinkShare = 0;
  /** Above 0 the hall's menu leads to the cards. */
  collectCard = 0;
  /** The game's page on the web, where the tables name none. Without an address nothing leads there. */
  communityPage = "";
  /** Address of the picture that goes with a card sent by a message. */
  cardShareImage = "https://gloops.example/linkage_card_back.png";
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends CrossoverSettings {}
}
