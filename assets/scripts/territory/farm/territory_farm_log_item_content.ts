import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { RichText } from "#engine/widgets/rich_text";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { I18N } from "#scripts/client_core/texts/i18n";
import { fillPlaceholders } from "#scripts/client_core/texts/i18n_text";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { ACTIONS_OF_OTHERS, FarmLog } from "#scripts/game_data/rules/farm_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { getNameForSentence } from "#scripts/global/widgets/name_text";
import { TerritoryManager } from "../gamedata_territory";
import { drawAvatar } from "../territory_avatars";
import { getOwnId } from "../territory_lands";
import type { CropLog } from "./farm_events";
import { getFarmLogText } from "./farm_log_text";
import { GameDataFarm } from "./gamedata_farm";

const CELL_HEIGHT = 150;

/** Field with the name of the farm's owner, by log type. Only for events on other farms. */
const ownerFields: Partial<Record<number, "OperatePlayerNick" | "FarmMasterNick">> = {
  [FarmLog.CaredForOther]: "OperatePlayerNick",
  [FarmLog.Stole]: "FarmMasterNick",
  [FarmLog.DrivenAway]: "FarmMasterNick",
  [FarmLog.DroveThief]: "FarmMasterNick",
};
const thankableTypes: readonly number[] = [FarmLog.CaredByOther, FarmLog.ThiefDrivenByOther];
/** Whether the helper in this entry hasn't been thanked yet. */
export const isThankDue = ({ LogType, ThankState }: CropLog) =>
  thankableTypes.includes(LogType) && !ThankState;
/** Field with the ID of the player that the button leads to, by log type. */
const targetFields: Partial<Record<number, "FarmMasterId" | "OperatePlayerId">> = {
  [FarmLog.CaredForOther]: "FarmMasterId",
  [FarmLog.Stole]: "FarmMasterId",
  [FarmLog.WasRobbed]: "OperatePlayerId",
  [FarmLog.DrivenAway]: "OperatePlayerId",
};

/** An entry in the farm's log, with buttons to thank a helper or to visit the other player. */
@component("territory_farm_log_item_content")
export class TerritoryFarmLogItemContent extends BaseComponent {
  static readonly resPath = "prefab/hall/territory/territory_farm/territory_farm_log_item_content";

  @ncg("head.icon") avatar: Node;
  @ncg("head.icon_other_m") liegeMark: Node;
  @ncg("head.icon_other_m.mask.m_icon") liegeAvatar: Node;
  @ncg({ path: "name", type: "Label" }) farmLabel: Label;
  @ncg({ path: "des", type: "RichText" }) sentenceLabel: RichText;
  @ncg({ path: "right.time", type: "Label" }) timeLabel: Label;
  @ncg({ path: "right.thank", type: "Button" }) thankButton: Button;
  @ncg({ path: "right.thank.face.label:lab", type: "Label" }) thankLabel: Label;
  @ncg("right.goto") goButton: Node;
  private logId = -1;
  private targetId = -1;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.FARM_CROP_THANK_UPDATE, this.onThanked, this);
  }

  initData({ itemData: log }: { itemData: CropLog }) {
    this.initParse();
    this.logId = log.LogId;
    this.timeLabel.text = GameDataFarm.getTimeStr(log.OperateTime);
    this.showAvatars(log);
    this.showFarm(log);
    this.sentenceLabel.notI18n$ = true;
    this.sentenceLabel.text = getFarmLogText(log) ?? "";
    this.thankButton.node.active = thankableTypes.includes(log.LogType);
    this.showThanks(log.ThankState !== 0);
    const targetField = targetFields[log.LogType];
    this.goButton.active = targetField !== undefined;
    this.targetId = targetField ? log[targetField] : -1;
  }

  // Height and position in a list

  getHeight() {
    return CELL_HEIGHT;
  }

  getPosY() {
    return this.node.y;
  }

  setPosY(y: number) {
    this.node.y = y;
  }

  @ccg("right.thank")
  onClickThank() {
    if (this.logId >= 0) GameDataFarm.requestThank(this.logId);
  }

  @ccg("right.goto")
  onClickGo() {
    if (this.targetId >= 0) TerritoryManager.gotoOtherTerritory(this.targetId);
  }

  private showAvatars(log: CropLog) {
    const { GloopImage, ImageUrl, UsingAvatar } = log;
    const other = { PlayerUid: log.OperatePlayerId, GloopImage, ImageUrl, UsingAvatar };
    drawAvatar(this.avatar, ACTIONS_OF_OTHERS.includes(log.LogType) ? other : getOwnAvatar());
    this.liegeMark.active = log.MasterPlayerId !== 0;
    if (!log.MasterPlayerId) return;
    const liege = {
      PlayerUid: log.MasterPlayerId,
      GloopImage: log.MasterGloopImage,
      ImageUrl: log.MasterImageUrl,
      UsingAvatar: log.MasterUsingAvatar,
    };
    drawAvatar(this.liegeAvatar, liege, { scale: 0.5 });
  }

  private showFarm(log: CropLog) {
    const owner = ownerFields[log.LogType];
    this.farmLabel.notI18n$ = true;
    const name = owner && getNameForSentence(log[owner]);
    this.farmLabel.text = name
      ? fillPlaceholders(I18N.getCfgString("i18n_13611"), [name])
      : I18N.getCfgString("i18n_13612");
  }

  private showThanks(isThanked: boolean) {
    this.thankLabel.text = isThanked ? "i18n_13412" : "i18n_13411";
    GF.setNodeGray(this.thankButton.node, isThanked, true);
  }

  private onThanked({ thankedList }: { thankedList: readonly number[] }) {
    if (thankedList.includes(this.logId)) this.showThanks(true);
  }
}

function getOwnAvatar() {
  const { StringPropMgr, DecorateManager } = GameDataPlayer.getGamePlayer();
  return {
    PlayerUid: getOwnId(),
    GloopImage: StringPropMgr.gloop_image,
    ImageUrl: StringPropMgr.image_url,
    UsingAvatar: DecorateManager.UsingAvatar,
  };
}
