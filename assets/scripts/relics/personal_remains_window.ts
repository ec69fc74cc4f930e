import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { BACKDROP_OPACITY, palette } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { Const } from "#scripts/global/definitions/const2";
import { formatPropertyValue } from "#scripts/global/definitions/format_property_value";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { PopUp } from "#scripts/global/windows/pop_up";
import { GameDataRemains } from "./gamedata_remains";
import { PersonalRemains } from "./personal_remains";
import { getRelicEffect, getRelicImagePath, getRelicName } from "./relic_info";
import { RelicTile } from "./relic_tile";
import { getNextLevels } from "./relic_upgrade";

/** X position of the upgrade button if the button to wear the relic is next to it. */
const UPGRADE_X = 120;

/** The four relics of a type. The player can wear one of them, and upgrade those that they own. */
@component("personal_remains_window")
export class PersonalRemainsWindow extends PopUp {
  static readonly resPath = "prefab/hall/personal/remains/personal_remains_window";

  override mask = BACKDROP_OPACITY;
  override clickHide = true;

  @ncg("window.ribbon.title:lab") titleLabel: Label;
  @ncg({ list: "window.tile[1-4]", comp: RelicTile, type: RelicTile }) tiles: RelicTile[];
  @ncg("window.board.icon:spr") icon: Sprite;
  @ncg("window.board.name:lab") nameLabel: Label;
  @ncg("window.board.level:lab") levelLabel: Label;
  @ncg("window.board.effect:lab") effectLabel: Label;
  @ncg("window.board.attack:lab") attackLabel: Label;
  @ncg("window.board.health:lab") healthLabel: Label;
  @ncg("window.btn_equip") equipButton: Node;
  @ncg("window.btn_upgrade") upgradeButton: Node;
  @ncg("window.btn_upgrade.face.label:lab") upgradeLabel: Label;
  @ncg("window.btn_upgrade.face.cost.cost:lab") costLabel: Label;
  @ncg("window.btn_upgrade.face.cost.costIcon:spr") costIcon: Sprite;
  @ncg("window.state:lab") stateLabel: Label;
  private type = 1;
  private relicId = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_REMAINS, this.refresh, this);
    Notifier.listen(GameEventType.GAME_DATA_USER, this.refresh, this);
  }

  override onShow(type: number) {
    this.showType(type);
  }

  @ccg("window.btn_prev")
  onClickPrevious() {
    this.changeType(-1);
  }

  @ccg("window.btn_next")
  onClickNext() {
    this.changeType(1);
  }

  @ccg([0, 1, 2, 3].map((index) => ({ node: `window.tile${index + 1}`, customEventData: index })))
  onClickTile(_touch: unknown, index: number) {
    this.relicId = GameDataRemains.getRemainsByType(this.type)[index];
    this.refresh();
  }

  @ccg("window.btn_equip")
  onClickEquip() {
    GameDataRemains.remainWear(this.relicId);
  }

  @ccg("window.btn_upgrade")
  onClickUpgrade() {
    const next = getNextLevels(this.relicId);
    if (!next) return;
    if (next.canPay) GameDataRemains.upgradeItem(this.relicId, next.count);
    else GF.showObtainWay(next.itemId);
  }

  /** Switches to the previous or next type that is unlocked. */
  private changeType(step: 1 | -1) {
    const types = PersonalRemains.getUnlockIds();
    const index = types.indexOf(this.type) + step;
    this.showType(types.at(index % types.length) ?? this.type);
  }

  private showType(type: number) {
    this.type = type;
    this.relicId = GameDataRemains.getShownRelic(type);
    this.refresh();
  }

  private refresh() {
    const { relicId, type } = this;
    if (!relicId) return;
    const relic = GameDataRemains.getBagInfoById(relicId);
    const [attack, health] = GameDataRemains.getOwnAddByRemains(relicId, relic?.Level ?? 1);
    this.titleLabel.text = (Const.RemainsType as Record<number, string>)[type];
    for (const [index, id] of GameDataRemains.getRemainsByType(type).entries())
      this.tiles[index].initData(id, id === relicId);
    GF.setTexture(this.icon, getRelicImagePath(relicId));
    GF.setSpriteGray(this.icon, !relic);
    this.nameLabel.text = getRelicName(relicId);
    this.levelLabel.text = relic ? `i18n_748(${relic.Level})` : "i18n_73";
    this.effectLabel.text = getRelicEffect(relicId);
    this.attackLabel.text = formatPropertyValue("i18n_17", `+${Util.formatNumber(attack.add)}%`);
    this.healthLabel.text = formatPropertyValue("i18n_120", `+${Util.formatNumber(health.add)}%`);
    this.showButtons(relic !== undefined);
  }

  private showButtons(isOwned: boolean) {
    const isWorn = GameDataRemains.isBattleById(this.relicId);
    const nextLevels = getNextLevels(this.relicId);
    this.equipButton.active = isOwned && !isWorn;
    for (const node of [this.upgradeButton, this.stateLabel.node]) node.x = isWorn ? 0 : UPGRADE_X;
    this.upgradeButton.active = nextLevels !== undefined;
    this.stateLabel.text = isOwned && !nextLevels ? "i18n_67" : "";
    if (!nextLevels) return;
    this.upgradeLabel.text = `i18n_21 +${nextLevels.count}`;
    this.costLabel.text = Util.formatNumber(nextLevels.cost);
    this.costLabel.color = nextLevels.canPay ? palette.white : palette.brightRed;
    GF.setTexture(this.costIcon, GameDataGoods.getItemIconPath(nextLevels.itemId));
  }
}
