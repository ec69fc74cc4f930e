import { createEventNames, type EventName } from "#scripts/client_core/events/event";
import { NotifierCenter } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import { FDAdapter } from "./fight_device_adapter";
import type { FightMessage, RoleEnter, RoleOut, RoleUpdate, ViewId } from "./fight_messages";
import { type EffectEntry, FightRoleModel } from "./fight_role_model";
import { FightUtil } from "./fight_util";
import { ObjPool } from "./obj_pool";

/** Events that the model sends to the layers. */
export const ViewEvent = createEventNames(
  class {
    RoleIn: EventName<[role: FightRoleModel]>;
    RoleOut: EventName<[role: FightRoleModel, out: RoleOut]>;
    EffectIn: EventName<[effect: EffectEntry]>;
    /** Sent when a state has ended, to remove the effects with this skin that belong to it. */
    EffectOut: EventName<[uniqueID: string, skinId: string]>;
    ShowShield: EventName<[id: ViewId, show: boolean]>;
    Clear: EventName;
  },
);

/** Everything that is visible in a fight. A `FightPlayerClass` writes to it, and the layers render it. */
export class FightModel {
  readonly notifier = new NotifierCenter("FightModel");
  readonly roles = new Map<ViewId, FightRoleModel>();
  /** The player's leading gloop. */
  heroId: ViewId | undefined = undefined;
  private readonly pool = new ObjPool("role", () => new FightRoleModel());

  onFightMessage(message: FightMessage) {
    if (FDAdapter.isOn("$closeModelMsg")) return;
    FightUtil.log(message);
    switch (message.m) {
      case "RoleEnter":
        return this.onMsgRoleEnter(message.a);
      case "RoleUpdate":
        return this.onMsgRoleUpdate(message.a);
      case "RoleOut":
        return this.onMsgRoleOut(message.a);
      case "EffectOut":
        return this.notifier.trigger(ViewEvent.EffectOut, message.a.uniqueID, message.a.skinId);
      case "ShowDmgHandler":
        return this.notifier.trigger(ViewEvent.ShowShield, message.a.id, message.a.show);
      case "Clear":
        return this.clear();
    }
  }

  onMsgRoleEnter(payload: RoleEnter) {
    // Remove an existing role with this ID first, because each ID has only one figure.
    if (this.roles.has(payload.id)) this.onMsgRoleOut({ id: payload.id, hp: 0 });
    const role = this.pool.get();
    role.setFightModel(this);
    role.enter(payload);
    this.roles.set(payload.id, role);
    if (payload.hero && !payload.isAssistor) this.heroId = payload.id;
    this.notifier.trigger(ViewEvent.RoleIn, role);
  }

  onMsgRoleUpdate(payload: RoleUpdate) {
    this.roles.get(payload.id)?.update(payload);
  }

  onMsgRoleOut(out: RoleOut) {
    const role = this.roles.get(out.id);
    if (!role) return;
    this.roles.delete(out.id);
    if (this.heroId === out.id) this.heroId = undefined;
    this.notifier.trigger(ViewEvent.RoleOut, role, out);
    role.reset();
    this.pool.put(role);
  }

  onMsgEffectEnter(entry: EffectEntry) {
    if (!entry.effectId) return Log.w("[Fight]", "an effect has no ID, skill", entry.skillId);
    this.notifier.trigger(ViewEvent.EffectIn, entry);
  }

  clear() {
    this.notifier.trigger(ViewEvent.Clear);
    for (const role of this.roles.values()) {
      role.reset();
      this.pool.put(role);
    }
    this.roles.clear();
    this.heroId = undefined;
  }
}
