import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { palette } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { I18N } from "#scripts/client_core/texts/i18n";
import { showTitle } from "#scripts/commons/ranks/player_title";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { getNameForSentence } from "#scripts/global/widgets/name_text";
import { openWindow } from "#scripts/global/windows/open_window";
import { PopUp } from "#scripts/global/windows/pop_up";
import { showGuestAvatar } from "./guest_avatar";
import { PartyData } from "./party_data";
import { PartyRankTopPlayers } from "./party_rank_top_players";

const PODIUM_SIZE = 3;

/** The guests who have contributed most to the party. */
@component("party_rank_window")
export class PartyRankWindow extends PopUp {
  static readonly resPath = "prefab/hall/celebration/party/party_rank_window";

  override animType = AnimationType.None;

  @ncg({ list: "window.podium.place[1-3]", comp: PartyRankTopPlayers, type: PartyRankTopPlayers })
  topPlayers: PartyRankTopPlayers[];
  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;
  @ncg("window.none") listNone: Node;
  @ncg("window.own.head") head: Node;
  @ncg("window.own.title:spr") title: Sprite;
  @ncg("window.own.rank:lab") rankLabel: Label;
  @ncg("window.own.name:lab") nameLabel: Label;
  @ncg("window.own.score:lab") scoreLabel: Label;
  @ncg("window.needed:lab") neededLabel: Label;

  override onLoad() {
    super.onLoad();
    Notifier.listen(FrameEvent.PARTY_RANK_DATA_READY, this.showRanking, this);
    this.neededLabel.text = "i18n_12505";
    for (const topPlayer of this.topPlayers) topPlayer.initData();
  }

  override onShow() {
    this.showOwnRank();
    void PartyData.requestRank();
  }

  @ccg("window.reward")
  onClickReward() {
    openWindow("party_reward_window");
  }

  private showRanking() {
    const { list } = PartyData;
    this.showOwnRank();
    this.neededLabel.text = `i18n_12505 ${PartyData.onListScore}`;
    for (const [index, card] of this.topPlayers.entries()) card.initData(list[index]);
    this.listNone.active = list.length <= PODIUM_SIZE;
    this.list.createCellListByData(list.slice(PODIUM_SIZE));
  }

  private showOwnRank() {
    const { PlayerUid, ServerId, StringPropMgr, DecorateManager } = GameDataPlayer.getGamePlayer();
    const { gloop_image: GloopImage, image_url: Icon, nick } = StringPropMgr;
    const { UsingAvatar, UsingTitle } = DecorateManager;
    showGuestAvatar(this.head, { PlayerId: PlayerUid, GloopImage, Icon, UsingAvatar }, 0.8);
    showTitle(this.title, UsingTitle);
    // Show names as they were typed, not translated.
    this.nameLabel.notI18n$ = true;
    this.nameLabel.text = getNameForSentence(nick) + I18N.getCfgString(`i18n_13250(${ServerId}i18n_13249)`);
    this.scoreLabel.text = PartyData.total;
    const isRanked = PartyData.self >= 0;
    this.rankLabel.text = isRanked ? PartyData.self || "" : "i18n_12506";
    this.rankLabel.color = isRanked ? palette.white : palette.brightRed;
  }
}
