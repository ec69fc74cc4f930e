import type { Node } from "#engine/node";
import { getFeature } from "#scripts/client_core/modules/business";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { Log } from "#scripts/client_core/reports/log";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import type { DisplayCardInfo } from "#scripts/entity/player_card_records";
import { type CardQuery, GameDataSocial, type socialScene } from "#scripts/game_data/gamedata_social";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { closeAllWindows } from "#scripts/global/windows/open_window";
import type { SocialFriendsMenuView } from "./social_friends_menu";

/** Base class for windows with a player's card: loads the card, and leads to the player's camp. */
export abstract class PlayerCardWindow extends BaseWindow {
  override mask = 204;

  abstract friendsMenu: SocialFriendsMenuView;
  abstract territoryButton: Node;
  abstract occupyButton: Node;
  playerId = 0;
  data: DisplayCardInfo | undefined = undefined;
  sceneId: socialScene | undefined = undefined;

  /** Removes the content of the previous card. */
  protected abstract clear(): void;
  protected abstract showCard(card: DisplayCardInfo): void;

  override onShow(query: CardQuery) {
    const { playerId, scene, hideGoBtn } = query;
    void this.friendsMenu.setData(playerId, scene);
    this.playerId = playerId;
    this.sceneId = scene;
    this.territoryButton.active = SystemLock.isUnlock(SystemTargetType.LandFarm) && !hideGoBtn;
    this.occupyButton.active = false;
    this.data = undefined;
    this.clear();
    void this.load(query);
  }

  private async load(query: CardQuery) {
    // Ignore the response if the window was opened for another player in the meantime.
    const isWanted = () => this.isAlive && this.showParam === query;
    try {
      const card = await GameDataSocial.getUserInfoById(query);
      if (!isWanted()) return;
      this.data = card;
      this.showCard(card);
    } catch (reason) {
      Log.e(this._TAG, "loading the card failed for player", query.playerId, reason);
      if (isWanted()) GF.showTip("i18n_992");
    }
  }

  onGoTerritoryClose() {
    if (this.playerId === UserInfo.playerId) {
      closeAllWindows();
      getFeature("TerritoryManager").gotoMineTerritory();
    } else if ((this.showParam as CardQuery).isRobot) GF.showTip("i18n_1136");
    else getFeature("TerritoryManager").gotoOtherTerritory(this.playerId, false);
  }

  onClickClose() {
    this.close();
  }
}
