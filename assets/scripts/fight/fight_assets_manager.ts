import { assets } from "#engine/assets/assets";
import { game } from "#engine/game";
import type { FieldStateConfig } from "#scripts/battle/definitions/battle_rows";
import { EFightInfo } from "#scripts/battle/definitions/fight_enum";
import { PersistentType } from "#scripts/client_core/assets/asset_holds";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameDataLineup } from "#scripts/commons/heroes/gamedata_lineup";
import { type AssetItem, RoleSkinManager } from "#scripts/commons/heroes/role_skin_manager";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { AppConst } from "#scripts/protocol/app_const";
import { EffectSkinManager } from "./effect_skin_manager";
import { FightEventType } from "./fight_events";
import { fightPlayers } from "./fight_manager";
import { FightOutsideSkills } from "./fight_outside_player";
import { FightSkins, getAttackSkin, getGloopSkillIds } from "./fight_skins";
import { PlayerAssetRecord } from "./player_asset_record";

const { PLAYER, LOADING, MAIN_FIGHT, OTHER_FIGHT, MAP } = PersistentType;
const { MainFieldType, TournamentType } = AppConst;

/** Prefabs of the screens around a fight, by kind of fight. */
const VIEWS_BY_FIGHT = new Map<number, string>([
  [AppConst.ArenaPVPType, "fight/views/fight_pvp_view"],
  [AppConst.DomainFight, "fight/views/fight_pvp_view"],
  [AppConst.GuildGVGType, "fight/views/fight_pvp_view"],
  [AppConst.FarmStealType, "fight/views/fight_pvp_view"],
  [AppConst.DungeonTypeLamp, "fight/views/fight_lamp_view"],
  [AppConst.WestJourney, "fight/views/fight_west_journey_view"],
  [AppConst.WorldBossType, "fight/views/fight_worldboss_view"],
  [AppConst.MountType, "fight/views/fight_mount_view"],
]);

/** Effects of the field itself: switching gloops, and in the championship also shields and dashes. */
const FIELD_SKINS = new Map<number, readonly string[]>([
  [MainFieldType, ["ani_huanren"]],
  [TournamentType, ["ani_huanren", "ani_wudi", "ani_chongci"]],
]);

type Done = () => void;

/** Fields of a replay's events that tell which assets it needs. */
interface ShownEntry {
  _type: number;
  _fight_state_id?: number;
  UnitSid?: number;
  MountId?: number;
  MountStar?: number;
  SkillSid?: number;
}

/** Loads the assets of a fight before it begins, and releases those that no fight needs. */
export class FightAssetsManagerClass {
  private readonly record = new PlayerAssetRecord();
  private isCommonLoaded = false;
  private isPlayerLoaded = false;
  private loadedGloops: readonly number[] | undefined;
  private background = "";
  private lastLoadId = 0;

  constructor() {
    const changes = {
      ADD_SKILL: (id: number) => this.keepAssets(new FightSkins().addSkill(id)),
      REMOVE_SKILL: (id: number) => this.dropAssets(new FightSkins().addSkill(id)),
      ADD_PARTNER: (id: number) => this.keepAssets(new FightSkins().addPartner(id)),
      REMOVE_PARTNER: (id: number) => this.dropAssets(new FightSkins().addPartner(id)),
      EQUIP_MOUNT: (id: number) => this.keepAssets(new FightSkins().addMount(id)),
    };
    for (const [name, change] of Object.entries(changes))
      Notifier.listen(FightEventType[name as keyof typeof changes], change, this);
    Notifier.listen(FightEventType.PREPARE, this.loadRes, this);
    Notifier.listen(GameEventType.GAME_DATA_REMAINS_RECORDE, this.onRelicChanged, this);
    fightPlayers.loadReplayRes = (done, records) => this.loadReplayRes(done, records);
  }

  /** Loads the assets of a stage, then calls back. Doesn't wait for the effects of mounts. */
  loadRes(done: (index: number) => void, index: number, stage: FieldStateConfig | undefined) {
    // Save the list of needed assets again if it was deleted. Once per start of the game is enough.
    if (index <= 1) this.record.checkStoredRecord();
    const gloops =
      stage?.Type === MainFieldType ? GameDataLineup.getArrayLineByType(MainFieldType) : undefined;
    const gloopSkillIds = new Set(gloops?.flatMap((id) => getGloopSkillIds(id)));
    const steps: ((ready: Done) => void)[] = [
      (ready) => this.loadBackground(stage?.Map, ready),
      (ready) => this.loadCommonAssets(ready),
      (ready) => this.loadView(stage?.Type, ready),
      (ready) => (gloops ? this.loadBLOP(gloops, ready) : ready()),
      (ready) => this.loadPlayer(gloopSkillIds, ready),
      (ready) => this.loadField(stage, ready),
    ];
    runTogether(steps, () => {
      this.record.save();
      if (SystemInfo.fightReleaseRes && stage?.Type === MainFieldType)
        this.notifyReleased(AssetsLoader.removePersistentType(OTHER_FIGHT));
      done(index);
    });
    this.loadMounts();
  }

  /** Loads the assets of a replay, then calls back with its stage. */
  loadReplayRes(done: (stage: FieldStateConfig | undefined) => void, records: readonly ShownEntry[]) {
    const skins = new FightSkins();
    let stage: FieldStateConfig | undefined;
    for (const entry of records) {
      if (entry._type === EFightInfo.EFightInfo_Begin)
        stage = ConfigLoad.FieldStateData.getDataById(entry._fight_state_id ?? 0);
      if (entry._type === EFightInfo.EFightInfo_AddUnit) {
        skins.addRoleAndEffects(entry.UnitSid ?? 0);
        if (entry.MountId) skins.addReportMount(entry.MountId, entry.MountStar);
      }
      if (entry._type === EFightInfo.EFightInfo_AttackBegin) skins.addSkill(entry.SkillSid ?? 0);
    }
    const steps: ((ready: Done) => void)[] = [
      (ready) => this.loadBackground(stage?.Map, ready),
      (ready) => this.loadView(stage?.Type, ready),
      (ready) => this.loadForFight(skins, OTHER_FIGHT, ready),
    ];
    runTogether(steps, () => done(stage));
  }

  /** Loads the assets of all fights, for testers. Reports the progress. */
  loadDebug(done: Done) {
    const items = [...EffectSkinManager.getAssetsLoad().assets, ...RoleSkinManager.getAssets()];
    let loaded = 0;
    AssetsLoader.loads(items, done, (_part, _asset, _item, error) => {
      if (error) Log.e("[FightAssets]", "loadDebug", error.message);
      const percent = Math.floor((100 * ++loaded) / items.length);
      if (DEBUG_MODEL) Notifier.trigger(FightEventType.FIGHT_DEBUG_RES_LOADED, percent);
    });
  }

  load(
    roleSkins: Iterable<number>,
    skillSkins: Iterable<string>,
    pType: PersistentType,
    done: Done = () => {},
  ) {
    const { assets: pictures, sounds } = EffectSkinManager.getAssetsLoad([...skillSkins], pType);
    const items = [...pictures, ...RoleSkinManager.getAssets([...roleSkins], pType)];
    if (pType === PLAYER) for (const item of items) this.record.add(item);
    this.loadItems(items, "load", done);
    AudioHelper.preLoads(sounds);
    return items;
  }

  /** Releases one reference to each asset. */
  removeAssets(items: readonly AssetItem[]) {
    const unusedPaths: string[] = [];
    for (const item of items) {
      const asset = this.releaseAsset(item, item.pType ?? PLAYER);
      if (asset && AssetsLoader.getPersistentCount(assets.getId(asset) ?? "") <= 0)
        unusedPaths.push(item.path);
      this.record.remove(item);
    }
    if (unusedPaths.length) Notifier.trigger(FightEventType.ASSETS_RELEASED, unusedPaths);
  }

  /**
   * Returns the paths of the player's own figures in the main line. None in the debug scene, where testers
   * control them.
   */
  getSelfRolePaths() {
    if (game.scene.name === "fight_debug") return [];
    const skins = new FightSkins().addWornPartners();
    for (const id of GameDataLineup.getArrayLineByType(MainFieldType)) skins.addGloop(id);
    return RoleSkinManager.getAssets([...skins.roles]).map(({ path }) => path);
  }

  private loadItems(items: readonly AssetItem[], step: string, done: Done) {
    if (!items.length) return done();
    AssetsLoader.loads(items, done, (_part, _asset, { path, type }, error) => {
      if (error) Log.e("[FightAssets]", step, error.message);
      else Notifier.trigger(FightEventType.ASSET_LOADED, path, type);
    });
  }

  private loadBackground(skin: string | undefined, ready: Done) {
    if (!skin || skin === this.background) return ready();
    if (this.background) Notifier.trigger(FightEventType.Notice_removeBgSkin, this.background);
    this.background = skin;
    Notifier.trigger(FightEventType.Notice_loadBgSkin, skin, MAP, ready);
  }

  private loadCommonAssets(ready: Done) {
    if (this.isCommonLoaded) return ready();
    this.isCommonLoaded = true;
    // Prepare all effects, because states can show effects that no skill of the fight refers to.
    assets.paintAhead(EffectSkinManager.getAssetsLoad().assets.map(({ path }) => path));
    this.loadItems(EffectSkinManager.getAssetsLoad(FightOutsideSkills, PLAYER).assets, "loadCommon", ready);
  }

  private loadView(type: number | undefined, ready: Done) {
    const path = VIEWS_BY_FIGHT.get(type ?? 0);
    if (path) AssetsLoader.loads([{ path, type: "prefab" }], ready);
    else ready();
  }

  /** Loads the assets of the main line's line-up, and keeps them in memory until it changes. */
  private loadBLOP(gloops: readonly number[], ready: Done) {
    const before = this.loadedGloops;
    const removedGloops = before?.filter((id) => !gloops.includes(id)) ?? [];
    if (before && !removedGloops.length && before.length === gloops.length) return ready();
    const stayingAttackSkins = new Set(gloops.map(getAttackSkin));
    for (const id of removedGloops)
      this.dropAssets(new FightSkins().addGloop(id, !stayingAttackSkins.has(getAttackSkin(id))));
    const skins = new FightSkins();
    for (const id of gloops) skins.addGloop(id);
    this.load(skins.roles, skins.effects, PLAYER, () => {
      this.loadedGloops = [...gloops];
      ready();
    });
  }

  private loadPlayer(gloopSkillIds: ReadonlySet<number>, ready: Done) {
    if (this.isPlayerLoaded) return ready();
    this.isPlayerLoaded = true;
    const skins = new FightSkins().addPlayer(gloopSkillIds);
    this.load(skins.roles, skins.effects, PLAYER, ready);
  }

  private loadField(stage: FieldStateConfig | undefined, ready: Done) {
    if (!stage) return ready();
    const skins = new FightSkins();
    for (const skin of FIELD_SKINS.get(stage.Type) ?? []) skins.addEffect(skin);
    if (stage.Type !== MainFieldType)
      for (const id of GameDataLineup.getArrayLineByType(stage.Type)) skins.addGloop(id);
    const units = [...new Set(stage._unit_ids)];
    for (const id of units) skins.addRoleAndEffects(id);
    // Prepare the portraits that appear next to the health bars of bosses.
    assets.paintAhead(units.map((id) => `images/fight/head/${id}`));
    this.loadForFight(skins, stage.Type === MainFieldType ? MAIN_FIGHT : OTHER_FIGHT, ready);
  }

  /**
   * Loads the assets of a fight. Those of the last fight of this kind stay in memory until the new ones have
   * loaded.
   */
  private loadForFight({ roles, effects }: FightSkins, kind: PersistentType, ready: Done) {
    const loadId = ++this.lastLoadId;
    const items = this.load(roles, effects, LOADING, () => {
      // Release the assets if another fight was requested in the meantime.
      if (loadId === this.lastLoadId) this.notifyReleased(AssetsLoader.changePersistentType(LOADING, kind));
      else for (const item of items) this.releaseAsset(item, LOADING);
      ready();
    });
    assets.paintAhead(items.map(({ path }) => path));
  }

  private releaseAsset({ path, type }: AssetItem, kind: PersistentType) {
    const asset = AssetsLoader.getRes(path, type);
    if (asset) AssetsLoader.unkeepAsset(asset, kind);
    return asset;
  }

  private loadMounts() {
    const mounts = GameDataPlayer.getGamePlayer().MountMgr;
    if (!mounts?.BattleMountId) return;
    for (const id of mounts.BattleSkillMountIds.values())
      this.keepAssets(new FightSkins().addMount(Number(id)));
  }

  private onRelicChanged(_type: number, before: number | undefined, now: number | undefined) {
    if (before === now) return;
    if (before) this.dropAssets(new FightSkins().addRelic(before));
    if (now) this.keepAssets(new FightSkins().addRelic(now));
  }

  private keepAssets({ roles, effects }: FightSkins) {
    this.load(roles, effects, PLAYER);
  }

  private dropAssets({ roles, effects }: FightSkins) {
    this.removeAssets([
      ...EffectSkinManager.getAssetsLoad([...effects], PLAYER).assets,
      ...RoleSkinManager.getAssets([...roles], PLAYER),
    ]);
  }

  /** Notifies the fight's view that these assets were released. */
  private notifyReleased(ids: readonly string[]) {
    const paths = ids.flatMap((id) => AssetsLoader.getBundleByUuid(id)?.findInfo(id)?.path ?? []);
    if (paths.length) Notifier.trigger(FightEventType.ASSETS_RELEASED, paths);
  }
}

/** Starts all steps at the same time and calls back when the last one is done. */
function runTogether(steps: readonly ((ready: Done) => void)[], done: Done) {
  let pendingSteps = steps.length;
  for (const step of steps) step(() => --pendingSteps === 0 && done());
}

export const FightAssetsManager = new FightAssetsManagerClass();
