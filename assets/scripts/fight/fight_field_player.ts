import type { Node } from "#engine/node";
import type { FieldStateConfig } from "#scripts/battle/definitions/battle_rows";
import type { FightUnit } from "#scripts/battle/definitions/battle_types";
import { PARTNER_OFFSETS } from "#scripts/battle/definitions/fight_const";
import { getModifiedFightProp } from "#scripts/battle/unit/modified_props";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { GameDataLineup } from "#scripts/commons/heroes/gamedata_lineup";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { Const } from "#scripts/global/definitions/const2";
import { COIN_ID } from "#scripts/global/definitions/currencies";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { AppConst } from "#scripts/protocol/app_const";
import { getActorPos, PARTNER_HEIGHTS, rollPoseHeight } from "./field_pose";
import { FightClientEvent, FightEventType } from "./fight_events";
import { DUELS } from "./fight_kinds";
import { type FightMessage, NO_CHANGE, type RoleUpdate, type ViewId } from "./fight_messages";
import { FightPlayerClass } from "./fight_player_interface";
import { getAppearanceId, getOwnAppearanceId } from "./view_role";

const { CorpType, MonsterType, MainFieldType, TournamentType, WorldBossType, DungeonTypeCoin } = AppConst;

/** Width of a field in pixels. The screen shows half of it. */
const FIELD_WIDTH = 1440;
const HALF_SCREEN_WIDTH = 360;

/** Speed of a rush in field units per second, for each unit of move speed. */
export const RUSH_SPEED = 3.4;
export const RUSH_SECONDS = 10;

/** Data about a unit that the view shows. */
export interface UnitEntry {
  isPlayer: boolean;
  isSelf: boolean;
  partnerId: number;
  isBoss: boolean;
  moveDir: number;
  corp: number;
  sid: number;
  uid: number;
  fashionId: number;
  isAssistor: boolean;
  /**
   * Position of one of the player's units on a new stage. The figure moves there if the unit attacks before
   * it walks.
   */
  targetX?: number;
}

interface PartnerRecord {
  uid: number;
  idx: number;
}

const getPartnerKey = (partnerId: number, corp: number) => 10 * partnerId + corp;

/** ID of the fight whose music is playing: the dungeon's ID, or the kind of fight. */
let musicFightId: number | undefined;

/** Shows the units of a field: entering, leaving and walking. */
export class FightFieldPlayer extends FightPlayerClass {
  protected readonly entries = new Map<number, UnitEntry>();
  protected readonly partners = new Map<number, PartnerRecord>();
  protected _data: FieldStateConfig | undefined = undefined;
  protected _duration = 0;
  protected _selfUnit: FightUnit | undefined = undefined;
  protected _node: Node | null = null;
  protected _rush = false;
  protected _playerSpeed = 0;
  private _rateX = 1;
  private _offset = 0;
  private _fightId: number | undefined = undefined;
  private _resetedCamera = false;
  private waitingMessages: FightMessage[] = [];

  constructor() {
    super();
    Notifier.listen(FightEventType.PLAYER_NODE, this.onPlayerNode, this);
  }

  getCurrentType() {
    return this._data?.Type ?? null;
  }

  getRateX() {
    return this._rateX;
  }

  // Messages

  push(message: FightMessage) {
    message.f = this.frameIndex;
    if (this.isPlaying() || message.imd) this.handle(message);
    else this.waitingMessages.push(message);
  }

  cache(message: FightMessage, delay = 0) {
    message.f ??= this.frameIndex + Math.ceil(this.getFrameRate() * delay);
    this.waitingMessages.push(message);
  }

  handle(message: FightMessage) {
    // A delayed "Clear" also removes units that have entered since it was sent, so they have to enter again.
    if (message.m === "Clear") this.clearPlayerAndUnits();
    this.notifier.trigger(FightClientEvent.FightMessage, message);
  }

  override onUpdate(seconds: number) {
    if (!this.isPlaying()) return;
    this.deliverDueMessages();
    super.onUpdate(seconds);
  }

  /**
   * Delivers the messages that are due. Runs before the timers, because they may begin the next fight, which
   * drops all waiting messages.
   */
  private deliverDueMessages() {
    const now = this.frameIndex;
    if (!this.waitingMessages.some((message) => (message.f ?? 0) <= now)) return;
    const due = this.waitingMessages.filter((message) => (message.f ?? 0) <= now);
    this.waitingMessages = this.waitingMessages.filter((message) => (message.f ?? 0) > now);
    // Oldest first, so that no unit is updated before it has entered.
    for (const message of due) this.handle(message);
  }

  protected update(id: ViewId, evt: RoleUpdate["evt"], values: Omit<RoleUpdate, "id" | "evt"> = {}) {
    this.push({ m: "RoleUpdate", a: { id, evt, ...values } });
  }

  protected updateUnit(uid: number, evt: RoleUpdate["evt"], values?: Omit<RoleUpdate, "id" | "evt">) {
    this.update(this.uid2Eid(uid), evt, values);
  }

  uid2Eid(uid: number): ViewId {
    const entry = this.entries.get(uid);
    return entry && entry.partnerId > 0 ? `p${entry.partnerId}${entry.corp}` : uid;
  }

  getUniqueId(uid: number, stateId: number) {
    return `${this.uid2Eid(uid)}&${stateId}`;
  }

  convertX(position: number) {
    return position * this._rateX - HALF_SCREEN_WIDTH + this._offset;
  }

  getActorPos(index: number) {
    return getActorPos(index);
  }

  // Clearing

  /** Drops the waiting messages, but still delivers a "Clear", so that no figure is left behind. */
  clearMsgs() {
    const clear = this.waitingMessages.find((message) => message.m === "Clear");
    this.waitingMessages = [];
    if (clear) this.handle(clear);
  }

  clearPlayerAndUnits() {
    this._selfUnit = undefined;
    this.entries.clear();
    this.partners.clear();
  }

  clearData() {
    this.clearMsgs();
    this.clearPlayerAndUnits();
    this._data = undefined;
  }

  clear() {
    this.clearData();
    this.stop();
  }

  clearUnits() {
    this.pushClear();
    this.clear();
  }

  protected pushClear() {
    this.push({ m: "Clear", a: {}, imd: true });
  }

  // Events of the fight

  onPlayerNode(node: Node | null) {
    this._node = node;
  }

  onBegin(_client: number, fightId: number, stageId: number, duration: number) {
    this._data = ConfigLoad.FieldStateData.getDataById(stageId);
    this._resetedCamera = false;
    this._rateX = FIELD_WIDTH / (this._data?.FightSize || 10);
    this._duration = duration;
    this.clearMsgs();
    if (this._data) Notifier.trigger(FightEventType.BEGIN, this._data, duration);
    this.play();
    this.changeMusic(fightId);
  }

  /**
   * Switches to the music of a fight, if it has its own and the last fight was of another kind. Also compares
   * with `musicFightId`, because replays have their own fight player.
   */
  private changeMusic(fightId: number) {
    const music = (Const.Music as unknown as Record<number, string | undefined>)[fightId];
    const isOtherFight = [this._fightId, musicFightId].some(
      (before) => before !== undefined && before !== fightId,
    );
    this._fightId = fightId;
    if (!music) return;
    musicFightId = fightId;
    if (isOtherFight) core.AudioHelper.playMusic(music);
  }

  onClose() {
    this._selfUnit = undefined;
  }

  onAddUnit(_client: number, unit: FightUnit) {
    const isOwn = unit.isPlayer() && unit._corp_id === CorpType.Self;
    if (isOwn && !this._resetedCamera) this.alignFieldWithHero(unit);
    const position = this.getPosition(unit);
    if (this.entries.has(unit._unit_id)) this.updateEntry(unit, position.x, isOwn);
    else this.addEntry(unit, position, isOwn);
    if (!isOwn || unit.isAssistor() || this._resetedCamera) return;
    this._rush = false;
    this._resetedCamera = true;
    const speed = unit._props.MoveSpeed * this._rateX;
    Notifier.trigger(FightEventType.ADD_PLAYER, position.x, speed, this._offset);
  }

  onAddPartnerUnit(client: number, unit: FightUnit) {
    Notifier.trigger(FightEventType.ADD_PARTNER, unit._partner_id);
    this.onAddUnit(client, unit);
    if (!this._rush || !this._node) return;
    const offset =
      PARTNER_OFFSETS[unit._partner_idx] * unit._move_dir + RUSH_SPEED * unit._props.MoveSpeed * RUSH_SECONDS;
    this.updateUnit(unit._unit_id, "Move", { x: this._node.x + offset * this._rateX, time: RUSH_SECONDS });
  }

  onRemoveUnit(_client: number, unit: FightUnit) {
    Notifier.trigger(FightEventType.REMOVE_PARTNER, unit._partner_id);
    const key = getPartnerKey(unit._partner_id, unit._corp_id);
    const record = this.partners.get(key);
    if (!record) return;
    this.push({ m: "RoleOut", a: { id: this.uid2Eid(record.uid), hp: 0 } });
    this.partners.delete(key);
    this.entries.delete(record.uid);
  }

  onUnitDie(_client: number, unit: FightUnit) {
    const id = this.uid2Eid(unit._unit_id);
    const isAssistor = unit.isAssistor();
    if (unit.isPlayer() && unit._corp_id === CorpType.Self) {
      this.push({ m: "RoleOut", a: { id, hp: 0, isAssistor } });
      this.entries.delete(unit._unit_id);
      if (!isAssistor) Notifier.trigger(FightEventType.ROLE_DEAD, unit._unit_sid);
      return;
    }
    const coin = this._data?.Reward ?? 0;
    if (coin > 0) {
      GameDataPlayer.addCoinCount += coin;
      Notifier.trigger(GameEventType.GAME_DATA_COIN_PANEL_CHANGE, { itemId: COIN_ID });
    }
    this.push({ m: "RoleOut", a: { id, hp: 0, isAssistor, coin } });
    this.entries.delete(unit._unit_id);
    Notifier.trigger(FightEventType.ENEMY_DEAD);
  }

  onUnitMove(
    _client: number,
    _fightId: number | undefined,
    uid: number,
    dir: number,
    _elapsed: number,
    from: number,
    to: number,
    speed: number,
  ) {
    const entry = this.entries.get(uid);
    if (entry?.isAssistor) return;
    if (uid === this._selfUnit?._unit_id) {
      if (entry) entry.targetX = undefined;
      this._playerSpeed = speed * dir;
      Notifier.trigger(FightEventType.PLAYER_MOVE);
    }
    this.moveTo(uid, from, to, speed);
  }

  onUnitStopMove(_client: number, uid: number, _stop: number, position: number) {
    if (this.entries.get(uid)?.isAssistor) return;
    const x = this.convertX(position);
    if (this._data?.AutoMove) this.updateUnit(uid, "Move", { x, time: this._duration / 1000 });
    else this.updateUnit(uid, "StopMove", { x });
  }

  onUnitChangeProp(_client: number, unit: FightUnit, name: string, value: number) {
    if (name !== "MoveSpeed" || !unit._is_move || unit.isAssistor()) return;
    this.moveTo(unit._unit_id, unit._cur_pos, unit._end_pos, value);
  }

  onFightUnitChangeWing(_client: number, uid: number, _sid: number, wingGroupId = 0, wingSeniorGroupId = 0) {
    this.updateUnit(uid, "Wing", { wingGroupId, wingSeniorGroupId });
  }

  onFightUnitChangeMount(_client: number, uid: number) {
    this.updateUnit(uid, "Mount", { mountId: GameDataPlayer.getGamePlayer().MountMgr?.BattleMountId || 0 });
  }

  onLearnSkill(_client: number, skillId: number) {
    Notifier.trigger(FightEventType.ADD_SKILL, skillId);
  }

  onRemoveSkill(_client: number, skillId: number) {
    Notifier.trigger(FightEventType.REMOVE_SKILL, skillId);
  }

  onEquipMount(_client: number, seniorMountId: number) {
    Notifier.trigger(FightEventType.EQUIP_MOUNT, seniorMountId);
  }

  /** Returns the ID of the unit whose row defines the appearance. */
  getViewUnitSid(unit: FightUnit) {
    if (DUELS.includes(this._data?.Type))
      return unit._fashionId ? getAppearanceId(unit._unit_sid, unit._fashionId) : unit._unit_sid;
    return unit._corp_id === CorpType.Self ? getOwnAppearanceId(unit._unit_sid) : unit._unit_sid;
  }

  protected getPartnersOfCorp(corp: number) {
    return [...this.partners].filter(([key]) => key % 10 === corp).map(([, record]) => record);
  }

  private moveTo(uid: number, from: number, to: number, speed: number) {
    // Stop a unit without speed, because it can't move.
    if (!speed) this.updateUnit(uid, "StopMove", { x: this.convertX(from) });
    else this.updateUnit(uid, "Move", { x: this.convertX(to), time: Math.abs(to - from) / speed });
  }

  /** Aligns the field with the hero, who stays at the same position in the view. */
  private alignFieldWithHero(unit: FightUnit) {
    this._offset = this._node ? this._node.x - unit._cur_pos * this._rateX + HALF_SCREEN_WIDTH : 0;
  }

  private getPosition(unit: FightUnit) {
    const type = this._data?.Type;
    const isPartner = unit._partner_id > 0;
    if (unit.isActor()) {
      const [x, y] = getActorPos(unit._cur_pos);
      return { x: this.convertX(x), y };
    }
    const position = { x: this.convertX(unit._cur_pos), y: 0 };
    if (isPartner) {
      position.y = PARTNER_HEIGHTS[unit._partner_idx] ?? 0;
      this.placePartner(unit, position);
    } else if (unit._corp_id !== CorpType.Self && !DUELS.includes(type)) {
      const pose = ConfigLoad.NpcAttributeData.getDataById(unit._unit_sid)?.NPCPose;
      position.y = rollPoseHeight(pose || this._data?.PosesY || "0");
    }
    if (type === WorldBossType && (isPartner || unit.isPlayer())) position.y += 50;
    return position;
  }

  /**
   * Places a new pet of the player beside the hero. If the pet already has a figure, but its unit was
   * replaced, the new unit takes over the figure's entry in `entries`.
   */
  private placePartner(unit: FightUnit, position: { x: number }) {
    const key = getPartnerKey(unit._partner_id, unit._corp_id);
    const existingPartner = this.partners.get(key);
    const entry = existingPartner && this.entries.get(existingPartner.uid);
    if (existingPartner && entry && existingPartner.uid !== unit._unit_id) {
      this.entries.delete(existingPartner.uid);
      entry.uid = unit._unit_id;
      this.entries.set(unit._unit_id, entry);
    }
    if (!existingPartner && this._node && unit._corp_id === CorpType.Self)
      position.x = this._node.x + PARTNER_OFFSETS[unit._partner_idx] * unit._move_dir * this._rateX;
    this.partners.set(key, { uid: unit._unit_id, idx: unit._partner_idx });
  }

  private updateEntry(unit: FightUnit, x: number, isOwn: boolean) {
    const entry = this.entries.get(unit._unit_id) as UnitEntry;
    if (isOwn && !unit.isAssistor()) entry.targetX = x;
    entry.isBoss = isBoss(unit);
    this.updateUnit(unit._unit_id, "Prop", {
      x,
      hp: unit._props.Hp,
      maxHp: getModifiedFightProp(unit, "HpProp"),
      dhp: NO_CHANGE,
      dmaxHp: NO_CHANGE,
      isAssistor: unit.isAssistor(),
    });
  }

  private addEntry(unit: FightUnit, { x, y }: { x: number; y: number }, isOwn: boolean) {
    const type = this._data?.Type;
    const isActor = unit.isActor();
    const teamId = unit._corp_id - 1;
    const record = GameDataPlayer.getGamePlayer();
    const isOwnGloop = isOwn && !isActor;
    const gloop = isOwnGloop ? record.GloopManager.get(unit._unit_sid) : undefined;
    const fashionId = (isOwnGloop ? gloop?.FashionId : unit._fashionId) || 0;
    this.entries.set(unit._unit_id, {
      isPlayer: unit.isPlayer(),
      isSelf: isOwn,
      partnerId: unit._partner_id,
      isBoss: isBoss(unit),
      moveDir: unit._move_dir,
      corp: unit._corp_id,
      sid: unit._unit_sid,
      uid: unit._unit_id,
      fashionId,
      isAssistor: unit.isAssistor(),
    });
    const row = ConfigLoad.UnitData.getDataById(this.getViewUnitSid(unit));
    let dir = unit._move_dir;
    if (isActor && teamId === 0) dir = getActorPos(unit._cur_pos)[0] <= 6 ? 1 : -1;
    if (type === DungeonTypeCoin && teamId === 1) dir = 1;
    this.push({
      m: "RoleEnter",
      a: {
        id: this.uid2Eid(unit._unit_id),
        sid: unit._unit_sid,
        skinId: row?.SkinID ?? 0,
        fashionId,
        teamId,
        dir,
        hero: isOwnGloop,
        hp: unit._props.Hp,
        maxHp: getModifiedFightProp(unit, "HpProp"),
        x,
        y,
        modelScale: type === WorldBossType && isOwn ? 1 + Math.random() / 2 : 1,
        hideHp: !!row?.HideBlood || (isOwn && type === TournamentType) || isActor,
        hpBarType: row?.HpBarType ?? 0,
        hpCount: isOwn && type === MainFieldType ? this.countWaiting(unit) : 0,
        isAssistor: unit.isAssistor(),
        isActor,
        wingGroupId:
          (isOwnGloop ? Number(record.WingsManager?.GloopToWing.get(unit._unit_sid)) : unit._wingGroupId) ||
          0,
        wingSeniorId: unit._wingSeniorId || 0,
        mountId: (isOwnGloop ? record.MountMgr?.BattleMountId : unit._mountId) || 0,
      },
    });
    if (isOwn && !unit.isAssistor()) this._selfUnit = unit;
  }

  /**
   * Returns the number of gloops that wait behind this one. If this is the first of the line-up, also removes
   * the figures of the player's other gloops.
   */
  private countWaiting(unit: FightUnit) {
    const lineup = GameDataLineup.getArrayLineByType(MainFieldType);
    const index = lineup.indexOf(this.getViewUnitSid(unit));
    if (index === 0)
      for (const [uid, entry] of [...this.entries]) {
        if (!entry.isSelf || entry.partnerId > 0 || entry.sid === unit._unit_sid) continue;
        this.push({ m: "RoleOut", a: { id: this.uid2Eid(uid), hp: 0, isAssistor: unit.isAssistor() } });
        this.entries.delete(uid);
      }
    return index < 0 ? lineup.length : lineup.length - 1 - index;
  }
}

function isBoss(unit: FightUnit) {
  return ConfigLoad.NpcAttributeData.getDataById(unit._unit_sid)?.NPCType === MonsterType.Boss;
}
