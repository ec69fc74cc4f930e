import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { showBadge } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { type Dungeon, EnterDungeonWarCostType } from "#scripts/commons/dungeons/dungeon_list_data";
import { openDungeonEntrance } from "#scripts/commons/dungeons/open_dungeon_entrance";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { unlockKeyByDungeonId } from "#scripts/game_data/rules/dungeon_rules";
import { SystemLock } from "#scripts/game_data/systemLock";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { mayAffectItem } from "#scripts/global/items/item_change";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { AppConst } from "#scripts/protocol/app_const";

const { DungeonTypeCoinId, DungeonTypeLampId, WorldBossId } = AppConst;

/** Position of an image that players can find on the Coin Cave during the crossover event. */
const HIDDEN_VISITOR_OPTIONS = { index: 2, pos: { x: 121, y: 34 }, scale: { x: 0.66, y: 0.66 } };

/** A dungeon in the list, with the player's progress and the price of an entry. */
@component("dungeon_item")
export class DungeonItem extends CommonTableCell {
  @ncg("icon:spr") icon: Sprite;
  @ncg("name:lab") nameLabel: Label;
  @ncg("record:lab") recordLabel: Label;
  @ncg("ticket") ticket: Node;
  @ncg("ticket.icon:spr") ticketIcon: Sprite;
  @ncg("ticket.count:lab") ticketCountLabel: Label;
  @ncg("btn_go") goButton: Node;
  @ncg("btn_vedio") videoButton: Node;
  @ncg({ path: "btn_vedio.face.line.icon:spr", type: "Node" }) adMark: Node;
  @ncg("lock") lock: Node;
  @ncg("lock.text:lab") lockText: Label;
  @ncg("redpoint") redPoint: Node;
  @ncg("hideout") hideout: Node;
  private row: Dungeon | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
    Notifier.listen(GameEventType.ADSINFO_UPDATE, this.showCost, this);
    Notifier.listen(GameEventType.FREE_ADS_RECIEVE_CHANGE, this.showCost, this);
  }

  override updateView(_index: number, row: Dungeon) {
    this.row = row;
    const { ID, ZoneName } = row;
    // Hide the crossover event's image when the cell is reused for another dungeon.
    this.hideout.active = ID === DungeonTypeCoinId;
    if (this.hideout.active)
      getFeature("Linkage86Manager").addLinkageIcon({ ...HIDDEN_VISITOR_OPTIONS, view: this.hideout });
    GF.setTexture(this.icon, `${Const.DungeonPath}dungeon_icon_${ID}`);
    this.nameLabel.text = ZoneName;
    this.recordLabel.text = getRecordText(ID);
    const lock = unlockKeyByDungeonId[ID];
    const isLocked = lock !== undefined && !SystemLock.isUnlock(lock);
    this.lock.active = isLocked;
    this.recordLabel.node.active = !isLocked;
    this.lockText.text = isLocked ? SystemLock.getDesc(lock) : "";
    showBadge(this.redPoint, ID === WorldBossId && !isLocked ? RedDotKey.DungeonWorldBoss : undefined);
    this.showCost();
  }

  getZoneID() {
    return this.row?.ID;
  }

  getBtnGoNode() {
    return this.videoButton.active ? this.videoButton : this.goButton;
  }

  @ccg(["btn_go", "btn_vedio"])
  onClickGo() {
    const id = this.row?.ID;
    if (id) openDungeonEntrance(id);
  }

  @ccg("lock")
  onClickLock() {
    GF.showTip(this.lockText.text);
  }

  private onItemChanged({ itemId }: { itemId: number }) {
    if (mayAffectItem(itemId, this.row?.Ticket)) this.showCost();
  }

  private showCost() {
    if (!this.row) return;
    const { DungeonListData } = ConfigLoad;
    const { type, ownCount, dayLimit, ticketId } = DungeonListData.getNowCost(this.row.ID);
    const isOpen = !this.lock.active;
    this.ticket.active = isOpen;
    this.videoButton.active = isOpen && type === EnterDungeonWarCostType.Ad;
    this.adMark.active = !DungeonListData.getSweepCount(this.row.ID).isFree;
    this.goButton.active = isOpen && type !== EnterDungeonWarCostType.Ad;
    GF.setNodeGray(this.goButton, type === EnterDungeonWarCostType.Forbid);
    GF.setTexture(this.ticketIcon, GF.getLocalItemPath(ticketId));
    this.ticketCountLabel.text = `${ownCount}/${dayLimit}`;
  }
}

function getRecordText(id: number) {
  const { DungeonListData } = ConfigLoad;
  const { WorldBossMgr } = GameDataPlayer.getGamePlayer();
  if (id === DungeonTypeLampId) return formatBestDamage(DungeonListData.getLampDamageRecord());
  if (id === WorldBossId) return formatBestDamage(WorldBossMgr?.DmgRecord ?? 0);
  return `i18n_12 ${DungeonListData.getDungeonLvById(id) ?? 1}`;
}

const formatBestDamage = (damage: number) => `i18n_851:${Util.formatNumber(damage)}`;
