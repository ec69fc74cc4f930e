import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { palette } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { mayAffectItem } from "#scripts/global/items/item_change";
import { GameDataWing } from "./gamedata_wing";

/** Quality whose light is used for senior wings. */
const SENIOR_LIGHT_QUALITY = 7;
const SENIOR_NAME_COLOR = "#f72025";

/** A pair of wings on its card. */
@component("personal_wing_item")
export class PersonalWingItem extends BaseComponent {
  static readonly resPath: string = "prefab/hall/wing/personal_wing_item";

  @ncg({ path: "quality", type: "Sprite" }) quality: Sprite;
  @ncg({ path: "light", type: "Sprite" }) light: Sprite;
  @ncg({ path: "icon", type: "Sprite" }) icon: Sprite;
  @ncg("name:lab") nameLabel: Label;
  @ncg("level:lab") levelLabel: Label;
  @ncg("debris") debris: Node;
  @ncg("debris.num:lab") debrisLabel: Label;
  @ncg("state:lab") stateLabel: Label;
  @ncg("mask") mask: Node;
  @ncg("senior") seniorMark: Node;
  @ncg("wearer") wearer: Node;
  @ncg({ path: "wearer.icon", type: "Sprite" }) wearerIcon: Sprite;
  @ncg("select") selection: Node;
  @ncg("redpoint") redpoint: Node;
  private _groupId = 0;
  private _debrisId = 0;
  private _costNum = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.SELECT_WING_ITEM, this.updateSelection, this);
    Notifier.listen(
      GameEventType.GAME_DATA_USER,
      ({ itemId }) => mayAffectItem(itemId, this._debrisId) && this.showDebris(),
      this,
    );
  }

  /** Shows a pair of wings, by default at the player's own level. */
  initData(groupId: number, _place?: unknown, level = GameDataWing.getWingLevel(groupId)) {
    this.initParse();
    const row = GameDataWing.getWingCfg(GameDataWing.getIdByGroupId(groupId, level));
    this._groupId = groupId;
    this._debrisId = row?.DebrisID ?? 0;
    this._costNum = row?.CostCount ?? 0;
    const isLocked = level <= 0;
    this.levelLabel.text = isLocked ? "" : `i18n_12330(${level})`;
    this.stateLabel.text = isLocked ? "i18n_73" : "";
    for (const part of [this.debris, this.mask]) part.active = isLocked;
    this.showAppearance();
    this.showWearer();
    this.showDebris();
    this.updateSelection(GameDataWing.getShowingGroupId());
  }

  /** A wing with an attached senior wing looks like the senior wing, but keeps its own name. */
  private showAppearance() {
    const { _groupId: group } = this;
    const seniorGroup = GameDataWing.getSernorByWingGroupId(group);
    const quality = GameDataWing.getWingQuality(group);
    this.nameLabel.text = GameDataWing.getWingName(group);
    this.nameLabel.color = seniorGroup ? SENIOR_NAME_COLOR : palette.white;
    this.seniorMark.active = seniorGroup !== undefined;
    GF.setTexture(this.quality, GameDataWing.getQualityPath(quality));
    GF.setTexture(this.light, GameDataWing.getQualityLightPath(seniorGroup ? SENIOR_LIGHT_QUALITY : quality));
    GF.setTexture(this.icon, GameDataWing.getItemIconPath(seniorGroup ?? group));
  }

  private showWearer() {
    const gloop = GameDataWing.WingsManager.WingToGloop.get(this._groupId);
    this.wearer.active = Boolean(gloop);
    if (gloop)
      GF.setTexture(this.wearerIcon, GF.getLocalItemPath(ConfigLoad.GloopHandBookData.getNoumenonId(gloop)));
  }

  private showDebris() {
    const group = this._groupId;
    const count = GameDataPlayer.getItemCount(this._debrisId);
    this.debrisLabel.text = `${count}/${this._costNum}`;
    const canUpgrade = GameDataWing.getWingLevel(group) < GameDataWing.getMaxLvl(group);
    this.redpoint.active = canUpgrade && count >= this._costNum;
  }

  private updateSelection(group: number) {
    this.selection.active = group === this._groupId;
  }

  @ccg("btn")
  onClickSelect() {
    if (!this.selection.active) Notifier.trigger(GameEventType.SELECT_WING_ITEM, this._groupId);
  }
}
