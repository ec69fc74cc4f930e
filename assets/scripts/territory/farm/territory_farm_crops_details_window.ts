import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { ConfigLoad } from "#scripts/game_data/config_load";
import {
  CropEventType,
  ErrandState,
  findHelpObstacle,
  findTheft,
  getHarvest,
  getTheftDuration,
} from "#scripts/game_data/rules/farm_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { getItemRow, getTilePath } from "#scripts/global/items/item_rows";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { openWindow, type Windows } from "#scripts/global/windows/open_window";
import { drawAvatar } from "../territory_avatars";
import { getOwnId } from "../territory_lands";
import { getCareTexts } from "./care_texts";
import { prepareThiefFight, stealCrop } from "./crop_raids";
import {
  type CropEvent,
  findCareInProgress,
  findWantedCare,
  getCropFigure,
  getGrowth,
  getWaitingEvents,
} from "./crop_state";
import { CropGrowState, GameDataFarm } from "./gamedata_farm";
import "./territory_farm_crops_details_item";

type Opening = Windows["territory_farm_crops_details_window"];

const BUTTONS_PATH = "windowNode.bottom";
const formatMs = (ms: number) => TimeUtils.getFormatTime(ms / 1000);

/** A crop on a plot, with its yield and its log. The player can care for it, harvest it or steal it here. */
@component("territory_farm_crops_details_window")
export class TerritoryFarmCropsDetailsWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/territory/territory_farm/territory_farm_crops_details_window";

  override mask = 180;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg({ path: "windowNode.crops.quality", type: "Sprite" }) quality: Sprite;
  @ncg({ path: "windowNode.crops.icon", type: "Sprite" }) icon: Sprite;
  @ncg({ path: "windowNode.crops.name", type: "Label" }) nameLabel: Label;
  @ncg({ path: "windowNode.crops.figure", type: "Skeleton" }) figure: Skeleton;
  @ncg("windowNode.mid.item_view") outputs: Node;
  @ncg("windowNode.mid.item_view.item") outputTemplate: Node;
  @ncg({ path: "windowNode.common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg("windowNode.quiet") noLogs: Node;
  @ncg(`${BUTTONS_PATH}.lockNode`) eventStrip: Node;
  @ncg({ list: `${BUTTONS_PATH}.lockNode.info_lock_mark_bug[0-7]`, type: "Sprite" }) eventMarks: Sprite[];
  @ncg(`${BUTTONS_PATH}.help_mark`) helpMark: Node;
  @ncg({ path: `${BUTTONS_PATH}.help_mark.ing`, type: "Label" }) helpLabel: Label;
  @ncg({ path: `${BUTTONS_PATH}.help_mark.icon`, type: "Sprite" }) helpIcon: Sprite;
  @ncg({ path: `${BUTTONS_PATH}.help_mark.time`, type: "Label" }) helpTimeLabel: Label;
  @ncg(`${BUTTONS_PATH}.help_mark.head`) helperAvatar: Node;
  @ncg(`${BUTTONS_PATH}.steal_mark`) stealMark: Node;
  @ncg({ path: `${BUTTONS_PATH}.steal_mark.time`, type: "Label" }) stealMarkTimeLabel: Label;
  @ncg(`${BUTTONS_PATH}.steal_mark.head`) thiefAvatar: Node;
  @ncg(`${BUTTONS_PATH}.layout.growth_btn`) growth: Node;
  @ncg({ path: `${BUTTONS_PATH}.layout.growth_btn.time`, type: "Label" }) growthTimeLabel: Label;
  @ncg(`${BUTTONS_PATH}.layout.share_btn`) shareButton: Node;
  @ncg(`${BUTTONS_PATH}.pest_and_water_btn`) helpButton: Node;
  @ncg({ path: `${BUTTONS_PATH}.pest_and_water_btn.face.line.event`, type: "Label" }) eventLabel: Label;
  @ncg({ path: `${BUTTONS_PATH}.pest_and_water_btn.face.line.time`, type: "Label" }) eventTimeLabel: Label;
  @ncg(`${BUTTONS_PATH}.steal`) stealButton: Node;
  @ncg({ path: `${BUTTONS_PATH}.steal.face.line.time`, type: "Label" }) stealTimeLabel: Label;
  @ncg(`${BUTTONS_PATH}.get_turn`) reapButton: Node;
  @ncg(`${BUTTONS_PATH}.get_turn.face.label:lab`) reapLabel: Label;
  private opening: Opening;
  private waitingEvents: CropEvent[] = [];
  private curEvent = CropEventType.None;
  private drawnState: CropGrowState | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.TERRITORY_FIGHT_WIN, () => this.close(), this);
    Notifier.listen(GameEventType.TERRITORY_INFO_NEED_UPDATE, this.refreshCrop, this);
    // Reload after a login: the player's last action may have succeeded although its response was lost.
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.refreshCrop, this);
  }

  override onShow(opening: Opening) {
    this.opening = opening;
    const { cropInfo, logList } = opening;
    const row = getItemRow(cropInfo.CropId);
    GF.setTexture(this.icon, GF.getLocalItemPath(cropInfo.CropId));
    GF.setTexture(this.quality, getTilePath(row?.quality));
    this.nameLabel.text = row?.name ?? "";
    this.list.createCellListByData(logList);
    this.noLogs.active = logList.length === 0;
    this.waitingEvents = getWaitingEvents(cropInfo);
    this.curEvent = CropEventType.None;
    this.drawnState = undefined;
    this.showEvent(undefined);
    this.drawWorkers();
    this.stopTimer(this.tick);
    this.setTimer(1, this.tick);
  }

  @ccg(`${BUTTONS_PATH}.pest_and_water_btn`)
  onClickHelp() {
    const helpRecord = GameDataFarm.selfFarmInfo?.HelpCrop;
    const obstacle = helpRecord && findHelpObstacle(ConfigLoad.GlobalConfigData, helpRecord);
    if (obstacle === "underWay") return GF.showTip("i18n_13518");
    if (obstacle === "tired") return GF.showTip("i18n_13512");
    if (!helpRecord || obstacle) return;
    const { cropInfo, targetInfo, landPos } = this.opening;
    const owner = targetInfo.PlayerUid;
    GameDataFarm.requestDealEvent(cropInfo.CropUid, owner, GameDataFarm.farmTypeCheck(owner), landPos);
  }

  /** Harvests the player's own crop, or prepares the fight against a thief at another player's. */
  @ccg(`${BUTTONS_PATH}.get_turn`)
  onClickReap() {
    if (this.curEvent !== CropEventType.Harvest) return;
    const { cropInfo, targetInfo, isOther } = this.opening;
    if (isOther) prepareThiefFight(cropInfo, targetInfo.PlayerUid, () => this.isAlive && this.isShow);
    else GameDataFarm.requestCropTake(cropInfo.CropUid, targetInfo.PlayerUid);
  }

  @ccg(`${BUTTONS_PATH}.steal`)
  onClickSteal() {
    const { cropInfo, targetInfo } = this.opening;
    stealCrop(cropInfo, targetInfo.PlayerUid);
  }

  @ccg(`${BUTTONS_PATH}.layout.share_btn`)
  onClickShare() {
    openWindow("territory_farm_event_share_window", { curEvent: this.curEvent });
  }

  @ccg("windowNode.close")
  onClickClose() {
    this.close();
  }

  private refreshCrop() {
    if (!this.isShow) return;
    const { cropInfo, isOther, targetInfo, landPos } = this.opening;
    void GameDataFarm.requestOneCropInfo(cropInfo.CropUid, isOther, targetInfo, landPos);
  }

  /** Shows the maximum yield, or what is left of it once the player can harvest the crop. */
  private showOutputs(state: CropGrowState) {
    const { cropInfo, isOther } = this.opening;
    const isDue = state === CropGrowState.GrowFinsh && !isOther;
    const outputs = isDue ? getHarvest(ConfigLoad, cropInfo) : GameDataFarm.getOutputList(cropInfo.CropId);
    for (const cell of this.outputs.children) cell.active = false;
    for (const [index, { itemId, count }] of outputs.entries()) {
      const cell = this.outputs.children[index] ?? this.outputs.addChild(GF.instantiate(this.outputTemplate));
      cell.active = true;
      GF.setTexture(cell.getChildByName("quality"), getTilePath(getItemRow(itemId)?.quality));
      GF.setTexture(cell.getChildByName("item_icon"), GF.getLocalItemPath(itemId));
      const countLabel = cell.getChildByName("num")?.getComponent<Label>("Label");
      if (countLabel) countLabel.text = `x${count}`;
    }
  }

  /** Shows the helper and the thief, who stay the same while the window is open. */
  private drawWorkers() {
    const { cropInfo } = this.opening;
    const care = findCareInProgress(cropInfo, ServerTime.getServerTimeMS());
    if (care) {
      const { inProgress, picture } = getCareTexts(care.type);
      this.helpLabel.text = inProgress;
      GF.setTexture(this.helpIcon, picture);
      drawAvatar(
        this.helperAvatar,
        { ...getAvatarFields(care.event), PlayerUid: care.event.OperatePlayerId },
        { scale: 0.8 },
      );
    }
    const { BeStealCropInfo: thief } = cropInfo;
    if (thief.StealState === ErrandState.UnderWay)
      drawAvatar(
        this.thiefAvatar,
        { ...getAvatarFields(thief), PlayerUid: thief.StealPlayerId },
        { scale: 0.8 },
      );
  }

  private tick() {
    const now = ServerTime.getServerTimeMS();
    if (this.curEvent !== CropEventType.Harvest) this.drawEvent(now);
    this.drawGrowth(now);
  }

  private drawEvent(now: number) {
    const care = findCareInProgress(this.opening.cropInfo, now);
    this.helpMark.active = (care?.msLeft ?? 0) > 0;
    if (care && this.helpMark.active) {
      this.helpTimeLabel.text = formatMs(care.msLeft);
      return;
    }
    const wantedCare = findWantedCare(this.waitingEvents, now);
    const type = wantedCare?.type ?? CropEventType.None;
    if (type !== this.curEvent) this.showEvent(wantedCare?.type);
    this.curEvent = type;
    if (wantedCare) this.eventTimeLabel.text = formatMs(wantedCare.msLeft);
  }

  private showEvent(type: CropEventType | undefined) {
    const isWanted = type !== undefined;
    this.eventStrip.active = this.helpButton.active = isWanted;
    this.shareButton.active = isWanted && !this.opening.isOther;
    if (!isWanted) return;
    const { title, mark } = getCareTexts(type);
    this.eventLabel.text = title;
    for (const sprite of this.eventMarks) GF.setTexture(sprite, mark);
  }

  private drawGrowth(now: number) {
    const { msLeft, state } = getGrowth(this.opening.cropInfo, now);
    this.drawState(state);
    this.growth.active = msLeft > 0;
    this.growthTimeLabel.text = formatMs(msLeft);
    if (msLeft > 0) {
      this.stealMark.active = this.stealButton.active = this.reapButton.active = false;
      return;
    }
    if (this.curEvent !== CropEventType.Harvest) this.showEvent(undefined);
    this.curEvent = CropEventType.Harvest;
    this.helpMark.active = false;
    this.drawHarvest(now);
  }

  private drawState(state: CropGrowState) {
    if (state === this.drawnState) return;
    this.drawnState = state;
    this.showOutputs(state);
    const { path, animation } = getCropFigure(this.opening.cropInfo, state);
    GF.setSpine(this.figure, path, (_error, _figure, isWanted) => {
      if (isWanted && this.isAlive) this.figure.play(animation, { loop: true });
    });
  }

  private drawHarvest(now: number) {
    const { cropInfo, isOther } = this.opening;
    const theftMsLeft =
      findTheft(ConfigLoad.FarmStealTimeConfigData, cropInfo.BeStealCropInfo, now)?.left ?? 0;
    const isThief = cropInfo.BeStealCropInfo.StealPlayerId === getOwnId();
    this.stealMark.active = theftMsLeft > 0;
    this.stealMarkTimeLabel.text = formatMs(theftMsLeft);
    this.stealButton.active = isOther && theftMsLeft === 0;
    this.reapButton.active = theftMsLeft > 0 ? !isThief : !isOther;
    this.reapLabel.text = isOther ? "i18n_13402" : "i18n_13393";
    const stolenCount = GameDataFarm.selfFarmInfo?.StealCrop.StealCount ?? 0;
    this.stealTimeLabel.text = formatMs(getTheftDuration(ConfigLoad.FarmStealTimeConfigData, stolenCount));
  }
}

const getAvatarFields = ({
  GloopImage,
  ImageUrl,
  UsingAvatar,
}: Pick<CropEvent, "GloopImage" | "ImageUrl" | "UsingAvatar">) => ({
  GloopImage,
  ImageUrl,
  UsingAvatar,
});
