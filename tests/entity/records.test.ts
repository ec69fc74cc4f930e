import "../support/throw_on_record_spread";
import { readFileSync } from "node:fs";
import { resolve } from "node:path";
import { decode } from "@msgpack/msgpack";
import { describe, expect, it } from "vitest";
import { GameEntity } from "#scripts/entity/game_entity";
import { GameMap, GameObjectMap } from "#scripts/entity/game_map";
import { GameObject, getGameObjectProp } from "#scripts/entity/game_object";
import { getPlayerProp, getPropAreas } from "#scripts/entity/player_props";
import { type RecordName, registerProp } from "#scripts/entity/record";
import type { FieldDeclaration } from "#scripts/entity/record_class";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";

describe("records", () => {
  it("write the slots that are set, including nested ones, and read them back", () => {
    const prop = new GameEntity.GamePlayerProp();
    prop.Level = 3;
    prop.Value = 120;
    prop.MultiArea.add(5, 0.2);
    expect(prop.MsgWriteAll(null)).toEqual({ 1: 120, 2: 3, 3: { 5: 0.2 } });

    const mail = new GameEntity.GameMail();
    mail.MsgReadFromBuffer({ 0: 7, 1: "Hello", 4: { 11011002: { 0: 11011002, 1: 50 } } });
    expect(mail.MailRewards.get(11011002)).toBeInstanceOf(GameEntity.GameItem);
    expect(mail.MailRewards.get("11011002")?.Count).toBe(50);
    expect(mail.ExpireTime).toBe(0);
    expect(mail.Source).toBe("");
  });

  it("can't be spread in tests", () => {
    const item = new GameEntity.GameItem();
    const spreads = [() => ({ ...item }), () => Object.assign({}, item), () => Object.entries(item)];
    for (const spread of spreads) expect(spread).toThrow("a GameItem can't be spread");
  });

  it("keep the fields that a delta leaves out", () => {
    const player = new GameEntity.GamePlayer();
    player.MsgReadFromBuffer({ 26: 220105101, 23: { 1: { 0: 1, 1: 10 }, 2: { 0: 2, 1: 20 } } }, true);
    const item = player.BagManager.get(1);
    player.MsgReadFromBuffer({ 65: { 0: "Nick" }, 23: { 1: { 1: 11 }, 3: { 0: 3 } } });
    expect(player.MsgWriteAll()).toEqual({
      23: { 1: { 0: 1, 1: 11 }, 2: { 0: 2, 1: 20 }, 3: { 0: 3 } },
      26: 220105101,
      65: { 0: "Nick" },
    });
    expect(player.BagManager.get(1)).toBe(item);
  });

  it("keep bytes unchanged, and read snapshots that arrive as bytes", () => {
    const statistics = encodeSnapshot({ 1: "won" });
    const arena = new GameEntity.GameArenaInfo();
    arena.MsgReadFromBuffer(encodeSnapshot({ 6: { 1700000000000: { 0: 5, 6: statistics } } }));
    const [fight] = arena.BattleRecord.values();
    expect(decode(fight.Statistics as Uint8Array)).toEqual({ 1: "won" });
    arena.BattleRecord.MsgReadFromBuffer({ 9: encodeSnapshot({ 0: 8 }) });
    expect(arena.BattleRecord.get(9)?.TargetId).toBe(8);
    arena.MsgReadFromBuffer(undefined);
  });

  it("read into the member that the constructor has added, whatever the field's type", () => {
    class Odd extends GameObject {
      declare State: GameMap;
      constructor() {
        super("Odd");
        this.addObjectMember(0, new GameMap());
      }
    }
    registerProp("Odd", Odd, "State", "number");
    const odd = new Odd();
    const { State } = odd;
    odd.MsgReadFromBuffer({ 0: { 4: 1 } });
    expect(odd.State).toBe(State);
    expect(State.get(4)).toBe(1);
  });

  it("are logged with field names, and the player without the token", () => {
    const player = new GameEntity.GamePlayer();
    player.MsgReadFromBuffer({ 0: 5, 34: "secret", 23: { 1: { 0: 1, 1: 10 } } });
    expect(JSON.stringify(player.BagManager)).toBe('{"1":{"ItemId":1,"Count":10}}');
    expect(JSON.stringify(player)).toBe('{"PlayerUid":5}');
  });
});

describe("maps", () => {
  it("list whole numbers first, in ascending order, even beyond 32 bits", () => {
    const map = new GameMap<string>();
    expect(map.keys()).toEqual([]);
    for (const key of [5010203041, "other", 5010203040, 7, "10"]) map.add(key, `at ${key}`);
    expect(map.keys()).toEqual(["7", "10", "5010203040", "5010203041", "other"]);
    expect(map.values()[2]).toBe("at 5010203040");
    map.keys().pop();
    map.remove(7);
    expect(map.keys()).toEqual(["10", "5010203040", "5010203041", "other"]);
    expect(Object.keys(map.__base_)).toEqual(map.keys());
  });

  it("search their values, not their keys, in `has`", () => {
    const worn = new GameMap();
    worn.add(1, 22010001);
    expect(worn.has(22010001)).toBe(true);
    expect(worn.has(1)).toBe(false);
    expect(worn.get("constructor")).toBeUndefined();
  });

  it("don't change the owner of a record that a screen lists", () => {
    const player = new GameEntity.GamePlayer();
    player.BagManager.MsgReadFromBuffer({ 1: { 0: 1 } });
    const item = player.BagManager.get(1) as GameEntity.GameItem;
    const shown = new GameObjectMap(GameEntity.GameItem);
    shown.add(0, item);
    expect(item._dirtys._parent).toBe(player.BagManager);
    shown.remove(0);
    expect(item._dirtys._parent).toBe(player.BagManager);
  });
});

describe("the record classes", () => {
  it("can all be created, written and read, even those without fields", () => {
    for (const [name, Class] of Object.entries(GameEntity)) {
      const record = new Class();
      const snapshot = Object.fromEntries(
        record._class.fields.map((field) => {
          const isMap = field.type === "GameMap" || field.kind === 1;
          const nested = field.kind === 1 ? {} : field.slot + 1;
          return [field.slot, field.kind === undefined ? field.slot + 1 : isMap ? { 5: nested } : { 0: {} }];
        }),
      );
      record.MsgReadFromBuffer(snapshot);
      const copy = new Class();
      copy.MsgReadFromBuffer(encodeSnapshot(record.MsgWriteAll()));
      expect(copy.MsgWriteAll(), name).toEqual(record.MsgWriteAll());
      expect(record._class.name).toBe(name);
    }
  });

  it.each([
    ["GamePlayer", 65, "StringPropMgr"],
    ["GamePlayer", 112, "BlopAwakeningMgr"],
    ["GameOtherPropMgr", 52, "StunDurantionProp"],
    ["GameActivityManager", 15, "TreasureHuntMgr"],
    ["FightProps", 79, "RecoverAddonProp"],
    ["GameGuildMember", 14, "MemGVGSignupTime"],
    ["CropLog", 11, "Rewards"],
  ] as const)("%s has in slot %i the field %s", (name, slot, field) => {
    expect(getGameObjectProp(new GameEntity[name](), slot)?._prop_name).toBe(field);
  });
});

describe("stored fields", () => {
  /** Records that the server stores. Everything that they contain is stored with them. */
  const roots: RecordName[] = [
    "GamePlayer",
    "GameDomainFarm",
    "PlayerWateringRecord",
    "CropWateringRecord",
    "GVGMain",
    "GvGSettlement",
  ];
  const LIST_PATH = "tests/entity/stored_fields.txt";

  /** Returns the kind of a field. All numbers are stored in the same way, so they count as one kind. */
  function getKind({ type, element, kind }: FieldDeclaration) {
    if (element) return kind === 1 ? `map of ${element}` : element;
    return ["string", "Uint8Array", "GameMap", "GameObjectMap"].includes(type) ? type : "number";
  }

  function collectStoredClasses(name: RecordName, found = new Set<RecordName>()) {
    if (found.has(name)) return found;
    found.add(name);
    for (const { element } of new GameEntity[name]()._class.fields)
      if (element) collectStoredClasses(element as RecordName, found);
    return found;
  }

  it("keep their slots, and new ones are added at the end", async () => {
    const classes = [...new Set(roots.flatMap((root) => [...collectStoredClasses(root)]))].sort();
    const fields = classes.flatMap((name) =>
      new GameEntity[name]()._class.fields.map(
        (field) => `${name} ${field.slot} ${field._prop_name}: ${getKind(field)}`,
      ),
    );
    const knownFields = readFileSync(LIST_PATH, "utf8").split("\n").filter(Boolean);
    expect(
      knownFields.find((line) => !fields.includes(line)),
      "A stored field has moved, so existing players would load the value of another field into it. " +
        "Add new fields at the end, and keep unused ones in place. " +
        `If you only renamed it, rename it in ${LIST_PATH} as well.`,
    ).toBeUndefined();
    await expect(
      `${fields.join("\n")}\n`,
      "New fields found. Add them to the list with `npx vitest run tests/entity -u`.",
    ).toMatchFileSnapshot(resolve(LIST_PATH));
  });
});

describe("properties of the player", () => {
  const player = new GameEntity.GamePlayer();

  it("are found by name in the record and in its OtherPropMgr, while other members aren't", () => {
    const areas = player.OtherPropMgr.AntiCritProp.MultiArea;
    const manager = areas._parent?._parent;
    expect(getPlayerProp(player, "AntiCritProp")).toBe(player.OtherPropMgr.AntiCritProp);
    expect(getGameObjectProp(manager, areas._parent?._parent_key)?._prop_name).toBe("AntiCritProp");
    expect(getPlayerProp(player, "HpProp")).toBe(player.HpProp);
    for (const name of ["BagManager", "Token", "PickaxeLimit", "constructor"])
      expect(getPlayerProp(player, name)).toBeUndefined();
  });

  it("use the bonuses (`MultiArea`) of health for recovery, too", () => {
    expect(getPropAreas(player, "RecoverProp")).toBe(player.HpProp.MultiArea);
    expect(getPropAreas(player, "CritProp")).toBe(player.CritProp.MultiArea);
  });
});
