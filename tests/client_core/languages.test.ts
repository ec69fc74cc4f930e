/*
 * Checks how text keys become translated texts, from single strings up to components on a screen.
 * The first group fills `I18N.langCfg` by hand, and the second one replaces `setLang` to see which
 * language is chosen at the start. The last group opens the real resources from disk, sets the two
 * loaders, and switches languages with `setLanguage`, which returns after both the texts and the
 * bundle have arrived. `I18N`, the storage and the debug globals are shared, so tests that change
 * them have to undo it or set them anew.
 */
import { readFileSync } from "node:fs";
import { afterEach, beforeAll, beforeEach, describe, expect, it, vi } from "vitest";
import { assets } from "#engine/assets/assets";
import { game } from "#engine/game";
import { Node, NodeEvent } from "#engine/node";
import { copyNode } from "#engine/prefab";
import { EditBox } from "#engine/widgets/edit_box";
import { Label } from "#engine/widgets/label";
import { RichText } from "#engine/widgets/rich_text";
import "#scripts/client_core/main";
import { type EventName, FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { I18N } from "#scripts/client_core/texts/i18n";
import { I18N_LANGUAGE } from "#scripts/client_core/texts/i18n_const";
import { loadLanguageBundle, loadLanguageTexts } from "#scripts/client_core/texts/i18n_loaders";
import { i18n_local_const } from "#scripts/client_core/texts/i18n_local_const";
import { i18n_props } from "#scripts/client_core/texts/i18n_props";
import { openResources } from "../../assets/resources/bundle";
import { diskFiles } from "../../tools/resources/disk_files";
import { checkHeader, createLanguageTables } from "../../tools/resources/texts";
import { openEmptyScene, play } from "./test_scene";

let error: ReturnType<typeof vi.spyOn>;

beforeEach(() => {
  error = vi.spyOn(Log, "e").mockReturnValue();
});

afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

describe("a text with keys", () => {
  const analytics = { uploadLogTimely: vi.fn() };

  beforeAll(() => {
    // Stands in for the analytics module, so that reports of missing keys can be counted.
    core.subModules.set("GALog", analytics as object);
  });

  beforeEach(() => {
    analytics.uploadLogTimely.mockClear();
    I18N.lang = "en";
    // Marks the language as loaded, because the texts are set directly below and no loader runs.
    I18N.setLanLoaded("en");
    // The texts hold traps: one key is the beginning of another, "$4" and "$&" have a meaning in
    // the replacement string of `String.replace`, the escapes are still written as a backslash and
    // a letter, and two texts contain keys themselves.
    I18N.langCfg = new Map([
      ["i18n_1", "One"],
      ["i18n_12", "Twelve"],
      ["i18n_3", "costs $4 and $&"],
      ["i18n_5", "`%s Days %s h`"],
      ["i18n_6", "{1} of {0}"],
      ["i18n_7", "a\\nb\\bc\\td"],
      ["i18n_8", "<i18n_1>"],
      ["i18n_9", "i18n_9 i18n_9"],
    ]);
  });

  // The longest key wins, so "i18n_12" isn't read as "i18n_1" followed by 2. A colon after a key
  // is dropped. Arguments in brackets fill "%s" in order or "{0}" by index: in "i18n_5(i18n_1,
  // 5,9)" the first is translated, the second keeps its space, and the extra 9 is ignored. A
  // placeholder without an argument stays visible.
  it.each([
    ["i18n_12i18n_1", "TwelveOne"],
    ["i18n_12:5", "Twelve5"],
    ["i18n_1:i18n_12", "OneTwelve"],
    ["i18n_3!", "costs $4 and $&!"],
    ["i18n_5(2,5)", "2 Days 5 h"],
    ["i18n_5(i18n_1, 5,9)", "One Days  5 h"],
    ["i18n_5(2)", "2 Days %s h"],
    ["i18n_6(3,7)", "7 of 3"],
    ["i18n_6", "{1} of {0}"],
    ["i18n_7", "a\nb c\td"],
    ["i18n_8", "<One>"],
    ["i18n_s100039", "i18n_s100039"],
  ])("%s becomes %j", (text, shown) => {
    expect(I18N.getCfgString(text)).toBe(shown);
  });

  it("shows a key without a text as it is, and reports it once", () => {
    expect(I18N.getCfgString("i18n_404 i18n_1")).toBe("i18n_404 One");
    expect(I18N.getCfgString("i18n_404")).toBe("i18n_404");
    // The missing key was used in two calls, but reported once.
    expect(analytics.uploadLogTimely.mock.calls).toEqual([["i18n_404", "err_i18n_analytic"]]);
  });

  it("ends, even if texts refer to each other", () => {
    // The text of this key contains the key twice, so replacing could go on forever. The limit
    // stops it and logs an error. The pattern accepts any number of copies.
    expect(I18N.getCfgString("i18n_9")).toMatch(/^(i18n_9 ?)+$/);
    expect(error).toHaveBeenCalledWith("I18N", "lang Analytic over limit", "i18n_9");
    // At most 100 keys are replaced in a text.
    expect(I18N.getCfgString("i18n_1".repeat(100))).toBe("One".repeat(100));
    // The 101st key is over the limit and stays as it is, after a hundred translated ones.
    expect(I18N.getCfgString("i18n_1".repeat(101))).toMatch(/Onei18n_1$/);
  });
});

describe("the language at the start", () => {
  // Records the chosen languages without loading them.
  const mockSetLang = () => vi.spyOn(I18N, "setLang").mockReturnValue();

  // The choice is kept in the storage, where the next test's `init` would find it.
  afterEach(() => {
    core.Storage.removeItem(I18N.LocalLangKey);
    core.Storage.removeItem(I18N.LocalLangSubKey);
  });

  // The first language is "en" throughout, and the second follows the device. A region is ignored
  // for "pt-BR" but not for "zh-TW", which gets no second language although "zh-CN" gets "zh". An
  // empty device language gives "en".
  it.each([
    ["pt-BR", ["en", "pt"]],
    ["zh-CN", ["en", "zh"]],
    ["ja", ["en", "ja"]],
    ["zh-TW", ["en", ""]],
    ["fr-FR", ["en", ""]],
    ["", ["en", "en"]],
  ])("is that of a device in %j if the game has texts for it", (language, chosen) => {
    vi.stubGlobal("navigator", { language });
    const spy = mockSetLang();
    I18N.init();
    expect(spy.mock.calls).toEqual([chosen]);
  });

  it("is the player's choice if there is one, even without a second language", () => {
    vi.stubGlobal("navigator", { language: "zh-CN" });
    vi.spyOn(I18N, "loadConfig").mockReturnValue();
    // Has to run before `setLang` is mocked, because the real one stores the choice. Loading is
    // switched off by the line above.
    I18N.setLang("en", "", true);
    const spy = mockSetLang();
    I18N.init();
    // A stored language that the game doesn't know isn't used: `init` falls back to "en", passed
    // without a second argument.
    core.Storage.setItem(I18N.LocalLangKey, "klingon");
    I18N.init();
    expect(spy.mock.calls).toEqual([["en", ""], ["en"]]);
  });
});

describe("the languages of the game", () => {
  let scene: Node;

  const addText = <Kind extends object>(type: new () => Kind, parent = scene) =>
    parent.addChild(new Node("text")).addComponent(type as never) as Kind;

  const waitForEvent = (event: EventName) =>
    new Promise<void>((resolve) => Notifier.listen(event, resolve, undefined, true));

  async function setLanguage(main: string, sub = "") {
    // The listeners are added before the switch starts, so that an event can't be missed.
    const loaded = [
      waitForEvent(FrameEvent.SYS_LAN_CONFIG_LOADED),
      waitForEvent(FrameEvent.SYS_LAN_BUNDLE_LOADED),
    ];
    I18N.setLang(main, sub);
    await Promise.all(loaded);
  }

  beforeAll(async () => {
    await openResources(diskFiles);
    I18N.setConfigLoader(loadLanguageTexts);
    I18N.setBundleLoader(loadLanguageBundle);
  });

  beforeEach(async () => {
    scene = openEmptyScene().window;
    await setLanguage("en");
  });

  it("change on the screen immediately, wherever a key is used", async () => {
    const label = addText(Label);
    label.text = "i18n_733(2,5)";
    const plain = addText(Label);
    plain.text = "i18n_136";
    // A plain text replaces the key, and the label has to forget it. Otherwise the language switch
    // below would overwrite "Cancel it".
    plain.text = "Cancel it";
    const rich = addText(RichText);
    rich.text = "<b>i18n_136</b>";
    // The copy isn't in the scene yet and `hidden` sits under an inactive node. Both miss the
    // switch and have to catch up when they become active.
    const copy = copyNode(label.node).getComponent(Label) as Label;
    const inactiveNode = scene.addChild(new Node("later"));
    inactiveNode.active = false;
    const hidden = addText(Label, inactiveNode);
    hidden.text = "i18n_136";
    expect(label.text).toBe("2 Days 5 h");
    expect(rich.text).toBe("<b>Cancel</b>");
    expect(copy.text).toBe("2 Days 5 h");
    // The text follows the number, with "1 Day" instead of "2 Days", so new arguments must be
    // applied even though the key is the same.
    label.text = "i18n_733(1,8)";
    expect(label.text).toBe("1 Day 8 h");
    label.text = "i18n_733(2,5)";
    // If a second language is given, it is the one shown.
    await setLanguage("en", "zh");
    expect(label.text).toBe("2天5小时");
    expect(plain.text).toBe("Cancel it");
    expect(rich.text).toBe("<b>取消</b>");
    scene.addChild(copy.node);
    inactiveNode.active = true;
    expect(copy.text).toBe("2天5小时");
    expect(hidden.text).toBe("取消");
  });

  it("let testers find the screen that contains a text", () => {
    DEBUG_MODEL = true;
    I18N.autoCopyLabelPath = true;
    const setClipboardData = vi.spyOn(core.Device, "setClipboardData").mockReturnValue();
    const screen = scene.addChild(new Node("mail"));
    // The path of the resource marks the root of a screen. The search goes up from the label to
    // it, and the copied text names the resource and then the nodes from there down:
    // mail.title.name.
    screen.addComponent(BaseComponent).resPath = "prefab/mail";
    const label = screen.addChild(new Node("title")).addChild(new Node("name")).addComponent("Label", {
      text: "i18n_136",
    });
    label.node.emit(NodeEvent.touchEnd);
    expect(setClipboardData.mock.calls[0][0].data).toBe("【prefab/mail】mail.title.name");
    const textComponents = $Global.TextComps as Map<number, unknown>;
    expect(textComponents.get(label.node.id)).toBe(label);
    screen.destroy();
    // The map must let go of destroyed labels, or it would keep them in memory.
    expect(textComponents.has(label.node.id)).toBe(false);
    // These are plain assignments, which `vi.restoreAllMocks` doesn't undo.
    I18N.autoCopyLabelPath = false;
    DEBUG_MODEL = false;
  });

  it("don't translate what a player has typed", async () => {
    const label = addText(Label);
    // Set before the text, so that the key is never looked up.
    label.notI18n$ = true;
    label.text = "i18n_136";
    const rich = addText(RichText);
    rich.notI18n$ = true;
    rich.text = "i18n_136";
    const box = addText(EditBox);
    // The box passes its text on to this label, so the box's own flag decides whether both show
    // the key or its translation.
    box.label = addText(Label);
    box.text = "i18n_136";
    expect(label.text).toBe("i18n_136");
    expect(rich.text).toBe("i18n_136");
    expect(box.text).toBe("Cancel");
    expect(box.label.text).toBe("Cancel");
    // A rich text is drawn by labels in child nodes. They must not translate the key either.
    const part = rich.node.find("rich-parts.part")?.getComponent(Label);
    expect(part?.text).toBe("i18n_136");
    box.notI18n$ = true;
    box.text = "i18n_136";
    expect(box.label.text).toBe("i18n_136");
    const name = addText(Label);
    name.text = "i18n_136";
    name.notI18n$ = true;
    // The label already shows "Cancel" as the translation of its key, so the visible text doesn't
    // change. The assignment must still drop the key, or the switch to Chinese would translate the
    // player's name.
    name.text = "Cancel";
    await setLanguage("en", "zh");
    expect(name.text, "typed the same as the translation before").toBe("Cancel");
  });

  it("have the texts of the first screens in the script, identical to those in the tables", async () => {
    for (const [name, table] of Object.entries(i18n_local_const)) {
      // The name of the table is made from that of the constant: its first four characters are
      // replaced by "i18", and "ConfigData" is added.
      const { json } = await assets.load(`ClientConfig/i18${name.slice(4)}ConfigData`, "json");
      // The first entry isn't compared. A missing table gives an empty list, which the length
      // check rejects; without that check, an empty list would count as contained.
      const rows = table?.slice(1) ?? [];
      expect(rows).toHaveLength(32);
      expect(json).toEqual(expect.arrayContaining(rows));
    }
  });

  it("aren't built from a table without its header, because that would lose a text", () => {
    const rows = "key\ten\ni18n_1\tOne\n";
    expect(checkHeader(rows)).toBe(rows);
    expect(() => checkHeader("i18n_1\tOne\n")).toThrow("columns");
  });

  it("keep a number and its unit on one line", () => {
    // Takes the column names from the real table, so that the test row is read in the same way as
    // the game's texts.
    const [columns] = readFileSync("assets/resources/ClientConfig/texts.tsv", "utf8").split("\n");
    const { i18enConfigData } = createLanguageTables([`${columns}\ni18n_1\tFor 4 s, {0} souls\n`]);
    // The space between the digit 4 and its unit becomes a no-break space. The one after "{0}"
    // stays, since no digit precedes it.
    expect(i18enConfigData[1][2]).toBe("For 4\u00a0s, {0} souls");
  });

  it("keep the last choice if an earlier one loads later", async () => {
    // Deliberately not awaited: its texts may arrive after those of the next choice and must not
    // replace them.
    I18N.setLang("zh", "tw");
    await setLanguage("en", "pt");
    expect(I18N.getCfgString("i18n_136")).toBe("Cancelar");
  });

  it("let the player retry after every third failure", async () => {
    const showModal = vi.spyOn(core.UIUtils, "showModal").mockReturnValue(undefined);
    const load = vi.spyOn(assets, "loadAll").mockRejectedValue(new Error("offline"));
    I18N.setLang("en", "zh");
    // Two attempts fail within 1.9 seconds without a message. The third comes within the next 3
    // seconds and opens the dialog, after which the player decides.
    await play(1.9);
    expect(load).toHaveBeenCalledTimes(2);
    expect(showModal).toHaveBeenCalledTimes(0);
    await play(3);
    expect(load).toHaveBeenCalledTimes(3);
    expect(showModal).toHaveBeenCalledTimes(1);
    // Loading works again from here on, so the dialog's second button, which retries, can succeed.
    load.mockRestore();
    const { btns } = showModal.mock.calls[0][0] as { btns: { callback(): void }[] };
    const loaded = waitForEvent(FrameEvent.SYS_LAN_CONFIG_LOADED);
    btns[1].callback();
    await play(1.5);
    await loaded;
    expect(I18N.getCfgString("i18n_136")).toBe("取消");
  });

  it("all have a bundle, even an empty one, so that loading it doesn't fail", async () => {
    const showModal = vi.spyOn(core.UIUtils, "showModal").mockReturnValue(undefined);
    for (const language of Object.values(I18N_LANGUAGE)) {
      I18N.setLang(language);
      await play(4);
    }
    expect(showModal).not.toHaveBeenCalled();
  });

  it("bring their own images and positions", async () => {
    // Mocked so that the shared resources keep their own images.
    const override = vi.spyOn(assets, "override").mockReturnValue();
    const resources = await assets.loadBundle("resources");
    // The path starts with "./", while the resource is listed without it, so it has to be
    // normalised to be found. `other` has the same path but another type, and must not replace
    // anything.
    const ownFrame = { path: "./images/login/login_bg", type: "frame", id: "own@frame" } as const;
    const other = { path: "images/login/login_bg", type: "json", id: "own@json" } as const;
    const english = await assets.loadBundle("i18n_en");
    vi.spyOn(english, "list").mockReturnValue([ownFrame, other]);
    const setTexture = vi.spyOn(core.UIUtils, "setTexture").mockReturnValue();
    const picture = addText(i18n_props);
    picture.node.addComponent("Sprite");
    picture.i18n_key = "i18n_s100006";
    picture.en = { name: "en", paramsToThis: [{ key: "x", value: 7 }] };
    picture.cn = { name: "cn", paramsToThis: [{ key: "anchorY", value: 1 }] };
    await setLanguage("en", "en");
    expect(override.mock.calls).toEqual([
      [resources.find("images/login/login_bg", "frame")?.id, "own@frame"],
    ]);
    expect(setTexture).toHaveBeenCalledWith(picture.getComponent("Sprite"), "images/login/login_bg");
    expect(picture.node.x).toBe(7);
    // Still the default, because the `cn` values don't apply while English is shown.
    expect(picture.node.anchorY).toBe(0.5);
    await setLanguage("zh");
    // Switching applies the values of the new language but doesn't take back the old ones: `cn`
    // has no x, so the 7 from `en` stays.
    expect(picture.node.x).toBe(7);
    expect(picture.node.anchorY).toBe(1);
    game.runScene(new Node("next"));
  });
});
